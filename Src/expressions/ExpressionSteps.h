#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "expressions/ExpressionProgram.h"

// A program in the form in which it is run.
//
// The filed words are made for a machine with a stack. Here each operation names the places of its operands and of its
// result, so that nothing is pushed and popped, and an attribute that is named several times is read once. The places
// are numbered: first the constants, then the attributes, then what operations give.
//
// Programs come from drawings, and those may be damaged. One is sound when every way through it ends, jumps only go
// forward and onto instructions, no operation takes more than there is, there are never more than `depth` values, and
// just as many on each way to a place. Of any other there are no steps.
class ExpressionSteps {
public:
    ExpressionSteps(std::span<const std::uint32_t> code, std::uint64_t depth);

    explicit operator bool() const { return !steps.empty(); }

    // ATTRID and INT_ATTRID read an attribute, and NOP moves a value. JZ and JMP go to a step.
    struct Step {
        ExpressionOpcode opcode;
        std::uint32_t result;
        std::uint32_t first;   // or the id of an attribute
        std::uint32_t second;  // or the step to go to
    };
    std::vector<Step> steps;
    std::vector<std::uint32_t> lastWords;          // of each step in the filed program, to say where it failed
    std::vector<std::array<double, 4>> constants;  // by fours, since they are copied for each run
    std::size_t placeCount = 0;
    bool isConstant = false;  // the result is the first constant
    // Faults show in values that aren't finite, but for those of a few operations. This has none of them.
    bool isPlain = false;
};
