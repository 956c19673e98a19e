#pragma once

#include "Utils/UsageCounterBlock.h"

// Counters for a measurement. To measure, call `start`, let the product do its work, read the values and call `stop`.
// Both `start` and `stop` set all counters to 0. Only one measurement is possible at a time.
//
// The counters 0, 1 and 2 count the errors, warnings and informational events that are added to event logs. Callers
// define the meaning of the others.
class VyreUsageCounters : public UsageCounterBlock<33> {
public:
    static VyreUsageCounters& getUsageCounters();

    // These throw `std::runtime_error` and change nothing if they are called in the wrong order.
    void start();
    void stop();
    std::int64_t value(std::int32_t counter) const;
};

using VyreUsageTimer = UsageScope<VyreUsageCounters, VyreUsageCounters::getUsageCounters>;
