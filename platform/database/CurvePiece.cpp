#include "database/CurvePiece.h"

#include <algorithm>
#include <array>
#include <optional>

#include "geometry/OxGeLine3d.h"
#include "geometry/OxGeRay3d.h"
#include "geometry/Reach.h"

namespace {

// Returns a line that contains all intersections of two circles. If they are in one plane, it is the line through both
// intersections, and otherwise the line in which their planes intersect. Uses the start points, because the centre of a
// very large circle isn't known exactly.
std::optional<OxGeLine3d> commonLine(const OxGeCircArc3d& small, const OxGeCircArc3d& large) {
    const OxGePoint3d start = small.startPoint();
    const OxGeVector3d fromStart = start - large.startPoint();
    const OxGeVector3d way = small.normal().crossProduct(large.normal());
    // The planes are different if the small circle leaves the plane of the large one by more than a rounding error.
    if (way.length() * small.radius() > reachAt(start, OxGeContext::gTol)) {
        const OxGeVector3d across = small.normal().crossProduct(way).normal();
        const double rise = fromStart.dotProduct(large.normal()) / across.dotProduct(large.normal());
        return OxGeLine3d(start - across * rise, way.normal() * small.radius());
    }
    const OxGeVector3d toStart = start - small.centre(), toLargeStart = large.startPoint() - large.centre();
    const OxGeVector3d between = toStart - toLargeStart - fromStart;  // vector from one centre to the other
    const double distance = between.length();
    const double reach = 2 * reachAt(start, OxGeContext::gTol, std::max(usualSize, large.radius()));
    if (distance <= reach || distance > small.radius() + large.radius() + reach) return {};
    // The squared distance of the small circle's start from the large circle's centre, minus the square of the large
    // radius.
    const double power = fromStart.dotProduct(fromStart + toLargeStart * 2);
    return OxGeLine3d(start + between * (power / (2 * distance * distance)),
                      small.normal().crossProduct(between) * (small.radius() / distance));
}

// Returns a test for whether a point is on the arc. The tolerance is doubled, because the point was computed from two
// arcs. If two intersections nearly coincide, one point between them stands for both.
auto passes(const OxGeCircArc3d& arc) {
    return
        [arc](const OxGePoint3d& point) { return arc.closestPointTo(point).distanceTo(point) <= 2 * arc.reach(point); };
}

// Returns whether an arc covers a part of the circle. Any intersections are then only rounding errors.
bool overlapsCircle(const OxGeCircArc3d& arc, const OxGeCircArc3d& circle) {
    const double step = (arc.endAngle() - arc.startAngle()) / 3;
    for (int i = 0; i <= 3; ++i)
        if (!passes(circle)(arc.evalPoint(arc.startAngle() + i * step))) return false;
    return true;
}

// The roots of a cubic polynomial in [0, 1], given by its four Bézier coefficients. Includes points where the
// polynomial only touches 0.
class CubicRoots {
public:
    CubicRoots(const std::array<double, 4>& values, double reach) : v_(values), reach_(reach) {
        // Search between the turning points. Each of these intervals contains at most one root.
        const double a = v_[3] - 3 * v_[2] + 3 * v_[1] - v_[0], b = 2 * (v_[2] - 2 * v_[1] + v_[0]), c = v_[1] - v_[0];
        double first = 1, second = 1;
        if (const double d = b * b - 4 * a * c; d >= 0) {
            const double q = -0.5 * (b + std::copysign(std::sqrt(d), b));
            if (a != 0) first = std::clamp(q / a, 0.0, 1.0);
            if (q != 0) second = std::clamp(c / q, 0.0, 1.0);
        }
        if (first > second) std::swap(first, second);
        search(0, first);
        search(first, second);
        search(second, 1);
    }

    const double* begin() const { return roots_.data(); }
    const double* end() const { return roots_.data() + count_; }

private:
    double at(double t) const {
        const double s = 1 - t;
        return s * s * s * v_[0] + 3 * s * s * t * v_[1] + 3 * s * t * t * v_[2] + t * t * t * v_[3];
    }
    void add(double t) {
        if (count_ == 0 || t - roots_[count_ - 1] > 1e-9) roots_[count_++] = t;
    }
    void search(double low, double high) {
        double atLow = at(low);
        const double atHigh = at(high);
        if (std::abs(atLow) <= reach_) return add(low);
        if (std::abs(atHigh) <= reach_) return add(high);
        if ((atLow > 0) == (atHigh > 0)) return;
        for (int i = 0; i < 60 && high - low > 1e-16; ++i) {
            const double middle = (low + high) / 2, value = at(middle);
            if ((value > 0) == (atLow > 0))
                low = middle, atLow = value;
            else
                high = middle;
        }
        add((low + high) / 2);
    }

