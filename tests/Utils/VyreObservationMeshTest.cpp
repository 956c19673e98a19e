/*
 * Builds meshes that approximate a point mapping by interpolation, and checks how many points they
 * need. Each mesh starts with four corners and calls the mapping while it is constructed. If
 * interpolating between corners is already exact, or no mapping is usable, it stops there;
 * otherwise it adds points until it is accurate or full. The small Mapping adapter lets each test
 * supply the mapping as a lambda.
 */
#include "Utils/VyreObservationMesh.h"

#include <gtest/gtest.h>

#include <cmath>
#include <functional>

namespace {

class Mapping : public VyrePointMapping {
public:
    using Function = std::function<bool(OxGePoint2d&)>;
    explicit Mapping(Function function) : function_(std::move(function)) {}
    bool map(OxGePoint2d& point) override { return function_(point); }

private:
    Function function_;
};

std::vector<VyreObservationMesh::Point> pointsOf(const VyreObservationMesh& mesh) {
    // Starts with seven elements to show that getPoints replaces the old content and size.
    std::vector<VyreObservationMesh::Point> points(7);
    mesh.getPoints(points);
    return points;
}

}  // namespace

TEST(VyreObservationMesh, HasOnlyCornersIfInterpolationIsExact) {
    Mapping straight([](OxGePoint2d& p) {
        p = {2 * p.x - p.y + 5, p.y / 3};
        return true;
    });
    Mapping nowhere([](OxGePoint2d& p) {
        // Overwrites the point before reporting failure. The mesh must ignore this value and keep
        // the original coordinates.
        p = {7, 7};
        return false;
    });
    for (VyrePointMapping* mapping :
         {static_cast<VyrePointMapping*>(nullptr), static_cast<VyrePointMapping*>(&straight),
          static_cast<VyrePointMapping*>(&nowhere)}) {
        const VyreObservationMesh mesh(0, 0, 10, 10, mapping);
        const auto points = pointsOf(mesh);
        ASSERT_EQ(points.size(), 4u);
        EXPECT_EQ(points[2].x, 10);
        // The fourth corner is raised by a thousandth of the height, from 10 to 10.01, so the four
        // corners don't lie on one circle.
        EXPECT_EQ(points[3].y, 10.01);
        // At the corner (10, 10), the linear mapping gives 2 * 10 - 10 + 5 = 15. Without a usable
        // mapping, u equals x.
        EXPECT_EQ(points[2].u, mapping == &straight ? 15 : 10);
        EXPECT_FALSE(mesh.isFull());
    }
}

TEST(VyreObservationMesh, AddsPointsUntilInterpolationIsAccurate) {
    // With a slightly curved mapping, the search ends early. With a strongly curved one, it fills the mesh.
    for (const auto& [bend, full] : {std::pair{1e-5, false}, {1.0, true}}) {
        Mapping curved([bend = bend](OxGePoint2d& p) {
            p = {p.x + bend * std::exp(p.x / 3 + p.y / 5), p.y + bend * std::exp(p.y / 4)};
            return true;
        });
        const VyreObservationMesh mesh(0, 0, 10, 8, &curved);
        const auto points = pointsOf(mesh);
        EXPECT_EQ(mesh.isFull(), full);
        ASSERT_GT(points.size(), 4u);
        // A full mesh has exactly 10000 points, corners included.
        EXPECT_EQ(points.size() == 10000, full);
        // The first new point is the centre of the larger one of the first two circles.
        EXPECT_NEAR(points[4].x, 4.9968, 1e-9);
        EXPECT_NEAR(points[4].y, 4.004, 1e-9);
        for (const auto& point : points) {
            OxGePoint2d image(point.x, point.y);
            curved.map(image);
            // Compared exactly, since stored images must come from the mapping itself and not from
            // interpolation.
            EXPECT_EQ(point.u, image.x);
            EXPECT_EQ(point.v, image.y);
        }
    }
}
