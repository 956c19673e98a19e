/*
 * Tests a growable array: when it allocates, how it keeps the order of its elements, and what
 * copies and moves leave behind. Several cases pass an array or one of its elements to the same
 * array's methods, which must cope with their argument being moved.
 */
#include "geometry/OxArray.h"

#include <gtest/gtest.h>

#include <string>

static_assert(sizeof(OxArray<double>) <= 24);

TEST(OxArray, StartsEmptyAndReadsBackDefaultValues) {
    OxArray<double> values;
    EXPECT_TRUE(values.isEmpty());
    EXPECT_EQ(values.asArrayPtr(), nullptr);
    EXPECT_EQ(values.growLength(), 8);

    values.setLogicalLength(3);
    EXPECT_EQ(values.length(), 3);
    for (double value : values) EXPECT_EQ(value, 0.0);

    const double* buffer = values.asArrayPtr();
    values.setLogicalLength(0);
    EXPECT_EQ(values.asArrayPtr(), buffer);
}

TEST(OxArray, KeepsTheOrderOfItsElements) {
    // The room for 2 elements grows by 3 at the third append, which gives 5.
    OxArray<std::string> names(2, 3);
    for (const char* name : {"a", "b", "d"}) names.append(name);
    EXPECT_EQ(names.physicalLength(), 5);
    // a b d becomes a b c d, then d a b c d, then d b c d.
    names.insertAt(2, "c").insertAt(0, names.last()).removeAt(1);

    std::string joined;
    for (const std::string& name : names) joined += name;
    EXPECT_EQ(joined, "dbcd");

    int index = -1;
    EXPECT_TRUE(names.find("c", index));
    EXPECT_EQ(index, 2);
    EXPECT_TRUE(names.remove("d"));
    EXPECT_FALSE(names.remove("x"));
    EXPECT_EQ(names.first(), "b");
    EXPECT_EQ(names.length(), 3);
}

TEST(OxArray, CopiesKeepGrowLengthAndShareNothing) {
    OxArray<std::string> names(0, 5);
    names.append("a long enough text to live on the heap");
    OxArray<std::string> copy = names;
    copy[0] = "changed";
    EXPECT_NE(names[0], copy[0]);
    EXPECT_EQ(copy.growLength(), 5);

    // Two elements are appended to themselves, so the length must be read before it grows.
    copy.append(names).append(copy);
    EXPECT_EQ(copy.length(), 4);
    EXPECT_EQ(copy[3], names[0]);

    const OxArray<std::string> taken = std::move(copy);
    EXPECT_EQ(taken.length(), 4);
    // The standard leaves a moved-from string or vector unspecified, but this array must be empty.
    EXPECT_TRUE(copy.isEmpty());
}

TEST(OxArray, ManyAppendsStayLinear) {
    OxArray<int> numbers;
    int moves = 0;
    for (int i = 0; i < 100'000; ++i) {
        const int* buffer = numbers.asArrayPtr();
        numbers.append(i);
        moves += numbers.asArrayPtr() != buffer;
    }
    // Growing by a fixed 8 elements would move the buffer 12,500 times; doubling needs about 15
    // moves.
    EXPECT_LT(moves, 25);
    EXPECT_EQ(numbers.last(), 99'999);
}
