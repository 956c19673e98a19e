#pragma once

#include "editor/OxDbGripData.h"

// The shapes that grips are drawn with, always as large on the screen. They lie in plan, or face the viewer where the
// view looks at the plan from the side.
//
// A new shape is a number here, above `kBlock`, and its outline in GripGlyph.cpp.
namespace GripGlyph {

enum Kind : std::uint32_t {
    kTriangle = 0,
    kDiamond = 2,
    kPentagon = 3,
    kHexagon = 4,
    kOctagon = 5,
    kCircle = 6,
    kSquare = 7,  // and any other number below 8
    kBlock = 8,
    kCross = 0x80000000,  // above any of them, or alone
};

}  // namespace GripGlyph

// `kind`: a shape, with or without the cross. `gripSize`: half its width in pixels.
void drawGripGlyph(const OxDbGripData& grip, std::uint32_t kind, OxGiViewportDraw* draw, OxDb::GripDrawType type,
                   const OxGePoint3d* imagePoint, int gripSize, const OxDbObjectId* block = nullptr);
// The grip's object is a VyreTwoStateGripData.
void drawTwoStateGripGlyph(const OxDbGripData& grip, std::uint32_t kind, OxGiViewportDraw* draw, OxDbObjectId entity,
                           OxDb::GripDrawType type, const OxGePoint3d* imagePoint, int gripSize);

// The outline of a shape, closed by its first point. The half size is that in drawing units.
void buildGripGlyphShape(OxArray<OxGePoint3d>& points, std::uint32_t kind, int gripSize, double halfSize,
                         const OxGePoint3d& center);
// As many points as the size needs; none below a pixel.
void buildGripGlyphCircle(OxArray<OxGePoint3d>& points, int gripSize, double halfSize, const OxGePoint3d& center);
