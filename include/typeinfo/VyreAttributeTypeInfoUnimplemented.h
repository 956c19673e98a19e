#pragma once

#include "typeinfo/VyreAttributeTypeInfo.h"

// The type info for values that users never see or type. It refuses all text and all values, and shows nothing.
class VyreAttributeTypeInfoUnimplemented : public VyreAttributeTypeInfo {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoUnimplemented);

    VyreAttributeTypeInfoUnimplemented() { setCategory(0); }
    bool parseValue(const CString&, VyreAttribute&, OxDbObjectId, CString*) const override { return false; }
    bool validateValue(const VyreAttribute&, OxDbObjectId, CString*, char16_t) const override { return false; }
    CString formatValue(const VyreAttribute&, const VyreFormatInfo&, OxDbDatabase*) const override { return {}; }
    CString formatValueForObject(const VyreAttribute&, OxDbObjectId) const override { return {}; }
};
