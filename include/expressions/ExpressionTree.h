#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>

#include "dbobject/base/VyreSerializableRxObject.h"
#include "text/CString.h"

class VyreAttrExpressionVisitor;

// A node of a binary tree. It owns its two subtrees and knows its parent.
//
// A formula with 100,000 operators can result in a tree with 100,000 levels. Recursive functions would overflow the
// stack, so use `visitOperandsFirst` instead.
class VyreBinaryTreeNode : public VyreSerializableRxObject {
    VYRE_DECLARE_CLASS(VyreBinaryTreeNode);

    enum Slot { Left, Right };

    // Base class of visitors. Each kind of tree has its own derived class, with a function for each type of node.
    class Visitor {
    public:
        virtual ~Visitor() = default;
    };

    ~VyreBinaryTreeNode() override;

    VyreBinaryTreeNode* parent() const { return parent_; }
    VyreBinaryTreeNode* child(Slot slot) const { return children_[slot].get(); }
    VyreBinaryTreeNode* left() const { return child(Left); }
    VyreBinaryTreeNode* right() const { return child(Right); }
    // Replaces the child in a slot, and destroys the previous one. `child` can be null.
    void setChild(Slot slot, std::unique_ptr<VyreBinaryTreeNode> child);
    // Returns false and does nothing if `old` isn't a child of this node.
    bool replaceChild(const VyreBinaryTreeNode* old, std::unique_ptr<VyreBinaryTreeNode> child);

    std::u16string className() const { return isA()->name(); }
    // Copies `other` and everything below it to this node. If `other` has no child in a slot, this node keeps its own
    // child there.
    Quarn::ErrorStatus copyFrom(const OxRxObject* other) override;
    // Copies only the data of the node itself.
    virtual Quarn::ErrorStatus copyNodeData(const VyreBinaryTreeNode* other) = 0;
    virtual void accept(Visitor& visitor) = 0;

    // Read and write everything below this node. For each child, the record contains the name of its class, then its
    // own children, then its data. If there is no child, the name is empty. The class of this node itself isn't filed,
    // so the caller must store it. When reading, a child is left out if its class isn't a class of nodes.
    Quarn::ErrorStatus dwgIn(OxDbDwgFiler* filer, const int& version) override;
    Quarn::ErrorStatus dwgOut(OxDbDwgFiler* filer, const int& version) const override;
    virtual Quarn::ErrorStatus dwgInNodeData(OxDbDwgFiler*, int) { return Quarn::eOk; }
    virtual Quarn::ErrorStatus dwgOutNodeData(OxDbDwgFiler*, int) const { return Quarn::eOk; }

    // Calls `visit` for each node of the subtree: first for the left child, then for the right one, and then for their
    // parent. `visit` may replace the node that it receives. If `entersBelow` returns false for a node, the nodes below
    // it are skipped.
    template <class Visit, class EntersBelow>
    void visitOperandsFirst(Visit&& visit, EntersBelow&& entersBelow);
    template <class Visit>
    void visitOperandsFirst(Visit&& visit) {
        visitOperandsFirst(visit, [](VyreBinaryTreeNode&) { return true; });
    }

private:
    Slot slot() const { return parent_->left() == this ? Left : Right; }
    std::unique_ptr<VyreBinaryTreeNode> cloneTree() const;
    template <class Node, class FileChild, class FileData>
    static Quarn::ErrorStatus fileBelow(Node& root, FileChild&& fileChild, FileData&& fileData);

    VyreBinaryTreeNode* parent_ = nullptr;
    std::unique_ptr<VyreBinaryTreeNode> children_[2];
};

template <class Visit, class EntersBelow>
void VyreBinaryTreeNode::visitOperandsFirst(Visit&& visit, EntersBelow&& entersBelow) {
    for (VyreBinaryTreeNode* node = this;;) {
        while ((node->left() || node->right()) && entersBelow(*node))
            node = node->left() ? node->left() : node->right();
        for (;;) {
            VyreBinaryTreeNode* const parent = node->parent_;
            const bool isLast = node == this;
            const bool hasSibling = !isLast && node->slot() == Left && parent->right();
            visit(*node);
            if (isLast) return;
            node = hasSibling ? parent->right() : parent;
            if (hasSibling) break;
        }
    }
}

// A part of an attribute expression. `start` and `end` are positions in the text. For an operand, `end` is the position
// after its last character. For an operator, it is the position of its last character. Both are 0 for nodes that the
// lexer doesn't create, such as calls and parentheses.
class VyreAttrExpressionNodeTypesBase : public VyreBinaryTreeNode {
    VYRE_DECLARE_CLASS(VyreAttrExpressionNodeTypesBase);

