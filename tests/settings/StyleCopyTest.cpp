/*
 * Checks what comes along when objects or styles are copied from one drawing to another: styles,
 * folders, class attributes, layers and nested nodes. Copies are made by cloning objects,
 * inserting a drawing, binding an external reference or exporting with
 * VyreDbStyle::exportToDatabase. The fixture's drawing is the source, with an entity that uses the
 * style Main of value 1. Targets are often filled first with a rival style of value 2 or the owner
 * "State", so the result shows which side has won. Other tests make a copy fail midway and look
 * for remains. Classes defined here must be registered with rxInit and oxrxBuildClassHierarchy
 * before a node of them is made.
 */
#include <cstdlib>
#include <optional>

#include "StyleCopyTest.h"
#include "Utils/FreshProcess.h"
#include "Utils/TransactionHelpers.h"
#include "attributes/fields/VyreDbAttributeBucket.h"
#include "database/OxDbBlockReference.h"
#include "database/OxDbDictionary.h"
#include "database/OxDbLine.h"
#include "database/OxDbProxy.h"
#include "database/OxDbStyleObjects.h"
#include "expressions/ExpressionAttribute.h"
#include "expressions/ExpressionTypeInfo.h"
#include "framework/KivObjectLists.h"
#include "machine/Paths.h"
#include "machine/TestMachine.h"
#include "runtime/OxRxEvent.h"
#include "settings/base/DrawingSettings.h"
#include "settings/base/SettingIds.h"
#include "settings/tree/TreeCopy.h"
#include "settings/tree/VyreDbTreeNodeCloneHelper.h"
#include "typeinfo/DistanceTypeInfos.h"
#include "typeinfo/VyreAttributeTypeInfoDouble.h"
#include "units/UnitTable.h"

// A node that has nested items: nodes elsewhere in the tree that belong to it and are copied with it. Here, these are
// the children of the node "Parts" next to it.
class NodeWithParts : public VyreDbTreeNode {
    VYRE_DECLARE_CLASS(NodeWithParts);
    using VyreDbTreeNode::VyreDbTreeNode;
    // The list of nested items isn't stored but gathered from the present children of "Parts" at
    // each query. The caller supplies the list inside the attribute, and the ids are appended to
    // it. Other attributes are left to the base class.
    bool getAttribute(VyreAttribute& attribute, const Key& key) const override {
        if (attribute.id() != kGeneralNestedItems) return VyreDbTreeNode::getAttribute(attribute, key);
        VyreDbTreeOidList parts;
        // The search starts at the parent, because "Parts" is a sibling of this node and not its
        // child.
        getChildrenByFilter(::findChildByKey(getParentId(), partsKey()), parts);
        for (const OxDbObjectId part : parts) attribute.value<KivULongPtrList*>()->add_tail(part.value());
        return true;
    }
    static VyreAtom partsKey() { return VyreAtom::findOrCreate(u"Parts", VyreAttribute::kATOM); }
};
VYRE_DEFINE_CLASS(NodeWithParts, VyreDbTreeNode, .creator = oxrxCreate<NodeWithParts>, .dxfName = u"NODE_WITH_PARTS")

TEST_F(StyleCopyTest, ObjectsKeepTheirStyleInOtherDrawings) {
    for (const auto& [name, copy] : ways)
        for (const bool hasStyle : {false, true}) {
            SCOPED_TRACE(testing::Message() << name << (hasStyle ? ", the target has the style" : ""));
            auto target = std::make_unique<OxDbDatabase>(true, true);
            // A way of copying may put another drawing into target. Comparing with this pointer
            // tells whether the prepared drawing is still the one in use; if not, its styles and
            // layers don't count.
            OxDbDatabase* const given = target.get();
            if (hasStyle) {
                // The target gets its own style, owner and layer, which differ from the source in
                // value (2 instead of 1), text ("State" instead of "City") and color (2 instead of
                // 1).
                const Styles present(*target, 2);
                addOwner(*target, u"State");
                addSigns(*target, 2);
            }
            copy(drawing, entity, target);
            const SmartObject<VyreDbEntity> clone(entityIn(*target));
            ASSERT_TRUE(clone);
            const OxDbObjectId style = clone->getObjectId(styleOfEntity);
            ASSERT_EQ(style.database(), target.get());
            EXPECT_EQ(style, styleNamed(*target, u"Main"));
            // The entity's own value must win over the class value, which is "City" or "State"
            // depending on the target.
            EXPECT_EQ(clone->getString(owner), u"Mine");
            EXPECT_EQ(clone->layer(), u"Signs");
            ASSERT_EQ(clone->layerId().database(), target.get());
            // Color 2 shows that the layer of the prepared target was kept, color 1 that the layer
            // came from the source.
            EXPECT_EQ(colorOf(clone->layerId()), hasStyle && target.get() == given ? 2 : 1);
            // The reference to "Ends" is expected where the style came from the source. A style
            // that the target already had is left as it was.
            if (!hasStyle || target.get() != given) {
                const OxDbObjectId styles = VyreDbTreeNode::getStyleRootNode(target.get(), false);
                EXPECT_EQ(read(style)->getObjectId(kGeneralObjectHardPointerId), findChildByKey(styles, key(u"Ends")));
            }
            const auto classNode = classNodeIn(*target);
            ASSERT_TRUE(classNode);
            const SmartObject<VyreDbClassFolderNode> folder(clone->getParentFolderId());
            ASSERT_TRUE(folder);
            EXPECT_EQ(getTreeNodeKey(folder->objectId()), key(u"North"));
            // The folder has to hang below the folder of the target's class node. A copy with the
            // right key in another place would be lost to the class.
            EXPECT_EQ(getTreeParentId(folder->objectId()), classNode->folderId());
            EXPECT_EQ(classNode->getString(owner), hasStyle && target.get() == given ? u"State" : u"City");
            EXPECT_FALSE(classNode->findDefinition(owner).isNull());
            EXPECT_TRUE(VyreAttribute::lookupTypeInfo(owner, target.get()));
            EXPECT_EQ(valueOf(style), hasStyle && target.get() == given ? 2 : 1) << "the target's style must be kept";
            EXPECT_EQ(getTreeParentId(style),
                      findChildByKey(VyreDbTreeNode::getStyleRootNode(target.get(), false), key(u"Roads")));
        }
}

