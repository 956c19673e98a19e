#pragma once

#include "geometry/OxGeVector3d.h"

class OxRxObject;

// Returns the directions to the viewer, and up and to the right on the viewer's screen or sheet. Use them for graphics
// that must face the viewer or be readable. While a sheet is plotted, "up" takes the rotation of the plot into account.
//
// If `context` isn't a drawing stream, the user interface provides the directions. A stream without a viewport has the
// Z, Y and X axes.
void getViewVectors(const OxRxObject* context, OxGeVector3d& view, OxGeVector3d& up, OxGeVector3d& x);

bool isPlotting();
