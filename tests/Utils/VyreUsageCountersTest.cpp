/*
 * Checks counters that collect amounts and times only while they are active, and the reporting of
 * named metrics built on such counts. The counters and the metrics are each one shared object, so
 * tests have to stop, deactivate or reset them before they end. Timers add their elapsed time when
 * they are destroyed, which makes the inner scopes essential: they decide whether a timer ends
 * before or after the measurement does.
 */
#include "Utils/VyreUsageCounters.h"

#include <gtest/gtest.h>

#include <map>
#include <stdexcept>

#include "Utils/VyreUsageMetrics.h"
#include "framework/KivStreams.h"
#include "graphics/OxGiRecorder.h"

TEST(VyreUsageCounters, CountOnlyDuringAMeasurement) {
    auto& counters = VyreUsageCounters::getUsageCounters();
    // Ignored because no measurement is running; the value is still 0 after the start below.
    counters.addUsageCounter(5, 7);
    EXPECT_THROW(counters.value(5), std::runtime_error);
    EXPECT_THROW(counters.stop(), std::runtime_error);

    counters.start();
    EXPECT_EQ(counters.value(5), 0);
    counters.addUsageCounter(5, 7);
    EXPECT_THROW(counters.start(), std::runtime_error);
    EXPECT_EQ(counters.value(5), 7);
    counters.stop();
    EXPECT_FALSE(counters.isActive());
}

TEST(VyreUsageCounters, IgnoreTimersThatBeginOrEndWhileInactive) {
    auto& counters = VyreUsageCounters::getUsageCounters();
    const auto work = [] {
        const Stopwatch watch;
        while (watch.microseconds() < 100) {
        }
    };
    {
        // Begins before the measurement and ends within it, so it must add nothing, while the
        // timer for counter 6 lies wholly inside and counts.
        const VyreUsageTimer early(5, true);
        counters.start();
        const VyreUsageTimer fine(6, true);
        work();
    }
    EXPECT_EQ(counters.value(5), 0);
    EXPECT_GE(counters.value(6), 100);
    {
        const VyreUsageTimer late(5, true);
        work();
        // Stops before the scope ends, so the timer is destroyed too late to count.
        counters.stop();
    }
    // Another measurement is needed to read the counter, since value throws while none is running.
    counters.start();
    EXPECT_EQ(counters.value(5), 0);
    counters.stop();
}

TEST(VyreUsageMetrics, AreReportedByNameAndReset) {
    auto& metrics = VyreUsageMetrics::getUsageMetrics();
    metrics.addUsageCounter(0, 1);
    EXPECT_FALSE(metrics.hasUsage());
    metrics.setActive(true);
    for (const auto& [counter, amount] : {std::pair{0, 3}, {1, -2999}, {6, 1500}, {14, 2500}, {35, 250000}, {66, 4}})
        metrics.addUsageCounter(counter, amount);
    metrics.setActive(false);
    EXPECT_TRUE(metrics.hasUsage());
    EXPECT_EQ(metrics.counterValue(66), 4);
    // The counters are numbered 0 to 66, so these are the nearest numbers outside the range.
    for (const int counter : {-1, 67}) EXPECT_THROW(metrics.counterValue(counter), std::out_of_range);

    // An empty function throws when it is called. The counters must survive this, so they may be
    // reset only after reporting has succeeded.
    EXPECT_THROW(metrics.reportUsageMetrics({}), std::bad_function_call);
    EXPECT_TRUE(metrics.hasUsage());

    using Value = VyreUsageMetrics::Value;
    std::map<std::u16string, Value> reported;
    metrics.reportUsageMetrics([&](const std::u16string& name, const Value& value) { reported.emplace(name, value); });
    EXPECT_FALSE(metrics.hasUsage());
    // Counters that are still 0 are reported too.
    EXPECT_EQ(reported.size(), 67u);
    // Each counter has its own scale and kind of number: -2999 becomes the integer -2, cut off
    // towards zero, 1500 becomes 1.5, 2500 stays as it is, and 250000 becomes 0.25.
    const std::pair<const char16_t*, Value> expected[] = {
        {u"Corridor_ApplyToStationCount", std::int64_t{3}},
        {u"Corridor_BuildTime", std::int64_t{-2}},
        {u"CorridorSection_TotalTime", 1.5},
        {u"CorridorRebuild_ExtentIntersectTarget_SavedTime", std::int64_t{2500}},
        {u"Label_RegenTime", 0.25},
        {u"Subassembly_OthersCount", std::int64_t{4}},
    };
    for (const auto& [name, value] : expected) EXPECT_EQ(reported[name], value);
}

TEST(VyreUsageMetrics, MeasurePlanViewsSeparatelyFromOtherViews) {
    OxGiRecorder drawn;
    KivStreamOxGi forAll(&drawn.worldDraw(), nullptr), forOne(&drawn.viewportDraw(), nullptr);
    const struct Derived : KivStreamOxGi {
        using KivStreamOxGi::KivStreamOxGi;
        // Reports the base class as its runtime class, so the timer must not treat it as a drawing
        // stream although its C++ type derives from one.
        OxRxClass* isA() const override { return KivStreamQuarn::desc(); }
    } derived(&drawn.worldDraw(), nullptr);

    auto& metrics = VyreUsageMetrics::getUsageMetrics();
    const auto counted = [&](const KivStreamQuarn* stream) {
        metrics.setActive(true);
        {
            // Counter 2 takes the time of plan views and counter 3 that of others. The scope
            // destroys the timer before the metrics are deactivated; otherwise nothing would be
            // counted.
            const VyreMetricsDrawTimer timer(stream, 2, 3, true);
            const Stopwatch watch;
            // Waits long enough for the measured time to be more than 0 microseconds.
            while (watch.microseconds() < 10) {
            }
        }
        metrics.setActive(false);
        const std::pair result(metrics.counterValue(2) > 0, metrics.counterValue(3) > 0);
        // Deactivating keeps the values, so both counters are cleared for the next call.
        metrics.resetCounter(2);
        metrics.resetCounter(3);
        return result;
    };
    const std::pair plan(true, false), other(false, true), none(false, false);
    EXPECT_EQ(counted(&forAll), plan);
    EXPECT_EQ(counted(&forOne), plan);
    // Tilts the view direction away from the vertical, so the same stream now counts as another
    // view.
    drawn.view.camera = {1, 0, 1};
    EXPECT_EQ(counted(&forOne), other);
    EXPECT_EQ(counted(&derived), none);
    EXPECT_EQ(counted(nullptr), none);
    // Nothing is measured during dragging, even for a stream that was counted before.
    drawn.isDragging = true;
    EXPECT_EQ(counted(&forAll), none);
}
