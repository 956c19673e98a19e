#pragma once

#include "assoc/OwnCopy.h"
#include "filers/FieldFiler.h"

// Files a part of a record that may be missing: whether it is there, then the part.
template <class Fields, class T, class File>
void fileOptional(Fields& record, OwnCopy<T>& part, File&& file) {
    bool isThere = static_cast<bool>(part);
    record.value(isThere);
    if constexpr (Fields::reading) {
        part.reset();
        if (isThere) part.emplace();
    }
    if (isThere) file(*part);
}

// The same for a part that files itself.
template <class Fields, class T>
void fileOptional(Fields& record, OwnCopy<T>& part, int version) {
    fileOptional(record, part, [&](T& present) {
        if constexpr (Fields::reading)
            present.dwgInFields(record.filer, version);
        else
            present.dwgOutFields(record.filer, version);
    });
}
