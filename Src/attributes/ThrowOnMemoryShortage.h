#pragma once

#include "runtime/ScopedValue.h"

// As long as an object of this class exists, a bucket on the same thread throws `std::bad_alloc` if memory runs out.
// Use it while copying or reading many values, so that an incomplete copy isn't taken for a complete one. Without it,
// `VyreAttributeBucket::setAttribute` only returns false, as it also does for an id that it refuses.
class ThrowOnMemoryShortage {
public:
    static bool mustThrow() { return areWanted_; }

private:
    static inline thread_local bool areWanted_ = false;
    const ScopedValue<bool> scope_{areWanted_, true};
};