    std::array<double, 4> v_;
    double reach_;
    std::array<double, 5> roots_{};
    int count_ = 0;
};

// Appends the intersections of two pieces, as points on the first piece.
struct Meet {
    const OxGeVector3d* sight;
    OxArray<OxGePoint3d>& points;

    Quarn::ErrorStatus operator()(const OxGeLinearEnt3d& a, const OxGeLinearEnt3d& b) const {
        OxGePoint3d point, other;
        if (sight ? a.projIntersectWith(b, *sight, point, other) : a.intersectWith(b, point)) points.append(point);
        return Quarn::eOk;
    }
    Quarn::ErrorStatus operator()(const OxGeCircArc3d& a, const OxGeLinearEnt3d& b) const {
        return arcWithLine(a, b, false);
    }
    Quarn::ErrorStatus operator()(const OxGeLinearEnt3d& a, const OxGeCircArc3d& b) const {
        return arcWithLine(b, a, true);
    }
    Quarn::ErrorStatus operator()(const OxGeCircArc3d& a, const OxGeCircArc3d& b) const {
        OxGeCircArc3d image = b;
        if (sight) {
            // Seen at an angle, a circle is an ellipse. So only arcs in parallel planes can be compared.
            const double steepness = sight->normal().dotProduct(a.normal());
            if (!a.normal().isParallelTo(b.normal()) || std::abs(steepness) <= OxGeContext::gTol.equalVector())
                return Quarn::eNotImplementedYet;
            const double height = (a.startPoint() - b.startPoint()).dotProduct(a.normal());
            image = b.movedBy(sight->normal() * (height / steepness));
        }
        const bool isSmaller = a.radius() <= image.radius();
        const OxGeCircArc3d &small = isSmaller ? a : image, &large = isSmaller ? image : a;
        const auto line = commonLine(small, large);
        if (!line) return Quarn::eOk;
        const int before = points.length();
        // If the line only touches a circle, rounding errors make the point inexact. Then use the other circle.
        for (const auto& [on, other] : {std::pair(&small, &large), {&large, &small}}) {
            int count = 0;
            OxGePoint3d found[2];
            on->fullCircle().intersectWith(*line, count, found[0], found[1]);
            for (int i = 0; i < count; ++i)
                if (on->adjustToMeeting(found[i], other->endNear(found[i]), passes(other->fullCircle()),
                                        passes(*other)))
                    points.append(a.closestPointTo(found[i]));
            if (points.length() > before) break;
        }
        if (points.length() > before && overlapsCircle(small, large.fullCircle())) points.setLogicalLength(before);
        return Quarn::eOk;
    }
    Quarn::ErrorStatus operator()(const CubicPiece& a, const OxGeLinearEnt3d& b) const {
        return cubicWithLine(a, b, false);
    }
    Quarn::ErrorStatus operator()(const OxGeLinearEnt3d& a, const CubicPiece& b) const {
        return cubicWithLine(b, a, true);
    }
    template <class A, class B>
    Quarn::ErrorStatus operator()(const A&, const B&) const {
        return Quarn::eNotImplementedYet;
    }

private:
    Quarn::ErrorStatus arcWithLine(const OxGeCircArc3d& arc, const OxGeLinearEnt3d& line, bool onLine) const {
        int count = 0;
        OxGePoint3d onArc[2], onLinear[2];
        if (sight)
            arc.projIntersectWith(line, *sight, count, onArc[0], onArc[1], onLinear[0], onLinear[1]);
        else
            arc.intersectWith(line, count, onArc[0], onArc[1]);
        for (int i = 0; i < count; ++i) points.append(sight && onLine ? onLinear[i] : onArc[i]);
        return Quarn::eOk;
    }

