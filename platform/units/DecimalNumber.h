#pragma once

#include "text/CString.h"
#include "units/WideInteger.h"

// An exact decimal value. It rounds and shows numbers as users expect from their digits: 2.675 is rounded to 2.68,
// although the double is slightly smaller than 2.675.
//
// It is made from the shortest digits that give the same double, and keeps 37 digits in multiplications and divisions.
// Only `text` allocates memory.
class DecimalNumber {
public:
    explicit DecimalNumber(double value);
    // Does the same as `DecimalNumber(value).round(decimals, roundingCode)`, but much faster, because it usually
    // needn't find the digits that are rounded off. Use this to show a value.
    DecimalNumber(double value, int decimals, int roundingCode);

    // Returns 0, or a negative number if the value isn't valid: it was made from NaN or infinity, divided by zero, or
    // is out of a double's range. Then `text` is empty and `value` is NaN, and every result calculated from it is
    // invalid too.
    int status() const { return status_; }

    // Rounds to at most 25 decimals.
    DecimalNumber& round(int decimals, int roundingCode = kRoundNearest);

    // Returns the number with exactly this many decimals, 0 to 25, after a "."; without sign, exponent or grouping.
    CString text(int decimals) const;
    // Returns the nearest double.
    double value() const;
    // Returns how many decimals the exact value has: 0 for 20, 2 for 0.25.
    int scale() const;

    friend DecimalNumber operator*(const DecimalNumber& a, const DecimalNumber& b);
    friend DecimalNumber operator/(const DecimalNumber& a, const DecimalNumber& b);

    // The value without its sign is `digits` × 10^`exponent`.
    WideInteger digits() const { return digits_; }
    int exponent() const { return exponent_; }

private:
    static DecimalNumber failed(int status);
    // Removes trailing zeros and checks the range after a calculation.
    DecimalNumber& normalize();

    WideInteger digits_ = 0;  // below 10^38
    int exponent_ = 0;
    bool isNegative_ = false;
    int status_ = 0;
};

// Multiply and divide with decimal digits, so that 7.1 % is exactly 0.071 and not a neighbouring double. If the result
// isn't a valid DecimalNumber, they calculate with doubles.
double decimalProduct(double a, double b);
double decimalQuotient(double a, double b);
