#pragma once

#include <initializer_list>
#include <memory>

#include "Utils/ModuleText.h"
#include "typeinfo/TypeInfoNames.h"

// Used by the tables of settings. A row contains the names of a setting and its type info, which says how users see and
// change the value.

namespace SettingTypeInfos {

using namespace TypeInfoNames;

enum Flags : std::uint32_t {
    kPlain = 0,
    kReadOnly = 1,
    kHidden = 2,
    kFoundByName = 4,
    kHasFields = 8  // text that may contain property fields
};

struct Row {
    std::uint32_t id;
    const char16_t* name;  // null if there is none
    std::uint32_t text;    // id of the name that users see
    TypeInfoMaker make;
    std::uint32_t category, description = 0, flags = kPlain;
};

void registerSetting(const Row& row);
// For settings whose name or type info isn't in the row.
void registerSetting(const Row& row, const CString& name, TypeInfo info);

// --- functions that create type infos ---

// The arguments are pairs: a value and the id of its text.
template <std::uint32_t... valuesAndTexts>
TypeInfo choices() {
    constexpr std::uint32_t all[] = {valuesAndTexts...};
    VyreEnumMapStatic::Table texts;
    for (std::size_t i = 0; i < std::size(all); i += 2) texts.emplace_back(all[i], all[i + 1]);
    return makeChoiceTypeInfo(texts);
}
template <std::uint32_t unitSetting>
TypeInfo unitsOf() {
    return createUnitEnumTypeInfo(unitSetting);
}

}  // namespace SettingTypeInfos
