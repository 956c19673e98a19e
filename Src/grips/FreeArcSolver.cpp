#include "grips/FreeArcSolver.h"

#include <optional>

#include "geometry/Reach.h"
#include "geometry/VyreGeUtils.h"

namespace {

struct Circle {
    OxGePoint2d center;
    double radius;  // negative for one to the left of the lines
};
struct Candidates {
    Circle first, second;
};

// The circles through a point that touch two lines.
//
// The centre of a circle that touches both lines lies on a way from their corner, the further the larger the radius.
// That it also passes the point gives a quadratic equation for the radius. All is counted in distances from the point
// to the corner, so a drawing in any unit gives the same numbers.
std::optional<Candidates> circlesThroughPointTangentToLines(const VyreGmLinearCurve& line1,
                                                            const VyreGmLinearCurve& line2, const OxGePoint2d& point) {
    const OxGeVector2d way1 = line1.direction(), way2 = line2.direction();
    const double turn = way1.crossProduct(way2), reach = reachAt({point.x, point.y, 0}, OxGeContext::gTol);
    // Parallel lines, too, have a corner somewhere that is made of rounding alone.
    if (std::abs(turn) * std::min(line1.length(), line2.length()) <= reach) return std::nullopt;

    const double beside1 = (line1.startPoint() - point).crossProduct(way1),
                 beside2 = (line2.startPoint() - point).crossProduct(way2);
    const OxGeVector2d toCorner = (way1 * beside2 - way2 * beside1) / turn, perRadius = (way2 - way1) / turn;
    const double unit = toCorner.length();
    if (unit <= reach) return std::nullopt;

    // a r² - 2 b r + 1 = 0, where a is the square of the tangent of half the turn. For a point on one of the lines both
    // circles are one; one to the left of one line and to the right of the other has none.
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
    // A point on the first line itself takes its side from the turn between the two.
    const double side = way1.crossProduct(*passPoint - incoming->startPoint());
    const bool isOnLine = std::abs(side) <= reachAt({passPoint->x, passPoint->y, 0}, OxGeContext::gTol);
    const bool isClockwise = (isOnLine ? way1.crossProduct(way2) : side) < 0;

    const auto candidates = circlesThroughPointTangentToLines(*incoming, *outgoing, *passPoint);
    if (!candidates) return false;
    const double outward = isClockwise ? 1 : -1;
    const OxGeVector2d toLine1 = way1.perpVector() * outward, toLine2 = way2.perpVector() * outward;
    OxGePoint2d start, end;
    // Whether the way from one tangent point over the given point to the other turns to that side.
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
        if (!toStart.normal().isEqualTo(way1, sameWay) || !fromEnd.normal().isEqualTo(way2, sameWay)) return false;
    }
    return arc.setCentre(start, end, chosen->center, isClockwise);
}
