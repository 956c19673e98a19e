#pragma once

#include <string_view>

#include "runtime/OxRxClass.h"

// Returns whether an object belongs to a class of another module, or to a class derived from it. The classes are
// compared by name, because the other module may not be loaded.
inline bool isOfForeignClass(const OxRxObject* object, std::u16string_view className) {
    const auto isWanted = [className](const char16_t* name) {
        for (const char16_t c : className)
            if (*name++ != c) return false;  // `name` may end first
        return !*name;
    };
    const OxRxClass* own = object ? object->isA() : nullptr;
    while (own && !isWanted(own->name())) own = own->myParent();
    return own;
}