TEST_F(StyleCopyTest, ObjectsInNestedBlocksKeepTheirFolder) {
    OxDbDatabase site(true, true), target(true, true);
    classNodeIn(target, true);
    OxDbObjectId block;
    // The drawing becomes a block of site, and site is then inserted into the target. So the
    // entity is reached inside a block definition and not in model space.
    ASSERT_EQ(site.insert(block, u"Block", &drawing), Quarn::eOk);
    NewObject shown(std::make_unique<OxDbBlockReference>(OxGePoint3d(), block));
    ASSERT_EQ(transAddToModelSpace(shown.get(), &site), Quarn::eOk);
    ASSERT_EQ(shown.keep(), Quarn::eOk);
    ASSERT_EQ(target.insert(OxGeMatrix3d::kIdentity, &site), Quarn::eOk);
    const auto copies = kivObjectsOfClass(&target, VyreDbEntity::desc());
    ASSERT_EQ(copies.size(), 1u);
    EXPECT_EQ(getTreeNodeKey(SmartObject<VyreDbEntity>(copies[0])->getParentFolderId()), key(u"North"));
}

TEST_F(StyleCopyTest, StylesAndRecordsOfClassValuesAreCopied) {
    // The entity doesn't use this style itself. It is just the value of a class attribute, so the
    // copy must follow the values of the class node to find it.
    const std::uint32_t usualStyle = addAttribute(u"Usual style", addNode<VyreDbStyle>(source.roads, u"Usual"));
    OxDbObjectId layer, textStyle;
    ASSERT_EQ(addNewRecord<OxDbLayerTableRecord>(drawing.layerTableId(), u"Usual", layer), Quarn::eOk);
    ASSERT_EQ(addNewRecord<OxDbTextStyleTableRecord>(drawing.textStyleTableId(), u"Usual", textStyle), Quarn::eOk);
    const std::uint32_t records[] = {addAttribute(u"Usual layer", layer), addAttribute(u"Usual text", textStyle)};
    // The line is a class value like the layer and the text style, but it is an entity and has to
    // stay behind.
    NewObject line(std::make_unique<OxDbLine>());
    ASSERT_EQ(transAddToModelSpace(line.get(), &drawing), Quarn::eOk);
    addAttribute(u"Usual line", line->objectId());
    ASSERT_EQ(line.keep(), Quarn::eOk);
    for (const bool hasStyle : {false, true}) {
        OxDbDatabase target(true, true);
        classNodeIn(target, true);
        // In the second round the target has its own "Usual", and the class value must refer to
        // that style.
        if (hasStyle) addNode<VyreDbStyle>(Styles(target, 2).roads, u"Usual");
        OxDbIdMapping map;
        ASSERT_EQ(drawing.wblockCloneObjects(list(entity), target.modelSpaceId(), map, OxDb::kKeepPresent), Quarn::eOk);
        const OxDbObjectId style = styleNamed(target, u"Usual");
        EXPECT_FALSE(style.isNull());
        EXPECT_EQ(classNodeIn(target)->getObjectId(usualStyle), style);
        for (const std::uint32_t id : records) EXPECT_EQ(kivObjectName(classNodeIn(target)->getObjectId(id)), u"Usual");
        EXPECT_TRUE(kivObjectsOfClass(&target, OxDbLine::desc()).empty()) << "entities aren't copied";
        EXPECT_EQ(lostNodesIn(target), u"");
    }
}

TEST_F(StyleCopyTest, ADrawingCanBeInsertedAsABlockWhoseNameItContains) {
    OxDbObjectId block;
    ASSERT_EQ(addNewRecord<OxDbBlockTableRecord>(drawing.blockTableId(), u"Site", block), Quarn::eOk);
    // The value of "Symbol" brings the source's block "Site" along, while the inserted drawing
    // itself is to become a block "Site" in the target. Both want the same name.
    addAttribute(u"Symbol", block);
    OxDbDatabase target(true, true);
    classNodeIn(target, true);
    EXPECT_EQ(target.insert(block, u"Site", &drawing), Quarn::eOk);
}

TEST_F(StyleCopyTest, StylesOfOtherModulesObjectsAreCopied) {
    // An object that another module has added to the entity
    NewObject added(std::make_unique<VyreDbAttributeBucket>());
    // The new style can be reached just by way of the entity's extension dictionary and the bucket
    // in it, not through an attribute of the entity.
    added->bucket().setObjectId(kGeneralObjectHardPointerId, addNode<VyreDbStyle>(source.roads, u"Added"));
    SmartObject<VyreDbEntity>(entity, OxDb::kForWrite)->createExtensionDictionary();
    // This id first names the dictionary and then receives the id of the new entry in setAt.
    OxDbObjectId id = SmartObject<VyreDbEntity>(entity)->extensionDictionary();
    ASSERT_EQ(SmartObject<OxDbDictionary>(id, OxDb::kForWrite)->setAt(u"ADDED", added.get(), id), Quarn::eOk);
    ASSERT_EQ(added.keep(), Quarn::eOk);
    for (const Way& way : ways) {
        Target target = std::make_unique<OxDbDatabase>(true, true);
        classNodeIn(*target, true);
        way.copy(drawing, entity, target);
        EXPECT_FALSE(styleNamed(*target, u"Added").isNull()) << way.name;
    }
}

TEST_F(StyleCopyTest, KeepsNamedObjectsThatTheStyleDoesNotUse) {
    OxDbDatabase target(true, true);
    OxDbObjectId wireframe;
    ASSERT_EQ(findEntry(target.visualStyleDictionaryId(), u"Wireframe", wireframe), Quarn::eOk);
    // Gives the target's visual style a value of its own, so that it would show if the export
    // replaced it.
    SmartObject<OxDbVisualStyle>(wireframe, OxDb::kForWrite)->setTrait(OxDbVisualStyle::kDisplayStyles, 4);
    ASSERT_EQ(VyreDbStyle::exportToDatabase(list(source.main), &target), Quarn::eOk);
    EXPECT_EQ(SmartObject<OxDbVisualStyle>(wireframe)->trait(OxDbVisualStyle::kDisplayStyles), 4);
}

