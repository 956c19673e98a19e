#pragma once

#include <cstdint>
#include <memory>
#include <span>

#include "attributes/VyreEnumMap.h"

class VyreAttributeTypeInfo;

// The choices for the settings of number formats. Each setting has a list of codes, and a string for each code.
//
// A code is the id of a built-in atom. FormatCodes.h defines constants for the codes that this module uses itself. The
// functions below make an enum map of some codes, for example `createRoundingEnumMap({kRoundNearest, kRoundUp})`.

// The settings of a number format. Each has a separate range of codes.
enum VyreFormatComponent : std::uint32_t {
    kUnitComponent = 2049,
    kNumberFormComponent = 2050,  // for angles, grades and stations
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

// A code and the id of its string.
struct VyreCodeText {
    std::uint32_t code = 0;
    std::uint32_t textId = 0;
};

// Returns an enum map with those of the codes that are in the table. Returns null if there are no codes or the table is
// empty. The same applies to the functions below.
std::unique_ptr<VyreEnumMapStatic> createStaticEnumMap(const KivULongList& codes, const CString& module,
                                                       std::span<const VyreCodeText> table);

// `units` are unit codes (UnitTable.h). The map contains the same codes or, if `toSettingsUnits` is set, the codes that
// settings use for these units.
std::unique_ptr<VyreEnumMapStatic> createUnitEnumMap(const KivULongList& units, bool toSettingsUnits);
// `codes` are precision codes. If `fractional` is set, their strings describe degrees, minutes and seconds. The map
// contains the codes or, if `keepCodes` isn't set, the numbers of digits.
std::unique_ptr<VyreEnumMapStatic> createPrecisionEnumMap(const KivULongList& codes, bool fractional, bool keepCodes);

// The comment after each function says what the codes stand for.
std::unique_ptr<VyreEnumMapStatic> createFormatComponentEnumMap(const KivULongList& codes);
std::unique_ptr<VyreEnumMapStatic> createUnitFormatEnumMap(const KivULongList& codes);   // VyreNumberForm
std::unique_ptr<VyreEnumMapStatic> createAngleFormatEnumMap(const KivULongList& codes);  // notations of bearings
std::unique_ptr<VyreEnumMapStatic> createRoundingEnumMap(const KivULongList& codes);
std::unique_ptr<VyreEnumMapStatic> createFormatEnumMap2449(const KivULongList& codes);     // upper and lower case
std::unique_ptr<VyreEnumMapStatic> createFormatEnumMap2593(const KivULongList& codes);     // VyreSignFormat
std::unique_ptr<VyreEnumMapStatic> createFormatEnumMap2609(const KivULongList& codes);     // VyreOutputPart
std::unique_ptr<VyreEnumMapStatic> createFormatEnumMap2657(const KivULongList& codes);     // decimal symbols
std::unique_ptr<VyreEnumMapStatic> createFormatEnumMap2673(const KivULongList& codes);     // station symbol positions
std::unique_ptr<VyreEnumMapStatic> createFormatEnumMap2705(const KivULongList& codes);     // fractions that are 0
std::unique_ptr<VyreEnumMapStatic> createFormatEnumMap2707(const KivULongList& codes);     // leading zeros
std::unique_ptr<VyreEnumMapStatic> createFormatEnumMap2785(const KivULongList& codes);     // VyreDirectionStyle
std::unique_ptr<VyreEnumMapStatic> createFormatEnumMap2801(const KivULongList& codes);     // grouping symbols
std::unique_ptr<VyreEnumMapStatic> createFormatEnumMap2817(const KivULongList& codes);     // grouping patterns
std::unique_ptr<VyreEnumMapStatic> createSignEnumMap(const KivULongList& codes);           // station symbols
std::unique_ptr<VyreEnumMapStatic> createStationFormatEnumMap(const KivULongList& codes);  // minimum widths
std::unique_ptr<VyreEnumMapStatic> createTimeUnitEnumMap(const KivULongList& codes);       // units of time

// Returns the units that can be chosen in a unit setting of a drawing. Returns null if the attribute id isn't that of a
// unit setting.
std::unique_ptr<VyreEnumMapStatic> getUnitListForSetting(std::uint32_t unitSettingId);
// Returns a type info for the unit setting itself, or null.
std::unique_ptr<VyreAttributeTypeInfo> createUnitEnumTypeInfo(std::uint32_t unitSettingId);
