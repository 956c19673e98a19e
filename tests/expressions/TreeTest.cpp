/*
 * Checks the nodes of expression trees on their own, without parsing or evaluating a formula:
 * their registered classes, copying, replacing children, filing and very deep trees. The tests
 * build trees from nodes that pass to their parent as unique pointers, then read constants back to
 * see which subtree ended up where. For filing, a recorder writes the tree into a record, and a
 * player reads that record into another tree that already has children, so the old ones must be
 * replaced.
 */
#include "expressions/Trees.h"
#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"
#include "support/DrawingTest.h"

namespace {

using Slot = VyreBinaryTreeNode::Slot;
constexpr Slot Left = VyreBinaryTreeNode::Left, Right = VyreBinaryTreeNode::Right;

std::unique_ptr<VyreAttrExpressionCONST> number(double value) {
    auto made = node<VyreAttrExpressionCONST>();
    made->value = value;
    // Any value except 0 would do; it lets a test see that a copy includes the place of the node.
    made->end = 7;
    return made;
}
double valueOf(const VyreBinaryTreeNode* node) {
    const auto* const constant = dynamic_cast<const VyreAttrExpressionCONST*>(node);
    // A missing child also gives -1, because casting a null pointer gives null. The tests must
    // therefore not use -1 as the value of a constant.
    return constant ? constant->value : -1;
}

}  // namespace