TEST_F(StyleCopyTest, CopiesCanBeUndone) {
    // The case "bind" reads the drawing from this file, so it must be saved with its contents
    // complete.
    ASSERT_EQ(drawing.saveAs(u"C:\\site.dwg"), Quarn::eOk);
    const std::pair<const char*, std::function<void(OxDbDatabase&)>> ways[] = {
        {"insert", [&](OxDbDatabase& to) { EXPECT_EQ(to.insert(OxGeMatrix3d::kIdentity, &drawing), Quarn::eOk); }},
        {"objects",
         [&](OxDbDatabase& to) {
             OxDbIdMapping map;
             EXPECT_EQ(drawing.wblockCloneObjects(list(entity), to.modelSpaceId(), map, OxDb::kKeepPresent),
                       Quarn::eOk);
         }},
        {"bind",
         [&](OxDbDatabase& to) {
             OxDbObjectId block;
             EXPECT_EQ(to.attachXref(u"C:\\site.dwg", u"Site", block), Quarn::eOk);
             EXPECT_EQ(to.bindXref(block), Quarn::eOk);
         }},
        {"styles",
         [&](OxDbDatabase& to) { EXPECT_EQ(VyreDbStyle::exportToDatabase(list(source.main), &to), Quarn::eOk); }},
    };
    for (const auto& [name, copy] : ways)
        for (const bool hasClassNode : {false, true}) {
            SCOPED_TRACE(testing::Message() << name << (hasClassNode ? ", the target has the class node" : ""));
            OxDbDatabase target(true, true);
            // Made before the first undo mark, so the undo doesn't remove this node and state can
            // list its children in each round.
            const OxDbObjectId styles = VyreDbTreeNode::getStyleRootNode(&target, true);
            if (hasClassNode) classNodeIn(target, true);
            // Sums up in one text what a copy can add: nodes below the style root, the style, the
            // entity and the attribute definition. Comparing two texts then checks them together.
            const auto state = [&] {
                const auto classNode = classNodeIn(target);
                return childrenOf(styles, true) + (styleNamed(target, u"Main").isNull() ? u"" : u"; a style") +
                       (entityIn(target).isNull() ? u"" : u"; an entity") +
                       (classNode && !classNode->findDefinition(owner).isNull() ? u"; an attribute" : u"");
            };
            const CString before = state();
            undoMark(&target);
            copy(target);
            undoMark(&target);
            const CString after = state();
            // Without a visible change, the comparisons after undo and redo would prove nothing.
            EXPECT_NE(after, before);
            // The second round shows that a redo leaves the drawing in a state that can be undone
            // again.
            for (int round = 0; round < 2; ++round) {
                EXPECT_TRUE(undo(&target));
                EXPECT_EQ(state(), before);
                EXPECT_TRUE(redo(&target));
                EXPECT_EQ(state(), after);
            }
        }
}

// --- copying styles ---

namespace {
// The callback in the next test captures nothing, so it takes its answers from these variables and
// records the names in asked. Each case has to set them anew.
std::vector<CString> asked;
std::uint32_t answer = 0;
std::uint8_t forAll = 0;
}  // namespace

TEST_F(StyleCopyTest, TheUserDecidesWhatHappensToExistingStyles) {
    addNode<VyreDbStyle>(source.roads, u"Second");
    OxArray<OxDbObjectId> both = list(source.main);
    both.append(styleNamed(drawing, u"Second"));

    // Both names exist in the target, so there are two questions unless the first answer settles
    // the matter. With kReplace for all, one question is enough and Main gets the value 1. With
    // kStop the first question is also the last, and Main keeps 2.
    const struct {
        std::uint32_t answer;
        bool forAll;
        const char16_t* roads;
        double main;
        std::size_t questions;
    } cases[] = {
        {VyreNameConflictRecord::kKeepPresent, false, u"Main Second", 2, 2},
        {VyreNameConflictRecord::kAddRenamed, false, u"Main Second New.Main.1 New.Second.1", 2, 2},
        {VyreNameConflictRecord::kReplace, false, u"Main Second", 1, 2},
        {VyreNameConflictRecord::kReplace, true, u"Main Second", 1, 1},
        {VyreNameConflictRecord::kStop, false, u"Main Second", 2, 1},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.answer);
        OxDbDatabase target(true, true);
        const Styles present(target, 2);
        addNode<VyreDbStyle>(present.roads, u"Second");
        // A default child that the source doesn't have. Replacing Main must change the node in
        // place, so that its id, this child and the reference to it stay valid.
        const OxDbObjectId child = addNode<VyreDbStyle>(present.main, u"Child");
        setDefaultChildId(present.main, child);
        asked.clear();
        answer = test.answer;
        forAll = test.forAll;
        VyreNameConflictRecord record;
        // The text "New" becomes the first part of the new names, as in "New.Main.1".
        record.setCallback([](CString name, OxDbObjectId, std::uintptr_t, CString& text, std::uint8_t& applyToAll) {
            asked.push_back(name);
            text = u"New";
            applyToAll = forAll;
            return answer;
        });
        ASSERT_EQ(VyreDbStyle::exportToDatabase(both, &target, &record), Quarn::eOk);
        EXPECT_EQ(childrenOf(present.roads), test.roads);
        EXPECT_EQ(valueOf(present.main), test.main);
        EXPECT_EQ(findChildByKey(present.main, key(u"Child")), child) << "a replaced node keeps its children";
        EXPECT_EQ(getDefaultChildId(present.main, false), child);
        EXPECT_EQ(asked.size(), test.questions) << "the user must not be asked about parents";
        // Looks into both drawings, as a helper object could be left behind on either side.
        for (OxDbDatabase* const each : {&drawing, &target}) {
            const SmartObject<OxDbDictionary> named(each->namedObjectsDictionaryId());
            for (const auto& entry : named->entries())
                EXPECT_EQ(CString(entry.name).Find(u"CLONE_HELPER"), -1) << "temporary objects must be removed";
        }
    }
}

