#pragma once

#include <functional>
#include <string>
#include <variant>

#include "Utils/UsageCounterBlock.h"

class KivStreamQuarn;

// How much the product's features are used and what they cost. Each counter has a name, which only the report knows.
class VyreUsageMetrics : public UsageCounterBlock<67> {
public:
    static VyreUsageMetrics& getUsageMetrics();

    // Changes no counter.
    void setActive(bool active) { active_ = active; }

    void resetCounter(std::int32_t counter) { counters_[counter] = 0; }
    // Throws std::out_of_range for a counter that doesn't exist.
    std::int64_t counterValue(std::int32_t counter) const;
    // Whether any counter is above 0.
    bool hasUsage() const;

    // Whole numbers, or seconds.
    using Value = std::variant<std::int64_t, double>;
    // Reports every counter, active or not, and sets all to 0.
    void reportUsageMetrics(const std::function<void(const std::u16string& name, const Value& value)>& report);
};

using VyreMetricsTimer = UsageScope<VyreUsageMetrics, VyreUsageMetrics::getUsageMetrics>;

// Times what is drawn on the screen, seen from above or from elsewhere. Dragging and other drawing doesn't count.
class VyreMetricsDrawTimer : public VyreMetricsTimer {
public:
    VyreMetricsDrawTimer(const KivStreamQuarn* stream, std::int32_t planCounter, std::int32_t otherCounter,
                         bool fine = false);
};
