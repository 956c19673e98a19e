/*
 * Checks the geometry classes with values that can be worked out by hand: planes, straight and
 * curved entities, their intersections, chains of curves, sample points and extents. Much of it
 * concerns limits, such as ends that touch, parallel or degenerate input, and angles next to a
 * full turn. Some tests repeat simple cases at coordinates in the millions, where the rounding of
 * doubles becomes noticeable. Points are compared with the classes' own operators, parameters and
 * angles mostly with a few units of rounding allowed.
 */
#include <gtest/gtest.h>

#include "geometry/OxDbExtents.h"
#include "geometry/OxGeCircArc2d.h"
#include "geometry/OxGeCircArc3d.h"
#include "geometry/OxGeCompositeCurve3d.h"
#include "geometry/OxGeEllipArc2d.h"
#include "geometry/OxGeLine3d.h"
#include "geometry/OxGeLineSeg3d.h"
#include "geometry/OxGeRay3d.h"

using std::numbers::pi;

namespace {
constexpr OxGeVector3d x = OxGeVector3d::kXAxis, y = OxGeVector3d::kYAxis, z = OxGeVector3d::kZAxis;
constexpr OxGePoint3d origin = OxGePoint3d::kOrigin;
}  // namespace

TEST(OxGePlane, MeasuresAnglesFromItsFirstAxis) {
    // The second plane has its axes swapped, so its normal is y cross x, which points down.
    const OxGePlane ground(origin, x, y), below(origin, y, x);
    EXPECT_EQ(ground.angleOnPlane(x), 0);
    EXPECT_GT(ground.angleOnPlane({1, -1e-9, 0}), 6.28);
    // So small an angle vanishes when it is added to 2 pi, and the sum would be a full turn. The
    // result has to wrap to the start of the range.
    EXPECT_LT(ground.angleOnPlane({1, -1e-30, 0}), 6.28) << "never a full turn";
    // Measured from y around -z, x is a quarter turn away. The 7 along the normal doesn't count.
    EXPECT_DOUBLE_EQ(below.angleOnPlane({1, 0, 7}), pi / 2);
    EXPECT_EQ(below.normal(), -z);
    EXPECT_EQ(OxGePlane(origin, z * 4).angleOnPlane(x), 0);
}

TEST(OxGePlane, ProjectsPoints) {
    const OxGePlane roof({0, 0, 10}, z);
    EXPECT_EQ(roof.closestPointTo({1, 2, 3}), OxGePoint3d(1, 2, 10));
    // Rising from 3 to 10 along a direction that falls by 1 takes -7 steps, so x becomes 1 - 7 =
    // -6.
    EXPECT_EQ(OxGePoint3d(1, 2, 3).project(roof, {1, 0, -1}), OxGePoint3d(-6, 2, 10));
    // This direction runs parallel to the plane and never reaches it, so the point comes back
    // unchanged.
    EXPECT_EQ(OxGePoint3d(1, 2, 3).project(roof, x), OxGePoint3d(1, 2, 3));
    EXPECT_TRUE(roof.isOn({5, 5, 10}));
    EXPECT_FALSE(roof.isOn({5, 5, 10.001}));
}