TEST_F(StyleCopyTest, ReplacedStylesKeepTheirExtensionDictionary) {
    // Puts a node under the given name into the extension dictionary of a style and returns the
    // node's id.
    const auto attach = [](OxDbObjectId style, const char16_t* name) {
        const auto node = write(style);
        EXPECT_EQ(node->createExtensionDictionary(), Quarn::eOk);
        const SmartObject<OxDbDictionary> dictionary(node->extensionDictionary(), OxDb::kForWrite);
        OxDbObjectId id;
        auto* const attached = new VyreDbTreeNode;
        EXPECT_EQ(dictionary->setAt(name, attached, id), Quarn::eOk);
        // The dictionary owns the node from here on, but it is still open and must be closed
        // before others can open it.
        attached->close();
        return id;
    };
    OxDbDatabase target(true, true);
    const Styles present(target, 2);
    // Both styles now have a dictionary with one entry. Replacing the style takes over the value
    // 1, but the entry "TARGET" stays and "SOURCE" isn't brought along.
    attach(source.main, u"SOURCE");
    const OxDbObjectId attached = attach(present.main, u"TARGET");
    VyreNameConflictRecord record = replacingAll();
    ASSERT_EQ(VyreDbStyle::exportToDatabase(list(source.main), &target, &record), Quarn::eOk);
    EXPECT_EQ(valueOf(present.main), 1);
    EXPECT_FALSE(attached.isEffectivelyErased());
    const SmartObject<OxDbDictionary> dictionary(read(present.main)->extensionDictionary());
    ASSERT_TRUE(dictionary);
    OxDbObjectId there;
    EXPECT_EQ(dictionary->getAt(u"TARGET", there), Quarn::eOk);
    EXPECT_NE(dictionary->getAt(u"SOURCE", there), Quarn::eOk);
}

TEST_F(StyleCopyTest, ExportedStylesReferToFoldersAndAttributesOfTheTarget) {
    const OxDbObjectId folder = SmartObject<VyreDbEntity>(entity)->getParentFolderId();
    // Neither object is a style: one is a folder, the other the definition of an attribute. The
    // reference has to lead to their counterparts in the target.
    for (const OxDbObjectId referred : {folder, classNodeIn(drawing)->findDefinition(owner)}) {
        write(source.main)->setObjectId(kGeneralObjectHardPointerId, referred);
        OxDbDatabase target(true, true);
        // The target has the attribute in another category than the source.
        auto info = std::make_unique<VyreAttributeTypeInfoString>();
        info->setCategory(VyreCategory::Unclassified);
        classNodeIn(target, true)->addUserAttributeEntry(owner, std::move(info));
        ASSERT_EQ(VyreDbStyle::exportToDatabase(list(source.main), &target), Quarn::eOk);
        const OxDbObjectId there = read(styleNamed(target, u"Main"))->getObjectId(kGeneralObjectHardPointerId);
        // Ids differ between drawings, so the nodes are compared by key.
        EXPECT_EQ(getTreeNodeKey(there), getTreeNodeKey(referred));
        VyreDbTreeOidList definitions;
        classNodeIn(target)->getDefinitions(definitions);
        // A second definition would mean that the other category made the copy treat the attribute
        // as a new one.
        EXPECT_EQ(definitions.size(), 1u);
    }
}

TEST_F(StyleCopyTest, ExportedStylesKeepLengthsThatUsersHaveAdded) {
    const VyreAttributeTypeInfoDistance distance;
    // The type info marks the number as a distance. Without it, the value would be a plain number
    // with no unit to convert.
    const std::uint32_t depth =
        classNodeIn(drawing)->createUserDefinedAttribute(VyreAttribute::kDOUBLE, u"Depth", {}, &distance);
    write(getRootSettingsNodeId(&drawing))->setInt(kSettingsDrawingUnit, kMillimetre);
    write(source.main)->setDouble(depth, 2);
    constexpr std::int16_t millimetres = 4, metres = 6;
    // The source measures in millimetres, so a depth of 2 stays 2 in a target in millimetres and
    // becomes 2 / 1000 = 0.002 in one in metres.
    for (const auto& [unit, expected] : {std::pair{millimetres, 2.0}, {metres, 0.002}}) {
        OxDbDatabase target(true, true);
        target.setInsunits(unit);
        ASSERT_EQ(VyreDbStyle::exportToDatabase(list(source.main), &target), Quarn::eOk);
        EXPECT_DOUBLE_EQ(read(styleNamed(target, u"Main"))->getDouble(depth), expected);
    }
}

TEST_F(StyleCopyTest, ExportedStylesDontBringEntitiesAlong) {
    OxDbObjectId block, inBlock, inLayout, attached;
    ASSERT_EQ(addNewRecord<OxDbBlockTableRecord>(drawing.blockTableId(), u"Symbol", block), Quarn::eOk);
    // Makes one entity inside the block "Symbol" and one in paper space, each with its id stored
    // for the loop below.
    for (const auto& [place, id] : {std::pair{block, &inBlock}, {drawing.paperSpaceId(), &inLayout}}) {
        NewObject made(std::make_unique<VyreDbEntity>());
        ASSERT_EQ(SmartObject<OxDbBlockTableRecord>(place, OxDb::kForWrite)->appendEntity(*id, made.get()), Quarn::eOk);
        made.keep();
    }
    SmartObject<OxDbObject>(drawing.modelSpaceId(), OxDb::kForWrite)->createExtensionDictionary();
    const OxDbObjectId dictionary = SmartObject<OxDbObject>(drawing.modelSpaceId())->extensionDictionary();
    // This entity belongs to a dictionary and not to a block, so looking through blocks wouldn't
    // find it.
    NewObject made(std::make_unique<VyreDbEntity>());
    ASSERT_EQ(SmartObject<OxDbDictionary>(dictionary, OxDb::kForWrite)->setAt(u"ADDED", made.get(), attached),
              Quarn::eOk);
    made.keep();
    VyreNameConflictRecord replacing = replacingAll();
    for (const OxDbObjectId referred : {entity, inLayout, attached, inBlock, block}) {
        write(source.main)->setObjectId(kGeneralObjectHardPointerId, referred);
        const bool withBlock = referred == inBlock || referred == block;  // a copied block is complete
        OxDbDatabase target(true, true);
        for (int time = 0; time < 2; ++time) {
            ASSERT_EQ(VyreDbStyle::exportToDatabase(list(source.main), &target, &replacing), Quarn::eOk);
            // The flag counts as 0 or 1 here: just the entity inside the copied block may arrive.
            // The second export must not add another one.
            EXPECT_EQ(kivObjectsOfClass(&target, VyreDbEntity::desc()).size(), withBlock);
        }
        const bool isNull = read(styleNamed(target, u"Main"))->getObjectId(kGeneralObjectHardPointerId).isNull();
        // The reference survives if it names the block itself. If it names the entity in the
        // block, the block is copied, but the reference becomes null.
        EXPECT_EQ(isNull, referred != block);
        ASSERT_EQ(VyreDbStyle::exportToDatabase(list(entity), &target), Quarn::eOk);
        EXPECT_FALSE(entityIn(target).isNull()) << "the caller has listed the entity itself";
    }
}

