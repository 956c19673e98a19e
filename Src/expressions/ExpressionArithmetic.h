#pragma once

#include <cmath>

#include "expressions/ExpressionProgram.h"

// The arithmetic of expressions. The compiler uses it to calculate constant parts, and the evaluator to run programs.
//
// Errors are reported by the processor's floating-point flags. The rounding functions convert their argument to an
// integer. If the argument is too large for that, they return it unchanged and set the flag for an invalid operation.
namespace ExpressionArithmetic {

// `b` is only used by operations with two operands.
double calculate(ExpressionOpcode opcode, double a, double b);

// Most errors can be recognized by the result, which is infinity or NaN. Returns true for operations that can fail with
// a finite result, so that the floating-point flags must be checked.
constexpr bool hidesFaults(ExpressionOpcode opcode) {
    using enum ExpressionOpcode;
    return opcode == FLR || opcode == CEIL || opcode == ROUND || opcode == TRUNC || opcode == ROUNDUP ||
           opcode == ROUNDDOWN || opcode == SECH || opcode == CSCH;
}

// Calculates small powers by multiplication, which is faster than `std::pow`.
inline double power(double base, double exponent) {
    if (exponent == 2) return base * base;
    if (exponent == 3) return base * base * base;
    if (exponent == 4) return (base * base) * (base * base);
    return std::pow(base, exponent);
}

// Returns true if the numbers are equal or if one of them is NaN.
inline bool isEqual(double a, double b) {
    return !std::islessgreater(a, b);
}
inline bool isZero(double a) {
    return isEqual(a, 0);
}

}  // namespace ExpressionArithmetic
