#pragma once

#include "geometry/VyreCircularArc.h"
#include "grips/GmModel.h"

// Finds the arc that rounds the corner between two lines and passes through a given point. The arc begins on
// `incoming`, ends on `outgoing`, and is tangent to both.
//
// Returns false if there is no such arc, for example because the lines are parallel. Unless `skipChecks` is set, also
// returns false if the arc would begin before the start of `incoming` or end after the end of `outgoing`.
bool solveFreeArc(const VyreGmLinearCurve* incoming, const VyreGmLinearCurve* outgoing, const OxGePoint2d* passPoint,
                  VyreCircularArc& arc, bool skipChecks = false);
