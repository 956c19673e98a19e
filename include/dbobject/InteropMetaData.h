#pragma once

#include "geometry/OxArray.h"
#include "runtime/OxDbObjectId.h"
#include "text/CString.h"

// An attribute of an entity, as other programs get it. `valueType` says which of the four values is used.
struct VyreInteropMetaData {
    enum ValueType : std::int32_t { kDouble = 1, kInteger = 2, kBoolean = 3, kText = 4 };

    CString name;
    std::int32_t valueType = 0;
    std::int32_t unitCategory = 0;  // as returned by `getTypeInfoCategory`
    double doubleValue = 0;
    std::int32_t integerValue = 0;
    bool booleanValue = false;
    CString textValue;
    CString formattedValue;  // as it is shown to users
    CString categoryName;
    std::uint32_t attributeId = 0;
};

// Appends a record for each attribute that the entity shows to users. Returns false if the object isn't an entity, or
// if `records` is still empty afterwards. Other programs find this function by its name, so it must not change.
extern "C" bool vyreInterop_getMetaData(const OxDbObjectId* entity, OxArray<VyreInteropMetaData>& records);
