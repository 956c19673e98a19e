#include "PaletteTest.h"

#include <numbers>

#include "attributes/GeneralAttributes.h"
#include "database/OxDbDictionary.h"
#include "database/OxDbStyleObjects.h"
#include "database/OxDbSymbolTable.h"
#include "editor/PaletteObjects.h"
#include "editor/PalettePE.h"
#include "editor/QuickSelect.h"
#include "expressions/ExpressionAttribute.h"
#include "expressions/ExpressionTypeInfo.h"
#include "frame/base/ServiceKey.h"
#include "properties/QuickSelect.h"
#include "properties/VyreDynamicPropertiesManager.h"
#include "properties/VyreOPMHelperService.h"
#include "properties/VyreObjectDynamicProperty.h"
#include "settings/classes/VyreDbClassNode.h"
#include "settings/tree/VyreDbSettingsNode.h"
#include "typeinfo/AngleTypeInfos.h"
#include "typeinfo/BoolTypeInfos.h"
#include "typeinfo/DistanceTypeInfos.h"
#include "typeinfo/DrawingEnumMaps.h"
#include "typeinfo/IntegerTypeInfos.h"
#include "typeinfo/ObjectIdTypeInfos.h"
#include "typeinfo/TypeInfoRegistry.h"

// Registers the test entity with a function that creates it and its DXF name. Sources, type infos
// and quick select find it through the class descriptor that this defines.
VYRE_DEFINE_CLASS(Post, VyreDbEntity, .creator = oxrxCreate<Post>, .dxfName = u"POST")

using A = VyreAttribute;

// Most of these ids carry the type of their value, so choosing an attribute also chooses the kind
// of property that the palette gets.
enum : std::uint32_t {
    kCount = A::kINT | 0x0F7001,
    kLength = A::kDOUBLE | 0x0F7002,
    kIsPainted = A::kBOOL | 0x0F7003,
    kText = A::kSTRING | 0x0F7004,
    kSerial = A::kINT64 | 0x0F7005,
    kNeighbour = A::kSOFTPOINTER | 0x0F7006,
    kLayer = A::kHARDPOINTER | 0x0F7007,
    kFormula = A::kEXPRESSION | 0x0F7008,
    kTurn = A::kDOUBLE | 0x0F7009,
    kMaterial = 0x1005E008,
};

static A text(std::uint32_t id, const char16_t* content) {
    A made(id);
    made.setString(content);
    return made;
}

TEST_F(PaletteTest, PassesValuesInTheTypeOfTheirAttribute) {
    store<std::int32_t>(kCount, 3);
    store<double>(kLength, 2.5);
    store<A::Truth>(kIsPainted, A::kTrue);
    store<std::int64_t>(kSerial, 1LL << 40);
    store<OxDbObjectId>(kNeighbour, id);
    // The palette gets a truth value as text and an object id as an unsigned 64-bit number. 1 <<
    // 40 doesn't fit into 32 bits, so the serial number would show a loss.
    for (const auto& [attribute, type] :
         {std::pair(kCount, VT_I4), {kLength, VT_R8}, {kIsPainted, VT_BSTR}, {kSerial, VT_I8}, {kNeighbour, VT_UI8}}) {
        show({attribute});
        EXPECT_EQ(onlyRow().type, type);
        EXPECT_EQ(onlyRow().value->vt, type);
        EXPECT_TRUE(onlyRow().enabled);
    }
    // The row still shows the last attribute of the loop, the neighbour.
    EXPECT_EQ(onlyRow().value->ullVal, id.value());

    // From here on, even an integer is passed to the palette as text.
    getVyreBaseServices()->setPropertyValuesAsText(true);
    show({kCount});
    EXPECT_EQ(onlyRow().type, VT_BSTR);
    EXPECT_EQ(onlyRow().text(), u"3");
}

TEST_F(PaletteTest, StoresTypedValuesOrShowsAMessage) {
    registerAttributeTypeInfo(kCount, std::make_unique<VyreAttributeTypeInfoInt>());
    registerAttributeTypeInfo(kLength, std::make_unique<VyreAttributeTypeInfoDouble>());
    registerAttributeTypeInfo(kIsPainted, std::make_unique<VyreAttributeTypeInfoBool>());
    store<std::int32_t>(kCount, 3);
    store<double>(kLength, 2.5);
    store<A::Truth>(kIsPainted, A::kFalse);
    show({kCount, kLength, kIsPainted});
    const auto changed = [&](std::size_t row, const OwnedVariant& value) {
        return palette.edit(palette.rows().at(row), *value);
    };
    EXPECT_EQ(changed(0, variantOf(VT_I4, &VARIANT::lVal, 5)), S_OK);
    EXPECT_EQ(palette.rows()[0].text(), u"5");
    EXPECT_EQ(changed(1, variantOf(VT_I4, &VARIANT::lVal, 7)), S_OK) << "converted through text";
    EXPECT_EQ(palette.rows()[1].value->dblVal, 7);
    // A number other than 0 counts as true.
    EXPECT_EQ(changed(2, variantOf(VT_I4, &VARIANT::lVal, 5)), S_OK);
    EXPECT_TRUE(SmartObject<Post>(id)->getBool(kIsPainted));
    // One notification for each successful edit. The failed one below must not add a fourth.
    EXPECT_EQ(palette.notifications(), 3);

    // The text is no number, so the edit fails with a message, and the row goes on showing the 7.
    EXPECT_EQ(palette.edit(palette.rows()[1], u"wide"), E_FAIL);
    EXPECT_FALSE(message.IsEmpty());
    EXPECT_EQ(palette.rows()[1].value->dblVal, 7);
    EXPECT_EQ(palette.notifications(), 3);

    // Undoing takes back the change of the truth value. The failed edit came later, so it can't
    // have left an undo step of its own.
    EXPECT_TRUE(undo(&drawing));
    EXPECT_FALSE(SmartObject<Post>(id)->getBool(kIsPainted));
}

