/*
 * Tests numeric comparisons with a tolerance, angle and direction helpers, and an arc that is set
 * from its two end points plus a third point, a radius or a centre. The arc's shape is checked
 * through its bulge, the tangent of a quarter of the angle it covers, which is negative for
 * clockwise arcs. One arc object serves for the whole arc test, so a setter that refuses its input
 * can be checked against the values that the last successful one left.
 */
#include <gtest/gtest.h>

#include <limits>
#include <numbers>

#include "geometry/VyreCircularArc.h"
#include "geometry/VyreGeUtils.h"

using std::numbers::pi;

TEST(VyreGeUtils, ComparesNumbers) {
    constexpr double infinity = std::numeric_limits<double>::infinity(), nan = std::numeric_limits<double>::quiet_NaN();
    // Two numbers 1e-11 apart count as equal, two numbers 1e-9 apart don't. Infinity minus
    // infinity is NaN, so a comparison that looked at the difference alone would call equal
    // infinities different.
    const struct {
        double a, b;
        bool equal, less, greater;
    } cases[] = {
        {1, 1 + 1e-11, true, false, false},
        {1, 1 + 1e-9, false, true, false},
        {2, 1, false, false, true},
        {infinity, infinity, true, false, false},
        {-infinity, infinity, false, true, false},
        {nan, 1, false, false, false},
        {nan, nan, false, false, false},
    };
    for (const auto& [a, b, equal, less, greater] : cases) {
        const OxGeTol& tol = OxGeContext::gTol;
        EXPECT_EQ(VyreGeUtils::fuzzyEqual(a, b, tol), equal) << a << ' ' << b;
        EXPECT_EQ(VyreGeUtils::fuzzyEq(a, b, 1e-10), equal);
        EXPECT_EQ(VyreGeUtils::fuzzyLessThan(a, b, tol), less);
        EXPECT_EQ(VyreGeUtils::fuzzyGreaterThan(a, b, tol), greater);
        // The expected value isn't written as "not greater", because NaN is neither less, equal
        // nor greater, and both inclusive comparisons must be false for it.
        EXPECT_EQ(VyreGeUtils::fuzzyLessThanEq(a, b, tol), less || equal);
        EXPECT_EQ(VyreGeUtils::fuzzyGreaterThanEq(a, b, tol), greater || equal);
    }
    // A distance of exactly the tolerance still counts as equal.
    EXPECT_TRUE(VyreGeUtils::fuzzyEqual(OxGePoint2d(1, 1), OxGePoint2d(1, 1.5), 0.5));
}

TEST(VyreGeUtils, BringsAnglesIntoOneTurn) {
    EXPECT_EQ(VyreGeUtils::checkAngle(0), 0);
    EXPECT_DOUBLE_EQ(VyreGeUtils::checkAngle(-pi / 2), 3 * pi / 2);
    EXPECT_DOUBLE_EQ(VyreGeUtils::checkAngle(7 * pi), pi);
    // Adding a whole turn to -1e-30 rounds to the whole turn itself, so the result must be brought
    // back to 0.
    EXPECT_EQ(VyreGeUtils::checkAngle(-1e-30), 0);
}

TEST(VyreGeUtils, FindsTheDirectionOfThreePoints) {
    EXPECT_EQ(VyreGeUtils::threePointDirection({0, 0}, {1, 0}, {1, -1}), 0);
    EXPECT_EQ(VyreGeUtils::threePointDirection({0, 0}, {1, 0}, {1, 1}), 1);
    // Points on one line have no turn; they count as 1, like a left turn.
    EXPECT_EQ(VyreGeUtils::threePointDirection({0, 0}, {0.1, 0.3}, {0.2, 0.6}), 1);
}

TEST(VyreCircularArc, CanBeMadeFromDifferentData) {
    const OxGePoint2d start(5, 0), end(10, 5), onArc(5 + 5 * std::sin(pi / 4), 5 - 5 * std::cos(pi / 4));
    // A quarter circle has a bulge of tan(90° / 4) = tan(22.5°).
    const double quarter = 0.41421356237309503;
    VyreCircularArc arc;
    ASSERT_TRUE(arc.setThreePoints(start, onArc, end, 1e-10));
    EXPECT_NEAR(arc.bulge(), quarter, 1e-12);
    EXPECT_EQ(arc.centre(), OxGePoint2d(5, 5));
    ASSERT_TRUE(arc.setThreePoints(end, onArc, start, 1e-10));
    EXPECT_NEAR(arc.bulge(), -quarter, 1e-12);

    // Two circles of radius 5 pass through both points. The flag asks for a clockwise arc, and so
    // it also selects the centre: (5, 5) without it, (10, 0) with it.
    ASSERT_TRUE(arc.setRadius(start, end, 5, false));
    EXPECT_EQ(arc.centre(), OxGePoint2d(5, 5));
    ASSERT_TRUE(arc.setRadius(start, end, 5, true));
    EXPECT_EQ(arc.centre(), OxGePoint2d(10, 0));
    EXPECT_NEAR(arc.bulge(), -quarter, 1e-12);

    // Clockwise around (5, 5), the way from start to end is three quarters of a turn, and 270° / 4
    // is 3 pi / 8.
    ASSERT_TRUE(arc.setCentre(start, end, {5, 5}, true));
    EXPECT_NEAR(arc.bulge(), -std::tan(3 * pi / 8), 1e-12);
    EXPECT_EQ(arc.radius(), 5);
    ASSERT_TRUE(arc.setCentre(arc.end(), arc.start(), arc.centre(), false));
    EXPECT_EQ(arc.start(), end);
    EXPECT_EQ(arc.end(), start);

    EXPECT_FALSE(arc.setThreePoints(start, start, end, 1e-10));
    EXPECT_FALSE(arc.setThreePoints({0, 0}, {1, 1}, {2, 2}, 1e-10));
    // The points are about 7.07 apart, so a radius below 3.54 can't reach both.
    EXPECT_FALSE(arc.setRadius(start, end, 3, false));
    EXPECT_FALSE(arc.setCentre(start, end, {5, 6}, false));
    EXPECT_FALSE(arc.setCentre(start, end, start, false));
    for (const double odd : {double(NAN), double(INFINITY)}) {
        EXPECT_FALSE(arc.setThreePoints(start, {odd, 1}, end, 1e-10));
        EXPECT_FALSE(arc.setRadius(start, end, odd, false));
        EXPECT_FALSE(arc.setCentre(start, end, {5, odd}, false));
    }
    EXPECT_EQ(arc.radius(), 5) << "is unchanged";

    // Any of the points may have large coordinates, and so a rounding error.
    const OxGePoint2d far(6e6 + 0.1, 5e6 + 0.2), centre = far + OxGeVector2d(3.3, 4.4),
                                                 other = centre + OxGeVector2d(5.5, 0);
    // Both distances to the centre are 5.5 on paper, but doubles near 6e6 are about 1e-9 apart, so
    // the computed radii can differ by more than 1e-10.
    EXPECT_TRUE(arc.setCentre(far, other, centre, false));
    EXPECT_TRUE(arc.setCentre({6e6, 0}, {0, 6e6}, {0, 0}, false));
}
