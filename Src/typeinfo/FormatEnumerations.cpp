/*
 * Builds enum maps from lists of codes by finding the text id for each code. Format codes are
 * looked up in a sorted table, while units bring their own text id from `findUnit`. Most of the
 * creating functions come from one macro and differ only in the range of codes they accept. An
 * empty list of codes gives null, codes without a text are skipped silently, and the entries are
 * added in the order of the caller's list.
 */
#include "typeinfo/FormatEnumerations.h"

#include <algorithm>

#include "Utils/ModuleText.h"
#include "typeinfo/UnitChoices.h"
#include "units/VyreFormatInfo.h"

namespace {

#include "typeinfo/FormatCodeTables.inc"

// `texts` finds its rows by binary search, which gives wrong results on an unsorted table. A new
// row must therefore go to its place by code.
static_assert(std::ranges::is_sorted(formatTexts, {}, &VyreCodeText::code));

// Returns the rows of the table with codes from `first` to `last`.
std::span<const VyreCodeText> texts(std::uint32_t first, std::uint32_t last) {
    // Both ends are included: the span starts at the first code that isn't below `first` and stops
    // before the first code above `last`. Gaps in the table do no harm, and a range without rows
    // gives an empty span.
    return {std::ranges::lower_bound(formatTexts, first, {}, &VyreCodeText::code),
            std::ranges::upper_bound(formatTexts, last, {}, &VyreCodeText::code)};
}

// Creates an enum map of those codes that are in the table. `valueOf` converts a code to the value that the enum map
// contains for it.
template <class ValueOf>
std::unique_ptr<VyreEnumMapStatic> mapOf(const KivULongList& codes, const CString& module,
                                         std::span<const VyreCodeText> table, ValueOf valueOf) {
    // Null means that there was nothing to look up. A list that contains only unknown codes gives
    // a map without entries instead, so a caller may meet both.
    if (codes.empty() || table.empty()) return nullptr;
    VyreEnumMapStatic::Table map;
    for (const std::uint32_t code : codes)
        if (const auto row = std::ranges::find(table, code, &VyreCodeText::code); row != table.end())
            map.emplace_back(static_cast<std::uint32_t>(valueOf(code)), row->textId);
    return std::make_unique<VyreEnumMapStatic>(std::move(map), module);
}

// Uses the codes themselves as values and drops those outside the range, even if the table has a
// text for them.
std::unique_ptr<VyreEnumMapStatic> mapOf(const KivULongList& codes, std::uint32_t first, std::uint32_t last) {
    return createStaticEnumMap(codes, vyreResourceModule, texts(first, last));
}

}  // namespace

std::unique_ptr<VyreEnumMapStatic> createStaticEnumMap(const KivULongList& codes, const CString& module,
                                                       std::span<const VyreCodeText> table) {
    return mapOf(codes, module, table, std::identity());
}

std::unique_ptr<VyreEnumMapStatic> createUnitEnumMap(const KivULongList& units, bool toSettingsUnits) {
    VyreEnumMapStatic::Table map;
    // The flag changes only the value of an entry. The text is the same for both kinds of code.
    for (const std::uint32_t code : units)
        if (const VyreUnit* const unit = findUnit(code))
            map.emplace_back(toSettingsUnits ? unit->settingsCode : unit->code, unit->choiceId);
    // The test is on the requested list, not on the units found. If none of the codes is known,
    // the result is an empty map, not null.
    return units.empty() ? nullptr : std::make_unique<VyreEnumMapStatic>(std::move(map), vyreResourceModule);
}

std::unique_ptr<VyreEnumMapStatic> createPrecisionEnumMap(const KivULongList& codes, bool fractional, bool keepCodes) {
    const auto table = fractional ? std::span<const VyreCodeText>(anglePrecisionTexts) : texts(2385, 2397);
    // Rows are always found by the code. If `keepCodes` is false, the map then contains the number
    // of digits in place of the code, so its values can't be used as format codes.
    return mapOf(codes, vyreResourceModule, table,
                 [&](int code) { return keepCodes ? code : VyreFormatInfo::precisionCodeToDigits(code); });
}

#define VYRE_FORMAT_ENUM_MAP(name, first, last)                          \
    std::unique_ptr<VyreEnumMapStatic> name(const KivULongList& codes) { \
        return mapOf(codes, first, last);                                \
    }
// The numbers are the first and last accepted code. For example, `createTimeUnitEnumMap` with 300,
// 304 and 2049 looks for 300 and 304 and drops 2049.
VYRE_FORMAT_ENUM_MAP(createTimeUnitEnumMap, 300, 304)
VYRE_FORMAT_ENUM_MAP(createFormatComponentEnumMap, 2049, 2066)
VYRE_FORMAT_ENUM_MAP(createRoundingEnumMap, 2433, 2436)
VYRE_FORMAT_ENUM_MAP(createFormatEnumMap2449, 2449, 2452)
VYRE_FORMAT_ENUM_MAP(createUnitFormatEnumMap, 2465, 2476)
VYRE_FORMAT_ENUM_MAP(createAngleFormatEnumMap, 2545, 2557)
VYRE_FORMAT_ENUM_MAP(createFormatEnumMap2593, 2593, 2599)
VYRE_FORMAT_ENUM_MAP(createFormatEnumMap2609, 2609, 2620)
VYRE_FORMAT_ENUM_MAP(createFormatEnumMap2657, 2657, 2660)
VYRE_FORMAT_ENUM_MAP(createFormatEnumMap2673, 2673, 2677)
VYRE_FORMAT_ENUM_MAP(createSignEnumMap, 2689, 2697)
VYRE_FORMAT_ENUM_MAP(createFormatEnumMap2705, 2705, 2706)
VYRE_FORMAT_ENUM_MAP(createFormatEnumMap2707, 2707, 2708)
VYRE_FORMAT_ENUM_MAP(createStationFormatEnumMap, 2721, 2753)
VYRE_FORMAT_ENUM_MAP(createFormatEnumMap2785, 2785, 2787)
VYRE_FORMAT_ENUM_MAP(createFormatEnumMap2801, 2801, 2805)
VYRE_FORMAT_ENUM_MAP(createFormatEnumMap2817, 2817, 2821)
#undef VYRE_FORMAT_ENUM_MAP

std::unique_ptr<VyreEnumMapStatic> getUnitListForSetting(std::uint32_t unitSettingId) {
    // The first group that lists the setting wins, so a setting should belong to one group only.
    // The entries contain unit codes, not settings codes.
    for (const auto& choice : UnitChoices::ofSettings)
        if (std::ranges::find(choice.settings, unitSettingId) != choice.settings.end())
            return createUnitEnumMap(choice.units, false);
    return nullptr;
}