TEST_F(PaletteTest, SeveralObjectsShareARow) {
    registerAttributeTypeInfo(kCount, std::make_unique<VyreAttributeTypeInfoInt>());
    const OxDbObjectId other = add(new Post);
    Post::shown = {kCount};
    store<std::int32_t>(kCount, 3);
    // The short form of store writes to the fixture's post. For another object the attribute has
    // to be made first.
    A four(kCount);
    four.setValue<std::int32_t>(4);
    store(other, four);
    palette.select(std::vector{id, other});
    ASSERT_EQ(palette.rows().size(), 1u);
    // The values 3 and 4 differ, so the row has no common value, but it can still be edited.
    EXPECT_TRUE(onlyRow().varies && !onlyRow().readOnly);
    EXPECT_EQ(palette.edit(onlyRow(), u"9"), S_OK);
    EXPECT_FALSE(onlyRow().varies);
    EXPECT_EQ(SmartObject<Post>(other)->getInt(kCount), 9);
    // A single undo must bring back the differing values of both objects.
    EXPECT_TRUE(undo(&drawing));
    EXPECT_EQ(SmartObject<Post>(id)->getInt(kCount), 3) << "one step for all";
    EXPECT_EQ(SmartObject<Post>(other)->getInt(kCount), 4);
    // One locked object is enough to make the shared row read-only. The row was read before, so it
    // needs a refresh to show this.
    SmartObject<Post>(other, OxDb::kForWrite)->setIsLocked(true);
    palette.refresh();
    EXPECT_TRUE(onlyRow().readOnly);
}

TEST_F(PaletteTest, SeveralObjectsChangeTogetherOrNotAtAll) {
    registerAttributeTypeInfo(kCount, std::make_unique<VyreAttributeTypeInfoInt>());
    const std::vector posts{id, add(new Post), add(new Post)};
    Post::shown = {kCount};
    OxDbObjectId layer;
    auto* const made = new OxDbLayerTableRecord;
    made->setName(u"Second");
    ASSERT_EQ(SmartObject<OxDbSymbolTable>(drawing.layerTableId(), OxDb::kForWrite)->add(made, layer), Quarn::eOk);
    // Adding the layer leaves it open. It has to be closed before the loop can open it to lock it.
    made->close();
    // The layer that gets locked holds the middle post. If the edit changed one object after the
    // other and stopped there, the first post would keep the 4.
    SmartObject<Post>(posts[1], OxDb::kForWrite)->setLayer(layer);
    palette.select(posts);
    // In the second case the layer is locked, so the edit fails and the three posts keep the 3
    // from the first case. After unlocking, an edit reaches them again.
    for (const auto& [isLocked, typed, result, then] :
         {std::tuple(false, u"3", S_OK, 3), {true, u"4", E_FAIL, 3}, {false, u"5", S_OK, 5}}) {
        // The layer is opened for this statement only, so it is closed again when the edit checks
        // whether it is locked.
        SmartObject<OxDbLayerTableRecord>(layer, OxDb::kForWrite)->setIsLocked(isLocked);
        EXPECT_EQ(palette.edit(onlyRow(), typed), result);
        for (const OxDbObjectId post : posts) EXPECT_EQ(SmartObject<Post>(post)->getInt(kCount), then);
    }
}

TEST_F(PaletteTest, ChangesTheOtherObjectsIfOneIsErased) {
    registerAttributeTypeInfo(kCount, std::make_unique<VyreAttributeTypeInfoInt>());
    const OxDbObjectId other = add(new Post);
    Post::shown = {kCount};
    palette.select(std::vector{id, other});
    // The object is erased after the selection, so the row still has a part for it. The edit
    // passes over that part and still succeeds.
    SmartObject<Post>(id, OxDb::kForWrite)->erase();
    EXPECT_EQ(palette.edit(onlyRow(), u"9"), S_OK);
    EXPECT_EQ(SmartObject<Post>(other)->getInt(kCount), 9);
}

TEST_F(PaletteTest, SelectingAnObjectIsNoUndoStep) {
    registerAttributeTypeInfo(kLength, std::make_unique<VyreAttributeTypeInfoDistance>());
    store<double>(kLength, 2.5);
    // The mark stands right before the selection, so the undo takes back whatever showing the row
    // has put into the drawing. The edit afterwards works only if the settings it needs weren't
    // part of that.
    undoMark(&drawing);
    show({kLength});
    undo(&drawing);
    EXPECT_EQ(palette.edit(onlyRow(), u"3"), S_OK) << "its settings are still there";
}

TEST_F(PaletteTest, LockedObjectsKeepTheirValues) {
    store<std::int32_t>(kCount, 3);
    SmartObject<Post>(id, OxDb::kForWrite)->setIsLocked(true);
    show({kCount});
    EXPECT_TRUE(onlyRow().readOnly);
    // A read-only row must also refuse to have its value removed, which is another way than
    // typing.
    EXPECT_EQ(palette.setUnspecified(onlyRow()), E_FAIL);
    EXPECT_EQ(onlyRow().text(), u"3");
}

TEST_F(PaletteTest, ShowsAndChangesObjectsThatAreInNoDrawing) {
    registerAttributeTypeInfo(kCount, std::make_unique<VyreAttributeTypeInfoInt>());
    // This object has no id, so the palette works with its address instead of opening it from a
    // drawing.
    Post free;
    free.setInt(kCount, 3);
    Post::shown = {kCount};
    palette.select(&free);
    ASSERT_EQ(palette.rows().size(), 1u);
    EXPECT_EQ(palette.edit(onlyRow(), u"4"), S_OK);
    EXPECT_EQ(free.getInt(kCount), 4);
    // The palette still refers to the local object, which is destroyed before the fixture, so it
    // has to let go of it here.
    palette.close();
}

