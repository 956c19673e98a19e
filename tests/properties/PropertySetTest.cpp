/*
 * Checks how property sets are created, extended, converted, numbered as paths and copied to other
 * drawings, and how COM wrappers and the scratch block are reused. The fixture puts one post into
 * the drawing; several tests attach sets to it and read the values back as variants by property
 * name. A definition has to exist before values are attached, because attaching takes its id. The
 * copying test fills its drawings with addRoad instead and compares what valuesOf reads before and
 * after.
 */
#include "PaletteTest.h"
#include "Utils/TransactionHelpers.h"
#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbIdMapping.h"
#include "database/OxDbLine.h"
#include "framework/KivObjectLists.h"
#include "framework/KivPropertySets.h"
#include "palette/ClassTable.h"
#include "properties/ComWrappers.h"
#include "properties/VyrePropertySetDefSpec.h"
#include "references/VyreDbUsedPropertySetPathHost.h"
#include "runtime/OxRxEvent.h"
#include "settings/base/DrawingSettings.h"

namespace {

using Spec = VyrePropertySetDefSpec;

struct PropertySetTest : DrawingTest {
    PropertySetTest() {
        Post::rxInit();
        id = add(new Post);
    }
    // Returns the value of a property of the entity `id`. The value is empty if there is no such property.
    OwnedVariant valueOf(const CString& name) const {
        const SmartObject<OxDbObject> object(id);
        std::vector<VyrePropertySetValues> sets;
        getPropertySetValues(object.get(), sets);
        // The first match wins, so a property of the same name in a later set stays hidden.
        for (const auto& set : sets)
            for (const auto& [property, value] : set.values)
                if (property == name) return value;
        return {};
    }
    OxDbObjectId id;
};

}  // namespace

TEST_F(PropertySetTest, PassesValuesToOtherPrograms) {
    Spec posts{.name = u"Posts", .formatObject = getAmbientSettingsNodeId(&drawing)};
    posts.addAppliesTo(Post::desc());
    posts.addTextProperty(u"Maker", u"Alder");
    posts.addDistanceProperty(u"Height", 2.5);
    // Not a number stands for an unknown distance, which must reach other programs as empty text.
    posts.addDistanceProperty(u"Unknown", std::nan(""));
    posts.addNameProperty(u"Name", drawing.layerZero());
    // Write a copy of the description after emptying the original. The properties must use the settings of the copy.
    const Spec copy = std::exchange(posts, {});
    copy.writePropertySet(id);
    EXPECT_EQ(getString(*valueOf(u"Maker")), u"Alder");
    EXPECT_EQ(getDouble(*valueOf(u"Maker")), 0);
    // Only the start is compared, because further digits or a unit may follow, depending on the
    // format settings.
    EXPECT_EQ(getString(*valueOf(u"Height")).Left(3), u"2.5");
    EXPECT_EQ(getString(*valueOf(u"Unknown")), u"");
    EXPECT_EQ(GetPropertyNames(id, u"POSTS"), (std::vector<CString>{u"Maker", u"Height", u"Unknown", u"Name"}));
    std::int32_t type = -1;
    // A path is the set's name, a colon and the property's name, and case doesn't matter. A
    // property name alone, as in the next call, is refused.
    EXPECT_TRUE(getPropertyType(&drawing, u"posts:MAKER", type));
    EXPECT_EQ(type, Spec::Text);
    EXPECT_FALSE(getPropertyType(&drawing, u"Maker", type));
    Spec{.name = u"Walls"}.writePropertySet({});
    EXPECT_FALSE(PropertySetDefExists(&drawing, u"Walls")) << "there is no object";

    // A post isn't a settings node. The set must then use the drawing's settings, so 2.5 gives the
    // same text here as for "Height" above.
    Spec holes{.name = u"Holes", .formatObject = id};
    holes.addDistanceProperty(u"Depth", 2.5);
    holes.writePropertySet(id);
    EXPECT_EQ(getString(*valueOf(u"Depth")), getString(*valueOf(u"Height"))) << "by the settings of the drawing";
}