TEST(OxGeLinearEnt3d, ClosestPointStopsAtTheEndsThatExist) {
    const OxGePoint3d a(1, 0, 0), b(3, 0, 0);
    const OxGeLine3d line(a, b);
    const OxGeRay3d ray(a, b - a);
    const OxGeLineSeg3d segment(a, b);
    // The entities start at x = 1 and the segment ends at x = 3. At 9 only the segment stops
    // short, while at -5 both the ray and the segment stay at 1.
    const struct { double asked, onLine, onRay, onSegment; } cases[] = {{-5, -5, 1, 1}, {2, 2, 2, 2}, {9, 9, 9, 3}};
    for (const auto& c : cases) {
        const OxGePoint3d point(c.asked, 4, 0);
        EXPECT_EQ(line.closestPointTo(point).x, c.onLine);
        EXPECT_EQ(ray.closestPointTo(point).x, c.onRay);
        EXPECT_EQ(segment.closestPointTo(point).x, c.onSegment);
    }
    // Copying to the base class must keep the ends, because code that takes the base by value
    // relies on them.
    const OxGeLinearEnt3d passedOn = segment;
    EXPECT_EQ(passedOn.closestPointTo({9, 0, 0}), b);

    double parameter;
    EXPECT_TRUE(line.isOn({5, 0, 0}, parameter));
    // Parameters count in lengths of b - a, so x = 5 is (5 - 1) / 2 = 2.
    EXPECT_EQ(parameter, 2);
    EXPECT_FALSE(segment.isOn({5, 0, 0}, parameter));
    // Off the segment, the parameter is that of the closest point, here the end.
    EXPECT_EQ(parameter, 1);
}

TEST(OxGeLinearEnt3d, Intersects) {
    // A point as second argument is the end, and a vector gives direction and length. The type is
    // spelled out because braces would fit both.
    const OxGeLineSeg3d along({0, 0, 0}, OxGePoint3d(10, 0, 0));
    OxGePoint3d p, q;
    EXPECT_TRUE(along.intersectWith(OxGeLineSeg3d({4, -1, 0}, OxGePoint3d(4, 1, 0)), p));
    EXPECT_EQ(p, OxGePoint3d(4, 0, 0));
    EXPECT_TRUE(along.intersectWith(OxGeLineSeg3d({10, 0, 0}, y), p)) << "ends that touch";
    EXPECT_EQ(p, OxGePoint3d(10, 0, 0));
    EXPECT_FALSE(along.intersectWith(OxGeLineSeg3d({4, 1, 0}, y), p)) << "stops short";
    EXPECT_TRUE(along.intersectWith(OxGeLine3d({4, 1, 0}, y), p));
    EXPECT_FALSE(along.intersectWith(OxGeLine3d({4, 1, 3}, y), p)) << "is above the other line";
    // Entities on the same line share no single point, and one without length has no direction.
    EXPECT_FALSE(along.intersectWith(along, p));
    EXPECT_FALSE(along.intersectWith(OxGeLineSeg3d({4, 0, 0}, OxGePoint3d(4, 0, 0)), p));

    // Looks along z, in which the two cross although they lie 3 apart. The first point is on this
    // entity, the second on the other.
    EXPECT_TRUE(along.projIntersectWith(OxGeLineSeg3d({4, -1, 3}, y * 2), z, p, q));
    EXPECT_EQ(p, OxGePoint3d(4, 0, 0));
    EXPECT_EQ(q, OxGePoint3d(4, 0, 3));
    EXPECT_TRUE(along.projIntersectWith(OxGeLineSeg3d({10, 0, 3}, y), z, p, q)) << "ends that touch";
    EXPECT_FALSE(along.projIntersectWith(OxGeLineSeg3d({0, 1, 3}, x), z, p, q)) << "parallel";
    EXPECT_FALSE(along.projIntersectWith(OxGeLineSeg3d({4, 0, 3}, z), z, p, q)) << "looks like a point from there";
}

// Doubles near 5.7 million are about 1e-9 apart, so computed points miss both segments slightly.
// Since b starts where a ends, the meeting point is also at the very limit of both.
TEST(OxGeLinearEnt3d, MeetsAtSurveyCoordinates) {
    const OxGePoint3d far(4'512'345.678, 5'765'432.1, 312.7);
    const OxGeLineSeg3d a(far, OxGeVector3d(31.7, 11.3, 0.9)),
        b(far + OxGeVector3d(31.7, 11.3, 0.9), OxGeVector3d(3, -7, 2));
    OxGePoint3d p;
    ASSERT_TRUE(a.intersectWith(b, p));
    EXPECT_TRUE(a.isOn(p) && b.isOn(p));
}

