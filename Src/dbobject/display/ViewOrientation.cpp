/*
 * Finds the axes of the current view and tells whether a plot is running. getViewVectors reads the
 * camera of a stream's viewport, or asks the base services if the context is not such a stream.
 * While plot graphics are generated, it also turns the up vector by the rotation of the running
 * plot or, failing that, of the current layout.
 */
#include "dbobject/display/ViewOrientation.h"

#include <numbers>

#include "Utils/BlockHelpers.h"
#include "Utils/HostEnvironment.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbDictionary.h"
#include "database/OxDbLayout.h"
#include "frame/base/VyreBaseServices.h"
#include "framework/KivStreams.h"
#include "graphics/OxPlPlotInfo.h"

static OxedGetRunningPlotInfo findPlotInfo() {
    return reinterpret_cast<OxedGetRunningPlotInfo>(findCoreSymbol("oxedGetRunningPlotInfo"));
}

bool isPlotting() {
    if (const auto runningPlot = findPlotInfo()) return runningPlot();
    VyreBaseServices* const services = getVyreBaseServices();
    return services && services->isPlotRunning();
}

// Returns the rotation of the running plot, in quarter turns. If no plot is running, returns the rotation that is set
// for the current layout.
static int plotRotation(const OxDbDatabase* drawing, const CString& currentLayout) {
    const auto runningPlot = findPlotInfo();
    if (const OxPlPlotInfo* const plot = runningPlot ? runningPlot() : nullptr) return plot->rotation;
    const SmartObject<OxDbDictionary> layouts(drawing ? drawing->layoutDictionaryId() : OxDbObjectId());
    OxDbObjectId id;
    if (!layouts) return 0;
    // A non-zero status means that the lookup failed, so the default layout is used instead.
    if (layouts->getAt(currentLayout, id)) id = layouts->defaultId();
    const SmartObject<OxDbPlotSettings> layout(id);
    return layout ? layout->plotRotation() : 0;
}

void getViewVectors(const OxRxObject* context, OxGeVector3d& view, OxGeVector3d& up, OxGeVector3d& x) {
    // These plan-view axes remain in force if the stream has no viewport to draw in.
    view = OxGeVector3d::kZAxis;
    up = OxGeVector3d::kYAxis;
    x = OxGeVector3d::kXAxis;
    const auto* const stream = dynamic_cast<const KivStreamQuarn*>(context);
    if (!stream) {
        if (VyreBaseServices* const services = getVyreBaseServices()) services->getViewAxes(up, view, x);
        return;
    }
    const OxGiViewportDraw* const draw = stream->viewportDraw();
    if (!draw) return;
    const OxGiViewport& viewport = draw->viewport();
    up = viewport.cameraUpVector();
    const OxDbLayoutManager* const layouts = oxdbLayoutManager();
    if (draw->context() && draw->context()->isPlotGeneration() && layouts) {
        const int turns = plotRotation(getShowingDrawing(stream->database()), layouts->currentLayout);
        // One quarter turn rotates up by -90 degrees about Z, so (0, 1, 0) becomes (1, 0, 0).
        up.rotateBy(-turns * std::numbers::pi / 2, OxGeVector3d::kZAxis);
    }
    view = viewport.cameraLocation() - viewport.cameraTarget();
    // A camera located at its own target gives a zero vector, which has no direction to normalise.
    if (view.isZeroLength()) view = viewport.viewDir();
    view.normalize();
    // Some viewports, such as VyreMsGiViewport, look along their up vector. Choose a perpendicular one instead.
    if (up.isParallelTo(view)) up = view.crossProduct(view.perpVector());
    // The order of the factors keeps the axes right-handed: Y cross Z gives X, as in the defaults
    // above.
    x = up.crossProduct(view);
}
