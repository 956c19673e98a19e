#include "Utils/VyreObservationMesh.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <queue>

namespace {

using Point = VyreObservationMesh::Point;

constexpr std::size_t mostPoints = 10000;
constexpr double squaredAccuracy = 1e-10;

// A triangle with counter-clockwise corners. The neighbour with index k is at the edge from corner k to the next
// corner; it is -1 if there is none.
struct Triangle {
    std::array<std::int32_t, 3> corners;
    std::array<std::int32_t, 3> neighbours;
    // The circumscribed circle. If the corners are on a straight line, the radius is 0.
    OxGePoint2d centre = {};
    double squaredRadius = 0;
    std::size_t lastCavity = 0;  // number of the point for which the triangle was last in the cavity
};

constexpr int after(int corner) {
    return (corner + 1) % 3;
}

// A Delaunay triangulation to which points are added one by one.
class Triangulation {
public:
    Triangulation(const OxGePoint2d& low, const OxGePoint2d& high, VyrePointMapping* mapping)
        : low_(low), high_(high), mapping_(mapping) {
        for (const OxGePoint2d& corner : {low, {high.x, low.y}, high, {low.x, high.y + 0.001 * (high.y - low.y)}})
            addPoint(corner, imageOf(corner));
        setTriangle(0, {{0, 1, 2}, {-1, -1, 1}});
        setTriangle(1, {{2, 3, 0}, {-1, -1, 0}});
    }

    // Adds a point where interpolation is inaccurate. Returns false if the mesh is fine enough or full.
    bool refine() {
        const std::int32_t largest = largestTriangle();
        if (largest >= 0) return insert(triangles_[largest].centre, largest);
        const OxGePoint2d origin;
        const auto around = std::ranges::find_if(
            triangles_, [&](const Triangle& t) { return circleHolds(t, origin) && contains(t, origin); });
        return around != triangles_.end() && insert(origin, static_cast<std::int32_t>(around - triangles_.begin()));
    }

    bool isFull() const { return points.size() >= mostPoints; }

    std::vector<Point> points;

private:
    // The edge from a corner of a triangle to the next corner.
    struct Edge {
        std::int32_t triangle;
        int corner;
        bool operator==(const Edge&) const = default;
    };

    // A triangle in the queue. The one with the largest circle comes first; if circles are equal, the one with the
    // lowest index.
    struct Candidate {
        double squaredRadius;
        std::int32_t triangle;
        bool operator<(const Candidate& other) const {
            return squaredRadius != other.squaredRadius ? squaredRadius < other.squaredRadius
                                                        : triangle > other.triangle;
        }
    };

    OxGePoint2d imageOf(OxGePoint2d point) const {
        OxGePoint2d image = point;
        return mapping_ && mapping_->map(image) ? image : point;
    }
    void addPoint(const OxGePoint2d& point, const OxGePoint2d& image) {
        points.push_back({point.x, point.y, image.x, image.y});
    }
    OxGePoint2d cornerOf(const Triangle& triangle, int corner) const {
        const Point& point = points[triangle.corners[corner]];
        return {point.x, point.y};
    }

    void setTriangle(std::int32_t index, Triangle triangle) {
        const OxGePoint2d p = cornerOf(triangle, 0);
        const OxGeVector2d b = cornerOf(triangle, 1) - p, c = cornerOf(triangle, 2) - p;
        const double area = (c.y * b.x - c.x * b.y) / 2;
        triangle.centre = p;
        triangle.squaredRadius = 0;
        if (area != 0) {
            const double factor = 0.25 / area, bb = b.lengthSqrd(), cc = c.lengthSqrd();
            triangle.centre = p + OxGeVector2d(bb * c.y - cc * b.y, cc * b.x - bb * c.x) * factor;
            triangle.squaredRadius = (p - triangle.centre).lengthSqrd();
        }
        if (index == static_cast<std::int32_t>(triangles_.size()))
            triangles_.push_back(triangle);
        else
            triangles_[index] = triangle;

        if (isCandidate(triangle)) candidates_.push({triangle.squaredRadius, index});
    }

    // Returns whether the centre of the triangle's circle may become a point.
    bool isCandidate(const Triangle& triangle) const {
        const OxGePoint2d& at = triangle.centre;
        return triangle.squaredRadius > 0 && at.x >= low_.x && at.x <= high_.x && at.y >= low_.y && at.y <= high_.y;
    }

    // Returns -1 if there is no candidate.
    std::int32_t largestTriangle() {
        for (; !candidates_.empty(); candidates_.pop()) {  // skip candidates that other triangles have replaced
            const auto [squaredRadius, index] = candidates_.top();
            const Triangle& triangle = triangles_[index];
            if (triangle.squaredRadius == squaredRadius && isCandidate(triangle)) return index;
        }
        return -1;
    }

