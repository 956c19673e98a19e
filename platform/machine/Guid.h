#pragma once

#include <compare>
#include <cstdint>
#include <deque>
#include <optional>

#include "text/CString.h"

struct GUID {
    std::uint32_t Data1 = 0;
    std::uint16_t Data2 = 0;
    std::uint16_t Data3 = 0;
    std::uint8_t Data4[8] = {};

    bool operator==(const GUID&) const = default;
    auto operator<=>(const GUID&) const = default;
};

// Returns a new random GUID, or no value if the system can't create one.
std::optional<GUID> newGuid();
// Reads a GUID with or without braces. Returns a GUID of zeros if the text isn't a GUID.
GUID guidOfText(TextView text);

// The source of new GUIDs. It returns those that a test has put into `row`, then random ones.
class GuidSource {
public:
    std::deque<GUID> row;
    bool fails = false;
};
