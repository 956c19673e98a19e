/*
 * Calculates one operation at a time on doubles, where truth values are 1 and 0. Nothing is
 * thrown: a failure shows as infinity or NaN, or only as a floating-point flag when the result
 * stays finite. A caller that relies on the flags must therefore clear them before the calculation
 * and test them afterwards. The helpers at the top keep conversions to integers within range and
 * set the flag themselves where the result alone would hide the fault.
 */
#include "expressions/ExpressionArithmetic.h"

#include <algorithm>
#include <cfenv>
#include <limits>

#include "geometry/OxGeContext.h"
#include "geometry/VyreGeUtils.h"
#include "units/DecimalNumber.h"

using namespace ExpressionArithmetic;

static double invalid(double value) {
    std::feraiseexcept(FE_INVALID);
    return value;
}

// Returns `result`, the result of comparing `a` and `b`. If one of them is NaN, they can't be compared: returns NaN and
// sets the floating-point flag for an invalid operation.
static double ordered(double a, double b, double result) {
    return std::isunordered(a, b) ? invalid(std::numeric_limits<double>::quiet_NaN()) : result;
}
static bool isFuzzyEqual(double a, double b) {
    return VyreGeUtils::fuzzyEq(a, b, OxGeContext::gTol);
}

// The upper limit is excluded because 2^63 itself doesn't fit, and the largest 64-bit integer has
// no exact double. NaN fails both comparisons. Converting a value outside this range would be
// undefined behaviour.
static bool fitsInt64(double value) {
    return value >= -0x1p63 && value < 0x1p63;
}
static double truncated(double value) {
    return fitsInt64(value) ? static_cast<double>(static_cast<std::int64_t>(value)) : invalid(value);
}
static double floorOf(double value) {
    const double whole = truncated(value);
    // Truncation goes towards zero, so negative fractions need one step down: -2.5 gives -2 and
    // then -3. A value that is too large, or NaN, comes back from `truncated` unchanged, counts as
    // equal and is returned with the flag set.
    return isEqual(whole, value) ? value : value > 0 ? whole : whole - 1;
}
static double ceilingOf(double value) {
    const double whole = truncated(value);
    return isEqual(whole, value) ? value : value > 0 ? whole + 1 : whole;
}
static double truncatedTo32Bits(double value) {
    const double whole = std::trunc(value);
    // The range is tested after truncation, so 2147483647.9 is still accepted. Adding 0.0 turns a
    // negative zero, such as the one from -0.5, into a positive zero.
    return whole >= -0x1p31 && whole < 0x1p31 ? whole + 0.0 : invalid(whole);
}
static double roundedToPlaces(double value, double places, bool up) {
    // A fractional number of places is truncated, and negative places round to tens, hundreds and
    // so on. For 1.25 and 1 place, the factor is 10 and the scaled value 12.5, which gives 1.3
    // rounded up and 1.2 rounded down.
    const double factor = std::pow(10, std::clamp(truncatedTo32Bits(places), -20.0, 20.0));
    const double scaled = value * factor;
    // Many places can push even small values out of range: 1 with 20 places scales to 1e20, so 1
    // is returned with the flag set.
    if (!fitsInt64(scaled)) return invalid(value);
    return DecimalNumber(scaled, 0, up ? kRoundUp : kRoundTruncate).value() / factor;
}

double ExpressionArithmetic::calculate(ExpressionOpcode opcode, double a, double b) {
    using enum ExpressionOpcode;
    // clang-format off
    switch (opcode) {
        case ADD:       return a + b;
        case SUB:       return a - b;
        case MUL:       return a * b;
        case DIV:       return a / b;
        case PWR:       return power(a, b);
        case NEG:       return -a;
        // Unlike the ordering comparisons below, EQ and NEQ don't report NaN: it counts as equal
        // to any number.
        case EQ:        return isEqual(a, b);
        case NEQ:       return !isEqual(a, b);
        case LT:        return ordered(a, b, a < b);
        case GT:        return ordered(a, b, a > b);
        case LTE:       return ordered(a, b, a <= b);
        case GTE:       return ordered(a, b, a >= b);
        case FEQ:       return ordered(a, b, isFuzzyEqual(a, b));
        case FLTE:      return ordered(a, b, a < b || isFuzzyEqual(a, b));
        case FGTE:      return ordered(a, b, a > b || isFuzzyEqual(a, b));
        // NaN counts as zero here, and therefore as false.
        case AND:       return !isZero(a) && !isZero(b);
        case OR:        return !isZero(a) || !isZero(b);
        case NOT:       return isZero(a);
        // If both are equal, `a` is returned. NaN in either operand gives NaN, whereas `std::fmin`
        // would return the other number.
        case MIN:       return ordered(a, b, b < a ? b : a);
        case MAX:       return ordered(a, b, a < b ? b : a);

        case ABS:       return std::abs(a);
        case SQR:       return a * a;
        case SQRT:      return std::sqrt(a);
        case POW:       return power(a, b);
        case POW10:     return std::pow(10, a);
        case EXP:       return std::exp(a);
        case LOG:       return std::log(a);
        case LOG10:     return std::log10(a);
        // The result has the sign of `a`: -7 and 3 give -1.
        case FMOD:      return std::fmod(a, b);

        case SIN:       return std::sin(a);
        case COS:       return std::cos(a);
        case TAN:       return std::tan(a);
        case CSC:       return 1 / std::sin(a);
        case SEC:       return 1 / std::cos(a);
        case COT:       return 1 / std::tan(a);
        case ASIN:      return std::asin(a);
        case ACOS:      return std::acos(a);
        case ATAN:      return std::atan(a);
        case ATAN2:     return std::atan2(a, b);
        case SINH:      return std::sinh(a);
        case COSH:      return std::cosh(a);
        case TANH:      return std::tanh(a);
        // For a large argument such as 1000, `sinh` overflows to infinity and the quotient is 0,
        // so only the flag shows the fault.
        case CSCH:      return 1 / std::sinh(a);
        case SECH:      return 1 / std::cosh(a);
        case COTH:      return 1 / std::tanh(a);

        // A full circle has 360 degrees or 400 grads.
        case DEG2RAD:   return a * 0.017453292519943295;
        case RAD2DEG:   return a * 57.29577951308232;
        case GRD2RAD:   return a * 0.015707963267948967;
        case RAD2GRD:   return a * 63.66197723675813;
        case DEG2GRD:   return a * 1.1111111111111112;
        case GRD2DEG:   return a * 0.9;

        case FLR:       return floorOf(a);
        case CEIL:      return ceilingOf(a);
        // Halves go towards positive infinity: 2.5 gives 3, and -2.5 gives -2.
        case ROUND:     return floorOf(a + 0.5);
        case TRUNC:     return truncatedTo32Bits(a);
        case ROUNDUP:   return roundedToPlaces(a, b, true);
        case ROUNDDOWN: return roundedToPlaces(a, b, false);

        // These instructions calculate nothing. There is no `default`, so that the compiler reports an operation that
        // is missing here.
        case NOP: case SEQ: case ATTRID: case INT_ATTRID: case CONSTANT: case IF: case ARRREF: case JZ: case JMP:
        case DRVSTN: case VARIABLE: case HLT: case END:
            break;
    }
    // clang-format on
    return invalid(a);
}
