#pragma once

#include <array>
#include <cstdint>
#include <optional>

#include "utilities/Stopwatch.h"

// Numbers of the whole process that are added up while somebody wants to know them. Off, and all 0, at first.
//
// Callers keep the index below `Size`.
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

// Adds the time from its making to its end to a counter: milliseconds, or microseconds when `fine`.
//
// It counts only when the block is active at both ends, and never without a counter.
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
