#pragma once

#include "Utils/messages/VyreEventLogEntry.h"

// All severities, the most serious one first. If an entry has several severities, only the most serious one is counted.
// `word` is the id of the string that is shown to users.
inline constexpr struct {
    std::uint32_t severity;
    std::int32_t usageCounter;
    std::uint32_t word;
} eventSeverities[] = {
    {VyreEventLogEntry::error, 0, 20711},
    {VyreEventLogEntry::warning, 1, 20713},
    {VyreEventLogEntry::information, 2, 20712},
};
