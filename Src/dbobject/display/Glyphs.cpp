/*
 * Draws glyphs in a viewport. `drawWithTraits` sets the traits, calls the glyph's own `drawShape`
 * and leaves it to a scope object to restore the traits. Outlines pass through `drawOutline`,
 * which converts coordinates if needed and draws a polyline. Glyphs at a point compute their size
 * in drawing units from the viewport's scale at each draw. The constructors at the end choose
 * shapes and colours for particular marks.
 */
#include "dbobject/display/Glyphs.h"

#include <numbers>

#include "database/OxDbDatabase.h"
#include "database/OxDbPolyline.h"
#include "dbobject/display/WideLines.h"
#include "framework/KivConversions.h"
#include "host/OxDbHostApplicationServices.h"

// --- colours and outlines ---

OxCmEntityColor VyreGlyph::entityColor() const {
    // A state without an entry in `colors_` gives black instead of a read past the end of the
    // array.
    return state_ < std::size(colors_) ? colors_[state_] : OxCmEntityColor(0, 0, 0);
}

namespace {

// Saves the traits that drawing a glyph changes, and restores them in the destructor.
class TraitsScope {
public:
    explicit TraitsScope(OxGiSubEntityTraits& traits)
        : traits_(traits),
          color_(traits.trueColor()),
          layer_(traits.layerId()),
          lineType_(traits.lineTypeId()),
          lineTypeScale_(traits.lineTypeScale()),
          lineWeight_(traits.lineWeight()),
          fillType_(traits.fillType()),
          thickness_(traits.thickness()) {}
    ~TraitsScope() {
        traits_.setTrueColor(color_);
        traits_.setLayer(layer_);
        traits_.setLineType(lineType_);
        traits_.setLineTypeScale(lineTypeScale_);
        traits_.setLineWeight(lineWeight_);
        traits_.setFillType(fillType_);
        traits_.setThickness(thickness_);
    }
    // A copy would restore the traits a second time, perhaps after somebody else has changed them.
    TraitsScope(const TraitsScope&) = delete;
    TraitsScope& operator=(const TraitsScope&) = delete;

private:
    OxGiSubEntityTraits& traits_;
    const OxCmEntityColor color_;
    const OxDbObjectId layer_, lineType_;
    const double lineTypeScale_;
    const std::int32_t lineWeight_;
    const OxGi::FillType fillType_;
    const double thickness_;
};

}  // namespace

void VyreGlyph::drawWithTraits(OxGiViewportDraw* draw) const {
    if (!isVisible_ || !draw) return;
    OxGiSubEntityTraits& traits = draw->subEntityTraits();
    // Must come before the first setter, because the constructor reads the values that are to be
    // restored.
    const TraitsScope scope(traits);
    if (const OxDbDatabase* const drawing = oxdbWorkingDatabase()) traits.setLineType(drawing->continuousLinetype());
    traits.setTrueColor(entityColor());
    traits.setFillType(isFilled_ ? OxGi::kFillAlways : OxGi::kFillNever);
    traits.setLineWeight(lineWeight_);
    drawShape(draw);
}

OxGePoint3d VyreGlyph::toDrawing(const OxGePoint3d& point) const {
    return convertsCoordinates_ ? kivToDrawing(point) : point;
}
OxGeVector3d VyreGlyph::toDrawing(const OxGeVector3d& vector) const {
    return convertsCoordinates_ ? kivToDrawing(vector) : vector;
}

void VyreGlyph::drawOutline(OxGiViewportDraw* draw, const OxGePoint3d* points, std::size_t count) const {
    if (!draw || !count) return;
    OxDbPolyline line;
    for (unsigned int i = 0; i < count; ++i) {
        const OxGePoint3d point = toDrawing(points[i]);
        // Polyline vertices are two-dimensional, so z is dropped, but only after the conversion
        // has used it.
        line.addVertexAt(i, {point.x, point.y});
    }
    // The scale is taken at the origin, so the whole outline gets one width wherever it lies.
    if (lineWeight_ > 0)
        line.setConstantWidth(vyreLineWeightWidth(lineWeight_, vyreUnitsPerPixel(draw, OxGePoint3d::kOrigin)));
    draw->geometry().pline(line);
}

// --- glyphs at a point ---

double VyrePointGlyph::worldSize(OxGiViewportDraw* draw) const {
    return pixelSize() * vyreUnitsPerPixel(draw, position());
}

