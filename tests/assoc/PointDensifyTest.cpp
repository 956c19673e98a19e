/*
 * Runs a table of point lists through `densifyPoints`. All points lie on the x axis, so one number
 * describes each.
 */
#include "assoc/PointDensify.h"

#include <gtest/gtest.h>

TEST(PointDensify, SplitsLongSegments) {
    using Xs = std::vector<double>;
    // A segment of 10 with a limit of 3 needs four parts of 2.5, as three would be too long. One
    // of 3.1 stays whole, thanks to the tolerance of 0.1.
    const struct {
        Xs points;
        double maxLength;
        // Out-of-range indexes are clamped, and a `last` of 0 means the final point.
        int first, last;
        Xs result;
    } cases[] = {
        {{0, 10}, 3, 0, 0, {0, 2.5, 5, 7.5, 10}},
        {{0, 3.1}, 3, 0, 0, {0, 3.1}},
        {{0, 1, 7}, 3, 0, 0, {0, 1, 4, 7}},
        {{0, 1, 7}, 3, -1, 1, {0, 1}},
        {{0, 1, 7}, 3, 1, 9, {1, 4, 7}},
        {{0, 1, 7}, 3, 3, 0, {}},
        {{0, 10}, -1, 0, 0, {0, 10}},
        {{0, 10}, 0.05, 0, 0, {77}},  // left unchanged
        {{}, 3, 0, 0, {77}},
    };
    const auto points = [](const Xs& xs) {
        OxArray<OxGePoint3d> points;
        for (const double x : xs) points.append({x, 0, 0});
        return points;
    };
    for (const auto& [xs, maxLength, first, last, expected] : cases) {
        // The 77 tells a result left alone from one that was emptied.
        OxArray<OxGePoint3d> result = points({77});
        densifyPoints(points(xs), maxLength, result, first, last, 0.1);
        EXPECT_EQ(result, points(expected)) << maxLength << ' ' << first;
    }
    OxArray<OxGePoint3d> result;
    densifyPoints(points({0, 1e12}), 1e-3, result, 0, 0, 1e-6);  // would need too many points, so it isn't split
    EXPECT_EQ(result.length(), 2);

    // The limit itself is already outside.
    EXPECT_FALSE(isWithinTolerance(0.5, 0.5));
    EXPECT_TRUE(isWithinTolerance(-0.4, 0.5));
}
