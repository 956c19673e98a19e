#pragma once

#include <cstdint>

#include "runtime/OxDbObjectId.h"

// A trace of internal events, for support. The product's logging library writes it, when it's installed.
//
// The first call of the process decides: the trace is on when the system variable "EnableVyreLog" isn't 0 then. Levels:
// 1 a step, 2 notable, 3 an error. No operation reports a failure, and none writes while a library is being loaded.

bool isLogEnabled();
void writeLogMessage(const CString& message, std::uint32_t level, const CString& detail = {});
// With the local time.
void writeTimedLogMessage(const CString& message, std::uint32_t level, const CString& detail = {});
// The object's class and handle.
void writeObjectLogMessage(OxDbObjectId object, std::uint32_t level, const CString& detail = {});

// Measures and writes what it measured; it measures without the trace, too. `start` may be called again.
struct VyreLogTimer {
    CString name;
    std::uint32_t level = 1;
    std::int64_t startTicks = 0;  // since 1970
    std::int64_t lastTicks = 0;   // of the last call

    std::int64_t start(const CString& note);
    double secondsSinceLast(const CString& note) { return measure(lastTicks, note); }
    double secondsSinceStart(const CString& note) { return measure(startTicks, note); }

private:
    double measure(std::int64_t from, const CString& note);
};
