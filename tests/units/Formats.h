#pragma once

#include <gtest/gtest.h>

#include "Utils/KivULongList.h"
#include "support/PrintText.h"
#include "units/UnitTable.h"
#include "units/VyreFormatInfo.h"

// The code under which settings keep a unit.
constexpr std::uint32_t inUnit(VyreUnitCode unit) {
    return findUnit(unit)->settingsCode;
}

// A format from its settings codes, as an object's settings give it.
inline VyreFormatInfo formatOf(std::initializer_list<std::uint32_t> codes) {
    KivULongList list;
    for (const std::uint32_t code : codes) list.add_tail(code);
    return VyreFormatInfo(list);
}
