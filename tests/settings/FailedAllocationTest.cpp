// Changes settings as users do, and repeats each change until every memory allocation in it has failed once. After a
// failure, each node must be either at its old or at its new place in the tree, and undo must restore the former state.

#include "ClassNodeTest.h"
#include "geometry/OxGeMatrix3d.h"
#include "settings/VyreDbViewPortNode.h"
#include "settings/base/DrawingSettings.h"
#include "settings/base/SettingIds.h"
#include "settings/classes/VyreDbClassFolderNode.h"
#include "settings/styles/VyreDbStyle.h"
#include "settings/tree/VyreNameConflictRecord.h"
#include "support/FailingAllocations.h"

namespace {

// After each change that ran out of memory, the tests look at the tree from two sides. content()
// gives the state that undo has to bring back, and strangers() shows whether parents and children
// still agree about names and places.
class FailedAllocationTest : public ClassNodeTest {
protected:
    // Returns all nodes, each with the names of its children.
    std::map<OxDbObjectId, CString> content() {
        std::map<OxDbObjectId, CString> nodes;
        std::vector<OxDbObjectId> ids{root};
        getAllDescendantIdsById(root, ids);
        // The folders of the class are collected through the id in the class node, in addition to
        // the walk from `root`. A null id means that there are no folders to add.
        if (const OxDbObjectId folders = nodeOf(classNode)->folderId(); !folders.isNull()) {
            ids.push_back(folders);
            getAllDescendantIdsById(folders, ids);
        }
        for (const OxDbObjectId id : ids) nodes[id] = childrenOf(id);
        return nodes;
    }
    // Returns the names of nodes that don't agree with their parent: the parent lists them as children, but they store
    // a different name or a different parent.
    CString strangers() {
        CString names;
        for (const auto& [parent, children] : content()) {
            KivULongList keys;
            read(parent)->getChildKeys(keys, false, {});
            for (const std::uint32_t key : keys) {
                // This goes down by the key in the parent's list and then compares with what the
                // child itself stores. If the parent lists "Renamed" but the child still stores
                // "Child", the result is "Renamed; ". An empty result means that both sides agree.
                const OxDbObjectId child = findChildByKey(parent, key);
                if (getTreeNodeKey(child) != key || getTreeParentId(child) != parent)
                    names += CString(VyreAtom(key).name(true)) + u"; ";
            }
        }
        return names;
    }
};

}  // namespace

