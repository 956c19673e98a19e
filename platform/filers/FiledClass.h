#pragma once

#include "filers/FieldFiler.h"

// What a drawing file says of an object's class, whether that is loaded or not.
struct FiledClass {
    CString name;
    CString dxfName;
    CString appName;
    std::uint32_t proxyFlags = 0;
    std::int32_t dwgVersion = 0;
    std::int32_t maintVersion = 0;
    bool isEntity = false;

    template <class Fields>
    Quarn::ErrorStatus fields(Fields& record) {
        record.value(name);
        record.value(dxfName);
        record.value(appName);
        record.value(proxyFlags);
        record.value(dwgVersion);
        record.value(maintVersion);
        record.value(isEntity);
        return record.status();
    }
};
