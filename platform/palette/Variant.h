#pragma once

#include "palette/Bstr.h"
#include "palette/SafeArray.h"

// A Boolean value, in which -1 is true.
using VARIANT_BOOL = std::int16_t;
inline constexpr VARIANT_BOOL VARIANT_TRUE = -1;
inline constexpr VARIANT_BOOL VARIANT_FALSE = 0;

// A value with its type, for calls between modules and from scripts. It is plain data, and all zeros mean that it is
// empty. The owner must clear it at the end. The id of an object is passed as its 64-bit value, with the type `VT_UI8`.
struct VARIANT {
    VARTYPE vt;
    std::uint16_t reserved[3];
    union {
        std::int64_t llVal;
        std::uint64_t ullVal;
        std::int32_t lVal;
        std::uint32_t ulVal;
        std::int16_t iVal;
        std::uint16_t uiVal;
        std::int8_t cVal;
        std::uint8_t bVal;
        float fltVal;
        double dblVal;  // also VT_DATE
        VARIANT_BOOL boolVal;
        BSTR bstrVal;
        IUnknown* punkVal;
        SafeArray* parray;
    };
};
static_assert(sizeof(VARIANT) == 16);

void VariantInit(VARIANT* variant);
// Frees the string or array, or releases the object, and makes the value empty. Fails and changes nothing if an array
// is locked or the type is unknown.
HRESULT VariantClear(VARIANT* variant);
// Replaces the target's value by a copy. Does nothing if target and source are the same.
HRESULT VariantCopy(VARIANT* target, const VARIANT* source);
// Converts a value to another type. Target and source may be the same. After a failure, the target is unchanged. In
// text, the decimal symbol of numbers is always ".", whatever the locale is.
HRESULT VariantChangeType(VARIANT* target, const VARIANT* source, std::uint16_t flags, VARTYPE type);
