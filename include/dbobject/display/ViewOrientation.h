#pragma once

#include "geometry/OxGeVector3d.h"

class OxRxObject;

// Where the viewer is, for what should face him or be readable: the way to him, up and to the right on his screen or
// sheet. Up takes the rotation of a running plot into account.
//
// A context that isn't a drawing stream leaves it to the user interface. Z, Y and X without a viewport.
void getViewVectors(const OxRxObject* context, OxGeVector3d& view, OxGeVector3d& up, OxGeVector3d& x);

bool isPlotting();
