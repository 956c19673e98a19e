/*
 * Checks the number type that the unit types build on: its decimal and fraction texts, precision
 * limits, comparisons, arithmetic and its view of typed text. The helpers shown and fraction turn
 * a value into text in one step, from format codes or through setters. The expected texts are
 * compared character by character, so signs, symbols and suppressed zeros all count.
 */
#include <cmath>
#include <limits>

#include "Formats.h"
#include "Utils/ModuleText.h"
#include "units/VyreString.h"
#include "units/VyreStringLinear.h"

namespace {

CString shown(double value, int precision, std::initializer_list<std::uint32_t> codes) {
    VyreFormatInfo format = formatOf(codes);
    // This must follow formatOf, since the precision of the row wins over a precision code in the
    // list.
    format.setPrecision(precision);
    return VyreDistance(value, format, kStandardUnits).toString();
}

CString fraction(double value, int precision, const char16_t* grouping = u"", int part = kWholeText) {
    VyreString number(value, precision);
    // Format 1 shows fractions instead of decimals.
    number.setNumberFormat(1);
    number.setDigitGrouping(grouping);
    number.setOutputPart(part);
    return number.toString();
}

constexpr double infinity = std::numeric_limits<double>::infinity(),
                 notANumber = std::numeric_limits<double>::quiet_NaN();

}  // namespace

TEST(Number, IsShownInItsFormat) {
    // A sign depends on the rounded number: -0.004 becomes 0.00 without one. Rounding follows the
    // decimal value, not its binary neighbour: 2.675 is stored slightly too low but still gives
    // 2.68, and 0.1 shows no stray digits at 25 decimals. For the same reason, rounding up leaves
    // 1234567.8 alone.
    const struct {
        double value;
        int precision;
        std::initializer_list<std::uint32_t> codes;
        const char16_t* text;
    } cases[] = {
        {3.14159, 2, {}, u"3.14"},
        {-2, 3, {}, u"-2.000"},
        {120, 0, {kDropTrailingZeros}, u"120"},
        {2.5, 3, {kDropTrailingZeros}, u"2.5"},
        {12, 3, {kDropTrailingZeros}, u"12"},
        {0.1, 25, {kDropTrailingZeros}, u"0.1"},
        {0.1, 25, {}, u"0.1000000000000000000000000"},
        // Signs. A number that is shown as zero has none.
        {-0.004, 2, {kMinusSign}, u"0.00"},
        {-0.006, 2, {kMinusSign}, u"-0.01"},
        {-0.006, 2, {kParentheses}, u"(0.01)"},
        {5, 2, {kBothSigns}, u"+5.00"},
        {0, 2, {kBothSigns}, u"0.00"},
        {-0.006, 2, {kNoSign}, u"0.01"},
        {-5, 0, {kLeftParenthesis}, u"(5"},
        {-5, 0, {kRightParenthesis}, u"5)"},
        {-5, 0, {kHideNegative}, u""},
        // Rounding.
        {2.675, 2, {kRoundNearest}, u"2.68"},
        {2.671, 2, {kRoundUp}, u"2.68"},
        {2.679, 2, {kRoundTruncate}, u"2.67"},
        // Symbols and groups.
        {1234567.891, 2, {kDecimalComma, kGroupingPoint, kGroupsOfThree}, u"1.234.567,89"},
        {123456789, 0, {kGroupsOfTwo}, u"12,34,56,789"},
        {1234567.8,
         2,
         {kNoDecimals + 3, kRoundUp, kBothSigns, kDecimalComma, kGroupingBlank, kGroupsOfThree, kDropTrailingZeros},
         u"+1 234 567,8"},
        // Output parts.
        {-1234.56, 2, {kGroupsOfThree, kLeftOfDecimalSymbol}, u"-1,234"},
        {-1234.56, 2, {kGroupsOfThree, kRightOfDecimalSymbol}, u"-56"},
        {1234.56, 2, {kDecimalComma, kDecimalSymbolOnly}, u","},
        {1234, 0, {kGroupsOfThree, kRightOfDecimalSymbol}, u""},
        {-1234, 0, {kGroupsOfThree, kRightOfDecimalSymbol}, u""},
        // Infinity and NaN.
        {infinity, 2, {}, u"INF"},
        {-infinity, 2, {kParentheses}, u"(INF)"},
        {notANumber, 2, {kBothSigns}, u"NaN"},
    };
    for (const auto& c : cases) EXPECT_EQ(shown(c.value, c.precision, c.codes), c.text) << c.value;

    VyreString symbols(-1234.5, 2);
    symbols.setDigitGrouping(u"3");
    // Empty symbols fall back to the comma and the point, so the digits never run together.
    symbols.setDigitGroupingSymbol(u"");
    symbols.setDecimalSymbol(u"");
    EXPECT_EQ(symbols.toString(), u"-1,234.50");
    symbols.setDecimalSymbol(u"pt");
    symbols.setZeroSuppression(true);
    EXPECT_EQ(symbols.toString(), u"-1,234pt5");
    symbols.setValue(7);
    // When no decimals are left, the decimal symbol goes with them.
    EXPECT_EQ(symbols.toString(), u"7");
}

