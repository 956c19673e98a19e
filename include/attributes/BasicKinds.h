#pragma once

#include <list>

#include "attributes/VyreAttribute.h"

// Those that users can choose for attributes of their own.
inline void getBasicKinds(std::list<std::uint32_t>& kinds) {
    kinds = {VyreAttribute::kINT, VyreAttribute::kDOUBLE, VyreAttribute::kBOOL, VyreAttribute::kSTRING};
}
