#include "units/AngleSplit.h"

#include <cmath>
#include <cstdint>

#include "units/DecimalNumber.h"

namespace {

// For each precision, the smallest step that is shown, in seconds. It is 1 if decimals of a second are shown.
constexpr std::uint16_t stepOfPrecision[] = {3600, 600, 60,   10,   1,   1,   1,  1,  1,  1, 1,
                                             1,    1,   1800, 1200, 900, 300, 30, 20, 15, 5};
constexpr int lastSpecialStep = std::size(stepOfPrecision) - 1;

// Returns the angle in units of 10^-decimals seconds, rounded to a whole number of steps.
WideInteger roundedSeconds(double degrees, int step, int decimals, int roundingCode) {
    // Angles are usually converted from radians, so a billionth of a second is only a rounding error.
    const double stepsInSecond = static_cast<double>(powersOfTen[decimals]) / step;
    if (const auto steps = tryFastRound(degrees * 3600 * stepsInSecond, roundingCode, 1e-9 * stepsInSecond))
        return static_cast<WideInteger>(*steps) * step;

    const DecimalNumber seconds = DecimalNumber(degrees) * DecimalNumber(3600);
    const int worked = std::max(-seconds.exponent(), decimals);
    if (worked - decimals > 34) return 0;
    const WideInteger roundingError = worked < 9 ? 0 : powersOfTen[std::min(worked - 9, 38)];
    return step * roundedQuotient(seconds.digits() * powersOfTen[seconds.exponent() + worked],
                                  step * powersOfTen[worked - decimals], roundingCode, roundingError);
}

// Returns the number with exactly `count` digits, after the text `before`.
CString fixedDigits(WideInteger number, int count, std::u16string_view before = {}) {
    char16_t text[32];
    char16_t* const start = std::copy(before.begin(), before.end(), text);
    for (int i = count - 1; i >= 0; --i, number /= 10)
        start[i] = static_cast<char16_t>(u'0' + static_cast<int>(number % 10));
    return std::u16string_view(text, start + count);
}

}  // namespace

AngleSplit splitAngle(double degrees, int precision, int roundingCode) {
    if (!std::isfinite(degrees)) return {};
    degrees = std::abs(degrees);
    precision = std::clamp(precision, 0, 25);
    const int step = precision > lastSpecialStep ? 1 : stepOfPrecision[precision];
    const int decimals = step == 1 ? precision - 4 : 0;

    CString wholeDegrees;
    int minutes = 0, seconds = 0;
    WideInteger fraction = 0;
    // From these values on, a double isn't precise enough for minutes or for decimals of a second.
    constexpr double noMinutesLeft = 9007199254740992, noDecimalsLeft = 1e13;
    if (degrees >= noMinutesLeft)
        wholeDegrees = DecimalNumber(degrees).text(0);
    else {
        const int kept = degrees < noDecimalsLeft ? decimals : 0;
        const WideInteger total = roundedSeconds(degrees, step, kept, roundingCode);
        const WideInteger whole = total / powersOfTen[kept];
        fraction = total % powersOfTen[kept] * powersOfTen[decimals - kept];
        seconds = static_cast<int>(whole % 60);
        minutes = static_cast<int>(whole / 60 % 60);
        wholeDegrees = DecimalNumber(static_cast<double>(whole / 3600)).text(0);
    }
    AngleSplit parts{std::move(wholeDegrees), {}, {}, {}};
    if (step < 3600) parts.minutes = fixedDigits(minutes, 2);
    if (step < 60) parts.seconds = fixedDigits(seconds, 2);
    if (decimals > 0) parts.fraction = fixedDigits(fraction, decimals, u".");
    return parts;
}
