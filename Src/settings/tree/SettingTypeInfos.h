#pragma once

#include <initializer_list>
#include <memory>

#include "Utils/ModuleText.h"
#include "typeinfo/TypeInfoNames.h"

// Helps to write the tables of settings (SettingsCatalogue.cpp, LandXmlCatalogue.cpp). Each row contains the names of a
// setting and a function that makes its type info. The type info says how users see and change the value.

namespace SettingTypeInfos {

using namespace TypeInfoNames;

enum Flags : std::uint32_t {
    kPlain = 0,
    kReadOnly = 1,
    kHidden = 2,
    kFoundByName = 4,
    kHasFields = 8  // the value is text that may contain codes for properties of objects
};

struct Row {
    std::uint32_t id;
    const char16_t* name;  // name in all languages, or null
    std::uint32_t text;    // text id of the translated name, which users see
    TypeInfoMaker make;
    std::uint32_t category, description = 0, flags = kPlain;
};

void registerSetting(const Row& row);
// Registers the setting in `row`, but with the given name and type info instead of those in the row.
void registerSetting(const Row& row, const CString& name, TypeInfo info);

// --- functions that create type infos ---

// Returns the type info of a setting whose value users choose from a list. The arguments are pairs: a value, and the id
// of the text that users see for it.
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
