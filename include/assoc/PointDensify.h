#pragma once

#include <cstdint>

#include "geometry/OxArray.h"
#include "geometry/OxGePoint3d.h"

// Copies the points from `firstIndex` to `lastIndex` to `result`. Segments longer than `maxLength` are split into equal
// parts by additional points; a negative `maxLength` splits none. A negative first index means the first point. A last
// index of 0 or beyond the end means the last point. If there are no points, or if the absolute value of `maxLength` is
// within the tolerance, `result` is left unchanged.
void densifyPoints(const OxArray<OxGePoint3d>& points, double maxLength, OxArray<OxGePoint3d>& result,
                   std::int32_t firstIndex, std::int32_t lastIndex, double tolerance);
// Returns false if the value is equal to the tolerance.
bool isWithinTolerance(double value, double tolerance);
