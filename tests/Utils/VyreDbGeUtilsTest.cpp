/*
 * Intersects polylines with lines, arcs, circles, segments, other polylines and entities, and
 * compares the points found with expected ones. Most tests use the shared road, whose repeated
 * vertex at x = 10 adds a segment of zero length. Results are compared by position in the list, so
 * the order in which intersections are found is part of what is checked. A null plane asks for
 * true intersections in space, while a plane makes the functions judge crossings as seen along its
 * normal. The results then lie on the first polyline, as the cases with different heights show.
 */
#include "Utils/VyreDbGeUtils.h"

#include <gtest/gtest.h>

#include <numbers>
#include <random>

#include "database/OxDb2dPolyline.h"
#include "database/OxDbArc.h"
#include "database/OxDbLine.h"

namespace {

using Utils = VyreDbGeUtils;
using Points = Utils::Points;

constexpr double pi = std::numbers::pi;
const OxGeVector3d up = OxGeVector3d::kZAxis;
const OxGePlane ground;

Points pointsOf(std::initializer_list<OxGePoint3d> list) {
    Points points;
    for (const OxGePoint3d& point : list) points.append(point);
    return points;
}

// Compares the points in order, with a tolerance of 1e-8. The length is asserted first, since the
// loop indexes both lists by the length of the found one.
void expectPoints(const Points& found, const Points& expected, const std::string& what) {
    ASSERT_EQ(found.length(), expected.length()) << what;
    for (int i = 0; i < found.length(); ++i)
        EXPECT_LT(found[i].distanceTo(expected[i]), 1e-8)
            << what << ": " << found[i].x << ", " << found[i].y << ", " << found[i].z;
}

// A template, because the 2-D and 3-D polylines are separate types that both offer appendVertex.
template <class Polyline>
void fill(Polyline& polyline, const Points& points, double bulge = 0) {
    for (const OxGePoint3d& point : points) polyline.appendVertex(point, bulge);
}

// A road along the x axis that turns upwards at x = 10.
const Points road = pointsOf({{0, 0, 0}, {10, 0, 0}, {10, 0, 0}, {10, 10, 5}});

// Provides a polyline as its geometry if the marker isn't 0. Otherwise it is intersected as a line.
class Described : public OxDbLine, public VyreIntersectGeometrySource {
public:
    using OxDbLine::OxDbLine;
    Quarn::ErrorStatus getIntersectGeometry(VyreIntersectGeometry& geometry, std::int64_t marker) const override {
        if (marker == 0) return Quarn::eNotImplementedYet;
        // These points lie at y = 1 while the line used by the test lies at y = 0, so the y of a
        // result tells which geometry was used.
        geometry.points = pointsOf({{0, 1, 0}, {10, 1, 0}});
        return Quarn::eOk;
    }
};

}  // namespace

TEST(VyreDbGeUtils, IntersectsPolylinesWithLinesArcsAndCircles) {
    // The first line crosses the road at x = 4. The second ends at y = 1 and reaches the road only
    // if it is extended itself; extending the road doesn't help. The third passes 9 above, so even
    // extending both finds nothing unless a plane removes the height.
    const OxDbLine across({4, -1, 0}, {4, 1, 0}), shortOf({4, 2, 0}, {4, 1, 0}), above({4, -1, 9}, {4, 1, 9});
    // The circle meets the road at the angles 0 and pi. The arc leaves out 0.1 at either end, so
    // it misses both points until it is extended.
    const OxDbArc upper({4, 0, 0}, up, 3, 0.1, pi - 0.1);
    const OxDbCircle circle({4, 0, 0}, up, 3);
    using OxDb::Intersect;
    const auto line = [](const OxDbLine& line, Intersect type, const OxGePlane* plane) {
        Points found;
        EXPECT_EQ(Utils::intersectWithLine(road, line, type, plane, found), Quarn::eOk);
        return found;
    };
    const auto arc = [&](Intersect type) {
        Points found;
        EXPECT_EQ(Utils::intersectWithArc(road, upper, type, nullptr, found), Quarn::eOk);
        return found;
    };
    const auto round = [&](Intersect type, const OxGePlane* plane) {
        Points found;
        EXPECT_EQ(Utils::intersectWithCircle(road, circle, type, plane, found), Quarn::eOk);
        return found;
    };
    // For the circle of radius 3 around x = 4, the crossings are 4 - 3 = 1 and 4 + 3 = 7, listed
    // along the road.
    const Points crossing = pointsOf({{4, 0, 0}}), both = pointsOf({{1, 0, 0}, {7, 0, 0}});
    const struct {
        const char* what;
        Points found, expected;
    } cases[] = {
        {"line", line(across, OxDb::kAsTheyAre, nullptr), crossing},
        {"short line", line(shortOf, OxDb::kExtendThis, nullptr), {}},
        {"extended line", line(shortOf, OxDb::kExtendOther, nullptr), crossing},
        {"line above", line(above, OxDb::kExtendBoth, nullptr), {}},
        {"line above, seen in plan", line(above, OxDb::kAsTheyAre, &ground), crossing},
        {"line along the road", line(OxDbLine({1, 0, 0}, {2, 0, 0}), OxDb::kAsTheyAre, nullptr), {}},
        {"arc", arc(OxDb::kAsTheyAre), {}},
        {"extended arc", arc(OxDb::kExtendBoth), both},
        {"circle", round(OxDb::kAsTheyAre, nullptr), both},
        {"circle in plan", round(OxDb::kExtendOther, &ground), both},
    };
    for (const auto& [what, found, expected] : cases) expectPoints(found, expected, what);
}