TEST_F(StyleCopyTest, ListenersCanAddEntitiesDuringAnExport) {
    struct Listener : OxRxEventReactor {
        explicit Listener(OxDbDatabase& source) {
            // Filled before the listener is registered, so this insertion doesn't call
            // endDeepClone.
            EXPECT_EQ(site.insert(OxGeMatrix3d::kIdentity, &source), Quarn::eOk);
            oxrxEvent()->addReactor(this);
        }
        void endDeepClone(OxDbIdMapping& map) override {
            // Must come first: the insertion below is a copy too, and its end would call this
            // method again and again.
            oxrxEvent()->removeReactor(this);
            OxDbDatabase* target = nullptr;
            ASSERT_EQ(map.destination(target), Quarn::eOk);
            EXPECT_EQ(target->insert(OxGeMatrix3d::kIdentity, &site), Quarn::eOk);
        }
        OxDbDatabase site{true, true};
    } listener(drawing);
    OxDbDatabase target(true, true);
    ASSERT_EQ(VyreDbStyle::exportToDatabase(list(source.main), &target), Quarn::eOk);
    // The export leaves out entities that a style refers to, but it must not remove one that
    // somebody else has put into the target meanwhile.
    EXPECT_FALSE(entityIn(target).isNull());
}

TEST_F(StyleCopyTest, FailedCopiesDontKeepNamesOccupied) {
    struct Failing : OxRxEventReactor {
        Failing() { oxrxEvent()->addReactor(this); }
        ~Failing() override { oxrxEvent()->removeReactor(this); }
        // Reports an error at the point where the copied objects exist and their references are
        // about to be translated.
        void beginDeepCloneXlation(OxDbIdMapping&, Quarn::ErrorStatus* status) override {
            *status = Quarn::eInvalidInput;
        }
    };
    OxDbDatabase target(true, true);
    const OxDbObjectId roads = addNode(VyreDbTreeNode::getStyleRootNode(&target, true), u"Roads");
    {
        // The block ends the listener's life, so it no longer interferes when the node is added
        // below.
        const Failing failing;
        EXPECT_EQ(target.insert(OxGeMatrix3d::kIdentity, &drawing), Quarn::eInvalidInput);
    }
    // If a remnant of the failed copy still held the name "Main" below "Roads", the new node
    // couldn't be added under it.
    EXPECT_FALSE(addNode<VyreDbStyle>(roads, u"Main").isNull());
}

namespace {

// A style that can't be copied at the first attempt.
class StubbornStyle : public VyreDbStyle {
    VYRE_DECLARE_CLASS(StubbornStyle);
    using VyreDbStyle::VyreDbStyle;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override {
        const auto type = filer->filerType();
        const bool isCopied = type == OxDbDwgFiler::kDeepCloneFiler || type == OxDbDwgFiler::kWblockCloneFiler;
        // The counter advances just for the two copying filers, so saving or undo doesn't use up
        // the failure. The first copy gets eOutOfMemory and later ones work, so a second attempt
        // inside the same operation would hide the error.
        return isCopied && !copies++ ? Quarn::eOutOfMemory : VyreDbStyle::dwgOutFieldsVersioned(filer, version);
    }
    // Static, so the const method can change it. It isn't reset, so one copy fails per process.
    static inline int copies = 0;
};
VYRE_DEFINE_CLASS(StubbornStyle, VyreDbStyle, .creator = oxrxCreate<StubbornStyle>, .dxfName = u"STUBBORN_STYLE")

// A faulty listener: it throws an exception whenever an object is erased.
struct Throwing : OxDbDatabaseReactor {
    explicit Throwing(OxDbDatabase& drawing) : drawing(drawing) { drawing.addReactor(this); }
    // The drawing is still needed here and must outlive the listener. In the test below, the
    // target is declared first and therefore destroyed last.
    ~Throwing() override { drawing.removeReactor(this); }
    void objectErased(const OxDbDatabase*, const OxDbObject*, bool) override { throw std::runtime_error("no"); }
    OxDbDatabase& drawing;
};

}  // namespace

TEST_F(StyleCopyTest, TheWholeCopyFailsIfAStyleCannotBeCopied) {
    StubbornStyle::rxInit();
    oxrxBuildClassHierarchy();
    const OxDbObjectId style = addNode<StubbornStyle>(VyreDbTreeNode::getStyleRootNode(&drawing, true), u"Stubborn");
    // Makes the entity depend on the stubborn style, so the insertion has to copy it.
    SmartObject<VyreDbEntity>(entity, OxDb::kForWrite)->setObjectId(styleOfEntity, style);
    OxDbDatabase target(true, true);
    // If the failed insertion erases what it has made so far, this listener throws in the middle
    // of it. The first error must still be returned, and no entity or stray node may remain.
    const Throwing throwing(target);
    EXPECT_EQ(target.insert(OxGeMatrix3d::kIdentity, &drawing), Quarn::eOutOfMemory);
    EXPECT_TRUE(entityIn(target).isNull());
    EXPECT_EQ(lostNodesIn(target), u"");
}

