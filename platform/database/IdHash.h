#pragma once

#include <bit>

#include "runtime/OxDbObjectId.h"

// For tables with open addressing whose size is a power of two. Ids that were given one after the other stay
// neighbours, eight at a time: who has looked for one mostly looks for the next.
inline std::size_t hashOf(OxDbObjectId id) {
    const std::size_t mixed = std::rotr((id.value() >> 3) * 0x9E3779B97F4A7C15, 24);
    return (mixed & ~std::size_t{7}) | (id.value() & 7);
}
