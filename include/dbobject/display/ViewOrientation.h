#pragma once

#include "geometry/OxGeVector3d.h"

class OxRxObject;

// Sets `view` to the direction towards the viewer. Sets `up` and `x` to the directions that point up and to the right
// on the viewer's screen or sheet. Use them for graphics that must face the viewer or be readable. While a sheet is
// plotted, `up` takes the rotation of the plot into account.
//
// Usually, `context` is the stream into which the graphics are drawn. If it isn't a stream, the user interface provides
// the directions. If the stream doesn't draw for a viewport, the directions are the Z, Y and X axes.
void getViewVectors(const OxRxObject* context, OxGeVector3d& view, OxGeVector3d& up, OxGeVector3d& x);

bool isPlotting();
