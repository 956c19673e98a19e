/*
 * Writes groups to a DxfRecord through a DxfRecordFiler and reads them back through another one.
 * Reading moves along the groups: atSubclassData passes a marker if it has the expected name, and
 * pushBackItem makes the last item the next one again. The first error is kept and makes later
 * calls fail.
 */
#include "filers/DxfRecord.h"

#include <gtest/gtest.h>

namespace {

TEST(DxfRecord, ReturnsGroupsInOrder) {
    DxfRecord record;
    DxfRecordFiler writer(record);
    writer.writeItem(100, u"VyreDbStyle");
    writer.writeItem(170, 1214);
    writer.writeItem(40, 0.5);
    EXPECT_EQ(writer.filerStatus(), 0u);
    EXPECT_EQ(record.toText(), "100 \"VyreDbStyle\"\n170 1214\n40 0.5\n");

    DxfRecordFiler reader(record);
    resbuf item;
    EXPECT_FALSE(reader.atSubclassData(u"VyreDbOther"));
    EXPECT_TRUE(reader.atSubclassData(u"VyreDbStyle"));
    // The call before has already passed the marker.
    EXPECT_FALSE(reader.atSubclassData(u"VyreDbStyle"));
    for (int again = 0; again < 2; ++again) {
        EXPECT_EQ(reader.readItem(item), 0u);
        EXPECT_EQ(item.restype, 170);
        EXPECT_EQ(item.resval.rint, 1214);
        // The second turn must return the same item, so nothing is pushed back after it.
        if (!again) reader.pushBackItem();
    }
    reader.readItem(item);
    EXPECT_EQ(item.resval.rreal, 0.5);
    for (int again = 0; again < 2; ++again) {  // reading the end is no error, even after it was pushed back
        EXPECT_EQ(reader.readItem(item), 0u);
        EXPECT_EQ(item.restype, 0);
        reader.pushBackItem();
    }
}

TEST(DxfRecord, KeepsTheFirstError) {
    DxfRecord record{{{100, u"Marker"}, {170, 5}}};
    DxfRecordFiler filer(record);
    filer.setError(Quarn::eBadDxfSequence, u"first");
    filer.setError(Quarn::eEndOfFile, u"second");
    resbuf item;
    EXPECT_EQ(filer.readItem(item), 52u);
    EXPECT_EQ(filer.writeItem(1, 1), 52u);
    EXPECT_FALSE(filer.atSubclassData(u"Marker"));
    EXPECT_EQ(filer.errorText(), u"first");
    // The refused writeItem must not have added a group.
    EXPECT_EQ(record.groups.size(), 2u);

    DxfRecordFiler failing(record);
    // Calls are counted from 1, so the first one still succeeds.
    failing.failAt(2, 6);
    EXPECT_EQ(failing.readItem(item), 0u);
    EXPECT_EQ(failing.readItem(item), 6u);
}

}  // namespace
