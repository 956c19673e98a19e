#pragma once

#include <concepts>

#include "text/CString.h"
#include "units/FormatCodes.h"
#include "units/UnitTable.h"

class OxDbDatabase;
class VyreFormatInfo;

// A number that knows how it is shown. This is the base class of all values with a unit.
//
//     VyreString length(1234567.891, 2);
//     length.setDigitGrouping(u"3;0");
//     length.toString();    // "1,234,567.89"
//
// The text is built by a chain of virtual functions, so that a subclass overrides only the step that differs:
// `toString` puts prefix and suffix around the result of `formatValue`; this calls `formatOutputPart`, which adds
// grouping and sign and selects the part of the text that is shown; `formatNumber` makes the digits.
//
// Subclasses also read typed text. Comparisons and arithmetic in this class ignore units.
//
// Don't reorder the virtual functions: classes of other modules are compiled against this order.
class VyreString {
public:
    VyreString(double value, int precision);
    explicit VyreString(int precision);
    VyreString(const CString& prefix, double value, const CString& suffix, int precision, const CString& decimalSymbol);
    VyreString(const CString& prefix, const CString& suffix);
    // Doesn't check the format's precision against the maximum.
    VyreString(double value, const VyreFormatInfo& format);
    VyreString(const VyreString&) = default;
    VyreString& operator=(const VyreString&) = default;
    virtual ~VyreString();

    virtual void setFormat(const VyreFormatInfo& format);
    // `unitSystem` is 0 for imperial and 1 for metric units.
    virtual void setDefaultFormat(int unitSystem);

    virtual CString toString() const;
    virtual double getValue() const { return value_; }
    virtual CString formatValue() const;
    // Writes one part of the number's text (a VyreOutputPart) to `out`. This function and the next ones return the
    // string that they write to.
    virtual CString& formatOutputPart(CString& out, int part) const;
    virtual CString& applySign(CString& text) const;
    // Writes the digits of the number without its sign. `shownValue` is set to the number that the text shows, but not
    // for "INF" and "NaN".
    virtual CString& formatNumber(CString& out, double* shownValue) const;
    virtual CString& formatFraction(CString& out, double* shownValue) const;
    virtual CString& formatDecimal(CString& out, double* shownValue) const;
    virtual void setValue(double value) { value_ = value; }

    virtual CString getPrefix() const { return prefix_; }
    virtual void setPrefix(const CString& text) { prefix_ = text; }
    virtual CString getSuffix() const { return suffix_; }
    virtual void setSuffix(const CString& text) { suffix_ = text; }
    // The number of decimals, or 3 if it isn't set.
    virtual int getPrecision() const { return precision_ < 0 ? 3 : precision_; }
    // Accepts values up to the maximum, and -1 for "not set". Returns `eInvalidInput` for any other value and keeps the
    // old precision.
    virtual int setPrecision(int precision);
    // The getters return "." or "," if the symbol is empty.
    virtual CString getDecimalSymbol() const { return decimalSymbol_.IsEmpty() ? CString(u".") : decimalSymbol_; }
    virtual void setDecimalSymbol(const CString& text) { decimalSymbol_ = text; }
    virtual CString getDigitGroupingSymbol() const {
        return groupingSymbol_.IsEmpty() ? CString(u",") : groupingSymbol_;
    }
    virtual void setDigitGroupingSymbol(const CString& text) { groupingSymbol_ = text; }
    virtual CString getDigitGrouping() const { return grouping_; }
    virtual void setDigitGrouping(const CString& pattern) { grouping_ = pattern; }
    virtual CString getFractionSeparator() const { return fractionSeparator_; }
    // 0 for decimals, 1 for a fraction.
    virtual int getNumberFormat() const { return numberFormat_; }
    virtual void setNumberFormat(int format) { numberFormat_ = format; }
    virtual int getSignFormat() const { return signFormat_; }
    virtual void setSignFormat(const VyreFormatInfo& format);
    virtual void setSignFormat(int code) { signFormat_ = code ? code : int{kMinusSign}; }
    virtual int getOutputPart() const { return outputPart_; }
    virtual void setOutputPart(const VyreFormatInfo& format);
    virtual void setOutputPart(int code) { outputPart_ = code; }
    virtual int getRounding() const { return rounding_; }
    virtual void setRounding(const VyreFormatInfo& format);
    virtual void setRounding(int code) { rounding_ = code; }
    // Two flags that this class doesn't use. They are kept for callers.
    virtual bool getFlagA() const { return flagA_; }
    virtual void setFlagA(bool flag) { flagA_ = flag; }
    virtual bool getFlagB() const { return flagB_; }
    virtual void setFlagB(bool flag) { flagB_ = flag; }

    // The drawing whose settings the value uses, or the working drawing if none is set.
    virtual void setDatabase(OxDbDatabase* drawing) { drawing_ = drawing; }
    virtual OxDbDatabase* getDatabase() const;