TEST_F(PaletteTest, ShowsReadOnlyTextWithoutAUserInterfaceModule) {
    // Without that module there are no editors, so the rows show their values but can't be
    // changed.
    setUiModuleLoaded(false);
    store<std::int32_t>(kCount, 3);
    store<OxDbObjectId>(kNeighbour, id);
    show({kCount, kNeighbour});
    EXPECT_TRUE(onlyRow().readOnly);
    EXPECT_EQ(onlyRow().text(), u"3");
    // The id is passed as a signed number here; with the module it is unsigned.
    EXPECT_EQ(palette.rows()[1].value->vt, VT_I8);
    EXPECT_EQ(palette.edit(onlyRow(), u"4"), E_FAIL);
    EXPECT_EQ(onlyRow().editor, u"");
    // A string attribute has another kind of property, which must refuse edits as well.
    store(id, text(kText, u"oak"));
    show({kText});
    EXPECT_EQ(palette.edit(onlyRow(), u"larch"), E_FAIL);
    EXPECT_EQ(SmartObject<Post>(id)->getString(kText), u"oak");
}

// --- categories ---

TEST(PropertyCategories, HaveAWeightAndAName) {
    using Property = VyreAttrDynamicProperty;
    // A known category is mapped to a weight for sorting. An unknown number is its own weight, so
    // 99999 stays 99999.
    EXPECT_EQ(Property::categoryWeight(3073), 6);
    EXPECT_EQ(Property::categoryWeight(4467), 347);
    EXPECT_EQ(Property::categoryWeight(99999), 99999);
    const ComPointer property(new Property);
    // Returns a question mark if the call fails, so that a failure can't be mistaken for an empty
    // name.
    const auto nameOf = [&](PROPCAT category) {
        OwnedBstr name;
        return property->GetCategoryName(category, 0, name.out()) < 0 ? CString(u"?") : name.text();
    };
    EXPECT_EQ(nameOf(3074), u"Geometry");
    EXPECT_EQ(nameOf(3792), u"?") << "the category of another property";
    property->setCategory(A::kUserDefined | 0x0A000001);
    PROPCAT category = 0;
    EXPECT_EQ(property->MapPropertyToCategory(kDynamicPropertyId, &category), S_OK);
    EXPECT_EQ(category, 0x0A400001);
    // A property has one dispatch id, and any other number is refused.
    EXPECT_EQ(property->MapPropertyToCategory(5, &category), E_FAIL);
}

// --- interfaces ---

TEST(PropertyInterfaces, DependOnWhetherTheAttributeIsAString) {
    for (const bool isText : {true, false}) {
        const ComPointer property(new VyreAttrDynamicProperty);
        property->initFromTypeInfo(isText ? kText : kCount, nullptr, {}, {});
        // A string property offers the first interface, the others offer the second. An object
        // never offers both, so a caller can tell from the answer how to talk to it.
        EXPECT_EQ(bool(property.query<IDynamicProperty>(IDynamicProperty::iid)), isText);
        const auto second = property.query<IDynamicProperty2>(IDynamicProperty2::iid);
        EXPECT_EQ(bool(second), !isText);
        if (!second) continue;
        // The second interface lives in a separate object, and a further query makes a new one.
        // Both are alive during the comparison, so their addresses must differ.
        EXPECT_NE(second.get(), property.query<IDynamicProperty2>(IDynamicProperty2::iid).get());
        // That object has an identity of its own and doesn't return the property for IUnknown.
        EXPECT_EQ(second.query<IUnknown>(iidUnknown).get(), second.get());
        EXPECT_TRUE(second.query<IOxPiPropertyDisplay>(IOxPiPropertyDisplay::iid)) << "forwarded to the property";
        EXPECT_FALSE(second.query<IFilterableProperty>(IFilterableProperty::iid));
        // The separate object made earlier asks the property at the time of the query, so the
        // change takes effect there too.
        property->setFilterable(true);
        EXPECT_TRUE(second.query<IFilterableProperty>(IFilterableProperty::iid));
        // The missing output pointer is reported before the interface is looked up.
        EXPECT_EQ(property->QueryInterface(GUID(), nullptr), E_POINTER);
        EXPECT_FALSE(property.query<IUnknown>(GUID()));
    }
}

TEST(PropertyInterfaces, HaveTheNamesThatOtherModulesLookUp) {
    // This is the decorated type name that the Microsoft compiler gives to a struct. Other modules
    // look for exactly this text, so renaming the type, or making it a class, must not change it.
    EXPECT_EQ(VyreOPMHelperService::serviceName(), u".?AUVyreOPMHelperService@@");
    const ComPointer source(new VyreAttrPropertySource);
    EXPECT_TRUE(source.query<IUnknown>(guidOfText(u"{61d0a8e3-c792-4956-8e96-594315b95902}")));
}

TEST_F(PaletteTest, APropertyRefusesASecondSink) {
    const ComPointer property(new VyreAttrDynamicProperty);
    const ComPointer first(new PaletteObject), second(new PaletteObject);
    const auto connect = [&](const auto& sink) {
        return property->Connect(static_cast<IPaletteObjectId*>(sink.get()));
    };
    EXPECT_EQ(connect(first), S_OK);
    // Connecting the same sink again does no harm. Another one is refused until the first has been
    // disconnected.
    EXPECT_EQ(connect(first), S_OK);
    EXPECT_EQ(connect(second), E_FAIL);
    EXPECT_EQ(property->NotifyChanged(), E_NOINTERFACE) << "the sink has no notification interface";
    property->Disconnect();
    EXPECT_EQ(connect(second), S_OK);
}

// --- references ---

namespace {

struct ReferenceTest : PaletteTest {
    ReferenceTest() {
        auto info = std::make_unique<VyreAttributeTypeInfoObjectId>();
        info->setNullIdTextCode(1);
        // The dialog adds a last entry to the list.
        info->setEditorKind(kDialogEditor);
        info->setEnumMap(std::make_unique<VyreEnumListObjectIdToString>(
            VyreEnumListObjectIdToString::Entries{{id, u"First"}, {second, u"Second"}}));
        registerAttributeTypeInfo(kNeighbour, std::move(info));
        Post::shown = {kNeighbour};
    }
    // The member is initialised before the constructor's body runs, although it is declared below,
    // so the table of choices can already use it.
    const OxDbObjectId second = add(new Post);
};

}  // namespace