    Quarn::ErrorStatus copyNodeData(const VyreBinaryTreeNode* other) override;
    // Does nothing if `visitor` isn't a VyreAttrExpressionVisitor.
    void accept(Visitor& visitor) override;
    virtual void accept(VyreAttrExpressionVisitor& visitor) = 0;
    virtual std::uint32_t typeCode() const = 0;

    std::int64_t start = 0;
    std::int64_t end = 0;
};

template <std::uint32_t code>
class VyreAttrExpressionNodeType : public VyreAttrExpressionNodeTypesBase {
public:
    static constexpr std::uint32_t kTypeCode = code;
    std::uint32_t typeCode() const override { return code; }
};

// All types of nodes with their codes. If an operator has only one operand, the operand is its right child.
// clang-format off
#define VYRE_EXPRESSION_OPERATORS(entry)                                                                         \
    entry(OR, 0x0018)   entry(AND, 0x0017)  entry(NOT, 0x1409)  entry(PWR, 0x100C) entry(NEG, 0x1408)            \
    entry(DIV, 0x0C0B)  entry(MUL, 0x0C0A)  entry(SUB, 0x0807)  entry(ADD, 0x0806) entry(NEQ, 0x0101)            \
    entry(FEQ, 0x0114)  entry(FGTE, 0x0216) entry(FLTE, 0x0215) entry(EQ, 0x0100)  entry(GTE, 0x0205)            \
    entry(LTE, 0x0204)  entry(GT, 0x0203)   entry(LT, 0x0202)
#define VYRE_EXPRESSION_GROUPS(entry)                                                                            \
    entry(PARENS, 0x2013)  /* right: what is in the parentheses */                                               \
    entry(FCN, 0x100D)     /* a call; left: the function's ATTRID, right: the SEQ of its arguments */            \
    entry(SEQ, 0x100E)     /* left: an argument, right: the SEQ of the next one */                               \
    entry(ARRREF, 0x190F)  /* left: a name, right: the index */
#define VYRE_EXPRESSION_OPERANDS(entry)                                                                          \
    entry(ATTRID, 0xFF10)  /* an attribute, or the function of a call */                                         \
    entry(CONST, 0xFF11)                                                                                         \
    entry(NAME, 0xFF12)    /* a name that wasn't looked up; the parser creates none */
#define VYRE_EXPRESSION_NODES(entry) \
    VYRE_EXPRESSION_OPERATORS(entry) VYRE_EXPRESSION_GROUPS(entry) VYRE_EXPRESSION_OPERANDS(entry)
// clang-format on

#define VYRE_EXPRESSION_NODE(NAME, code, ...)                                        \
    class VyreAttrExpression##NAME final : public VyreAttrExpressionNodeType<code> { \
        VYRE_DECLARE_CLASS(VyreAttrExpression##NAME);                                \
        using VyreAttrExpressionNodeTypesBase::accept;                               \
        void accept(VyreAttrExpressionVisitor& visitor) override;                    \
        __VA_ARGS__                                                                  \
    };
VYRE_EXPRESSION_OPERATORS(VYRE_EXPRESSION_NODE)
VYRE_EXPRESSION_GROUPS(VYRE_EXPRESSION_NODE)
#define VYRE_EXPRESSION_OPERAND(Type, field) \
    Type field{};                            \
    Quarn::ErrorStatus copyNodeData(const VyreBinaryTreeNode* other) override;
VYRE_EXPRESSION_NODE(ATTRID, 0xFF10, VYRE_EXPRESSION_OPERAND(std::uint32_t, atom))
VYRE_EXPRESSION_NODE(CONST, 0xFF11, VYRE_EXPRESSION_OPERAND(double, value))
VYRE_EXPRESSION_NODE(NAME, 0xFF12, VYRE_EXPRESSION_OPERAND(CString, name))
#undef VYRE_EXPRESSION_OPERAND
#undef VYRE_EXPRESSION_NODE

// Has a function for each type of node: `visitADD(VyreAttrExpressionADD&)` and so on. Functions that aren't overridden
// call `visitNode`.
class VyreAttrExpressionVisitor : public VyreBinaryTreeNode::Visitor {
public:
    virtual void visitNode(VyreAttrExpressionNodeTypesBase&) {}
#define VYRE_EXPRESSION_VISIT(NAME, code)                      \
    virtual void visit##NAME(VyreAttrExpression##NAME& node) { \
        visitNode(node);                                       \
    }
    VYRE_EXPRESSION_NODES(VYRE_EXPRESSION_VISIT)
#undef VYRE_EXPRESSION_VISIT
};
