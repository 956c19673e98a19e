#pragma once

#include <algorithm>
#include <limits>

#include "geometry/OxGePoint3d.h"

// How far from a curve a computed point may lie and still count as on it. Survey coordinates run into the millions,
// where rounding alone moves a point by more than the tolerance.
inline double reachAt(const OxGePoint3d& point, const OxGeTol& tol) {
    const double largest = std::max({std::abs(point.x), std::abs(point.y), std::abs(point.z)});
    return tol.equalPoint() + 8 * std::numeric_limits<double>::epsilon() * largest;
}