TEST_F(ReferenceTest, CanBeChosenFromAList) {
    show({kNeighbour});
    EXPECT_TRUE(onlyRow().enabled);
    const auto choices = palette.choices(onlyRow());
    ASSERT_EQ(choices.size(), 4u);
    EXPECT_EQ(choices[1], u"Second");
    EXPECT_EQ(choices[2], u"<none>");
    EXPECT_EQ(palette.choose(onlyRow(), 1), S_OK);
    EXPECT_EQ(SmartObject<Post>(id)->getObjectId(kNeighbour), second);
    EXPECT_EQ(palette.choose(onlyRow(), 3), E_FAIL) << "opens a dialog";
    EXPECT_EQ(palette.choose(onlyRow(), 2), S_OK);
    EXPECT_TRUE(SmartObject<Post>(id)->getObjectId(kNeighbour).isNull());
    EXPECT_EQ(onlyRow().editor, u"VyreXUiLand.VyrePePropertyEditorEnum.13.6");

    // In text mode the choices are gone at once, but the row remembers its editor until it is
    // refreshed.
    getVyreBaseServices()->setPropertyValuesAsText(true);
    EXPECT_TRUE(palette.choices(onlyRow()).empty());
    palette.refresh();
    EXPECT_EQ(onlyRow().editor, u"VyreXUiLand.VyrePropertyEditorAttribute.13.6") << "there is no list";
}

TEST_F(ReferenceTest, AnArrowheadCanBeChosenBeforeItsBlockExists) {
    auto info = std::make_unique<VyreAttributeTypeInfoObjectId>();
    info->setEnumMap(std::make_unique<VyreEnumMapArrowhead>());
    registerAttributeTypeInfo(kNeighbour, std::move(info));
    show({kNeighbour});
    EXPECT_EQ(palette.choices(onlyRow()).at(1), u"Dot");
    // Another drawing becomes the current one. The block must still be created in the drawing of
    // the object, as a reference can't point into a foreign one.
    OxDbDatabase* const current = host().newDocument();
    EXPECT_EQ(palette.choose(onlyRow(), 1), S_OK);
    const SmartObject<OxDbSymbolTableRecord> block(SmartObject<Post>(id)->getObjectId(kNeighbour));
    ASSERT_TRUE(block);
    // The entry "Dot" stands for a block whose name begins with an underscore.
    EXPECT_EQ(block->getName(), u"_Dot");
    EXPECT_EQ(block->database(), &drawing);
    host().closeDocument(current);
}

namespace {

// Stands in for the service of the user-interface module. Instead of asking the user, it picks the last candidate.
struct Helper : VyreOPMHelperService {
    // Properties look for the service in the registry when they are made, so a test has to create
    // the helper before it selects objects.
    Helper() { oxrxSysRegistry()->atPut(serviceName(), this); }
    ~Helper() override { oxrxSysRegistry()->remove(serviceName()); }
    VyreAttrDynamicProperty* makeProperty(IVyreAttributeBin&, std::uint32_t, const Key&, const CString&,
                                          OxDbObjectId) override {
        return nullptr;
    }
    VyreAttrDynamicProperty* makeOtherProperty(IVyreAttributeBin& attributes, std::uint32_t id, const Key& key,
                                               const CString&, OxDbObjectId selected) override {
        auto* const property = new VyreObjectDynamicProperty;
        // The type info is a copy that this function owns, so it can be passed on to the property.
        property->initFromTypeInfo(id, std::unique_ptr<VyreAttributeTypeInfo>(attributes.getTypeInfoCopy(id)), selected,
                                   key);
        return property;
    }
    std::int64_t queryLabelStyle(std::uint32_t, std::uint32_t styleMode) override { return styleMode; }
    bool pickObject(OxDbObjectId& picked, OxArray<void*>&, OxDbObjectId, std::uint32_t, bool,
                    const std::vector<OxDbObjectId>& candidates) override {
        // Remembers the candidates, so that the test can check what the user would have been
        // offered. Taking the last one requires that the list isn't empty.
        offered = candidates;
        picked = candidates.back();
        return true;
    }
    std::vector<OxDbObjectId> offered;
};

}  // namespace

TEST_F(ReferenceTest, CanBePickedForSeveralObjectsAtOnce) {
    Helper helper;
    palette.select(std::vector{id, second});
    std::vector<VyreAttrDynamicProperty::PickTarget> targets;
    // The targets are plain pointers to what the row holds, so the selection must not change while
    // they are in use.
    for (const auto& part : onlyRow().parts) targets.push_back({part.property.get(), part.object.get()});
    auto* const property = dynamic_cast<VyreObjectDynamicProperty*>(targets[0].property);
    ASSERT_TRUE(property);
    EXPECT_EQ(property->pickValueForObjects(targets), 1);
    EXPECT_EQ(helper.offered, (std::vector{OxDbObjectId(), id, second}));
    EXPECT_EQ(SmartObject<Post>(id)->getObjectId(kNeighbour), second);
    EXPECT_EQ(SmartObject<Post>(second)->getObjectId(kNeighbour), second);

    const auto setLocked = [&](bool isLocked) {
        for (const OxDbObjectId each : {id, second}) SmartObject<Post>(each, OxDb::kForWrite)->setIsLocked(isLocked);
    };
    setLocked(true);
    // Nothing can be changed, so the result is 0 instead of 1. The test then unlocks the objects,
    // so that the next failure has another cause.
    EXPECT_EQ(property->pickValueForObjects(targets), 0) << "the objects are locked";
    setLocked(false);

    EXPECT_EQ(palette.edit(onlyRow(), u"First"), E_FAIL) << "names can't be typed";
    EXPECT_EQ(SmartObject<Post>(id)->getObjectId(kNeighbour), second);
}

TEST_F(ReferenceTest, ClearingTheReferenceOfALockedObjectFails) {
    // The helper gives the row another kind of property, so this failure takes another path
    // through the code than that of a plain locked row.
    Helper helper;
    palette.select(std::vector{id});
    SmartObject<Post>(id, OxDb::kForWrite)->setIsLocked(true);
    EXPECT_EQ(palette.setUnspecified(onlyRow()), E_FAIL);
}