TEST(Number, ShowsFractions) {
    EXPECT_EQ(fraction(0.5, 3), u"1/2");
    EXPECT_EQ(fraction(-1.25, 3), u"-1 1/4");
    EXPECT_EQ(fraction(2.375, 1), u"2 3/8");
    EXPECT_EQ(fraction(3, 3), u"3");
    // The precision limits the fraction: two digits give 33/100 and not 1/3, and at 0 there is no
    // fraction, so 0.5 is rounded to 1.
    EXPECT_EQ(fraction(0.3333333, 2), u"33/100");
    EXPECT_EQ(fraction(0.5, 0), u"1");
    // Only the whole number is grouped, not the fraction.
    EXPECT_EQ(fraction(12345.5, 3, u"3;0"), u"12,345 1/2");
    EXPECT_EQ(fraction(12345, 3, u"3;0"), u"12,345");
    EXPECT_EQ(fraction(infinity, 3), u"INF");
    // A value just below a whole number is shown as that number, not as "2 2/2" or "1/1".
    EXPECT_EQ(fraction(2.99999999999, 3), u"3");
    EXPECT_EQ(fraction(0.999997, 3), u"1");
}

TEST(Number, RefusesAPrecisionAboveItsMaximum) {
    // The two texts become prefix and suffix, and the precision starts at 3.
    VyreString number(u"a", u"b");
    EXPECT_EQ(number.getPrecision(), 3);
    EXPECT_EQ(number.toString(), u"a0.000b");
    // The status 3 means refused. Raising the maximum to 10 makes 8 valid, but 21 is too high for
    // a maximum.
    EXPECT_EQ(number.setPrecision(8), 3);
    EXPECT_EQ(number.setMaxPrecision(21), 3);
    EXPECT_EQ(number.setMaxPrecision(10), 0);
    EXPECT_EQ(number.setPrecision(8), 0);
    number.setFormat(formatOf({kNoDecimals + 12}));
    // The 12 decimals of the format exceed the maximum of 10, so the 8 stays.
    EXPECT_EQ(number.getPrecision(), 8);
}

TEST(Number, ComparesAndCalculates) {
    const VyreDistance ten(10, 2, kMetre, kStandardUnits);
    const VyreDistance nearly(10 - 1e-11, 2, kMetre, kStandardUnits);
    // Equality has a tolerance but "less than" doesn't, so both hold for values that differ by
    // 1e-11.
    EXPECT_TRUE(ten == nearly && nearly < ten && ten <= nearly);
    EXPECT_TRUE(ten == 10 && 9 < ten && ten != 11.5);
    // A text is compared with the shown text, so the number of decimals matters.
    EXPECT_TRUE(ten == CString(u"10.00") && ten != CString(u"10.0"));

    EXPECT_EQ((3 - ten).getValue(), -7);
    EXPECT_EQ((ten - 3).toString(), u"7.00");
    // A divisor this close to zero counts as zero, and the quotient is then 0 instead of a huge
    // number.
    EXPECT_EQ((ten / 1e-12).getValue(), 0);
    EXPECT_EQ((23 % ten).getValue(), 3);
    VyreString plain(7, 2);
    EXPECT_EQ((plain += ten).getValue(), 17);
    EXPECT_EQ((plain %= 5).getValue(), 2);
    EXPECT_EQ((plain /= 0).getValue(), 0);
}

TEST(Number, ClassifiesTypedText) {
    VyreString number(0, 2);
    // Kind 0 is text that starts with a number, whatever follows it.
    const std::pair<const char16_t*, int> kinds[] = {{u"", 2}, {u"/", 1}, {u"abc", 2}, {u"-.5", 0}, {u"12.5ft", 0}};
    for (const auto& [text, kind] : kinds) EXPECT_EQ(number.getTextKind(text), kind);
    // The result is the index of the first character that isn't part of the number, or -1 if there
    // is none. A plus belongs to the number only in front.
    const std::pair<const char16_t*, int> ends[] = {{u"12.5ft", 4}, {u"+3", -1}, {u"3+", 1}, {u"", -1}};
    for (const auto& [text, end] : ends) EXPECT_EQ(number.findNonNumeric(text), end);
    number.setDecimalSymbol(u",");
    EXPECT_EQ(number.getTextKind(u",5"), 0);
}
