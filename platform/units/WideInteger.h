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

// `number / step`, rounded. What lies within `slack` of a whole count of steps, or of a tie, is one: rounding up must
// not make a step out of the dust that a calculation left behind, and 0.285 m are 28.5 cm, though doubles give
// 28.499999999999996.
inline WideInteger roundedQuotient(WideInteger number, WideInteger step, int code, WideInteger slack) {
    const WideInteger whole = number / step, rest = number - whole * step;
    if ((code == kRoundUp || code == kRoundTruncate) && std::min(rest, step - rest) > slack)
        return whole + (code == kRoundUp);
    const WideInteger dust = std::min(slack, step / 100);  // a long number's last digits are none
    return whole + (rest + dust >= step - rest);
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
