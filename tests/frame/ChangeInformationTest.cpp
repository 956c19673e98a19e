/*
 * Checks how changes of an object are recorded and later tested against a mask of kinds, and how a
 * list of change counts survives a damaged record. The mask tests build their lists by hand from
 * changes on the stack, whereas the first test reads the list that recordDataChange() has filled.
 */
#include "database/OxDbLine.h"
#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"
#include "frame/base/VyreChangeCountList.h"
#include "frame/base/VyreDbChangeInformation.h"
#include "support/DrawingTest.h"

using ChangeInformationTest = DrawingTest;

TEST_F(ChangeInformationTest, ADataChangeAloneCausesNoRedraw) {
    const OpenedObject<OxDbLine> line(add(new OxDbLine), OxDb::kForWrite);
    // The redraw mark is set both ways first, so the test shows that recording a change neither
    // sets nor clears it. The two rounds leave the two changes that are counted below.
    for (const bool marked : {false, true}) {
        line->recordGraphicsModified(marked);
        recordDataChange(line.get(), 4, true, true);
        EXPECT_EQ(line->isModifiedGraphics(), marked);
    }
    const VyreDbChanges* changes = nullptr;
    bool modified = false;
    oxdbGetOxDbChangeInformationArray(line.get(), changes, modified);
    EXPECT_EQ(changes->length(), 2);

    // An object that belongs to no drawing must be accepted too.
    OxDbLine inNoDrawing;
    recordDataChange(&inNoDrawing, 4, true, true);
}

TEST_F(ChangeInformationTest, ChangesAreTestedAgainstAMask) {
    OxDbChangeInformation host;
    VyreDbChangeInformation none(0), two(2), four(4), all;
    // Changes of the host's own class and null entries have no kind: hasOnlyChangesOfKind() passes
    // over them, but they make a list relevant. `all` has bits outside the mask 6, so it spoils
    // `only` but not `some`. An empty list is relevant, although it has no matching change.
    const struct {
        std::vector<OxDbChangeInformation*> changes;
        std::uint32_t mask;
        bool some, only, relevant;
    } cases[] = {
        {{}, 6, false, false, true},
        {{&two, &four}, 6, true, true, true},
        {{&two, &four}, 8, false, false, false},
        {{&two, &four, &all}, 6, true, false, true},
        {{&host}, 6, false, false, true},
        {{&host, nullptr, &two}, 6, true, true, true},
        {{&none}, 0, false, false, false},
        {{&none, nullptr}, 0, false, false, true},
        {{&none, &two}, 0, false, false, true},
    };
    for (const auto& c : cases) {
        VyreDbChanges changes;
        for (OxDbChangeInformation* const change : c.changes) changes.append(change);
        EXPECT_EQ(hasChangeOfKind(&changes, c.mask), c.some) << &c - cases;
        EXPECT_EQ(hasOnlyChangesOfKind(&changes, c.mask), c.only) << &c - cases;
        // Starts as the opposite of the expected value, so a call that doesn't write its result
        // fails.
        bool relevant = !c.relevant;
        EXPECT_EQ(isChangeRelevant(0, 0, 0, &changes, false, c.mask, relevant), Quarn::eOk);
        EXPECT_EQ(relevant, c.relevant) << &c - cases;
    }
    bool relevant = true;
    // Without a list of changes, the flag before the mask decides.
    isChangeRelevant(0, 0, 0, nullptr, true, 1, relevant);
    EXPECT_TRUE(relevant);
    isChangeRelevant(0, 0, 0, nullptr, false, 1, relevant);
    EXPECT_FALSE(relevant);
    EXPECT_FALSE(hasChangeOfKind(nullptr, 1));
    EXPECT_FALSE(hasOnlyChangesOfKind(nullptr, 1));
}

TEST_F(ChangeInformationTest, ReadingStopsAtTheEndOfADamagedRecord) {
    VyreChangeCountList list, read;
    list.entries = {{1, 2}, {3, 4}};
    DwgRecord record;
    DwgRecorder out(record, OxDbDwgFiler::kFileFiler, &drawing);
    EXPECT_EQ(list.dwgOutFields(&out), Quarn::eOk);
    // A lone number follows the complete list. The second read starts there and must report an
    // error when the data ends.
    out.writeUInt32(0xFFFFFFFF);
    DwgPlayer in(record, OxDbDwgFiler::kFileFiler, &drawing);
    EXPECT_EQ(read.dwgInFields(&in), Quarn::eOk);
    EXPECT_EQ(read.entries, list.entries);
    EXPECT_NE(read.dwgInFields(&in), Quarn::eOk);
    EXPECT_EQ(read.entries.size(), 2u);
}
