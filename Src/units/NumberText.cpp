/*
 * Builds the text shown for a number. toString puts the prefix and suffix around what
 * formatOutputPart makes in a fixed order: formatNumber writes the magnitude as a decimal number
 * or a fraction, the wanted part is cut out, its whole number is grouped, and the sign comes last.
 * A sign added before grouping would be counted as a digit: "-123" would become "-,123". The
 * formatters also report the number as shown, so that a value rounded to zero gets no sign.
 */
#include <algorithm>
#include <cmath>

#include "Utils/ModuleText.h"
#include "text/Characters.h"
#include "units/DecimalNumber.h"
#include "units/GroupSizes.h"
#include "units/KivNumberConstants.h"
#include "units/VyreString.h"

namespace {

constexpr int mostDecimals = 25;

// In order of preference: the usual denominators of drawings come before round numbers.
constexpr int denominators[] = {2,  3,   4,   5,   6,   8,   10,  12,  16,   20,   30,    32,    40,    50,
                                64, 128, 256, 100, 200, 300, 400, 500, 1000, 5000, 10000, 50000, 100000};

struct Fraction {
    double numerator = 0;
    double denominator = 1;
};

// Returns the fraction for a part that is at least 0 and below 1. The result may be rounded up to 1, such as 2/2.
Fraction fractionOf(double part, int precision) {
    // The first denominator that fits wins, whatever the precision is: 0.75 fails with 2 (1.5) and
    // 3 (2.25) and fits 4, which gives 3/4.
    for (const int denominator : denominators) {
        const double scaled = part * denominator, nearest = std::round(scaled);
        if (vyreSameNumber(scaled, nearest)) return {nearest, static_cast<double>(denominator)};
    }
    // Otherwise the precision sets the denominator: 100 for 2. A numerator that divides it is
    // reduced, 25/100 to 1/4, but 14/100 stays.
    const double denominator = std::pow(10, precision);
    const double numerator = std::trunc(part * denominator + KivNumberConstants::fractionRounding);
    const bool divides = numerator > 0 && vyreSameNumber(std::fmod(denominator, numerator), 0);
    return divides ? Fraction{1, denominator / numerator} : Fraction{numerator, denominator};
}

CString wholeNumber(double number) {
    return DecimalNumber(number).text(0);
}

}  // namespace

CString VyreString::toString() const {
    CString text = getPrefix();
    text += formatValue();
    text += getSuffix();
    return text;
}

CString VyreString::formatValue() const {
    CString text;
    formatOutputPart(text, getOutputPart());
    return text;
}

CString& VyreString::formatOutputPart(CString& out, int part) const {
    if (part == kDecimalSymbolOnly) return out = getDecimalSymbol();

    // Stays the real value if no number can be shown, so negative infinity still gets its sign.
    double shown = getValue();
    formatNumber(out, &shown);

    const bool isFraction = getNumberFormat() == 1;
    const char16_t separator = (isFraction ? getFractionSeparator() : getDecimalSymbol())[0];
    const int found = separator ? out.ReverseFind(separator) : -1;
    int anchor = found < 0 ? out.GetLength() : found;
    if (part == kLeftOfDecimalSymbol) out = out.Left(anchor);
    if (part == kRightOfDecimalSymbol)
        out = out.Mid(anchor + 1);
    else {
        // In "12,345 1/2", only the whole number is grouped, never the numerator.
        if (isFraction && found >= 0) anchor = std::max(0, out.Find(u' '));
        insertDigitGrouping(out, anchor);
    }

    // A number that is shown as zero has no sign.
    return shown != 0 && !out.IsEmpty() ? applySign(out) : out;
}

CString& VyreString::formatNumber(CString& out, double* shownValue) const {
    // Infinity and NaN go to formatDecimal, which has texts for them. With a precision of 0, the
    // fraction format shows a whole number.
    const bool isFraction = getNumberFormat() == 1 && getPrecision() >= 1 && std::isfinite(getValue());
    return isFraction ? formatFraction(out, shownValue) : formatDecimal(out, shownValue);
}

CString& VyreString::formatDecimal(CString& out, double* shownValue) const {
    const double magnitude = std::abs(getValue());
    const int decimals = std::min(getPrecision(), mostDecimals);
    const DecimalNumber number(magnitude, decimals, getRounding());
    if (number.status() < 0) return out = vyreText(std::isinf(magnitude) ? 20490 : 20489);

    out = number.text(decimals);
    *shownValue = number.value();
    if (decimals < 1) return out;

    // Taken before zeros are removed: "12.50" gives 5 - 2 - 1 = 2, which still holds for "12.5".
    const int point = out.GetLength() - decimals - 1;
    suppressTrailingZeros(out, decimals);
    const CString symbol = getDecimalSymbol();
    if (out.GetLength() <= point || symbol == u".") return out;
    if (symbol.GetLength() == 1)
        out.SetAt(point, symbol[0]);
    else {
        out.Delete(point);
        out.Insert(point, symbol);
    }
    return out;
}

