/*
 * Files parameter data into records in memory and reads it back. Two objects are compared by the
 * records they write, so the tests need no comparison of the data itself. One record is damaged on
 * purpose to see how reading ends.
 */
#include "assoc/VyreBaseParameterData.h"

#include <gtest/gtest.h>

#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"

// The default is the one filer type for which the tests expect any values.
static DwgRecord recordOf(const VyreBaseParameterData& data, OxDbDwgFiler::Type type = OxDbDwgFiler::kUndoFiler) {
    DwgRecord record;
    DwgRecorder recorder(record, type);
    EXPECT_EQ(data.dwgOutFields(&recorder, 1214), Quarn::eOk);
    return record;
}

TEST(ParameterData, IsOnlyFiledForUndo) {
    VyreBaseParameterData data;
    for (const auto type : {OxDbDwgFiler::kFileFiler, OxDbDwgFiler::kCopyFiler})
        EXPECT_TRUE(recordOf(data, type).isEmpty());

    data.text2 = u"Width";
    data.text2Code = 2;
    data.object = KivObjectReference(OxDbObjectId(77), {OxDbObjectId(78)});  // inside a block reference
    data.point = {1, 2, 3};
    // The first target stays empty, to show that its null reference keeps its place in the list.
    data.targets.resize(2);
    data.targets[1].object = data.object;
    data.targets[1].text = u"Marked point";
    data.flag4 = false;
    data.enumList.emplace().add(u"L", u"Left", 1);
    const DwgRecord record = recordOf(data), defaults = recordOf({});

    VyreBaseParameterData again;
    DwgPlayer player(record, OxDbDwgFiler::kUndoFiler);
    EXPECT_EQ(again.dwgInFields(&player, 1214), Quarn::eOk);
    // Reading has to use up exactly the values that were written, or whatever follows in a real
    // stream would be misread.
    EXPECT_EQ(player.remaining(), 0u);
    EXPECT_EQ(recordOf(again), record);
    std::vector<KivObjectReference> references;
    again.getTargetReferences(references);
    EXPECT_EQ(references, (std::vector{KivObjectReference(), data.object}));

    // A copy keeps its list of choices when the original is reset to the defaults.
    const VyreBaseParameterData copy = again;
    // Reading the defaults into filled data has to reset every field, including dropping the list
    // of choices.
    DwgPlayer back(defaults, OxDbDwgFiler::kUndoFiler);
    EXPECT_EQ(again.dwgInFields(&back, 1214), Quarn::eOk);
    EXPECT_FALSE(again.enumList);
    EXPECT_EQ(again.number4, 2);
    EXPECT_EQ(again.number7, 1);
    EXPECT_EQ(recordOf(copy), record);
}

TEST(ParameterData, CannotBeReadWithADamagedCount) {
    // The first 64-bit zero is replaced by the largest possible count. Reading has to stop when
    // the values run out, and must not create targets in advance.
    auto fields = recordOf({}).values();
    *std::ranges::find(fields, DwgValue(std::uint64_t{0})) = ~std::uint64_t{0};  // the number of targets
    const DwgRecord record(fields);
    VyreBaseParameterData data;
    DwgPlayer player(record, OxDbDwgFiler::kUndoFiler);
    EXPECT_NE(data.dwgInFields(&player, 1214), Quarn::eOk);
    EXPECT_LE(data.targets.size(), 1u);
}
