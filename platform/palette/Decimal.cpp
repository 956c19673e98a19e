#include "palette/Decimal.h"

#include <algorithm>

#include "units/WideInteger.h"

namespace {

// The absolute value, split into whole part and fraction. Numbers with different scales can then be compared without an
// overflow.
struct Magnitude {
    explicit Magnitude(const DECIMAL& decimal) : scale(std::min<std::uint8_t>(decimal.scale, 28)) {
        const WideInteger digits = WideInteger{decimal.high} << 64 | decimal.low;
        whole = digits / powersOfTen[scale];
        rest = digits % powersOfTen[scale];
    }
    // Returns the fraction, multiplied by 10 to the power of 28.
    WideInteger fraction() const { return rest * powersOfTen[28 - scale]; }
    bool isZero() const { return whole == 0 && rest == 0; }

    int scale;
    WideInteger whole, rest;
};

}  // namespace

std::int32_t VarDecCmp(const DECIMAL& a, const DECIMAL& b) {
    const Magnitude first(a), second(b);
    const bool firstNegative = a.sign & DECIMAL::negative && !first.isZero();
    const bool secondNegative = b.sign & DECIMAL::negative && !second.isZero();
    if (firstNegative != secondNegative) return firstNegative ? VARCMP_LT : VARCMP_GT;

    const bool less = first.whole != second.whole ? first.whole < second.whole : first.fraction() < second.fraction();
    const bool equal = first.whole == second.whole && first.fraction() == second.fraction();
    if (equal) return VARCMP_EQ;
    return less != firstNegative ? VARCMP_LT : VARCMP_GT;
}
