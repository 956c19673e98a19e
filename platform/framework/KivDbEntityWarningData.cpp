/*
 * Draws the sign of a warning. `drawWarning` moves the origin to the warning's location, converts
 * the size for the viewport's zoom and lets `drawGlyph` draw the strokes, so that an override of
 * `drawGlyph` needs to handle neither.
 */
#include "framework/KivDbEntityWarningData.h"

#include "framework/KivStreams.h"

double KivDbEntityWarningData::adjustedSize(const KivGlyphSize& size, const OxGiViewport& viewport) const {
    if (size.unit == KivGlyphSize::kDrawingUnits) return size.value;
    OxGePoint2d pixels;
    viewport.getNumPixelsInUnitSquare(location, pixels);
    // At 4 pixels per drawing unit, a size of 16 pixels gives 4 units. Without a usable pixel
    // count, the value is taken as drawing units.
    return pixels.x > 0 ? size.value / pixels.x : size.value;
}

Quarn::ErrorStatus KivDbEntityWarningData::drawGlyph(KivStreamQuarn* stream, const OxDbEntity* entity,
                                                     double scale) const {
    if (!stream || !entity) return Quarn::eInvalidInput;
    OxGiSubEntityTraits& traits = stream->properties();
    // The colour and marker are saved here and restored below, even if a stroke fails, so that
    // they don't affect what is drawn next.
    const OxCmEntityColor color = traits.trueColor();
    const std::int64_t selected = traits.selectionMarker();
    if (this->color.colorMethod() != OxCmEntityColor::kNone) traits.setTrueColor(this->color.entityColor());
    traits.setSelectionMarker(marker);
    // For a scale of 10, the corners are (-5, -5), (5, -5) and (0, 5). The mark runs from y = 2 to
    // -2, and its dot from -3 to -3.5.
    const OxGePoint3d left(-0.5 * scale, -0.5 * scale, 0), right(0.5 * scale, -0.5 * scale, 0), top(0, 0.5 * scale, 0);
    const struct {
        OxGePoint3d start, end;
    } strokes[] = {{left, right},
                   {right, top},
                   {top, left},
                   {{0, 0.2 * scale, 0}, {0, -0.2 * scale, 0}},
                   {{0, -0.3 * scale, 0}, {0, -0.35 * scale, 0}}};
    auto status = Quarn::eOk;
    for (const auto& [start, end] : strokes)
        if (!status) status = stream->drawLine(start, end);
    traits.setTrueColor(color);
    traits.setSelectionMarker(selected);
    return status;
}

Quarn::ErrorStatus KivDbEntityWarningData::drawWarning(KivStreamQuarn* stream, bool needsDrawing) const {
    if (!stream || !stream->viewportDraw() || (needsDrawing && !stream->database())) return Quarn::eInvalidInput;
    stream->pushTransform(OxGeMatrix3d().setToTranslation(location - OxGePoint3d::kOrigin));
    const auto status =
        drawGlyph(stream, stream->entity(), adjustedSize(glyphSize, stream->viewportDraw()->viewport()));
    // Reached after a failed glyph too, which keeps the stream's transforms balanced.
    stream->popTransform();
    return status;
}
