#pragma once

#include "editor/OxDbGripData.h"

// The shapes with which grips are drawn. Their size on the screen is the same at any zoom. They lie in the XY plane, or
// face the viewer if the view looks at that plane from the side.
//
// To add a shape:
//
//     1. Add a number for it to `Kind`, above `kBlock` and below 256.
//     2. Add its outline to GripGlyph.cpp, next to `triangle`. The coordinates are in units of half the grip's size,
//        and the last point repeats the first one.
//     3. Return the outline in `outlineOf`, in the same file.
//     4. Set `glyphKind` of a grip (VyreDbGripData2) to the number.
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
    kCross = 0x80000000,  // drawn over the shape that it is combined with, or alone
};

}  // namespace GripGlyph

// Draws a grip. `kind` is a shape, which can be combined with `kCross`. `gripSize` is half the width of the shape in
// pixels. `block` is the block that `kBlock` draws.
void drawGripGlyph(const OxDbGripData& grip, std::uint32_t kind, OxGiViewportDraw* draw, OxDb::GripDrawType type,
                   const OxGePoint3d* imagePoint, int gripSize, const OxDbObjectId* block = nullptr);
// Draws a grip whose object is a `VyreTwoStateGripData`.
void drawTwoStateGripGlyph(const OxDbGripData& grip, std::uint32_t kind, OxGiViewportDraw* draw, OxDbObjectId entity,
                           OxDb::GripDrawType type, const OxGePoint3d* imagePoint, int gripSize);

// Sets `points` to the outline of a shape. The last point repeats the first one. `halfSize` is half the width in
// drawing units.
void buildGripGlyphShape(OxArray<OxGePoint3d>& points, std::uint32_t kind, int gripSize, double halfSize,
                         const OxGePoint3d& center);
// The number of points depends on `gripSize`. There are none if it is less than 1.
void buildGripGlyphCircle(OxArray<OxGePoint3d>& points, int gripSize, double halfSize, const OxGePoint3d& center);
