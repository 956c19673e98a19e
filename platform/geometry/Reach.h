#pragma once

#include <algorithm>
#include <limits>

#include "geometry/OxGePoint3d.h"

// What points near the origin may have been computed from: other points, lengths, radii. A larger curve says so.
inline constexpr double usualSize = 1e7;

// How far from a curve a computed point may lie and still count as on it. Survey coordinates run into the millions,
// where rounding alone moves a point by more than the tolerance.
inline double reachAt(const OxGePoint3d& point, const OxGeTol& tol, double size = usualSize) {
    const double largest = std::max(std::max(size, std::abs(point.x)), std::max(std::abs(point.y), std::abs(point.z)));
    return tol.equalPoint() + 8 * std::numeric_limits<double>::epsilon() * largest;
}

// The unit vector from one computed point to another; zero where only rounding keeps them apart.
inline OxGeVector3d directionBetween(const OxGePoint3d& from, const OxGePoint3d& to) {
    const OxGeVector3d way = to - from;
    const double length = way.length();
    return length <= reachAt(to, OxGeContext::gTol) ? OxGeVector3d() : way / length;
}

// Whether the way to a computed point leads against a direction. Rounding alone puts nothing on the other side.
inline bool leadsBack(const OxGeVector3d& way, const OxGePoint3d& to, const OxGeVector3d& direction) {
    return way.dotProduct(direction) < -reachAt(to, OxGeContext::gTol);
}

// For unit vectors between computed points: rounding turns the way between two near ones by more than the tolerance.
inline constexpr OxGeTol sameWay(1e-10, 1e-5);