// Refuses a matrix with a negative determinant, which would mirror the glyph, and then changes
// nothing. Moves only the position; `transformWithDirection` also changes the direction.
Quarn::ErrorStatus VyrePointGlyph::transformBy(const OxGeMatrix3d& matrix) {
    if (matrix.det() < 0) return Quarn::eNotApplicable;
    place_.position.transformBy(matrix);
    return Quarn::eOk;
}

Quarn::ErrorStatus VyrePointGlyph::transformWithDirection(const OxGeMatrix3d& matrix) {
    // The qualified call runs this version even if a derived class overrides `transformBy`, so
    // such an override can call this method without endless recursion.
    const auto status = VyrePointGlyph::transformBy(matrix);
    // A status of zero is success. After a refusal the direction must stay as it is, like the
    // position.
    if (!status) place_.direction.transformBy(matrix);
    return status;
}

// `size` is the distance from the centre to a corner, and the first corner points along the
// direction.
std::vector<OxGePoint3d> VyreTriangleGlyph::outline(double size) const {
    return cornersOutline(place_, 3, 0, size, size);
}

// Starting at 45 degrees turns a side, not a corner, towards the direction. The corners are at
// `size`, so size 10 gives sides about 14.1 long.
std::vector<OxGePoint3d> VyreSquareGlyph::outline(double size) const {
    return cornersOutline(place_, 4, std::numbers::pi / 4, size, size);
}

std::vector<OxGePoint3d> VyreDiamondGlyph::outline(double size) const {
    return cornersOutline(place_, 4, 0, size, ratio_ * size);
}

void VyreXGlyph::drawShape(OxGiViewportDraw* draw) const {
    const std::vector<OxGePoint3d> strokes = outline(worldSize(draw));
    // Each pair of points is drawn by itself, since one polyline through all points would join the
    // strokes.
    for (std::size_t i = 0; i + 1 < strokes.size(); i += 2) drawOutline(draw, &strokes[i], 2);
}

void VyreCircleGlyph::drawCircle(OxGiViewportDraw* draw, double factor) const {
    if (draw) draw->geometry().circle(toDrawing(position()), factor * worldSize(draw), toDrawing(OxGeVector3d::kZAxis));
}

// The arc is given by three stored points, so the scale of the viewport doesn't affect its size.
void VyreArcGlyph::drawShape(OxGiViewportDraw* draw) const {
    if (draw) draw->geometry().circularArc(toDrawing(position()), toDrawing(mid_), toDrawing(end_), OxGi::kArcSimple);
}

// --- marks of feature lines and gradings ---

namespace {

constexpr std::uint16_t green = 3, grey = 9;

}  // namespace

// Position and direction are converted here, once, as in the marks below. If
// `convertsCoordinates_` were also set, drawing would convert them a second time.
VyreFeatureLineElevGlyph::VyreFeatureLineElevGlyph(const OxGePoint2d& position, const OxGeVector2d& direction)
    : VyreCircleGlyph(kivToDrawing(position), kivToDrawing(direction)) {
    setBaseColorIndex(green);
    // Scales the size that the base class has set, so this must run after the base constructor: 8
    // would become 6.
    setSize(size() * 0.75);
}

VyreFeatureLinePiGlyph::VyreFeatureLinePiGlyph(const OxGePoint2d& position, const OxGeVector2d& direction)
    : VyreTriangleGlyph(kivToDrawing(position), kivToDrawing(direction)) {
    setBaseColorIndex(green);
}

VyreFeatureLineSplitPntGlyph::VyreFeatureLineSplitPntGlyph(const OxGePoint2d& position, const OxGeVector2d& direction)
    : VyreTriangleGlyph(kivToDrawing(position), kivToDrawing(direction)) {
    setBaseColorIndex(grey);
}

VyreFeatureLineFlatGradeGlyph::VyreFeatureLineFlatGradeGlyph(const OxGePoint2d& position, const OxGeVector2d& direction)
    : VyreDiamondGlyph(kivToDrawing(position), kivToDrawing(direction), 0.65) {
    setBaseColorIndex(green);
}

VyreFeatureLineGradeGlyph::VyreFeatureLineGradeGlyph(const OxGePoint2d& position, const OxGeVector2d& direction,
                                                     std::uint32_t anchor)
    : VyreArrowGlyph(kivToDrawing(position), kivToDrawing(direction), ArrowShape::kClosedHead, anchor) {
    setBaseColorIndex(green);
}

VyreGradingGradeGlyph::VyreGradingGradeGlyph(const OxGePoint2d& position, const OxGeVector2d& direction)
    : VyreArrowGlyph(kivToDrawing(position), kivToDrawing(direction), ArrowShape::kBlock, ArrowShape::kEnd) {
    setBaseColorIndex(green);
}
