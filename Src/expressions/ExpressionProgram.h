#pragma once

#include <bit>
#include <cstddef>
#include <cstdint>
#include <vector>

// The programs of compiled expressions. A program consists of 32-bit words: each instruction is one word, followed by
// its operand words.
//
// Programs are written for a stack machine. The first operand of an operation is on top of the stack, and the second
// operand is below it: `A - B` is ATTRID B, ATTRID A, SUB. JZ and JMP have one operand word: the number of words after
// it that the jump skips. END returns the value on top of the stack.

// All operations in the order of their numbers. Each entry contains:
//
//     - the name of the operation
//     - how many values the operation takes from the stack
//     - how many values it puts on the stack
//     - the number of its operand words
//     - the atom with the name that users see, from 1921 on for functions and from 2016 on for operators
//
// To add a function to formulas:
//
//     1. Choose the next free atom after that of the last function. It must be less than `expressionPi`.
//     2. Add the atom to Src/atoms/BuiltInAtomTable.inc, with the name `fcn_…` and the id of a new string. Add this
//        string to resources/VyrevBase130.strings: it is the name that users type.
//     3. Add a row for the function here, after the last one. Don't insert it, because drawings store the numbers.
//     4. Calculate the function in ExpressionArithmetic.cpp. If it can fail with a finite result, also add it to
//        `hidesFaults` in ExpressionArithmetic.h.
//     5. Add the function to the list in include/expressions/ExpressionCompiler.h, and examples to
//        tests/expressions/ArithmeticTest.cpp.
//
// clang-format off
#define VYRE_EXPRESSION_OPERATIONS(entry)                                                                            \
    entry(NOP, 0, 0, 0, 0)                                                                                           \
    entry(EQ, 2, 1, 0, 2016)        entry(NEQ, 2, 1, 0, 2017)       entry(LT, 2, 1, 0, 2018)                         \
    entry(GT, 2, 1, 0, 2019)        entry(LTE, 2, 1, 0, 2020)       entry(GTE, 2, 1, 0, 2021)                        \
    entry(ADD, 2, 1, 0, 2022)       entry(SUB, 2, 1, 0, 2023)       entry(MUL, 2, 1, 0, 2024)                        \
    entry(DIV, 2, 1, 0, 2025)       entry(NEG, 1, 1, 0, 2026)       entry(PWR, 2, 1, 0, 2027)                        \
    entry(SEQ, 0, 0, 0, 2028)       /* always fails */                                                               \
    entry(ATTRID, 0, 1, 1, 0)       /* a double or an expression */                                                  \
    entry(INT_ATTRID, 0, 1, 1, 0)   /* an integer, Boolean or atom */                                                \
    entry(CONSTANT, 0, 1, 2, 0)     /* a double, its low word first */                                               \
    entry(ACOS, 1, 1, 0, 1921)      entry(ABS, 1, 1, 0, 1922)       entry(ASIN, 1, 1, 0, 1923)                       \
    entry(ATAN, 1, 1, 0, 1924)      entry(ATAN2, 2, 1, 0, 1925)     entry(CEIL, 1, 1, 0, 1926)                       \
    entry(COS, 1, 1, 0, 1927)       entry(SEC, 1, 1, 0, 1951)       entry(COSH, 1, 1, 0, 1928)                       \
    entry(SECH, 1, 1, 0, 1954)      entry(DEG2GRD, 1, 1, 0, 1929)   entry(DEG2RAD, 1, 1, 0, 1930)                    \
    entry(EXP, 1, 1, 0, 1931)       entry(FLR, 1, 1, 0, 1932)       entry(FMOD, 2, 1, 0, 1933)                       \
    entry(GRD2DEG, 1, 1, 0, 1934)   entry(GRD2RAD, 1, 1, 0, 1935)   entry(LOG, 1, 1, 0, 1936)                        \
    entry(LOG10, 1, 1, 0, 1937)     entry(POW, 2, 1, 0, 1938)       entry(POW10, 1, 1, 0, 1939)                      \
    entry(RAD2DEG, 1, 1, 0, 1940)   entry(RAD2GRD, 1, 1, 0, 1941)   entry(ROUND, 1, 1, 0, 1942)                      \
    entry(SIN, 1, 1, 0, 1943)       entry(CSC, 1, 1, 0, 1952)       entry(SINH, 1, 1, 0, 1944)                       \
    entry(CSCH, 1, 1, 0, 1955)      entry(SQR, 1, 1, 0, 1945)       entry(SQRT, 1, 1, 0, 1946)                       \
    entry(TAN, 1, 1, 0, 1947)       entry(COT, 1, 1, 0, 1953)       entry(TANH, 1, 1, 0, 1950)                       \
    entry(COTH, 1, 1, 0, 1956)      entry(TRUNC, 1, 1, 0, 1948)                                                      \
    entry(IF, 3, 1, 0, 1949)        /* not in programs: compiled to JZ and JMP */                                    \
    entry(ARRREF, 0, 0, 0, 0)       /* always fails */                                                               \
    entry(NOT, 1, 1, 0, 2029)                                                                                        \
    entry(JZ, 1, 0, 1, 0)           entry(JMP, 0, 0, 1, 0)                                                           \
    entry(MIN, 2, 1, 0, 1957)       entry(MAX, 2, 1, 0, 1958)       entry(DRVSTN, 1, 1, 0, 1959)                     \
    entry(VARIABLE, 0, 1, 1, 0)     /* not in programs: there are no variables */                                    \
    entry(FEQ, 2, 1, 0, 0)          entry(FLTE, 2, 1, 0, 0)         entry(FGTE, 2, 1, 0, 0)                          \
    entry(AND, 2, 1, 0, 0)          entry(OR, 2, 1, 0, 0)                                                            \
    entry(ROUNDUP, 2, 1, 0, 1960)   entry(ROUNDDOWN, 2, 1, 0, 1961)                                                  \
    entry(HLT, 0, 0, 0, 0)          /* always fails */
