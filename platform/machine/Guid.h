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

// A new random one; can fail.
std::optional<GUID> newGuid();
// With or without braces; all zero when the text is none.
GUID guidOfText(TextView text);

// Where new ones come from: the row that a test has laid out, then chance.
class GuidSource {
public:
    std::deque<GUID> row;
    bool fails = false;
};