void VyreString::suppressTrailingZeros(CString& text, int decimals) const {
    // Without decimals, the zeros belong to the number: "100" would become "1".
    if (!getZeroSuppression() || decimals < 1) return;
    text.TrimRight(u'0');
    // "12.00" has been cut to "12." and now loses the point too.
    if (const int last = text.GetLength() - 1; last >= 0 && !isDigit(text[last])) text.Delete(last);
}

CString& VyreString::formatFraction(CString& out, double* shownValue) const {
    double whole = 0;
    const double part = std::modf(std::abs(getValue()), &whole);
    Fraction fraction = fractionOf(part, getPrecision());
    // A part rounded up to 2/2 carries into the whole number.
    if (fraction.numerator == fraction.denominator) {
        ++whole;
        fraction.numerator = 0;
    }
    *shownValue = whole + fraction.numerator / fraction.denominator;
    if (fraction.numerator == 0) return out = wholeNumber(whole);

    // A whole number of 0 is left out: "3/4", not "0 3/4".
    out = whole > 0 ? wholeNumber(whole) + u' ' : CString();
    out += wholeNumber(fraction.numerator);
    out += getFractionSeparator();
    out += wholeNumber(fraction.denominator);
    return out;
}

// --- Grouping and signs

void VyreString::insertDigitGrouping(CString& text, int position) const {
    const CString pattern = getDigitGrouping();
    if (!pattern.IsEmpty()) insertDigitGrouping(text, position, pattern, getDigitGroupingSymbol());
}

void VyreString::insertDigitGrouping(CString& text, int position, const CString& pattern, const CString& symbol) {
    position = std::clamp(position, 0, text.GetLength());
    int count = 0;
    GroupSizes sizes(pattern);
    // Counts a symbol only where digits remain on its left. "1234567" with "3;2;0" leaves 4, 2 and
    // 0, so count is 2; "123" gets none.
    for (int at = position, size; (size = sizes.next()) && (at -= size) > 0;) ++count;
    if (!count) return;

    // Move the digits from right to left within one buffer. `to` is ahead of `from` by the length of the symbols that
    // are still to be inserted.
    const int length = text.GetLength(), width = symbol.GetLength(), added = count * width;
    char16_t* const units = text.GetBuffer(length + added);
    char16_t* from = units + position;
    // Moves the text behind the whole number to its final place. The regions can overlap, so the
    // copies run backward.
    char16_t* to = std::copy_backward(from, units + length, units + length + added);
    // Starts the sizes again, because counting used them up. For "12,34,567", the gap between `to`
    // and `from` shrinks from 2 to 1 to 0, and the leading "12" is already in place. An empty
    // symbol leaves no gap, so the loop doesn't run.
    for (sizes = GroupSizes(pattern); to != from;) {
        const int size = sizes.next();
        to = std::copy_backward(from - size, from, to) - width;
        std::copy_n(symbol.GetString(), width, to);
        from -= size;
    }
    text.ReleaseBuffer(length + added);
}

CString& VyreString::applySign(CString& text) const {
    if (std::isnan(getValue())) return text;
    return applySignFormat(text, getValue(), getSignFormat());
}

CString& VyreString::applySignFormat(CString& text, double value, int signFormat) {
    // NaN takes the path for negative values here, so applySign returns before calling this.
    if (!(value < 0) && !std::isnan(value)) {
        if (signFormat == kBothSigns) text.Insert(0, u'+');
        return text;
    }
    switch (signFormat) {
        case kParentheses:
            text.Insert(0, u'(');
            return text += u')';
        case kNoSign:
            return text;
        case kLeftParenthesis:
            text.Insert(0, u'(');
            return text;
        case kRightParenthesis:
            return text += u')';
        case kHideNegative:
            return text = CString();
        default:
            text.Insert(0, u'-');
            return text;
    }
}

// Looks only at the first or last character, so the text must come without prefix and suffix.
// Formats that show no sign are tested for "-", like the default.
bool VyreString::hasNegativeSign(const CString& text, int signFormat) {
    if (text.IsEmpty()) return false;
    if (signFormat == kRightParenthesis) return text[text.GetLength() - 1] == u')';
    return text[0] == (signFormat == kParentheses || signFormat == kLeftParenthesis ? u'(' : u'-');
}
