#pragma once

#include "text/CString.h"

// Localized words and symbols that users type with angles.

// A unit word such as "degrees", "g" or "rad". `format` says whether the number before it is decimal or DD.MMSS.
struct AngleUnitWord {
    std::uint32_t textId;
    std::uint32_t unit;
    int format;
};
// Returns null if the word is no unit. Ignores case.
const AngleUnitWord* findAngleUnit(std::u16string_view word);

// Returns whether the name of a cardinal direction, found inside an upper-case string, really stands for the direction.
// It doesn't if it is part of a longer word that names a unit or another direction, such as the "S" in "45 DEGREES" or
// the "E" in "WEST". It does in "45DN", because "DN" is neither.
bool isDirectionName(std::u16string_view text, std::size_t position, std::size_t length);
