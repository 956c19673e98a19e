/*
 * Keeps the shapes in one static list until they are taken.
 */
#include "editor/OxEdGripGlyph.h"

static OxEdGripGlyphs customGrips;

void setCustomGrips(OxEdGripGlyphs& glyphs) {
    customGrips = glyphs;
}

OxEdGripGlyphs takeCustomGrips() {
    return std::exchange(customGrips, {});
}
