#include <set>

#include "ClassNodeTest.h"
#include "frame/base/VyreUndoDisabler.h"
#include "settings/classes/VyreDbClassFolderNode.h"
#include "settings/tree/VyreDbSettingsNode.h"
#include "units/KivVarsScope.h"

// Some nodes are created when they are first needed, without an undo step. If such a node is erased, a new one may be
// created in its place. If undo then restores the erased node, it must get its place back.

namespace {

using Node = VyreDbSettingsNode;

class CreatedOnDemandTest : public ClassNodeTest {
protected:
    ~CreatedOnDemandTest() override {
        const std::vector<OxDbObjectId> ids = content();
        const std::set<OxDbObjectId> listed(ids.begin(), ids.end());
        for (std::size_t i = 0; i < drawing.objects().size(); ++i) {
            const OxDbObjectId id = drawing.objects().idAt(i);
            const SmartObject<VyreDbTreeNode> node(id);
            const bool isListed = listed.contains(id) || oxrxCast<VyreDbClassFolderNode>(node.get());
            EXPECT_TRUE(!node || id.isEffectivelyErased() || isListed) << "not in the tree: " << id.handle().value();
        }
    }
    // Returns the ids of all nodes in the tree, and the id of the object that stores the drawing's set-up variables.
    std::vector<OxDbObjectId> content() {
        std::vector<OxDbObjectId> ids{VyreDbTreeNode::getRootNode(&drawing, false), KivSetupVars::idIn(&drawing)};
        getAllDescendantIdsById(ids[0], ids);
        return ids;
    }
    OxDbObjectId path(const char16_t* names) {
        return Node::findSettingsNodeByPath(&drawing, names, Node::PathMode::Create);
    }
};

}  // namespace

TEST_F(CreatedOnDemandTest, UndoGivesARestoredObjectItsPlaceBack) {
    const std::pair<const char*, std::function<OxDbObjectId()>> cases[] = {
        {"the set-up variables", [&] { return KivVarsScope(&drawing, OxDb::kForRead)->objectId(); }},
        {"the strings of scripts", [&] { return VyreDatabaseDataVyreBase::of(&drawing)->getScriptStringPoolId(); }},
        {"a settings node", [&] { return path(u"Roads\\Signs"); }},
        {"the parent of a settings node", [&] { return getTreeParentId(path(u"Roads\\Signs")); }},
        {"the styles", [&] { return VyreDbTreeNode::getStyleRootNode(&drawing, true); }},
        {"a class's folder",
         [&] { return VyreDbClassFolderNode::getClassFolderNode(&drawing, VyreDbEntity::desc(), true); }},
        {"a class node", [&] { return classNodeIn(drawing); }},
        {"all class nodes", [&] { return getTreeParentId(classNodeIn(drawing)); }},
        {"the root settings node", [&] { return Node::getRootSettingsNode(&drawing, true); }},
        {"the tree", [&] { return getTreeParentId(Node::getRootSettingsNode(&drawing, true)); }},
    };
    for (const auto& [name, ask] : cases) ask();
    undoMark(&drawing);
    const std::vector<OxDbObjectId> before = content();
    for (const auto& [name, ask] : cases) {
        SCOPED_TRACE(name);
        const OxDbObjectId id = ask();
        SmartObject<OxDbObject>(id, OxDb::kForWrite)->erase();
        undoMark(&drawing);
        const std::size_t steps = drawing.undoLog().position();
        const OxDbObjectId newcomer = ask();
        EXPECT_NE(newcomer, id);
        EXPECT_EQ(drawing.undoLog().position(), steps) << "must not add an undo step";
        for (int round = 0; round < 2; ++round) {
            EXPECT_TRUE(undo(&drawing));
            EXPECT_EQ(ask(), id);
            EXPECT_EQ(content(), before);
            EXPECT_TRUE(redo(&drawing));
            EXPECT_EQ(ask(), newcomer);
        }
        EXPECT_TRUE(undo(&drawing));
    }
    const auto again = savedAndRead();
    for (const OxDbObjectId id : before) EXPECT_FALSE(in(*again, id).isEffectivelyErased());
}

