#pragma once

#include "Utils/UsageCounterBlock.h"

// Counters for one measurement at a time: start it, let the product work, read the values, stop it. Starting and
// stopping both set all counters to 0.
//
// Counters 0, 1 and 2 are the errors, warnings and informations of the event logs; the others are the callers' own.
class VyreUsageCounters : public UsageCounterBlock<33> {
public:
    static VyreUsageCounters& getUsageCounters();

    // These three throw std::runtime_error when called out of turn, and change nothing then.
    void start();
    void stop();
    std::int64_t value(std::int32_t counter) const;
};

using VyreUsageTimer = UsageScope<VyreUsageCounters, VyreUsageCounters::getUsageCounters>;
