#include "expressions/ExpressionProgram.h"

#include <array>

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
