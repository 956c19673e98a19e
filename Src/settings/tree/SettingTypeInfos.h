#pragma once

#include <initializer_list>
#include <memory>

#include "Utils/ModuleText.h"
#include "typeinfo/TypeInfoNames.h"

// What the tables of settings are made of: a setting's names, and how users see and change its values.

namespace SettingTypeInfos {

using namespace TypeInfoNames;

enum Flags : std::uint32_t {
    kPlain = 0,
    kReadOnly = 1,
    kHidden = 2,
    kFoundByName = 4,
    kHasFields = 8  // a text that may show other attributes
};

struct Row {
    std::uint32_t id;
    const char16_t* name;  // null: it has none
    std::uint32_t text;    // what users call it
    TypeInfoMaker make;
    std::uint32_t category, description = 0, flags = kPlain;
};

void registerSetting(const Row& row);
// For settings whose name or type info is put together.
void registerSetting(const Row& row, const CString& name, TypeInfo info);

// --- how type infos are made ---

// Values and the ids of their texts, in turn.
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