    // Numbers are equal if they differ by no more than the host's tolerance. < and > ignore the tolerance.
    virtual bool operator==(const VyreString& other) const;
    virtual bool operator!=(const VyreString& other) const;
    virtual bool operator>(const VyreString& other) const;
    virtual bool operator<(const VyreString& other) const;
    virtual bool operator>=(const VyreString& other) const;
    virtual bool operator<=(const VyreString& other) const;

    virtual operator double() const { return getValue(); }
    virtual operator CString() const { return toString(); }

    // Dividing by zero gives 0.
    virtual VyreString& operator+=(double number);
    virtual VyreString& operator+=(const VyreString& other);
    virtual VyreString& operator-=(double number);
    virtual VyreString& operator-=(const VyreString& other);
    virtual VyreString& operator*=(double number);
    virtual VyreString& operator*=(const VyreString& other);
    virtual VyreString& operator/=(double number);
    virtual VyreString& operator/=(const VyreString& other);
    virtual VyreString& operator%=(double number);
    virtual VyreString& operator%=(const VyreString& other);

    // Returns 0 if the text begins like a number, 1 if it contains the fraction separator, or 2 if it does neither or
    // is empty.
    virtual int getTextKind(const CString& text) const;
    // Returns the position of the first character that can't be part of a number, or -1.
    virtual int findNonNumeric(const CString& text) const;

    int getMaxPrecision() const { return maxPrecision_; }
    // Accepts 0 to 20. Doesn't change a precision that is already set.
    int setMaxPrecision(int precision);
    void setFractionSeparator(const CString& text) { fractionSeparator_ = text; }
    bool getZeroSuppression() const { return zeroSuppression_; }
    void setZeroSuppression(bool suppress) { zeroSuppression_ = suppress; }

    // If zero suppression is on, removes trailing zeros, and then the decimal symbol if nothing is left after it.
    void suppressTrailingZeros(CString& text, int decimals) const;

    // Groups the digits that end at a position. A pattern lists the sizes of the groups from right to left; a 0 at its
    // end repeats the last size: "3;0" gives 1,234,567 and "3;2;0" gives 12,34,567.
    void insertDigitGrouping(CString& text, int position) const;
    static void insertDigitGrouping(CString& text, int position, const CString& pattern, const CString& symbol);
    static CString& applySignFormat(CString& text, double value, int signFormat);
    // Returns whether the text has the mark that this sign format puts on negative numbers.
    static bool hasNegativeSign(const CString& text, int signFormat);

protected:
    // Sets the symbols, the grouping and the suppression of trailing zeros.
    void applySymbols(const VyreFormatInfo& format);
    // Also sets sign, output part and rounding, but not the precision: constructors set that without a check.
    void applyNumberFormat(const VyreFormatInfo& format);

private:
    // The default strings. All values share them, because a value is made for every number that is shown.
    struct UsualTexts {
        CString decimalSymbol = u".", fractionSeparator = u"/";
    };
    static const UsualTexts& usualTexts();

    CString prefix_;
    double value_ = 0;
    CString suffix_;
    CString groupingSymbol_;
    CString decimalSymbol_ = usualTexts().decimalSymbol;
    CString grouping_;
    int precision_ = -1;
    int maxPrecision_ = 7;
    CString fractionSeparator_ = usualTexts().fractionSeparator;
    int numberFormat_ = 0;
    int signFormat_ = kMinusSign;
    int outputPart_ = kWholeText;
    int rounding_ = 0;
    bool flagA_ = false;
    bool flagB_ = false;
    bool zeroSuppression_ = false;
    OxDbDatabase* drawing_ = nullptr;
};

// A value equals a string if it is shown as exactly that string.
inline bool operator==(const VyreString& value, const CString& text) {
    return value.toString() == text;
}

// Comparisons with plain numbers, by the same rules. They are templates so that the compiler prefers them to the
// value's conversion to double.
template <class T>
concept PlainNumber = std::integral<T> || std::floating_point<T>;

bool vyreSameNumber(double a, double b);

template <PlainNumber N>
bool operator==(const VyreString& value, N number) {
    return vyreSameNumber(value.getValue(), number);
}
template <PlainNumber N>
bool operator<(const VyreString& value, N number) {
    return value.getValue() < number;
}
template <PlainNumber N>
bool operator>(const VyreString& value, N number) {
    return value.getValue() > number;
}
template <PlainNumber N>
bool operator<=(const VyreString& value, N number) {
    return value < number || value == number;
}
template <PlainNumber N>
bool operator>=(const VyreString& value, N number) {
    return value > number || value == number;
}
template <PlainNumber N>
bool operator<(N number, const VyreString& value) {
    return value > number;
}
template <PlainNumber N>
bool operator>(N number, const VyreString& value) {
    return value < number;
}
template <PlainNumber N>
bool operator<=(N number, const VyreString& value) {
    return value >= number;
}
template <PlainNumber N>
bool operator>=(N number, const VyreString& value) {
    return value <= number;
}
