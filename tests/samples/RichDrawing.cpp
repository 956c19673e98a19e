/*
 * Builds a drawing with many kinds of data and has the host save it. makeRichDrawing replays the
 * steps of a Story, and addWhatUsersAdd then extends the drawing that the story leaves behind.
 * Attributes are defined on the class node of the signs first, because the formulas, fields and
 * values that follow refer to them by id or name. Failed expectations are reported without ending
 * the work, so one failure can lead to others.
 */
#include "RichDrawing.h"

#include "FeatureHolder.h"
#include "Story.h"
#include "Utils/TransactionHelpers.h"
#include "WidthFollower.h"
#include "attributes/GeneralAttributes.h"
#include "attributes/PropertySetPaths.h"
#include "attributes/fields/VyrePropertyField.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbDictionary.h"
#include "database/OxDbLine.h"
#include "expressions/ExpressionAttribute.h"
#include "expressions/ExpressionTypeInfo.h"
#include "framework/KivObjectLists.h"
#include "properties/VyrePropertySetDefSpec.h"
#include "settings/classes/VyreDbClassNode.h"
#include "settings/styles/VyreDbStyle.h"
#include "settings/tree/TreeById.h"
#include "settings/tree/VyreDbSettingsNode.h"
#include "support/DrawingTest.h"
#include "typeinfo/DistanceTypeInfos.h"
#include "typeinfo/TypeInfoClasses.h"

VYRE_DEFINE_CLASS(FeatureHolder, VyreDbObject, .creator = oxrxCreate<FeatureHolder>, .dxfName = u"FEATURE_HOLDER")

namespace {

using A = VyreAttribute;

// The kind is used twice: as an atom, and to look up the type information in the node's own
// database.
std::uint32_t define(VyreDbClassNode& node, A::Kind kind, const CString& name) {
    return node.createUserDefinedAttribute(VyreAtom(kind), name, {}, A::getTypeInfo(kind, node.database()));
}

CString fieldOf(std::uint32_t id) {
    return VyrePropertyField::makeFieldCode(id, {}, VyrePropertyField::kNumbers);
}

// Returns the attribute's name as it is nameInFormula in formulas.
CString nameInFormula(std::uint32_t id) {
    return u"{" + CString(VyreAtom(id).name(true)) + u"}";
}

}  // namespace