TEST_F(PaletteTest, MaterialsCanBeTypedOrChosen) {
    OxDbObjectId brick;
    {
        OxDbDictionary* materials = nullptr;
        ASSERT_EQ(drawing.getMaterialDictionary(materials, OxDb::kForWrite), Quarn::eOk);
        auto* const material = new OxDbMaterial;
        EXPECT_EQ(materials->setAt(u"Brick", material, brick), Quarn::eOk);
        // Both objects are still open for writing, and the palette couldn't open them to look up
        // the name.
        material->close();
        materials->close();
    }
    show({kMaterial});
    // A name that isn't in the dictionary is refused; no material is created for it.
    EXPECT_EQ(palette.edit(onlyRow(), u"Straw"), E_FAIL);
    EXPECT_EQ(palette.edit(onlyRow(), u"Brick"), S_OK);
    EXPECT_EQ(SmartObject<Post>(id)->materialId(), brick);
    // Without the undo, the next edit would find the value already there and prove nothing.
    EXPECT_TRUE(undo(&drawing));
    EXPECT_EQ(palette.edit(onlyRow(), *variantOf(VT_UI8, &VARIANT::ullVal, brick.value())), S_OK);
    EXPECT_EQ(SmartObject<Post>(id)->materialId(), brick);
    // The id is valid but belongs to a post, so the type of the object is checked as well.
    EXPECT_EQ(palette.edit(onlyRow(), *variantOf(VT_UI8, &VARIANT::ullVal, id.value())), E_FAIL) << "no material";
}

// --- sources ---

TEST_F(PaletteTest, ListsUserDefinedAttributesLastAndByName) {
    // Makes an attribute with the given displayed name, registers it for the drawing and stores a
    // value. The atom must differ each time, while the displayed name may repeat.
    const auto userAttribute = [&](const char16_t* atom, const char16_t* name) {
        const std::uint32_t made = VyreAtom::findOrCreate(atom, A::kINT).id() | A::kUserDefined;
        auto info = std::make_unique<VyreAttributeTypeInfoInt>();
        info->setDisplayName(name);
        registerAttributeTypeInfo(made, std::move(info), &drawing);
        store<std::int32_t>(made, 1);
        return made;
    };
    // The names are made in the wrong order, and two attributes share the name "a".
    const auto b = userAttribute(u"00000000000000000000000000000001b", u"b"),
               a = userAttribute(u"00000000000000000000000000000001a", u"a"),
               secondA = userAttribute(u"00000000000000000000000000000002a", u"a");
    Post::shown = {b, kCount, a, secondA, kLength};
    const ComPointer source(new VyreAttrPropertySource);
    const ComPointer object(new PaletteObject(id));
    OwnedVariant listed;
    ASSERT_EQ(source->GetProperties(static_cast<IPaletteObjectId*>(object.get()), listed.out()), S_OK);
    std::vector<std::uint32_t> ids;
    for (std::uint32_t i = 0; i < listed->parray->count(); ++i) {
        ComPointer<IUnknown> property;
        listed->parray->get(i, property.out());
        ids.push_back(property ? dynamic_cast<VyreAttrDynamicProperty*>(property.get())->attributeId() : 0);
    }
    // The built-in attributes keep their order and come first, then the others sorted by name. The
    // second "a" gets no property, but its place in the array remains, which is the 0 at the end.
    EXPECT_EQ(ids, (std::vector<std::uint32_t>{kCount, kLength, a, b, 0}));
}

TEST_F(PaletteTest, SourcesFailForObjectsWithoutAttributes) {
    const ComPointer source(new VyreAttrPropertySource);
    OwnedVariant listed;
    // A missing object is reported as a bad pointer, unlike a null id or an object without
    // attributes.
    EXPECT_EQ(source->GetProperties(nullptr, listed.out()), E_POINTER);
    const auto ask = [&](OxDbObjectId object) {
        const ComPointer wrapper(new PaletteObject(object));
        return source->GetProperties(static_cast<IPaletteObjectId*>(wrapper.get()), listed.out());
    };
    EXPECT_EQ(ask({}), E_FAIL);
    EXPECT_EQ(ask(drawing.layerZero()), E_FAIL) << "no attributes";
    EXPECT_EQ(ask(id), S_OK);
    // A post that shows nothing isn't an error. The call succeeds and leaves the variant empty,
    // without making an array.
    EXPECT_EQ(listed->vt, VT_EMPTY);
}

TEST_F(PaletteTest, SettingsNodesDecideWhichPropertiesAreReadOnly) {
    const OxDbObjectId root = VyreDbSettingsNode::getRootSettingsNode(&drawing, true);
    const SmartObject<VyreDbSettingsNode> node(root);
    const ComPointer source(new VyreAttrPropertySource);
    // The type info alone would allow changes. The property of the settings node below is
    // read-only all the same, so the node has the last word.
    EXPECT_FALSE(A::getTypeInfo(kSettingsLandXMLExportUnits, &drawing)->isReadOnly(kSettingsLandXMLExportUnits, root));
    const ComPointer units(source->createProperty(node.get(), kSettingsLandXMLExportUnits, {}, false, root, root));
    BOOL readOnly = 0;
    EXPECT_EQ(units->IsPropertyReadOnly(&readOnly), S_OK);
    EXPECT_TRUE(readOnly) << "the drawing is metric";
}

TEST_F(PaletteTest, UsesTheTypeInfosOfTheObjectsClass) {
    registerAttributeTypeInfo(kCount, std::make_unique<VyreAttributeTypeInfoInt>());
    store<std::int32_t>(kCount, 3);
    show({kCount});
    EXPECT_FALSE(onlyRow().readOnly);
    // Only the class changes its answer here; the registered type info stays as it was. The row
    // must therefore ask the object's class and not just the registry.
    Post::isFinished = true;
    palette.refresh();
    EXPECT_TRUE(onlyRow().readOnly);
    EXPECT_EQ(palette.edit(onlyRow(), u"4"), E_FAIL);
    EXPECT_EQ(onlyRow().text(), u"3");
}

