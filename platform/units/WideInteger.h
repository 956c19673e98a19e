#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <optional>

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

// The quick way to the same answer, for a quotient that is only known as a double. Empty when that lies too near a tie
// or a whole count for its last digits to be trusted, or within `slack` of one: then the exact way must decide.
inline std::optional<std::uint64_t> clearlyRounded(double quotient, int code, double slack = 0) {
    constexpr double trusted = 1.0 / (std::uint64_t{1} << 49);
    if (!(quotient < 1e15)) return {};
    const auto whole = static_cast<std::uint64_t>(quotient);
    const double rest = quotient - static_cast<double>(whole);
    const bool isNearest = code != kRoundUp && code != kRoundTruncate;
    const double clearance = isNearest ? std::abs(rest - 0.5) : std::min(rest, 1 - rest);
    if (clearance <= quotient * trusted + slack) return {};
    return whole + (isNearest ? rest > 0.5 : code == kRoundUp);
}
