#pragma once

#include "attributes/VyreAttribute.h"

// Stores the number if the attribute holds a 32-bit integer. Otherwise returns false and changes nothing.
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
