#include <numbers>

#include "atoms/VyreAtom.h"
#include "expressions/ExpressionArithmetic.h"
#include "expressions/ExpressionPasses.h"
#include "expressions/FloatingPointGuard.h"

using Compiler = VyreAttrExpressionCompiler;
using Node = VyreAttrExpressionNodeTypesBase;
using Opcode = ExpressionOpcode;

namespace {

// Returns the value of a constant, or null if the node isn't a constant. Parentheses around the constant are ignored.
const double* constantOf(const VyreBinaryTreeNode* node) {
    while (dynamic_cast<const VyreAttrExpressionPARENS*>(node)) node = node->right();
    const auto* const constant = dynamic_cast<const VyreAttrExpressionCONST*>(node);
    return constant ? &constant->value : nullptr;
}

const ExpressionOperation* functionOf(const VyreBinaryTreeNode& node) {
    const auto* const call = dynamic_cast<const VyreAttrExpressionFCN*>(&node);
    return call ? findExpressionFunction(static_cast<VyreAttrExpressionATTRID&>(*call->left()).atom) : nullptr;
}

// Returns whether the compiler must leave the arguments of a function unchanged. IF uses only one of its two values,
// and the result of DRVSTN depends on the drawing.
bool isLazy(const ExpressionOperation* function) {
    return function && (function->opcode == Opcode::IF || function->opcode == Opcode::DRVSTN);
}

void replaceByConstant(Node& node, double value) {
    auto constant = std::make_unique<VyreAttrExpressionCONST>();
    constant->value = value;
    node.parent()->replaceChild(&node, std::move(constant));
}

void fold(Node& node, const ExpressionOperation& operation, const VyreBinaryTreeNode* first,
          const VyreBinaryTreeNode* second) {
    const double* const a = constantOf(first);
    const double* const b = operation.takes == 2 ? constantOf(second) : a;
    if (!a || !b) return;

    const Opcode opcode = operation.opcode;
    if (opcode == Opcode::DIV && *b == 0) throwExpressionError<2>(Compiler::kDivisionByZero, node);
    if ((opcode == Opcode::PWR || opcode == Opcode::POW) && *a == 0 && *b < 0)
        throwExpressionError<2>(Compiler::kZeroToNegativePower, node);
    const double result = ExpressionArithmetic::calculate(opcode, *a, *b);
    if (std::isnan(result)) throwExpressionError<2>(Compiler::kNotANumber, node);
    if (std::isinf(result)) throwExpressionError<2>(Compiler::kInfiniteResult, node);
    replaceByConstant(node, result);
}

class FoldingPass final : public VyreAttrExpressionVisitor {
public:
    void visitNode(Node& node) override {
        const ExpressionOperation* const operation = operatorOf(node);
        if (operation) fold(node, *operation, operation->takes == 2 ? node.left() : node.right(), node.right());
    }

    void visitFCN(VyreAttrExpressionFCN& node) override {
        const ExpressionOperation* const function = functionOf(node);
        if (isLazy(function)) return;
        fold(node, *function, node.right()->left(), argumentOf(node.right()->right()));
    }

    void visitNAME(VyreAttrExpressionNAME& node) override {
        VyreAtom atom;
        VyreAtom::lookup(node.name, atom);
        // Pi is the only name that stands for a value. Any other name here is a function without a call.
        if (atom.id() != expressionPi) throwExpressionError<2>(Compiler::kFunctionAsValue, node);
        replaceByConstant(node, std::numbers::pi);
    }
};

}  // namespace

void foldConstants(VyreAttrExpressionPARENS& root) {
    const FloatingPointGuard guard;
    FoldingPass pass;
    root.visitOperandsFirst([&](VyreBinaryTreeNode& node) { node.accept(pass); },
                            [](const VyreBinaryTreeNode& node) {
                                return !isLazy(functionOf(node)) &&
                                       !dynamic_cast<const VyreAttrExpressionARRREF*>(&node);
                            });
}
