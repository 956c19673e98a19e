/*
 * Builds format codes and VyreFormatInfo objects from short lists, for the unit tests.
 */
#pragma once

#include <gtest/gtest.h>

#include "Utils/KivULongList.h"
#include "support/PrintText.h"
#include "units/UnitTable.h"
#include "units/VyreFormatInfo.h"

// Returns the format code of a unit.
constexpr std::uint32_t inUnit(VyreUnitCode unit) {
    // The unit must be in the table, since the result is dereferenced.
    return findUnit(unit)->settingsCode;
}

inline VyreFormatInfo formatOf(std::initializer_list<std::uint32_t> codes) {
    KivULongList list;
    for (const std::uint32_t code : codes) list.add_tail(code);
    return VyreFormatInfo(list);
}
