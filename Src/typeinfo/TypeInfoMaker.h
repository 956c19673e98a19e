#pragma once

#include <memory>

#include "Utils/ModuleText.h"
#include "typeinfo/EnumTypeInfos.h"

// How tables name the type infos that they make: `makeTypeInfo<VyreAttributeTypeInfoInt>`.
using TypeInfoMaker = std::unique_ptr<VyreAttributeTypeInfo> (*)();

template <class Info, auto... arguments>
std::unique_ptr<VyreAttributeTypeInfo> makeTypeInfo() {
    return std::make_unique<Info>(arguments...);
}

// One of the values of a table, each with the id of its text.
inline std::unique_ptr<VyreAttributeTypeInfo> makeChoiceTypeInfo(const VyreEnumMapStatic::Table& texts) {
    return std::make_unique<VyreAttributeTypeInfoEnum>(std::make_unique<VyreEnumMapStatic>(texts, vyreResourceModule));
}
