#pragma once

#include <concepts>

#include "text/CString.h"
#include "units/FormatCodes.h"
#include "units/UnitTable.h"

class OxDbDatabase;
class VyreFormatInfo;

// A number that knows how it is shown: the root of all values with a unit.
//
//     VyreString length(1234567.891, 2);
//     length.setDigitGrouping(u"3;0");
//     length.toString();    // "1,234,567.89"
//
// The text is built by a chain of virtual operations, so that a subclass replaces only the link that differs: toString
// puts prefix and suffix around formatValue, which takes one part of the number's text, grouped and signed, from
// formatOutputPart; formatNumber makes the digits.
//
// Subclasses read typed text back. Comparisons and arithmetic here take numbers as they are, whatever their units.
// The virtual operations keep their order, since other modules' classes have it too.
class VyreString {
public:
    VyreString(double value, int precision);
    explicit VyreString(int precision);
    VyreString(const CString& prefix, double value, const CString& suffix, int precision, const CString& decimalSymbol);
    VyreString(const CString& prefix, const CString& suffix);
    // As the format says, with any precision that it names.
    VyreString(double value, const VyreFormatInfo& format);
    VyreString(const VyreString&) = default;
    VyreString& operator=(const VyreString&) = default;
    virtual ~VyreString();

    virtual void setFormat(const VyreFormatInfo& format);
    // 0 is imperial, 1 metric.
    virtual void setDefaultFormat(int unitSystem);

    virtual CString toString() const;
    virtual double getValue() const { return value_; }
    virtual CString formatValue() const;
    // A part of the number's text by its VyreOutputPart. These answer `out`.
    virtual CString& formatOutputPart(CString& out, int part) const;
    virtual CString& applySign(CString& text) const;
    // The magnitude's digits. `shownValue` becomes the number that the text shows; it stays for "INF" and "NaN".
    virtual CString& formatNumber(CString& out, double* shownValue) const;
    virtual CString& formatFraction(CString& out, double* shownValue) const;
    virtual CString& formatDecimal(CString& out, double* shownValue) const;
    virtual void setValue(double value) { value_ = value; }

    virtual CString getPrefix() const { return prefix_; }
    virtual void setPrefix(const CString& text) { prefix_ = text; }
    virtual CString getSuffix() const { return suffix_; }
    virtual void setSuffix(const CString& text) { suffix_ = text; }
    // The number of decimals; 3 when it isn't set.
    virtual int getPrecision() const { return precision_ < 0 ? 3 : precision_; }
    // Up to the maximum, or -1 for none. Answers `eInvalidInput` for anything else and keeps the old one.
    virtual int setPrecision(int precision);
    // An empty symbol stands for the usual one.
    virtual CString getDecimalSymbol() const { return decimalSymbol_.IsEmpty() ? CString(u".") : decimalSymbol_; }
    virtual void setDecimalSymbol(const CString& text) { decimalSymbol_ = text; }
    virtual CString getDigitGroupingSymbol() const {
        return groupingSymbol_.IsEmpty() ? CString(u",") : groupingSymbol_;
    }
    virtual void setDigitGroupingSymbol(const CString& text) { groupingSymbol_ = text; }
    virtual CString getDigitGrouping() const { return grouping_; }
    virtual void setDigitGrouping(const CString& pattern) { grouping_ = pattern; }
    virtual CString getFractionSeparator() const { return fractionSeparator_; }
    // 0 decimal, 1 fraction.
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
    // Two flags that only callers read.
    virtual bool getFlagA() const { return flagA_; }
    virtual void setFlagA(bool flag) { flagA_ = flag; }
    virtual bool getFlagB() const { return flagB_; }
    virtual void setFlagB(bool flag) { flagB_ = flag; }

    // The drawing whose settings the value uses; the working one when none is set.
    virtual void setDatabase(OxDbDatabase* drawing) { drawing_ = drawing; }
    virtual OxDbDatabase* getDatabase() const;

    // Equal means within the host's tolerance; < and > take none.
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

    // 0: begins like a number; 1: holds the fraction separator; 2: neither, or empty.
    virtual int getTextKind(const CString& text) const;
    // Position of the first character that can't be part of a number, or -1.
    virtual int findNonNumeric(const CString& text) const;

    int getMaxPrecision() const { return maxPrecision_; }
    // 0 to 20. A precision that is already set stays.
    int setMaxPrecision(int precision);
    void setFractionSeparator(const CString& text) { fractionSeparator_ = text; }
    bool getZeroSuppression() const { return zeroSuppression_; }
    void setZeroSuppression(bool suppress) { zeroSuppression_ = suppress; }

    // With zero suppression on: takes trailing zeros off, and then the decimal symbol when nothing is left behind it.
    void suppressTrailingZeros(CString& text, int decimals) const;

    // Groups the digits that end at a position. A pattern lists the sizes of groups from there leftwards, and a 0 at
    // its end repeats the last one: "3;0" gives 1,234,567 and "3;2;0" gives 12,34,567.
    void insertDigitGrouping(CString& text, int position) const;
    static void insertDigitGrouping(CString& text, int position, const CString& pattern, const CString& symbol);
    static CString& applySignFormat(CString& text, double value, int signFormat);
    // Whether a text carries the mark that the sign format gives negative numbers.
    static bool hasNegativeSign(const CString& text, int signFormat);

protected:
    // Symbols, grouping and trailing zeros.
    void applySymbols(const VyreFormatInfo& format);
    // Those, sign, output part and rounding: all but the precision, which constructors take unchecked.
    void applyNumberFormat(const VyreFormatInfo& format);

private:
    // A new object shares these with all others: one is made for every number that is shown.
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

// A value and a text are equal when the value is shown as exactly that text.
inline bool operator==(const VyreString& value, const CString& text) {
    return value.toString() == text;
}

// Numbers compare like values. Templates, so that a value isn't made into a number itself first.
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
