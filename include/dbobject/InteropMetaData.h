#pragma once

#include "geometry/OxArray.h"
#include "runtime/OxDbObjectId.h"
#include "text/CString.h"

// One attribute of an entity as other programs get it. Of the four values the one counts that `valueType` names.
struct VyreInteropMetaData {
    enum ValueType : std::int32_t { kDouble = 1, kInteger = 2, kBoolean = 3, kText = 4 };

    CString name;
    std::int32_t valueType = 0;
    std::int32_t unitCategory = 0;  // getTypeInfoCategory
    double doubleValue = 0;
    std::int32_t integerValue = 0;
    bool booleanValue = false;
    CString textValue;
    CString formattedValue;  // as users see it
    CString categoryName;
    std::uint32_t attributeId = 0;
};

// Appends a record for each attribute that the entity shows. False when the array is empty afterwards, and for what is
// no entity. Other programs find the function by its name.
extern "C" bool vyreInterop_getMetaData(const OxDbObjectId* entity, OxArray<VyreInteropMetaData>& records);
