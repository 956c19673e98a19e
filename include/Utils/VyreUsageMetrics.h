#pragma once

#include <functional>
#include <string>
#include <variant>

#include "Utils/UsageCounterBlock.h"

class KivStreamQuarn;

// Counts how often the product's features are used and how long they take. Each counter has a name, which is only used
// in the report.
class VyreUsageMetrics : public UsageCounterBlock<67> {
public:
    static VyreUsageMetrics& getUsageMetrics();

    // Doesn't change the counters.
    void setActive(bool active) { active_ = active; }

    void resetCounter(std::int32_t counter) { counters_[counter] = 0; }
    // Throws `std::out_of_range` if there is no such counter.
    std::int64_t counterValue(std::int32_t counter) const;
    // Returns whether any counter is above 0.
    bool hasUsage() const;

    // An integer, or a time in seconds.
    using Value = std::variant<std::int64_t, double>;
    // Calls `report` for every counter, even if the metrics aren't active, and then sets all counters to 0.
    void reportUsageMetrics(const std::function<void(const std::u16string& name, const Value& value)>& report);
};

using VyreMetricsTimer = UsageScope<VyreUsageMetrics, VyreUsageMetrics::getUsageMetrics>;

// Measures the time for drawing on the screen. Uses one counter for views from above, and another one for all other
// views. Nothing is measured while the user drags an object, or if something is drawn for another purpose than the
// screen.
class VyreMetricsDrawTimer : public VyreMetricsTimer {
public:
    VyreMetricsDrawTimer(const KivStreamQuarn* stream, std::int32_t planCounter, std::int32_t otherCounter,
                         bool fine = false);
};