TEST_F(PaletteTest, ListsChoicesThatATypeInfoCreatesOnDemand) {
    // Has no table of choices set and makes one when asked. The palette finds the list only if it
    // calls this function instead of reading a stored table.
    struct Woods : VyreAttributeTypeInfoInt {
        VYRE_TYPE_INFO(Woods);
        void cloneEnumMapAt(std::size_t, std::unique_ptr<VyreEnumMap>& map) const override {
            map = std::make_unique<VyreEnumMapString>(VyreEnumMapString::Table{{0, u"Oak"}});
        }
    };
    registerAttributeTypeInfo(kCount, std::make_unique<Woods>());
    show({kCount});
    EXPECT_EQ(palette.choices(onlyRow()), std::vector<CString>{u"Oak"});
}

TEST_F(PaletteTest, UsesTheClassesOwnFunctionsForMissingValuesToo) {
    struct Sealed : Post {
        bool getAttribute(VyreAttribute& attribute, const Key& key) const override {
            // Claims to be locked without storing anything. Other attributes are passed on to the
            // base class.
            if (attribute.id() != kGeneralIsLocked) return Post::getAttribute(attribute, key);
            attribute.setValue<A::Truth>(A::kTrue);
            return true;
        }
        VyreAttributeTypeInfo* getTypeInfoCopy(std::uint32_t) const override {
            auto info = std::make_unique<VyreAttributeTypeInfoObjectId>();
            info->setNullIdTextCode(1);
            // The caller takes over the copy, so the pointer is released here.
            return info.release();
        }
    } const sealed;
    const Post plain;
    constexpr std::uint32_t next = A::kSOFTPOINTER | 0x0F7010;
    // Neither post stores the attribute, and the test registers no type info for it. The answers
    // can differ only if the overridden functions are called even for a missing value.
    for (const Post* const post : {&plain, static_cast<const Post*>(&sealed)}) {
        const bool isSealed = post != &plain;
        EXPECT_EQ(post->isLocked(next, {}), isSealed);
        EXPECT_EQ(post->isAttributeValueSet(next, {}), isSealed);
        EXPECT_EQ(post->getAttributeValueText(next, {}), isSealed ? u"<none>" : u"");
    }
}

TEST_F(PaletteTest, PropertiesKeepWorkingAfterTheirTypeInfosAreReplaced) {
    const std::uint32_t made =
        VyreAtom::findOrCreate(u"00000000000000000000000000000003a", A::kINT).id() | A::kUserDefined;
    auto info = std::make_unique<VyreAttributeTypeInfoInt>();
    info->setDisplayName(u"Rings");
    registerAttributeTypeInfo(made, std::move(info), &drawing);
    store<std::int32_t>(made, 40);
    show({made});
    // The registered type info is gone while the row still holds its property. The name can come
    // only from something that the property keeps for itself.
    EXPECT_TRUE(A::unregisterTypeInfo(made, &drawing));
    OwnedBstr name;
    EXPECT_EQ(onlyRow().parts[0].byObject->GetDisplayName(name.out()), S_OK);
    EXPECT_EQ(name.text(), u"Rings");
}

// Repeats a call until it succeeds. In the first run its first string allocation fails, in the second run the second
// one, and so on. A failed call must return E_OUTOFMEMORY and leave no objects, strings or arrays behind.
template <class Call>
static void failEachText(const char* what, Call&& call) {
    // Starts as failed so that there is a first run. A call that allocates two strings runs three
    // times: the first fails at string 1, the second at string 2, and the third succeeds and ends
    // the loop.
    for (int n = 1, failed = true; failed; ++n) {
        // Counted before the call, as the objects that the test itself holds must not be taken for
        // leaks.
        const int objects = ComObjectCount::living, texts = livingBstrs(), arrays = SafeArray::living();
        failBstrAt(n);
        // A failure can arrive as a return value or as an exception. Both are turned into a result
        // code, so that one check covers them.
        const HRESULT result = [&] {
            try {
                return call();
            } catch (const _com_error& error) {
                return error.Error();
            }
        }();
        // Switches the failing off and tells whether the chosen allocation was never reached,
        // which means that this run was undisturbed.
        failed = !failBstrAt(0);
        EXPECT_EQ(result, failed ? E_OUTOFMEMORY : S_OK) << what << ", text " << n;
        EXPECT_EQ(ComObjectCount::living, objects) << what;
        EXPECT_EQ(livingBstrs(), texts) << what;
        EXPECT_EQ(SafeArray::living(), arrays) << what;
    }
}

