#pragma once

#include "attributes/VyreAttribute.h"

// Stores a number where the value is a 32-bit one; false, and no change, for other kinds.
inline bool storeInt(VyreAttribute& value, std::int32_t number) {
    switch (value.kind()) {
        case VyreAttribute::kINT:
        case VyreAttribute::kBOOL:
        case VyreAttribute::kATOM:
        case VyreAttribute::kENUM:
            value.setValue<std::int32_t>(number);
            return true;
        default:
            return false;
    }
}