TEST(VyreDbGeUtils, IntersectsTwoPolylines) {
    // Both ends of this polyline stop just before they reach the road.
    const Points other = pointsOf({{2, 2, 0}, {2, 1, 0}, {6, 1, 0}, {7, -1, 0}, {8, -2, 0}, {8, -1, 0}});
    // The slope rises from 0 to 4 between y = -1 and y = 1, so it is at height 2 where it passes
    // over the road. With the slope as the first polyline, the expected point is (4, 0, 2) rather
    // than one on the road.
    const Points high = pointsOf({{0, 0, 9}, {5, 0, 9}, {5, 5, 9}}), slope = pointsOf({{4, -1, 0}, {4, 1, 4}});
    const Points small = pointsOf({{0, 0, 0}, {0.001, 0.001, 0}}), cross = pointsOf({{0, 0.001, 0}, {0.001, 0, 0}});
    // Moves points to coordinates in the millions, where doubles are much coarser than near the
    // origin, to check that the tolerances still hold.
    const auto far = [](double x, double y) { return OxGePoint3d(4321000.123 + x, 5678000.456 + y, 123.4); };
    const Points survey = pointsOf({far(0, 0), far(7.3, 1.1), far(9, 9)});
    // Both polylines have a vertex at the same place. Each of the two segments of one meets each
    // of the two of the other there, so the point is expected 2 * 2 = 4 times: duplicates are
    // kept.
    const Points crossing = pointsOf({far(5, -3), far(7.3, 1.1), far(2, 8)});
    struct {
        const char* what;
        Points points, others;
        OxDb::Intersect type;
        const OxGePlane* plane;
        // With kExtendOther, the last segment is continued from (8, -1) to (8, 0). The line
        // through the first segment would also hit the road, at (2, 0), but only beyond its inner
        // end, so that point must not appear.
        Points expected;
    } const cases[] = {
        {"as they are", road, other, OxDb::kAsTheyAre, nullptr, pointsOf({{6.5, 0, 0}})},
        {"last segment extended", road, other, OxDb::kExtendOther, nullptr, pointsOf({{6.5, 0, 0}, {8, 0, 0}})},
        {"at a vertex of the first", high, pointsOf({{4, -1, 9}, {6, 1, 9}}), OxDb::kAsTheyAre, nullptr,
         pointsOf({{5, 0, 9}, {5, 0, 9}})},
        {"on the first one in plan", slope, road, OxDb::kAsTheyAre, &ground, pointsOf({{4, 0, 2}})},
        {"a few millimetres long", small, cross, OxDb::kAsTheyAre, nullptr, pointsOf({{0.0005, 0.0005, 0}})},
        {"survey coordinates", survey, crossing, OxDb::kAsTheyAre, nullptr,
         pointsOf({far(7.3, 1.1), far(7.3, 1.1), far(7.3, 1.1), far(7.3, 1.1)})},
        {"a single point", road, pointsOf({{1, 0, 0}}), OxDb::kExtendOther, nullptr, {}},
        {"nothing", {}, road, OxDb::kExtendOther, &ground, {}},
    };
    for (const auto& [what, points, others, type, plane, expected] : cases) {
        Points found, bySegment;
        EXPECT_EQ(Utils::intersectPolylines(points, others, type, plane, found), Quarn::eOk);
        // Both functions have to return the same points in the same order, which makes one a check
        // on the other.
        EXPECT_EQ(Utils::intersectPolylineSegments(points, others, type, plane, bySegment), Quarn::eOk);
        expectPoints(found, expected, what);
        expectPoints(bySegment, expected, what);
    }
}