TEST_F(FailedAllocationTest, NodesAreNeverLostOrInTwoPlaces) {
    const OxDbObjectId from = addNode(u"From"), to = addNode(u"To"), child = addNode(from, u"Child");
    // This node has the same name as `from` but another parent. Its children "A" and "B" are what
    // the case "merged" moves into `from`.
    const OxDbObjectId twin = addNode(addNode(u"Other"), u"From");
    addNode(child, u"Below"), addNode(twin, u"A"), addNode(twin, u"B");
    const VyreAtom renamed = key(u"Renamed"), childKey = key(u"Child");
    const VyreAttributeTypeInfoString info;
    // With a fixed GUID, define() yields the same attribute id again after a removal. The case "an
    // attribute added" relies on this when it compares with `owner`.
    const GUID always{8, 0, 0, {}};
    const auto define = [&] {
        return nodeOf(classNode)->createUserDefinedAttribute(VyreAtom(A::kSTRING), u"Owner", always, &info);
    };
    const std::uint32_t owner = define();
    const auto folder = [](OxDbObjectId id) { return SmartObject<VyreDbClassFolderNode>(id, OxDb::kForWrite); };
    const OxDbObjectId folders = VyreDbClassFolderNode::getClassFolderNode(&drawing, VyreDbEntity::desc(), true);
    folder(folders)->createSubFolder(u"Hill");
    // The outer "Hill" gets two subfolders, one of which has its own name. Removing it thus has to
    // cope with children, and with a key that occurs on two levels.
    for (const char16_t* const name : {u"Hill", u"Valley"})
        folder(findChildByKey(folders, key(u"Hill")))->createSubFolder(name);
    // Each case returns whether its change took effect. False is accepted only if an allocation
    // failed.
    const std::pair<const char*, std::function<bool()>> cases[] = {
        {"another key", [&] { return setTreeNodeKey(child, renamed) != 0; }},
        {"another parent", [&] { return write(from)->moveChildTo(childKey, write(to).get()); }},
        {"merged", [&] { return write(from)->mergeChildrenFrom(twin); }},
        {"a copy", [&] { return !write(child)->copyAsSibling(childKey, false).isNull(); }},
        {"an attribute removed", [&] { return nodeOf(classNode)->removeUserDefinedAttribute(owner); }},
        {"an attribute added",
         [&] {
             // The attribute exists already, so it has to go before it can be added. The result of
             // the removal is ignored, because the next line judges the final state.
             nodeOf(classNode)->removeUserDefinedAttribute(owner);
             return define() == owner && !nodeOf(classNode)->findDefinition(owner).isNull();
         }},
        {"a folder removed", [&] { return folder(folders)->removeSubFolder(u"Hill", 0); }},
        {"a viewport in a group",
         [&] {
             auto status = Quarn::eOk;
             VyreDbViewPortNode::putViewportInGroup(status, u"Plans", root, u"A", from, VyreAttributeBucket(&drawing));
             return status == Quarn::eOk;
         }},
    };
    // The viewport root must exist before `before` is recorded. If the last case had to create it,
    // it could remain after undo and the contents would differ.
    VyreDbViewPortNode::getViewportRoot(&drawing, true);
    undoMark(&drawing);
    const auto before = content();
    for (const auto& [name, change] : cases) {
        SCOPED_TRACE(name);
        failEachAllocation([&](auto&& fail) {
            write(root)->setDouble(kGeneralDouble, 1);  // so that there is always a step to undo
            bool isChanged = false;
            const bool hasFailed = fail([&] { isChanged = change(); });
            // A change may also succeed although an allocation failed, so both flags can be true.
            // Only a change that fails without a reason is an error.
            ASSERT_TRUE(isChanged || hasFailed);
            // These checks run before undo, because undo could hide a node that the failed change
            // left open, lost or listed in the wrong place.
            ASSERT_EQ(openObjectCount(&drawing), 0);
            ASSERT_EQ(lostNodesIn(drawing), u"");
            ASSERT_EQ(strangers(), u"");
            // The mark ends the step, which holds the number set above and whatever the change
            // did. Undo takes back both, so the next repetition starts from the same tree.
            undoMark(&drawing);
            undo(&drawing);
            ASSERT_EQ(content(), before);
        });
    }
}

TEST_F(FailedAllocationTest, AChildThatMayNotMoveIsInOneNode) {
    struct Keeping : VyreDbTreeNode {
        using VyreDbTreeNode::VyreDbTreeNode;
        // The old parent refuses to give up its child, so a move can't be completed even if there
        // is enough memory. The child must not stay listed in the new parent as well.
        bool removeChildByKey(VyreAtom) override { return false; }
    };
    const OxDbObjectId from = VyreDbTreeNode::addNewChildById(root, std::make_unique<Keeping>(key(u"From")));
    const OxDbObjectId to = addNode(u"To");
    addNode(from, u"Child");
    failEachAllocation([&](auto&& fail) {
        fail([&] { write(from)->moveChildTo(key(u"Child"), write(to).get()); });
        // Joining both lists checks two errors at once: a child in both nodes would give
        // "ChildChild", and a lost one an empty text.
        EXPECT_EQ(childrenOf(from) + childrenOf(to), u"Child");
        // The next repetition needs the child below `from` again, wherever this one has left it.
        // This runs outside fail(), so it isn't part of the tested change.
        write(to)->moveChildTo(key(u"Child"), write(from).get());
    });
}

