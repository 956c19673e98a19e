#include "docmanagement/VyreStovraProjectPathTree.h"
#include "support/PrintText.h"

#include <gtest/gtest.h>

namespace {

using Tree = VyreStovraProjectPathTree;

std::vector<StovraProjectEntry> entries(std::initializer_list<const char16_t*> paths) {
    std::vector<StovraProjectEntry> list;
    for (const char16_t* path : paths) {
        list.emplace_back().folder.path = path;
        list.back().folder.id = static_cast<std::int64_t>(list.size());
    }
    return list;
}

Tree treeOf(std::initializer_list<const char16_t*> paths) {
    Tree tree;
    tree.build(entries(paths));
    return tree;
}

// Returns the tree as text, such as "$1[P2]". Each name is followed by its state, and by its children in brackets.
CString written(const Tree& tree, const VyreFilename& path = VyreFilename(u"$")) {
    VyreStovraPathNode node;
    if (!tree.getTreeNode(path, node)) return u"-";
    EXPECT_EQ(node.path, path);
    CString text;
    text.Format(u"%s%d", node.name.text(), node.state);
    for (const VyreFilename& child : node.children) text += u"[" + written(tree, child) + u"]";
    return text;
}

}  // namespace

TEST(ProjectPathTree, ContainsAllFoldersAboveTheProjects) {
    EXPECT_EQ(written(treeOf({u"$/Projects/P1"})), u"$1[Projects1[P12]]");
    EXPECT_EQ(written(treeOf({u"$/P/Sub", u"$/P"})), u"$1[P2[Sub2]]");
    EXPECT_EQ(written(treeOf({u"$/P", u"$/P/Sub"})), u"$1[P2[Sub2]]");
    EXPECT_EQ(written(treeOf({u"$\\P", u"$/p/", u"$"})), u"$2[P2][p2]");
    EXPECT_EQ(written(treeOf({u"$/B/x", u"$/A", u"$/B/a"})), u"$1[B1[x2][a2]][A2]");
    EXPECT_EQ(written(treeOf({u""})), u"-");

    VyreStovraPathNode node;
    EXPECT_TRUE(treeOf({u"$/P", u"$/P"}).getTreeNode(VyreFilename(u"$\\P"), node));
    EXPECT_EQ(node.entry.folder.id, 1) << "the first entry is used";
}

TEST(ProjectPathTree, FindsNodesByPathAndId) {
    const Tree tree = treeOf({u"$/A/P1", u"$/A/P2"});
    const VyreFilename a(u"$\\A"), none(u"$\\a");
    EXPECT_TRUE(tree.isPathInTree(a) && !tree.isPathInTree(none));
    EXPECT_TRUE(!tree.isFolder(a) && tree.isFolder(VyreFilename(u"$\\A\\P1")));
    EXPECT_TRUE(tree.isFolderIdInTree(2) && tree.isFolderIdInTree(-1) && !tree.isFolderIdInTree(3));

    std::vector<VyreStovraPathNode> nodes;
    std::vector<VyreFilename> paths;
    EXPECT_TRUE(tree.getChildNodes(a, nodes) && tree.getChildPaths(a, paths));
    EXPECT_EQ(nodes.size(), 2u);
    EXPECT_EQ(paths.back().text(), u"$\\A\\P2");
    EXPECT_FALSE(tree.getChildNodes(none, nodes) || tree.getChildPaths(none, paths));
    EXPECT_TRUE(nodes.empty() && paths.size() == 2);

    nodes.resize(1);
    nodes[0].path = VyreFilename(u"$\\A");
    EXPECT_TRUE(tree.getChildNodes(nodes[0].path, nodes)) << "the path is in the list that is replaced";
    EXPECT_EQ(nodes.size(), 2u);
}

TEST(ProjectPathTree, CanBeReducedToASingleBranch) {
    Tree tree = treeOf({u"$/A/P", u"$/A/P/Q", u"$/A/P2", u"$/B"});
    EXPECT_FALSE(tree.keepBranchTo(9) || Tree().keepBranchTo(1));
    EXPECT_EQ(written(tree), u"$1[A1[P2[Q2]][P22]][B2]");
    EXPECT_TRUE(tree.keepBranchTo(1));
    EXPECT_EQ(written(tree), u"$1[A1[P2[-]][-]][-]");
    EXPECT_TRUE(tree.keepBranchTo(-1));
    EXPECT_EQ(written(tree), u"$1[-][-]");
}
