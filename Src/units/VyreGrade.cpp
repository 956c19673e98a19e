/*
 * Shows and reads a grade as a plain slope, a percentage, a per mille value or a ratio "1:n" or
 * "n:1". The stored value is a slope, and `convertGrade` translates between it and the other
 * forms. `toString` converts the slope and then adds symbols and sign; `setValueFromText` first
 * recognizes the form from the symbols in the text, then parses the numbers and converts them
 * back. Level ground has no finite ratio and a wall no finite slope, so both are represented by a
 * large limit that is shown as a word.
 */
#include "units/VyreGrade.h"

#include <cmath>

#include "Utils/ModuleText.h"
#include "text/Numbers.h"
#include "units/DecimalNumber.h"
#include "units/NumberParsing.h"
#include "units/VyreFormatInfo.h"

namespace {

// Represents level ground in a ratio and a vertical wall in a percentage.
constexpr double limit = 1e8;

// Codes that name no grade form are treated as a percentage.
int formOfCode(int formatCode) {
    switch (formatCode) {
        case kRatioOneToN:
            return VyreGrade::OneToN;
        case kRatioNToOne:
            return VyreGrade::NToOne;
        case kDecimalForm:
            return VyreGrade::Slope;
        case kPerMilleForm:
            return VyreGrade::PerMille;
        default:
            return VyreGrade::Percent;
    }
}

// Removes the symbol from both ends, but not from the middle: "2%5" isn't 25.
std::u16string_view withoutSymbol(std::u16string_view text, std::u16string_view symbol) {
    // Every text starts with the empty string, so without this check the loops below would never
    // end.
    if (symbol.empty()) return text;
    while (text.starts_with(symbol)) text.remove_prefix(symbol.size());
    while (text.ends_with(symbol)) text.remove_suffix(symbol.size());
    return text;
}

bool isZero(double value) {
    return vyreSameNumber(value, 0);
}

}  // namespace

VyreGrade::VyreGrade(double value, const VyreFormatInfo& format, std::uint32_t firstUnitScheme,
                     std::uint32_t secondUnitScheme)
    : VyreGrade(value, format.getPrecision(), formOfCode(format.getFormatCode()), format.getUnit(), format.getUnit(),
                firstUnitScheme, secondUnitScheme) {
    applyNumberFormat(format);
}

VyreGrade::VyreGrade(double value, int precision, int gradeFormat, std::uint32_t firstUnit, std::uint32_t secondUnit,
                     std::uint32_t firstUnitScheme, std::uint32_t secondUnitScheme)
    : VyreStringRatio(value, precision),
      first_{firstUnit, firstUnitScheme, getUnitText(firstUnit)},
      second_{secondUnit, secondUnitScheme, getUnitText(secondUnit)},
      gradeFormat_(gradeFormat) {}

VyreGrade::VyreGrade(const CString& text, int precision, int gradeFormat, std::uint32_t firstUnit,
                     std::uint32_t secondUnit, std::uint32_t firstUnitScheme, std::uint32_t secondUnitScheme)
    : VyreGrade(0, precision, gradeFormat, firstUnit, secondUnit, firstUnitScheme, secondUnitScheme) {
    // If the text can't be read, the value stays at the 0 set by the delegated constructor.
    VyreGrade::setValueFromText(text);
}

void VyreGrade::setDefaultFormat(int unitSystem) {
    VyreStringRatio::setDefaultFormat(unitSystem);
    gradeFormat_ = Slope;
    gradeOption_ = 1;
    percentSymbol_ = u"%";
    perMilleSymbol_ = u"‰";
    ratioSymbol_ = u":";
    // Other unit systems leave the first unit as it is, and the second unit isn't changed in any
    // case.
    if (unitSystem == 0) setFirstUnit(kFoot);
    if (unitSystem == 1) setFirstUnit(kMetre);
}

// This also replaces the unit's text, so a text of one's own must be set after the unit.
void VyreGrade::setFirstUnit(std::uint32_t unit) {
    first_.unit = unit;
    setFirstUnitText(getUnitText(unit));
}
void VyreGrade::setSecondUnit(std::uint32_t unit) {
    second_.unit = unit;
    setSecondUnitText(getUnitText(unit));
}

// Every conversion goes through the slope: 5 percent becomes 0.05 and then the ratio 1:20. A zero
// `divisor` means that `value` is the whole ratio.
double VyreGrade::convertGrade(int fromFormat, int toFormat, double value, double divisor) const {
    double slope = 0;
    if (fromFormat == Slope) slope = value;
    if (fromFormat == Percent) slope = decimalQuotient(value, 100);
    if (fromFormat == PerMille) slope = decimalQuotient(value, 1000);
    if (isRatio(fromFormat)) {
        const double ratio = isZero(divisor) ? value : decimalQuotient(value, divisor);
        // A ratio of zero is a vertical wall. Its direction comes from the sign bits, because a
        // comparison with 0 can't tell -0 from 0.
        const double steepest = std::signbit(value) == std::signbit(divisor) ? limit : -limit;  // also for "-0:1"
        // A ratio is normally the reciprocal of the slope: 50 divided by 1 gives 50, hence 0.02.
        // With `keepsRatio_`, the ratio itself serves as the slope.
        slope = keepsRatio_ ? ratio : isZero(value) ? steepest : decimalQuotient(1, ratio);
    }

    if (toFormat == Slope) return slope;
    if (toFormat == Percent) return decimalProduct(slope, 100);
    if (toFormat == PerMille) return decimalProduct(slope, 1000);
    if (!isRatio(toFormat)) return 0;
    if (keepsRatio_) return slope;
    // Level ground becomes the limit, and a slope at the limit becomes a ratio of 0, the reverse
    // of the steps above.
    return isZero(slope) ? limit : slope >= limit ? 0 : decimalQuotient(1, slope);
}

