/*
 * Repeats geometric calculations in sixteen coordinate systems and expects the same result in
 * metres each time. A test describes a calculation as a `Case`, whose function builds its input
 * through a `Place` and appends the resulting points. `expectSameAnswers` runs it for four scales,
 * two origins and two rotations, transforms the points back and compares them in order. The cases
 * cover intersections, points along curves, arcs that round corners, grip constraints and grip
 * dimensions. A calculation with an unsuitable tolerance in drawing units, or one that loses
 * digits far from the origin, can pass in one system and fail in another.
 */
#include <numbers>

#include "GmLine.h"
#include "Utils/VyreDbGeUtils.h"
#include "database/OxDb2dPolyline.h"
#include "database/OxDbArc.h"
#include "database/OxDbLine.h"
#include "database/OxDbPolyline.h"
#include "graphics/OxGiRecorder.h"
#include "grips/CreatePoints.h"
#include "grips/CurveConstraints.h"
#include "grips/FreeArcSolver.h"
#include "grips/GmConstraints.h"
#include "grips/GripDimensions.h"
#include "grips/VyreGrip.h"
#include "support/DrawingTest.h"

namespace {

constexpr double pi = std::numbers::pi;
constexpr OxGeVector3d up = OxGeVector3d::kZAxis;
using Points = OxArray<OxGePoint3d>;

// A coordinate system in which a calculation is repeated. It has its own origin, unit and rotation. `scale` is the
// number of drawing units per metre.
struct Place {
    double scale;
    OxGeMatrix3d matrix;

