#pragma once

#include <cmath>

#include "expressions/ExpressionProgram.h"

// The mathematics of expressions, the same for constants and at run time.
//
// What goes wrong shows in the floating-point flags, as with any operation of the processor. Results are what users may
// know from elsewhere in the product: whole numbers are found by way of 64 bits, so numbers beyond that come back as
// they are, with the flag of an invalid operation.
namespace ExpressionArithmetic {

// `b` is only for operations that take two.
double calculate(ExpressionOpcode opcode, double a, double b);

// Most faults also show in the result: it isn't finite. These may leave a finite one, and only the flags tell.
constexpr bool hidesFaults(ExpressionOpcode opcode) {
    using enum ExpressionOpcode;
    return opcode == FLR || opcode == CEIL || opcode == ROUND || opcode == TRUNC || opcode == ROUNDUP ||
           opcode == ROUNDDOWN || opcode == SECH || opcode == CSCH;
}

// Squares and cubes are what people mostly write.
inline double power(double base, double exponent) {
    if (exponent == 2) return base * base;
    if (exponent == 3) return base * base * base;
    if (exponent == 4) return (base * base) * (base * base);
    return std::pow(base, exponent);
}

// No number equals all others.
inline bool isEqual(double a, double b) {
    return !std::islessgreater(a, b);
}
inline bool isZero(double a) {
    return isEqual(a, 0);
}

}  // namespace ExpressionArithmetic