CString VyreGrade::toString() const {
    const double shown = convertGrade(Slope, gradeFormat_, getValue());
    if (shown >= limit && !keepsRatio_) return getPrefix() + wordForLimit() + getSuffix();

    VyreString number(*this);
    number.setValue(shown);
    // The number is formatted without a sign, and `applySign` adds it to the finished text, so a
    // falling grade reads "-1:50" and not "1:-50".
    number.setSignFormat(kNoSign);
    CString text = number.formatValue();
    if (gradeFormat_ == Percent) text += percentSymbol_;
    if (gradeFormat_ == PerMille) text += perMilleSymbol_;
    if (gradeFormat_ == OneToN) text = u'1' + ratioSymbol_ + text;
    if (gradeFormat_ == NToOne) text += ratioSymbol_ + u'1';
    if (gradeFormat_ < Slope || gradeFormat_ > PerMille) text.Empty();
    return getPrefix() + applySign(text) + getSuffix();
}

// The limit means a vertical wall in the slope forms but level ground in a ratio, so there are two
// words.
CString VyreGrade::wordForLimit() const {
    const bool isSteepness = gradeFormat_ == Slope || gradeFormat_ == Percent || gradeFormat_ == PerMille;
    return vyreText(isSteepness ? 20300 : 20299);
}

// --- Parsing

bool VyreGrade::checkNumberText(const CString& text, double* value) const {
    std::u16string_view rest;
    const double number = readDouble(text, &rest);
    if (rest.empty()) {
        *value = number;
        return true;
    }
    // The word for the limit is accepted in place of a number, regardless of case.
    if (text.CompareNoCase(wordForLimit()) != 0) return false;
    *value = limit;
    return true;
}

int VyreGrade::parseText(const CString& text, double* value, std::uint32_t* unit, CString* message) const {
    // The base class's message is held back until it is certain that the text isn't the word for
    // the limit. If the caller passes no message, this one stays empty and the null pointer isn't
    // used.
    CString ownMessage;
    const int status = VyreStringRatio::parseText(text, value, unit, message ? &ownMessage : nullptr);
    if (status == 0) return status;
    if (text.CompareNoCase(wordForLimit()) == 0) {
        *value = limit;
        *unit = kUnitNone;
        return 0;
    }
    if (!ownMessage.IsEmpty()) *message = ownMessage;
    return status;
}

int VyreGrade::getTextFormat(const CString& text) const {
    const auto holds = [&](const CString& symbol) { return !symbol.IsEmpty() && text.Find(symbol) >= 0; };
    if (holds(percentSymbol_)) return Percent;
    if (holds(perMilleSymbol_)) return PerMille;
    if (holds(slopeSymbol_)) return Slope;
    // Without any symbol, the text is taken to be in the object's own form.
    if (!holds(ratioSymbol_)) return gradeFormat_;

    // "1:50" is OneToN and "50:1" is NToOne. "1:1" and "2:100" also count as NToOne, as does a
    // ratio with a side that can't be read.
    const int at = text.Find(ratioSymbol_);
    double left = 0, right = 0;
    std::uint32_t unit = kUnitNone;
    CString message;
    parseText(text.Left(at), &left, &unit, &message);
    parseText(text.Mid(at + ratioSymbol_.GetLength()), &right, &unit, &message);
    // The sign is written before the ratio, as in "-1:50", so ignore it here.
    return message.IsEmpty() && std::abs(left) == 1 && right != 1 ? OneToN : NToOne;
}

// Returns 0 if the text is no number, so callers must look at the message to tell this from a real
// zero.
double VyreGrade::readSide(const CString& text, CString* message) const {
    double value = 0;
    const CString plain = plainNumberText(*this, text).TrimRight();
    // "'%1!s!' is not a valid number."
    if ((plain.IsEmpty() || !checkNumberText(plain, &value)) && message) *message = vyreFormattedText(19525, text);
    return value;
}

double VyreGrade::parseText(const CString& text, int gradeFormat, CString* message) const {
    if (!isRatio(gradeFormat)) {
        // In these forms, empty text means a grade of 0 and isn't an error.
        if (text.IsEmpty()) return 0;
        const bool isPerMille = gradeFormat == PerMille;
        const CString& own = isPerMille ? perMilleSymbol_ : gradeFormat == Percent ? percentSymbol_ : slopeSymbol_;
        const std::u16string_view number = withoutSymbol(withoutSymbol(text, isPerMille ? u"‰" : u"%"), own);
        return convertGrade(gradeFormat, Slope, readSide(number, message));
    }

    // Without a ratio symbol, the number is the n of "1:n" or "n:1".
    const int at = ratioSymbol_.IsEmpty() ? -1 : text.Find(ratioSymbol_);
    if (at < 0) return convertGrade(gradeFormat, Slope, readSide(text, message));
    CString value = text.Left(at), divisor = text.Mid(at + ratioSymbol_.GetLength());
    // `convertGrade` expects the n first, which in "1:n" stands on the right: "1:50" becomes value
    // 50 and divisor 1, hence a slope of 0.02.
    if (gradeFormat == OneToN) std::swap(value, divisor);
    return convertGrade(gradeFormat, Slope, readSide(value, message), readSide(divisor, message));
}

int VyreGrade::setValueFromText(const CString& text) {
    const CString trimmed = CString(text).Trim();
    CString message;
    const double slope = parseText(trimmed, getTextFormat(trimmed), &message);
    // The message is the only sign of failure, and the old value is kept in that case. On success,
    // "2.5%" stores 0.025 whichever form the object shows.
    if (!message.IsEmpty()) return Quarn::eInvalidInput;
    setValue(slope);
    return Quarn::eOk;
}
