/*
 * Pins the exact results of the fingerprint builder, so that a change of the algorithm is noticed.
 */
#include <gtest/gtest.h>

#include "dbobject/VyreFingerprintBuilder.h"
#include "text/CString.h"

template <class... T>
static std::uint64_t sumOf(double precision, const T&... values) {
    VyreFingerprintBuilder sum(precision);
    (sum.add(values), ...);
    return sum.hash();
}

TEST(Fingerprint, IsTheSameInEverySession) {
    EXPECT_EQ(sumOf(0, std::uint64_t{1}), 2u);
    // Order and repetition count: the first 1 gives 2, and the second turns 2 into 3, which
    // doubled is 6.
    EXPECT_EQ(sumOf(0, std::uint64_t{1}, std::uint64_t{1}), 6u);
    EXPECT_EQ(sumOf(0, std::int32_t{-1}), ~std::uint64_t{0xDEADBEEF} << 1 | 1);
    EXPECT_EQ(sumOf(0, std::uint32_t{0xDEADBEEF}), 0u);
    EXPECT_EQ(sumOf(0, CString()), std::rotl(std::uint64_t{0xCBF29CE484222325}, 1));
    OxArray<OxGePoint3d> points;
    EXPECT_EQ(sumOf(0, points), 0u);
    points.append({1, 2, 3});
    EXPECT_EQ(sumOf(0, points), sumOf(0, points[0]));
    // Scaled by 100, both are about 123 and count as equal, while 1.24 gives 124.
    EXPECT_EQ(sumOf(100, 1.234), sumOf(100, 1.2349));
    EXPECT_NE(sumOf(100, 1.23), sumOf(100, 1.24));
    EXPECT_NE(sumOf(0, 1.234), sumOf(0, 1.2349));
}
