#pragma once

#include "runtime/OxDbObjectId.h"

// Returns the hash of an id, for tables with open addressing whose size is a power of two. Eight consecutive ids get
// neighbouring slots, because callers often look up consecutive ids one after the other.
inline std::size_t hashOf(OxDbObjectId id) {
    std::size_t mixed = (id.value() >> 3) * 0x9E3779B97F4A7C15;
    mixed = (mixed ^ mixed >> 29) * 0xBF58476D1CE4E5B9;
    return ((mixed ^ mixed >> 32) & ~std::size_t{7}) | (id.value() & 7);
}

// Returns the slot to try next if a slot is taken. Skips all eight neighbours, which are usually taken too. Because the
// distance is odd, every slot is eventually tried.
inline std::size_t slotAfter(std::size_t slot, std::size_t mask) {
    return (slot + 9) & mask;
}