TEST_F(PropertySetTest, CreatesADefinitionOnceAndCanExtendIt) {
    OxDbObjectId made, again;
    // Updating changes only a definition that exists. Here there is none, so nothing is created
    // and the id stays null.
    UpdatePropertySetDefinition(&drawing, made, u"Posts", {{u"a", true, 0}}, {u"Post"}, 0, false);
    EXPECT_TRUE(made.isNull()) << "there was none";
    EnsurePropertySetDefinition(&drawing, made, u"Posts", {{u"a", true, 0}, {u"b", false, 1}, {u"c", false, 2}},
                                {u"Post"}, 1, false);
    EXPECT_TRUE(PropertySetDefExists(&drawing, u"Posts"));
    // The name is taken, so the existing definition is returned and the new list is ignored: "d"
    // isn't added and the count below is still 3.
    EnsurePropertySetDefinition(&drawing, again, u"Posts", {{u"d", true, 0}}, {}, 0, false);
    EXPECT_EQ(again, made);
    {
        const SmartObject<KivPropertySetDefinition> definition(made);
        ASSERT_EQ(definition->count(), 3);
        EXPECT_TRUE(definition->at(1)->isAutomatic && !definition->at(2)->isAutomatic);
        EXPECT_TRUE(definition->at(0)->isVisible && !definition->at(1)->isVisible);
    }
    AttachPropertySetValues(id, made, {{.name = u"a", .value = variantOf(VT_I4, &VARIANT::lVal, 5)}});
    // "a" is known and "d" is new, so 3 properties become 4. "b" and "c" are kept although the
    // list lacks them, and the value attached before isn't lost.
    UpdatePropertySetDefinition(&drawing, again, u"Posts", {{u"a", true, 0}, {u"d", true, 0}}, {}, 0, false);
    EXPECT_EQ(SmartObject<KivPropertySetDefinition>(made)->count(), 4);
    EXPECT_EQ(valueOf(u"a")->lVal, 5);
}

TEST_F(PropertySetTest, NumbersAreStoredWithoutLoss) {
    OxDbObjectId definition;
    EnsurePropertySetDefinition(&drawing, definition, u"Posts", {{u"a", true, 0}, {u"Geometry", true, 0}}, {}, 0,
                                false);
    // Each row holds the given variant, the expected type and the expected number. 4294967297 is
    // 2^32 + 1 and would shrink to 1 in 32 bits, so it becomes a double, while -3 of the same type
    // fits into VT_I4. 4294967295 would turn into -1 as a signed integer. The Boolean 1 becomes
    // -1, which is VARIANT_TRUE.
    for (const auto& [given, type, stored] : std::initializer_list<std::tuple<OwnedVariant, VARTYPE, double>>{
             {variantOf(VT_I2, &VARIANT::iVal, 7), VT_R8, 7},
             {variantOf(VT_R4, &VARIANT::fltVal, 2.75f), VT_R8, 2.75},
             {variantOf(VT_I8, &VARIANT::llVal, 4294967297), VT_R8, 4294967297.0},
             {variantOf(VT_I8, &VARIANT::llVal, -3), VT_I4, -3},
             {variantOf(VT_I1, &VARIANT::cVal, -1), VT_R8, -1},
             {variantOf(VT_UI4, &VARIANT::ulVal, 4294967295u), VT_R8, 4294967295.0},
             {variantOf(VT_UI1, &VARIANT::bVal, 200), VT_I4, 200},
             {variantOf(VT_BOOL, &VARIANT::boolVal, 1), VT_BOOL, -1}}) {
        AttachPropertySetValues(id, definition,
                                {{.name = u"a", .value = given}, {.name = u"Geometry", .value = given}});
        EXPECT_EQ(valueOf(u"a")->vt, type) << given->vt;
        EXPECT_EQ(getDouble(*valueOf(u"a")), stored);
        // A property of this name doesn't take the number: its integer is 0 even in the rows where
        // "a" holds -3 or 200 as VT_I4.
        EXPECT_EQ(valueOf(u"Geometry")->lVal, 0);
    }
}

