/*
 * Checks the type infos of attributes that refer to objects: how they show an object by name, find
 * one by its name, validate a reference or a list of references, and keep their own data when
 * copied. References are built by a helper of the fixture and shown through the type info, often
 * through a duplicate as well, since a copy must behave the same. Some tests use a second drawing
 * to show which drawing a lookup uses. Finders and callbacks are shared with the type infos, so a
 * test sets them before the calls that need them.
 */
#include "typeinfo/ObjectIdTypeInfos.h"

#include "database/OxDbDictionary.h"
#include "database/OxDbLayout.h"
#include "database/OxDbSymbolTable.h"
#include "framework/KivReferences.h"
#include "typeinfo/TypeInfoTest.h"

using A = VyreAttribute;

namespace {

// An object whose only attribute is its name, "Main road".
class MainRoad : public OxDbObject, public VyreAttributeBin {
public:
    // Answers only for the id under which the name is requested. For other ids it returns false
    // and leaves the attribute untouched.
    bool getAttribute(A& attribute, const Key&) const override {
        if (attribute.id() != (A::kATOM | 0x1003)) return false;
        attribute.setValue<VyreAtom>(VyreAtom::findOrCreate(u"Main road", VyreAtom()));
        return true;
    }
    bool setAttribute(const A&, const Key&) override { return false; }
};

}  // namespace

class ObjectIdTypeInfosTest : public TypeInfoTest {
protected:
    static constexpr char16_t noTyping = VyreAttributeTypeInfo::noTyping;

    // Makes a soft pointer unless another kind of reference is given.
    static A reference(OxDbObjectId id, std::uint32_t kind = A::kSOFTPOINTER) {
        return valueOf<OxDbObjectId>(kind, id);
    }
    OxDbObjectId entry(OxDbObjectId dictionary, const char16_t* name) {
        OxDbObjectId id;
        SmartObject<OxDbDictionary>(dictionary)->getAt(name, id);
        return id;
    }
};

TEST_F(ObjectIdTypeInfosTest, ShowTheNamesOfObjects) {
    const OxDbObjectId paper = entry(drawing.layoutDictionaryId(), u"Layout1");
    const OxDbObjectId plotStyle = entry(drawing.plotStyleNameDictionaryId(), u"Normal");
    // The layout is shown by this name, not by its dictionary key "Layout1".
    SmartObject<OxDbPlotSettings>(paper, OxDb::kForWrite)->setPlotSettingsName(u"Plan");
    // Materials and plot styles of this second drawing are shown by name too, although the object
    // belongs to another drawing.
    const OxDbDatabase side;
    const VyreAttributeTypeInfoLayerId layer;
    const VyreAttributeTypeInfoLineTypeId linetype;
    const VyreAttributeTypeInfoTextStyleId textStyle;
    const VyreAttributeTypeInfoBlockId block;
    const VyreAttributeTypeInfoPlotStyleId plot;
    const VyreAttributeTypeInfoMaterialStyleId material;
    const VyreAttributeTypeInfoPageLayOutId layout;
    const VyreAttributeTypeInfoDisplayRepresentationId representation;
    // The classes differ in what they show when there is no name: a null layer gives empty text, a
    // null layout the default one. An object of the wrong class gives empty text for plot styles,
    // but a fixed text for materials and display representations.
    const struct {
        const VyreAttributeTypeInfo& info;
        A value;
        CString shown;
    } cases[] = {
        {layer, reference(drawing.layerZero()), u"0"},
        {layer, reference(OxDbObjectId()), u""},
        {linetype, reference(drawing.byLayerLinetype()), u"ByLayer"},
        {linetype, number(1), u""},
        {textStyle, reference(drawing.textstyle()), u"Standard"},
        {block, reference(drawing.modelSpaceId()), u"*Model_Space"},
        {plot, reference(plotStyle), u"Normal"},
        {plot, reference(drawing.layerZero()), u""},
        {material, reference(drawing.byLayerMaterial()), u"ByLayer"},
        {material, reference(entry(drawing.materialDictionaryId(), u"Global")), u"Global"},
        {material, reference(drawing.layerZero()), u"<unknown material>"},
        {material, reference(side.byLayerMaterial()), u"ByLayer"},
        {plot, reference(entry(side.plotStyleNameDictionaryId(), u"Normal")), u"Normal"},
        {layout, reference(paper), u"Plan (paper)"},
        {layout, reference(OxDbObjectId()), u"Default (model)"},
        {representation, reference(drawing.layerZero()), u"ERROR"},
    };
    for (const auto& [info, value, shown] : cases) {
        EXPECT_EQ(info.formatValueForObject(value, object), shown);
        EXPECT_EQ(info.duplicate()->formatValueForObject(value, object), shown);
    }
    EXPECT_EQ(textStyle.getEnumMap()->getValues(&drawing).get_count(), 1u);
}

