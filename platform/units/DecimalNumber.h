#pragma once

#include "text/CString.h"
#include "units/WideInteger.h"

// An exact decimal value, for rounding and showing numbers as a reader of their digits expects: 2.675 rounds to 2.68,
// although the double lies a little below.
//
// It is made of the shortest digits that read back as the same double, and keeps 37 digits through multiplications and
// divisions. Everything stays on the stack; only the text is allocated.
class DecimalNumber {
public:
    explicit DecimalNumber(double value);
    // The same as `DecimalNumber(value).round(decimals, roundingCode)`, in a fraction of the time: usually the digits
    // behind the last decimal needn't be found. The way to show a value.
    DecimalNumber(double value, int decimals, int roundingCode);

    // 0, or negative when there is no such number: made of NaN or an infinity, divided by zero, or out of a double's
    // range. Such a number has an empty text and the value NaN, and so has everything calculated with it.
    int status() const { return status_; }

    // At most 25 decimals.
    DecimalNumber& round(int decimals, int roundingCode = kRoundNearest);

    // The magnitude with exactly that many decimals, 0 to 25, behind a "."; no sign, exponent or grouping.
    CString text(int decimals) const;
    // The nearest double.
    double value() const;
    // How many decimals the exact value has: 20 has none, 0.25 has two.
    int scale() const;

    friend DecimalNumber operator*(const DecimalNumber& a, const DecimalNumber& b);
    friend DecimalNumber operator/(const DecimalNumber& a, const DecimalNumber& b);

    // The magnitude is `digits` × 10 to the power `exponent`.
    WideInteger digits() const { return digits_; }
    int exponent() const { return exponent_; }

private:
    static DecimalNumber failed(int status);
    // After a calculation: drops trailing zeros and checks the range.
    DecimalNumber& settle();

    WideInteger digits_ = 0;  // below 10^38
    int exponent_ = 0;
    bool isNegative_ = false;
    int status_ = 0;
};

// By decimal digits, so that 7.1 % are 0.071 and not a double beside it. Where that gives no number, as doubles do it.
double decimalProduct(double a, double b);
double decimalQuotient(double a, double b);
