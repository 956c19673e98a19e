/*
 * Tests a set of script parameters that keeps one map per code and creates a map when its first
 * parameter is added. The set is changed through groups, filed in the layouts of several versions
 * and searched by name, display name or link. The last tests cover the string pool: some versions
 * store an index into it in place of a text, so reading depends on which drawing's pool is used.
 */
#include "ScriptParamTest.h"
#include "assoc/VyreRondalParams.h"
#include "database/OxDbDictionary.h"
#include "filers/DxfRecord.h"

using Param = VyreRondalScriptParam;

class ScriptParamSetTest : public ScriptParamTest {
protected:
    VyreRondalParams params;
};

TEST_F(ScriptParamSetTest, HasAMapForEachCode) {
    // Position `code - 1` holds the kind for a code. Codes 6 to 8 all hold objects but have
    // separate maps.
    const Param::Kind kinds[] = {Param::kBool,  Param::kInt,    Param::kDouble, Param::kText,
                                 Param::kPoint, Param::kObject, Param::kObject, Param::kObject};
    for (int code = 1; code <= 8; ++code) {
        // Neither a removal nor a lookup may create the map, which is why it is still null on the
        // next line.
        EXPECT_FALSE(params.removeParam(u"Side", code));
        EXPECT_EQ(params.getMap(code), nullptr);
        Param* const param = params.getOrCreateParam(u"Side", code);
        EXPECT_EQ(param->kind(), kinds[code - 1]);
        EXPECT_EQ(param->displayName(), u"Side");
        EXPECT_EQ(params.getOrCreateParam(u"Side", code), param);
        EXPECT_EQ(params.getMap(code)->paramType(), kinds[code - 1]);
    }
    EXPECT_EQ(params.count(true), 8u);
    // One of the eight parameters is only counted if the argument is true.
    EXPECT_EQ(params.count(false), 7u);
    for (const int code : {0, 9, -1}) {
        EXPECT_EQ(params.getOrCreateParam(u"Side", code), nullptr);
        EXPECT_EQ(params.findParam(u"Side", code), nullptr);
        EXPECT_EQ(VyreRondalScriptParamMap::createMap(code), nullptr);
    }
    // Lists of objects belong to none of the eight codes, so their map has a function of its own.
    EXPECT_EQ(VyreRondalScriptParamMap::createMultipleObjectsMap()->getOrCreateParam(u"a").kind(), Param::kObjectList);
}

TEST_F(ScriptParamSetTest, CanClearAndMergeSingleGroups) {
    // The group is a set of bits: 3 is 1 and 2 together, so `Both` belongs to both groups.
    for (const auto& [name, group] : {std::pair(u"First", 1), {u"Second", 2}, {u"Both", 3}})
        params.getOrCreateParam(name, 3)->setGroup(group);
    params.getOrCreateParam(u"First", 3)->setValue(5.0);

    VyreRondalParams merged;
    merged.getOrCreateParam(u"First", 3)->setDescription(u"replaced as a whole");
    merged.getOrCreateParam(u"Own", 3);
    merged.mergeFrom(params, kFirstGroup);
    // These are `First`, `Own` and `Both`. Merging takes every parameter that is in the group,
    // even if it is in another one too.
    EXPECT_EQ(merged.count(true), 3u);
    EXPECT_EQ(*merged.findParam(u"First", 3), *params.findParam(u"First", 3));
    EXPECT_EQ(merged.findParam(u"Second", 3), nullptr);

    const VyreRondalParams copy = params;
    // Merging a set into itself must change nothing, although it is read and written at once.
    params.mergeFrom(params, kAllParams);
    EXPECT_EQ(*copy.getMap(3), *params.getMap(3));
    // Clearing is stricter than merging: `Both` stays, as it also belongs to the second group.
    params.clear(kFirstGroup);
    EXPECT_EQ(params.findParam(u"First", 3), nullptr);
    EXPECT_NE(params.findParam(u"Both", 3), nullptr);
    params.clear(kAllParams);
    EXPECT_TRUE(params.isEmpty());
    // Clearing everything removes the maps too, while the copy made earlier keeps its parameters.
    EXPECT_EQ(params.getMap(3), nullptr);
    EXPECT_EQ(copy.count(true), 3u);
}

