#include "grips/FreeArcSolver.h"

#include <optional>

#include "geometry/Reach.h"
#include "geometry/VyreGeUtils.h"

namespace {

struct Circle {
    OxGePoint2d center;
    double radius;  // negative if the circle is to the left of the lines
};
struct Candidates {
    Circle first, second;
};

// Finds the circles that pass through a point and are tangent to two lines.
//
// If a circle is tangent to both lines, its centre is on a certain line through the corner where the two lines meet.
// The distance between the centre and the corner is proportional to the radius. As the circle must also pass through
// the point, this results in a quadratic equation for the radius. All lengths are divided by the distance from the
// point to the corner, so that the drawing's unit doesn't affect the result.
std::optional<Candidates> circlesThroughPointTangentToLines(const VyreGmLinearCurve& line1,
                                                            const VyreGmLinearCurve& line2, const OxGePoint2d& point) {
    const OxGeVector2d way1 = line1.direction(), way2 = line2.direction();
    const double turn = way1.crossProduct(way2), reach = reachAt({point.x, point.y, 0}, OxGeContext::gTol);
    // Because of rounding errors, even parallel lines seem to meet in a corner, far away. Treat such lines as parallel.
    if (std::abs(turn) * std::min(line1.length(), line2.length()) <= reach) return std::nullopt;

    const double beside1 = (line1.startPoint() - point).crossProduct(way1),
                 beside2 = (line2.startPoint() - point).crossProduct(way2);
    const OxGeVector2d toCorner = (way1 * beside2 - way2 * beside1) / turn, perRadius = (way2 - way1) / turn;
    const double unit = toCorner.length();
    if (unit <= reach) return std::nullopt;

    // Solve a r² - 2 b r + 1 = 0 for the radius r, where a is the square of the tangent of half the angle between the
    // lines. If the point is on one of the lines, both solutions are the same circle. If the point is to the left of
    // one line and to the right of the other, there is no solution.
    const double ends = (way1 + way2).lengthSqrd(), a = (way2 - way1).lengthSqrd() / ends;
    const double b = toCorner.dotProduct(perRadius) / unit;
    const bool isOnLine = std::min(std::abs(beside1), std::abs(beside2)) <= reach;
    const double square = isOnLine ? 0 : 4 * beside1 * beside2 / (unit * unit * ends);
    if (square < 0) return std::nullopt;
    const double root = std::sqrt(square);
    const auto circle = [&](double radius) { return Circle{point + toCorner - perRadius * radius, radius}; };
    return Candidates{circle(unit * (b + root) / a), circle(unit * (b - root) / a)};
}

bool isSame(const Circle& a, const Circle& b) {
    const OxGeTol& tolerance = OxGeContext::gTol;
    return VyreGeUtils::fuzzyEqual(a.radius, b.radius, tolerance) &&
           VyreGeUtils::fuzzyEqual(a.center, b.center, tolerance);
}

}  // namespace

bool solveFreeArc(const VyreGmLinearCurve* incoming, const VyreGmLinearCurve* outgoing, const OxGePoint2d* passPoint,
                  VyreCircularArc& arc, bool skipChecks) {
    if (!incoming || !outgoing || !passPoint) return false;
    const OxGeVector2d way1 = incoming->direction(), way2 = outgoing->direction();
    // The arc turns to the side of the first line on which the point is. If the point is on the first line itself, the
    // arc turns to the same side as the second line.
    const double side = way1.crossProduct(*passPoint - incoming->startPoint());
    const bool isOnLine = std::abs(side) <= reachAt({passPoint->x, passPoint->y, 0}, OxGeContext::gTol);
    const bool isClockwise = (isOnLine ? way1.crossProduct(way2) : side) < 0;

    const auto candidates = circlesThroughPointTangentToLines(*incoming, *outgoing, *passPoint);
    if (!candidates) return false;
    const double outward = isClockwise ? 1 : -1;
    const OxGeVector2d toLine1 = way1.perpVector() * outward, toLine2 = way2.perpVector() * outward;
    OxGePoint2d start, end;
    // Sets `start` and `end` to the points where the circle touches the lines. Returns whether the path from `start`
    // through the given point to `end` turns in the expected direction.
    const auto fits = [&](const Circle& circle) {
        start = circle.center + toLine1 * std::abs(circle.radius);
        end = circle.center + toLine2 * std::abs(circle.radius);
        return (VyreGeUtils::threePointDirection(start, *passPoint, end) == 0) == isClockwise;
    };
    const Circle* chosen = &candidates->first;
    if (!fits(*chosen) && !isSame(candidates->first, candidates->second)) {
        chosen = &candidates->second;
        if (!fits(*chosen)) return false;
    }

    if (!skipChecks) {
        const OxGeVector2d toStart = start - incoming->startPoint(), fromEnd = outgoing->endPoint() - end;
        if (!toStart.normal().isEqualTo(way1, computedDirectionTol) ||
            !fromEnd.normal().isEqualTo(way2, computedDirectionTol))
            return false;
    }
    return arc.setCentre(start, end, chosen->center, isClockwise);
}
