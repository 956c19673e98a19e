#pragma once

#include "palette/Bstr.h"
#include "palette/SafeArray.h"

// -1 is true.
using VARIANT_BOOL = std::int16_t;
inline constexpr VARIANT_BOOL VARIANT_TRUE = -1;
inline constexpr VARIANT_BOOL VARIANT_FALSE = 0;

// One value with its type, for calls between modules and from scripts. Plain bytes: all zero is empty, and who holds
// one clears it in the end. An object id travels as its 64-bit value in VT_UI8.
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
// Frees a text, gives back an object, destroys an array. Fails, and changes nothing, for a locked array and for a type
// that isn't known.
HRESULT VariantClear(VARIANT* variant);
// The target is cleared first. Copying onto itself does nothing.
HRESULT VariantCopy(VARIANT* target, const VARIANT* source);
// Both may be the same. After a failure the target is as it was. Numbers in texts are written with ".", wherever the
// user lives.
HRESULT VariantChangeType(VARIANT* target, const VARIANT* source, std::uint16_t flags, VARTYPE type);
