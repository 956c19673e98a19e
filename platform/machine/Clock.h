#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "text/CString.h"

// 100 ns.
constexpr std::int64_t ticksPerSecond = 10'000'000;

// The machine's clock and its time zone. A test can stop it, move it, or let it step with each reading.
class Clock {
public:
    Clock();

    // Ticks since 1970, UTC.
    std::int64_t now();

    // Stands still at a time in seconds since 1970, or goes on by `step` ticks with each reading.
    void fix(std::int64_t seconds, std::int64_t step = 0);
    // Forward or back, whether it stands or runs.
    void move(std::int64_t ticks);
    bool isFixed() const { return fixed_.has_value(); }

    // A name such as "Asia/Tokyo"; false, and no change, when it's unknown.
    bool setZone(TextView name);

    struct Offset {
        std::int64_t seconds = 0;  // local time minus UTC
        bool daylightSaving = false;
    };
    Offset offsetAt(std::int64_t seconds) const;
    // For a time on the wall; the zone decides about daylight saving.
    Offset offsetAtLocal(std::int64_t localSeconds) const;

private:
    std::optional<std::int64_t> fixed_;
    std::int64_t step_ = 0;
    std::int64_t moved_ = 0;
    std::shared_ptr<const void> zone_;
};
