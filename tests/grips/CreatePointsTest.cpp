/*
 * Checks the protocol extensions that supply points at a distance along an entity, together with a
 * direction. `pointsOf` looks up the extension of an entity, and `at` asks it for one point and
 * collects the answer in a `Found`. The first test compares points and directions for lines,
 * polylines and arcs. The second checks which kinds each class accepts and then unregisters and
 * registers the extensions, which are global state shared by the tests.
 */
#include "grips/CreatePoints.h"

#include <gtest/gtest.h>

#include <numbers>

#include "database/OxDbArc.h"
#include "database/OxDbBlockReference.h"
#include "database/OxDbLine.h"
#include "database/OxDbMText.h"
#include "database/OxDbPolyline.h"
#include "runtime/OxRxDictionary.h"

namespace {

// The result is dereferenced without a check, so these tests need a registered extension even for
// `OxDbCircle`, which supports no points.
const VyreProtExtCreatePointsBase* pointsOf(const OxDbEntity& entity) {
    return oxrxCast<VyreProtExtCreatePointsBase>(entity.queryX(VyreProtExtCreatePointsBase::desc()));
}

struct Found {
    bool isThere = false;
    OxGePoint3d point;
    OxGeVector3d direction;
};

Found at(const OxDbEntity& entity, double distance) {
    Found found;
    std::int32_t elevation = 0;
    found.isThere =
        pointsOf(entity)->pointAtDistance(&entity, distance, nullptr, found.point, found.direction, elevation);
    return found;
}

struct Polyline : OxDbPolyline {
    Polyline(std::initializer_list<OxGePoint2d> points, bool isClosed, double bulge = 0) {
        // Each vertex gets the same bulge, the tangent of a quarter of the arc's angle. With a
        // bulge of 1, two vertices and a closed outline form a full circle.
        for (const OxGePoint2d& point : points) addVertexAt(numVerts(), point, bulge);
        setClosed(isClosed);
    }
};

}  // namespace

TEST(CreatePoints, FindsPointsAtADistanceAlongEntities) {
    const OxDbLine line({0, 0, 0}, {10, 0, 0});
    const Polyline corner({{0, 0}, {10, 0}, {10, 10}}, false);
    const Polyline square({{0, 0}, {10, 0}, {10, 10}, {0, 10}}, true);
    const Polyline loop({{0, 0}, {10, 0}, {10, 10}, {0, 0}}, false);
    const Polyline doubled({{0, 0}, {0, 0}, {10, 0}, {10, 0}, {10, 10}, {0, 0}}, true);
    const Polyline circle({{10, 0}, {-10, 0}}, true, 1);
    constexpr double pi = std::numbers::pi;
    // The bulge makes a quarter circle that turns right. Its chord is the square root of 200, so
    // its radius is 10 and its length 5 pi.
    const Polyline toTheRight({{0, 0}, {10, -10}}, false, -std::tan(pi / 8));
    // This arc passes angle 0, so its start angle is greater than its end angle.
    const OxDbArc arc({0, 0, 0}, OxGeVector3d::kZAxis, 10, 1.5 * pi, 0.5 * pi);
    // On straight parts the direction has length 1, on arcs the length of the radius, here 10. A
    // distance of -2 extends a line backwards, but -3 on a polyline gives the same point as 3.
    // Beyond the end, a polyline continues straight, even a closed one: `doubled` is 20 +
    // sqrt(200) long, and one unit more lies past its last vertex.
    const struct {
        const OxDbEntity& entity;
        double distance;
        OxGePoint3d point;
        OxGeVector3d direction;
    } cases[] = {
        {line, 4, {4, 0, 0}, {1, 0, 0}},
        {line, -2, {-2, 0, 0}, {1, 0, 0}},
        {corner, 15, {10, 5, 0}, {0, 1, 0}},
        {corner, -3, {3, 0, 0}, {1, 0, 0}},
        {corner, 25, {10, 15, 0}, {0, 1, 0}},
        {square, 15, {10, 5, 0}, {0, 1, 0}},
        {square, 35, {0, 5, 0}, {0, -1, 0}},
        {doubled, 0, {0, 0, 0}, {1, 0, 0}},
        {doubled, 15, {10, 5, 0}, {0, 1, 0}},
        {doubled,
         20 + std::sqrt(200) + 1,
         {-std::sqrt(0.5), -std::sqrt(0.5), 0},
         {-std::sqrt(0.5), -std::sqrt(0.5), 0}},
        {loop, 5, {5, 0, 0}, {1, 0, 0}},
        {circle, 5 * pi, {0, 10, 0}, {-10, 0, 0}},
        {circle, 15 * pi, {0, -10, 0}, {10, 0, 0}},
        {toTheRight, 5 * pi, {10, -10, 0}, {0, -10, 0}},
        {arc, 5 * pi, {10, 0, 0}, {0, 10, 0}},
        {arc, 7.5 * pi, {std::sqrt(50), std::sqrt(50), 0}, {-std::sqrt(50), std::sqrt(50), 0}},
    };
    for (const auto& [entity, distance, point, direction] : cases) {
        const Found found = at(entity, distance);
        EXPECT_TRUE(found.isThere);
        EXPECT_TRUE(found.point.isEqualTo(point, OxGeTol(1e-9)))
            << distance << ": " << found.point.x << ' ' << found.point.y;
        EXPECT_TRUE(found.direction.isEqualTo(direction, OxGeTol(1e-9, 1e-9))) << distance;
    }
    EXPECT_FALSE(at(Polyline({{0, 0}}, false), 1).isThere);
    // Two equal vertices give no direction, so there is no point, just as with a single vertex.
    EXPECT_FALSE(at(Polyline({{0, 0}, {0, 0}}, false), 1).isThere);
    EXPECT_FALSE(at(OxDbCircle(), 1).isThere);
}

TEST(CreatePoints, SupportsDifferentKindsForEachEntityClass) {
    const OxDbLine line;
    const OxDbPoint point;
    const OxDbBlockReference block;
    const OxDbCircle circle;
    const std::tuple<const OxDbEntity*, int, bool> cases[] = {{&line, 0, true},  {&line, 5, false},
                                                              {&point, 5, true}, {&point, 6, false},
                                                              {&block, 6, true}, {&circle, 0, false}};
    for (const auto& [entity, kind, isServed] : cases) EXPECT_EQ(pointsOf(*entity)->isSelectable(kind), isServed);

    unregisterCreatePointsExtensions();
    EXPECT_EQ(oxrxFindOxRxClass(u"VyreProtExtCreatePointsBase"), nullptr);
    EXPECT_EQ(oxrxServiceDictionary()->at(u"VyreProtExtCreatePointsBase"), nullptr);
    // Later lookups need the extensions again. The last check shows that `desc()` finds the newly
    // registered class.
    registerCreatePointsExtensions();
    EXPECT_TRUE(pointsOf(line)->isSelectable(1));
}
