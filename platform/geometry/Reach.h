#pragma once

#include <algorithm>
#include <limits>

#include "geometry/OxGePoint3d.h"

// Used to estimate rounding errors: coordinates, lengths and radii are assumed to be at least this large. Even a point
// near the origin may have been computed from such numbers. Callers pass a larger size for larger curves.
inline constexpr double usualSize = 1e7;

// Returns the reach of a point: how far a computed point may be from a curve and still count as lying on it. This is
// more than the tolerance, because survey coordinates are in the millions, where a rounding error alone exceeds the
// tolerance.
inline double reachAt(const OxGePoint3d& point, const OxGeTol& tol, double size = usualSize) {
    const double largest = std::max(std::max(size, std::abs(point.x)), std::max(std::abs(point.y), std::abs(point.z)));
    return tol.equalPoint() + 8 * std::numeric_limits<double>::epsilon() * largest;
}

// Returns the unit vector from one computed point to another, or a zero vector if the distance between them may be a
// rounding error.
inline OxGeVector3d directionBetween(const OxGePoint3d& from, const OxGePoint3d& to) {
    const OxGeVector3d way = to - from;
    const double length = way.length();
    return length <= reachAt(to, OxGeContext::gTol) ? OxGeVector3d() : way / length;
}

// Returns whether the vector `way`, which ends at the computed point `to`, points against a direction. Ignores
// differences that may be rounding errors.
inline bool pointsBackwards(const OxGeVector3d& way, const OxGePoint3d& to, const OxGeVector3d& direction) {
    return way.dotProduct(direction) < -reachAt(to, OxGeContext::gTol);
}

// The tolerance for comparing unit vectors between computed points. If two points are near each other, their rounding
// errors change the direction between them by more than the usual tolerance.
inline constexpr OxGeTol computedDirectionTol(1e-10, 1e-5);
