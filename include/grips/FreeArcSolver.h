#pragma once

#include "geometry/VyreCircularArc.h"
#include "grips/GmModel.h"

// Finds the arc that leaves one line, passes a point and joins another line, both smoothly.
//
// False when there is none: parallel lines, a point that no such arc reaches, and, unless that isn't checked, an arc
// that would leave the first line before its start or join the second one behind its end.
bool solveFreeArc(const VyreGmLinearCurve* incoming, const VyreGmLinearCurve* outgoing, const OxGePoint2d* passPoint,
                  VyreCircularArc& arc, bool skipChecks = false);
