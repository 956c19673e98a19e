#pragma once

#include "text/CString.h"

// The localized words and symbols that users type behind angles.

// "degrees", "g", "rad", … : the unit, and whether the number before it is decimal or DD.MMSS.
struct AngleUnitWord {
    std::uint32_t textId;
    std::uint32_t unit;
    int format;
};
// Null for any other word. Case doesn't matter.
const AngleUnitWord* findAngleUnit(std::u16string_view word);

// Whether a name of a cardinal direction that was found inside an upper-case text is meant as one. A part of a longer
// word isn't where that word names a unit or a direction itself: neither the "S" of "45 DEGREES" nor the "E" of "WEST".
// It is in "45DN".
bool isMeantAsDirection(std::u16string_view text, std::size_t position, std::size_t length);