    bool insert(const OxGePoint2d& point, std::int32_t circledBy) {
        if (isFull()) return false;
        const std::vector<std::int32_t> cavity = cavityOf(point, circledBy);
        const auto around =
            std::ranges::find_if(cavity, [&](std::int32_t t) { return contains(triangles_[t], point); });
        if (around == cavity.end() || !mapping_) return false;
        const OxGePoint2d image = imageOf(point);
        if (!((interpolated(triangles_[*around], point) - image).lengthSqrd() > squaredAccuracy)) return false;
        const std::vector<Edge> boundary = boundaryOf(cavity);
        // Normally, the boundary has more edges than the cavity has triangles. Otherwise, there are existing points
        // inside the cavity, which rounding makes indistinguishable from the new point.
        if (boundary.size() < cavity.size()) return false;
        addPoint(point, image);
        fill(cavity, boundary);
        return true;
    }

    // Returns the triangles whose circles contain the point: the cavity. These triangles are connected, so starting
    // from `first`, all of them are found through their neighbours.
    std::vector<std::int32_t> cavityOf(const OxGePoint2d& point, std::int32_t first) {
        std::vector<std::int32_t> cavity{first};
        triangles_[first].lastCavity = points.size();
        for (std::size_t i = 0; i < cavity.size(); ++i)
            for (const std::int32_t neighbour : triangles_[cavity[i]].neighbours)
                if (neighbour >= 0 && !isInCavity(neighbour, points.size()) &&
                    circleHolds(triangles_[neighbour], point)) {
                    triangles_[neighbour].lastCavity = points.size();
                    cavity.push_back(neighbour);
                }
        std::ranges::sort(cavity);
        return cavity;
    }
    bool isInCavity(std::int32_t triangle, std::size_t point) const {
        return triangle >= 0 && triangles_[triangle].lastCavity == point;
    }

    std::vector<Edge> boundaryOf(const std::vector<std::int32_t>& cavity) const {
        std::vector<Edge> boundary;
        for (const std::int32_t triangle : cavity)
            for (int corner = 0; corner < 3; ++corner)
                if (!isInCavity(triangles_[triangle].neighbours[corner], points.size()))
                    boundary.push_back({triangle, corner});
        return boundary;
    }

    // Replaces the triangles of the cavity by triangles that connect each edge of its boundary with the last point.
    void fill(const std::vector<std::int32_t>& cavity, const std::vector<Edge>& boundary) {
        const std::size_t point = points.size() - 1;
        const auto placeOf = [&, count = triangles_.size()](std::size_t i) {
            return static_cast<std::int32_t>(i < cavity.size() ? cavity[i] : count + i - cavity.size());
        };
        std::vector<Triangle> made(boundary.size());
        for (std::size_t i = 0; i < boundary.size(); ++i) {
            const auto [triangle, corner] = boundary[i];
            const Triangle& old = triangles_[triangle];
            const std::size_t next = std::ranges::find(boundary, nextOnBoundary(boundary[i], point)) - boundary.begin();
            made[i].corners = {old.corners[corner], old.corners[after(corner)], static_cast<std::int32_t>(point)};
            made[i].neighbours[0] = old.neighbours[corner];
            made[i].neighbours[1] = placeOf(next);
            made[next].neighbours[2] = placeOf(i);
        }
        for (std::size_t i = 0; i < made.size(); ++i) {
            const auto& [start, end, top] = made[i].corners;
            if (const std::int32_t outside = made[i].neighbours[0]; outside >= 0)
                triangles_[outside].neighbours[cornerAt(outside, end, start)] = placeOf(i);
            setTriangle(placeOf(i), made[i]);
        }
    }

    // Returns the edge of the boundary that begins where `edge` ends. To find it, turns around that corner through the
    // triangles of the cavity.
    Edge nextOnBoundary(Edge edge, std::size_t point) const {
        edge.corner = after(edge.corner);
        while (isInCavity(triangles_[edge.triangle].neighbours[edge.corner], point)) {
            const Triangle& here = triangles_[edge.triangle];
            const std::int32_t there = here.neighbours[edge.corner];
            edge = {there, after(cornerAt(there, here.corners[after(edge.corner)], here.corners[edge.corner]))};
        }
        return edge;
    }

    // Returns the corner of the triangle at which the edge from `start` to `end` begins.
    int cornerAt(std::int32_t triangle, std::int32_t start, std::int32_t end) const {
        const auto& corners = triangles_[triangle].corners;
        for (int corner = 0; corner < 2; ++corner)
            if (corners[corner] == start && corners[after(corner)] == end) return corner;
        return 2;
    }

    static bool circleHolds(const Triangle& triangle, const OxGePoint2d& point) {
        return (point - triangle.centre).lengthSqrd() <= triangle.squaredRadius;
    }

    // Returns whether the point is in the triangle. Because of rounding, a point on an edge may seem to be outside.
    // This matters most on the sides of the rectangle, so for edges parallel to an axis, the coordinates are compared
    // directly.
    bool contains(const Triangle& triangle, const OxGePoint2d& q) const {
        int left = 0;
        bool onEdge = false;
        for (int corner = 0; corner < 3; ++corner) {
            const OxGePoint2d a = cornerOf(triangle, corner), b = cornerOf(triangle, after(corner));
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
    std::priority_queue<Candidate> candidates_;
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
