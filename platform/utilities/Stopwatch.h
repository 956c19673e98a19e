/*
 * Reads a steady clock at creation and again at each query, so changes to the system time don't
 * affect the result.
 */
#pragma once

#include <chrono>
#include <cstdint>

// Measures the time since it was created.
class Stopwatch {
public:
    std::int64_t milliseconds() const { return elapsed<std::chrono::milliseconds>(); }
    std::int64_t microseconds() const { return elapsed<std::chrono::microseconds>(); }

private:
    using Clock = std::chrono::steady_clock;

    template <class Unit>
    std::int64_t elapsed() const {
        // The cast drops fractions: 1999 microseconds give 1 millisecond.
        return std::chrono::duration_cast<Unit>(Clock::now() - start_).count();
    }

    Clock::time_point start_ = Clock::now();
};
