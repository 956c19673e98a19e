#pragma once

#include <cstdint>
#include <deque>
#include <string>

// The product's logging library, "VyreLogMgd.dll". Modules load it by name and call its only function,
// "WriteMessageToFile", with a level (1 for a step, 2 for something notable, 3 for an error), a message and details.
//
// Each call appends a line to "VyreLog.txt" in the data folder. It never throws.
using WriteMessageToFile = void (*)(std::uint32_t level, const std::u16string& message, const std::u16string& detail);

// Adds the library to the current machine's module table. If the library or its function is missing, modules write no
// log.
void registerLogLibrary();

struct LogLine {
    std::uint32_t level = 0;
    std::u16string message, detail;
};
// Returns the last 1,000 lines, for tests.
std::deque<LogLine>& loggedLines();
