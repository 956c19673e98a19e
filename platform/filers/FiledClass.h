#pragma once

#include "filers/FieldFiler.h"

// What a drawing file stores about a class of objects. The class itself needn't be loaded.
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
