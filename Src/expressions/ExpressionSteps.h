#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "expressions/ExpressionProgram.h"
#include "text/CString.h"

// A program in the form in which it runs.
//
// Programs in drawings are written for a stack machine. Here, each operation names the places of its operands and of
// its result, so that values needn't be pushed and popped, and an attribute that is used several times is read once.
// The places are numbered: first the constants, then the attributes, then the results of operations.
//
// Programs come from drawings, which may be damaged. A program is sound if each way through it ends, jumps only lead
// forward and to the beginning of an instruction, no operation takes more values than there are, there are never more
// than `depth` values, and all ways to a word lead there with the same number of values. A program that isn't sound has
// no steps.
class ExpressionSteps {
public:
    ExpressionSteps(std::span<const std::uint32_t> code, std::uint64_t depth);

    explicit operator bool() const { return !steps.empty(); }
    // Returns whether the program reads an attribute that a user has defined.
    bool readsUserAttribute() const;

    // ATTRID and INT_ATTRID read an attribute, and NOP copies a value. JZ and JMP continue at another step.
    struct Step {
        ExpressionOpcode opcode;
        std::uint32_t result;
        std::uint32_t first;   // place of the operand, or the id of an attribute
        std::uint32_t second;  // place of the operand, or the step at which a jump continues
    };
    std::vector<Step> steps;
    std::vector<std::uint32_t> lastWords;  // the last word of each step in the filed program, to report where it failed
    std::vector<std::array<double, 4>> constants;  // each run copies them, which is faster in groups of a fixed size
    std::size_t placeCount = 0;
    bool isConstant = false;  // the result is the first constant
    // Set if every error in this program results in infinity or NaN. A few operations can fail with a finite result.
    bool isPlain = false;
    // The ids of users' attributes differ from process to process. If a program that was read from a drawing has such
    // ids, this is its text, which must be compiled before the program runs. Otherwise it is empty.
    CString textToCompile;
};
