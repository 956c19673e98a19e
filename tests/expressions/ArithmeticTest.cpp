// Tests each operator and function twice: with attributes, which are read when the program runs, and with constants,
// from which the compiler calculates the result.
#include <cmath>
#include <limits>

#include "Utils/KivULongList.h"
#include "expressions/Formulas.h"

namespace {

constexpr double pi = 3.141592653589793;

// One formula with the values of its attributes. A formula that uses only `a` still gets a `b`,
// which then has no effect.
struct Case {
    const char16_t* text;
    double a, b;
    Outcome run;
    // Needed only where the two results differ, as they do for errors. The initializer reads
    // `run`, so it must be declared after it.
    Outcome compiled = run;
};

// Replaces the attributes by their values: "a ^ b" with 0 and -1 becomes "(0) ^ (-1)". The
// brackets keep a negative number together as one operand. Replacing single letters works because
// the names of functions in the table are in capitals, and a formatted number contains no "b" that
// the second pass could hit.
CString withNumbers(CString text, double a, double b) {
    for (const auto& [name, value] : {std::pair{u'a', a}, {u'b', b}}) {
        CString number;
        // 17 significant digits are enough to get exactly the same double back. With fewer, the
        // compiler could start from another number than the running program.
        number.Format(u"(%.17g)", value);
        text.Replace(std::u16string_view(&name, 1), number);
    }
    return text;
}

// Compiles a text without attributes. Returns the constant that the compiler has calculated, or the error.
Outcome constantOf(const CString& text) {
    std::vector<std::uint32_t> code;
    std::uint32_t maxDepth = 0;
    VyreAttrExpressionCompiler::ErrorInfo error;
    if (!VyreAttrExpressionCompiler::compile(text, {}, code, maxDepth, error)) return Error{error.code};
    // One word for the instruction CONSTANT, two for its number and one for END. A longer program
    // would mean that a part of the calculation was left for run time.
    EXPECT_EQ(code.size(), 4u) << utf8Of(text);
    // The low word comes first. The high word is widened before the shift, because shifting a
    // 32-bit value by 32 bits is undefined.
    return std::bit_cast<double>(code[1] | std::uint64_t{code[2]} << 32);
}

}  // namespace

