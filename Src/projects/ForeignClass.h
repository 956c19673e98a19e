#pragma once

#include <algorithm>
#include <string_view>

#include "runtime/OxRxClass.h"

// Whether an object is of another module's class: by name, since that module needn't be there.
inline bool isOfForeignClass(const OxRxObject* object, std::u16string_view className) {
    const auto isWanted = [className](const char16_t* name) {
        return std::equal(className.begin(), className.end(), name) && !name[className.size()];
    };
    const OxRxClass* own = object ? object->isA() : nullptr;
    while (own && !isWanted(own->name())) own = own->myParent();
    return own;
}