TEST_F(PaletteTest, ReportsFailedStringAllocations) {
    auto info = std::make_unique<VyreAttributeTypeInfoObjectId>();
    info->setNullIdTextCode(1);
    info->setEnumMap(
        std::make_unique<VyreEnumListObjectIdToString>(VyreEnumListObjectIdToString::Entries{{id, u"First"}}));
    registerAttributeTypeInfo(kNeighbour, std::move(info));
    store<std::int32_t>(kCount, 3);
    store<double>(kLength, 2.5);
    store<A::Truth>(kIsPainted, A::kTrue);
    store<OxDbObjectId>(kNeighbour, id);
    Post::shown = {kCount, kLength, kIsPainted, kNeighbour};

    // The class already has a source at this point, so this covers registering over an existing
    // one.
    failEachText("register again",
                 [] { return VyreAttrPropertySource::registerForClass(Post::desc(), u"Posts") ? S_OK : E_FAIL; });
    const ComPointer source(new VyreAttrPropertySource);
    const ComPointer<IUnknown> object(static_cast<IPaletteObjectId*>(new PaletteObject(id)));
    failEachText("list", [&] {
        // The result is owned inside the call, so it is freed before the living objects are
        // counted. A variable outside would look like a leak.
        OwnedVariant listed;
        return source->GetProperties(object.get(), listed.out());
    });

    for (const bool asText : {false, true}) {
        getVyreBaseServices()->setPropertyValuesAsText(asText);
        for (const std::uint32_t attribute : Post::shown) {
            const SmartObject<Post> post(id);
            const ComPointer property(source->createProperty(post.get(), attribute, {}, false, id, id));
            // Checks a function that returns its text through the last parameter. The other
            // arguments are passed in front of it.
            const auto text = [&](const char* what, auto operation, auto... arguments) {
                failEachText(what, [&] {
                    OwnedBstr made;
                    return (property.get()->*operation)(arguments..., made.out());
                });
            };
            using Property = VyreAttrDynamicProperty;
            text("name", &Property::GetDisplayName);
            text("description", &Property::GetDescription);
            text("unique id", &Property::GetUniqueID);
            text("category", &Property::GetCategoryName, 3073, 0);
            text("its description", &Property::GetCategoryDescription, 3073, 0);
            failEachText("value", [&] {
                OwnedVariant value;
                return property->GetCurrentValueData(object.get(), value.out());
            });
            // Attributes without a list of choices answer with an error and skip the checks for
            // choices. The temporary number lives until the comparison is done.
            if (property->GetNumPropertyValues(std::make_unique<LONG>().get()) < 0) continue;
            text("choice", &Property::GetPropValueName, 0);
            failEachText("its value", [&] {
                OwnedVariant value;
                return property->GetPropValueData(0, value.out());
            });
        }
    }
    getVyreBaseServices()->setPropertyValuesAsText(false);

    OwnedVariant typed;
    // The text is made before the runs, so its own allocation is never the one that fails.
    putText(*typed.out(), u"7");
    failEachText("type", [&] {
        const SmartObject<Post> post(id);
        const ComPointer property(source->createProperty(post.get(), kCount, {}, false, id, id));
        // This is checked at the start of each run, so it sees what the run before has left
        // behind. Only the last run gets as far as storing the 7.
        EXPECT_EQ(post->getInt(kCount), 3) << "a failed call changes nothing";
        return property->SetCurrentValueData(object.get(), *typed);
    });
    EXPECT_EQ(SmartObject<Post>(id)->getInt(kCount), 7);
}

TEST_F(PaletteTest, ASourceThatCannotBeRegisteredIsReleased) {
    auto* const factory = dynamic_cast<OPMPerInstancePropertyExtensionFactory*>(
        OxDbDatabase::desc()->queryX(OPMPerInstancePropertyExtensionFactory::desc()));
    factory->fails = true;
    const int living = ComObjectCount::living;
    EXPECT_FALSE(VyreAttrPropertySource::registerForClass(Post::desc(), u"Posts"));
    // The source that the function made for itself must be gone after the failure, or it would
    // leak.
    EXPECT_EQ(ComObjectCount::living, living);
    const ComPointer own(new VyreAttrPropertySource);
    // This source is brought by the caller, who still holds it after the failure.
    EXPECT_FALSE(VyreAttrPropertySource::registerForClass(Post::desc(), u"Posts", own.get()));
    // The factory belongs to the class and outlives the test. With it working again, the next
    // failure is due to the missing class alone.
    factory->fails = false;
    EXPECT_FALSE(VyreAttrPropertySource::registerForClass(nullptr, u"Posts"));
}

TEST(PropertiesManager, IsCalledAtStartAndEndOfItsApplication) {
    // Static because a local class can't use ordinary variables of the function around it.
    static std::string calls;
    struct Manager : VyreDynamicPropertiesManager {
        explicit Manager(char mark) : VyreDynamicPropertiesManager(u"Fences"), mark(mark) {}
        void addProperties() override { calls += mark; }
        void removeProperties() override { calls += '-', calls += mark; }
        const char mark;
    };
    auto first = std::make_unique<Manager>('a');
    Manager second('b');
    VyreDynamicPropertiesManager::addPropertiesForApp(u"Fences");
    // A manager leaves the list when it is destroyed, so the first one isn't called at the end of
    // the application.
    first.reset();
    VyreDynamicPropertiesManager::removePropertiesForApp(u"Fences");
    // A second end without a new start calls nobody. The expected text is therefore "ab" for the
    // start and a single "-b" for the end.
    VyreDynamicPropertiesManager::removePropertiesForApp(u"Fences");
    EXPECT_EQ(calls, "ab-b");
}

// --- quick select ---

TEST_F(PaletteTest, QuickSelectComparesReferencesAsText) {
    store<OxDbObjectId>(kLayer, drawing.layerZero());
    store<double>(kLength, 2.5);
    registerAttributeTypeInfo(kLayer, std::make_unique<VyreAttributeTypeInfoLayerId>());
    show({kLayer, kLength});
    const ComPointer<IUnknown> layer = onlyRow().parts[0].property;
    VARIANT_BOOL supports = VARIANT_FALSE;
    EXPECT_EQ(
        layer.query<IQuickSelectDynmaicProperty>(IQuickSelectDynmaicProperty::iid)->SupportsQuickSelect(&supports),
        S_OK);
    EXPECT_EQ(supports, VARIANT_TRUE);
    OwnedVariant value;
    EXPECT_EQ(onlyRow().parts[0].readValue(value.out()), S_OK);
    // The value is the name of the layer, not its id, since a user would type the name into the
    // filter.
    EXPECT_EQ(CString(viewOfBstr(value->bstrVal)), u"0");

    auto* const length = dynamic_cast<VyreAttrDynamicProperty*>(palette.rows()[1].parts[0].property.get());
    EXPECT_TRUE(length->SupportsNumericValue());
    EXPECT_TRUE(length->ValueFromText(nullptr, value.out(), u"3.5"));
    EXPECT_EQ(value->dblVal, 3.5);
    EXPECT_FALSE(length->ValueFromText(nullptr, value.out(), u"wide"));
    // Text that can't be read as a number also replaces the former 3.5 with an error value, so a
    // caller can't go on with the old number.
    EXPECT_EQ(value->vt, VT_ERROR);
}

