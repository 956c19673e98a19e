#pragma once

#include <vector>

#include "geometry/OxGePoint2d.h"

// Takes points of a plane to other points, such as from one coordinate system to another.
class VyrePointMapping {
public:
    // Replaces the point, or answers false where it has no image; then the point counts as its own.
    virtual bool map(OxGePoint2d& point) = 0;

protected:
    ~VyrePointMapping() = default;
};

// Points of a rectangle with their images under a mapping, close enough together for what lies between them to be
// interpolated.
//
// All happens while the mesh is made. The points are triangulated, and the centre of the largest circle through the
// corners of a triangle is looked at: where interpolation misses its image, it becomes a point too. The first centre
// where it doesn't ends the search, so a mapping that happens to be straight there gets few points.
class VyreObservationMesh {
public:
    // Without a mapping each point is its own image.
    VyreObservationMesh(double minX, double minY, double maxX, double maxY, VyrePointMapping* mapping);
    virtual ~VyreObservationMesh() = default;

    struct Point {
        double x, y;  // the position
        double u, v;  // its image
    };
    // In the order of insertion. The first four are the corners; the last of them lies a little higher than the
    // rectangle, so that they aren't on one circle.
    void getPoints(std::vector<Point>& points) const { points = points_; }

    // Whether the search ended because a mesh has at most 10,000 points.
    bool isFull() const { return full_; }

private:
    std::vector<Point> points_;
    bool full_ = false;
};