// Needs a drawing with at least three signs, because the first three are used without a check.
// They are listed before another sign is added below, so the indices refer to signs of the story.
static void addWhatUsersAdd(OxDbDatabase& drawing) {
    const auto signs = kivObjectsOfClass(&drawing, VyreDbRoadSign::desc());
    const SmartObject<VyreDbClassNode> node(VyreDbClassNode::getClassNode(&drawing, VyreDbRoadSign::desc(), true),
                                            OxDb::kForWrite);
    // Adds an attribute of each type that users can choose.
    CString fields = u"Fields:";
    // Each class derived from one of the listed base classes gives an attribute that is named
    // after it. An id of 0 means that none was created, so no field refers to it.
    for (const auto& [kind, baseName] : getTypeInfoClassNames()) {
        std::vector<OxRxClass*> classes;
        getDerivedClasses(oxrxFindOxRxClass(baseName), classes);
        for (const OxRxClass* const info : classes)
            if (const std::uint32_t id = node->createUserDefinedAttributeFromClass(kind, info->name(), {}, info))
                fields += u" " + fieldOf(id);
    }
    const VyreAttributeTypeInfoExpression length(std::make_unique<VyreAttributeTypeInfoDistance>());
    const std::uint32_t load = define(*node, A::kDOUBLE, u"Snow Load"), wind = define(*node, A::kDOUBLE, u"Wind Load"),
                        label = define(*node, A::kMTEXTWITHPROPERTIES, u"Label"),
                        sum = node->createUserDefinedAttribute(VyreAtom(A::kEXPRESSION), u"Load", {}, &length);
    // With a snow load of 3, a wind load of 5 and a board height of 0.5, the result is 3 * 0.5 + 5
    // - 0.1 = 6.4.
    node->setAttribute(VyreAttributeExpr::makeAttribute(
        sum, nameInFormula(load) + u" * {Board Height} + " + nameInFormula(wind) + u" - 0.1"));
    // This value of the class node is for signs without their own. The first sign gets 3 below,
    // the second keeps relying on the 2.
    node->setDouble(load, 2);

    const SmartObject<VyreDbRoadSign> sign(signs[0], OxDb::kForWrite), other(signs[1], OxDb::kForWrite);
    sign->setDouble(load, 3);
    sign->setDouble(wind, 5);
    // The paths are updated before the index of one of them is requested for a field.
    EXPECT_TRUE(updatePropertySetPaths(&drawing));
    const CString ofSet = VyrePropertyField::makeFieldCode(getPropertySetPathIndex(&drawing, u"Signs:Height"), {},
                                                           VyrePropertyField::kNumbers, nullptr, true);
    sign->setString(label, fields + u" " + fieldOf(load) + u" " + fieldOf(wind) + u" " + fieldOf(sum) + u" " + ofSet);
    // Older releases wrote the numbers of attributes.
    CString numbers;
    numbers.Format(u"<[%u]> and <[%u]>", load, wind);
    other->setString(label, numbers);
    // This formula is set on a single sign, not on the class node. With a width of 3.5 and this
    // sign's snow load of 3, it gives 2 * 3.5 * 3 = 21.
    sign->setAttribute(VyreAttributeExpr::makeAttribute(kBoardArea, u"2 * {Board Width} * " + nameInFormula(load)));
    // A name chosen by the user that the module has registered, too.
    other->setName(VyreAtom::findOrCreate(u"Board Height", A::kATOM));

    // Use names of the module and of the product as keys.
    const OxDbObjectId styles = VyreDbTreeNode::getStyleRootNode(&drawing, true);
    for (const char16_t* const word : {u"Board Height", u"Description", u"Mine"}) {
        const VyreAtom key = VyreAtom::findOrCreate(word, A::kATOM);
        EXPECT_FALSE(VyreDbTreeNode::addNewChildById(styles, std::make_unique<VyreDbStyle>(key)).isNull());
        EXPECT_FALSE(node->addClassification(key).isNull());
        VyreDbSettingsNode::findSettingsNodeByPath(&drawing, CString(u"Of us\\") + word,
                                                   VyreDbSettingsNode::PathMode::Create);
    }

    NewObject holder(std::make_unique<FeatureHolder>());
    OxDbObjectId id;
    const SmartObject<OxDbDictionary> names(drawing.namedObjectsDictionaryId(), OxDb::kForWrite);
    EXPECT_EQ(names->setAt(u"FEATURE", holder.get(), id), Quarn::eOk);
    // The feature refers to the first sign but has a snow load of its own: 4, where the sign has 3
    // and the class node 2.
    holder->feature = VyreFeatureAnchorDefinition(7, signs[0]);
    holder->feature.setDouble(load, 4);
    holder->feature.registerAttributesForCompare({load, wind, kBoardHeight});
    holder->attribute = wind;
    holder.keep();

    // The line is added before the last sign, because the header promises that the last entity is
    // a sign.
    NewObject line(std::make_unique<OxDbLine>(OxGePoint3d(-5, -5, 0), OxGePoint3d()));
    EXPECT_EQ(transAddToModelSpace(line.get(), &drawing), Quarn::eOk);
    line.keep();
    EXPECT_TRUE(WidthFollower::follow(
        signs[2], VyreDbRoadSign::addTo(&drawing, u"Last", u"A long text", RoadSignKind::Warning, {40, 4, 0})));
    // Comes after follow(), so that the new relation is part of the network that is evaluated.
    VyreDbAssocManager::evaluateTopLevelNetwork({}, &drawing, nullptr, {});
}

// The step named "undo and redo" is still taken, and those after it are left out. If no step had
// this name, all would be taken.
void makeRichDrawing(const CString& file) {
    Story story;
    for (const Story::Step& step : Story::steps) {
        EXPECT_TRUE((story.*step.take)()) << step.name;
        if (std::string_view(step.name) == "undo and redo") break;
    }
    addWhatUsersAdd(*story.drawing);
    EXPECT_EQ(host().saveDocumentAs(story.drawing, file), Quarn::eOk);
}
