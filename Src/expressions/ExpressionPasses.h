#pragma once

#include "expressions/ExpressionCompiler.h"
#include "expressions/ExpressionProgram.h"
#include "expressions/ExpressionTree.h"

// The three steps in which the compiler converts an expression tree to a program. Call them in this order. Each step
// throws its own type of exception (`VyreAttrExpressionCompiler::Exception`).
//
// The root of the tree is a PARENS node around the expression. So each node of the expression has a parent, in which it
// can be replaced.

struct ExpressionAttributeIds {
    const VyreAttrExpressionCompiler::Ids* permitted = nullptr;  // null permits any attribute
    VyreAttrExpressionCompiler::Ids* referenced = nullptr;
};
void checkExpression(VyreAttrExpressionPARENS& root, const ExpressionAttributeIds& ids);

// Replaces the parts of the expression that contain no attribute by their value. The arguments of IF are left
// unchanged: the argument that isn't chosen may contain an error, such as a division by zero.
void foldConstants(VyreAttrExpressionPARENS& root);

// Writes the program to `code`. Returns how many constants and attributes the program loads. The evaluator never has to
// keep more values at the same time.
std::uint32_t writeProgram(VyreAttrExpressionPARENS& root, ExpressionCode& code);

// Returns the argument in an element of a function's argument list. The elements are SEQ nodes, but the last element
// can also be the argument itself.
inline VyreBinaryTreeNode* argumentOf(VyreBinaryTreeNode* link) {
    return dynamic_cast<VyreAttrExpressionSEQ*>(link) ? link->left() : link;
}

// Returns the operation that belongs to an operator, or null if the node isn't an operator.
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
