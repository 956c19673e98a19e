/*
 * Finds a function by its atom in a table indexed by atom, built at compile time, so the order of
 * the rows in `expressionOperations` doesn't matter.
 */
#include "expressions/ExpressionProgram.h"

#include <algorithm>
#include <array>

// Atom 0 means no atom, and operators start at EQ's 2016.
static constexpr bool isFunction(const ExpressionOperation& operation) {
    return operation.atom && operation.atom < operationOf(ExpressionOpcode::EQ).atom;
}
// ACOS must keep the lowest function atom, because indexes count from it.
static constexpr std::uint32_t firstFunction = operationOf(ExpressionOpcode::ACOS).atom;
static constexpr std::uint32_t lastFunction = [] {
    std::uint32_t last = 0;
    for (const ExpressionOperation& operation : expressionOperations)
        if (isFunction(operation)) last = std::max(last, operation.atom);
    return last;
}();

const ExpressionOperation* findExpressionFunction(std::uint32_t atom) {
    static constexpr auto functions = [] {
        // SEC, atom 1951, is at index 30; an unused atom would stay null.
        std::array<const ExpressionOperation*, lastFunction - firstFunction + 1> found{};
        for (const ExpressionOperation& operation : expressionOperations)
            if (isFunction(operation)) found[operation.atom - firstFunction] = &operation;
        return found;
    }();
    return atom >= firstFunction && atom <= lastFunction ? functions[atom - firstFunction] : nullptr;
}