TEST_F(ScriptParamSetTest, ReadsAndWritesOlderRecordsWithFewerMaps) {
    for (const auto& [version, maps] : {std::pair(164, 6), {165, 7}, {169, 7}, {170, 8}, {1214, 8}}) {
        // An empty set is filed as one zero count per map. Version 164 has six maps, 165 has seven
        // and 170 has eight.
        const DwgRecord record(std::vector<DwgValue>(maps, std::uint32_t{0}));
        EXPECT_EQ(written(params, version), record) << version;
        EXPECT_EQ(read(params, record, version), Quarn::eOk);
        EXPECT_TRUE(params.isEmpty());
    }
    for (int code = 1; code <= 8; ++code) {
        // Each map gets a different text, so maps that were swapped while reading would be
        // noticed.
        params.getOrCreateParam(u"A", code)->setExtraText(CString(u'0' + code));
        params.getOrCreateParam(u"B", code);
    }
    VyreRondalParams again;
    // This parameter must disappear, as reading replaces the contents instead of adding to them.
    again.getOrCreateParam(u"Old", 1);
    EXPECT_EQ(read(again, written(params, 1214), 1214), Quarn::eOk);
    for (int code = 1; code <= 8; ++code) EXPECT_EQ(*again.getMap(code), *params.getMap(code)) << code;

    // If a file contains a name twice, the first parameter is kept.
    const CString a = u"a", none;
    // Builds the fields of an integer parameter as a map files them: the name first, then the
    // flags, three empty texts, the display type, the value and the rest.
    const auto bare = [&](std::int32_t value) {
        return std::vector<DwgValue>{a,     std::uint32_t{0x1012}, none, none, none, 0, value, false,
                                     false, std::uint16_t{0}};
    };
    std::vector<DwgValue> twice = {std::uint32_t{2}};
    for (const int value : {1, 2})
        for (const DwgValue& field : bare(value)) twice.push_back(field);
    VyreRondalScriptParamIntMap map;
    EXPECT_EQ(read(map, DwgRecord(twice), 1214), Quarn::eOk);
    std::int32_t value = 0;
    EXPECT_TRUE(map.findParam(u"a")->getValue(value));
    EXPECT_EQ(value, 1);
}

TEST_F(ScriptParamSetTest, FindsParametersByLinkAndByDisplayName) {
    auto& map = *params.getOrCreateMap(3);
    map.getOrCreateParam(u"b").setDisplayName(u"Shown");
    map.getOrCreateParam(u"a").setLink({.objectId = drawing.layerZero(), .attributeName = u"x"});
    EXPECT_TRUE(map.isLinkedTo(drawing.layerZero()));
    // The id is the same, but a link that is switched off doesn't count.
    map.getOrCreateParam(u"a").setLink({.objectId = drawing.layerZero(), .isLinked = false});
    EXPECT_FALSE(map.isLinkedTo(drawing.layerZero()));
    // Only the address matters here: without a module the search by display name finds nothing,
    // even for an existing name.
    int someModule = 0;
    EXPECT_EQ(params.findParamByDisplayName(u"Shown", 3, &someModule), params.findParam(u"b", 3));
    EXPECT_EQ(params.findParamByDisplayName(u"Shown", 3, nullptr), nullptr);
}

// --- string pool ---

TEST_F(ScriptParamSetTest, UsesTheStringPoolOfTheFiledDrawing) {
    OxDbDatabase side;
    // The pools differ at the same positions. Version 812 stores names as indexes, so using the
    // wrong pool would turn `Width` into `Wrong`.
    addPool(drawing, {u"Wrong", u"Also wrong"});
    addPool(side, {u"Width", u"Height"});
    params.getOrCreateParam(u"Width", 2);
    params.getOrCreateParam(u"Height", 2);
    params.getOrCreateParam(u"Unknown", 2);
    const DwgRecord record = written(params, 812, &side);
    VyreRondalParams again;
    EXPECT_EQ(read(again, record, 812, &side), Quarn::eOk);
    EXPECT_EQ(again.count(true), 3u);
    EXPECT_NE(again.findParam(u"Height", 2), nullptr);
    EXPECT_EQ(again.findParam(u"Width", 2)->displayName(), u"Width");
    EXPECT_NE(again.findParam(u"", 2), nullptr);  // this name isn't in the pool

    // If the filer has no drawing, the pool of the working drawing is used.
    DwgPlayer player(record);
    // Now index 0 gives `Wrong` and index 1 gives `Also wrong`.
    EXPECT_EQ(again.dwgInFields(&player, 812), Quarn::eOk);
    EXPECT_NE(again.findParam(u"Wrong", 2), nullptr);
    EXPECT_EQ(VyreRondalScriptParamMap::scriptNameIndexInWorkingPool(u"Also wrong"), 1);
    EXPECT_EQ(VyreRondalScriptParamMap::scriptNameFromWorkingPool(1), u"Also wrong");
    EXPECT_EQ(VyreRondalScriptParamMap::scriptNameIndexInWorkingPool(u"Width"), -1);
}

TEST_F(ScriptParamSetTest, KeepsTheStringPoolInTheDrawing) {
    // The repeated text must keep its own position. If the pool merged equal texts, later indexes
    // in existing files would shift. A search returns the first position, 0.
    const OxDbObjectId id = addPool(drawing, {u"Width", u"Height", u"Width"});
    EXPECT_EQ(VyreDatabaseDataVyreBase::of(&drawing)->getScriptStringPoolId(), id);
    const auto again = savedAndRead();
    const OpenedObject<VyreDbScriptStringPool> pool(VyreDatabaseDataVyreBase::of(again.get())->getScriptStringPoolId());
    ASSERT_TRUE(pool);
    for (const auto use : {VyreScriptText::DisplayName, VyreScriptText::ParameterName}) {
        EXPECT_EQ(pool->indexOf(use, u"Width"), 0);
        EXPECT_EQ(pool->indexOf(use, u"Depth"), -1);
        EXPECT_EQ(pool->textAt(use, 2), u"Width");
        // These are the first invalid indexes on either side of the three texts. They give an
        // empty text, not an error.
        for (const int index : {-1, 3}) EXPECT_EQ(pool->textAt(use, index), u"");
    }

    DxfRecord groups;
    DxfRecordFiler bag(groups);
    EXPECT_EQ(pool->dxfOutFields(&bag), Quarn::eNotImplementedYet);
}
