#pragma once

#include "runtime/OxDbObjectId.h"

class OxDbViewport;

// How many drawing units stand for one unit of paper in a viewport; 0 where its scale says nothing.

// By the host's list of standard scales; a scale that isn't one of them counts as it is.
double viewportStandardScaleFactor(const OxDbViewport* viewport);
// By the viewport's own scale, in the layout's paper unit.
double viewportCustomScaleFactor(const OxDbViewport* viewport);

// Below, a drawing context is what something is drawn with: a stream or a view of the framework. Without one the
// current viewport counts.

// The viewport that is drawn for; null when nobody knows.
OxDbObjectId getViewportIdOfContext(const OxRxObject* context = nullptr);

// The factors of the context's viewport, or of the given one. `eNotInPaperspace` for a factor of 0, `eWrongObjectType`
// for another object; the factor is written with status 0 only.
Quarn::ErrorStatus getViewportStandardScaleFactor(double& factor, const OxRxObject* context = nullptr);
Quarn::ErrorStatus getViewportCustomScaleFactor(double& factor, const OxRxObject* context = nullptr,
                                                OxDbObjectId viewport = {});

// Of the place where things are drawn: in model space as the drawing's settings say, else by the viewport, if it has a
// scale. 1 with a status other than 0 for a drawing without settings.
Quarn::ErrorStatus getDrawingScaleFactor(double& factor, OxDbDatabase* drawing, const OxRxObject* context = nullptr,
                                         OxDbObjectId viewport = {});
// The viewport's standard scale or, where there is none, the scale in the drawing's settings as it is stored. 1 with a
// status other than 0 as above.
Quarn::ErrorStatus getSettingsOrViewportScale(double& factor, OxDbDatabase* drawing,
                                              const OxRxObject* context = nullptr);

// Whether lines are drawn as thick as they are: the drawing's setting, or the working one's for null. True without any.
bool getLineWeightDisplay(OxDbDatabase* drawing = nullptr);
