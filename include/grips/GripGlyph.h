#pragma once

#include "editor/OxDbGripData.h"

// The shapes with which grips are drawn. A shape has the same size on the screen at any zoom. It lies in the XY plane.
// If the view looks at the XY plane from the side, the shape faces the viewer instead.
//
// To add a shape:
//
//     1. Add a number for it to `Kind`, above `kBlock` and below 256.
//     2. Add its outline to GripGlyph.cpp, next to `triangle`. The coordinates are in units of half the grip's size,
//        and the last point repeats the first one.
//     3. Add a `case` that returns the outline to the function `outlineOf`, in the same file.
//     4. To use the shape for a grip (VyreDbGripData2), set the grip's `glyphKind` to the number of the shape.
namespace GripGlyph {

enum Kind : std::uint32_t {
    kTriangle = 0,
    kDiamond = 2,
    kPentagon = 3,
    kHexagon = 4,
    kOctagon = 5,
    kCircle = 6,
    kSquare = 7,  // any other number below 8 also draws a square
    kBlock = 8,
    kCross = 0x80000000,  // a flag: a cross is drawn over the other shape, or alone
};

}  // namespace GripGlyph

// Draws a grip. `kind` is a shape from `GripGlyph::Kind`, which can be combined with `kCross`. `gripSize` is half the
// width of the shape in pixels. `block` is the block to draw if the shape is `kBlock`.
void drawGripGlyph(const OxDbGripData& grip, std::uint32_t kind, OxGiViewportDraw* draw, OxDb::GripDrawType type,
                   const OxGePoint3d* imagePoint, int gripSize, const OxDbObjectId* block = nullptr);
// Draws a grip and its current state. The grip's `applicationData` must be a `VyreTwoStateGripData`.
void drawTwoStateGripGlyph(const OxDbGripData& grip, std::uint32_t kind, OxGiViewportDraw* draw, OxDbObjectId entity,
                           OxDb::GripDrawType type, const OxGePoint3d* imagePoint, int gripSize);

// Sets `points` to the outline of a shape. The last point repeats the first one. Half the width of the shape is
// `halfSize` in drawing units, and `gripSize` in pixels.
void buildGripGlyphShape(OxArray<OxGePoint3d>& points, std::uint32_t kind, int gripSize, double halfSize,
                         const OxGePoint3d& center);
// Sets `points` to a polygon that looks like a circle. The larger the circle is on the screen, the more points are
// used. If `gripSize` is less than 1, there are no points.
void buildGripGlyphCircle(OxArray<OxGePoint3d>& points, int gripSize, double halfSize, const OxGePoint3d& center);
