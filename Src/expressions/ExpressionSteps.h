#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "expressions/ExpressionProgram.h"
#include "text/CString.h"

// The program of an expression in the form in which the evaluator runs it.
//
// In drawings, programs are written for a stack machine (ExpressionProgram.h). The evaluator is faster: it keeps all
// values in an array, and each step contains the positions of its operands and of its result in this array. These
// positions are called places. The constants have the first places, then come the attributes, and then the results of
// operations. An attribute that is used several times is read only once.
//
// A program can come from a damaged drawing. If it isn't sound, it has no steps. A program is sound if
//
//     - each way through it ends, either with END or with an instruction that always fails
//     - jumps only lead forward, and to the beginning of an instruction
//     - the stack always contains enough values for the next operation, but never more than `depth`
//     - the stack has the same height on all ways to an instruction.
class ExpressionSteps {
public:
    ExpressionSteps(std::span<const std::uint32_t> code, std::uint64_t depth);

    explicit operator bool() const { return !steps.empty(); }
    // Returns whether the program reads an attribute that a user has defined.
    bool readsUserAttribute() const;

    // Most steps calculate a value. ATTRID and INT_ATTRID read an attribute, and NOP copies a value. JZ and JMP jump to
    // another step.
    struct Step {
        ExpressionOpcode opcode;
        std::uint32_t result;
        std::uint32_t first;   // place of the first operand, or id of the attribute to read
        std::uint32_t second;  // place of the second operand, or index of the step to which a jump leads
    };
    std::vector<Step> steps;
    std::vector<std::uint32_t> lastWords;  // index of each step's last word in the program; reported if the step fails
    // The constants, in groups of four. They are copied into the array of values before each run, and copying groups of
    // a fixed size is faster.
    std::vector<std::array<double, 4>> constants;
    std::size_t placeCount = 0;
    bool isConstant = false;  // the program only returns its first constant
    // Set if every error in this program results in infinity or NaN. A few operations can fail with a finite result. If
    // the program contains one of them, this isn't set.
    bool isPlain = false;
    // The text of the expression, if it must be compiled before the program can run, and otherwise empty. This is
    // necessary if a program from a drawing uses user-defined attributes, because their ids differ in each process.
    CString textToCompile;
};