// The same failure has one code at run time and another in the compiler. For example, 1 / 0 gives
// 2 and 10, and an overflow such as 1e308 * 10 gives 1 and 11. The codes don't map one to one:
// LOG(0) also gives 2 at run time but 11 in the compiler, and 0 / 0 gives 3 at run time but the
// same 10 as 1 / 0.
TEST(Arithmetic, GivesTheSameResultsAtCompileTimeAndRunTime) {
    // ROUND takes halves upwards, so 2.5 gives 3 but -2.5 gives -2. ROUNDUP goes away from zero
    // and ROUNDDOWN towards it, and a negative number of digits rounds before the decimal point:
    // 1234 with -2 gives 1200. The rows with 0.07 and 0.57 guard against errors of binary
    // fractions: 0.07 * 100 is slightly more than 7 and 0.57 * 100 slightly less than 57, but both
    // numbers must stay unchanged. The operators with "~" treat 5 and 5 + 1e-11 as equal, but not
    // 5 and 5.1.
    const Case cases[] = {
        {u"a + b", 5, 2, 7},
        {u"a - b", 5, 2, 3},
        {u"a * b", 5, 2, 10},
        {u"a / b", 5, 2, 2.5},
        {u"a ^ b", 5, 2, 25},
        {u"-a", 5, 0, -5},
        {u"-a", 0, 0, -0.0},
        {u"a = b", 5, 2, 0},
        {u"a = b", 5, 5, 1},
        {u"a != b", 5, 2, 1},
        {u"a != b", 5, 5, 0},
        {u"a < b", 5, 2, 0},
        {u"a < b", 2, 5, 1},
        {u"a > b", 5, 2, 1},
        {u"a > b", 5, 5, 0},
        {u"a <= b", 5, 5, 1},
        {u"a <= b", 5, 2, 0},
        {u"a >= b", 5, 5, 1},
        {u"a >= b", 2, 5, 0},
        {u"a ~ b", 5, 5 + 1e-11, 1},
        {u"a ~ b", 5, 5.1, 0},
        {u"a <~ b", 5 + 1e-11, 5, 1},
        {u"a <~ b", 5.1, 5, 0},
        {u"a >~ b", 5, 5 + 1e-11, 1},
        {u"a >~ b", 5, 5.1, 0},
        {u"a & b", 5, 2, 1},
        {u"a & b", 5, 0, 0},
        {u"a | b", 0, 2, 1},
        {u"a | b", 0, 0, 0},
        {u"!a", 0, 0, 1},
        {u"!a", 5, 0, 0},

        {u"ABS(a)", -2, 0, 2},
        {u"SQR(a)", 3, 0, 9},
        {u"SQRT(a)", 9, 0, 3},
        {u"EXP(a)", 1, 0, std::exp(1.0)},
        {u"LOG(a)", 5, 0, std::log(5.0)},
        {u"LOG10(a)", 1000, 0, 3},
        {u"POW(a, b)", 2, 3, 8},
        {u"POW10(a)", 3, 0, 1000},
        {u"FMOD(a, b)", 7, 4, 3},
        {u"MIN(a, b)", 2, 5, 2},
        {u"MIN(a, b)", -0.0, 0, -0.0},
        {u"MAX(a, b)", 2, 5, 5},
        {u"MAX(a, b)", 0, -0.0, 0},

        {u"SIN(a)", 0.5, 0, std::sin(0.5)},
        {u"COS(a)", 0.5, 0, std::cos(0.5)},
        {u"TAN(a)", 0.5, 0, std::tan(0.5)},
        {u"CSC(a)", 0.5, 0, 1 / std::sin(0.5)},
        {u"SEC(a)", 0.5, 0, 1 / std::cos(0.5)},
        {u"COT(a)", 0.5, 0, 1 / std::tan(0.5)},
        {u"ASIN(a)", 0.5, 0, std::asin(0.5)},
        {u"ACOS(a)", 0.5, 0, std::acos(0.5)},
        {u"ATAN(a)", 0.5, 0, std::atan(0.5)},
        {u"ATAN2(a, b)", 1, 2, std::atan2(1.0, 2.0)},
        {u"SINH(a)", 0.5, 0, std::sinh(0.5)},
        {u"COSH(a)", 0.5, 0, std::cosh(0.5)},
        {u"TANH(a)", 0.5, 0, std::tanh(0.5)},
        {u"CSCH(a)", 0.5, 0, 1 / std::sinh(0.5)},
        {u"SECH(a)", 0.5, 0, 1 / std::cosh(0.5)},
        {u"COTH(a)", 0.5, 0, 1 / std::tanh(0.5)},

        {u"DEG2RAD(a)", 180, 0, pi},
        {u"RAD2DEG(a)", pi, 0, 180},
        {u"GRD2RAD(a)", 200, 0, 200 * 0.015707963267948967},
        {u"RAD2GRD(a)", pi, 0, 200},
        {u"DEG2GRD(a)", 90, 0, 100},
        {u"GRD2DEG(a)", 100, 0, 90},

        {u"FLR(a)", 2.5, 0, 2},
        {u"FLR(a)", -0.5, 0, -1},
        {u"CEIL(a)", 2.5, 0, 3},
        {u"CEIL(a)", -0.5, 0, 0},
        {u"ROUND(a)", 2.5, 0, 3},
        {u"ROUND(a)", -2.5, 0, -2},
        {u"TRUNC(a)", -2.7, 0, -2},
        {u"ROUNDUP(a, b)", 2.341, 2, 2.35},
        {u"ROUNDUP(a, b)", -2.341, 2, -2.35},
        {u"ROUNDDOWN(a, b)", 2.349, 2, 2.34},
        {u"ROUNDDOWN(a, b)", -2.349, 2, -2.34},
        {u"ROUNDUP(a, b)", 0.07, 2, 0.07},
        {u"ROUNDDOWN(a, b)", 0.57, 2, 0.57},
        {u"ROUNDDOWN(a, b)", 1234, -2, 1200},
        {u"ROUNDDOWN(a, b)", 1e-19, 100, 1e-19},

        // If a number is too large to be rounded, running the program fails. But the compiler keeps the number
        // unchanged.
        {u"FLR(a)", 1e30, 0, Error{3}, 1e30},
        {u"CEIL(a)", -0x1p63, 0, -0x1p63},
        {u"ROUND(a)", 1e30, 0, Error{3}, 1e30},
        {u"TRUNC(a)", 3e9, 0, Error{3}, 3e9},
        {u"ROUNDUP(a, b)", 1, 20, Error{3}, 1},
        {u"ROUNDUP(a, b)", 0.05, 3e9, Error{3}, 0.05},

        {u"a / b", 1, 0, Error{2}, Error{10}},
        {u"a / b", 0, 0, Error{3}, Error{10}},
        {u"a / b", 1, 1e-320, Error{1}, Error{11}},
        {u"a * b", 1e308, 10, Error{1}, Error{11}},
        {u"a / b", 1e-308, 1e10, 1e-318},
        {u"a ^ b", 0, -1, Error{2}, Error{13}},
        {u"a ^ b", 0, 0, 1},
        {u"POW(a, b)", 0, -1, Error{2}, Error{13}},
        {u"POW(a, b)", -8, 0.5, Error{3}, Error{12}},
        {u"POW10(a)", 400, 0, Error{1}, Error{11}},
        {u"EXP(a)", 1000, 0, Error{1}, Error{11}},
        {u"SINH(a)", 1000, 0, Error{1}, Error{11}},
        {u"LOG(a)", 0, 0, Error{2}, Error{11}},
        {u"LOG(a)", -1, 0, Error{3}, Error{12}},
        {u"LOG10(a)", 0, 0, Error{2}, Error{11}},
        {u"SQRT(a)", -1, 0, Error{3}, Error{12}},
        {u"ACOS(a)", 2, 0, Error{3}, Error{12}},
        {u"ASIN(a)", 2, 0, Error{3}, Error{12}},
        {u"FMOD(a, b)", 1, 0, Error{3}, Error{12}},
        {u"COT(a)", 0, 0, Error{2}, Error{11}},
        {u"CSC(a)", 0, 0, Error{2}, Error{11}},
        {u"COTH(a)", 0, 0, Error{2}, Error{11}},
        {u"CSCH(a)", 0, 0, Error{2}, Error{11}},
    };
    VyreAttributeBucket bucket;
    for (const auto& [text, a, b, run, compiled] : cases) {
        // The bucket is shared by the rows, so both attributes are set each time and no value of
        // the previous row is left.
        bucket.setDouble(idOf(u"a"), a);
        bucket.setDouble(idOf(u"b"), b);
        // Also printed for the run-time check, because it shows the numbers that the bare formula
        // doesn't.
        const CString constant = withNumbers(text, a, b);
        EXPECT_EQ(outcomeOf(text, bucket), run) << utf8Of(constant);
        EXPECT_EQ(constantOf(constant), compiled) << utf8Of(constant);
    }
}
