/*
 * Checks the search for a record by its code in a chain of extended data, where codes and integer
 * values share the group 1070.
 */
#include "dbobject/base/ExtendedDataRecords.h"

#include <gtest/gtest.h>

TEST(ExtendedDataRecordsTest, AreFoundAfterOtherRecordsWithKnownCodes) {
    ResbufChain groups;
    groups.add(1001, u"VYRE").add(1070, 3).add(1070, 7).add(1000, u"a").add(1070, 5).add(1000, u"b");
    groups.add(1070, 9).add(1000, u"c").add(1070, 8);
    const auto find = [&](int code) { return findXDataRecord(code, groups.get()); };

    EXPECT_EQ(find(3), groups->rbnext);
    ASSERT_TRUE(find(5));
    EXPECT_EQ(find(5)->rbnext->resval.rstring, CString(u"b"));
    EXPECT_TRUE(find(9)) << "the requested code itself may be unknown";
    // Code 9 is unknown, so the search can't tell where its values end and mustn't take the 8 for
    // a code.
    EXPECT_FALSE(find(8)) << "after an unknown record";
    EXPECT_FALSE(find(7)) << "this 7 is a value, not a code";

    ResbufChain name;
    name.add(1001, u"VYRE");
    EXPECT_FALSE(findXDataRecord(3, name.get()));
    EXPECT_FALSE(findXDataRecord(3, nullptr));
}
