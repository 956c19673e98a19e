/*
 * Checks geometry on drawing entities: distances along curves, intersections, transformations and
 * segment types, plus the values that text and dimensions report without a drawing. Helpers build
 * polylines and compare points within 1e-9, and several tests run a table of cases whose text
 * appears in the failure message. Expected points are worked out by hand for simple shapes, while
 * the randomized tests compare two forms of one shape or count meetings that the construction
 * guarantees. The generators have fixed seeds, so a run can be repeated, but adding or removing a
 * draw changes the shapes that follow.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <memory>
#include <numbers>
#include <random>

#include "database/OxDb2dPolyline.h"
#include "database/OxDbArc.h"
#include "database/OxDbBlockReference.h"
#include "database/OxDbDimension.h"
#include "database/OxDbLine.h"
#include "database/OxDbMText.h"
#include "database/OxDbPolyline.h"

namespace {

constexpr double pi = std::numbers::pi;
const OxGeVector3d up = OxGeVector3d::kZAxis;

// Each vertex consists of x, y and bulge.
std::unique_ptr<OxDbPolyline> polyline(std::initializer_list<std::array<double, 3>> vertices, bool closed = false) {
    auto made = std::make_unique<OxDbPolyline>();
    for (const auto& [x, y, bulge] : vertices) made->addVertexAt(made->numVerts(), {x, y}, bulge);
    made->setClosed(closed);
    return made;
}

// A NaN coordinate fails here too, because a comparison with NaN is false.
void expectPoint(const OxGePoint3d& found, const OxGePoint3d& expected, const char* what = "") {
    EXPECT_LT(found.distanceTo(expected), 1e-9) << what << " " << found.x << ", " << found.y << ", " << found.z;
}

// Order counts, since points are compared index by index. The length is asserted first because a
// mismatch would let the loop read past the end of the expected points; the assertion leaves this
// helper but not the calling test.
void expectPoints(const OxArray<OxGePoint3d>& found, std::initializer_list<OxGePoint3d> expected, const char* what) {
    ASSERT_EQ(found.length(), static_cast<int>(expected.size())) << what;
    for (int i = 0; i < found.length(); ++i) expectPoint(found[i], expected.begin()[i], what);
}

}  // namespace

TEST(Curves, MeasureDistancesFromTheirStart) {
    const OxDbLine line({0, 0, 0}, {10, 0, 0});
    const OxDbArc arc({0, 0, 0}, up, 2, 0, pi);
    // A line of length 10, a half circle of radius 5 around (10, 5) and another line of length 10.
    // The arc adds 5 pi, so its middle is at 10 + 2.5 pi and bulges out to (15, 5).
    const auto chain = polyline({{0, 0, 0}, {10, 0, 1}, {10, 10, 0}, {0, 10, 0}});
    struct {
        const char* what;
        const OxDbCurve& curve;
        double distance;
        OxGePoint3d point;
    } const cases[] = {
        {"line", line, 4, {4, 0, 0}},
        {"arc", arc, pi, {0, 2, 0}},
        {"first segment", *chain, 10, {10, 0, 0}},
        {"half-way round the arc", *chain, 10 + 2.5 * pi, {15, 5, 0}},
        {"last segment", *chain, 10 + 5 * pi + 10, {0, 10, 0}},
    };
    for (const auto& [what, curve, distance, point] : cases) {
        OxGePoint3d at;
        // Starts at a value that no case expects, so a call that reports success without writing a
        // result is noticed.
        double measured = -1;
        EXPECT_EQ(curve.getPointAtDist(distance, at), Quarn::eOk) << what;
        expectPoint(at, point, what);
        EXPECT_EQ(curve.getDistAtPoint(point, measured), Quarn::eOk) << what;
        EXPECT_NEAR(measured, distance, 1e-9) << what;
        // The longest curve here measures 20 + 5 pi, about 35.7, so 1000 is beyond the end of each
        // of them.
        EXPECT_EQ(curve.getPointAtDist(1000, at), Quarn::eInvalidInput) << what;
        EXPECT_EQ(curve.getPointAtDist(-1, at), Quarn::eInvalidInput) << what;
        // NaN needs its own check: it is neither below 0 nor above the length, so a plain range
        // test would let it through.
        EXPECT_EQ(curve.getPointAtDist(NAN, at), Quarn::eInvalidInput) << what;
        EXPECT_EQ(curve.getDistAtPoint({3, 3, 3}, measured), Quarn::eInvalidInput) << what;
    }
}

TEST(Curves, CirclesAcceptDistancesBeyondAFullTurn) {
    const OxDbCircle circle({1, 2, 3}, up, 5);
    OxGePoint3d start, end, past, same;
    ASSERT_EQ(circle.getStartPoint(start), Quarn::eOk);
    ASSERT_EQ(circle.getEndPoint(end), Quarn::eOk);
    expectPoint(start, {6, 2, 3});
    expectPoint(end, start);
    double distance = -1;
    // Start and end coincide at (6, 2, 3), so the distance is ambiguous between 0 and the
    // circumference 10 pi. The start wins.
    EXPECT_EQ(circle.getDistAtPoint(end, distance), Quarn::eOk);
    EXPECT_EQ(distance, 0);
    // One full turn is 10 pi, which leaves 10 and therefore the same point as the next call.
    EXPECT_EQ(circle.getPointAtDist(10 * pi + 10, past), Quarn::eOk);
    EXPECT_EQ(circle.getPointAtDist(10, same), Quarn::eOk);
    expectPoint(past, same);
}

TEST(Curves, IntersectWithAndWithoutExtension) {
    // All three lie on x = 5. The last one starts at y = 1, so it reaches the base line on y = 0
    // only when it is extended itself; lengthening the base line along x does not help.
    const OxDbLine across({5, -5, 0}, {5, 5, 0}), high({5, -5, 7}, {5, 5, 7}), shortOf({5, 1, 0}, {5, 5, 0});
    const OxDbLine base({0, 0, 0}, {10, 0, 0});
    const OxDbCircle circle({5, 0, 0}, up, 3);
    // The centres are 4 apart and both radii are 3, so the circles meet half-way at x = 7, with y
    // = ±sqrt(9 - 4).
    const OxDbCircle neighbour({9, 0, 0}, up, 3);
    const OxDbArc upper({5, 0, 0}, up, 3, 0, pi);
    // The line from (3, -2) to (7, 2) passes through the joint at (5, 0), which belongs to two
    // segments but must be reported once. Extended, the last segment on y = 4 reaches (12, 4).
    const auto steps = polyline({{0, 0, 0}, {5, 0, 0}, {5, 4, 0}, {10, 4, 0}});
    const auto round = polyline({{2, 0, 1}, {8, 0, 0}});  // the lower half of the circle
    const auto bend = polyline({{-10, 0, 0}, {0, 0, 0}, {10, 1, 0}});
    // Passes through the joint of the other polyline with a joint of its own, so four pairs of
    // segments touch at the origin and yield one point. The expected points follow the course of
    // this polyline, x = -7, 0, -5, and not that of the curve being asked.
    const auto winding = polyline({{-7, -5, 0}, {-7, 5, 0}, {0, 5, 0}, {0, 0, 0}, {0, -5, 0}, {-5, -5, 0}, {-5, 5, 0}});
    using OxDb::Intersect;
    // The temporary lines and the arrays behind the point lists live as long as the table because
    // it is initialized with braces as an aggregate. Giving this struct a constructor would leave
    // them dangling.
    struct {
        const char* what;
        const OxDbEntity &curve, &other;
        Intersect type;
        std::initializer_list<OxGePoint3d> points;
    } const cases[] = {
        {"lines", base, across, OxDb::kAsTheyAre, {{5, 0, 0}}},
        {"lines at two heights", base, high, OxDb::kAsTheyAre, {}},
        {"too short", base, shortOf, OxDb::kAsTheyAre, {}},
        {"extending the wrong one", base, shortOf, OxDb::kExtendThis, {}},
        {"extending the right one", base, shortOf, OxDb::kExtendOther, {{5, 0, 0}}},
        {"line, circle", across, circle, OxDb::kAsTheyAre, {{5, -3, 0}, {5, 3, 0}}},
        {"line, arc", across, upper, OxDb::kAsTheyAre, {{5, 3, 0}}},
        {"line, extended arc", across, upper, OxDb::kExtendOther, {{5, -3, 0}, {5, 3, 0}}},
        {"circles", circle, neighbour, OxDb::kAsTheyAre, {{7, -std::sqrt(5), 0}, {7, std::sqrt(5), 0}}},
        {"a joint is found once", *steps, OxDbLine({3, -2, 0}, {7, 2, 0}), OxDb::kAsTheyAre, {{5, 0, 0}}},
        {"two joints in one place", *bend, *winding, OxDb::kAsTheyAre, {{-7, 0, 0}, {0, 0, 0}, {-5, 0, 0}}},
        {"polyline beyond its end", *steps, OxDbLine({12, 0, 0}, {12, 9, 0}), OxDb::kExtendThis, {{12, 4, 0}}},
        {"polyline with an arc", *round, across, OxDb::kAsTheyAre, {{5, -3, 0}}},
    };
    for (const auto& [what, curve, other, type, points] : cases) {
        OxArray<OxGePoint3d> found;
        EXPECT_EQ(curve.intersectWith(&other, type, found), Quarn::eOk) << what;
        expectPoints(found, points, what);
    }

    // Seen from above, the entities intersect. The points are on the first entity.
    OxArray<OxGePoint3d> seen;
    EXPECT_EQ(high.intersectWith(&base, OxDb::kAsTheyAre, OxGePlane(), seen), Quarn::eOk);
    // Uses the same array again: new points are appended, so both results are checked together
    // below.
    EXPECT_EQ(high.intersectWith(&upper, OxDb::kAsTheyAre, OxGePlane(), seen), Quarn::eOk);
    expectPoints(seen, {{5, 0, 7}, {5, 3, 7}}, "seen from above");
}

// A flat polyline skips segments that are far from the line, but a polyline in space tests all its segments. Both must
// find the same points.
TEST(Curves, FlatAndSpatialPolylinesHaveTheSameIntersections) {
    std::mt19937 random(1);
    const auto number = [&](double from, double to) { return std::uniform_real_distribution(from, to)(random); };
    int meetings = 0;
    for (const OxGeVector3d& normal : {up, OxGeVector3d(1, 2, 3), OxGeVector3d(1, 0, 0)})
        for (const double offset : {0.0, 5e6}) {
            OxDbPolyline flat;
            OxDb3dPolyline inSpace;
            flat.setNormal(normal);
            // Whole numbers for y make many vertices share a height, which gives level and
            // overlapping segments. With the offset of 5e6, the same kind of shape is tested where
            // rounding is coarser.
            for (int i = 0; i < 60; ++i)
                flat.addVertexAt(i, {offset + number(0, 20), offset + std::floor(number(0, 20))});
            std::vector<OxGePoint3d> vertices(60);
            for (int i = 0; i < 60; ++i) {
                // Reads the vertices back in space, so that both polylines have the same corners
                // even when the plane is tilted.
                flat.getPointAt(i, vertices[i]);
                inSpace.appendVertex(vertices[i]);
            }
            for (int i = 0; i < 100; ++i) {
                // The line is in the plane of the polyline or crosses it, and often runs from vertex to vertex.
                const OxGePoint3d& aim = vertices[random() % 60];
                // Two lines in three reach exactly to the target vertex. Of the others, odd i
                // gives a tiny line, such as 1e-4 of the way for i = 3, and even i stops short or
                // overshoots, up to twice the way for i = 6.
                const double part = i % 3 ? 1 : i % 2 ? 1e-4 : number(0, 2);
                const OxGeVector3d way = (aim - vertices[i % 60]) * part;
                const OxGePoint3d start = vertices[i % 60];
                // Every fifth line gets an extra (0, 1, 1), which tilts it out of the plane for
                // the first two normals. For the normal (1, 0, 0) that vector lies in the plane,
                // so the line stays there.
                const OxDbLine line(start, start + way + (i % 5 ? OxGeVector3d() : OxGeVector3d(0, 1, 1)));
                for (const auto type : {OxDb::kAsTheyAre, OxDb::kExtendThis, OxDb::kExtendOther})
                    for (const bool seen : {false, true}) {
                        OxArray<OxGePoint3d> found[4];
                        // Both argument orders are needed, since the type of extension refers to
                        // the entity that is asked and the points are taken on it.
                        const auto meet = [&](const OxDbCurve& one, const OxDbCurve& other, auto& points) {
                            const auto status = seen ? one.intersectWith(&other, type, OxGePlane(), points)
                                                     : one.intersectWith(&other, type, points);
                            EXPECT_EQ(status, Quarn::eOk);
                        };
                        meet(flat, line, found[0]), meet(inSpace, line, found[1]);
                        meet(line, flat, found[2]), meet(line, inSpace, found[3]);
                        EXPECT_TRUE(std::ranges::equal(found[0], found[1]));
                        EXPECT_TRUE(std::ranges::equal(found[2], found[3]));
                        meetings += found[0].length();
                    }
            }
        }
    // Two empty results are equal too, so this makes sure that the comparisons had something to
    // compare.
    EXPECT_GT(meetings, 1000);
}

TEST(Curves, SplinesIntersectLines) {
    // The corners act as control points: x = 8t and y = 16t(1 - t), which gives the formula below.
    // At x = 2 it yields 2 * 6 / 4 = 3, and the top is at (4, 4).
    OxDb3dPolyline frame;
    for (const OxGePoint3d& point : {OxGePoint3d(0, 0, 0), {4, 8, 0}, {8, 0, 0}}) frame.appendVertex(point);
    frame.setPolyType(OxDb::kQuadratic3d);
    OxDbCurve* made = nullptr;
    ASSERT_EQ(frame.getSpline(made), Quarn::eOk);
    // The caller owns the returned spline, so it is taken over at once and is released even if a
    // later check fails.
    const std::unique_ptr<OxDbCurve> spline(made);

    // The curve is y = x (8 - x) / 4.
    struct {
        const char* what;
        OxDbLine line;
        std::initializer_list<OxGePoint3d> points;
    } const cases[] = {
        {"upright", {{2, -9, 0}, {2, 9, 0}}, {{2, 3, 0}}},
        {"level", {{0, 3, 0}, {9, 3, 0}}, {{2, 3, 0}, {6, 3, 0}}},
        {"touching the top", {{0, 4, 0}, {9, 4, 0}}, {{4, 4, 0}}},
        {"piercing", {{6, 3, -1}, {6, 3, 1}}, {{6, 3, 0}}},
        {"above", {{0, 3, 1}, {9, 3, 1}}, {}},
    };
    for (const auto& [what, line, points] : cases) {
        OxArray<OxGePoint3d> found;
        EXPECT_EQ(spline->intersectWith(&line, OxDb::kExtendThis, found), Quarn::eOk) << what;
        expectPoints(found, points, what);
    }
}

TEST(Curves, PolylinesReturnTheTypeOfEachSegment) {
    const auto chain = polyline({{0, 0, 0}, {10, 0, -0.5}, {10, 10, 0}, {10, 10, 0}, {0, 10, 0}});
    const OxDbPolyline::SegType types[] = {OxDbPolyline::kLine, OxDbPolyline::kArc, OxDbPolyline::kLine,
                                           OxDbPolyline::kPoint, OxDbPolyline::kEmpty};
    // Vertices 2 and 3 are equal, so the segment between them has no length. The polyline is open,
    // so index 4, its last vertex, is a point without a segment, and index 5 is past the end.
    EXPECT_EQ(chain->segType(2), OxDbPolyline::kCoincident);
    for (unsigned i : {0, 1}) EXPECT_EQ(chain->segType(i), types[i]);
    EXPECT_EQ(chain->segType(4), OxDbPolyline::kPoint);
    EXPECT_EQ(chain->segType(5), OxDbPolyline::kEmpty);

    // The arc has the direction of the segment, even if it runs clockwise.
    OxGeCircArc3d arc;
    ASSERT_EQ(chain->getArcSegAt(1, arc), Quarn::eOk);
    expectPoint(arc.startPoint(), {10, 0, 0});
    expectPoint(arc.endPoint(), {10, 10, 0});
    // A clockwise arc is expressed as a counterclockwise one around a reversed normal, which keeps
    // start and end in the order of the segment.
    EXPECT_EQ(arc.normal().z, -1);
    EXPECT_EQ(chain->getArcSegAt(0, arc), Quarn::eInvalidInput);
}

TEST(Curves, CanBeTransformed) {
    // A quarter turn around the z-axis, scaled by 2, mirrored and moved up by 1.
    OxGeMatrix3d matrix = OxGeMatrix3d().setToRotation(pi / 2, up);
    // The rightmost factor acts first: (0, 1, 0) is scaled to (0, -2, 0), turned to (2, 0, 0) and
    // lifted to (2, 0, 1). The scale has the same size on each axis, so arcs remain circular.
    matrix = matrix * OxGeMatrix3d().setToScaling(2, -2, 2);
    matrix.setTranslation({0, 0, 1});

    const OxDbArc arc({1, 0, 0}, up, 1, 0.3, 2);
    const auto chain = polyline({{1, 0, 0.7}, {3, 1, 0}, {5, 5, 0}});
    chain->setElevation(2);
    OxDb2dPolyline older;
    older.appendVertex({0, 0, 0}, 0.4);
    older.appendVertex({3, 0, 0});
    for (const OxDbCurve* curve : {static_cast<const OxDbCurve*>(&arc), static_cast<const OxDbCurve*>(chain.get()),
                                   static_cast<const OxDbCurve*>(&older)}) {
        OxDbEntity* copy = nullptr;
        ASSERT_EQ(curve->getTransformedCopy(matrix, copy), Quarn::eOk);
        const std::unique_ptr<OxDbEntity> moved(copy);
        for (const double distance : {0.0, 0.5, 1.2}) {
            OxGePoint3d before, after;
            ASSERT_EQ(curve->getPointAtDist(distance, before), Quarn::eOk);
            // Lengths double, so the matching point is twice as far along. This also proves that
            // the copy keeps its start and direction; a mirrored arc that ran the other way would
            // have the right shape but fail here.
            ASSERT_EQ(dynamic_cast<OxDbCurve&>(*moved).getPointAtDist(2 * distance, after), Quarn::eOk);
            expectPoint(after, matrix * before);
        }
    }

    OxDbBlockReference reference({3, 4, 5}, {});
    reference.setScaleFactors({1, 2, 3});
    reference.setRotation(0.5);
    // Computed first, because the transformation changes the reference. Mirroring reverses the
    // rotation of 0.5, so the new one must amount to a turn of pi / 2 - 0.5 with scales 2, -4 and
    // 6.
    const OxGeMatrix3d expected = matrix * reference.blockTransform();
    ASSERT_EQ(reference.transformBy(matrix), Quarn::eOk);
    EXPECT_TRUE(reference.blockTransform().isEqualTo(expected));
}

TEST(Entities, WorkWithoutADrawing) {
    OxDbMText text;
    text.setContents(CString(u"a") + OxDbMText::paragraphBreak() + u"b");
    text.setAttachment(OxDbMText::kMiddleCenter);
    EXPECT_EQ(text.contents(), u"a\\Pb");
    EXPECT_EQ(text.attachment(), 5);
    EXPECT_EQ(text.layer(), u"0");
    EXPECT_EQ(text.linetype(), u"ByLayer");
    EXPECT_EQ(text.colorIndex(), 256);
    EXPECT_EQ(text.lineWeight(), -1);

    OxDbAlignedDimension length;
    length.setXLine1Point({10, 0, 0});
    length.setXLine2Point({7, 4, 0});
    // The points differ by 3 and 4, so the distance is 5.
    EXPECT_EQ(length.measurement(), 5);

    OxDb3PointAngularDimension angle;
    angle.setXLine1Point({1, 0, 0});
    angle.setXLine2Point({0, 1, 0});
    // The arc point selects which of the two angles between the lines is measured. No centre is
    // set, so the expected values rely on the default centre being the origin.
    angle.setArcPoint({1, 1, 0});
    EXPECT_NEAR(angle.measurement(), pi / 2, 1e-12);
    angle.setArcPoint({-1, -1, 0});
    EXPECT_NEAR(angle.measurement(), 3 * pi / 2, 1e-12);
}

// At coordinates around 6,000,000, rounding errors alone exceed the tolerance.
TEST(Curves, IntersectAtSurveyCoordinates) {
    std::mt19937 random(5);
    const auto any = [&](double low, double high) { return std::uniform_real_distribution(low, high)(random); };
    const OxGePoint3d at(6e6, 5.5e6, 300);
    std::map<std::string, int> lost;
    // Counts wrong results for each kind of pair, in both argument orders, instead of failing at
    // once. After 500 rounds there is one message per kind, with the number of misses.
    const auto expectMeetings = [&](const char* what, int count, const OxDbCurve& a, const OxDbCurve& b) {
        for (const auto& [first, second] : {std::pair(&a, &b), {&b, &a}}) {
            OxArray<OxGePoint3d> points;
            first->intersectWith(second, OxDb::kAsTheyAre, points);
            lost[what] += points.length() != count;
        }
    };
    for (int i = 0; i < 500; ++i) {
        const OxGeVector3d normal = i % 2 ? up : OxGeVector3d(any(-1, 1), any(-1, 1), any(0.2, 1)).normal();
        const auto inPlane = [&](double angle) { return normal.perpVector().rotateBy(angle, normal); };
        const double radius = any(500, 50000), small = any(0.05, 5);
        const OxDbCircle large(at, normal, radius);
        const OxGePoint3d onLarge = at + inPlane(any(0, 6)) * radius;
        // The small centre is 0.9 of its radius from a point on the large circle, so two crossings
        // are certain. In the tightest case, half the chord is still sqrt(1 - 0.81), about 0.44 of
        // the small radius.
        expectMeetings("a small circle on a large one", 2, large,
                       OxDbCircle(onLarge + inPlane(any(0, 6)) * (0.9 * small), normal, small));
        const OxGePoint3d start = at + inPlane(1) * radius, end = at + inPlane(any(1.5, 4)) * radius;
        // The chord is lengthened by its own length at both ends, so both crossings are well
        // inside the line.
        expectMeetings("a line in a circle's plane", 2, large, OxDbLine(start - (end - start), end + (end - start)));
        // Goes down to a millionth of a radian. A line of length 20 then departs from the other by
        // just 2e-5, yet the two share one point.
        const double angle = std::pow(10, any(-6, 0));
        const OxGeVector3d along = OxGeVector3d::kXAxis * std::pow(10, any(2, 4));
        const OxGePoint3d foot = at + along * any(0.05, 0.95);
        expectMeetings("a line that ends on another", 1, OxDbLine(at, at + along),
                       OxDbLine(foot, foot + OxGeVector3d(std::cos(angle), std::sin(angle), 0) * (along.x / 5)));
        // The line may rise as little as 1 in 1000, so it stays near the plane for a long way but
        // crosses the circle at one point.
        const OxGeVector3d rising = inPlane(any(0, 6)) + normal * std::pow(10, any(-3, 0));
        expectMeetings("a line that pierces a circle's plane", 1, large, OxDbLine(onLarge - rising, onLarge + rising));
        // The chord is about 108 long, so a bulge of 1e-9 lifts the arc by some 5e-8 and gives it
        // a radius near 2.7e10. Anything computed from such a distant centre loses most of its
        // digits.
        const auto flat = polyline({{at.x, at.y, std::pow(10, any(-9, 0))}, {at.x + 90, at.y - 60, 0}});
        // The vertices have no z of their own; without the elevation, the polyline would lie 300
        // below the lines.
        flat->setElevation(at.z);
        OxGePoint3d middle;
        double length = 0;
        EXPECT_EQ(flat->getDistAtPoint({at.x + 90, at.y - 60, at.z}, length), Quarn::eOk);
        EXPECT_EQ(flat->getPointAtDist(0.4 * length, middle), Quarn::eOk);
        // A distance that exceeds the length by rounding alone must be accepted, unlike the 1000
        // in the first test.
        EXPECT_EQ(flat->getPointAtDist(length + 1e-9, middle), Quarn::eOk);
        // Asked again because the previous call has overwritten the point with one at the end of
        // the arc.
        EXPECT_EQ(flat->getPointAtDist(0.4 * length, middle), Quarn::eOk);
        // Starts on the arc and leaves at right angles to its chord, towards the inner side. It is
        // about 3.6 long, too short to meet even a half circle twice.
        expectMeetings("a line across a flat arc", 1, *flat, OxDbLine(middle, middle + OxGeVector3d(2, 3, 0)));
        const auto other =
            polyline({{middle.x - 40, middle.y - 60, std::pow(10, any(-9, -4))}, {middle.x + 40, middle.y + 60, 0}});
        other->setElevation(at.z);
        expectMeetings("flat arcs", 1, *flat, *other);
    }
    for (const auto& [what, count] : lost) EXPECT_EQ(count, 0) << what;

    // The first point of a closed curve is returned only once.
    const auto square = polyline({{at.x, at.y, 0}, {at.x + 9, at.y, 0}, {at.x + 9, at.y + 9, 0}}, true);
    square->setElevation(at.z);
    expectMeetings("a line through the first vertex", 2, *square, OxDbLine(at, at + OxGeVector3d(18, 9, 0)));
    // Needs its own check, as the loop over the counts has already run.
    EXPECT_EQ(lost["a line through the first vertex"], 0);
}

TEST(Curves, RefuseMatricesThatWouldChangeTheirType) {
    const auto chain = polyline({{0, 0, 1}, {10, 0, 0}, {10, 10, 0}});
    OxDb2dPolyline older;
    older.appendVertex({0, 0, 0}, 1);
    older.appendVertex({10, 0, 0});
    // The normal has length 5 on purpose of the last case: transforming by the identity must not
    // move the start of the arc.
    OxDbArc arc({0, 0, 0}, up * 5, 2, 1, 2);
    // Stretching z leaves arcs in the xy-plane circular, while stretching y alone would turn them
    // into ellipses, which a bulge cannot express.
    const OxGeMatrix3d higher = OxGeMatrix3d().setToScaling(1, 1, 3), squeezed = OxGeMatrix3d().setToScaling(1, 2, 1);
    const OxGeMatrix3d infinite = OxGeMatrix3d().setToScaling(1, 1, INFINITY);
    struct {
        const char* what;
        OxDbCurve& curve;
        const OxGeMatrix3d& matrix;
        Quarn::ErrorStatus status;
    } const cases[] = {
        {"scaled in height only", *chain, higher, Quarn::eOk},
        {"squeezed", *chain, squeezed, Quarn::eInvalidInput},
        {"older, height", older, higher, Quarn::eOk},
        {"older, squeezed", older, squeezed, Quarn::eInvalidInput},
        {"infinite", arc, infinite, Quarn::eInvalidInput},
        {"moved", arc, OxGeMatrix3d::kIdentity, Quarn::eOk},
    };
    // The cases share their curves and run in order, so the arc must still be usable after the
    // infinite matrix was refused. The start lies at z = 0 and must stay in place whether the
    // matrix is accepted or not.
    for (const auto& [what, curve, matrix, status] : cases) {
        OxGePoint3d before, after;
        curve.getStartPoint(before);
        EXPECT_EQ(curve.transformBy(matrix), status) << what;
        curve.getStartPoint(after);
        expectPoint(after, before, what);
    }
}
