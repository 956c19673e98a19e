#pragma once

#include "runtime/OxDbObjectId.h"

class OxDbViewport;

// A scale factor in this header is the number of drawing units that one unit of paper stands for: 100 for a scale of
// 1:100. The factor is 0 if the viewport has no scale.

// Uses the host's list of standard scales. If the viewport has another scale, returns the same as
// `viewportCustomScaleFactor`, but without converting units.
double viewportStandardScaleFactor(const OxDbViewport* viewport);
// Uses the viewport's own scale, converted into the paper unit of its layout.
double viewportCustomScaleFactor(const OxDbViewport* viewport);

// In the functions below, a drawing context is the object that graphics are drawn to: a stream or a view of the
// framework. If it is null, the current viewport is used.

// Returns the viewport that the context draws in, or null if it isn't known.
OxDbObjectId getViewportIdOfContext(const OxRxObject* context = nullptr);

// Set `factor` for the context's viewport or for the given one. Return `eNotInPaperspace` if the factor would be 0, and
// `eWrongObjectType` if the object isn't a viewport. `factor` is left unchanged after a failure.
Quarn::ErrorStatus getViewportStandardScaleFactor(double& factor, const OxRxObject* context = nullptr);
Quarn::ErrorStatus getViewportCustomScaleFactor(double& factor, const OxRxObject* context = nullptr,
                                                OxDbObjectId viewport = {});

// Sets `factor` to the scale of the space that is drawn in. This is the drawing scale from the settings in model space,
// and otherwise the custom scale of the viewport if it has one. If the drawing has no settings, `factor` is set to 1
// and a status other than 0 is returned.
Quarn::ErrorStatus getDrawingScaleFactor(double& factor, OxDbDatabase* drawing, const OxRxObject* context = nullptr,
                                         OxDbObjectId viewport = {});
// Sets `factor` to the standard scale of the context's viewport. If there is none, uses the drawing scale from the
// settings, without converting units. If the drawing has no settings, `factor` is set to 1 and a status other than 0 is
// returned.
Quarn::ErrorStatus getSettingsOrViewportScale(double& factor, OxDbDatabase* drawing,
                                              const OxRxObject* context = nullptr);

// Returns whether lines are displayed with their line weight in the drawing, or in the working drawing if `drawing` is
// null. Returns true if there is no drawing.
bool getLineWeightDisplay(OxDbDatabase* drawing = nullptr);
