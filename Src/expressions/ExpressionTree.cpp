#include "expressions/ExpressionTree.h"

#include <utility>

#include "framework/KivFiling.h"

using Node = VyreBinaryTreeNode;
using Status = Quarn::ErrorStatus;

VYRE_DEFINE_CLASS(VyreBinaryTreeNode, VyreSerializableRxObject)
VYRE_DEFINE_CLASS(VyreAttrExpressionNodeTypesBase, VyreBinaryTreeNode)
#define VYRE_EXPRESSION_CLASS(NAME, code)                                                        \
    VYRE_DEFINE_CLASS(VyreAttrExpression##NAME, VyreAttrExpressionNodeTypesBase,                 \
                      .creator = oxrxCreate<VyreAttrExpression##NAME>, .module = u"VyreLand130") \
    void VyreAttrExpression##NAME::accept(VyreAttrExpressionVisitor& visitor) {                  \
        visitor.visit##NAME(*this);                                                              \
    }
VYRE_EXPRESSION_NODES(VYRE_EXPRESSION_CLASS)

// --- structure ---

// Destroys the nodes below this one without recursion, because a deep tree would overflow the stack. Left children are
// rotated to the top until there is only a chain of right children, whose nodes are then destroyed one by one.
Node::~VyreBinaryTreeNode() {
    for (auto& child : children_)
        for (std::unique_ptr<Node> top = std::move(child); top;)
            if (std::unique_ptr<Node> left = std::move(top->children_[Left])) {
                top->children_[Left] = std::move(left->children_[Right]);
                left->children_[Right] = std::move(top);
                top = std::move(left);
            } else
                top = std::move(top->children_[Right]);
}

void Node::setChild(Slot slot, std::unique_ptr<Node> child) {
    if (child) child->parent_ = this;
    children_[slot] = std::move(child);
}

bool Node::replaceChild(const Node* old, std::unique_ptr<Node> child) {
    if (!old || old->parent_ != this) return false;
    setChild(old->slot(), std::move(child));
    return true;
}

// Copies the node and everything below it. Returns null if the class of a node can't create objects.
std::unique_ptr<Node> Node::cloneTree() const {
    const auto cloneNode = [](const Node& node) {
        std::unique_ptr<Node> copy(oxrxCast<Node>(node.isA()->create()));
        if (copy) copy->copyNodeData(&node);
        return copy;
    };
    std::unique_ptr<Node> root = cloneNode(*this);
    Node* copy = root.get();
    for (const Node* node = this; copy;) {
        const Slot slot = node->left() && !copy->left() ? Left : Right;
        if (node->child(slot) && !copy->child(slot)) {
            node = node->child(slot);
            copy->setChild(slot, cloneNode(*node));
            copy = copy->child(slot);
        } else if (node == this)
            return root;
        else
            node = node->parent_, copy = copy->parent_;
    }
    return nullptr;
}

Status Node::copyFrom(const OxRxObject* other) {
    const auto* const source = oxrxCast<Node>(other);
    if (!source) return Quarn::eCopyFailed;
    const Status status = copyNodeData(source);
    // Copy both children before replacing any, because `other` may be a part of this tree.
    std::unique_ptr<Node> copies[2];
    for (const Slot slot : {Left, Right})
        if (const Node* const child = source->child(slot); child && !(copies[slot] = child->cloneTree()))
            return Quarn::eCopyFailed;
    for (const Slot slot : {Left, Right})
        if (copies[slot]) setChild(slot, std::move(copies[slot]));
    return status;
}

// --- filing ---

// Reads or writes everything below `root`. `fileChild` reads or writes the class of the child in a slot, and creates
// the child when reading. `fileData` reads or writes the data of a node.
template <class AnyNode, class FileChild, class FileData>
Status Node::fileBelow(AnyNode& root, FileChild&& fileChild, FileData&& fileData) {
    AnyNode* node = &root;
    for (int slot = Left;;) {
        if (slot > Right) {
            if (const Status status = fileData(*node); status || node == &root) return status;
            slot = node->slot() + 1;
            node = node->parent_;
        } else if (const Status status = fileChild(*node, static_cast<Slot>(slot)))
            return status;
        else if (AnyNode* const child = node->child(static_cast<Slot>(slot)))
            node = child, slot = Left;
        else
            ++slot;
    }
}

Status Node::dwgOut(OxDbDwgFiler* filer, const int& version) const {
    return fileBelow(
        *this,
        [&](const Node& node, Slot slot) {
            const Node* const child = node.child(slot);
            return filer->writeText(child ? child->isA()->name() : u"");
        },
        [&](const Node& node) { return node.dwgOutNodeData(filer, version); });
}

Status Node::dwgIn(OxDbDwgFiler* filer, const int& version) {
    for (const Slot slot : {Left, Right}) setChild(slot, nullptr);
    return fileBelow(
        *this,
        [&](Node& node, Slot slot) {
            CString name;
            if (const Status status = filer->readText(name)) return status;
            // The file can contain any name. Create only objects of node classes.
            const OxRxClass* const oxClass = oxrxFindOxRxClass(name);
            std::unique_ptr<OxRxObject> made(oxClass && oxClass->isDerivedFrom(desc()) ? oxClass->create() : nullptr);
            if (auto* const child = dynamic_cast<Node*>(made.get())) {
                made.release();
                node.setChild(slot, std::unique_ptr<Node>(child));
            }
            return Quarn::eOk;
        },
        [&](Node& node) { return node.dwgInNodeData(filer, version); });
}

// --- expressions ---

Status VyreAttrExpressionNodeTypesBase::copyNodeData(const Node* other) {
    if (!other) return Quarn::eNullObjectPointer;
    const auto* const source = dynamic_cast<const VyreAttrExpressionNodeTypesBase*>(other);
    if (!source) return Quarn::eWrongObjectType;
    start = source->start;
    end = source->end;
    return Quarn::eOk;
}

void VyreAttrExpressionNodeTypesBase::accept(Visitor& visitor) {
    if (auto* const own = dynamic_cast<VyreAttrExpressionVisitor*>(&visitor)) accept(*own);
}

#define VYRE_COPY_OPERAND(NAME, field)                                                   \
    Status VyreAttrExpression##NAME::copyNodeData(const Node* other) {                   \
        const Status status = VyreAttrExpressionNodeTypesBase::copyNodeData(other);      \
        const auto* const source = dynamic_cast<const VyreAttrExpression##NAME*>(other); \
        if (source) field = source->field;                                               \
        return status || source ? status : Quarn::eWrongObjectType;                      \
    }
VYRE_COPY_OPERAND(ATTRID, atom)
VYRE_COPY_OPERAND(CONST, value)
VYRE_COPY_OPERAND(NAME, name)
