/*
 * Keeps a number together with the texts and settings used to display it, and gives it comparisons
 * and arithmetic. A `VyreFormatInfo` is applied through `setFormat`, which passes the precision on
 * and leaves the symbols, rounding, sign and output part to `applyNumberFormat`. The compound
 * operators share `vyreCombine` and store the result with `setValue`. Equality goes through
 * `vyreSameNumber`, which allows for the geometry library's tolerance.
 */
#include "units/VyreString.h"

#include <cmath>

#include "geometry/OxGeContext.h"
#include "geometry/VyreGeUtils.h"
#include "host/OxDbHostApplicationServices.h"
#include "runtime/ErrorStatus.h"
#include "units/UnitArithmetic.h"
#include "units/VyreFormatInfo.h"

bool vyreSameNumber(double a, double b) {
    return VyreGeUtils::fuzzyEqual(a, b, OxGeContext::gTol);
}

// A divisor within the tolerance of 0 gives 0 instead of infinity or NaN. A character that isn't
// listed means the remainder, which keeps the sign of `left`: -7 and 3 give -1.
double vyreCombine(char operation, double left, double right) {
    switch (operation) {
        case '+':
            return left + right;
        case '-':
            return left - right;
        case '*':
            return left * right;
        case '/':
            return vyreSameNumber(right, 0) ? 0 : left / right;
        default:
            return vyreSameNumber(right, 0) ? 0 : std::fmod(left, right);
    }
}

const VyreString::UsualTexts& VyreString::usualTexts() {
    // Built at the first call and then shared by all callers.
    static const UsualTexts texts;
    return texts;
}

VyreString::VyreString(double value, int precision) : value_(value), precision_(precision), rounding_(kRoundNearest) {}

VyreString::VyreString(int precision) : precision_(precision) {}

VyreString::VyreString(const CString& prefix, double value, const CString& suffix, int precision,
                       const CString& decimalSymbol)
    : prefix_(prefix), value_(value), suffix_(suffix), decimalSymbol_(decimalSymbol), precision_(precision) {}

VyreString::VyreString(const CString& prefix, const CString& suffix) : prefix_(prefix), suffix_(suffix) {}

// A sign format of 0 becomes `kMinusSign` here, whereas `setSignFormat` gets the format's value as
// it stands. Zero suppression is on only for `kDropTrailingZeros`.
VyreString::VyreString(double value, const VyreFormatInfo& format)
    : value_(value),
      groupingSymbol_(format.getDigitGroupingSymbol()),
      decimalSymbol_(format.getDecimalSymbol()),
      grouping_(format.getDigitGrouping()),
      precision_(format.getPrecision()),
      signFormat_(format.getSignFormat() ? format.getSignFormat() : int{kMinusSign}),
      outputPart_(format.getOutputPart()),
      rounding_(format.getRounding()),
      zeroSuppression_(format.getZeroSuppression() == kDropTrailingZeros) {}

VyreString::~VyreString() = default;

int VyreString::setPrecision(int precision) {
    // A refused value leaves the old precision in place, so raise the maximum first if more
    // decimals are needed.
    if (precision < -1 || precision > maxPrecision_) return Quarn::eInvalidInput;
    precision_ = precision;
    return Quarn::eOk;
}

int VyreString::setMaxPrecision(int precision) {
    // The current precision isn't lowered with the maximum.
    if (precision < 0 || precision > 20) return Quarn::eInvalidInput;
    maxPrecision_ = precision;
    return Quarn::eOk;
}

OxDbDatabase* VyreString::getDatabase() const {
    return drawing_ ? drawing_ : oxdbWorkingDatabase();
}

// --- Formats

void VyreString::setFormat(const VyreFormatInfo& format) {
    setPrecision(format.getPrecision());
    applyNumberFormat(format);
}

void VyreString::applySymbols(const VyreFormatInfo& format) {
    setDecimalSymbol(format.getDecimalSymbol());
    setDigitGroupingSymbol(format.getDigitGroupingSymbol());
    setDigitGrouping(format.getDigitGrouping());
    setZeroSuppression(format.getZeroSuppression() == kDropTrailingZeros);
}

void VyreString::applyNumberFormat(const VyreFormatInfo& format) {
    applySymbols(format);
    setRounding(format);
    setSignFormat(format);
    setOutputPart(format);
}

void VyreString::setSignFormat(const VyreFormatInfo& format) {
    setSignFormat(format.getSignFormat());
}
void VyreString::setOutputPart(const VyreFormatInfo& format) {
    setOutputPart(format.getOutputPart());
}
void VyreString::setRounding(const VyreFormatInfo& format) {
    setRounding(format.getRounding());
}

void VyreString::setDefaultFormat(int) {
    setFractionSeparator(u"/");
    setNumberFormat(0);
    setSignFormat(kMinusSign);
    setFlagA(false);
    setFlagB(false);
    // The maximum comes first, because `setPrecision` would refuse 2 under a lower one.
    setMaxPrecision(7);
    setPrecision(2);
}

// --- Comparisons and arithmetic

bool VyreString::operator==(const VyreString& other) const {
    return vyreSameNumber(getValue(), other.getValue());
}
bool VyreString::operator!=(const VyreString& other) const {
    return !(*this == other);
}
// Ordering is exact, equality is not: of two numbers within the tolerance, one can be both greater
// than and equal to the other.
bool VyreString::operator>(const VyreString& other) const {
    return getValue() > other.getValue();
}
bool VyreString::operator<(const VyreString& other) const {
    return getValue() < other.getValue();
}
// Also true if this number is smaller by less than the tolerance.
bool VyreString::operator>=(const VyreString& other) const {
    return *this > other || *this == other;
}
bool VyreString::operator<=(const VyreString& other) const {
    return *this < other || *this == other;
}

// Defines the operator for a number and for another object. `#operation[0]` turns the operator
// into the character that `vyreCombine` expects. The other object's number is used as it is,
// without converting units.
#define VYRE_DEFINE_COMPOUND(operation)                                      \
    VyreString& VyreString::operator operation##=(double number) {           \
        setValue(vyreCombine(#operation[0], getValue(), number));            \
        return *this;                                                        \
    }                                                                        \
    VyreString& VyreString::operator operation##=(const VyreString& other) { \
        return *this operation## = other.getValue();                         \
    }
// For example, a value of 7 becomes 1 after `%= 3` and 0 after `/= 0`.
VYRE_DEFINE_COMPOUND(+)
VYRE_DEFINE_COMPOUND(-)
VYRE_DEFINE_COMPOUND(*)
VYRE_DEFINE_COMPOUND(/)
VYRE_DEFINE_COMPOUND(%)
#undef VYRE_DEFINE_COMPOUND