    // The distance between the curve and a plane through the line is also a cubic polynomial. The curve can only touch
    // the line at the roots of this polynomial.
    Quarn::ErrorStatus cubicWithLine(const CubicPiece& cubic, const OxGeLinearEnt3d& line, bool onLine) const {
        const OxGeVector3d way = line.startToEnd();
        const double length = way.length(), reach = reachAt(line.startPoint(), OxGeContext::gTol);
        if (length <= OxGeContext::gTol.equalPoint()) return Quarn::eOk;

        // Distances of the four control points from the plane, and the largest of these distances.
        std::pair<std::array<double, 4>, double> distances;
        const auto measure = [&](const OxGeVector3d& normal) {
            double largest = 0;
            std::array<double, 4> measured;
            for (int i = 0; i < 4; ++i) {
                measured[i] = (cubic.points[i] - line.startPoint()).dotProduct(normal);
                largest = std::max(largest, std::abs(measured[i]));
            }
            return std::pair(measured, largest);
        };
        if (sight) {
            const OxGeVector3d normal = way.crossProduct(*sight);
            if (normal.isZeroLength()) return Quarn::eOk;
            distances = measure(normal.normal());
        } else {
            // Of two perpendicular planes through the line, use the one from which the curve is further away.
            const OxGeVector3d normal = way.perpVector().normal();
            const auto one = measure(normal), two = measure(way.crossProduct(normal).normal());
            distances = one.second > two.second ? one : two;
        }
        if (distances.second <= reach) return Quarn::eOk;  // the curve runs along the line
        for (const double t : CubicRoots(distances.first, reach)) {
            const OxGePoint3d point = cubic.evalPoint(t);
            const OxGePoint3d seen = sight ? onto(line, point) : point;
            const OxGePoint3d closest = line.closestPointTo(seen);
            if (closest.distanceTo(seen) <= 2 * reach) points.append(onLine ? closest : point);
        }
        return Quarn::eOk;
    }

    // Moves the point along the direction of sight into a plane that contains the line.
    OxGePoint3d onto(const OxGeLinearEnt3d& line, const OxGePoint3d& point) const {
        const OxGeVector3d way = line.startToEnd();
        return point.project(OxGePlane(line.startPoint(), way, way.crossProduct(*sight)), *sight);
    }
};

}  // namespace

OxGePoint3d CubicPiece::evalPoint(double t) const {
    const double s = 1 - t;
    const OxGePoint3d& start = points[0];
    return start + (points[1] - start) * (3 * s * s * t) + (points[2] - start) * (3 * s * t * t) +
           (points[3] - start) * (t * t * t);
}

SidesOfLine::SidesOfLine(const OxGePoint3d& start, const OxGePoint3d& end, bool isExtended, const OxGeVector3d& sight)
    : start_(start),
      across_((end - start).crossProduct(sight).normal()),
      room_(4 * std::max(reachAt(start, OxGeContext::gTol), reachAt(end, OxGeContext::gTol))),
      spread_(isExtended ? room_ / start.distanceTo(end) : 0) {}

OxGePoint3d startOf(const CurvePiece& piece) {
    if (const auto* cubic = std::get_if<CubicPiece>(&piece)) return cubic->points[0];
    if (const auto* arc = std::get_if<OxGeCircArc3d>(&piece)) return arc->startPoint();
    return std::get<OxGeLinearEnt3d>(piece).startPoint();
}

OxGePoint3d endOf(const CurvePiece& piece) {
    if (const auto* cubic = std::get_if<CubicPiece>(&piece)) return cubic->points[3];
    if (const auto* arc = std::get_if<OxGeCircArc3d>(&piece)) return arc->endPoint();
    return std::get<OxGeLinearEnt3d>(piece).endPoint();
}

CurvePiece extendedPiece(const CurvePiece& piece, bool atStart, bool atEnd) {
    if (const auto* arc = std::get_if<OxGeCircArc3d>(&piece)) return arc->fullCircle();
    const auto* line = std::get_if<OxGeLinearEnt3d>(&piece);
    if (!line) return piece;
    if (atStart && atEnd) return OxGeLine3d(line->startPoint(), line->endPoint());
    if (atStart) return OxGeRay3d(line->endPoint(), line->startPoint());
    return OxGeRay3d(line->startPoint(), line->endPoint());
}

Quarn::ErrorStatus intersectPieces(const CurvePiece& a, const CurvePiece& b, const OxGeVector3d* sight,
                                   OxArray<OxGePoint3d>& points) {
    return std::visit(Meet{sight, points}, a, b);
}