TEST_F(StyleCopyTest, SomeRootSettingsAreNeverReplacedByACopy) {
    constexpr std::uint32_t kept = 0x040343F2, foot = kSettingsFootToMeterConversion;
    OxDbDatabase target(true, true);
    const OxDbObjectId from = getRootSettingsNodeId(&drawing), to = getRootSettingsNodeId(&target);
    ASSERT_TRUE(from.isValid() && to.isValid());
    write(from)->setString(kept, u"source");
    write(from)->setString(kGeneralLayerName, u"source");
    write(to)->setInt(foot, kSurveyUnits);
    write(from)->setDouble(kSettingsCoordGridAzimuth, 1);
    write(to)->setDouble(kSettingsCoordGridAzimuth, 2);
    // The source has no value for this setting. The target's value must not be dropped for that
    // reason.
    write(to)->setDouble(kSettingsCoordRotToGridN, -1);
    write(to)->setString(kSettingsProjectName, u"Bridge");
    write(from)->setBool(kSettingsSetQuarnUnitVars, true);
    // The source asks for the unit variables to be set, but the unit chosen in the target has to
    // stay.
    constexpr std::int16_t chosenByUser = 5;
    target.setInsunits(chosenByUser);
    VyreNameConflictRecord record = replacingAll();
    // Both rounds use the same target. At first it lacks the setting, and the source's value must
    // not arrive; then it has its own, which must not be replaced.
    for (const bool hasOwn : {false, true}) {
        if (hasOwn) write(to)->setString(kept, u"own");
        ASSERT_EQ(VyreDbStyle::exportToDatabase(list(from), &target, &record), Quarn::eOk);
        // Shows that the root was really replaced. Otherwise the checks that follow would pass
        // without a copy.
        EXPECT_EQ(read(to)->getString(kGeneralLayerName), u"source");
        EXPECT_EQ(read(to)->hasAttribute(kept), hasOwn);
        EXPECT_EQ(read(to)->getString(kept), hasOwn ? u"own" : u"");
        EXPECT_EQ(read(to)->getInt(foot), kSurveyUnits) << "part of the unit";
        EXPECT_EQ(read(to)->getDouble(kSettingsCoordGridAzimuth), 2) << "part of the coordinate system";
        EXPECT_EQ(read(to)->getDouble(kSettingsCoordRotToGridN), -1) << "the same direction, but another angle";
        EXPECT_EQ(read(to)->getString(kSettingsProjectName), u"Bridge");
        EXPECT_EQ(target.insunits(), chosenByUser);
    }
    write(from)->setString(kSettingsProjectName, u"Tunnel");
    // Exports the root itself and then a child of it. Neither may bring the project name or the
    // unit into a target that has not set them.
    for (const OxDbObjectId id : {from, addNode(from, u"Child")}) {
        OxDbDatabase plain(true, true);
        constexpr std::int16_t surveyFeet = 21;
        plain.setInsunits(surveyFeet);
        ASSERT_EQ(VyreDbStyle::exportToDatabase(list(id), &plain), Quarn::eOk);
        EXPECT_EQ(read(getRootSettingsNodeId(&plain, false))->getString(kSettingsProjectName), u"");
        EXPECT_EQ(plain.insunits(), surveyFeet);
    }
}

TEST_F(StyleCopyTest, TheTemporaryDrawingIsConsumedOnlyByASuccessfulCopy) {
    OxDbDatabase target(true, true);
    auto temporary = std::make_unique<OxDbDatabase>(true, true);
    // An empty list is no error, but nothing is copied, so the temporary drawing has to stay with
    // the caller.
    EXPECT_EQ(VyreDbStyle::exportToDatabase({}, &target, temporary), Quarn::eOk);
    EXPECT_EQ(VyreDbStyle::exportToDatabase(list(source.main), nullptr, temporary), Quarn::eNoDatabase);
    OxArray<OxDbObjectId> ofTwoDrawings = list(source.main);
    // One id is from the source and one from the target, so there is no single drawing to copy
    // from.
    ofTwoDrawings.append(VyreDbTreeNode::getStyleRootNode(&target, true));
    EXPECT_EQ(VyreDbStyle::exportToDatabase(ofTwoDrawings, &target, temporary), Quarn::eInvalidInput);
    EXPECT_TRUE(temporary);
    EXPECT_EQ(VyreDbStyle::exportToDatabase(list(source.main), &target, temporary), Quarn::eOk);
    // The pointer is empty after success: the export has taken over the drawing, and the caller
    // must not use it any more.
    EXPECT_FALSE(temporary);
    EXPECT_EQ(valueOf(styleNamed(target, u"Main")), 1);
}

TEST_F(StyleCopyTest, StylesCannotBeCopiedIntoDrawingsOfALaterRelease) {
    OxDbDatabase later;
    // A proxy stands in for an object whose class isn't known here. Stored under the name "Root",
    // it takes the place of the tree's root, and the export has to refuse instead of adding nodes
    // to it.
    NewObject root(std::unique_ptr<OxDbObject>(OxDbProxy::make(std::make_shared<FiledClass>(), false)));
    OxDbObjectId id;
    const SmartObject<OxDbDictionary> named(later.namedObjectsDictionaryId(), OxDb::kForWrite);
    ASSERT_EQ(named->setAt(u"Root", root.get(), id), Quarn::eOk);
    ASSERT_EQ(root.keep(), Quarn::eOk);
    EXPECT_EQ(VyreDbStyle::exportToDatabase(list(source.main), &later), Quarn::eNotAllowedForThisProxy);
}

TEST_F(StyleCopyTest, TheCloneHelperListsNodesInOrder) {
    const OxDbObjectId id = add(new VyreDbTreeNodeCloneHelper);
    {
        const SmartObject<VyreDbTreeNodeCloneHelper> helper(id, OxDb::kForWrite);
        // A null id must be ignored, or the list would contain an entry that refers to nothing.
        helper->addTreeNode({});
        EXPECT_TRUE(helper->getIds().isEmpty());
        helper->addAllTreeNodes();
        // The root comes first, as a parent has to be in the list before its children.
        EXPECT_EQ(helper->getIds()[0], root);
        helper->addTreeNode(source.main);
    }
    OxArray<OxDbObjectId> branch;
    // Gathers the node itself and what lies below it. Nodes above it, such as the root, aren't
    // included.
    VyreDbTreeNodeCloneHelper::gatherSubtree(getTreeParentId(source.main), branch);
    EXPECT_EQ(branch[0], getTreeParentId(source.main));
    EXPECT_TRUE(branch.contains(source.main) && !branch.contains(root));
    // The block above has closed the helper, so it isn't open for writing while the drawing is
    // saved.
    const auto again = savedAndRead();
    const SmartObject<VyreDbTreeNodeCloneHelper> helper(id), there(in(*again, id));
    ASSERT_EQ(there->getIds().length(), helper->getIds().length());
    // Handles are kept in the file, whereas ids belong to one drawing. So handles show whether the
    // order has survived.
    for (int i = 0; i < there->getIds().length(); ++i)
        EXPECT_EQ(there->getIds()[i].handle(), helper->getIds()[i].handle());
}

