#include "Utils/KivULongList.h"

#include <gtest/gtest.h>

#include <sstream>

static KivULongList listOf(std::initializer_list<std::uint32_t> values) {
    KivULongList list;
    for (const auto value : values) list.add_tail(value);
    return list;
}

static std::string text(const KivULongList& list) {
    std::ostringstream stream;
    list.writeToStream(stream);
    return stream.str();
}

TEST(KivULongList, ReturnsValuesAtItsCursor) {
    const KivULongList list = listOf({7, 9});
    int atEnd = -1;
    EXPECT_EQ(list.get_first(&atEnd), 7u);
    EXPECT_EQ(list.get_next(&atEnd), 9u);
    EXPECT_EQ(atEnd, 0);
    EXPECT_EQ(list.get_next(&atEnd), 0u);
    EXPECT_EQ(list.get_next(&atEnd), 0u);
    EXPECT_EQ(atEnd, 1);
    EXPECT_EQ(list.get_by_index(2, &atEnd), 0u);
    EXPECT_EQ(list.get_tail(), 9u);
}

TEST(KivULongList, InsertsNextToValuesAndPositions) {
    KivULongList list = listOf({1, 3});
    EXPECT_EQ(list.add_after_value(1, 2), 1);
    EXPECT_EQ(list.add_before_index(0, 0), 1);
    EXPECT_EQ(list.add_after_index(4, 9), 0);
    list.get_first();
    EXPECT_EQ(list.add_before_value(8, 9), 0);  // leaves the cursor unchanged
    EXPECT_EQ(list.get_next(), 1u);
    EXPECT_EQ(list.add_after_value(8, 9), 0);  // moves the cursor to the end
    int atEnd = 0;
    list.get_next(&atEnd);
    EXPECT_EQ(atEnd, 1);
    EXPECT_TRUE(list == listOf({0, 1, 2, 3}));
}

TEST(KivULongList, CanBeCombinedWithAnotherList) {
    const KivULongList base = listOf({1, 2, 2, 3, 4});
    KivULongList merged = base, kept = base, left = base, twice = base;
    merged.merge(listOf({4, 5, 5}));
    EXPECT_EQ(merged.get_next(), 0u) << "the cursor must be at the last value that was found";
    merged.merge(listOf({6, 3}));
    EXPECT_EQ(merged.get_next(), 4u);
    merged.merge(merged);
    kept.intersect(listOf({2, 4}));
    left.subtract(listOf({2, 4}));
    twice.append(twice);
    EXPECT_TRUE(merged == listOf({1, 2, 2, 3, 4, 5, 6}));
    EXPECT_TRUE(kept == listOf({2, 2, 4}));
    EXPECT_TRUE(left == listOf({1, 3}));
    EXPECT_TRUE(left != kept);
    EXPECT_EQ(twice.get_count(), 10u);
    left.subtract(left);
    EXPECT_EQ(left.get_count(), 0u);
}

TEST(KivULongList, MovesItsCursorIfAValueIsRemoved) {
    KivULongList list = listOf({1, 2, 3});
    list.found(2);
    list.rem_by_value(2);
    int atEnd = 0;
    list.get_next(&atEnd);
    EXPECT_EQ(atEnd, 1);
    EXPECT_EQ(list.rem_head(), 1);
    EXPECT_EQ(list.rem_tail(), 1);
    EXPECT_EQ(list.rem_head(), 0);
    EXPECT_EQ(list.rem_tail(), 0);
}

TEST(KivULongList, PrintsEightHexadecimalValuesInALine) {
    EXPECT_EQ(text(listOf({})), "(empty list)");
    EXPECT_EQ(text(listOf({1, 10, 255})), "(1, a, ff, )");
    EXPECT_EQ(text(listOf({1, 2, 3, 4, 5, 6, 7, 8, 9})), "(1, 2, 3, 4, 5, 6, 7, 8, \n9, )");
}
