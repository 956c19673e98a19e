#include "TreeTest.h"

TEST_F(TreeTest, NodesHaveChildrenByKey) {
    const OxDbObjectId first = addNode(u"First"), second = addNode(u"Second");
    EXPECT_EQ(childrenOf(root), u"First Second");
    EXPECT_EQ(findChildByKey(root, key(u"Second")), second);
    EXPECT_EQ(getTreeParentId(first), root);
    EXPECT_EQ(getTreeNodeKey(first), key(u"First"));
    EXPECT_TRUE(addNode(u"First").isNull()) << "the key is taken";

    erase(first);
    EXPECT_EQ(childrenOf(root), u"Second");
    EXPECT_EQ(childrenOf(root, true), u"First Second");
    EXPECT_FALSE(hasChildWithKey(root, key(u"First")));
    EXPECT_TRUE(hasChildWithKey(root, key(u"First"), true));
    EXPECT_TRUE(addNode(u"First").isNull()) << "an erased child keeps its key";
    const OxDbObjectId again = VyreDbTreeNode::addNode(root, std::make_unique<VyreDbTreeNode>(key(u"First")));
    EXPECT_EQ(childrenOf(root), u"Second First");
    EXPECT_EQ(VyreDbTreeNode::addNode(root, std::make_unique<VyreDbTreeNode>(key(u"First"))), again);

    EXPECT_TRUE(removeChildByKey(root, key(u"Second")));
    EXPECT_FALSE(removeChildByKey(root, key(u"Second")));
    EXPECT_FALSE(second.isErased());
}

TEST_F(TreeTest, ComesBackFromAFile) {
    const OxDbObjectId branch = addNode(u"Branch");
    addNode(branch, u"Z"), addNode(branch, u"A");
    write(branch)->setDouble(kGeneralDouble, 2.5);
    write(branch)->setString(kGeneralDescription, u"Some settings");
    const auto again = savedAndRead();
    const OxDbObjectId read = findChildByKey(VyreDbTreeNode::getRootNode(again.get(), false), key(u"Branch"));
    EXPECT_EQ(childrenOf(read), u"Z A");
    EXPECT_EQ(TreeTest::read(read)->getDouble(kGeneralDouble), 2.5);
    EXPECT_EQ(TreeTest::read(read)->getString(kGeneralDescription), u"Some settings");
    EXPECT_EQ(recordOf(read).toText(), recordOf(branch).toText());
}

TEST_F(TreeTest, ChangesAreUndone) {
    const OxDbObjectId branch = addNode(u"Branch");
    undoMark(&drawing);
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"a child", [&] { addNode(branch, u"A"); }},
        {"another child", [&] { addNode(branch, u"B"); }},
        {"an attribute", [&] { write(branch)->setDouble(kGeneralDouble, 1); }},
        {"an attribute and a child",
         [&] {
             const auto node = write(branch);
             node->setDouble(kGeneralDouble, 2);
             addNode(branch, u"C");
             node->setDouble(kGeneralDouble, 3);
         }},
        {"a child's key", [&] { EXPECT_EQ(setTreeNodeKey(findChildByKey(branch, key(u"A")), key(u"First")), 1); }},
        {"removed", [&] { EXPECT_TRUE(removeChildByKey(branch, key(u"First"))); }},
        {"the name", [&] { write(branch)->setString(kGeneralDescription, u"Some settings"); }},
        {"all removed", [&] { EXPECT_TRUE(write(branch)->removeAllChildren()); }},
    };
    std::vector<DwgRecord> states{recordOf(branch)};
    for (const auto& [_, change] : changes) {
        change();
        undoMark(&drawing);
        states.push_back(recordOf(branch));
    }
    for (int round = 0; round < 2; ++round) {
        for (std::size_t i = std::size(changes); i-- > 0;) {
            EXPECT_TRUE(undo(&drawing));
            ASSERT_EQ(recordOf(branch).toText(), states[i].toText()) << "undone: " << changes[i].first;
        }
        for (std::size_t i = 0; i < std::size(changes); ++i) {
            EXPECT_TRUE(redo(&drawing));
            ASSERT_EQ(recordOf(branch).toText(), states[i + 1].toText()) << "redone: " << changes[i].first;
        }
    }
}