    // The matrices are multiplied from the right, so a point is first rotated, then moved by
    // `origin`, then scaled. The origin is therefore given in metres, not in drawing units. With
    // scale 1000, the point (1, 0) and the origin (5, 0) give (6000, 0) if there is no rotation.
    Place(double scale, const OxGePoint3d& origin, double turn)
        : scale(scale), matrix(OxGeMatrix3d().setToScaling(scale, scale, scale)) {
        matrix.postMultBy(OxGeMatrix3d().setToTranslation(origin - OxGePoint3d()));
        matrix.postMultBy(OxGeMatrix3d().setToRotation(turn, up));
    }
    OxGePoint3d at(double x, double y, double z = 0) const { return matrix * OxGePoint3d(x, y, z); }
    // Drops the elevation for calculations in the plane. Code that turns such a result back into a
    // 3-D point must add the elevation of the place again.
    OxGePoint2d flat(double x, double y) const { return {at(x, y).x, at(x, y).y}; }
    // The division removes the scale, so a direction of length 1 keeps length 1. For a vector that
    // stands for a real distance, such as a radius, callers multiply the result by `scale`.
    OxGeVector3d way(double x, double y, double z = 0) const { return (matrix * OxGeVector3d(x, y, z)) / scale; }
};

// A calculation that must have the same result in each coordinate system. `ask` does the calculation in the coordinate
// system of a `Place` and appends the resulting points. `expected` contains the same points in the original coordinate
// system, in metres.
struct Case {
    std::string what;
    std::function<void(const Place&, Points&)> ask;
    std::vector<OxGePoint3d> expected;
};

void expectSameAnswers(const std::vector<Case>& cases) {
    // Large coordinates with fractions, as in surveying. Near 4,500,000 neighbouring doubles are
    // about 1e-9 apart, so the tolerance of 1e-6 m below leaves room for some rounding, but not
    // for a method that magnifies it many times.
    const OxGePoint3d survey(4'500'000.123, 5'300'000.456, 312.7);
    for (const double scale : {1.0, 0.001, 1000.0, 1e6})
        for (const OxGePoint3d& origin : {OxGePoint3d(), survey})
            for (const double turn : {0.0, 0.4}) {
                const Place place(scale, origin, turn);
                const OxGeMatrix3d back = place.matrix.inverse();
                for (const auto& [what, ask, expected] : cases) {
                    Points found;
                    ask(place, found);
                    // The order and the number of points count, too. If the number differs,
                    // `isSame` is false from the start, and the loop then never reads `expected`
                    // beyond its end but still lists each point for the message.
                    bool isSame = found.length() == static_cast<int>(expected.size());
                    std::string text;
                    for (int i = 0; i < found.length(); ++i) {
                        const OxGePoint3d point = back * found[i];
                        isSame = isSame && point.distanceTo(expected[i]) < 1e-6;
                        text += " (" + std::to_string(point.x) + ", " + std::to_string(point.y) + ", " +
                                std::to_string(point.z) + ")";
                    }
                    EXPECT_TRUE(isSame) << what << ", scale " << scale << ", from " << origin.x << ", turned " << turn
                                        << ":" << text;
                }
            }
}

// --- curves ---

// A kind of curve. `make` creates a curve that passes through the origin along the x axis. The curve begins `before`
// metres before the origin and ends `after` metres after it.
struct Kind {
    const char* name;
    std::unique_ptr<OxDbCurve> (*make)(double before, double after);
    // Decides which pairs of curves may be joined without a kink, and which curves are led through
    // the vertex of a polyline.
    bool isBent = false;
    // False for a closed curve, which ignores `before` and `after` and cannot be joined to another
    // curve at an end.
    bool hasEnds = true;
};

// Returns an arc that turns left, or right if the radius is negative.
std::unique_ptr<OxDbCurve> bent(double radius, double before, double after) {
    // Returns the point at the distance `way` from the origin, measured along a circle that
    // touches the x axis there and has its centre at (0, radius). For the radius -100 and the
    // distance 15, this is about (14.94, -1.12). A negative radius changes the sign of y but not
    // of x.
    const auto at = [&](double way) {
        return OxGePoint2d(radius * std::sin(way / radius), radius * (1 - std::cos(way / radius)));
    };
    auto made = std::make_unique<OxDbPolyline>();
    // The arc's angle is its length divided by the radius, and the bulge is the tangent of a
    // quarter of it. For 20 and 15 metres and the radius -100, the angle is -0.35 and the bulge
    // about -0.088, negative for an arc to the right.
    made->addVertexAt(0, at(-before), std::tan((before + after) / radius / 4));
    made->addVertexAt(1, at(after));
    return made;
}

const Kind kinds[] = {
    {"line",
     [](double before, double after) -> std::unique_ptr<OxDbCurve> {
         return std::make_unique<OxDbLine>(OxGePoint3d(-before, 0, 0), OxGePoint3d(after, 0, 0));
     }},
    {"arc",
     [](double before, double after) -> std::unique_ptr<OxDbCurve> {
         // The angles of an arc are measured from the `perpVector` of its normal, not from the x axis.
         const double bottom = up.perpVector().angleTo(-OxGeVector3d::kYAxis, up);
         return std::make_unique<OxDbArc>(OxGePoint3d(0, 60, 0), up, 60, bottom - before / 60, bottom + after / 60);
     },
     true},
    {"curve to the right", [](double before, double after) { return bent(-100, before, after); }, true},
    {"flat curve", [](double before, double after) { return bent(5000, before, after); }, true},
    {"3-D polyline",
     [](double before, double after) -> std::unique_ptr<OxDbCurve> {
         auto made = std::make_unique<OxDb3dPolyline>();
         // The middle vertex lies on the same straight line. For 20 and 15 it is at -5/3, away
         // from the intersection at the origin.
         for (const double x : {-before, (after - before) / 3, after}) made->appendVertex({x, 0, 0});
         return made;
     }},
    {"2-D polyline",
     [](double before, double after) -> std::unique_ptr<OxDbCurve> {
         auto made = std::make_unique<OxDb2dPolyline>();
         for (const double x : {-before, after}) made->appendVertex({x, 0, 0});
         return made;
     }},
    {"circle",
     [](double, double) -> std::unique_ptr<OxDbCurve> {
         return std::make_unique<OxDbCircle>(OxGePoint3d(0, 5000, 0), up, 5000);
     },
     true, false},
};

// Rotates the second curve by `turn` and appends its intersections with the first one to `found`. Each intersection is
// appended twice: as found in space, and as seen from above.
void meet(const Place& place, OxDbCurve& one, OxDbCurve& other, double turn, Points& found) {
    // Both curves are changed, so each run needs new ones. The second curve is rotated about the
    // original origin first and placed afterwards, so the curves still meet at the image of the
    // origin.
    EXPECT_EQ(one.transformBy(place.matrix), Quarn::eOk);
    EXPECT_EQ(other.transformBy(place.matrix * OxGeMatrix3d().setToRotation(turn, up)), Quarn::eOk);
    EXPECT_EQ(one.intersectWith(&other, OxDb::kAsTheyAre, found), Quarn::eOk);
    // The plane is 9 m above the curves, but the expected points have the elevation 0. The result
    // must therefore lie on the curves, not on the plane. Both calls append to `found`, hence the
    // two equal points in `origin`.
    EXPECT_EQ(one.intersectWith(&other, OxDb::kAsTheyAre, OxGePlane(place.at(0, 0, 9), up), found), Quarn::eOk);
}

}  // namespace

