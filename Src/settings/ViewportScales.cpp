#include "settings/ViewportScales.h"

#include <iterator>

#include "Utils/BlockHelpers.h"
#include "attributes/IVyreAttributeBin.h"
#include "attributes/ObjectAttributeBin.h"
#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbLayout.h"
#include "database/OxDbViewport.h"
#include "frame/base/SubEntServices.h"
#include "framework/KivStreams.h"
#include "framework/KivView.h"
#include "host/OxDbHostApplicationServices.h"
#include "settings/base/DrawingSettings.h"
#include "settings/base/SettingIds.h"
#include "units/VyreUnitConverter.h"

using Quarn::ErrorStatus;

static double ownFactor(const OxDbViewport* viewport) {
    const double scale = viewport->customScale();
    return scale == 0 ? 0 : 1 / scale;
}

double viewportStandardScaleFactor(const OxDbViewport* viewport) {
    // The scale factor for each of the host's codes for standard scales. 0 means that the viewport uses its custom
    // scale.
    static constexpr double factors[] = {
        0,       0,      1,      2,       4,       // codes 0 to 4
        0,       8,      10,     16,      20,      // codes 5 to 9
        30,      40,     50,     100,     0.5,     // codes 10 to 14
        0.25,    0.125,  0.1,    0.01,    128,     // codes 15 to 19
        64,      32,     16,     32. / 3, 8,       // codes 20 to 24
        16. / 3, 4,      8. / 3, 2,       4. / 3,  // codes 25 to 29
        1,       2. / 3, 1. / 3, 1. / 6,  1,       // codes 30 to 34
    };
    const std::int32_t code = viewport->standardScale();
    const bool isStandard = code >= 0 && code < std::ssize(factors) && factors[code] != 0;
    return isStandard ? factors[code] : ownFactor(viewport);
}

// Returns the paper unit of the layout that contains the viewport. Returns 0 if there is no layout or its unit is
// pixels.
static std::uint32_t paperUnit(const OxDbViewport* viewport) {
    constexpr std::uint32_t inch = 31, millimetre = 25;
    const SmartObject<OxDbBlockTableRecord> block(viewport->blockId());
    const SmartObject<OxDbLayout> layout(block ? OxDbObjectId(block->layoutId()) : OxDbObjectId());
    if (!layout) return 0;
    const auto unit = layout->plotPaperUnits();
    return unit == OxDbPlotSettings::kInches ? inch : unit == OxDbPlotSettings::kMillimeters ? millimetre : 0;
}

double viewportCustomScaleFactor(const OxDbViewport* viewport) {
    const double factor = ownFactor(viewport);
    const std::uint32_t paper = paperUnit(viewport);
    OxDbDatabase* const drawing = viewport->database();
    if (!paper || !drawing) return factor;
    const auto [unit, scheme] = VyreUnitConverter::getDrawingUnits(drawing, false);
    double conversion = 1;
    VyreUnitConverter::getConversionFactor(VyreUnitConverter::toBuiltinUnit(unit, scheme), paper, &conversion);
    return factor * conversion;
}

namespace {

// The viewport and the drawing for which `context` draws. If `context` is neither a view nor a graphics stream,
// `viewport` is the current viewport, and `drawing` is null.
struct ContextTarget {
    explicit ContextTarget(const OxRxObject* context) {
        if (const auto* const view = dynamic_cast<const KivView*>(context)) {
            drawing = view->database();
            viewport = view->viewportId();
        } else if (const auto* const stream = dynamic_cast<const KivStreamQuarn*>(context)) {
            drawing = stream->database();
            viewport = stream->viewportId();
        } else if (VyreSubEntServices* const services = getSubEntServices()) {
            viewport = services->currentViewport();
        }
    }
    OxDbDatabase* drawing = nullptr;
    OxDbObjectId viewport;
};

}  // namespace

OxDbObjectId getViewportIdOfContext(const OxRxObject* context) {
    return ContextTarget(context).viewport;
}

static ErrorStatus factorOf(double& factor, OxDbObjectId id, double (*factorOfViewport)(const OxDbViewport*)) {
    const SmartObject<OxDbViewport> viewport(id);
    if (!viewport) return viewport.status();
    const double found = factorOfViewport(viewport.get());
    if (found == 0) return Quarn::eNotInPaperspace;
    factor = found;
    return Quarn::eOk;
}

ErrorStatus getViewportStandardScaleFactor(double& factor, const OxRxObject* context) {
    return factorOf(factor, getViewportIdOfContext(context), viewportStandardScaleFactor);
}

ErrorStatus getViewportCustomScaleFactor(double& factor, const OxRxObject* context, OxDbObjectId viewport) {
    return factorOf(factor, viewport.isNull() ? getViewportIdOfContext(context) : viewport, viewportCustomScaleFactor);
}

// Sets `factor` to the drawing scale from the settings, multiplied by `unitFactor`. If the drawing scale isn't set,
// leaves `factor` unchanged. Fails if the drawing scale is 0, because callers divide by `factor`.
static ErrorStatus readScale(double& factor, OxDbDatabase* settingsDrawing, double unitFactor) {
    const SmartObject<OxDbObject> settings(getRootSettingsNodeId(settingsDrawing));
    if (!settings) return settings.status();
    VyreAttribute scale(kSettingsDrawingScale);
    const IVyreAttributeBin* const values = vyreGetAttributeBin(settings.get());
    if (!values || !values->getAttribute(scale)) return Quarn::eOk;
    const double found = scale.value<double>() * unitFactor;
    if (found == 0) return Quarn::eNotInPaperspace;
    factor = found;
    return Quarn::eOk;
}

// Returns the viewport in which the drawing appears. Without a context, this is the current viewport, which only shows
// its own drawing and those that are attached to it. For other drawings, returns null.
static OxDbObjectId viewportOf(OxDbDatabase* drawing, const OxRxObject* context) {
    const OxDbObjectId viewport = getViewportIdOfContext(context);
    return context || getShowingDrawing(drawing) == viewport.database() ? viewport : OxDbObjectId();
}

ErrorStatus getDrawingScaleFactor(double& factor, OxDbDatabase* drawing, const OxRxObject* context,
                                  OxDbObjectId viewport) {
    factor = 1;
    if (!drawing) return Quarn::eNoDatabase;
    OxDbDatabase* const drawn = context ? ContextTarget(context).drawing : nullptr;
    if (!getShowingDrawing(drawn ? drawn : drawing)->tilemode()) {
        if (viewport.isNull()) viewport = viewportOf(drawing, context);
        if (!factorOf(factor, viewport, viewportCustomScaleFactor)) return Quarn::eOk;
    }
    OxDbDatabase* const settingsDrawing = getSettingsDatabase(drawing);
    return readScale(factor, settingsDrawing, VyreUnitConverter::getDrawingUnitFactor(settingsDrawing, true));
}

ErrorStatus getSettingsOrViewportScale(double& factor, OxDbDatabase* drawing, const OxRxObject* context) {
    factor = 1;
    if (!drawing) return Quarn::eNoDatabase;
    const ErrorStatus status = readScale(factor, getSettingsDatabase(drawing), 1);
    if (!status) factorOf(factor, viewportOf(drawing, context), viewportStandardScaleFactor);
    return status;
}

bool getLineWeightDisplay(OxDbDatabase* drawing) {
    if (!drawing) drawing = oxdbWorkingDatabase();
    return !drawing || drawing->lineWeightDisplay();
}
