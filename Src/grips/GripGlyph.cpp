#include "grips/GripGlyph.h"

#include <algorithm>
#include <array>
#include <numbers>
#include <span>

#include "database/OxDbBlockReference.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbSymbolTable.h"
#include "graphics/OxGiDraw.h"
#include "grips/VyreDbGripData.h"

// --- shapes ---

namespace {

// The coordinates are in units of half the grip's size.
constexpr OxGePoint2d triangle[] = {{0, 1}, {-1, -1}, {1, -1}, {0, 1}};
constexpr OxGePoint2d square[] = {{-1, -1}, {-1, 1}, {1, 1}, {1, -1}, {-1, -1}};
constexpr OxGePoint2d diamond[] = {{0, -1}, {-1, 0}, {0, 1}, {1, 0}, {0, -1}};
constexpr OxGePoint2d pentagon[] = {{0, 1.23606798},  {-1.1755705, 0.38196601}, {-0.72654253, -1},
                                    {0.72654253, -1}, {1.1755705, 0.38196601},  {0, 1.23606798}};
constexpr double s = 0.57735027, t = 0.41421356;
constexpr OxGePoint2d hexagon[] = {{-s, 1}, {-2 * s, 0}, {-s, -1}, {s, -1}, {2 * s, 0}, {s, 1}, {-s, 1}};
constexpr OxGePoint2d octagon[] = {{-t, 1}, {-1, t}, {-1, -t}, {-t, -1}, {t, -1}, {1, -t}, {1, t}, {t, 1}, {-t, 1}};

// The `switch` has no `default`, so that the compiler warns if a shape is missing.
std::span<const OxGePoint2d> outlineOf(std::uint32_t kind) {
    using namespace GripGlyph;
    switch (static_cast<Kind>(kind)) {
        case kTriangle:
            return triangle;
        case kDiamond:
            return diamond;
        case kPentagon:
            return pentagon;
        case kHexagon:
            return hexagon;
        case kOctagon:
            return octagon;
        case kSquare:
            return square;
        case kCircle:  // its outline is made by `buildGripGlyphCircle`
        case kBlock:
        case kCross:
            return {};
    }
    return kind < kBlock ? std::span(square) : std::span<const OxGePoint2d>();
}

// Returns how many segments a circle needs to look round on the screen. The segments then deviate from the circle by
// about a quarter of a pixel.
double segmentsOf(int gripSize) {
    return gripSize < 4 ? 0 : 2 * std::numbers::pi / std::acos(1 - 1.0 / gripSize);
}

constexpr double fewestSegments = 8, mostSegments = 128;

int segmentCount(int gripSize) {
    static const auto counts = [] {
        std::array<std::uint8_t, 256> table{};
        for (int size = 0; size < 256; ++size)
            table[size] =
                static_cast<std::uint8_t>(std::clamp(std::floor(segmentsOf(size) + 0.5), fewestSegments, mostSegments));
        return table;
    }();
    if (gripSize < 256) return counts[gripSize];
    return static_cast<int>(std::min(std::round(segmentsOf(gripSize) + 0.5), mostSegments));
}

}  // namespace

void buildGripGlyphCircle(OxArray<OxGePoint3d>& points, int gripSize, double halfSize, const OxGePoint3d& center) {
    points.removeAll();
    if (gripSize < 1) return;
    const int count = segmentCount(gripSize);
    const double step = 2 * std::numbers::pi / count, cosine = std::cos(step), sine = std::sin(step);
    points.setPhysicalLength(std::max(points.physicalLength(), count + 1));
    OxGeVector3d radius(halfSize, 0, 0);
    for (int i = 0; i < count; ++i) {
        points.append(center + radius);
        radius.set(radius.x * cosine - radius.y * sine, radius.x * sine + radius.y * cosine, 0);
    }
    points.append(points[0]);
}

void buildGripGlyphShape(OxArray<OxGePoint3d>& points, std::uint32_t kind, int gripSize, double halfSize,
                         const OxGePoint3d& center) {
    if (kind == GripGlyph::kCircle) return buildGripGlyphCircle(points, gripSize, halfSize, center);
    points.removeAll();
    const std::span<const OxGePoint2d> outline = outlineOf(kind);
    for (const OxGePoint2d& p : outline.empty() ? square : outline)
        points.append(center + OxGeVector3d(p.x, p.y, 0) * halfSize);
}

// --- drawing ---

namespace {

// Draws in the XY plane. If the view looks at the XY plane from the side, the drawing faces the viewer instead.
class Canvas {
public:
    Canvas(OxGiViewportDraw& draw, const OxGePoint3d& center)
        : geometry_(draw.geometry()), viewport_(draw.viewport()), center_(center) {
        constexpr double sineOf15Degrees = 0.25881904510252074;
        const OxGeMatrix3d toEye = viewport_.getWorldToEyeTransform();
        const OxGeVector3d up = toEye * OxGeVector3d::kZAxis;
        isForEye_ = !up.isZeroLength() && up.normal().z < sineOf15Degrees;
        if (isForEye_) center_ = toEye * center;
    }