TEST(AtEveryScale, CurvesIntersectAtTheSamePoints) {
    std::vector<Case> cases;
    const std::vector<OxGePoint3d> origin{{0, 0, 0}, {0, 0, 0}}, nowhere;
    for (const Kind& one : kinds) {
        for (const Kind& other : kinds) {
            // Adds one case for this pair of kinds. The second curve gets the two lengths in
            // reverse order: with 20 and 0, the first curve ends at the origin and the second
            // begins there.
            const auto add = [&](const char* how, double before, double after, double turn, const auto& expected) {
                cases.push_back({std::string(one.name) + how + other.name + " at " + std::to_string(turn),
                                 [&, before, after, turn](const Place& place, Points& found) {
                                     // The case runs long after `add` has returned, so it holds
                                     // copies of the numbers. `one` and `other` may be held by
                                     // reference because they refer to elements of `kinds`.
                                     meet(place, *one.make(before, after), *other.make(after, before), turn, found);
                                 },
                                 expected});
            };
            // Curves that lie on each other share a whole stretch, here 15 m to each side of the
            // origin, and must not report single points.
            if (&one == &other) add(" along ", 20, 15, 0, nowhere);
            // Two full circles are left out, because they would cross at a second point besides
            // the origin.
            if (one.hasEnds || other.hasEnds) add(" across ", 20, 15, 1.2, origin);
            if (!one.hasEnds || !other.hasEnds) continue;
            // With the smallest kink, 1e-5, a straight curve of 20 m departs from the other's line
            // by just 0.2 mm at its far end. The joint must still be found exactly once.
            for (const double kink : {0.3, 1e-2, 1e-3, -1e-3, 1e-5}) add(" joined to ", 20, 0, kink, origin);
            // Without a kink, the curves touch at the joint with the same tangent. Two straight
            // curves would simply continue each other there, so one of the pair must be bent.
            if (one.isBent != other.isBent) add(" joined to ", 20, 0, 0, origin);
        }
        if (one.isBent) continue;
        // The curve crosses a polyline at the vertex between a straight segment and an arc.
        for (const double angle : {1e-2, 1e-3, 1e-4, 1e-5})
            for (const double length : {15, 700})
                cases.push_back({std::string(one.name) + " through a vertex at " + std::to_string(angle),
                                 [&, angle, length](const Place& place, Points& found) {
                                     // The arc leaves the vertex at about 0.26 rad: its chord
                                     // rises at 0.42, less half the arc's angle, 0.16. The small
                                     // angle therefore exists just towards the straight segment.
                                     // With 1e-5, a curve of 15 m is at most 0.15 mm away from it,
                                     // yet the result must be a single point at the vertex.
                                     OxDbPolyline corner;
                                     corner.addVertexAt(0, {-20, 0});
                                     corner.addVertexAt(1, {0, 0}, 0.08);
                                     corner.addVertexAt(2, {20, 9});
                                     meet(place, corner, *one.make(length, length), angle, found);
                                 },
                                 origin});
    }
    // The line ends 1 cm before an almost straight arc, so the line and the arc must not intersect. The arc's centre is
    // so far away that a calculation from the centre would miss the gap.
    for (const double bulge : {1e-8, -1e-11, 1e-13})
        cases.push_back(
            {"1 cm next to a flat curve, bulge 1e" + std::to_string(std::lround(std::log10(std::abs(bulge)))),
             [=](const Place& place, Points& found) {
                 // The arc rises or sinks by the bulge times half the chord, at most 1e-8 * 500 =
                 // 5e-6 m, so the gap stays about 1 cm. With the bulge 1e-13, the radius is 2.5e15
                 // m, where neighbouring doubles are 0.5 apart.
                 OxDbPolyline road;
                 road.addVertexAt(0, {-500, 0}, bulge);
                 road.addVertexAt(1, {500, 0});
                 OxDbLine line({0, 0.01, 0}, {0, 50, 0});
                 meet(place, road, line, 0, found);
             },
             nowhere});
    cases.push_back({"a long line and a small circle",
                     [](const Place& place, Points& found) {
                         // The line is 10,000 times as long as the circle's radius. The two points
                         // are expected in the direction of the line, for both calls in `meet`.
                         OxDbLine line({-30'000, 0, 0}, {500, 0, 0});
                         OxDbCircle circle({0, 0, 0}, up, 3);
                         meet(place, line, circle, 0, found);
                     },
                     {{-3, 0, 0}, {3, 0, 0}, {-3, 0, 0}, {3, 0, 0}}});
    cases.push_back({"a circle that another circle and a line touch or slightly overlap",
                     [](const Place& place, Points& found) {
                         const double radius = 50 * place.scale;
                         const OxGePoint3d centre = place.at(0, 0);
                         const OxDbCircle circle(centre, up, radius);
                         // Tries about 330 depths between 1e-10 and 1e-3 and turns the arrangement
                         // each time, so that the coordinates are rounded differently. The depth
                         // is not multiplied by the scale: it is in drawing units.
                         for (double depth = 1e-10, turn = 0; depth < 1e-3; depth *= 1.05, turn += 0.7) {
                             const OxGeVector3d out = place.way(std::cos(turn), std::sin(turn)),
                                                along = out.perpVector();
                             // The radii add up to 1.7 times `radius`, so the circles overlap by
                             // exactly `depth`. The line below is placed at the same depth inside
                             // the circle.
                             const OxDbCircle other(centre + out * (1.7 * radius - depth), up, 0.7 * radius);
                             const OxGePoint3d beside = centre + out * (radius - depth);
                             const OxDbLine line(beside - along * radius, beside + along * radius);
                             for (const OxDbCurve* const curve : {static_cast<const OxDbCurve*>(&other), {&line}}) {
                                 Points met;
                                 EXPECT_EQ(circle.intersectWith(curve, OxDb::kAsTheyAre, met), Quarn::eOk);
                                 // Only a miss appends a point, so the case expects none. One or
                                 // two intersections are both accepted, since rounding can merge
                                 // them.
                                 if (met.isEmpty()) found.append(place.at(depth, 0));
                             }
                         }
                     },
                     nowhere});
    cases.push_back({"a short slope that is extended to a line far off",
                     [](const Place& place, Points& found) {
                         // The slope must be extended to 1000 times its length to reach (300, 100,
                         // 100), which magnifies a rounding error in its direction just as much.
                         // `kExtendOther` extends the argument of the call, not the object on
                         // which it is called.
                         const OxDbLine slope(place.at(0, 0, 0), place.at(0.3, 0.1, 0.1)),
                             level(place.at(300, 95, 100), place.at(300, 105, 100));
                         EXPECT_EQ(level.intersectWith(&slope, OxDb::kExtendOther, found), Quarn::eOk);
                     },
                     {{300, 100, 100}}});
    cases.push_back({"a spline and a line",
                     [](const Place& place, Points& found) {
                         // The curve reaches y = 3 where x * x - 8 * x + 12 = 0, so at x = 2 and x
                         // = 6.
                         OxDb3dPolyline frame;  // its spline is y = x (8 - x) / 4
                         for (const OxGePoint3d& point : {OxGePoint3d(0, 0, 0), {4, 8, 0}, {8, 0, 0}})
                             frame.appendVertex(point);
                         frame.setPolyType(OxDb::kQuadratic3d);
                         frame.transformBy(place.matrix);
                         OxDbCurve* made = nullptr;
                         // The caller owns the new curve, so it goes into a `unique_ptr` at once.
                         // On failure, `ASSERT_EQ` leaves just this lambda; the points are then
                         // missing, and the comparison fails as well.
                         ASSERT_EQ(frame.getSpline(made), Quarn::eOk);
                         const std::unique_ptr<OxDbCurve> spline(made);
                         const OxDbLine level(place.at(0, 3), place.at(9, 3));
                         EXPECT_EQ(spline->intersectWith(&level, OxDb::kAsTheyAre, found), Quarn::eOk);
                     },
                     {{2, 3, 0}, {6, 3, 0}}});
    // The vertex is found twice, because it belongs to two segments.
    cases.push_back({"points through a vertex",
                     [](const Place& place, Points& found) {
                         Points road, river;
                         for (const OxGePoint3d& point : {place.at(-20, 0), place.at(0, 0), place.at(20, 9)})
                             road.append(point);
                         // The second polyline rises by 4 mm over 40 m, an angle of 1e-4, and
                         // passes through the vertex.
                         for (const OxGePoint3d& point : {place.at(-20, -0.002), place.at(20, 0.002)})
                             river.append(point);
                         VyreDbGeUtils::intersectPolylines(road, river, OxDb::kAsTheyAre, nullptr, found);
                     },
                     origin});
    cases.push_back({"points joined to an arc",
                     [](const Place& place, Points& found) {
                         Points road;
                         for (const OxGePoint3d& point : {place.at(-20, 0), place.at(0, 0)}) road.append(point);
                         // The arguments are the start point, the vector from there to the centre,
                         // the normal and the angle. The centre is 2 mm off the perpendicular, so
                         // the whole circle would meet the road's line at x = 0 and x = -0.004.
                         // The arc runs from the origin towards positive x and contains only the
                         // first point.
                         const OxGeCircArc3d arc(place.at(0, 0), place.way(-0.002, 50) * place.scale, up, 1);
                         VyreDbGeUtils::intersectWithCircArc(road, arc, OxDb::kAsTheyAre, nullptr, found);
                     },
                     {{0, 0, 0}}});
    expectSameAnswers(cases);
}

TEST(AtEveryScale, PointsAreFoundAlongCurves) {
    std::vector<Case> cases;
    const auto along = [](const OxDbPolyline& line, double distance, OxGePoint3d& point, OxGeVector3d& direction) {
        const VyreProtExtCreatePointsPolyline points(std::vector<std::int32_t>{});
        std::int32_t elevation = 0;
        EXPECT_TRUE(points.pointAtDistance(&line, distance, nullptr, point, direction, elevation));
    };
    // The ends of each arc are 100 m apart. The smaller the bulge, the farther away is the arc's centre, but the result
    // must remain exact.
    for (const double bulge : {1.0, 1e-8, -1e-10, 1e-13, 1e-16, 1e-20}) {
        // With the bulge 1, the arc is a semicircle of radius 50 below its chord, so its middle is
        // at (50, -50). For the other bulges, the middle is at most 1e-8 * 50 = 5e-7 m from the
        // chord, within the tolerance, so the chord's values serve as the expected result.
        const double length = bulge == 1 ? 50 * pi : 100;
        const OxGePoint3d middle(50, bulge == 1 ? -50 : 0, 0);
        cases.push_back({"bulge 1e" + std::to_string(std::lround(std::log10(std::abs(bulge)))),
                         [=](const Place& place, Points& found) {
                             OxDbPolyline arc;
                             arc.addVertexAt(0, {0, 0}, bulge);
                             arc.addVertexAt(1, {100, 0});
                             arc.transformBy(place.matrix);
                             OxGePoint3d point;
                             OxGeVector3d direction;
                             // The curve's own method and the extension must agree, so both add
                             // the same point.
                             EXPECT_EQ(arc.getPointAtDist(length / 2 * place.scale, point), Quarn::eOk);
                             found.append(point);
                             along(arc, length / 2 * place.scale, point, direction);
                             found.append(point);
                         },
                         {middle, middle}});
    }
    for (const double x : {50, 70})
        cases.push_back({"a vertex, in the direction of the segment before it",
                         [=](const Place& place, Points& found) {
                             OxDbPolyline line;
                             // The vertex at x / 3 makes the distance a sum of two rounded
                             // lengths. The sum may be slightly above or below x, but the result
                             // must not switch to the next segment.
                             for (const OxGePoint2d& vertex : {OxGePoint2d(0, 0), {x / 3, 0}, {x, 0}, {x, 50}})
                                 line.addVertexAt(line.numVerts(), vertex);
                             line.transformBy(place.matrix);
                             OxGePoint3d point;
                             OxGeVector3d direction;
                             along(line, x * place.scale, point, direction);
                             // Adds the direction to the point, so that one comparison checks
                             // both. The segment before the vertex gives (x + 1, 0), while the one
                             // after it would give (x, 1).
                             found.append(point + direction * place.scale);
                         },
                         {{x + 1, 0, 0}}});
    cases.push_back({"just before a circle's start",
                     [](const Place& place, Points& found) {
                         const OxDbCircle circle(place.at(7, 7), up, 50 * place.scale);
                         OxGePoint3d point;
                         circle.getStartPoint(point);
                         // Moves the point by the smallest possible step. Its distance must be
                         // about 0, not the whole circumference of about 314 m. The initial value
                         // -1 would show up if the call set no distance.
                         point.y = std::nextafter(point.y, -INFINITY);
                         double distance = -1;
                         EXPECT_EQ(circle.getDistAtPoint(point, distance), Quarn::eOk);
                         found.append(place.at(distance / place.scale, 0));
                     },
                     {{0, 0, 0}}});
    expectSameAnswers(cases);
}

// Two lines meet in a corner, 100 m after the start of the first line. The arc that rounds the corner touches each line
// 40 m from the corner.
TEST(AtEveryScale, FreeArcsRoundCorners) {
    std::vector<Case> cases;
    for (const double turn : {0.01, 0.3, -0.3, 1.5, -1.5, 2.8})
        for (const double part : {0.0, 0.2, 0.5, 0.9, 1.0}) {
            // An arc touches both lines at the distance radius * tan(turn / 2) from the corner,
            // and this distance is 40. For a turn of 0.3, the radius is about 264.7.
            const double radius = 40 / std::tan(turn / 2);  // negative if the arc turns right
            const auto onArc = [&](double angle) {
                // The centre is at (60, radius), directly beside the first touching point, since
                // 100 - 40 = 60. With a turn to the right, the angle and the radius are both
                // negative, so x still increases and y becomes negative.
                return OxGePoint3d(60 + radius * std::sin(angle), radius * (1 - std::cos(angle)), 0);
            };
            // The point through which the arc must pass moves from the first touching point (part
            // 0) to the second one (part 1). The resulting arc must be the same for each of them.
            const OxGePoint3d pass = onArc(part * turn), start = onArc(0), end = onArc(turn), middle = onArc(turn / 2);
            cases.push_back({"turn " + std::to_string(turn) + ", " + std::to_string(part),
                             [=](const Place& place, Points& found) {
                                 const auto flat = [&](double x, double y) { return place.flat(x, y); };
                                 const GmLine incoming(flat(0, 0), flat(100, 0)),
                                     outgoing(flat(100, 0), flat(100 + 90 * std::cos(turn), 90 * std::sin(turn)));
                                 const OxGePoint2d point = flat(pass.x, pass.y);
                                 VyreCircularArc arc;
                                 // If there is no solution, `found` stays empty, and the
                                 // comparison with three expected points fails.
                                 if (!solveFreeArc(&incoming, &outgoing, &point, arc)) return;
                                 const OxGeVector2d chord = arc.end() - arc.start();
                                 // The middle of an arc is beside the middle of its chord, at the
                                 // distance bulge * chord / 2. A positive bulge puts it on the
                                 // right side: for the chord (100, 0) and the bulge 1, it is (50,
                                 // -50).
                                 const OxGePoint2d half =
                                     arc.start() + chord / 2 - chord.perpVector() * (arc.bulge() / 2);
                                 for (const OxGePoint2d& p : {arc.start(), half, arc.end()})
                                     found.append({p.x, p.y, place.at(0, 0).z});
                             },
                             {start, middle, end}});
        }
    expectSameAnswers(cases);
}

TEST(AtEveryScale, ConstraintsFollowTheCursor) {
    using Curves = VyreGripConstrainToCompositeCurve::Curves;
    // Accepts temporary constraints as well as named ones. The input point must be set before
    // `constrainPoint`, which calculates from it.
    const auto drag = [](auto&& constraint, const OxGePoint3d& cursor, Points& found) {
        constraint.setInputPoint(cursor);
        OxGePoint3d point;
        EXPECT_EQ(constraint.constrainPoint(point), Quarn::eOk);
        found.append(point);
    };
    struct Grip : VyreGrip {
        explicit Grip(const OxGePoint3d& point) { setGripPoint(point); }
    };
    // A chain of three curves: a line, a quarter of a circle, and a line that is only 20 cm long.
    const auto chain = [](const Place& place) {
        // The quarter circle has its centre at (50, 10) and leads from (50, 0) to (60, 10), where
        // the last line continues in its direction.
        Curves curves;
        curves[0] = std::make_unique<OxGeLineSeg3d>(place.at(0, 0), place.at(50, 0));
        curves[1] = std::make_unique<OxGeCircArc3d>(place.at(50, 0), place.way(0, 10) * place.scale, up, pi / 2);
        curves[2] = std::make_unique<OxGeLineSeg3d>(place.at(60, 10), place.at(60, 10.2));
        return curves;
    };
    const auto alongChain = [&](const OxGePoint3d& from, const OxGePoint3d& cursor) {
        // `drag` and `chain` are held by reference, which works because the cases run before the
        // test returns. The two points are copied, since they are parameters of a call that has
        // ended by then.
        return [&, from, cursor](const Place& place, Points& found) {
            Grip grip(place.matrix * from);
            drag(VyreGripConstrainToCompositeCurve(&grip, chain(place), place.matrix, true, true),
                 place.matrix * cursor, found);
        };
    };
    // Half the chord is 50 and the radius 60, so half of the arc's angle is asin(50 / 60), and
    // half of that again is the quarter angle needed for the bulge. The result is about 0.537.
    const double bulge = std::tan(std::asin(50.0 / 60) / 2);
    expectSameAnswers({
        {"arcs of a radius and through a point",
         [&](const Place& place, Points& found) {
             OxGePoint2d start = place.flat(0, 0), end = place.flat(100, 0);
             double made = 0;
             EXPECT_TRUE(VyrePGRadiusConstraint(60 * place.scale, false).arcBulge(start, end, made));
             // A bulge has no unit. It is stored as the x coordinate of a point only so that the
             // common comparison can check it; placing the point and transforming it back cancel
             // out.
             found.append(place.at(made, 0));
             // The middle of the same arc is about 26.8 m below the chord, so this point must lead
             // to the same bulge as the radius.
             EXPECT_TRUE(VyrePGPassPtConstraint(place.flat(50, -50 * bulge)).arcBulge(start, end, made));
             found.append(place.at(made, 0));
         },
         {{bulge, 0, 0}, {bulge, 0, 0}}},
        {"chain, on it", alongChain({20, 0, 0}, {30, 4, 0}), {{30, 0, 0}}},
        {"chain, beyond its end", alongChain({20, 0, 0}, {61, 45, 0}), {{60, 45, 0}}},
        {"chain, beyond its start", alongChain({20, 0, 0}, {-30, 2, 0}), {{-30, 0, 0}}},
        {"chain, from beyond its end", alongChain({60, 40, 0}, {61, 41, 0}), {{60, 41, 0}}},
        {"chain, red at its end",
         [&](const Place& place, Points& found) {
             Grip grip(place.at(20, 0));
             Curves curves;
             curves[0] = std::make_unique<OxGeLineSeg3d>(place.at(0, 0), place.at(50, 0));
             // After a sixth of a circle, the arc ends at a height of 481 * (1 - 0.5) = 240.5. The
             // cursor at (600, 600) is beyond this end, and the grip stops there.
             curves[1] = std::make_unique<OxGeCircArc3d>(place.at(50, 0), place.way(0, 481) * place.scale, up, pi / 3);
             VyreGripConstrainToCompositeCurve constraint(&grip, std::move(curves), place.matrix, false, false);
             drag(constraint, place.at(600, 600), found);
             // Drawing compares the grip's current point with the end of the chain. The rounded
             // point must be recognized as the end at each scale, or the red mark is missing.
             grip.setCurrentPoint(found.last());
             OxGiRecorder sink;
             KivStreamOxGi stream(&sink.viewportDraw(), nullptr);
             constraint.draw(stream);
             EXPECT_NE(sink.toText().find("color 1"), std::string::npos) << place.scale;
         },
         {{50 + 481 * std::sin(pi / 3), 240.5, 0}}},
        {"line",
         [&](const Place& place, Points& found) {
             Grip grip(place.at(10, 0));
             drag(VyreGripConstrainToLine(&grip, place.way(1, 0), up), place.at(20, 3, 4), found);
         },
         {{20, 0, 0}}},
        {"segment",
         [&](const Place& place, Points& found) {
             Grip grip(place.at(10, 0));
             // Creates a new constraint for each drag, so no state of the first drag can affect
             // the second. The second cursor, at 60, is beyond the end at 50, so the grip returns
             // to its start at 10.
             const auto constraint = [&] {
                 return VyreGripConstrainToLineSegment(&grip, place.at(0, 0), place.at(50, 0), up);
             };
             drag(constraint(), place.at(20, 3, 4), found);
             drag(constraint(), place.at(60, 3), found);
         },
         {{20, 0, 0}, {10, 0, 0}}},
        {"ray",
         [&](const Place& place, Points& found) {
             Grip grip(place.at(10, 0));
             drag(VyreGripConstrainToLineRay(&grip, place.at(0, 0), place.way(1, 0), up), place.at(900, 3, 4), found);
         },
         {{900, 0, 0}}},
        {"circle",
         [&](const Place& place, Points& found) {
             Grip grip(place.at(10, 0));
             drag(VyreGripConstrainToCircle(&grip, place.at(0, 0), up), place.at(0, 30, 4), found);
         },
         {{0, 10, 0}}},
        {"arc",
         [&](const Place& place, Points& found) {
             Grip grip(place.at(10, 0));
             const auto arc = [&] {
                 return VyreGripConstrainToCircleSegment(&grip, place.at(10, 0), place.at(6, 8), place.at(0, 10));
             };
             // The cursor (16, 12) is 20 m from the centre, twice the radius, so the grip moves to
             // (8, 6). The next cursor is past the arc's end, and the grip stops at (0, 10).
             drag(arc(), place.at(16, 12), found);
             drag(arc(), place.at(-5, 12), found);
         },
         {{8, 6, 0}, {0, 10, 0}}},
    });
}

class DimensionsAtEveryScale : public DrawingTest {
protected:
    // Returns a calculation that drags a grip from (30, 40, 0) to `to` and types values into its dimensions. The result
    // is a point of each dimension line, followed by the position of the grip.
    auto position(const OxGePoint3d& to, std::vector<double> typed = {}, int order = 0) const {
        return [=, this](const Place& place, Points& found) {
            OxDbDimRecords kept;
            // Collects dimension records in `kept` while it exists. It is declared after `kept`
            // and is therefore destroyed first.
            const OxDbDimRecords::Collecting collecting(kept);
            OxArray<OxDbDimData*> records;
            std::vector<KivValueHandlerPtr> handlers;
            for (int i = 0; i < 3; ++i) handlers.push_back(std::make_shared<KivValueHandler>());
            VyreGrip grip(place.at(30, 40), *OpenedObject<OxDbLine>(owner));
            grip.setDimensions(std::make_unique<Vyre_GripDimensionsPosition>(
                &grip, handlers[0], handlers[1], handlers[2], place.at(0, 0), place.way(1, 0), place.way(0, 1), up, up,
                2 * place.scale, order));
            // The order matters: the drag begins, the records of the dimensions are fetched, the
            // grip moves, and then values are typed. Typed values thus replace coordinates of the
            // dragged position, in the order x, y, z.
            grip.beginDrag(false);
            grip.hostRecord()->hotGripDimension(grip.hostRecord(), owner, 0, records);
            EXPECT_EQ(grip.dragTo(place.matrix * to), Quarn::eOk);
            for (std::size_t i = 0; i < typed.size(); ++i) handlers[i]->valueTyped(typed[i] * place.scale);
            for (const OxDbDimData* const record : records)
                found.append(dynamic_cast<const OxDbAlignedDimension&>(*record->dimension).dimLinePoint());
            found.append(grip.currentPoint());
        };
    }

    const OxDbObjectId owner = add(new OxDbLine);
};

TEST_F(DimensionsAtEveryScale, KeepTheirSideAndTypedValues) {
    // Each dimension line is 2 m from what it measures. For the grip at (20, 50, 3), the line for
    // x is at y = -2, away from the grip, and the line for y is at x = 20 + 2 = 22. For negative
    // coordinates, the sides are reversed. A coordinate of 0 counts as positive.
    std::vector<Case> cases{
        {"dragged", position({20, 50, 3}), {{0, -2, 0}, {22, 0, 0}, {22, 50, 0}, {20, 50, 3}}},
        {"a short way back",
         position({-0.3, -0.02, 0.1}),
         {{0, 2, 0}, {-2.3, 0, 0}, {-2.3, -0.02, 0}, {-0.3, -0.02, 0.1}}},
        {"along X", position({20, 0, 0}), {{0, -2, 0}, {22, 0, 0}, {22, 0, 0}, {20, 0, 0}}},
        {"along Y", position({0, 20, 0}), {{0, -2, 0}, {2, 0, 0}, {2, 20, 0}, {0, 20, 0}}},
        {"typed where it was 0", position({20, 0, 0}, {20, 5, 3}), {{0, -2, 0}, {22, 0, 0}, {22, 5, 0}, {20, 5, 3}}},
    };
    for (const double x : {0.7, 7.7, 33.3, 1234.567})
        for (const double y : {0.9, 44.4})
            cases.push_back(
                {"typed", position({20, 50, 3}, {x, y, 1.1}), {{0, -2, 0}, {x + 2, 0, 0}, {x + 2, y, 0}, {x, y, 1.1}}});
    expectSameAnswers(cases);
}

// A typed angle is measured from the first point towards the side on which the grip is. If the grip is in the same
// direction from the centre as the first point, or in the opposite direction, it is on neither side. The angle is then
// measured counter-clockwise.
TEST_F(DimensionsAtEveryScale, MeasureForwardsIfTheGripIsOnNeitherSide) {
    // The angle is in radians, so unlike a length it is not multiplied by the scale.
    const auto typed = [&](const OxGePoint3d& from, double angle) {
        return [=, this](const Place& place, Points& found) {
            OxDbDimRecords kept;
            const OxDbDimRecords::Collecting collecting(kept);
            OxArray<OxDbDimData*> records;
            const auto handler = std::make_shared<KivValueHandler>();
            VyreGrip grip(place.at(0, 50), *OpenedObject<OxDbLine>(owner));
            auto dimensions = std::make_unique<VyreGripDimensionsAngle>(
                &grip, handler, place.at(50, 0), place.at(30, 40), place.at(0, 0), up, 0, place.scale, std::uint16_t{0},
                std::uint16_t{VyreGripDimensionsAngle::kEditable});
            dimensions->setPlaneTest(true);
            grip.setDimensions(std::move(dimensions));
            grip.beginDrag(false);
            grip.hostRecord()->hotGripDimension(grip.hostRecord(), owner, 0, records);
            EXPECT_EQ(grip.dragTo(place.matrix * from), Quarn::eOk);
            // The side comes from the position to which the grip was dragged, so the value is
            // typed after `dragTo`. The grip ends 50 m from the centre, even if it was dragged to
            // a distance of 20. Below the x axis, an angle of 1 is measured clockwise and leads to
            // about (27.0, -42.1).
            EXPECT_EQ(handler->valueTyped(angle), Quarn::eOk);
            found.append(grip.currentPoint());
        };
    };
    expectSameAnswers({{"from 0", typed({20, 0, 0}, 1), {{50 * std::cos(1), 50 * std::sin(1), 0}}},
                       {"from half a turn", typed({-20, 0, 0}, 1), {{50 * std::cos(1), 50 * std::sin(1), 0}}},
                       {"from the other side", typed({0, -50, 0}, 1), {{50 * std::cos(1), -50 * std::sin(1), 0}}}});
}

TEST(AtEveryScale, ArcDimensionsShowTheTypedLength) {
    // Derives from the dimension to set the protected member that makes it show a length instead
    // of an angle. The three points form a semicircle of radius 50, so the length is 50 * pi.
    struct ArcLength : VyreEditDimensionAngle {
        explicit ArcLength(const Place& place)
            : VyreEditDimensionAngle(place.at(50, 0), place.at(0, 50), place.at(-50, 0), place.at(0, 0), kOutward, up,
                                     0, nullptr, {}, false) {
            isArcLength_ = true;
        }
    };
    const auto shows = [](double length) {
        return [=](const Place& place, Points& found) {
            OxDbDimRecords kept;
            const OxDbDimRecords::Collecting collecting(kept);
            ArcLength dimension(place);
            dimension.createDimData();
            // The answer is yes or no, so a point at the origin stands for yes and an empty list
            // for no.
            if (dimension.showsValue(length * place.scale)) found.append(place.at(0, 0));
        };
    };
    // One millimetre is 1e-6 drawing units at the scale 0.001 but 1000 units at the scale 1e6. The
    // two cases together demand the same precision in metres at each scale.
    expectSameAnswers({{"its length", shows(50 * pi), {{0, 0, 0}}}, {"1 mm more", shows(50 * pi + 0.001), {}}});
}
