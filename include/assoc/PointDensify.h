#pragma once

#include <cstdint>

#include "geometry/OxArray.h"
#include "geometry/OxGePoint3d.h"

// Copies a run of points and puts more between them where a step is longer than `maxLength`, all equally far apart. A
// first index below 0 means 0; a last one of 0, or behind the end, means the last point. Nothing is touched without
// points, or when the length is within the tolerance; one below it inserts nothing.
void densifyPoints(const OxArray<OxGePoint3d>& points, double maxLength, OxArray<OxGePoint3d>& result,
                   std::int32_t firstIndex, std::int32_t lastIndex, double tolerance);
// Not at the tolerance itself.
bool isWithinTolerance(double value, double tolerance);
