#pragma once

#include <compare>
#include <cstdint>
#include <ctime>
#include <optional>

#include "text/CString.h"

// Conversions between formats of times. They return no value if the target format can't represent the time.

// A time in ticks of 100 ns since 1601-01-01 UTC, split into two halves.
struct FILETIME {
    static constexpr std::int64_t ticksTo1970 = 116444736000000000;

    std::uint32_t low = 0;
    std::uint32_t high = 0;

    static constexpr FILETIME ofTicks(std::uint64_t ticks) {
        return {static_cast<std::uint32_t>(ticks), static_cast<std::uint32_t>(ticks >> 32)};
    }
    constexpr std::uint64_t ticks() const { return static_cast<std::uint64_t>(high) << 32 | low; }

    friend constexpr bool operator==(FILETIME a, FILETIME b) { return a.ticks() == b.ticks(); }
    friend constexpr auto operator<=>(FILETIME a, FILETIME b) { return a.ticks() <=> b.ticks(); }
};

struct SYSTEMTIME {
    std::uint16_t year = 0;
    std::uint16_t month = 0;      // 1 to 12
    std::uint16_t dayOfWeek = 0;  // 0 is Sunday
    std::uint16_t day = 0;
    std::uint16_t hour = 0;
    std::uint16_t minute = 0;
    std::uint16_t second = 0;
    std::uint16_t milliseconds = 0;

    bool operator==(const SYSTEMTIME&) const = default;
};

// The current time of the machine's clock.
std::int64_t nowSeconds();  // since 1970, UTC
std::int64_t nowTicks();    // 100 ns since 1970, UTC
FILETIME nowFileTime();

// Convert between seconds since 1970 and separate fields. Valid times are from 1970 to the end of the year 3000.
std::optional<std::tm> utcTime(std::int64_t seconds);
std::optional<std::tm> localTime(std::int64_t seconds);
std::optional<std::int64_t> secondsOfUtc(const std::tm& time);
std::optional<std::int64_t> secondsOfLocal(const std::tm& time);

SYSTEMTIME toSystemTime(const std::tm& time);

// Convert between file times and separate fields. Valid times are from 1601 to 9999.
std::optional<SYSTEMTIME> toSystemTime(FILETIME time);
std::optional<FILETIME> toFileTime(const SYSTEMTIME& time);
std::optional<FILETIME> toLocalFileTime(FILETIME time);

// Convert automation dates, which count days since 1899-12-30. The fraction is the time of day, and always runs
// forward: -1.25 is 1899-12-29, 06:00.
std::optional<SYSTEMTIME> toSystemTime(double automationDate);
std::optional<double> toAutomationDate(const SYSTEMTIME& time);

// Replaces %Y %y %m %d %H %I %M %S %p as `strftime` does. %c writes date and time as the machine's locale does.
// Everything else is copied.
CString formatTime(TextView format, const std::tm& time);