TEST(OxGeCircArc3d, TurnsCounterclockwiseAroundItsNormal) {
    // The arc's normal points down, so from above it runs clockwise from (3, 1) to (1, -1). The
    // length of the circle's normal must not affect its radius.
    const OxGeCircArc3d arc({1, 1, 0}, -z, x, 2, 0, pi / 2), circle({0, 0, 0}, z * 3, 5);
    EXPECT_EQ(arc.startPoint(), OxGePoint3d(3, 1, 0));
    EXPECT_EQ(arc.endPoint(), OxGePoint3d(1, -1, 0));
    EXPECT_TRUE(arc.isBounded());
    EXPECT_FALSE(circle.isBounded());
    EXPECT_EQ(circle.startPoint(), OxGePoint3d(5, 0, 0));
    // From the centre all points are equally near, and the start point is the one chosen.
    EXPECT_EQ(circle.closestPointTo(origin), circle.startPoint());

    // The nearest point of the full circle is outside the arc, so the nearer end is taken.
    EXPECT_EQ(arc.closestPointTo({1, 9, 4}), arc.startPoint());
    EXPECT_EQ(arc.closestPointTo({-9, 0, 0}), arc.endPoint());
    EXPECT_DOUBLE_EQ(arc.paramOf({2, 0, 7}), pi / 4);

    OxGeVector3d derivative;
    circle.evalPoint(pi / 2, derivative);
    // The derivative is per radian, so its length is the radius.
    EXPECT_EQ(derivative, x * -5);

    // The end angle is less than the start angle, so the arc passes through angle 0.
    EXPECT_EQ(OxGeCircArc3d(origin, z, x, 1, 3 * pi / 2, pi / 2).evalPoint(2 * pi), OxGePoint3d(1, 0, 0));
}

TEST(OxGeCircArc3d, PassesThroughThreePoints) {
    const OxGePoint3d a(5, 0, 1), b(0, 5, 1), c(-5, 0, 1);
    const OxGeCircArc3d left(a, b, c), right(c, b, a);
    EXPECT_EQ(left.centre(), OxGePoint3d(0, 0, 1));
    EXPECT_EQ(left.normal(), z);
    EXPECT_EQ(right.normal(), -z);
    EXPECT_EQ(right.startPoint(), c);
    EXPECT_EQ(right.endPoint(), a);
    EXPECT_TRUE(right.isOn(b));

    // Points on one line, or two that coincide, determine no circle. A normal of zero length
    // reports that.
    EXPECT_TRUE(OxGeCircArc3d(a, b, b + (b - a)).normal().isZeroLength());
    EXPECT_TRUE(OxGeCircArc3d(a, b, a).normal().isZeroLength());
}

// Flat arcs have a centre that is far away.
TEST(OxGeCircArc3d, FlatArcsPassThroughTheirEndsAtSurveyCoordinates) {
    const OxGePoint3d start(6e6, 5.5e6, 300), end(6e6 + 93, 5.5e6 - 61, 300);
    const OxGeVector3d chord = end - start, side = OxGeVector3d(-chord.y, chord.x, 0);
    for (const double bulge : {1e-9, 1e-7, 1e-5, 1e-3, 1.0}) {
        // The bulge is the tangent of a quarter of the sweep. At 1 the centre is the middle of the
        // chord, and at 1e-9 it is about 2.8e10 away from this chord of 111.
        const OxGeVector3d toCentre = chord / 2 + side * ((1 - bulge * bulge) / (4 * bulge));
        // Takes the vector to the centre instead of a point. Coordinates of that size are about
        // 4e-6 apart, which is coarser than the 1e-7 required below.
        const OxGeCircArc3d arc(start, toCentre, OxGeVector3d::kZAxis, 4 * std::atan(bulge));
        EXPECT_TRUE(arc.isOn(start) && arc.isOn(end)) << bulge;
        const OxGePoint3d middle = arc.evalPoint(arc.endAngle() * 0.4);
        OxGePoint3d first, second;
        int count = 0;
        // The segment begins on the arc, so the first point found has to be its own start.
        EXPECT_TRUE(arc.intersectWith(OxGeLineSeg3d(middle, middle + side), count, first, second)) << bulge;
        EXPECT_LT(first.distanceTo(middle), 1e-7) << bulge;
    }
    EXPECT_TRUE(OxGeCircArc3d(start, start + chord / 2, end).normal().isZeroLength());
}

