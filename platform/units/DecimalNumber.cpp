/*
 * Calculates with decimal digits instead of binary fractions. A double is turned into its shortest
 * digits and a power of ten, then multiplied, divided or rounded, and finally shown as text or
 * converted back. Products and quotients are shortened to 37 digits and passed through
 * `normalize`, which strips trailing zeros and checks the range. Invalid values have a negative
 * status and digits 0, and later calculations hand the status on.
 */
#include "units/DecimalNumber.h"

#include <bit>
#include <charconv>
#include <cmath>
#include <cstdint>
#include <limits>

namespace {

constexpr int maxDecimals = 25;
// With at most 37 digits in each factor, the part of a product above 10^38 has at most 37 digits
// too, so the index `38 - dropped` can't fall below 0.
constexpr int keptDigits = 37;
constexpr int largestMagnitude = 309;  // digits before the decimal point

// The powers of ten that a double represents exactly.
constexpr double exactPowers[] = {1e0,  1e1,  1e2,  1e3,  1e4,  1e5,  1e6,  1e7,  1e8,  1e9,  1e10, 1e11,
                                  1e12, 1e13, 1e14, 1e15, 1e16, 1e17, 1e18, 1e19, 1e20, 1e21, 1e22};
constexpr int largestExactPower = std::size(exactPowers) - 1;

// Estimates the count from the number of bits and corrects it with one comparison. Both 999 and
// 1000 have 10 bits, so `atMost` is 3, but only 1000 reaches 10^3 and gets 4. Zero has 0 digits.
int countDigits(WideInteger number) {
    const auto high = static_cast<std::uint64_t>(number >> 64);
    const int bits = high ? 64 + std::bit_width(high) : std::bit_width(static_cast<std::uint64_t>(number));
    const int atMost = bits * 1233 >> 12;  // 1233 / 4096 is about log10(2)
    return atMost + (number >= powersOfTen[atMost]);
}

WideInteger roundedTo(WideInteger number, int droppedDigits) {
    return droppedDigits > 0 ? roundedQuotient(number, powersOfTen[droppedDigits], kRoundNearest, 0) : number;
}

}  // namespace

DecimalNumber::DecimalNumber(double value) : isNegative_(value < 0) {
    if (!std::isfinite(value)) {
        status_ = std::isnan(value) ? -1 : -2;
        return;
    }
    const double magnitude = std::abs(value);
    constexpr double exactIntegers = 9007199254740992;
    if (magnitude < exactIntegers && magnitude == std::trunc(magnitude)) {
        digits_ = static_cast<std::uint64_t>(magnitude);
        return;
    }
    // The text looks like "1.234e-05".
    char text[32];
    const char* const end = std::to_chars(text, std::end(text), magnitude, std::chars_format::scientific).ptr;
    std::uint64_t digits = 0;
    const char* at = text;
    // Starts at -1 because the digit before the point isn't a decimal: "1.234e-05" gives digits
    // 1234, 3 decimals and exponent -5 - 3 = -8.
    int decimals = -1;
    for (; *at != 'e'; ++at) {
        if (*at == '.') continue;
        digits = digits * 10 + (*at - '0');
        ++decimals;
    }
    ++at;
    std::from_chars(*at == '+' ? at + 1 : at, end, exponent_);
    digits_ = digits;
    exponent_ -= decimals;
}

DecimalNumber::DecimalNumber(double value, int decimals, int roundingCode) : isNegative_(value < 0) {
    if (decimals >= 0 && decimals <= largestExactPower)
        if (const auto digits = tryFastRound(std::abs(value) * exactPowers[decimals], roundingCode)) {
            digits_ = *digits;
            exponent_ = -decimals;
            return;
        }
    *this = DecimalNumber(value).round(decimals, roundingCode);
}

DecimalNumber DecimalNumber::failed(int status) {
    DecimalNumber number(0);
    number.status_ = status;
    return number;
}

DecimalNumber& DecimalNumber::round(int decimals, int roundingCode) {
    decimals = std::clamp(decimals, 0, maxDecimals);
    // For 2.675 with 2 decimals, digits 2675 and exponent -3 give 1 dropped digit, and 2675 / 10
    // is rounded to 268. A value with fewer decimals stays as it is, without added zeros.
    const int dropped = -exponent_ - decimals;
    if (dropped <= 0) return *this;
    exponent_ = -decimals;
    if (dropped >= static_cast<int>(powersOfTen.size()))  // the number is much smaller than the last decimal
        digits_ = roundingCode == kRoundUp && digits_ != 0;
    else
        digits_ = roundedQuotient(digits_, powersOfTen[dropped], roundingCode, digits_ >> 50);
    return *this;
}

CString DecimalNumber::text(int decimals) const {
    if (status_ < 0) return {};
    decimals = std::clamp(decimals, 0, maxDecimals);
    DecimalNumber shown = *this;
    shown.round(decimals);

    // Fill the buffer from its end.
    char16_t buffer[largestMagnitude + 1 + maxDecimals];
    char16_t* start = std::end(buffer);
    int toPoint = decimals;
    const auto put = [&](int digit) {
        *--start = static_cast<char16_t>(u'0' + digit);
        // The point is due as soon as all decimals are written. With 0 decimals the count goes
        // from 0 to -1, so no point appears.
        if (--toPoint == 0) *--start = u'.';
    };
    for (int zeros = shown.exponent_ + decimals; zeros > 0; --zeros) put(0);
    WideInteger wide = shown.digits_;
    for (; wide >> 64; wide /= 10) put(static_cast<int>(wide % 10));
    // Zero puts no digits here, and 0.05 only one. The loop below adds zeros up to the digit
    // before the point, so with 2 decimals the 5 becomes "0.05".
    for (auto digits = static_cast<std::uint64_t>(wide); digits; digits /= 10) put(static_cast<int>(digits % 10));
    while (toPoint >= 0) put(0);
    return std::u16string_view(start, std::end(buffer));
}

