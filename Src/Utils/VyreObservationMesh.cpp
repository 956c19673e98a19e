#include "Utils/VyreObservationMesh.h"

#include <algorithm>
#include <array>
#include <cstdint>

namespace {

using Point = VyreObservationMesh::Point;

constexpr std::size_t mostPoints = 10000;
constexpr double squaredAccuracy = 1e-10;

// A triangle with counter-clockwise corners, and its circumscribed circle. If the corners are on a straight line, the
// radius is 0.
struct Triangle {
    std::array<std::int32_t, 3> corners;
    OxGePoint2d centre;
    double squaredRadius;
};

// A Delaunay triangulation to which points are added one by one.
class Triangulation {
public:
    Triangulation(const OxGePoint2d& low, const OxGePoint2d& high, VyrePointMapping* mapping)
        : low_(low), high_(high), mapping_(mapping) {
        for (const OxGePoint2d& corner : {low, {high.x, low.y}, high, {low.x, high.y + 0.001 * (high.y - low.y)}})
            addPoint(corner, imageOf(corner));
        triangles_ = {triangle(0, 1, 2), triangle(2, 3, 0)};
    }

    // Adds a point where interpolation is inaccurate. Returns false if the mesh is fine enough or full.
    bool refine() {
        const Triangle* largest = nullptr;
        for (const Triangle& t : triangles_)
            if (t.squaredRadius > (largest ? largest->squaredRadius : 0) && isInside(t.centre)) largest = &t;
        return insert(largest ? largest->centre : OxGePoint2d());
    }

    bool isFull() const { return points.size() >= mostPoints; }

    std::vector<Point> points;

private:
    OxGePoint2d imageOf(OxGePoint2d point) const {
        OxGePoint2d image = point;
        return mapping_ && mapping_->map(image) ? image : point;
    }
    void addPoint(const OxGePoint2d& point, const OxGePoint2d& image) {
        points.push_back({point.x, point.y, image.x, image.y});
    }
    bool isInside(const OxGePoint2d& at) const {
        return at.x >= low_.x && at.x <= high_.x && at.y >= low_.y && at.y <= high_.y;
    }
    OxGePoint2d cornerOf(const Triangle& triangle, int corner) const {
        const Point& point = points[triangle.corners[corner]];
        return {point.x, point.y};
    }

    Triangle triangle(std::int32_t first, std::int32_t second, std::int32_t third) const {
        Triangle made{{first, second, third}, {}, 0};
        const OxGePoint2d p = made.centre = cornerOf(made, 0);
        const OxGeVector2d b = cornerOf(made, 1) - p, c = cornerOf(made, 2) - p;
        const double area = (c.y * b.x - c.x * b.y) / 2;
        if (area == 0) return made;
        const double factor = 0.25 / area, bb = b.lengthSqrd(), cc = c.lengthSqrd();
        made.centre = p + OxGeVector2d(bb * c.y - cc * b.y, cc * b.x - bb * c.x) * factor;
        made.squaredRadius = (p - made.centre).lengthSqrd();
        return made;
    }

    bool insert(const OxGePoint2d point) {
        if (isFull()) return false;
        // The triangles whose circles contain the point. They are replaced by triangles that connect each edge of their
        // common boundary with the point.
        std::vector<std::size_t> cavity;
        for (std::size_t i = 0; i < triangles_.size(); ++i)
            if ((point - triangles_[i].centre).lengthSqrd() <= triangles_[i].squaredRadius) cavity.push_back(i);
        const auto around = std::ranges::find_if(cavity, [&](std::size_t t) { return contains(triangles_[t], point); });
        if (around == cavity.end() || !mapping_) return false;
        const OxGePoint2d image = imageOf(point);
        if (!((interpolated(triangles_[*around], point) - image).lengthSqrd() > squaredAccuracy)) return false;

        std::vector<std::pair<std::int32_t, std::int32_t>> edges;
        for (const std::size_t t : cavity)
            for (int corner = 0; corner < 3; ++corner)
                edges.emplace_back(triangles_[t].corners[corner], triangles_[t].corners[(corner + 1) % 3]);
        auto boundary = edges;
        std::erase_if(boundary,
                      [&](const auto& edge) { return std::ranges::count(edges, std::pair(edge.second, edge.first)); });
        // Normally, the boundary has more edges than the cavity has triangles. Otherwise, there are existing points
        // inside the cavity, which rounding makes indistinguishable from the new point.
        if (boundary.size() < cavity.size()) return false;
        addPoint(point, image);
        for (std::size_t i = 0; i < boundary.size(); ++i) {
            const Triangle made =
                triangle(boundary[i].first, boundary[i].second, static_cast<std::int32_t>(points.size() - 1));
            if (i < cavity.size())
                triangles_[cavity[i]] = made;
            else
                triangles_.push_back(made);
        }
        return true;
    }

    // Returns whether the point is in the triangle. Because of rounding, a point on an edge may seem to be outside.
    // This matters most on the sides of the rectangle, so for edges parallel to an axis, the coordinates are compared
    // directly.
    bool contains(const Triangle& triangle, const OxGePoint2d& q) const {
        int left = 0;
        bool onEdge = false;
        for (int corner = 0; corner < 3; ++corner) {
            const OxGePoint2d a = cornerOf(triangle, corner), b = cornerOf(triangle, (corner + 1) % 3);
            left += (b - a).crossProduct(q - a) >= 0;
            const auto within = [](double start, double value, double end) {
                return (start < value && value < end) || (end < value && value < start);
            };
            onEdge = onEdge || (a.x == b.x && q.x == a.x && within(a.y, q.y, b.y)) ||
                     (a.y == b.y && q.y == a.y && within(a.x, q.x, b.x));
        }
        return left == 3 || left == 0 || (onEdge && triangle.squaredRadius > 0);
    }

    OxGePoint2d interpolated(const Triangle& triangle, const OxGePoint2d& q) const {
        const OxGePoint2d p = cornerOf(triangle, 0);
        const OxGeVector2d b = cornerOf(triangle, 1) - p, c = cornerOf(triangle, 2) - p, r = q - p;
        const double area = b.crossProduct(c);
        const double t = area != 0 ? b.crossProduct(r) / area : 0;
        const double s = b.x != 0 ? (r.x - t * c.x) / b.x : b.y != 0 ? (r.y - t * c.y) / b.y : 0;
        const auto image = [&](int corner) {
            const Point& point = points[triangle.corners[corner]];
            return OxGeVector2d(point.u, point.v);
        };
        return OxGePoint2d() + image(0) * (1 - s - t) + image(1) * s + image(2) * t;
    }

    const OxGePoint2d low_, high_;
    VyrePointMapping* const mapping_;
    std::vector<Triangle> triangles_;
};

}  // namespace

VyreObservationMesh::VyreObservationMesh(double minX, double minY, double maxX, double maxY,
                                         VyrePointMapping* mapping) {
    Triangulation triangulation({minX, minY}, {maxX, maxY}, mapping);
    while (triangulation.refine()) {
    }
    full_ = triangulation.isFull();
    points_ = std::move(triangulation.points);
}