TEST(OxGeCircArc3d, MeetsLines) {
    const OxGeCircArc3d circle(origin, z, 5), upperHalf(origin, z, x, 5, 0, pi);
    // Points are expected in the order along the line. The line x = 3 meets the circle at y = 4
    // and y = -4, but the upper half only at 4.
    const struct {
        const char* name;
        OxGeCircArc3d arc;
        OxGeLinearEnt3d line;
        std::vector<OxGePoint3d> points;
    } cases[] = {
        {"ordered along the line", circle, OxGeLine3d({9, 3, 0}, -x), {{4, 3, 0}, {-4, 3, 0}}},
        {"one end inside", circle, OxGeLineSeg3d(origin, x * 9), {{5, 0, 0}}},
        {"tangent", circle, OxGeLine3d({5, 1, 0}, y), {{5, 0, 0}}},
        {"misses", circle, OxGeLine3d({6, 1, 0}, y), {}},
        {"arc bounded", upperHalf, OxGeLine3d({3, 9, 0}, y), {{3, 4, 0}}},
        {"touches the arc's end", upperHalf, OxGeRay3d({5, -2, 0}, y), {{5, 0, 0}}},
        {"pierces the plane", circle, OxGeLineSeg3d({4, 3, -1}, z * 2), {{4, 3, 0}}},
        {"pierces beside", circle, OxGeLine3d({4, 2, -1}, z), {}},
        {"above", circle, OxGeLine3d({0, 0, 1}, x), {}},
    };
    for (const auto& c : cases) {
        // Starts at a value that is never expected, so a miss has to set the count to 0 itself.
        int count = -1;
        OxGePoint3d p[2];
        EXPECT_EQ(c.arc.intersectWith(c.line, count, p[0], p[1]), !c.points.empty()) << c.name;
        // Stops the test on a wrong count, since the loop below uses it to index the expected
        // points.
        ASSERT_EQ(count, static_cast<int>(c.points.size())) << c.name;
        for (int i = 0; i < count; ++i) EXPECT_EQ(p[i], c.points[i]) << c.name;
    }

    int count;
    OxGePoint3d onArc[2], onLine[2];
    // The segment climbs with z = x + 9. Seen along z it crosses the circle at x = -4 and x = 4,
    // hence the heights 5 and 13.
    ASSERT_TRUE(circle.projIntersectWith(OxGeLineSeg3d({-9, 3, 0}, OxGePoint3d(9, 3, 18)), z, count, onArc[0], onArc[1],
                                         onLine[0], onLine[1]));
    EXPECT_EQ(count, 2);
    EXPECT_EQ(onArc[0], OxGePoint3d(-4, 3, 0));
    EXPECT_EQ(onLine[0], OxGePoint3d(-4, 3, 5));
    EXPECT_EQ(onLine[1], OxGePoint3d(4, 3, 13));
}

TEST(OxGeCompositeCurve3d, JoinsItsCurvesInOrder) {
    const OxGeLineSeg3d first({0, 0, 0}, x * 10);
    const OxGeCircArc3d bend({10, 5, 0}, z, -y, 5, 0, pi / 2);
    const OxGeCompositeCurve3d chain({&first, &bend});
    double lower, upper;
    chain.getInterval(lower, upper);
    EXPECT_EQ(lower, 0);
    // The intervals are joined end to end: 0 to 1 for the segment, then pi / 2 for the bend.
    EXPECT_DOUBLE_EQ(upper, 1 + pi / 2);

    OxGeVector3d derivative;
    EXPECT_EQ(chain.evalPoint(1, derivative), OxGePoint3d(10, 0, 0));
    // The segment would give x * 10 here, the bend gives its radius.
    EXPECT_EQ(derivative, x * 5) << "a joint belongs to the later curve";
    EXPECT_EQ(chain.evalPoint(upper, derivative), OxGePoint3d(15, 5, 0));
    EXPECT_EQ(derivative, y * 5);
    EXPECT_EQ(chain.closestPointTo({4, 2, 0}), OxGePoint3d(4, 0, 0));
    EXPECT_DOUBLE_EQ(chain.paramOf({20, 5, 0}), upper);
}

