#pragma once

#include "runtime/OxDbObjectId.h"

class OxDbViewport;

// In this header, a scale factor is the number of drawing units that fit on one unit of paper. At a scale of 1:100, the
// factor is 100. If a viewport has no scale, the factor is 0.

// Returns the scale factor of a viewport that uses one of the host's standard scales, such as 1:10. If the viewport has
// a custom scale, returns the factor of that scale without converting units.
double viewportStandardScaleFactor(const OxDbViewport* viewport);
// Returns the factor of the viewport's custom scale, converted from the drawing's unit to the paper unit of the layout.
double viewportCustomScaleFactor(const OxDbViewport* viewport);

// The functions below have a parameter `context`: the object that graphics are drawn to, which is a stream or a view of
// the framework. If `context` is null, the functions use the current viewport. For a drawing that is neither the
// current viewport's own drawing nor attached to it, they use the drawing scale from the settings instead.

// Returns the viewport in which the graphics of `context` appear, or null if this viewport isn't known.
OxDbObjectId getViewportIdOfContext(const OxRxObject* context = nullptr);

// Set `factor` to the scale factor of the viewport in which the graphics of `context` appear. If the caller passes
// another viewport as `viewport`, use that one instead. Return `eNotInPaperspace` if the viewport has no scale, and
// `eWrongObjectType` if `viewport` is the id of another kind of object. After a failure, `factor` is unchanged.
Quarn::ErrorStatus getViewportStandardScaleFactor(double& factor, const OxRxObject* context = nullptr);
Quarn::ErrorStatus getViewportCustomScaleFactor(double& factor, const OxRxObject* context = nullptr,
                                                OxDbObjectId viewport = {});

// Sets `factor` to the scale at which objects are drawn. In model space, this is the drawing scale from the settings.
// In paper space, it is the custom scale of the viewport, or the drawing scale if the viewport has none. If the drawing
// has no settings, sets `factor` to 1 and returns a status other than 0.
Quarn::ErrorStatus getDrawingScaleFactor(double& factor, OxDbDatabase* drawing, const OxRxObject* context = nullptr,
                                         OxDbObjectId viewport = {});
// Sets `factor` to the standard scale of the viewport in which the graphics of `context` appear. If this viewport has
// no scale, uses the drawing scale from the settings, without converting units. If the drawing has no settings, sets
// `factor` to 1 and returns a status other than 0.
Quarn::ErrorStatus getSettingsOrViewportScale(double& factor, OxDbDatabase* drawing,
                                              const OxRxObject* context = nullptr);

// Returns whether line weights are displayed in a drawing. Uses the working drawing if `drawing` is null, and returns
// true if there is no working drawing.
bool getLineWeightDisplay(OxDbDatabase* drawing = nullptr);
