/*
 * Builds the text of an angle from its number and format. `formatValue` works on the absolute
 * value: decimal forms come from `formatDecimalAngle`, the others from `splitAngle`, whose parts
 * get their symbols and separators. The sign is added to the finished text, a zero fraction is
 * dropped if the settings say so, and only then is the requested part cut out. This order matters,
 * because the search for the fraction must allow for the parentheses of a negative number.
 */
#include <algorithm>
#include <cmath>

#include "Utils/ModuleText.h"
#include "text/Numbers.h"
#include "units/AngleSplit.h"
#include "units/DecimalNumber.h"
#include "units/VyreStringAngular.h"

namespace {

// The parts of an angle's text, each with its symbol.
struct AngleParts {
    CString degrees;
    CString minutes;
    CString seconds;
};

// Separators after the degrees and after the minutes.
struct Gaps {
    CString first;
    CString second;
};

// Empty text doesn't count as zero, so a missing fraction isn't taken for one that was dropped.
bool isZero(CString digits) {
    return !digits.IsEmpty() && digits.TrimRight(u'0').IsEmpty();
}

}  // namespace

CString VyreStringAngular::formatDecimalAngle() const {
    VyreString number(*this);
    // The sign is left out here because `formatValue` adds it with `applySign`. The output part is
    // reset as well, since the text is cut later.
    number.setValue(std::abs(getValue()));
    number.setOutputPart(kWholeText);
    number.setSignFormat(kHideNegative);
    CString text = number.formatValue();
    padDegrees(text);
    return text;
}

bool VyreStringAngular::showsFullCircle(double angle) const {
    // The angle is compared as it will be shown: 359.999 with two decimals rounds to 360.00 and
    // counts as a full circle of 360. In the other forms only the degrees after rounding matter.
    const double shown = getAngleFormat() == kDecimalForm
                             ? DecimalNumber(angle, std::min(getPrecision(), 25), getRounding()).value()
                             : readDouble(splitAngle(angle, getPrecision(), getRounding()).degrees);
    return shown >= getFullCircle();
}

CString VyreStringAngular::formatValue() const {
    const int part = getAngleOutputPart(), form = getAngleFormat();
    const CString point = getDecimalSymbol();
    if (part == kDecimalSymbolOnly) return point;

    AngleParts parts;
    CString text;
    // An infinite or undefined number can't be split into minutes and seconds, so it takes the
    // decimal path whatever the form is.
    if (form == kDecimalForm || !std::isfinite(getValue())) {
        if (part == kDegreesOnly || part == kMinutesOnly || part == kSecondsOnly) return u"???";
        text = formatDecimalAngle();
    } else {
        AngleSplit split = splitAngle(std::abs(getValue()), getPrecision(), getRounding());
        padDegrees(split.degrees);
        const bool isDecimalDms = form == kDmsDecimal;
        if (getSuppressZeroFraction() && !isDecimalDms && isZero(split.fraction.Mid(1))) split.fraction.Empty();
        // The precision also counts the four digits of minutes and seconds, so only the digits
        // beyond them belong to the fraction.
        suppressTrailingZeros(split.fraction, getPrecision() - 4);
        // In DD.MMSS the decimals follow the seconds directly: "15" and ".5" become "155", as
        // `parseDms` expects.
        split.fraction.Replace(u".", isDecimalDms ? CString() : point);

        parts = {split.degrees, split.minutes, split.seconds + split.fraction};
        Gaps gaps;
        if (isDecimalDms) gaps.first = point;
        if (form == kDmsSpacedSymbols || form == kDmsSpaces) gaps = {u" ", u" "};
        if (form == kDmsDashes) gaps = {u"-", u"-"};
        if (!isDecimalDms && form != kDmsSpaces && form != kDmsDashes) {
            parts.degrees += vyreText(20495);
            if (!parts.minutes.IsEmpty()) parts.minutes += vyreText(20504);
            if (!parts.seconds.IsEmpty()) parts.seconds += vyreText(20508);
        }
        const CString degrees = parts.degrees;
        // A separator is added only if a part follows, so the text doesn't end with a stray one.
        // For DD.MMSS the degrees are restored below, or `kDegreesOnly` would include the point.
        if (!parts.minutes.IsEmpty()) parts.degrees += gaps.first;
        if (!parts.seconds.IsEmpty()) parts.minutes += gaps.second;
        text = parts.degrees + parts.minutes + parts.seconds;
        if (isDecimalDms) parts.degrees = degrees;
    }
    applySign(text);

    const CString separator = getNumberFormat() == 1 ? getFractionSeparator() : point;
    int pointAt = text.ReverseFind(separator[0]);
    bool droppedFraction = false;
    if (getSuppressZeroFraction() && pointAt >= 0 && separator == point) {
        // Delete only digits. The text may end with the closing parenthesis of a negative number.
        const int digitsAt = pointAt + point.GetLength();
        const std::size_t end = text.View().find_first_not_of(u"0123456789", digitsAt);
        const int digits = (end == text.View().npos ? text.GetLength() : static_cast<int>(end)) - digitsAt;
        droppedFraction = isZero(text.Mid(digitsAt, digits));
        // "(45.00)" becomes "(45)". `pointAt` keeps its old value, which still marks the end of
        // the whole number for the cuts below.
        if (droppedFraction) text.Delete(pointAt, point.GetLength() + digits);
    }
    if (pointAt < 0) pointAt = text.GetLength();

    switch (part) {
        case kLeftOfDecimalSymbol:
            return text.Left(pointAt);
        case kRightOfDecimalSymbol:
            return text.Mid(pointAt + 1);
        case kDegreesOnly:
            parts.degrees.Remove(u'.');
            return applySign(parts.degrees);
        case kMinutesOnly:
            // If the zero fraction of a DD.MMSS text was dropped, its minutes and seconds are gone
            // from the text too, so they are returned as empty.
            return form == kDmsDecimal && droppedFraction ? CString() : parts.minutes;
        case kSecondsOnly:
            return form == kDmsDecimal && droppedFraction ? CString() : parts.seconds;
        default:
            return text;
    }
}

void VyreStringAngular::padDegrees(CString& text) const {
    if (getSuppressLeadingZeros()) return;
    const int unit = getAngleUnit();
    // Radians get no padding. Otherwise only the digits before the separator count, so "5.25" with
    // a width of 3 becomes "005.25". The text must not have a sign yet, because it would count as
    // a digit.
    const int width = unit == kDegree ? (getDirectionKind() == 1 ? 2 : 3) : unit == kGrad ? 3 : 0;
    const CString separator = getNumberFormat() == 1 ? getFractionSeparator() : getDecimalSymbol();
    const int found = text.ReverseFind(separator[0]), digits = found < 0 ? text.GetLength() : found;
    if (digits < width) text.Insert(0, CString(u'0', width - digits));
}
