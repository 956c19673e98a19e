#pragma once

#include <algorithm>
#include <array>

#include "units/Rounding.h"

// Whole numbers of up to 38 digits, for exact decimals.
__extension__ typedef unsigned __int128 WideInteger;

inline constexpr auto powersOfTen = [] {
    std::array<WideInteger, 39> powers{1};
    for (std::size_t i = 1; i < powers.size(); ++i) powers[i] = powers[i - 1] * 10;
    return powers;
}();

// `number / step`, rounded. When `number` lies within `slack` of a whole count of steps, the nearest count is the
// answer, whatever the code: rounding up must not make a step out of the dust that a calculation left behind.
inline WideInteger roundedQuotient(WideInteger number, WideInteger step, int code, WideInteger slack) {
    const WideInteger whole = number / step, rest = number - whole * step;
    const bool upwards = rest >= step - rest;
    if ((code != kRoundUp && code != kRoundTruncate) || std::min(rest, step - rest) <= slack) return whole + upwards;
    return whole + (code == kRoundUp);
}
