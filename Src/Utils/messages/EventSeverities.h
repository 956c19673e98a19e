#pragma once

#include "Utils/messages/VyreEventLogEntry.h"

// The severities, the gravest first: an entry that has several counts as that one. Their words are texts of the module.
inline constexpr struct {
    std::uint32_t severity;
    std::int32_t usageCounter;
    std::uint32_t word;
} eventSeverities[] = {
    {VyreEventLogEntry::error, 0, 20711},
    {VyreEventLogEntry::warning, 1, 20713},
    {VyreEventLogEntry::information, 2, 20712},
};
