#pragma once

#include "expressions/ExpressionCompiler.h"
#include "expressions/ExpressionProgram.h"
#include "expressions/ExpressionTree.h"

// The three steps from a tree to its program, in this order. Each throws its own kind of compiler exception.
//
// The root is a pair of parentheses around the expression, so that every node has a parent in which it can be replaced.

struct ExpressionAttributeIds {
    const VyreAttrExpressionCompiler::Ids* permitted = nullptr;  // null: any
    VyreAttrExpressionCompiler::Ids* referenced = nullptr;
};
void checkExpression(VyreAttrExpressionPARENS& root, const ExpressionAttributeIds& ids);

// Replaces what holds no attribute by its value. The arguments of IF stay as they are: the one that isn't chosen may
// well divide by zero.
void foldConstants(VyreAttrExpressionPARENS& root);

// Answers how many values it loads, which is never less than the deepest stack.
std::uint32_t writeProgram(VyreAttrExpressionPARENS& root, ExpressionCode& code);

// The argument that a link in the list of a call holds. The last one may stand in the place of its link.
inline VyreBinaryTreeNode* argumentOf(VyreBinaryTreeNode* link) {
    return dynamic_cast<VyreAttrExpressionSEQ*>(link) ? link->left() : link;
}

// Null for nodes that aren't operators.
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
