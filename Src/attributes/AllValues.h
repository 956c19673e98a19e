#pragma once

#include <utility>

// For copying and reading many values: while it lives, a bucket that runs out of memory throws, so that nobody takes a
// part for the whole. By itself it answers false, as it does for an id that it refuses.
class AllValues {
public:
    AllValues() : former_(std::exchange(areWanted_, true)) {}
    ~AllValues() { areWanted_ = former_; }
    AllValues(const AllValues&) = delete;
    AllValues& operator=(const AllValues&) = delete;

    static bool areWanted() { return areWanted_; }

private:
    const bool former_;
    static inline thread_local bool areWanted_ = false;
};