TEST_F(ObjectIdTypeInfosTest, ShowAnyObjectByItsNameOrId) {
    VyreAttributeTypeInfoObjectId info;
    CString id;
    // Layer zero is shown by its id in decimal digits, not by its layer name "0". The road below
    // is shown by name because it supplies one as an attribute.
    id.Format(u"%Iu", drawing.layerZero().value());
    EXPECT_EQ(info.formatValueForObject(reference(drawing.layerZero()), object), id);
    const OxDbObjectId road = add(new MainRoad);
    EXPECT_EQ(info.formatValueForObject(reference(road), object), u"Main road");
    A elsewhere(A::kSOFTPOINTERXREF);
    elsewhere.setValue<KivCrossReference>(KivCrossReference(road));
    EXPECT_EQ(info.formatValue(elsewhere, VyreFormatInfo(), &drawing), u"Main road");
    // An id without an object gives empty text, and so does the erased road below.
    EXPECT_EQ(info.formatValueForObject(reference(OxDbObjectId(UINT64_MAX)), object), u"");
    SmartObject<OxDbObject>(road, OxDb::kForWrite)->erase();
    EXPECT_EQ(info.formatValueForObject(reference(road), object), u"");

    // The index is the code. Codes 0 and 5 both give empty text.
    const CString texts[] = {u"", u"<none>", u"<default>", u"<not set>", u"<by layer>", u""};
    for (std::uint32_t code = 0; code < std::size(texts); ++code) {
        info.setNullIdTextCode(code);
        EXPECT_EQ(info.duplicate()->formatValueForObject(reference(OxDbObjectId()), object), texts[code]);
        // A value that is no reference is shown like a null id.
        EXPECT_EQ(info.formatValueForObject(number(1), object), texts[code]);
    }

    CString message;
    // The road has been erased by now, yet the reference is valid: validation looks at the kind of
    // value, not at whether the object still exists.
    EXPECT_TRUE(info.validateValue(elsewhere, object, &message, noTyping));
    EXPECT_FALSE(info.validateValue(number(1), object, nullptr, noTyping));
    EXPECT_FALSE(info.validateValue(number(1), object, &message, noTyping));
    EXPECT_EQ(message, u"The value is no reference to an object.");
    // Layer ids are less strict and accept even a plain number.
    EXPECT_TRUE(VyreAttributeTypeInfoLayerId().validateValue(number(1), object, nullptr, noTyping));
}