    const OxGePoint3d& center() const { return center_; }
    void polygon(const OxGePoint3d* points, int count) {
        isForEye_ ? geometry_.polygonEye(count, points) : geometry_.polygon(count, points);
    }
    void polyline(const OxGePoint3d* points, int count) {
        isForEye_ ? geometry_.polylineEye(count, points) : geometry_.polyline(count, points);
    }
    void drawable(OxDbEntity& entity) {
        if (isForEye_) entity.transformBy(viewport_.getEyeToWorldTransform());
        geometry_.draw(&entity);
    }

private:
    OxGiViewportGeometry& geometry_;
    const OxGiViewport& viewport_;
    OxGePoint3d center_;
    bool isForEye_;
};

void drawShape(Canvas& canvas, OxGiSubEntityTraits& traits, std::uint32_t kind, OxDb::GripDrawType type, int gripSize,
               double halfSize) {
    constexpr std::uint16_t darkGrey = 251;
    // There may be thousands of grips to draw, so the array is reused.
    static thread_local OxArray<OxGePoint3d> points;
    buildGripGlyphShape(points, kind, gripSize, halfSize, canvas.center());
    if (points.isEmpty()) return;
    traits.setFillType(OxGi::kFillAlways);
    canvas.polygon(points.asArrayPtr(), points.length() - 1);
    if (type != OxDb::kWarmGrip) return;
    traits.setFillType(OxGi::kFillNever);
    traits.setColor(darkGrey);
    canvas.polyline(points.asArrayPtr(), points.length());
}

void drawCross(Canvas& canvas, OxGiSubEntityTraits& traits, double halfSize) {
    constexpr std::uint16_t black = 250;
    traits.setColor(black);
    for (const double way : {1.0, -1.0}) {
        const OxGeVector3d arm(halfSize, way * halfSize, 0);
        const OxGePoint3d ends[] = {canvas.center() - arm, canvas.center() + arm};
        canvas.polyline(ends, 2);
    }
}

void drawBlock(Canvas& canvas, OxDbObjectId block, double size) {
    OxDbBlockReference reference(canvas.center(), block);
    OxDbDatabase* const drawing = block.database();
    if (!drawing) return;
    reference.setDatabaseDefaults(drawing);
    reference.setLayer(drawing->layerZero());
    reference.setEntityColor(OxCmEntityColor(OxCmEntityColor::kByBlock));
    reference.setLineWeight(OxDb::kLineWeightByBlock);
    OxDbObjectId byBlock;
    if (const SmartObject<OxDbSymbolTable> linetypes(drawing->linetypeTableId());
        linetypes && !linetypes->getAt(u"BYBLOCK", byBlock))
        reference.setLinetype(byBlock);
    reference.setScaleFactors({size, size, size});
    canvas.drawable(reference);
}

}  // namespace

void drawGripGlyph(const OxDbGripData& grip, std::uint32_t kind, OxGiViewportDraw* draw, OxDb::GripDrawType type,
                   const OxGePoint3d* imagePoint, int gripSize, const OxDbObjectId* block) {
    const bool isAtImage = imagePoint && grip.bitFlags & VyreDbGripData::kDrawAtImagePoint;
    Canvas canvas(*draw, isAtImage ? *imagePoint : grip.gripPoint);
    OxGePoint2d pixels(1, 1);
    draw->viewport().getNumPixelsInUnitSquare(OxGePoint3d::kOrigin, pixels);
    const double halfSize = gripSize / pixels.x;

    const std::uint32_t shape = kind & ~GripGlyph::kCross;
    if (shape == GripGlyph::kCircle || !outlineOf(shape).empty())
        drawShape(canvas, draw->subEntityTraits(), shape, type, gripSize, halfSize);
    if (kind & GripGlyph::kCross)
        drawCross(canvas, draw->subEntityTraits(), halfSize);
    else if (shape == GripGlyph::kBlock && block)
        drawBlock(canvas, *block, halfSize * 2 / 3);
}

void drawTwoStateGripGlyph(const OxDbGripData& grip, std::uint32_t kind, OxGiViewportDraw* draw, OxDbObjectId,
                           OxDb::GripDrawType type, const OxGePoint3d* imagePoint, int gripSize) {
    const auto& states = static_cast<const VyreTwoStateGripData&>(*grip.applicationData);
    const int state = states.displayState;
    drawGripGlyph(grip, state == 2 ? kind | GripGlyph::kCross : kind, draw, type, imagePoint, gripSize);
    if (state != 1 && state != 2) return;
    const OxDbObjectId& block = states.stateBlocks[state - 1];
    if (!block.isNull()) drawGripGlyph(grip, GripGlyph::kBlock, draw, type, imagePoint, gripSize, &block);
}
