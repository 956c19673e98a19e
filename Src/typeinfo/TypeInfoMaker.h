#pragma once

#include <memory>

#include "Utils/ModuleText.h"
#include "typeinfo/EnumTypeInfos.h"

// A function that creates a type info. Tables contain such functions, for example
// `makeTypeInfo<VyreAttributeTypeInfoInt>`.
using TypeInfoMaker = std::unique_ptr<VyreAttributeTypeInfo> (*)();

template <class Info, auto... arguments>
std::unique_ptr<VyreAttributeTypeInfo> makeTypeInfo() {
    return std::make_unique<Info>(arguments...);
}

// Creates a type info for a choice between the values of a table. The table also contains the id of the string for each
// value.
inline std::unique_ptr<VyreAttributeTypeInfo> makeChoiceTypeInfo(const VyreEnumMapStatic::Table& texts) {
    return std::make_unique<VyreAttributeTypeInfoEnum>(std::make_unique<VyreEnumMapStatic>(texts, vyreResourceModule));
}
