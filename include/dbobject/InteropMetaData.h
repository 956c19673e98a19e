#pragma once

#include "geometry/OxArray.h"
#include "runtime/OxDbObjectId.h"
#include "text/CString.h"

// An attribute of an entity, in the form in which other programs get it. `valueType` says which of the members
// `doubleValue`, `integerValue`, `booleanValue` and `textValue` contains the value.
struct VyreInteropMetaData {
    enum ValueType : std::int32_t { kDouble = 1, kInteger = 2, kBoolean = 3, kText = 4 };

    CString name;
    std::int32_t valueType = 0;
    std::int32_t unitCategory = 0;  // code of the attribute's type, see `getTypeInfoCategory`
    double doubleValue = 0;
    std::int32_t integerValue = 0;
    bool booleanValue = false;
    CString textValue;
    CString formattedValue;  // the value as text, as users see it
    CString categoryName;
    std::uint32_t attributeId = 0;
};

// Appends a record for each attribute that the entity's class provides for other programs. Returns false if the object
// isn't an entity, or if `records` is still empty afterwards. Other programs look up this function by its name, so
// never rename it.
extern "C" bool vyreInterop_getMetaData(const OxDbObjectId* entity, OxArray<VyreInteropMetaData>& records);
