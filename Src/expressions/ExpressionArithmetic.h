#pragma once

#include <cmath>

#include "expressions/ExpressionProgram.h"

// The arithmetic of expressions. It is used for constants and when a program runs.
//
// Errors are reported by the floating-point flags, as for any operation of the processor. The rounding functions
// convert their argument to an integer. If it is too large for that, they return it unchanged and set the flag of an
// invalid operation.
namespace ExpressionArithmetic {

// `b` is only used by operations with two operands.
double calculate(ExpressionOpcode opcode, double a, double b);

// Most errors result in infinity or NaN. Returns true for the operations that can fail with a finite result, so that
// only the flags show the error.
constexpr bool hidesFaults(ExpressionOpcode opcode) {
    using enum ExpressionOpcode;
    return opcode == FLR || opcode == CEIL || opcode == ROUND || opcode == TRUNC || opcode == ROUNDUP ||
           opcode == ROUNDDOWN || opcode == SECH || opcode == CSCH;
}

// Squares and cubes are the most frequent powers.
inline double power(double base, double exponent) {
    if (exponent == 2) return base * base;
    if (exponent == 3) return base * base * base;
    if (exponent == 4) return (base * base) * (base * base);
    return std::pow(base, exponent);
}

// NaN is equal to any number.
inline bool isEqual(double a, double b) {
    return !std::islessgreater(a, b);
}
inline bool isZero(double a) {
    return isEqual(a, 0);
}

}  // namespace ExpressionArithmetic
