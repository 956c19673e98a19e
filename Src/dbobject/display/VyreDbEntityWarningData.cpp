/*
 * Attaches warning signs to entities and draws them so that they face the viewer. Sizes are passed
 * in and out in inches, while a sign stores its size in drawing units, so both directions go
 * through inchesPerUnit and depend on the working drawing. drawWarning stacks four transforms
 * around the glyph and removes them again.
 */
#include "dbobject/display/VyreDbEntityWarningData.h"

#include "dbobject/VyreDbEntity.h"
#include "framework/KivStreams.h"
#include "framework/KivView.h"
#include "graphics/OxGsView.h"
#include "host/OxDbHostApplicationServices.h"
#include "units/VyreUnitConverter.h"

VYRE_DEFINE_CLASS(VyreDbEntityWarningData, KivDbEntityWarningData, .creator = oxrxCreate<VyreDbEntityWarningData>)

// Returns how many inches long a unit of the working drawing is.
static double inchesPerUnit() {
    const auto [unit, scheme] = VyreUnitConverter::getDrawingUnits(oxdbWorkingDatabase(), false);
    double inches = 12;  // used if there is no conversion: the drawing is assumed to be in feet
    VyreUnitConverter::getConversionFactor(unit, scheme, kInch, &inches);
    return inches;
}

double VyreDbEntityWarningData::defaultSize(const OxRxObject* view) {
    // Static, so a call without a graphics view reuses the height of the last view seen; before
    // that it is 0.
    static double height = 0;
    const auto* const seen = dynamic_cast<const KivView*>(view);
    if (const OxGsView* const graphics = seen ? seen->graphicsView() : nullptr) {
        OxGePoint2d low, high;
        graphics->viewportCorners(low, high);
        height = high.y - low.y;
    }
    // The size is 4% of the view height: a view 100 units high in a drawing in feet gives 100 *
    // 0.04 * 12 = 48 inches.
    return height * 0.04 * inchesPerUnit();
}

VyreDbEntityWarningData* VyreDbEntityWarningData::create(KivDbEntity* entity, const CString& title, const CString& text,
                                                         const OxGePoint3d& location, double size, std::int64_t marker,
                                                         std::uint32_t kind) {
    if (!entity) return nullptr;
    auto warning = std::make_unique<VyreDbEntityWarningData>();
    warning->setMessage(std::make_unique<KivWarningMessage>(title, text));
    warning->location = location;
    warning->marker = marker;
    warning->kind = kind;
    warning->color.setRGB(242, 169, 41);
    // A size of zero or less leaves the glyph size at its default. In a drawing in feet, 48 inches
    // are stored as 4 units.
    if (size > OxGeContext::gTol.equalPoint())
        warning->glyphSize = {size / inchesPerUnit(), KivGlyphSize::kDrawingUnits};
    // A non-zero status means that the entity refused the warning, which is then destroyed here.
    // Otherwise it is released, so that it outlives this function.
    return entity->addWarning(warning.get()) ? nullptr : warning.release();
}

Quarn::ErrorStatus VyreDbEntityWarningData::drawWarning(KivStreamQuarn* stream, bool needsDrawing) const {
    const auto* const entity = stream ? dynamic_cast<const VyreDbEntity*>(stream->entity()) : nullptr;
    if (!entity || (needsDrawing && !entity->database()) || !stream->viewportDraw()) return Quarn::eInvalidInput;
    const OxGiViewport& viewport = stream->viewportDraw()->viewport();
    OxGeMatrix3d place;
    entity->getEcs(place);
    // Cancel all rotations between the sign and the viewer.
    const OxGeMatrix3d turn =
        (viewport.getWorldToEyeTransform() * stream->currentTransform() * place).setTranslation({}).inverse();
    // The last transform pushed acts on the glyph first: it is scaled, turned towards the viewer,
    // moved to its location and finally placed in the entity's coordinate system. Turning after
    // moving would swing the sign away from its location.
    const OxGeMatrix3d transforms[] = {place, OxGeMatrix3d().setToTranslation(location - OxGePoint3d::kOrigin), turn,
                                       OxGeMatrix3d().setToScaling(adjustedSize(glyphSize, viewport))};
    for (const OxGeMatrix3d& transform : transforms) stream->pushTransform(transform);
    drawGlyph(stream, entity, 1.0);
    for (std::size_t i = 0; i < std::size(transforms); ++i) stream->popTransform();
    return Quarn::eOk;
}