TEST(OxGeCircArc2d, MeasuresAnglesInItsOwnDirection) {
    const OxGeCircArc2d circle({1, 1}, 2), clockwise(OxGePoint2d(), 1, 0, pi / 2, OxGeVector2d::kXAxis, true);
    EXPECT_TRUE(circle.isClosed());
    // Adding 2 pi to -100 and subtracting again can be off by about 1e-14, and a radius of 1e7
    // magnifies that. The circle must still count as closed.
    for (const double start : {0.0, 0.7, -100.0})
        EXPECT_TRUE(OxGeCircArc2d({6e6, 5e6}, 1e7, start, start + 2 * pi, OxGeVector2d::kXAxis, false).isClosed())
            << start;
    EXPECT_EQ(clockwise.endPoint(), OxGePoint2d(0, -1));

    // The sweep is four times the arctangent of the bulge and is positive in either direction, as
    // angles follow the arc's own direction. Beyond a half turn the centre changes to the other
    // side of the chord.
    const struct {
        double bulge;
        OxGePoint2d centre;
        double sweep;
    } cases[] = {{1, {5, 0}, pi},
                 {std::tan(pi / 8), {5, 5}, pi / 2},
                 {-std::tan(pi / 8), {5, -5}, pi / 2},
                 {std::tan(3 * pi / 8), {5, -5}, 3 * pi / 2}};
    for (const auto& c : cases) {
        const OxGeCircArc2d arc({0, 0}, {10, 0}, c.bulge);
        EXPECT_EQ(arc.centre(), c.centre) << c.bulge;
        EXPECT_DOUBLE_EQ(arc.endAngle() - arc.startAngle(), c.sweep);
        EXPECT_EQ(arc.startPoint(), OxGePoint2d(0, 0));
        EXPECT_EQ(arc.endPoint(), OxGePoint2d(10, 0));
    }
}

TEST(SamplePoints, ClosedCurvesRepeatNoPoint) {
    const auto circle = OxGeCircArc2d({0, 0}, 1).getSamplePoints(16);
    ASSERT_EQ(circle.length(), 16);
    // Sixteen points divide the full turn evenly, so index 4 is a quarter turn and index 12 three
    // quarters.
    EXPECT_EQ(circle[4], OxGePoint2d(0, 1));
    EXPECT_NE(circle.last(), circle.first());

    const auto ellipse = OxGeEllipArc2d({0, 0}, {1, 0}, {0, 1}, 1.5, 0.75).getSamplePoints(16);
    EXPECT_EQ(ellipse[0], OxGePoint2d(1.5, 0));
    EXPECT_EQ(ellipse[12], OxGePoint2d(0, -0.75));

    // An open arc includes both of its ends among the samples.
    EXPECT_EQ(OxGeCircArc2d({0, 0}, {10, 0}, 1).getSamplePoints(3).last(), OxGePoint2d(10, 0));
}

TEST(OxDbExtents, IsEmptyUntilAPointIsAdded) {
    OxDbExtents box, other;
    // Adding an empty box must change nothing, or the limits of the empty one would count as
    // points.
    box.addExt(other);
    EXPECT_TRUE(box.isEmpty());
    box.addPoint({1, 5, 2});
    other.set({0, 0, 0}, {0, 0, 9});
    box.addExt(other);
    EXPECT_EQ(box.minPoint(), OxGePoint3d(0, 0, 0));
    // The limits are taken per axis: x and y come from the point, z from the other box.
    EXPECT_EQ(box.maxPoint(), OxGePoint3d(1, 5, 9));
}
