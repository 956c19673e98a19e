#pragma once

#include <vector>

#include "geometry/OxGePoint2d.h"

// A function that maps points of a plane to other points, for example from one coordinate system to another.
class VyrePointMapping {
public:
    // Replaces the point by its image. Returns false if it has none; then the point itself is used as its image.
    virtual bool map(OxGePoint2d& point) = 0;

protected:
    ~VyrePointMapping() = default;
};

// Points in a rectangle with their images under a mapping. They are so close together that the images of all other
// points can be interpolated.
//
// The constructor does all the work. It triangulates the points that it has so far, and looks for the triangle with the
// largest circumscribed circle. If interpolation is inaccurate at the centre of that circle, the centre is added to the
// points, and the search continues. If interpolation is accurate there, the search ends. So a mapping that happens to
// be linear around one of these centres gets few points.
class VyreObservationMesh {
public:
    // If `mapping` is null, each point is its own image.
    VyreObservationMesh(double minX, double minY, double maxX, double maxY, VyrePointMapping* mapping);
    virtual ~VyreObservationMesh() = default;

    struct Point {
        double x, y;  // the position
        double u, v;  // the image
    };
    // Returns the points in the order in which they were added. The first four are the corners of the rectangle. The
    // fourth corner is slightly above the rectangle, so that the four corners aren't all on one circle.
    void getPoints(std::vector<Point>& points) const { points = points_; }

    // Returns whether the search ended because the mesh has reached its maximum of 10,000 points.
    bool isFull() const { return full_; }

private:
    std::vector<Point> points_;
    bool full_ = false;
};
