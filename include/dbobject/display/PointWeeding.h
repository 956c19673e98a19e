#pragma once

#include "geometry/OxArray.h"
#include "geometry/OxGePoint3d.h"

// Removes unnecessary points from a chain of points, for example when a line is built from many surveyed points.
//
// A point is removed if its distance to the last point that was kept is below `minimumDistance` in each of x, y and z.
// It is also removed if the line is almost straight at this point, which means that all of these conditions are met:
//
//     - The line turns by at most `angleTolerance` at the point, in plan unless `threeDimensional` is set.
//     - The segments before and after the point are together shorter than `maximumLength`.
//     - Their grades differ by at most `gradeTolerance`. This isn't checked if `gradeTolerance` is below 0 or
//       `threeDimensional` is set.
//
// Only points between the indexes `start` and `end` are removed. If `end` is 0, it stands for the last point. The
// removed points are appended to `removed`. Nothing happens if `maximumLength` is 0 or below `minimumDistance`.
void vyreWeedPoints(OxArray<OxGePoint3d>& points, double maximumLength, double angleTolerance, double gradeTolerance,
                    OxArray<OxGePoint3d>& removed, std::int32_t start, std::int32_t end, double minimumDistance,
                    bool threeDimensional);