TEST_F(PropertySetTest, PathsKeepTheirNumbersAsLongAsTheyExist) {
    using Host = VyreDbUsedPropertySetPathHost;
    EXPECT_TRUE(updatePropertySetPaths(&drawing));
    EXPECT_TRUE(Host::getHostId(&drawing, false).isNull()) << "there were no paths";
    OxDbObjectId definition;
    EnsurePropertySetDefinition(&drawing, definition, u"Posts", {{u"a", true, 0}, {u"b", true, 0}}, {}, 0, false);
    EnsurePropertySetDefinition(&drawing, definition, u"Walls", {{u"a", true, 0}}, {}, 0, false);
    undoMark(&drawing);
    EXPECT_TRUE(updatePropertySetPaths(&drawing));
    // If the update were a step of its own, undo would take back only that and "Walls" would still
    // exist. Instead undo reaches the creation of the definitions, and redo brings them back for
    // the checks below.
    EXPECT_TRUE(undo(&drawing) && definition.isErased() && redo(&drawing)) << "the update isn't an undo step";
    // Index 0 means that the path has no number.
    const auto posts = Host::getPathIndex(&drawing, u"Posts:a"), walls = Host::getPathIndex(&drawing, u"Walls:a");
    EXPECT_TRUE(posts && walls);

    // This call uses up the one refresh that a drawing gets with false. The next such call
    // therefore doesn't notice that "Walls" was erased; passing true forces it.
    refreshPropertySetDefinitionCache(&drawing, false);
    OpenedObject<OxDbObject>(definition, OxDb::kForWrite)->erase();
    refreshPropertySetDefinitionCache(&drawing, false);
    EXPECT_EQ(Host::getPathIndex(&drawing, u"Walls:a"), walls) << "once for each drawing";
    refreshPropertySetDefinitionCache(&drawing, true);
    EXPECT_EQ(Host::getPathIndex(&drawing, u"Walls:a"), 0u);
    EXPECT_EQ(Host::getPathIndex(&drawing, u"Posts:a"), posts);

    EnsurePropertySetDefinition(&drawing, definition, u"Walls", {{u"a", true, 0}}, {}, 0, false);
    EXPECT_TRUE(updatePropertySetPaths(&drawing));
    EXPECT_GT(Host::getPathIndex(&drawing, u"Walls:a"), walls) << "numbers aren't reused";
}

namespace {

using Values = std::vector<std::pair<CString, int>>;

// Adds an entity with a property set "Roads" that contains the given integers. Creates the set's definition if it is
// missing.
OxDbObjectId addRoad(OxDbDatabase& drawing, const Values& values) {
    std::vector<VyrePropertyWithFlag> properties;
    std::vector<VyrePropertyValue> given;
    for (const auto& [name, value] : values) {
        properties.push_back({name, true, Spec::Integer});
        given.push_back({.name = name, .value = variantOf(VT_I4, &VARIANT::lVal, value)});
    }
    OxDbObjectId definition, id;
    EnsurePropertySetDefinition(&drawing, definition, u"Roads", properties, {}, 0, false);
    auto* const road = new Post;
    EXPECT_EQ(transAddToModelSpace(id, road, &drawing), Quarn::eOk);
    // The drawing owns the road now. It is closed first because attaching the values opens it
    // again by its id.
    road->close();
    AttachPropertySetValues(id, definition, given);
    return id;
}

Values valuesOf(OxDbObjectId road) {
    std::vector<VyrePropertySetValues> sets;
    getPropertySetValues(OpenedObject<OxDbObject>(road).get(), sets);
    Values values;
    for (const auto& set : sets)
        for (const auto& [name, value] : set.values) values.emplace_back(name, value->lVal);
    return values;
}

}  // namespace

TEST_F(PropertySetTest, CopiedValuesAreMatchedByPropertyName) {
    const OxDbObjectId road = addRoad(drawing, {{u"Speed", 50}, {u"Lanes", 2}, {u"Toll", 7}});
    const struct {
        // Copied values must fit the definition in the target drawing. "Lanes" 2 goes to "LANES"
        // despite the other spelling, "Width" isn't in the source and gets 0, and "Toll" is new
        // and comes last. The road already there keeps its values and gets no "Toll". Replacing
        // changes only the spelling to that of the source.
        OxDb::DuplicateRecordCloning duplicates;
        // Expected values of the road that is already in the target drawing, and of the road that is copied there.
        Values own, copied;
    } cases[] = {
        {OxDb::kKeepPresent,
         {{u"LANES", 4}, {u"Width", 9}, {u"Speed", 30}},
         {{u"LANES", 2}, {u"Width", 0}, {u"Speed", 50}, {u"Toll", 7}}},
        {OxDb::kReplacePresent,
         {{u"Lanes", 4}, {u"Width", 9}, {u"Speed", 30}},
         {{u"Lanes", 2}, {u"Width", 0}, {u"Speed", 50}, {u"Toll", 7}}},
    };
    struct : OxRxEventReactor {
        void endDeepClone(OxDbIdMapping&) override { throw std::runtime_error(""); }
    } failing;
    for (const auto& [duplicates, own, copied] : cases)
        for (const bool isInserted : {false, true}) {
            OxDbDatabase other(true);
            const OxDbObjectId present = addRoad(other, {{u"LANES", 4}, {u"Width", 9}, {u"Speed", 30}});
            // Copies the road by inserting the whole drawing or by cloning this entity alone. The
            // mapping is local because this runs twice in each case and must start with an empty
            // one.
            const auto copy = [&] {
                OxDbIdMapping map;
                OxArray<OxDbObjectId> ids;
                ids.append(road);
                return isInserted ? other.insert(OxGeMatrix3d::kIdentity, &drawing, true, duplicates)
                                  : drawing.wblockCloneObjects(ids, other.modelSpaceId(), map, duplicates);
            };
            const Values before = valuesOf(present);
            oxrxEvent()->addReactor(&failing);
            // A failed copy must leave the present road unchanged and must not prevent the next
            // copy. The reactor is removed before that one, or it would throw again.
            EXPECT_ANY_THROW(copy());
            oxrxEvent()->removeReactor(&failing);
            EXPECT_EQ(valuesOf(present), before);
            ASSERT_EQ(copy(), Quarn::eOk);
            EXPECT_EQ(valuesOf(present), own);
            // Inserting also brings the fixture's post, but that is older than the road, so the
            // road's copy is expected last.
            EXPECT_EQ(valuesOf(kivObjectsOfClass(&other, Post::desc()).back()), copied);
        }
}

