#pragma once

#include "geometry/OxArray.h"
#include "geometry/OxGePoint2d.h"
#include "graphics/OxCmColor.h"

// The shape of a plain grip. Its coordinates are in units of half the grip's size.
struct OxEdGripGlyph {
    OxArray<OxGePoint2d> points;
    OxCmColor color;
    bool isStrokes = false;  // true: each pair of points is a line; false: the points are an outline
};
using OxEdGripGlyphs = OxArray<OxEdGripGlyph, OxArrayObjectCopyReallocator<OxEdGripGlyph>>;

// Sets the shapes of an entity's first grips. The entity calls this while the host is reading its plain grip points.
// Modules don't link to this function, but look up its symbol in the host program.
void setCustomGrips(OxEdGripGlyphs& glyphs);
inline constexpr char setCustomGripsSymbol[] =
    "?SetCustomGrips@@YAXAAV?$OxArray@VOxEdGripGlyph@@V?$OxArrayObjectCopyReallocator@VOxEdGripGlyph@@@@@@@Z";

// Returns the shapes that were set since the last call, and clears them.
OxEdGripGlyphs takeCustomGrips();
