#include "expressions/ExpressionProgram.h"

#include <algorithm>
#include <array>
#include <limits>

using Opcode = ExpressionOpcode;

static constexpr std::uint32_t firstFunction = 1921, lastFunction = 1961;

const ExpressionOperation* findExpressionFunction(std::uint32_t atom) {
    static constexpr auto functions = [] {
        std::array<const ExpressionOperation*, lastFunction - firstFunction + 1> found{};
        for (const ExpressionOperation& operation : expressionOperations)
            if (operation.atom >= firstFunction && operation.atom <= lastFunction)
                found[operation.atom - firstFunction] = &operation;
        return found;
    }();
    return atom >= firstFunction && atom <= lastFunction ? functions[atom - firstFunction] : nullptr;
}

namespace {

// How many values may lie on the stack when a word is reached, over all ways that lead there.
struct Heights {
    std::int64_t least = std::numeric_limits<std::int64_t>::max();
    std::int64_t most = -1;

    bool isReached() const { return most >= 0; }
    void add(const Heights& other) {
        least = std::min(least, other.least);
        most = std::max(most, other.most);
    }
};

}  // namespace

bool isSoundProgram(std::span<const std::uint32_t> code, std::uint64_t depth) {
    if (depth > code.size()) return false;
    std::vector<Heights> heights(code.size() + 1);
    heights[0] = {0, 0};
    // Words that are jumped over and never reached may hold anything.
    std::size_t lastReached = 0;
    for (std::size_t at = 0; at <= lastReached; ++at) {
        if (!heights[at].isReached()) continue;
        if (at == code.size()) return false;
        Heights height = heights[at];
        const auto opcode = static_cast<Opcode>(code[at]);
        if (opcode == Opcode::END && height.least < 1) return false;
        if (opcode == Opcode::END || opcode == Opcode::SEQ || opcode == Opcode::ARRREF || opcode == Opcode::HLT)
            continue;
        if (code[at] >= std::size(expressionOperations) || opcode == Opcode::IF || opcode == Opcode::VARIABLE)
            return false;

        const ExpressionOperation& operation = operationOf(opcode);
        const std::size_t next = at + 1 + operation.operandWords;
        if (next > code.size() || height.least < operation.takes) return false;
        height.least += operation.leaves - operation.takes;
        height.most += operation.leaves - operation.takes;
        if (height.most > static_cast<std::int64_t>(depth)) return false;

        const auto reach = [&](std::size_t target) {
            heights[target].add(height);
            lastReached = std::max(lastReached, target);
        };
        if (opcode == Opcode::JZ || opcode == Opcode::JMP) {
            const auto distance = static_cast<std::int32_t>(code[at + 1]);
            if (distance < 0 || static_cast<std::size_t>(distance) >= code.size() - next) return false;
            reach(next + distance);
        }
        if (opcode != Opcode::JMP) reach(next);
        // Nobody may jump into the middle of an instruction.
        while (at + 1 < next)
            if (heights[++at].isReached()) return false;
    }
    return true;
}