// Compares the functions for whole polylines with a plain search over all pairs of segments, on
// input too irregular for expected points written by hand.
TEST(VyreDbGeUtils, FindsAllIntersectionsOfLongPolylines) {
    // The fixed seed repeats the same input on each run. Nothing depends on the exact numbers,
    // since the expected points are computed from the same polylines.
    std::mt19937 random(1);
    std::uniform_real_distribution<double> step(-3, 3);
    const auto wander = [&](double height) {
        Points points;
        for (int i = 0; i < 300; ++i)
            points.append({5e6 + i + step(random), 4e6 + step(random), height + step(random)});
        return points;
    };
    const Points a = wander(0), b = wander(5);
    const OxGePlane tilted({0, 0, 0}, OxGeVector3d(1, 2, 3));
    Points pairs, itself, found, foundItself;
    for (int i = 0; i + 1 < a.length(); ++i) {
        const OxGeLineSeg3d segment(a[i], a[i + 1]);
        // Results are appended to the list, segment by segment of the first polyline and then of
        // the second. The faster function must reproduce this order.
        for (int j = 0; j + 1 < b.length(); ++j)
            Utils::intersectWithSegment(pointsOf({a[i], a[i + 1]}), {b[j], b[j + 1]}, OxDb::kAsTheyAre, &tilted, pairs);
        // Starts at i + 2 because neighbouring segments share a vertex, which isn't a
        // self-intersection. The later segment is passed first, so that the point lies on it and
        // not on the earlier one.
        for (int j = i + 2; j + 1 < a.length(); ++j)
            Utils::intersectWithSegment(pointsOf({a[j], a[j + 1]}), segment, OxDb::kAsTheyAre, &tilted, itself);
    }
    // Guards against a comparison of two empty or nearly empty lists, which would prove little.
    EXPECT_GT(pairs.length(), 10);
    Utils::intersectPolylines(a, b, OxDb::kAsTheyAre, &tilted, found);
    Utils::getPolylineSelfIntersections(a, &tilted, foundItself);
    expectPoints(found, pairs, "two");
    expectPoints(foundItself, itself, "one");
}

TEST(VyreDbGeUtils, IntersectsPolylinesWithHostPolylines) {
    const auto type = OxDb::kAsTheyAre;
    const Points triangle = pointsOf({{2, -2, 0}, {6, -2, 0}, {6, 2, 0}});
    for (const bool closed : {false, true}) {
        // The last drawn side crosses the road at x = 6. The closing side from (6, 2) back to (2,
        // -2) adds x = 4 and comes second, so the order follows the sides of the triangle and not
        // the road.
        const Points expected = closed ? pointsOf({{6, 0, 0}, {4, 0, 0}}) : pointsOf({{6, 0, 0}});
        OxDb2dPolyline flat;
        OxDb3dPolyline free;
        fill(flat, triangle, 1e-11);  // treated as straight
        fill(free, triangle);
        flat.setClosed(closed);
        free.setClosed(closed);
        Points inFlat, inFree;
        EXPECT_EQ(Utils::intersectWith2dPolyline(road, flat, type, nullptr, inFlat), Quarn::eOk);
        EXPECT_EQ(Utils::intersectWith3dPolyline(road, free, type, nullptr, inFree), Quarn::eOk);
        expectPoints(inFlat, expected, "2-D");
        expectPoints(inFree, expected, "3-D");
    }

    // A semicircle below the road, in a plane whose normal points down.
    OxDb2dPolyline bowl;
    // A bulge of -1 is a clockwise half circle around the normal. With the normal pointing down,
    // the arc bends below its chord, with radius 2 around (4, 1). At y = 0 this gives x = 4 ± √(4
    // - 1). With an upward normal it would miss the road.
    bowl.setNormal(-up);
    fill(bowl, pointsOf({{2, 1, 0}, {6, 1, 0}}), -1);
    Points found;
    EXPECT_EQ(Utils::intersectWith2dPolyline(road, bowl, type, nullptr, found), Quarn::eOk);
    expectPoints(found, pointsOf({{4 - std::sqrt(3), 0, 0}, {4 + std::sqrt(3), 0, 0}}), "bulge");

    // The spline is y = x (8 - x) / 4 - 3.
    OxDb3dPolyline arch;
    fill(arch, pointsOf({{0, -3, 0}, {4, 5, 0}, {8, -3, 0}}));
    // Turns the vertices into control points of a curve. Straight sides would cross the road at x
    // = 1.5 and 6.5, whereas the curve crosses it at 2 and 6.
    arch.setPolyType(OxDb::kQuadratic3d);
    // Results are appended, so the points of the previous intersection have to be removed first.
    found.removeAll();
    EXPECT_EQ(Utils::intersectWith3dPolyline(road, arch, OxDb::kExtendOther, &ground, found), Quarn::eOk);
    expectPoints(found, pointsOf({{2, 0, 0}, {6, 0, 0}}), "spline");

    // An unsupported curve type is reported as invalid input instead of being treated as straight
    // sides.
    arch.setPolyType(static_cast<OxDb::Poly3dType>(9));
    EXPECT_EQ(Utils::intersectWith3dPolyline(road, arch, type, nullptr, found), Quarn::eInvalidInput);
}

