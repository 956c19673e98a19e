/*
 * Checks the tree of an expression and throws an exception at the first rule that it breaks.
 * Operands must be visited before the node that uses them, because the check of a call relies on
 * its function name having been checked already. Along the way, the pass collects the attributes
 * that the expression reads. The code generator follows child pointers without testing them, so it
 * depends on these checks.
 */
#include <cmath>

#include "atoms/VyreAtom.h"
#include "expressions/ExpressionPasses.h"

using Compiler = VyreAttrExpressionCompiler;
using Node = VyreAttrExpressionNodeTypesBase;

namespace {

template <class T>
T* as(VyreBinaryTreeNode* node) {
    return dynamic_cast<T*>(node);
}

class CheckPass final : public VyreAttrExpressionVisitor {
public:
    explicit CheckPass(const ExpressionAttributeIds& ids) : ids_(ids) {}

    void visitNode(Node& node) override {
        // Nodes that `operatorOf` doesn't recognize as operators pass unchecked.
        if (const ExpressionOperation* const operation = operatorOf(node)) requireOperands(node, operation->takes);
    }
    void visitPARENS(VyreAttrExpressionPARENS& node) override { requireOperands(node, 1); }

    void visitCONST(VyreAttrExpressionCONST& node) override {
        if (!std::isfinite(node.value)) throwExpressionError<2>(Compiler::kInfiniteResult, node);
    }
    void visitATTRID(VyreAttrExpressionATTRID& node) override {
        const bool isFunction = Compiler::isFunction(node.atom);
        // The left child of a call is the function's name, so it is neither compared with the
        // permitted attributes nor recorded as referenced.
        if (as<VyreAttrExpressionFCN>(node.parent()) && node.parent()->left() == &node) {
            if (!isFunction) fail(Compiler::kNoFunction, node);
            return;
        }
        // A function is only allowed in a call. But in braces, users can also type its name as if it were an attribute:
        // `{SIN}`.
        if (isFunction || (ids_.permitted && !ids_.permitted->contains(node.atom)))
            fail(Compiler::kAttributeNotPermitted, node);
        if (ids_.referenced) ids_.referenced->insert(node.atom);
    }

    void visitNAME(VyreAttrExpressionNAME& node) override {
        VyreAtom atom;
        if (!VyreAtom::lookup(node.name, atom) || (!Compiler::isFunction(atom.id()) && atom.id() != expressionPi))
            fail(Compiler::kUnknownName, node);
    }

    void visitARRREF(VyreAttrExpressionARRREF& node) override {
        requireOperands(node, 2);
        require<VyreAttrExpressionNAME>(node, node.left());
        if (!as<VyreAttrExpressionCONST>(node.right())) require<VyreAttrExpressionNAME>(node, node.right());
    }

    void visitFCN(VyreAttrExpressionFCN& node) override {
        requireOperands(node, 2);
        const auto& name = require<VyreAttrExpressionATTRID>(node, node.left());
        auto& arguments = require<VyreAttrExpressionSEQ>(node, node.right());
        // Counts the links of the argument chain. The last link may be a bare name instead of a
        // SEQ, and it counts too: SEQ(a, SEQ(b, c)) with the name c gives 3.
        int count = 0;
        for (VyreBinaryTreeNode* link = &arguments; link; ++count)
            link = as<VyreAttrExpressionSEQ>(link) ? link->right() : nullptr;
        // The look-up isn't tested for null, because `visitATTRID` has already rejected names that
        // aren't functions.
        if (count != findExpressionFunction(name.atom)->takes)
            throwExpressionError<1>(Compiler::kWrongArgumentCount, node, arguments);
    }

    void visitSEQ(VyreAttrExpressionSEQ& node) override {
        if (!node.left()) fail(Compiler::kMissingOperand, node);
        if (node.right() && !as<VyreAttrExpressionNAME>(node.right()))
            require<VyreAttrExpressionSEQ>(node, node.right());
    }

private:
    static void fail(Compiler::ErrorCode code, const Node& node) { throwExpressionError<1>(code, node); }

    static void requireOperands(const Node& node, int count) {
        // A single operand is stored on the right, so the left side is tested only when two are
        // needed.
        if (!node.right() || (count == 2 && !node.left())) fail(Compiler::kMissingOperand, node);
    }
    template <class T>
    static T& require(const Node& node, VyreBinaryTreeNode* child) {
        if (auto* const found = as<T>(child)) return *found;
        // If the child is missing, the error is reported at the parent instead.
        const auto* const other = as<Node>(child);
        throwExpressionError<1>(Compiler::kWrongNode, node, other ? *other : node);
    }

    const ExpressionAttributeIds ids_;
};

}  // namespace

void checkExpression(VyreAttrExpressionPARENS& root, const ExpressionAttributeIds& ids) {
    CheckPass pass(ids);
    root.visitOperandsFirst([&](VyreBinaryTreeNode& node) { node.accept(pass); });
}
