#pragma once

#include "expressions/ExpressionCompiler.h"
#include "expressions/ExpressionProgram.h"
#include "expressions/ExpressionTree.h"

// The three steps that turn a tree into a program, in this order. Each throws its own type of compiler exception.
//
// The root is a pair of parentheses around the expression, so that every node has a parent in which it can be replaced.

struct ExpressionAttributeIds {
    const VyreAttrExpressionCompiler::Ids* permitted = nullptr;  // null: any attribute
    VyreAttrExpressionCompiler::Ids* referenced = nullptr;
};
void checkExpression(VyreAttrExpressionPARENS& root, const ExpressionAttributeIds& ids);

// Replaces parts that contain no attribute by their value. The arguments of IF aren't computed, because the one that
// isn't chosen may divide by zero.
void foldConstants(VyreAttrExpressionPARENS& root);

// Returns how many values the program loads. The stack never gets deeper than this.
std::uint32_t writeProgram(VyreAttrExpressionPARENS& root, ExpressionCode& code);

// Returns an argument of a call. `link` is an element of the argument list. The last element can be the argument
// itself.
inline VyreBinaryTreeNode* argumentOf(VyreBinaryTreeNode* link) {
    return dynamic_cast<VyreAttrExpressionSEQ*>(link) ? link->left() : link;
}

// Returns null if the node isn't an operator.
const ExpressionOperation* operatorOf(const VyreAttrExpressionNodeTypesBase& node);

template <int pass>
[[noreturn]] void throwExpressionError(VyreAttrExpressionCompiler::ErrorCode code,
                                       const VyreAttrExpressionNodeTypesBase& first,
                                       const VyreAttrExpressionNodeTypesBase& last) {
    throw VyreAttrExpressionCompiler::Exception<pass>(
        {code, static_cast<std::uint32_t>(first.start), static_cast<std::uint32_t>(last.end), {}});
}
template <int pass>
[[noreturn]] void throwExpressionError(VyreAttrExpressionCompiler::ErrorCode code,
                                       const VyreAttrExpressionNodeTypesBase& node) {
    throwExpressionError<pass>(code, node, node);
}
