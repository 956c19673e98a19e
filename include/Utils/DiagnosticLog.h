#pragma once

#include <cstdint>

#include "runtime/OxDbObjectId.h"

// A log of internal events, for support. It is written by the product's logging library, if that is installed.
//
// The log is on if the system variable "EnableVyreLog" isn't 0 at the first call of any of these functions. Later
// changes of the variable have no effect. The levels are 1 for a step, 2 for something notable and 3 for an error. The
// functions don't report failures, and they write nothing while the system is loading a library, because that could
// cause a deadlock.

bool isLogEnabled();
void writeLogMessage(const CString& message, std::uint32_t level, const CString& detail = {});
// Adds the local time to the message.
void writeTimedLogMessage(const CString& message, std::uint32_t level, const CString& detail = {});
// Writes the object's class and handle.
void writeObjectLogMessage(OxDbObjectId object, std::uint32_t level, const CString& detail = {});

// Measures time and writes the results to the log. Also returns them if the log is off. `start` may be called again.
struct VyreLogTimer {
    CString name;
    std::uint32_t level = 1;
    std::int64_t startTicks = 0;  // in units of 100 ns since 1970
    std::int64_t lastTicks = 0;   // when this timer was last called

    std::int64_t start(const CString& note);
    double secondsSinceLast(const CString& note) { return measure(lastTicks, note); }
    double secondsSinceStart(const CString& note) { return measure(startTicks, note); }

private:
    double measure(std::int64_t from, const CString& note);
};