// --- wrappers and scratch blocks ---

TEST_F(PropertySetTest, AllObjectsShareOneWrapper) {
    constexpr GUID postClass = {1, 2, 3, {4}};
    registerClass(postClass, u"Fences.Post.1", [] { return static_cast<IPaletteObjectId*>(new PaletteObject); });
    const OxDbObjectId other = add(new Post);
    const SmartObject<Post> first(id), second(other);
    IUnknown *wrapper = nullptr, *again = nullptr;
    EXPECT_EQ(getComWrapper(first.get(), IPaletteObjectId::iid, wrapper, true), E_FAIL) << "it has no COM class";
    setClassID(Post::desc(), postClass);
    EXPECT_EQ(getComWrapper(first.get(), IPaletteObjectId::iid, wrapper, true), S_OK);
    // With false, no wrapper is supplied for the second post: the call succeeds but returns null.
    EXPECT_EQ(getComWrapper(second.get(), IPaletteObjectId::iid, again, false), S_OK);
    EXPECT_FALSE(again);
    // The wrapper obtained for the first post is now bound to the second and returns its id. A
    // caller can't go on using it for the first one.
    EXPECT_EQ(getComWrapper(second.get(), IPaletteObjectId::iid, again, true), S_OK);
    EXPECT_EQ(again, wrapper);
    OxDbObjectId bound;
    static_cast<IPaletteObjectId*>(wrapper)->getObjectId(&bound);
    EXPECT_EQ(bound, other);

    // The wrapper is dropped before the class id. If it were still kept, the next call could
    // return it instead of failing.
    releaseComWrappers();
    unregisterClassID(Post::desc());
    EXPECT_EQ(getComWrapper(first.get(), IPaletteObjectId::iid, wrapper, true), E_FAIL)
        << "released wrappers aren't returned";
    unregisterComClass(postClass);
}

TEST_F(PropertySetTest, EmptiesTheScratchBlockAndReplacesAnErasedOne) {
    ComPointer<IComBlock> block, again;
    ASSERT_EQ(getScratchBlock(&drawing, block), S_OK);
    OxDbObjectId id, newId;
    block->getObjectId(&id);
    {
        // The scope closes the record before the next getScratchBlock has to empty it.
        const OpenedObject<OxDbBlockTableRecord> record(id, OxDb::kForWrite);
        OxDbObjectId line;
        auto* const made = new OxDbLine;
        ASSERT_EQ(record->appendEntity(line, made), Quarn::eOk);
        made->close();
    }
    LONG count = 0;
    block->count(&count);
    EXPECT_EQ(count, 1);
    EXPECT_EQ(getScratchBlock(&drawing, again), S_OK);
    EXPECT_EQ(again.get(), block.get());
    block->count(&count);
    EXPECT_EQ(count, 0);

    // The kept wrapper belongs to a block that is now erased, so a new block with another id is
    // needed.
    OpenedObject<OxDbObject>(id, OxDb::kForWrite)->erase();
    EXPECT_EQ(getScratchBlock(&drawing, again), S_OK);
    again->getObjectId(&newId);
    EXPECT_NE(newId, id);
}
