#pragma once

#include <list>

#include "attributes/VyreAttribute.h"

// Gets the kinds of values that users can choose when they define an attribute.
inline void getBasicKinds(std::list<std::uint32_t>& kinds) {
    kinds = {VyreAttribute::kINT, VyreAttribute::kDOUBLE, VyreAttribute::kBOOL, VyreAttribute::kSTRING};
}
