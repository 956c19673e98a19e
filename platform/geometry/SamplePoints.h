#pragma once

#include "geometry/OxArray.h"
#include "geometry/OxGePoint2d.h"

// Returns points at equally spaced parameters. For an open curve, both ends are included. For a closed curve, the end
// is left out, so that no point is repeated.
template <class Evaluate>
OxArray<OxGePoint2d> samplePoints(int count, double lower, double upper, bool isClosed, Evaluate pointAt) {
    OxArray<OxGePoint2d> points(count);
    const int steps = isClosed || count == 1 ? count : count - 1;
    for (int i = 0; i < count; ++i) points.append(pointAt(lower + (upper - lower) * i / steps));
    return points;
}
