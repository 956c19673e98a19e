#pragma once

#include <memory>

#include "typeinfo/VyreAttributeTypeInfo.h"

// How tables name the type infos that they make: `makeTypeInfo<VyreAttributeTypeInfoInt>`.
using TypeInfoMaker = std::unique_ptr<VyreAttributeTypeInfo> (*)();

template <class Info, auto... arguments>
std::unique_ptr<VyreAttributeTypeInfo> makeTypeInfo() {
    return std::make_unique<Info>(arguments...);
}
