#pragma once

#include <array>
#include <cstdint>
#include <optional>

#include "utilities/Stopwatch.h"

// Counters for the whole process. They only count while the block is active. At first, it is inactive and all counters
// are 0.
//
// Callers must pass an index below `Size`.
template <int Size>
class UsageCounterBlock {
public:
    bool isActive() const { return active_; }
    void addUsageCounter(std::int32_t counter, std::int64_t amount) {
        if (active_) counters_[counter] += amount;
    }

protected:
    bool active_ = false;
    std::array<std::int64_t, Size> counters_{};
};

// Adds the time between its construction and its destruction to a counter, in milliseconds or with `fine` in
// microseconds.
//
// The time is only added if the block is active at both moments. Without a counter, nothing is measured.
template <class Block, Block& (*block)()>
class UsageScope {
public:
    explicit UsageScope(std::optional<std::int32_t> counter, bool fine = false)
        : active_(counter && block().isActive()), fine_(fine), counter_(counter.value_or(0)) {}
    ~UsageScope() {
        if (active_) block().addUsageCounter(counter_, fine_ ? stopwatch_.microseconds() : stopwatch_.milliseconds());
    }
    UsageScope(const UsageScope&) = delete;
    UsageScope& operator=(const UsageScope&) = delete;

private:
    Stopwatch stopwatch_;
    bool active_;
    bool fine_;
    std::int32_t counter_;
};
