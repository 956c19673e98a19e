#pragma once

#include "attributes/IVyreAttributeBin.h"
#include "host/OxDbHostApplicationServices.h"
#include "typeinfo/VyreAttributeTypeInfo.h"

// What an id means to a bin, or in the working drawing without one.
inline std::unique_ptr<const VyreAttributeTypeInfo> typeInfoOfBin(const IVyreAttributeBin* bin, std::uint32_t id) {
    if (bin) return std::unique_ptr<const VyreAttributeTypeInfo>(bin->getTypeInfoCopy(id));
    const auto* const info = VyreAttribute::getTypeInfo(id, oxdbHostApplicationServices()->workingDatabase());
    return info ? info->duplicate() : nullptr;
}
