#pragma once

#include <cstdint>
#include <deque>
#include <string>

// The product's logging library, "VyreLogMgd.dll": modules load it by name and call its one symbol,
// "WriteMessageToFile", with a level (1 step, 2 notable, 3 error), a message and a detail.
//
// Each call appends a line to "VyreLog.txt" in the data folder. The call neither throws nor logs anything itself.
using WriteMessageToFile = void (*)(std::uint32_t level, const std::u16string& message, const std::u16string& detail);

// Enters the library in the current machine's module table. Without it, or without its symbol, modules log nothing.
void registerLogLibrary();

struct LogLine {
    std::uint32_t level = 0;
    std::u16string message, detail;
};
// The last 1,000 lines, for tests.
std::deque<LogLine>& loggedLines();