TEST(VyreDbGeUtils, FindsSelfIntersectionsOfPolylines) {
    const Points loop = pointsOf({{0, 0, 0}, {10, 0, 0}, {5, 5, 0}, {5, -5, 0}});
    const Points square = pointsOf({{0, 0, 0}, {1, 0, 0}, {1, 1, 0}, {0, 1, 0}, {0, 0, 0}});
    Points ramp = loop;
    // Lifts the end of the last segment to 10, so it passes over the first segment at height 5. In
    // space they no longer meet; in plan they do, and the point takes its height from the later
    // segment.
    ramp[3].z = 10;
    const struct {
        const char* what;
        // A reference suffices, because loop, ramp and square outlive the array.
        const Points& points;
        const OxGePlane* plane;
        Points expected;
    } cases[] = {
        {"loop", loop, nullptr, pointsOf({{5, 0, 0}})},
        {"ramp", ramp, nullptr, {}},
        {"ramp in plan", ramp, &ground, pointsOf({{5, 0, 5}})},
        {"closing point", square, nullptr, pointsOf({{0, 0, 0}})},
    };
    for (const auto& [what, points, plane, expected] : cases) {
        Points found;
        EXPECT_EQ(Utils::getPolylineSelfIntersections(points, plane, found), Quarn::eOk);
        expectPoints(found, expected, what);
    }
}

TEST(VyreDbGeUtils, UsesTheGeometryThatAnEntityProvides) {
    const Described entity({0, 0, 0}, {10, 0, 0});
    const OxDbLine line({3, -5, 0}, {3, 5, 0});
    VyreIntersectGeometry lines{VyreIntersectGeometry::kEntities, {}, {}};
    // A null entry in the list has to be skipped without an error.
    lines.entities.append(nullptr);
    lines.entities.append(&line);
    // Marker 0 makes the entity decline to provide geometry, so its own line at y = 0 is used.
    // Marker 1 gives the polyline at y = 1.
    for (const auto& [marker, y] : {std::pair{0, 0.0}, {1, 1.0}}) {
        Points withEntities, withPoints;
        EXPECT_EQ(Utils::intersectWithEntity(entity, lines, OxDb::kAsTheyAre, nullptr, up, withEntities, marker), 0u);
        EXPECT_EQ(Utils::intersectEntityWithPoints(entity, pointsOf({{3, -5, 0}, {3, 5, 0}}), OxDb::kAsTheyAre, &ground,
                                                   up, withPoints, marker),
                  0u);
        expectPoints(withEntities, pointsOf({{3, y, 0}}), "entities");
        expectPoints(withPoints, pointsOf({{3, y, 0}}), "points");
    }
}

TEST(VyreDbGeUtils, CreatesArcsAndScalingMatrices) {
    OxGeCircArc3d arc;
    // The end point has height 7, but the arc stays at the height of its start, 2. The chord of 2
    // with bulge -1 gives radius 1 around (1, 0, 2), passing through (1, 1, 2).
    ASSERT_EQ(Utils::makeArcFromBulge({0, 0, 2}, {2, 0, 7}, -1, up, arc), Quarn::eOk);
    expectPoints(pointsOf({arc.startPoint(), arc.evalPoint(pi / 2), arc.endPoint()}),
                 pointsOf({{0, 0, 2}, {1, 1, 2}, {2, 0, 2}}), "clockwise half circle");
    // A bulge of 0 describes a straight segment, which has no arc.
    EXPECT_EQ(Utils::makeArcFromBulge({0, 0, 0}, {2, 0, 0}, 0, up, arc), Quarn::eInvalidInput);

    OxGeMatrix3d matrix;
    ASSERT_EQ(Utils::makeScaling({1, 1, 1}, 2, 3, 1, matrix), Quarn::eOk);
    // Only the distance from the centre is scaled: 1 + 2 * 1 = 3, 1 + 3 * 1 = 4 and 1 + 1 * 1 = 2.
    EXPECT_EQ(matrix * OxGePoint3d(2, 2, 2), OxGePoint3d(3, 4, 2));
    // A factor this close to 1 is replaced by exactly 1, while a factor of 0 is refused below.
    ASSERT_EQ(Utils::makeScaling({1, 1, 1}, 1, 1, 1 + 1e-11, matrix), Quarn::eOk);
    EXPECT_EQ(matrix.entry[2][2], 1);
    EXPECT_EQ(Utils::makeScaling({1, 1, 1}, 2, 0, 1, matrix), Quarn::eInvalidInput);
}