TEST_F(StyleCopyTest, NestedItemsReplaceThoseOfTheTarget) {
    NodeWithParts::rxInit();
    oxrxBuildClassHierarchy();
    // Builds "Parts" with the given children next to the node "Whole", and returns "Whole". Both
    // drawings get the same layout with different parts and values.
    const auto fill = [](OxDbDatabase& drawing, std::initializer_list<const char16_t*> parts, double value) {
        const OxDbObjectId root = VyreDbTreeNode::getRootNode(&drawing, true);
        const OxDbObjectId place = addNode(root, u"Parts");
        for (const char16_t* const part : parts) write(addNode(place, part))->setDouble(kGeneralDouble, value);
        return addNode<NodeWithParts>(root, u"Whole");
    };
    const OxDbObjectId whole = fill(drawing, {u"Both", u"New"}, 1);
    OxDbDatabase target(true, true);
    const OxDbObjectId present = fill(target, {u"Both", u"Old"}, 2);
    const OxDbObjectId parts = findChildByKey(getTreeParentId(present), key(u"Parts"));
    const OxDbObjectId both = findChildByKey(parts, key(u"Both")), old = findChildByKey(parts, key(u"Old"));
    VyreNameConflictRecord record = replacingAll();
    // "Both" exists on each side and takes over the value 1 in its old place. "Old" isn't among
    // the source's parts, so it is erased.
    ASSERT_EQ(VyreDbStyle::exportToDatabase(list(whole), &target, &record), Quarn::eOk);
    EXPECT_EQ(valueOf(both), 1) << "must replace the existing item";
    EXPECT_TRUE(old.isErased());
}

// A style with one nested item: a node elsewhere in the tree that belongs to the style and is copied with it. The
// style's attribute kGeneralObjectHardPointerId refers to this node.
class StyleWithPart : public VyreDbStyle {
    VYRE_DECLARE_CLASS(StyleWithPart);
    using VyreDbStyle::VyreDbStyle;
    // Reports the one part by the id stored in the style. The part can therefore be anywhere in
    // the tree, even below the style itself.
    bool getAttribute(VyreAttribute& attribute, const Key& key) const override {
        if (attribute.id() != kGeneralNestedItems) return VyreDbStyle::getAttribute(attribute, key);
        attribute.value<KivULongPtrList*>()->add_tail(getObjectId(kGeneralObjectHardPointerId).value());
        return true;
    }
};
VYRE_DEFINE_CLASS(StyleWithPart, VyreDbStyle, .creator = oxrxCreate<StyleWithPart>, .dxfName = u"STYLE_WITH_PART")

TEST_F(StyleCopyTest, NestedItemsKeepTheirParent) {
    StyleWithPart::rxInit();
    oxrxBuildClassHierarchy();
    const OxDbObjectId label = addNode<StyleWithPart>(VyreDbTreeNode::getStyleRootNode(&drawing, true), u"Label");
    const OxDbObjectId child = addNode<StyleWithPart>(label, u"Child"), text = addNode(label, u"Text");
    write(label)->setObjectId(kGeneralObjectHardPointerId, text);
    // The part of "Child" lies below "Text", which is the part of "Label". So the same nodes are
    // reached both as children and as nested items, and must still be copied once and to the right
    // place.
    write(child)->setObjectId(kGeneralObjectHardPointerId, addNode(text, u"Text of child"));
    OxDbDatabase target(true, true);
    ASSERT_EQ(target.insert(OxGeMatrix3d::kIdentity, &drawing), Quarn::eOk);
    const OxDbObjectId there = findChildByKey(VyreDbTreeNode::getStyleRootNode(&target, false), key(u"Label"));
    // "Text" is expected first although "Child" was added before it.
    ASSERT_EQ(childrenOf(there), u"Text Child");
    EXPECT_EQ(childrenOf(findChildByKey(there, key(u"Text"))), u"Text of child");
    EXPECT_EQ(lostNodesIn(target), u"");

    // The node "Part" belongs to the label and is copied with it. If the target already has another node with this
    // name, the copied label must still refer to a copy of its own part.
    const auto addPart = [](OxDbDatabase& to, double value) {
        const OxDbObjectId part = addNode(VyreDbTreeNode::getStyleRootNode(&to, true), u"Part");
        write(part)->setDouble(kGeneralDouble, value);
        return part;
    };
    // The part is now a sibling of the label, so its name can clash with a node of the target.
    write(label)->setObjectId(kGeneralObjectHardPointerId, addPart(drawing, 1));
    OxDbDatabase another(true, true);
    const OxDbObjectId present = addPart(another, 2);
    ASSERT_EQ(another.insert(OxGeMatrix3d::kIdentity, &drawing), Quarn::eOk);
    const OxDbObjectId copied = findChildByKey(getTreeParentId(present), key(u"Label"));
    // The label refers to a copy with the source's value 1, while the target's own "Part" keeps
    // its 2.
    EXPECT_EQ(valueOf(read(copied)->getObjectId(kGeneralObjectHardPointerId)), 1);
    EXPECT_EQ(valueOf(present), 2);
}

TEST_F(StyleCopyTest, StylesOfBoundDrawingsAreMergedIntoTheTarget) {
    ASSERT_EQ(drawing.saveAs(u"C:\\site.dwg"), Quarn::eOk);
    for (const bool hasStyle : {false, true}) {
        OxDbDatabase target(true, true);
        if (hasStyle) {
            const Styles present(target, 2);
            addOwner(target, u"State");
        }
        OxDbObjectId block;
        ASSERT_EQ(target.attachXref(u"C:\\site.dwg", u"Site", block), Quarn::eOk);
        ASSERT_EQ(target.bindXref(block), Quarn::eOk);
        EXPECT_EQ(lostNodesIn(target), u"");
        const SmartObject<OxDbBlockTableRecord> site(block);
        // The bound drawing has become a block of the target, so its entities are found there and
        // not in model space.
        for (const OxDbObjectId id : site->entities()) {
            const OxDbObjectId style = SmartObject<VyreDbEntity>(id)->getObjectId(styleOfEntity);
            EXPECT_EQ(style, styleNamed(target, u"Main"));
            // A missing style gives 0, which fails the test without reading from an invalid id.
            EXPECT_EQ(style.isValid() ? valueOf(style) : 0, hasStyle ? 2 : 1);
            EXPECT_EQ(getTreeNodeKey(SmartObject<VyreDbEntity>(id)->getParentFolderId()), key(u"North"));
            const auto classNode = classNodeIn(target);
            ASSERT_TRUE(classNode);
            EXPECT_EQ(classNode->getString(owner), hasStyle ? u"State" : u"City");
            const SmartObject<VyreDbUserDefinedAttribute> definition(classNode->findDefinition(owner));
            ASSERT_TRUE(definition);
            // Changes the class value after the binding. The definition can follow just if it is
            // still connected to the class node it was merged into.
            classNode->setString(owner, u"County");
            CString kept;
            definition->defaultValue().getString(kept);
            EXPECT_EQ(kept, u"County") << "the definition is notified of the new value";
        }
    }
}

// --- drawings from other processes ---

