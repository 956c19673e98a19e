#pragma once

#include <memory>

#include "Utils/ModuleText.h"
#include "typeinfo/EnumTypeInfos.h"

// A function that creates a type info, for use in tables. An example is `makeTypeInfo<VyreAttributeTypeInfoInt>`.
using TypeInfoMaker = std::unique_ptr<VyreAttributeTypeInfo> (*)();

template <class Info, auto... arguments>
std::unique_ptr<VyreAttributeTypeInfo> makeTypeInfo() {
    return std::make_unique<Info>(arguments...);
}

// Creates a type info for a choice from a list. `texts` contains the value of each choice and the id of its string.
inline std::unique_ptr<VyreAttributeTypeInfo> makeChoiceTypeInfo(const VyreEnumMapStatic::Table& texts) {
    return std::make_unique<VyreAttributeTypeInfoEnum>(std::make_unique<VyreEnumMapStatic>(texts, vyreResourceModule));
}
