#pragma once

#include "geometry/VyreCircularArc.h"
#include "grips/GmModel.h"

// Finds the arc that begins on one line, passes through a point and ends on another line, and is tangent to both lines.
//
// Returns false if there is no such arc, because the lines are parallel or the point can't be reached. Unless
// `skipChecks` is set, also returns false if the arc would begin before the start of `incoming` or end after the end of
// `outgoing`.
bool solveFreeArc(const VyreGmLinearCurve* incoming, const VyreGmLinearCurve* outgoing, const OxGePoint2d* passPoint,
                  VyreCircularArc& arc, bool skipChecks = false);