// clang-format on

enum class ExpressionOpcode : std::uint32_t {
#define VYRE_EXPRESSION_OPCODE(name, ...) name,
    VYRE_EXPRESSION_OPERATIONS(VYRE_EXPRESSION_OPCODE)
#undef VYRE_EXPRESSION_OPCODE
        END = 0x1FFFFFFF
};

struct ExpressionOperation {
    ExpressionOpcode opcode;
    const char16_t* name;
    int takes, leaves, operandWords;
    std::uint32_t atom;
};
inline constexpr ExpressionOperation expressionOperations[] = {
#define VYRE_EXPRESSION_OPERATION(name, takes, leaves, operandWords, atom) \
    {ExpressionOpcode::name, u"" #name, takes, leaves, operandWords, atom},
    VYRE_EXPRESSION_OPERATIONS(VYRE_EXPRESSION_OPERATION)
#undef VYRE_EXPRESSION_OPERATION
};
constexpr const ExpressionOperation& operationOf(ExpressionOpcode opcode) {
    return expressionOperations[static_cast<std::uint32_t>(opcode)];
}
// Returns the function with this atom, or null if there is none.
const ExpressionOperation* findExpressionFunction(std::uint32_t atom);
// The atom of pi, the only name that stands for a number.
inline constexpr std::uint32_t expressionPi = 1984;

using ExpressionCode = std::vector<std::uint32_t>;

inline void appendOpcode(ExpressionCode& code, ExpressionOpcode opcode) {
    code.push_back(static_cast<std::uint32_t>(opcode));
}
inline void appendConstant(ExpressionCode& code, double value) {
    const auto bits = std::bit_cast<std::uint64_t>(value);
    appendOpcode(code, ExpressionOpcode::CONSTANT);
    code.push_back(static_cast<std::uint32_t>(bits));
    code.push_back(static_cast<std::uint32_t>(bits >> 32));
}
