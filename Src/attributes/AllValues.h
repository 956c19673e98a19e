#pragma once

#include "runtime/ScopedValue.h"

// For copying and reading many values: while it lives, a bucket that runs out of memory throws, so that nobody takes a
// part for the whole. By itself it answers false, as it does for an id that it refuses.
class AllValues {
public:
    static bool areWanted() { return areWanted_; }

private:
    static inline thread_local bool areWanted_ = false;
    const ScopedValue<bool> scope_{areWanted_, true};
};
