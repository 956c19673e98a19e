/*
 * Builds strings and object references for COM callers. The string is made before the target is
 * touched, so that a throw leaves the former value in place.
 */
#include "palette/ComObject.h"

int ComObjectCount::living = 0;

BSTR newBstr(TextView text) {
    const BSTR made = SysAllocStringLen(text.data(), static_cast<std::uint32_t>(text.size()));
    return made ? made : throw _com_error(E_OUTOFMEMORY);
}

void putText(VARIANT& value, TextView text) {
    const BSTR made = newBstr(text);
    VariantInit(&value);
    value.vt = VT_BSTR;
    value.bstrVal = made;
}

void putObject(VARIANT& value, IUnknown* object) {
    if (object) object->AddRef();
    VariantInit(&value);
    value.vt = VT_UNKNOWN;
    value.punkVal = object;
}
