#pragma once

#include "geometry/OxArray.h"
#include "geometry/OxGePoint3d.h"

// Thins a chain of points in place, as when a line is built from many surveyed ones.
//
// A point goes when it lies on the last one that stays, or when the line hardly turns at it: by at most
// `angleTolerance`, while the segments on both sides of it together stay below `maximumLength`. In plan its grades must
// also differ by at most `gradeTolerance`; below 0 they don't matter.
//
// Points up to `start` and from `end` on stay, and the first and the last in any case; `end` 0 stands for the last one.
// What goes is added to `removed`. Nothing happens for a maximum of 0, or one below the minimum distance.
void vyreWeedPoints(OxArray<OxGePoint3d>& points, double maximumLength, double angleTolerance, double gradeTolerance,
                    OxArray<OxGePoint3d>& removed, std::int32_t start, std::int32_t end, double minimumDistance,
                    bool threeDimensional);
