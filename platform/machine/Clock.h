#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "text/CString.h"

// A tick is 100 ns.
constexpr std::int64_t ticksPerSecond = 10'000'000;

// The machine's clock and time zone. A test can stop the clock, move it, or make it advance by a fixed step with each
// reading.
class Clock {
public:
    Clock();

    // Returns the ticks since 1970-01-01 UTC.
    std::int64_t now();

    // Stops the clock at a time in seconds since 1970. Each reading then moves it forward by `step` ticks.
    void fix(std::int64_t seconds, std::int64_t step = 0);
    // Moves the clock forward or back, whether it is stopped or running.
    void move(std::int64_t ticks);
    bool isFixed() const { return fixed_.has_value(); }

    // Sets the time zone by a name such as "Asia/Tokyo". Returns false and changes nothing if the name is unknown.
    bool setZone(TextView name);

    struct Offset {
        std::int64_t seconds = 0;  // local time minus UTC
        bool daylightSaving = false;
    };
    Offset offsetAt(std::int64_t seconds) const;
    // Returns the offset for a local time. The zone decides whether that is in daylight saving time.
    Offset offsetAtLocal(std::int64_t localSeconds) const;

private:
    std::optional<std::int64_t> fixed_;
    std::int64_t step_ = 0;
    std::int64_t moved_ = 0;
    std::shared_ptr<const void> zone_;
};
