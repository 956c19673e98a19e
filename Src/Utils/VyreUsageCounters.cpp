#include "Utils/VyreUsageCounters.h"

#include <stdexcept>

VyreUsageCounters& VyreUsageCounters::getUsageCounters() {
    static VyreUsageCounters counters;
    return counters;
}

void VyreUsageCounters::start() {
    if (active_) throw std::runtime_error("Do not start the same scope twice!");
    counters_.fill(0);
    active_ = true;
}

void VyreUsageCounters::stop() {
    if (!active_) throw std::runtime_error("No active scope started!");
    counters_.fill(0);
    active_ = false;
}

std::int64_t VyreUsageCounters::value(std::int32_t counter) const {
    if (!active_) throw std::runtime_error("No active scope started!");
    return counters_[counter];
}