double DecimalNumber::value() const {
    if (status_ < 0) return std::numeric_limits<double>::quiet_NaN();
    double result;
    if (digits_ >> 53 == 0 && std::abs(exponent_) <= largestExactPower) {
        // Both operands are exact, so the result of this single operation is correctly rounded.
        const auto digits = static_cast<double>(static_cast<std::uint64_t>(digits_));
        result = exponent_ < 0 ? digits / exactPowers[-exponent_] : digits * exactPowers[exponent_];
    } else {
        // Writes the digits as two numbers below 10^19, which fit in 64 bits. The lower one needs
        // its leading zeros. `from_chars` then rounds only once.
        char text[64];
        char* const middle =
            std::to_chars(text, std::end(text), static_cast<std::uint64_t>(digits_ / powersOfTen[19])).ptr;
        auto low = static_cast<std::uint64_t>(digits_ % powersOfTen[19]);
        for (int i = 18; i >= 0; --i, low /= 10) middle[i] = static_cast<char>('0' + low % 10);
        middle[19] = 'e';
        const char* const end = std::to_chars(middle + 20, std::end(text), exponent_).ptr;
        // from_chars leaves this value unchanged if the number is out of range.
        result = exponent_ > 0 ? std::numeric_limits<double>::infinity() : 0;
        std::from_chars(text, end, result);
    }
    // A zero gets no minus sign.
    return isNegative_ && digits_ ? -result : result;
}

int DecimalNumber::scale() const {
    DecimalNumber shortest = *this;
    return std::max(0, -shortest.normalize().exponent_);
}

DecimalNumber& DecimalNumber::normalize() {
    if (digits_ == 0) {
        exponent_ = 0;
        return *this;
    }
    // These counts add up to any number of zeros from 1 to 63, so six tests are enough: 25000000
    // loses 4 zeros, then 2, and becomes 25 with an exponent 6 higher.
    for (int zeros : {32, 16, 8, 4, 2, 1})
        if (digits_ % powersOfTen[zeros] == 0) {
            digits_ /= powersOfTen[zeros];
            exponent_ += zeros;
        }
    const int magnitude = countDigits(digits_) + exponent_;
    if (magnitude > largestMagnitude) return *this = failed(-2);
    if (magnitude < -2 * largestMagnitude) return *this = DecimalNumber(0);
    return *this;
}

DecimalNumber operator*(const DecimalNumber& a, const DecimalNumber& b) {
    if (a.status_ < 0 || b.status_ < 0) return DecimalNumber::failed(std::min(a.status_, b.status_));
    // Split both factors into halves of 19 digits, so that no partial product overflows.
    constexpr WideInteger half = powersOfTen[19], full = powersOfTen[38];
    const WideInteger a1 = a.digits_ / half, a0 = a.digits_ % half, b1 = b.digits_ / half, b0 = b.digits_ % half;
    // Each half is below 10^19, so this sum is below 2 × 10^38. Once the carries are moved up, the
    // product is `high` × 10^38 + `low`.
    const WideInteger middle = a1 * b0 + a0 * b1;
    WideInteger low = middle % half * half + a0 * b0;
    const WideInteger high = a1 * b1 + middle / half + low / full;
    low %= full;

    DecimalNumber product = a;
    product.isNegative_ = a.isNegative_ != b.isNegative_;
    product.exponent_ += b.exponent_;
    const int dropped = std::max(0, (high ? countDigits(high) + 38 : countDigits(low)) - keptDigits);
    product.digits_ = high * powersOfTen[38 - dropped] + roundedTo(low, dropped);
    product.exponent_ += dropped;
    return product.normalize();
}

DecimalNumber operator/(const DecimalNumber& a, const DecimalNumber& b) {
    if (a.status_ < 0 || b.status_ < 0) return DecimalNumber::failed(std::min(a.status_, b.status_));
    if (b.digits_ == 0) return DecimalNumber::failed(-3);

    // Long division, with as many digits per step as fit.
    DecimalNumber quotient = a;
    quotient.isNegative_ = a.isNegative_ != b.isNegative_;
    quotient.exponent_ -= b.exponent_;
    quotient.digits_ = a.digits_ / b.digits_;
    WideInteger rest = a.digits_ % b.digits_;
    // The rest is smaller than the divisor, so multiplied by this power of ten it stays below
    // 10^38.
    const int atOnce = 38 - countDigits(b.digits_);
    while (rest) {
        // Leading zeros don't count. 1 / 8 starts with quotient 0 and takes 37 digits at once: 125
        // × 10^34 with exponent -37, which `normalize` shortens to 125 with exponent -3.
        const int room = keptDigits - countDigits(quotient.digits_);
        if (room <= 0) break;
        const int step = std::min(atOnce, room);
        rest *= powersOfTen[step];
        quotient.digits_ = quotient.digits_ * powersOfTen[step] + rest / b.digits_;
        rest %= b.digits_;
        quotient.exponent_ -= step;
    }
    // Rounds the last digit up if the rest is at least half the divisor: 2 / 3 ends in 7.
    quotient.digits_ += rest >= b.digits_ - rest;
    return quotient.normalize();
}

double decimalProduct(double a, double b) {
    const DecimalNumber product = DecimalNumber(a) * DecimalNumber(b);
    return product.status() < 0 ? a * b : product.value();
}

double decimalQuotient(double a, double b) {
    const DecimalNumber quotient = DecimalNumber(a) / DecimalNumber(b);
    // Division by 0 ends here, with the infinity or NaN of double division.
    return quotient.status() < 0 ? a / b : quotient.value();
}