TEST(ExpressionTree, RegistersAClassForEachNodeType) {
    int count = 0;
// Expanded once for each entry in the list of node types. The suffix makes the code an unsigned
// literal, so that it is compared with `typeCode()` without a change of sign.
#define CHECK_NODE(NAME, code)                                                                   \
    {                                                                                            \
        const OxRxClass* const oxClass = oxrxFindOxRxClass(u"VyreAttrExpression" #NAME);         \
        ASSERT_TRUE(oxClass && oxClass->isDerivedFrom(VyreAttrExpressionNodeTypesBase::desc())); \
        const std::unique_ptr<OxRxObject> made(oxClass->create());                               \
        const auto* const node = dynamic_cast<const VyreAttrExpression##NAME*>(made.get());      \
        ASSERT_TRUE(node);                                                                       \
        EXPECT_EQ(node->typeCode(), code##u);                                                    \
        EXPECT_EQ(node->className(), u"VyreAttrExpression" #NAME);                               \
        ++count;                                                                                 \
    }
    VYRE_EXPRESSION_NODES(CHECK_NODE)
#undef CHECK_NODE
    EXPECT_EQ(count, 25);
}

TEST(ExpressionTree, CopiesWholeSubtrees) {
    auto target = node<VyreAttrExpressionADD>(number(1), number(2));
    // The source has no left child, so the target keeps its own.
    EXPECT_EQ(target->copyFrom(node<VyreAttrExpressionSUB>(nullptr, number(3)).get()), Quarn::eOk);
    EXPECT_EQ(valueOf(target->left()), 1);
    EXPECT_EQ(valueOf(target->right()), 3);
    EXPECT_EQ(static_cast<const VyreAttrExpressionCONST*>(target->right())->end, 7);

    // The source can be a part of the target.
    target->setChild(Left, node<VyreAttrExpressionMUL>(number(4), number(5)));
    // The source is destroyed when the target replaces its left child, so its children have to be
    // copied or detached before that.
    EXPECT_EQ(target->copyFrom(target->left()), Quarn::eOk);
    EXPECT_EQ(valueOf(target->left()), 4);
    EXPECT_EQ(valueOf(target->right()), 5);

    auto constant = number(6);
    auto other = node<VyreAttrExpressionATTRID>(number(7));
    other->start = 9;
    // The error concerns only the value, which stays 6. The parts that all nodes share, here the
    // place and the left child, are copied nevertheless.
    EXPECT_EQ(constant->copyFrom(other.get()), Quarn::eWrongObjectType);
    EXPECT_TRUE(constant->value == 6 && constant->start == 9 && valueOf(constant->left()) == 7);
    EXPECT_EQ(constant->copyFrom(nullptr), Quarn::eCopyFailed);
}

TEST(ExpressionTree, ReplacesOnlyItsOwnChildren) {
    auto parent = node<VyreAttrExpressionADD>(number(1), number(2));
    // Neither null nor the parent itself is one of its children, so both calls must leave the tree
    // as it is.
    EXPECT_FALSE(parent->replaceChild(nullptr, number(3)));
    EXPECT_FALSE(parent->replaceChild(parent.get(), number(3)));
    EXPECT_TRUE(parent->replaceChild(parent->right(), number(3)));
    EXPECT_TRUE(valueOf(parent->left()) == 1 && valueOf(parent->right()) == 3);
    EXPECT_EQ(parent->right()->parent(), parent.get());
}

TEST(ExpressionTree, FilesItsShape) {
    const auto tree = node<VyreAttrExpressionADD>(node<VyreAttrExpressionATTRID>(), number(5));
    DwgRecord record;
    DwgRecorder recorder(record);
    EXPECT_EQ(tree->dwgOut(&recorder, 1214), Quarn::eOk);
    // For each child, left before right, the record has the class name followed by that child's
    // own children. Empty texts stand for absent ones. The class of the root isn't recorded, so
    // the reader must already have a node of the right type.
    EXPECT_EQ(record.toText(),
              "Text \"VyreAttrExpressionATTRID\"\nText \"\"\nText \"\"\n"
              "Text \"VyreAttrExpressionCONST\"\nText \"\"\nText \"\"\n");

    const auto again = node<VyreAttrExpressionADD>(number(1), number(1));
    DwgPlayer player(record);
    EXPECT_EQ(again->dwgIn(&player, 1214), Quarn::eOk);
    EXPECT_TRUE(dynamic_cast<VyreAttrExpressionATTRID*>(again->left()));
    // Only the shape is filed, so the constant comes back as 0 instead of 5.
    EXPECT_EQ(valueOf(again->right()), 0);

    // If a record contains the name of a class that isn't a class of nodes, the child is left out. If the record ends
    // too early, reading fails.
    const DwgRecord foreign{u"VyreAttributeExpr", u"Missing"}, half{u"VyreAttrExpressionADD"};
    // `half` names an ADD node as the left child but ends before the entries for that node's
    // children.
    DwgPlayer foreignPlayer(foreign), halfPlayer(half);
    EXPECT_EQ(again->dwgIn(&foreignPlayer, 1214), Quarn::eOk);
    EXPECT_TRUE(!again->left() && !again->right());
    EXPECT_NE(again->dwgIn(&halfPlayer, 1214), Quarn::eOk);
}

TEST(ExpressionTree, CanHaveAnyDepth) {
    // Copying, filing, visiting and destroying must not recurse once per level, as 100000 nested
    // calls could exhaust the stack. Both sides are tested, since a loop might handle only one of
    // them.
    for (const Slot deep : {Left, Right}) {
        Tree tree = number(1);
        for (int i = 0; i < 100000; ++i) {
            Tree operation = node<VyreAttrExpressionADD>();
            operation->setChild(deep, std::move(tree));
            tree = std::move(operation);
        }
        const std::unique_ptr<OxRxObject> copy(tree->clone());
        DwgRecord record;
        DwgRecorder recorder(record);
        EXPECT_EQ(dynamic_cast<VyreBinaryTreeNode&>(*copy).dwgOut(&recorder, 1214), Quarn::eOk);
        DwgPlayer player(record);
        // Reads into the original tree, so its old nodes, just as deep, have to be released as
        // well.
        EXPECT_EQ(tree->dwgIn(&player, 1214), Quarn::eOk);
        int count = 0;
        tree->visitOperandsFirst([&](VyreBinaryTreeNode&) { ++count; });
        // 100000 ADD nodes and the constant at the bottom.
        EXPECT_EQ(count, 100001);
    }
}