TEST_F(FailedAllocationTest, CopyingNeverLosesNodes) {
    const OxDbObjectId style =
        addNode<VyreDbStyle>(addNode(VyreDbTreeNode::getStyleRootNode(&drawing, true), u"Roads"), u"Main");
    // The drawing gets an attribute with a value and an entity that refers to the style. Export
    // receives the style's id directly, while insert and bind copy the whole drawing.
    write(classNode)->setString(defineText(u"Owner"), u"City");
    SmartObject<VyreDbEntity>(addEntity(), OxDb::kForWrite)->setObjectId(kGeneralObjectHardPointerId, style);
    OxArray<OxDbObjectId> ids;
    ids.append(style);
    // The case "bind" attaches this file, so it must be written before the copies start.
    ASSERT_EQ(drawing.saveAs(u"C:\\site.dwg"), Quarn::eOk);
    const std::pair<const char*, std::function<Quarn::ErrorStatus(OxDbDatabase&)>> copies[] = {
        {"export", [&](OxDbDatabase& to) { return VyreDbStyle::exportToDatabase(ids, &to); }},
        {"insert", [&](OxDbDatabase& to) { return to.insert(OxGeMatrix3d::kIdentity, &drawing); }},
        {"bind",
         [&](OxDbDatabase& to) {
             OxDbObjectId block;
             const auto status = to.attachXref(u"C:\\site.dwg", u"Site", block);
             // The first error is returned, and a drawing that couldn't be attached isn't bound.
             return status ? status : to.bindXref(block);
         }},
    };
    const auto before = content();
    for (const auto& [name, copy] : copies) {
        SCOPED_TRACE(name);
        failEachAllocation([&](auto&& fail) {
            // Each repetition gets a new target, so nothing has to be undone. Its style root is
            // created before fail(), so that `styles` is valid however the copy ends.
            OxDbDatabase target(true, true);
            const OxDbObjectId styles = VyreDbTreeNode::getStyleRootNode(&target, true);
            // This value remains if the failure leaves copy() before it returns a status, so that
            // an interrupted copy doesn't count as successful.
            auto status = Quarn::eOutOfMemory;
            const bool hasFailed = fail([&] { status = copy(target); });
            ASSERT_TRUE(hasFailed || !status);
            ASSERT_EQ(openObjectCount(&target) + openObjectCount(&drawing), 0);
            ASSERT_EQ(lostNodesIn(target), u"");
            ASSERT_EQ(content(), before);
            // A copy that reports success must be complete, even if an allocation failed on the
            // way.
            ASSERT_TRUE(status || childrenOf(styles) == u"Roads");
        });
    }
}

TEST_F(FailedAllocationTest, NoDrawingGetsTheProjectOfAnother) {
    OxArray<OxDbObjectId> ids;
    ids.append(getRootSettingsNodeId(&drawing, true));
    write(ids[0])->setString(kSettingsProjectName, u"Theirs");
    for (const CString project : {u"", u"Ours"})
        failEachAllocation([&](auto&& fail) {
            OxDbDatabase target(true, true);
            // Only a name that isn't empty is written, so the export meets targets with and
            // without a project name of their own.
            if (!project.IsEmpty())
                write(getRootSettingsNodeId(&target, true))->setString(kSettingsProjectName, project);
            VyreNameConflictRecord replacing = replacingAll();
            // The status is ignored, because the export may fail or succeed here. What counts is
            // that "Theirs" never arrives in the target, even with a record that replaces what is
            // in conflict.
            fail([&] { VyreDbStyle::exportToDatabase(ids, &target, &replacing); });
            // The node is looked up without creating it. If the target has none, it has no project
            // name that could be wrong.
            const SmartObject<VyreDbTreeNode> settings(getRootSettingsNodeId(&target, false));
            ASSERT_TRUE(!settings || settings->getString(kSettingsProjectName) == project);
        });
}
