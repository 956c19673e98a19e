#pragma once

#include "geometry/OxArray.h"
#include "geometry/OxGePoint2d.h"
#include "graphics/OxCmColor.h"

// The shape of one plain grip, in units of half its size.
struct OxEdGripGlyph {
    OxArray<OxGePoint2d> points;
    OxCmColor color;
    bool isStrokes = false;  // the points are lines in pairs, else an outline
};
using OxEdGripGlyphs = OxArray<OxEdGripGlyph, OxArrayObjectCopyReallocator<OxEdGripGlyph>>;

// An entity calls this while the host asks for its plain grip points: the shapes are those of its first ones. Modules
// find it as a symbol of the host program.
void setCustomGrips(OxEdGripGlyphs& glyphs);
inline constexpr char setCustomGripsSymbol[] =
    "?SetCustomGrips@@YAXAAV?$OxArray@VOxEdGripGlyph@@V?$OxArrayObjectCopyReallocator@VOxEdGripGlyph@@@@@@@Z";

// What was set since it was taken last.
OxEdGripGlyphs takeCustomGrips();