TEST_F(PaletteTest, QuickSelectFindsObjectsByTypedValues) {
    auto turn = std::make_unique<VyreAttributeTypeInfoAngle>();
    turn->setDisplayName(u"Turn");
    registerAttributeTypeInfo(kTurn, std::move(turn));
    auto length = std::make_unique<VyreAttributeTypeInfoDistance>();
    length->setDisplayName(u"Length");
    registerAttributeTypeInfo(kLength, std::move(length));
    auto layer = std::make_unique<VyreAttributeTypeInfoLayerId>();
    layer->setDisplayName(u"Layer");
    registerAttributeTypeInfo(kLayer, std::move(layer));
    Post::shown = {kTurn, kLength, kLayer};
    const OxDbObjectId other = add(new Post), empty = add(new Post);
    store<double>(kLength, 2.5);
    // Angles are stored in radians: pi / 4 is the 45 degrees typed below.
    store<double>(kTurn, std::numbers::pi / 4);
    store<OxDbObjectId>(kLayer, drawing.layerZero());
    A three(kLength);
    three.setValue<double>(3);
    store(other, three);

    using enum FilterComparison;
    const auto found = [&](const char16_t* property, FilterComparison comparison, const char16_t* typed) {
        // The layer in the list isn't a post and must be left out by its class.
        return quickSelect({id, other, empty, drawing.layerZero()}, Post::desc(), property, comparison, typed);
    };
    using Ids = std::vector<OxDbObjectId>;
    // The text mode changes how values are passed on, but it must not turn the comparison of
    // numbers into one of texts.
    for (const bool asText : {false, true}) {
        getVyreBaseServices()->setPropertyValuesAsText(asText);
        EXPECT_EQ(found(u"Length", Equal, u"2.5m"), Ids{id});
        // 8 ft are about 2.44 m, so both 2.5 and 3 are greater. Comparing the bare number 8 would
        // find nothing.
        EXPECT_EQ(found(u"Length", Greater, u"8ft"), (Ids{id, other}));
        // The post without a length isn't found: a missing value doesn't count as different.
        EXPECT_EQ(found(u"Length", Different, u"3"), Ids{id});
        // A value that can't be parsed matches nothing and shows a message.
        EXPECT_EQ(found(u"Length", Less, u"wide"), Ids{});
        EXPECT_FALSE(message.IsEmpty());
        EXPECT_EQ(found(u"Turn", Equal, u"45"), Ids{id});
        EXPECT_EQ(found(u"Layer", Equal, u"0"), Ids{id});
        EXPECT_EQ(found(u"Height", Equal, u"0"), Ids{});
    }
}

TEST_F(PaletteTest, AFormulaWithoutAResultHasNoValue) {
    auto info = std::make_unique<VyreAttributeTypeInfoExpression>();
    info->setDisplayName(u"Formula");
    registerAttributeTypeInfo(kFormula, std::move(info));
    Post::shown = {kFormula};
    // The formula is stored once for the class, in the settings of the drawing, and the post gets
    // its value from there.
    const SmartObject<VyreDbClassNode> posts(VyreDbClassNode::getClassNode(&drawing, Post::desc(), true),
                                             OxDb::kForWrite);
    using enum FilterComparison;
    for (const auto& [formula, result, shown] :
         {std::tuple(u"2 * 3", S_OK, u"6.000"), {u"2 *", E_FAIL, u""}, {u"2 / 0", E_FAIL, u""}})
        for (const bool asText : {false, true}) {
            getVyreBaseServices()->setPropertyValuesAsText(asText);
            posts->setAttribute(VyreAttributeExpr::makeAttribute(kFormula, formula));
            // Selected again in each round, so that the row is made with the present formula and
            // text mode.
            palette.select(std::vector{id});
            OwnedVariant value;
            // In text mode a formula without a result can be read, but gives an empty text.
            // Otherwise reading fails and the variant is empty.
            EXPECT_EQ(onlyRow().parts[0].readValue(value.out()), asText ? S_OK : result) << utf8Of(formula);
            if (asText)
                EXPECT_EQ(onlyRow().text(), shown);
            else
                EXPECT_EQ(value->vt, result ? VT_EMPTY : VT_R8);
            // 6 is less than 7 and also different from it, so both comparisons find the post.
            // Without a result neither does, not even the one for different values.
            for (const FilterComparison comparison : {Less, Different})
                EXPECT_EQ(quickSelect({id}, Post::desc(), u"Formula", comparison, u"7").size(), result ? 0 : 1);
        }
}

TEST(QuickSelect, IncludesProductClasses) {
    auto* const entities = dynamic_cast<OxDbPropertyFilterCustomizationPE*>(
        VyreDbEntity::desc()->queryX(OxDbPropertyFilterCustomizationPE::desc()));
    ASSERT_TRUE(entities);
    EXPECT_TRUE(entities->filterKindQuery(0) && entities->filterKindQuery(1));
    // This variant refuses kind 0 and accepts the kinds 1 and 2, while the plain class below
    // refuses kind 2.
    OxDbPropertyFilterCustomizationPEVyre_EnableCustomization<true, false> withoutKind0;
    EXPECT_FALSE(withoutKind0.filterKindQuery(0));
    EXPECT_TRUE(withoutKind0.filterKindQuery(1) && withoutKind0.filterKindQuery(2));
    EXPECT_FALSE(OxDbPropertyFilterCustomizationPEVyre().filterKindQuery(2));
    // The class is looked up by this exact text, which has no space after the comma.
    EXPECT_TRUE(oxrxFindOxRxClass(u"OxDbPropertyFilterCustomizationPEVyre_EnableCustomization<true,false>"));

    OxDbObject* sample = nullptr;
    OxDbObjectId id;
    // A dictionary is no entity, so no sample is made for it.
    EXPECT_FALSE(entities->makeSampleObject(nullptr, oxrxFindOxRxClass(u"OxDbDictionary"), sample, id));
    // The sample entity is made while a document is open.
    OxDbDatabase* const drawing = host().newDocument();
    EXPECT_TRUE(entities->makeSampleObject(nullptr, oxrxFindOxRxClass(u"OxDbLine"), sample, id));
    EXPECT_TRUE(sample);
    // The sample isn't in a drawing, so the caller has to delete it, and does so before the
    // document is closed.
    delete sample;
    host().closeDocument(drawing);
}
