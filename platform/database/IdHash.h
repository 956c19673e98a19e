#pragma once

#include "runtime/OxDbObjectId.h"

// For tables with open addressing whose size is a power of two. Ids that were given one after the other stay
// neighbours, eight at a time: who has looked for one mostly looks for the next.
inline std::size_t hashOf(OxDbObjectId id) {
    std::size_t mixed = (id.value() >> 3) * 0x9E3779B97F4A7C15;
    mixed = (mixed ^ mixed >> 29) * 0xBF58476D1CE4E5B9;
    return ((mixed ^ mixed >> 32) & ~std::size_t{7}) | (id.value() & 7);
}

// Where to look on when a slot is taken: past all eight neighbours, who are mostly there too. Odd, so that it comes to
// every slot.
inline std::size_t slotAfter(std::size_t slot, std::size_t mask) {
    return (slot + 9) & mask;
}