TEST_F(ObjectIdTypeInfosTest, FindObjectsByName) {
    const VyreAttributeTypeInfoLineTypeId linetype;
    OxDbDatabase side;
    EXPECT_EQ(linetype.getObjectIdFromName(u"Continuous", &side), side.continuousLinetype());
    // Without a drawing, the name is looked up in the working drawing.
    EXPECT_EQ(linetype.getObjectIdFromName(u"Continuous", nullptr), drawing.continuousLinetype());
    EXPECT_TRUE(linetype.getObjectIdFromName(u"?", &side).isNull());
    EXPECT_EQ(VyreAttributeTypeInfoLayerId().getObjectIdFromName(u"0", &side), side.layerZero());
    // Blocks aren't found by name, even though this one exists in the drawing.
    EXPECT_TRUE(VyreAttributeTypeInfoBlockId().getObjectIdFromName(u"*Model_Space", &side).isNull());

    // Knows a single style name and answers with an object of the drawing it is asked about, so
    // the check below also shows that the given drawing is passed on.
    settingsFinders().styleNode = [](OxDbDatabase* from, VyreAtom key) {
        return key.name(false) == CString(u"Road styles") ? from->layerZero() : OxDbObjectId();
    };
    const VyreAttributeTypeInfoGradingCriteriaId style;
    VyreAtom::findOrCreate(u"Road styles", VyreAtom());
    EXPECT_EQ(style.getObjectIdFromName(u"Road styles", &side), side.layerZero());
    EXPECT_TRUE(style.getObjectIdFromName(u"no such styles", &side).isNull());
}

TEST_F(ObjectIdTypeInfosTest, ListStyles) {
    const VyreAttributeTypeInfoFeatureLineStylePriority info;
    A styles(A::kATTRIBUTEVECTOR);
    // Refers to the vector inside the attribute, so changing the elements changes the styles being
    // tested.
    auto& elements = *styles.value<std::vector<A>*>();
    // An empty list is not valid, though it can be shown as empty text.
    EXPECT_FALSE(info.validateValue(styles, object, nullptr, noTyping));
    EXPECT_EQ(info.formatValueForObject(styles, object), u"");
    // The same road is listed twice, and the repeated name is kept.
    elements.assign(2, reference(add(new MainRoad)));
    EXPECT_TRUE(info.validateValue(styles, object, nullptr, noTyping));
    EXPECT_EQ(info.formatValueForObject(styles, object), u"Main road, Main road");
    // The last argument asks for the short form, which names the first style only.
    EXPECT_EQ(info.formatValue(styles, VyreFormatInfo(), &drawing, true), u"Main road, ...");
    // A single reference is refused, because the value has to be a list.
    EXPECT_FALSE(info.validateValue(elements[0], object, nullptr, noTyping));
}

TEST_F(ObjectIdTypeInfosTest, StoreTheDataOfTheirDialogs) {
    VyreAttributeTypeInfoEntityId info;
    info.appendEntity(5);
    // Appends a copy of its own list, so the list isn't read while it grows: one entry becomes
    // two.
    info.appendEntityList(VyreAttributeTypeInfoEntityId::List(info.entityList()));
    const auto copy = info.duplicate();
    EXPECT_EQ(dynamic_cast<VyreAttributeTypeInfoEntityId&>(*copy).entityList().length(), 2);
    // Replaces the two entries instead of adding a third.
    info.setEntityList(7);
    EXPECT_EQ(info.entityList().length(), 1);

    VyreAttributeTypeInfoLabelStyleId label;
    label.resetEnumMapList(true);
    // After the reset, each call adds a map instead of replacing the one before, so the copy
    // reports two.
    label.setEnumMap(std::make_unique<VyreEnumMapBool>(1, 2));
    label.setEnumMap(std::make_unique<VyreEnumMapBool>(3, 4));
    std::vector<std::uint32_t> sizes;
    EXPECT_EQ(label.duplicate()->getEnumMapSizes(sizes, &drawing), 2);

    const VyreAttributeTypeInfoGradingCriteriaSetId grading;
    VyreHostCallbackTable hooks{};
    // Only this entry is set; the others stay null. A lambda without captures can serve as the
    // plain function pointer.
    hooks[kChooseGradingCriteriaSet] = [](void*) { return true; };
    VyreAttributeTypeInfo::setSecondCallbackTable(hooks);
    EXPECT_TRUE(grading.duplicate()->invokeCallback(nullptr));
    // The table belongs to the class, not to one object, so the hook would otherwise stay in place
    // for later tests.
    VyreAttributeTypeInfo::setSecondCallbackTable({});
}
