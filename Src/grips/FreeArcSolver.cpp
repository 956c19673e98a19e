#include "grips/FreeArcSolver.h"

#include <optional>

#include "geometry/VyreGeUtils.h"

namespace {

constexpr double tiny = 1e-10;

bool isTiny(double value) {
    return std::abs(value) <= tiny;
}

struct Circle {
    OxGePoint2d center;
    double radius;  // negative for one to the left of the lines
};
struct Candidates {
    Circle first, second;
};

// The circles through a point that touch two lines.
//
// Seen from the point, the centre of a circle that touches both lines is (E - r F) / D for the radius r: as far from
// each line as its radius. That it also passes the point gives a quadratic equation for r.
std::optional<Candidates> circlesThroughPointTangentToLines(const VyreGmLinearCurve& line1,
                                                            const VyreGmLinearCurve& line2, const OxGePoint2d& point) {
    const OxGeVector2d a1 = line1.startPoint() - point, b1 = line1.endPoint() - point, way1 = b1 - a1;
    const OxGeVector2d a2 = line2.startPoint() - point, b2 = line2.endPoint() - point, way2 = b2 - a2;
    const double c1 = a1.crossProduct(b1), c2 = a2.crossProduct(b2), d = way1.crossProduct(way2);
    const OxGeVector2d e = way1 * c2 - way2 * c1, f = way2 * line1.length() - way1 * line2.length();
    if (isTiny(d)) return std::nullopt;

    double a = f.lengthSqrd() - d * d, b = -2 * e.dotProduct(f), c = e.lengthSqrd();
    if (std::abs(c) > 1) {
        a /= c;
        b /= c;
        c = 1;
    }
    const double discriminant = b * b - 4 * a * c;
    if (!VyreGeUtils::fuzzyGreaterThanEq(discriminant, tiny, OxGeContext::gTol)) return std::nullopt;
    const double root = isTiny(discriminant) ? 0 : std::sqrt(discriminant);
    double r1 = root - b, r2 = -b - root;
    if (!isTiny(a)) {
        r1 *= 0.5 / a;
        r2 *= 0.5 / a;
    } else {
        if (isTiny(c)) return std::nullopt;
        r1 = r2 = -c / b;
    }
    const auto circle = [&](double radius) { return Circle{point + (e - f * radius) / d, radius}; };
    return Candidates{circle(r1), circle(r2)};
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
    const OxGeTol& tolerance = OxGeContext::gTol;
    const OxGeVector2d way1 = incoming->direction(), way2 = outgoing->direction();
    // A point on the first line itself takes its side from the turn between the two.
    const double side = way1.crossProduct(*passPoint - incoming->startPoint());
    const bool isClockwise = side < 0 || (side <= tolerance.equalPoint() && way1.crossProduct(way2) < 0);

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
        if (!toStart.isCodirectionalTo(way1) || !fromEnd.isCodirectionalTo(way2)) return false;
    }
    return arc.setCentre(start, end, chosen->center, isClockwise);
}
