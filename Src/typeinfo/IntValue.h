#pragma once

#include "attributes/VyreAttribute.h"

// Stores the number if the attribute holds a 32-bit integer. Otherwise returns false and changes nothing.
inline bool storeInt(VyreAttribute& value, std::int32_t number) {
    const bool isInt = VyreAttribute::isInt(value.id());
    if (isInt) value.setValue<std::int32_t>(number);
    return isInt;
}
