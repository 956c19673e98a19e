#pragma once

#include "attributes/IVyreAttributeBin.h"
#include "host/OxDbHostApplicationServices.h"
#include "typeinfo/VyreAttributeTypeInfo.h"

// Returns a copy of the type info for the attribute `id` of an object. `bin` contains the object's attributes. If `bin`
// is null, returns the type info that `drawing` has for this id.
inline std::unique_ptr<const VyreAttributeTypeInfo> typeInfoOfBin(
    const IVyreAttributeBin* bin, std::uint32_t id,
    OxDbDatabase* drawing = oxdbHostApplicationServices()->workingDatabase()) {
    if (bin) return std::unique_ptr<const VyreAttributeTypeInfo>(bin->getTypeInfoCopy(id));
    const auto* const info = VyreAttribute::getTypeInfo(id, drawing);
    return info ? info->duplicate() : nullptr;
}