TEST_F(CreatedOnDemandTest, NodesAreKeptWhenTheirParentIsUndone) {
    const OxDbObjectId roads = path(u"Roads");
    undoMark(&drawing);
    write(roads)->setDouble(kGeneralDouble, 1);
    const OxDbObjectId signs = path(u"Roads\\Signs");
    EXPECT_TRUE(undo(&drawing));
    EXPECT_EQ(path(u"Roads\\Signs"), signs);
    EXPECT_TRUE(redo(&drawing));
    EXPECT_EQ(read(roads)->getDouble(kGeneralDouble), 1);
    EXPECT_EQ(path(u"Roads\\Signs"), signs);
}

// One step renames the node "Roads", erases the new node that was created under the old name, and moves the node
// "Walls" below the renamed node. Undo must restore the names and places of both nodes.
TEST_F(CreatedOnDemandTest, UndoRestoresTheNameAndPlaceOfARenamedNode) {
    const OxDbObjectId roads = path(u"Roads"), last = path(u"Walls"), above = getTreeParentId(roads);
    const CString before = childrenOf(above);
    undoMark(&drawing);
    EXPECT_TRUE(setTreeNodeKey(roads, key(u"Our roads")));
    write(path(u"Roads"))->erase();
    EXPECT_TRUE(write(above)->moveChildTo(key(u"Walls"), write(roads).get()));
    undoMark(&drawing);
    path(u"Roads"), path(u"Later");
    for (int round = 0; round < 2; ++round) {
        EXPECT_TRUE(undo(&drawing));
        EXPECT_EQ(childrenOf(above), before + u" Later");
        EXPECT_EQ(path(u"Roads"), roads);
        EXPECT_EQ(path(u"Walls"), last);
        EXPECT_TRUE(redo(&drawing));
        EXPECT_EQ(findChildByKey(above, key(u"Our roads")), roads);
    }
}

// A node is erased, replaced by another node, and restored by undo. Then it is renamed and erased again. Undo must
// restore it with its new name, not with the former one.
TEST_F(CreatedOnDemandTest, UndoDoesNotRestoreAnOutdatedName) {
    const OxDbObjectId roads = path(u"Roads"), above = getTreeParentId(roads);
    undoMark(&drawing);
    erase(roads);
    undoMark(&drawing);
    path(u"Roads");
    EXPECT_TRUE(undo(&drawing));
    EXPECT_TRUE(setTreeNodeKey(roads, key(u"Streets")));
    undoMark(&drawing);
    removeChildByKey(above, key(u"Streets"));
    erase(roads);
    undoMark(&drawing);
    EXPECT_TRUE(undo(&drawing));
    EXPECT_EQ(childrenOf(above), u"Streets");
}

TEST_F(CreatedOnDemandTest, RedoGivesARestoredObjectItsPlaceBack) {
    undoMark(&drawing);
    const OxDbObjectId first = addNode(u"Points");
    undoMark(&drawing);
    EXPECT_TRUE(undo(&drawing));
    OxDbObjectId second;
    {
        const VyreUndoDisabler undisturbed(&drawing);
        second = addNode(u"Points");
    }
    EXPECT_TRUE(redo(&drawing));
    EXPECT_EQ(findChildByKey(root, key(u"Points")), first);
    EXPECT_TRUE(second.isErased());
    EXPECT_TRUE(undo(&drawing));
    EXPECT_EQ(findChildByKey(root, key(u"Points")), second);
}

// Undo and redo must remove and restore the attribute's type info together with its definition.
TEST_F(CreatedOnDemandTest, RedoRestoresAnAttributeWithItsValue) {
    const OxDbObjectId entity = addEntity();
    undoMark(&drawing);
    const std::uint32_t id = defineText(u"Owner");
    setText(entity, id, u"Ada");
    undoMark(&drawing);
    for (int round = 0; round < 2; ++round) {
        EXPECT_TRUE(undo(&drawing));
        EXPECT_EQ(A::lookupTypeInfo(id, &drawing), nullptr);
        EXPECT_TRUE(redo(&drawing));
        EXPECT_EQ(textOf(entity, id), u"Ada");
    }
}
