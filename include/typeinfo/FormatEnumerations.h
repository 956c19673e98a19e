#pragma once

#include <cstdint>
#include <memory>
#include <span>

#include "attributes/VyreEnumMap.h"

class VyreAttributeTypeInfo;

// The vocabulary of number formats: for each setting the codes that can be chosen, with the texts that show them.
//
// A code is the id of a built-in atom; FormatCodes.h names those that the module itself looks at. Here they are only
// listed: a map of some codes is made by `createRoundingEnumMap({kRoundNearest, kRoundUp})` and its like.

// The settings themselves. Each has its own range of codes.
enum VyreFormatComponent : std::uint32_t {
    kUnitComponent = 2049,
    kNumberFormComponent = 2050,  // of angles, grades and stations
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

// A line in a table of codes.
struct VyreCodeText {
    std::uint32_t code = 0;
    std::uint32_t textId = 0;
};

// The listed codes that the table knows, with its texts. Null without codes or without a table; codes that it doesn't
// know are left out. So do all that follow.
std::unique_ptr<VyreEnumMapStatic> createStaticEnumMap(const KivULongList& codes, const CString& module,
                                                       std::span<const VyreCodeText> table);

// Takes unit codes (UnitTable.h). The map holds these, or with `toSettingsUnits` the codes that settings have for them.
std::unique_ptr<VyreEnumMapStatic> createUnitEnumMap(const KivULongList& units, bool toSettingsUnits);
// Takes precision codes. `fractional` precisions are those of degrees, minutes and seconds. The map holds the codes, or
// without `keepCodes` the numbers of digits.
std::unique_ptr<VyreEnumMapStatic> createPrecisionEnumMap(const KivULongList& codes, bool fractional, bool keepCodes);

std::unique_ptr<VyreEnumMapStatic> createFormatComponentEnumMap(const KivULongList& codes);
std::unique_ptr<VyreEnumMapStatic> createUnitFormatEnumMap(const KivULongList& codes);   // VyreNumberForm
std::unique_ptr<VyreEnumMapStatic> createAngleFormatEnumMap(const KivULongList& codes);  // bearings: 2545 to 2557
std::unique_ptr<VyreEnumMapStatic> createRoundingEnumMap(const KivULongList& codes);
std::unique_ptr<VyreEnumMapStatic> createFormatEnumMap2449(const KivULongList& codes);     // letter cases
std::unique_ptr<VyreEnumMapStatic> createFormatEnumMap2593(const KivULongList& codes);     // VyreSignFormat
std::unique_ptr<VyreEnumMapStatic> createFormatEnumMap2609(const KivULongList& codes);     // VyreOutputPart
std::unique_ptr<VyreEnumMapStatic> createFormatEnumMap2657(const KivULongList& codes);     // decimal symbols
std::unique_ptr<VyreEnumMapStatic> createFormatEnumMap2673(const KivULongList& codes);     // places of station symbols
std::unique_ptr<VyreEnumMapStatic> createFormatEnumMap2705(const KivULongList& codes);     // zero fractions
std::unique_ptr<VyreEnumMapStatic> createFormatEnumMap2707(const KivULongList& codes);     // leading zeros
std::unique_ptr<VyreEnumMapStatic> createFormatEnumMap2785(const KivULongList& codes);     // VyreDirectionStyle
std::unique_ptr<VyreEnumMapStatic> createFormatEnumMap2801(const KivULongList& codes);     // grouping symbols
std::unique_ptr<VyreEnumMapStatic> createFormatEnumMap2817(const KivULongList& codes);     // grouping patterns
std::unique_ptr<VyreEnumMapStatic> createSignEnumMap(const KivULongList& codes);           // station symbols
std::unique_ptr<VyreEnumMapStatic> createStationFormatEnumMap(const KivULongList& codes);  // minimum widths
std::unique_ptr<VyreEnumMapStatic> createTimeUnitEnumMap(const KivULongList& codes);       // unit codes of times

// The units that can be chosen in a drawing's unit setting, given by its attribute id. Null for any other id.
std::unique_ptr<VyreEnumMapStatic> getUnitListForSetting(std::uint32_t unitSettingId);
// A type info for the unit setting itself.
std::unique_ptr<VyreAttributeTypeInfo> createUnitEnumTypeInfo(std::uint32_t unitSettingId);
