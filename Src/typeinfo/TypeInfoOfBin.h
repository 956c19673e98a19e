#pragma once

#include "attributes/IVyreAttributeBin.h"
#include "host/OxDbHostApplicationServices.h"
#include "typeinfo/VyreAttributeTypeInfo.h"

// Returns a copy of the type info that the bin uses for the id. If `bin` is null, returns that of the working drawing.
inline std::unique_ptr<const VyreAttributeTypeInfo> typeInfoOfBin(const IVyreAttributeBin* bin, std::uint32_t id) {
    if (bin) return std::unique_ptr<const VyreAttributeTypeInfo>(bin->getTypeInfoCopy(id));
    const auto* const info = VyreAttribute::getTypeInfo(id, oxdbHostApplicationServices()->workingDatabase());
    return info ? info->duplicate() : nullptr;
}
