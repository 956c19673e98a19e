#pragma once

#include <string_view>

#include "runtime/OxRxClass.h"

// Whether an object is of another module's class: by name, since that module needn't be there.
inline bool isOfForeignClass(const OxRxObject* object, std::u16string_view className) {
    const auto isWanted = [className](const char16_t* name) {
        for (const char16_t c : className)
            if (*name++ != c) return false;  // at its end at the latest
        return !*name;
    };
    const OxRxClass* own = object ? object->isA() : nullptr;
    while (own && !isWanted(own->name())) own = own->myParent();
    return own;
}
