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

// Returns `number / step`, rounded. If `number` is within `slack` of a whole number of steps, or of a tie, it is taken
// to be exactly that. Otherwise the rounding error of an earlier calculation might be rounded up to a whole step, and
// 0.285 m would be rounded down to 28 cm, because doubles give 28.499999999999996.
inline WideInteger roundedQuotient(WideInteger number, WideInteger step, int code, WideInteger slack) {
    const WideInteger whole = number / step, rest = number - whole * step;
    if ((code == kRoundUp || code == kRoundTruncate) && std::min(rest, step - rest) > slack)
        return whole + (code == kRoundUp);
    const WideInteger roundingError = std::min(slack, step / 100);  // at most 1% of a step, even for a long number
    return whole + (rest + roundingError >= step - rest);
}

// Does the same faster, for a quotient that is known only as a double. Returns no value if the quotient is so close to
// a tie or a whole number that its last digits or `slack` matter. The caller must then use `roundedQuotient`.
inline std::optional<std::uint64_t> tryFastRound(double quotient, int code, double slack = 0) {
    constexpr double trusted = 1.0 / (std::uint64_t{1} << 49);
    if (!(quotient < 1e15)) return {};
    const auto whole = static_cast<std::uint64_t>(quotient);
    const double rest = quotient - static_cast<double>(whole);
    const bool isNearest = code != kRoundUp && code != kRoundTruncate;
    const double clearance = isNearest ? std::abs(rest - 0.5) : std::min(rest, 1 - rest);
    if (clearance <= quotient * trusted + slack) return {};
    return whole + (isNearest ? rest > 0.5 : code == kRoundUp);
}
