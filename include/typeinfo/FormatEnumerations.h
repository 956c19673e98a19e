#pragma once

#include <cstdint>
#include <memory>
#include <span>

#include "attributes/VyreEnumMap.h"

class VyreAttributeTypeInfo;

// The choices that users have for each setting of a number format, such as the rounding. Each choice has a code and a
// string that users see.
//
// A code is the id of a built-in atom. FormatCodes.h defines constants for the codes that this module uses itself. The
// functions below create an enum map, which is a list of choices, from some codes:
//
//     createRoundingEnumMap({kRoundNearest, kRoundUp})

// The settings of a number format, which are called components. Each setting has its own range of codes for its
// choices.
enum VyreFormatComponent : std::uint32_t {
    kUnitComponent = 2049,
    kNumberFormComponent = 2050,  // notation of angles, grades and stations
    kPrecisionComponent = 2051,
    kRoundingComponent = 2052,
    kDirectionComponent = 2053,
    kCaseComponent = 2054,
    kSignComponent = 2055,
    kOutputComponent = 2056,
    kDecimalSymbolComponent = 2057,
    kStationSymbolPositionComponent = 2058,
    kStationSymbolComponent = 2059,
    kDropZeroFractionComponent = 2060,
    kMinimumWidthComponent = 2061,
    kDirectionStyleComponent = 2062,
    kIncludeUnitComponent = 2063,
    kDropLeadingZerosComponent = 2064,
    kGroupingSymbolComponent = 2065,
    kGroupingComponent = 2066
};

// A code, and the id of the string that users see for it.
struct VyreCodeText {
    std::uint32_t code = 0;
    std::uint32_t textId = 0;
};

// Returns an enum map of `codes`. The table contains their strings, which are loaded from the resource module `module`.
// Codes that aren't in the table are left out. Returns null if `codes` or `table` is empty.
std::unique_ptr<VyreEnumMapStatic> createStaticEnumMap(const KivULongList& codes, const CString& module,
                                                       std::span<const VyreCodeText> table);

// Returns an enum map of units. `units` are unit codes (VyreUnitCode). The values in the map are the same codes or, if
// `toSettingsUnits` is set, the format codes of these units (`VyreUnit::settingsCode`).
std::unique_ptr<VyreEnumMapStatic> createUnitEnumMap(const KivULongList& units, bool toSettingsUnits);
// Returns an enum map of precisions. `codes` are precision codes (FormatCodes.h). If `fractional` is set, the strings
// describe angles, such as "1 degree". The values in the map are the same codes or, if `keepCodes` isn't set, the
// numbers of decimals.
std::unique_ptr<VyreEnumMapStatic> createPrecisionEnumMap(const KivULongList& codes, bool fractional, bool keepCodes);

// Each of these functions returns the choices for one setting as an enum map. The comment next to a function names the
// setting. `createFormatComponentEnumMap` lists the settings themselves.
std::unique_ptr<VyreEnumMapStatic> createFormatComponentEnumMap(const KivULongList& codes);
std::unique_ptr<VyreEnumMapStatic> createUnitFormatEnumMap(const KivULongList& codes);   // notation of numbers
std::unique_ptr<VyreEnumMapStatic> createAngleFormatEnumMap(const KivULongList& codes);  // notation of directions
std::unique_ptr<VyreEnumMapStatic> createRoundingEnumMap(const KivULongList& codes);
std::unique_ptr<VyreEnumMapStatic> createFormatEnumMap2449(const KivULongList& codes);     // upper or lower case
std::unique_ptr<VyreEnumMapStatic> createFormatEnumMap2593(const KivULongList& codes);     // how the sign is shown
std::unique_ptr<VyreEnumMapStatic> createFormatEnumMap2609(const KivULongList& codes);     // which part is shown
std::unique_ptr<VyreEnumMapStatic> createFormatEnumMap2657(const KivULongList& codes);     // decimal symbol
std::unique_ptr<VyreEnumMapStatic> createFormatEnumMap2673(const KivULongList& codes);     // station symbol position
std::unique_ptr<VyreEnumMapStatic> createFormatEnumMap2705(const KivULongList& codes);     // hide decimals that are 0
std::unique_ptr<VyreEnumMapStatic> createFormatEnumMap2707(const KivULongList& codes);     // hide leading zeros
std::unique_ptr<VyreEnumMapStatic> createFormatEnumMap2785(const KivULongList& codes);     // bearing or azimuth
std::unique_ptr<VyreEnumMapStatic> createFormatEnumMap2801(const KivULongList& codes);     // grouping symbol
std::unique_ptr<VyreEnumMapStatic> createFormatEnumMap2817(const KivULongList& codes);     // size of digit groups
std::unique_ptr<VyreEnumMapStatic> createSignEnumMap(const KivULongList& codes);           // station symbol
std::unique_ptr<VyreEnumMapStatic> createStationFormatEnumMap(const KivULongList& codes);  // minimum station text width
std::unique_ptr<VyreEnumMapStatic> createTimeUnitEnumMap(const KivULongList& codes);       // unit of time

// Returns the units that users can choose in one of a drawing's unit settings, such as the unit for areas. Returns null
// if `unitSettingId` isn't the id of a unit setting.
std::unique_ptr<VyreEnumMapStatic> getUnitListForSetting(std::uint32_t unitSettingId);
// Returns a type info with which users can edit the unit setting. Returns null if `unitSettingId` isn't the id of a
// unit setting.
std::unique_ptr<VyreAttributeTypeInfo> createUnitEnumTypeInfo(std::uint32_t unitSettingId);