TEST_F(StyleCopyTest, AttributesFromAnotherProcessAreFoundByName) {
    // A separate process writes the drawing. It finds the path of the file in this environment variable.
    constexpr const char* variable = "VYRE_TEST_DRAWING";
    // The folder is made only where the variable isn't set yet. A process that finds the variable
    // uses the given path and makes no folder of its own.
    std::optional<ScopedFolder> folder;
    if (!std::getenv(variable)) {
        folder.emplace();
        setenv(variable, (folder->path + "/other.dwg").c_str(), true);
    }
    const CString file = fromMachinePath(std::getenv(variable));
    constexpr VyreAttribute::Kind kinds[] = {VyreAttribute::kATOM, VyreAttribute::kDOUBLE, VyreAttribute::kEXPRESSION};
    // Uses up 50 * 3 = 150 attribute numbers. The two processes use different names for them, so a
    // number from the file can stand for another attribute here, and it must be looked up by name.
    const auto takeNumbers = [&](const char16_t* format) {
        for (int i = 0; i < 50; ++i)
            for (const VyreAttribute::Kind kind : kinds) {
                CString name;
                name.Format(format, i, int(kind));
                VyreAtom::findOrCreate(name, VyreAtom(kind));
            }
    };
    // Name, kind and GUID are the same in both processes. In the target, the call gives the id by
    // which this process knows the attribute.
    const auto attribute = [](VyreDbClassNode& node, VyreAttribute::Kind kind, const char16_t* name,
                              const VyreAttributeTypeInfo* info = nullptr) {
        return node.createUserDefinedAttribute(VyreAtom(kind), name, GUID{2, 0, 0, {}}, info);
    };
    inFreshProcess([&] {
        takeNumbers(u"There %d %d");
        const auto node = classNodeIn(drawing);
        const VyreAttributeTypeInfoDouble number;
        const VyreAttributeTypeInfoExpression formula;
        const std::uint32_t depth = attribute(*node, VyreAttribute::kDOUBLE, u"Depth", &number);
        const std::uint32_t twice = attribute(*node, VyreAttribute::kEXPRESSION, u"Twice", &formula);
        // The formula names the attribute "Depth" by its text, so it must still find it when the
        // number has changed.
        node->setAttribute(
            VyreAttributeExpr::makeAttribute(twice, u"{" + CString(VyreAtom(depth).name(true)) + u"} * 2"));
        const OxDbObjectId style = addNode<VyreDbStyle>(source.roads, u"Foreign");
        write(style)->setDouble(depth, 7);
        const SmartObject<VyreDbEntity> made(entity, OxDb::kForWrite);
        made->setObjectId(styleOfEntity, style);
        // The entity has 21 and its style 7, so the checks can tell the two values apart.
        made->setDouble(depth, 21);
        EXPECT_EQ(drawing.saveAs(file), Quarn::eOk);
    });
    // If the variable stayed set, another run in this process would take the old path and make no
    // folder.
    unsetenv(variable);

    takeNumbers(u"Here %d %d");
    for (const bool isBound : {false, true}) {
        OxDbDatabase target(true, true);
        addOwner(target, u"State");
        // An insertion puts the entities into model space. In the other case, attachXref replaces
        // this id by that of the new block.
        OxDbObjectId block = target.modelSpaceId();
        if (isBound) {
            ASSERT_EQ(target.attachXref(file, u"Site", block), Quarn::eOk);
            ASSERT_EQ(target.bindXref(block), Quarn::eOk);
        } else {
            OxDbDatabase other(false, true);
            ASSERT_EQ(other.readDwgFile(file), Quarn::eOk);
            ASSERT_EQ(target.insert(OxGeMatrix3d::kIdentity, &other), Quarn::eOk);
        }
        const auto node = classNodeIn(target);
        ASSERT_TRUE(node);
        const std::uint32_t depth = attribute(*node, VyreAttribute::kDOUBLE, u"Depth");
        const std::uint32_t twice = attribute(*node, VyreAttribute::kEXPRESSION, u"Twice");
        EXPECT_FALSE(node->findDefinition(depth).isNull());
        EXPECT_FALSE(node->findDefinition(twice).isNull());
        EXPECT_EQ(node->getString(owner), u"State");
        for (const OxDbObjectId id : SmartObject<OxDbBlockTableRecord>(block)->entities()) {
            const SmartObject<VyreDbEntity> clone(id);
            EXPECT_EQ(clone->getDouble(depth), 21);
            // The formula is evaluated with the entity's own depth: 21 * 2 = 42. With the depth of
            // the style it would be 14.
            EXPECT_EQ(clone->VyreAttributeBin::getDouble(twice), 42);
            EXPECT_EQ(clone->getString(owner), u"Mine");
            const OxDbObjectId style = clone->getObjectId(styleOfEntity);
            EXPECT_EQ(style, styleNamed(target, u"Foreign"));
            EXPECT_EQ(read(style)->getDouble(depth), 7);
        }
    }
}

namespace {

// A style whose record can't be read when it is copied.
class UnreadableStyle : public VyreDbStyle {
    VYRE_DECLARE_CLASS(UnreadableStyle);
    using VyreDbStyle::VyreDbStyle;
    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override {
        // The base class reads the whole record first, and the error is reported afterwards and
        // just for this kind of copy. Loading the style from a file still works.
        const auto status = VyreDbStyle::dwgInFieldsVersioned(filer, version);
        return filer->filerType() == OxDbDwgFiler::kWblockCloneFiler ? Quarn::eFileInternalErr : status;
    }
};
VYRE_DEFINE_CLASS(UnreadableStyle, VyreDbStyle, .creator = oxrxCreate<UnreadableStyle>, .dxfName = u"UNREADABLE")

}  // namespace

TEST_F(StyleCopyTest, TheCopyFailsIfANodeCannotBeRead) {
    UnreadableStyle::rxInit(), oxrxBuildClassHierarchy();
    // This style is copied together with the attributes of the entity's class. It refers to itself, which must not lead
    // to an endless loop.
    const OxDbObjectId style = addNode<UnreadableStyle>(classNodeIn(drawing)->objectId(), u"Unreadable");
    write(style)->setObjectId(kGeneralObjectHardPointerId, style);
    OxDbDatabase* made = nullptr;
    EXPECT_EQ(drawing.wblock(made, list(entity), OxGePoint3d()), Quarn::eFileInternalErr);
    // A failed copy must not hand a partly filled drawing to the caller.
    EXPECT_EQ(made, nullptr);
}
