#pragma once

#include <compare>
#include <cstdint>

// Exact decimal numbers, as scripts and other programs pass them.

// A whole number of 96 bits, divided by 10 to the power of `scale`. It is filed with the layout that it has in memory.
struct DECIMAL {
    static constexpr std::uint8_t negative = 0x80;

    std::uint16_t reserved = 0;
    std::uint8_t scale = 0;  // 0 to 28
    std::uint8_t sign = 0;   // 0 or `negative`
    std::uint32_t high = 0;
    std::uint64_t low = 0;
};

enum : std::int32_t { VARCMP_LT = 0, VARCMP_EQ = 1, VARCMP_GT = 2 };

// Compares the values: 1.50 equals 1.5, and -0 equals 0.
std::int32_t VarDecCmp(const DECIMAL& a, const DECIMAL& b);

// An amount of money, in ten-thousandths of the currency unit.
struct CY {
    std::int64_t int64 = 0;
    friend constexpr auto operator<=>(const CY&, const CY&) = default;
};
