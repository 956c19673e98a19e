#pragma once

#include "geometry/OxArray.h"
#include "geometry/OxGePoint2d.h"

// Points at equally spaced parameters. An open curve includes both ends; a closed one stops one step before its end, so
// that all points differ.
template <class Evaluate>
OxArray<OxGePoint2d> samplePoints(int count, double lower, double upper, bool isClosed, Evaluate pointAt) {
    OxArray<OxGePoint2d> points(count);
    const int steps = isClosed || count == 1 ? count : count - 1;
    for (int i = 0; i < count; ++i) points.append(pointAt(lower + (upper - lower) * i / steps));
    return points;
}
