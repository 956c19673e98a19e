#include "geometry/OxGeLinearEnt3d.h"

#include <algorithm>
#include <limits>
#include <optional>

#include "geometry/Reach.h"

namespace {

// The place where two lines are closest to each other.
struct Meeting {
    double onFirst;  // parameter on the first line
    double onSecond;
    double gap;  // distance between the lines there
};

// Finds the place where two lines meet. The directions and the vector between the start points may be projections of
// the real ones.
//
// Code that intersects curves calls this for each pair of pieces, and most pairs don't meet. So this function checks
// the first line before it calculates anything for the second one.
std::optional<Meeting> meeting(const OxGeLinearEnt3d& first, const OxGeVector3d& firstWay,
                               const OxGeLinearEnt3d& second, const OxGeVector3d& secondWay,
                               const OxGeVector3d& between, double reach, const OxGeTol& tol) {
    const OxGeVector3d across = firstWay.crossProduct(secondWay);
    const double size = across.lengthSqrd(), firstSize = firstWay.lengthSqrd(), secondSize = secondWay.lengthSqrd();
    const double shortest = tol.equalPoint() * tol.equalPoint();
    if (firstSize <= shortest || secondSize <= shortest ||
        size <= tol.equalVector() * tol.equalVector() * firstSize * secondSize)
        return {};

    // Because of rounding errors, even two lines that cover each other aren't exactly parallel. Treat them as parallel.
    if (size <= reach * reach * std::max(firstSize, secondSize)) return {};

    // An end counts as meeting the other line if it is within reach of it (Reach.h). At a small angle, this end may be
    // far from the point where the lines cross.
    Meeting found;
    found.onFirst = between.crossProduct(secondWay).dotProduct(across) / size;
    if (!first.clampParam(found.onFirst, reach * std::sqrt(secondSize / size))) return {};
    found.onSecond = between.crossProduct(firstWay).dotProduct(across) / size;
    if (!second.clampParam(found.onSecond, reach * std::sqrt(firstSize / size))) return {};
    const auto isEnd = [](double parameter) { return parameter == 0 || parameter == 1; };
    if (!isEnd(found.onFirst) && !isEnd(found.onSecond)) {
        // Measure the distance from the point to the other line. At a small angle, the direction of `across` isn't
        // exact enough.
        found.gap = (between - firstWay * found.onFirst).crossProduct(secondWay).length() / std::sqrt(secondSize);
        return found;
    }
    double besideFirst = (firstWay * found.onFirst - between).dotProduct(secondWay) / secondSize;
    double besideSecond = (between + secondWay * found.onSecond).dotProduct(firstWay) / firstSize;
    if (isEnd(found.onFirst) && second.clampParam(besideFirst, reach / std::sqrt(secondSize)))
        found.onSecond = besideFirst;
    else if (isEnd(found.onSecond) && first.clampParam(besideSecond, reach / std::sqrt(firstSize)))
        found.onFirst = besideSecond;
    else
        return {};
    found.gap = (between + secondWay * found.onSecond - firstWay * found.onFirst).length();
    return found;
}

}  // namespace

void OxGeLinearEnt3d::getInterval(double& lower, double& upper) const {
    constexpr double infinity = std::numeric_limits<double>::infinity();
    lower = kind_ == Kind::Line ? -infinity : 0;
    upper = kind_ == Kind::Segment ? 1 : infinity;
}

OxGePoint3d OxGeLinearEnt3d::evalPoint(double parameter, OxGeVector3d& firstDerivative) const {
    firstDerivative = end_ - start_;
    // Start from the nearer point, so that both end points are exact.
    return parameter < 0.5 ? start_ + firstDerivative * parameter : end_ - firstDerivative * (1 - parameter);
}

double OxGeLinearEnt3d::paramOf(const OxGePoint3d& point) const {
    const OxGeVector3d way = end_ - start_;
    if (way.lengthSqrd() == 0) return 0;
    double lower, upper;
    getInterval(lower, upper);
    return std::clamp((point - start_).dotProduct(way) / way.lengthSqrd(), lower, upper);
}

double OxGeLinearEnt3d::reach(const OxGePoint3d& point, const OxGeTol& tol) const {
    return std::max(reachAt(start_, tol), reachAt(point, tol));
}

bool OxGeLinearEnt3d::intersectWith(const OxGeLinearEnt3d& other, OxGePoint3d& point, const OxGeTol& tol) const {
    const double reach = this->reach(other.start_, tol);
    const auto found =
        meeting(*this, end_ - start_, other, other.end_ - other.start_, other.start_ - start_, reach, tol);
    if (!found) return false;
    // Outside its two points, a line becomes less exact with the distance from them.
    if (found->gap > reach * std::max({1.0, std::abs(found->onFirst), std::abs(found->onSecond)})) return false;
    point = evalPoint(found->onFirst);
    return true;
}

bool OxGeLinearEnt3d::projIntersectWith(const OxGeLinearEnt3d& other, const OxGeVector3d& direction,
                                        OxGePoint3d& onThis, OxGePoint3d& onOther, const OxGeTol& tol) const {
    const double size = direction.lengthSqrd();
    if (size <= tol.equalVector() * tol.equalVector()) return false;
    const OxGeVector3d sight = direction / size;
    const auto image = [&](const OxGeVector3d& v) { return v - direction * v.dotProduct(sight); };
    const auto found = meeting(*this, image(end_ - start_), other, image(other.end_ - other.start_),
                               image(other.start_ - start_), reach(other.start_, tol), tol);
    if (!found) return false;
    onThis = evalPoint(found->onFirst);
    onOther = other.evalPoint(found->onSecond);
    return true;
}
