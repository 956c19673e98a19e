/*
 * Checks the attributes of tree nodes: reading and writing them, notifying watchers, registering
 * the objects they refer to, caching inherited values and access by object id. Further tests cover
 * when a drawing gets its tree and how its root is found or replaced. Watchers report into a
 * static list of old and new values, which heard() empties, so an expectation covers the changes
 * since the previous call. Tests that alter shared state, such as the cache switch or the host's
 * path, put it back before they end.
 */
#include <functional>

#include "TreeTest.h"
#include "Utils/EditorClassIds.h"
#include "database/OxDbDictionary.h"
#include "database/OxDbSymbolTable.h"
#include "dbobject/VyreDbEntity.h"
#include "editor/KivDocument.h"
#include "framework/KivDrawingState.h"
#include "machine/Machine.h"
#include "machine/ModuleTable.h"
#include "settings/base/SettingIds.h"
#include "settings/tree/AttributesById.h"

namespace {

// A node that stores the old and the new value whenever it is notified of a change.
class Listener : public VyreDbTreeNode {
    VYRE_DECLARE_CLASS(Listener);
    using VyreDbTreeNode::VyreDbTreeNode;
    void attributeChanged(const VyreAttributeChange& change) override {
        // Without a former value, the old attribute has id 0 and no double to read, so 0 is
        // stored. {0, 0} can thus mean a change from no value to 0.
        heard.push_back({change.oldValue.id() ? change.oldValue.value<double>() : 0, change.newValue.value<double>()});
    }
    // Static, because tests know listeners by their ids and not as objects. Two listeners that
    // hear the same change add two entries.
    static inline std::vector<std::pair<double, double>> heard;
};
VYRE_DEFINE_CLASS(Listener, VyreDbTreeNode, .creator = oxrxCreate<Listener>, .dxfName = u"LISTENER")

using Heard = std::vector<std::pair<double, double>>;

class TreeAttributesTest : public TreeTest {
protected:
    // The class must be registered before a test adds nodes of it.
    TreeAttributesTest() { Listener::rxInit(); }
    Heard heard() { return std::exchange(Listener::heard, {}); }

    const OxDbObjectId node = addNode(u"Node");
};

}  // namespace

TEST_F(TreeAttributesTest, TheFieldsOfANodeAreAttributes) {
    const auto opened = write(node);
    KivULongList ids;
    opened->getAttrIds(ids);
    // The parent's id can be read too, as shown below, but isn't among the listed attributes.
    EXPECT_EQ(ids, (KivULongList{kGeneralName, kGeneralParentName, kGeneralDescription}));
    EXPECT_EQ(opened->getAtom(kGeneralParentName), VyreAtom(kTreeRootKey));
    EXPECT_EQ(opened->getObjectId(kGeneralParentId), root);
    EXPECT_EQ(opened->setAtom(kGeneralParentName, key(u"Other")), Quarn::eNotApplicable);
    // Refused even though this is the value it already has: the parent's name is read-only,
    // whatever is written.
    EXPECT_EQ(opened->setAtom(kGeneralParentName, kTreeRootKey), Quarn::eNotApplicable);
    opened->setAtom(kGeneralName, key(u"Shown|Hidden"));
    // The display name ends before the character "|" of the key.
    EXPECT_EQ(opened->getString(kGeneralDisplayName), u"Shown");
    EXPECT_EQ(opened->setString(kGeneralDescription, u"Text"), Quarn::eOk);
    EXPECT_EQ(opened->getString(kGeneralDescription), u"Text");

    const VyreDbTreeNode nameless;
    EXPECT_FALSE(nameless.getAtom(kGeneralName).id());
    // Starts as success, so that the check below proves that the failure was reported.
    Quarn::ErrorStatus status = Quarn::eOk;
    nameless.getString(kGeneralDisplayName, &status);
    EXPECT_EQ(status, Quarn::eNotApplicable);
}

TEST_F(TreeAttributesTest, WatchersAreNotifiedOnceOfEachChange) {
    const OxDbObjectId watcher = addNode<Listener>(root, u"Listener");
    read(node)->addWatcher(kGeneralDouble, watcher);
    // Adding the same watcher again has no effect: the expectations below contain one entry per
    // change.
    read(node)->addWatcher(kGeneralDouble, watcher);
    undoMark(&drawing);
    write(node)->setDouble(kGeneralDouble, 0);
    EXPECT_EQ(heard(), (Heard{{0, 0}})) << "there was no value";
    write(node)->setDouble(kGeneralDouble, 0);
    // Writing the value that is already stored is no change, so nobody is notified.
    EXPECT_EQ(heard(), Heard());
    write(node)->setDouble(kGeneralDouble, 2);
    write(node)->setDouble(kGeneralPositiveDouble, 3);
    // The second attribute has no watcher, so setting it to 3 leaves no entry.
    EXPECT_EQ(heard(), (Heard{{0, 2}}));
    EXPECT_TRUE(write(node)->removeAttribute(kGeneralDouble));
    EXPECT_FALSE(write(node)->removeAttribute(kGeneralDouble));
    // A removal is reported with the new value 0. The second attempt finds nothing to remove and
    // stays silent.
    EXPECT_EQ(heard(), (Heard{{2, 0}}));
    // Both functions drop the values but keep the watchers; otherwise nothing would be heard in
    // the second round or in the steps after the loop.
    for (const auto remove : {&VyreDbTreeNode::clearValuesKeepFlags, &VyreDbTreeNode::removeAll}) {
        write(node)->setDouble(kGeneralDouble, 3);
        (*write(node).*remove)();
        EXPECT_EQ(heard(), (Heard{{0, 3}, {3, 0}}));
    }

    // Undoing a change doesn't remove a watcher that was added after the change.
    const OxDbObjectId late = addNode<Listener>(root, u"Late");
    undoMark(&drawing);
    write(node)->setDouble(kGeneralDouble, 4);
    read(node)->addWatcher(kGeneralDouble, late);
    EXPECT_TRUE(undo(&drawing));
    // Throws away what was heard so far, so that the next check sees the value 5 alone.
    heard();
    write(node)->setDouble(kGeneralDouble, 5);
    // One entry from each of the two watchers. The old value is 0 because the undo took back the
    // 4.
    EXPECT_EQ(heard(), (Heard{{0, 5}, {0, 5}}));
    read(node)->removeWatcher(kGeneralDouble, watcher);
    // An erased watcher stays registered with the node, and notifying must pass over it.
    erase(late);
    write(node)->setDouble(kGeneralDouble, 6);
    EXPECT_EQ(heard(), Heard());
}

TEST_F(TreeAttributesTest, EntitiesCanPrepareForTheNotification) {
    struct Sign : VyreDbEntity {
        // Called when the entity is opened. The flag is set if that happens for writing, which is
        // how the entity learns that a notification is about to come.
        Quarn::ErrorStatus subOpen(OxDb::OpenMode mode) override {
            isPrepared = mode == OxDb::kForWrite;
            return Quarn::eOk;
        }
        bool isPrepared = false;
    };
    auto* const sign = new Sign;
    read(node)->addWatcher(kSettingsDrawingScale, add(sign));
    write(node)->setDouble(kSettingsDrawingScale, 50);
    // Read through the raw pointer, because opening the entity for reading would call subOpen()
    // again and reset the flag.
    EXPECT_TRUE(sign->isPrepared);
}

TEST_F(TreeAttributesTest, EntitiesOnLockedLayersAreNotified) {
    const SmartObject<VyreDbEntity> entity(add(new VyreDbEntity));
    read(node)->addWatcher(kSettingsDrawingScale, entity->objectId());
    // Entities on a locked layer can't normally be opened for writing, so the notification needs a
    // way around the lock.
    SmartObject<OxDbLayerTableRecord>(entity->layerId(), OxDb::kForWrite)->setIsLocked(true);
    write(node)->setDouble(kSettingsDrawingScale, 50);
    EXPECT_TRUE(entity->isModifiedGraphics());
}

TEST_F(TreeAttributesTest, ObjectsReferencedByAttributesAreRegistered) {
    const OxDbObjectId layer = drawing.layerZero(), other = addNode(u"Other");
    // Asks the drawing's register of relations, not the node, whether the node refers to the
    // layer.
    const auto isRelated = [&] {
        std::vector<OxDbObjectId> ids;
        std::vector<int> kinds;
        KivDrawingState::of(&drawing)->relations().related(node, false, ids, kinds);
        return std::ranges::count(ids, layer) != 0;
    };
    // The ways in which a node can lose a reference. With the last one the value moves to another
    // node, so the relation of this node must end as well.
    const std::function<void()> removals[] = {[&] { write(node)->removeAttribute(kGeneralObjectSoftPointerId); },
                                              [&] { write(node)->clearValuesKeepFlags(); },
                                              [&] { write(node)->removeAll(); },
                                              [&] { write(node)->transferContentsTo(write(other).get()); }};
    for (const auto& remove : removals) {
        write(node)->setObjectId(kGeneralObjectSoftPointerId, layer);
        EXPECT_TRUE(isRelated());
        // Separates setting the reference from removing it, so that one undo brings back the
        // reference.
        undoMark(&drawing);
        remove();
        EXPECT_FALSE(isRelated());
        undoMark(&drawing);
        EXPECT_TRUE(undo(&drawing));
        EXPECT_TRUE(isRelated());
        EXPECT_TRUE(redo(&drawing));
        // The register has to follow undo and redo as well as direct changes. The round ends
        // without the reference, and the next one sets it again.
        EXPECT_FALSE(isRelated());
    }
}

TEST_F(TreeAttributesTest, InheritedValuesAreCachedWhileObjectsAreDrawn) {
    VyreAttribute scale(kGeneralDouble);
    // The node itself doesn't store this value, so a 7 that is found can come from nowhere but the
    // cache.
    scale.setValue<double>(7);
    const auto opened = read(node);
    const auto isKept = [&] {
        VyreAttribute value(kGeneralDouble);
        return opened->getCachedAttribute(value) && value == scale;
    };
    EXPECT_FALSE(opened->cacheAttribute(scale) || isKept());
    // A static switch for all nodes. It has to be turned off again at the end, or later tests
    // would run with the cache.
    VyreDbTreeNode::m_bCanUseCache = true;
    EXPECT_TRUE(opened->cacheAttribute(scale) && isKept());
    // The change is made to the root, not to the node with the cached value: a node can inherit
    // from those above it, so clearing just the changed node would leave stale values.
    write(root)->setDouble(kGeneralDouble, 1);
    EXPECT_FALSE(isKept()) << "any change clears the cache";
    EXPECT_TRUE(opened->cacheAttribute(scale) && isKept());
    undoMark(&drawing);
    EXPECT_TRUE(undo(&drawing));
    EXPECT_FALSE(isKept()) << "undo clears the cache";
    VyreDbTreeNode::m_bCanUseCache = false;
}

// --- access by id ---

TEST_F(TreeAttributesTest, AttributesCanBeReadAndWrittenByObjectId) {
    EXPECT_EQ(setObjectAttributeDouble(node, kGeneralDouble, 2.5), Quarn::eOk);
    EXPECT_EQ(getObjectAttributeDouble(node, kGeneralDouble), 2.5);
    // A point doesn't fit an attribute that holds a double, so the call is refused.
    EXPECT_EQ(setObjectAttributePoint3d(node, kGeneralDouble, {1, 2, 3}), Quarn::eNotApplicable);
    setObjectAttributeFlag(node, kGeneralDouble, true);
    EXPECT_TRUE(getObjectAttributeFlag(node, kGeneralDouble));
    KivULongList ids;
    getObjectAttributes(node, ids);
    EXPECT_TRUE(ids.found(kGeneralDouble));

    const OxDbObjectId erased = addNode(u"Erased");
    erase(erased);
    const std::tuple<const char*, OxDbObjectId, std::uint32_t, Quarn::ErrorStatus> failures[] = {
        {"no object", {}, kGeneralDouble, Quarn::eNullObjectId},
        {"erased", erased, kGeneralDouble, Quarn::eWasErased},
        {"without attributes", drawing.layerZero(), kGeneralDouble, Quarn::eWrongObjectType},
        {"no value", node, kGeneralPositiveDouble, Quarn::eNotApplicable},
        {"another kind", node, kGeneralInt, Quarn::eNotApplicable},
    };
    for (const auto& [name, id, attribute, expected] : failures) {
        Quarn::ErrorStatus status = Quarn::eOk;
        // A failure returns 0, which is also a valid value. Callers can tell the two apart by the
        // status.
        EXPECT_EQ(getObjectAttributeDouble(id, attribute, &status), 0) << name;
        EXPECT_EQ(status, expected) << name;
        // A missing value is a failure when reading, but writing is the normal way to add it. The
        // rows for `node` are therefore checked for reading alone.
        if (id == node) continue;
        EXPECT_EQ(setObjectAttributeDouble(id, attribute, 1), expected) << name;
    }
    EXPECT_FALSE(getObjectAttributeFlag(drawing.layerZero(), kGeneralDouble));
    EXPECT_EQ(getObjectCollectionAttrIds({}, ids, vyreDefaultAttributeKey, false), ~0u);
    EXPECT_FALSE(getObjectReserved25({}));
    EXPECT_EQ(getObjectReserved29({}), ~0u);
}

// --- the root ---

TEST_F(DrawingTest, InThePlainHostOnlySomeCommandsCreateATree) {
    auto& program = Machine::current().modules.host().path;
    // Pretends that the program is the plain host. `program` refers to the machine's own state, so
    // the former path is put back below.
    const CString former = std::exchange(program, u"C:\\Program Files\\Quarn.exe");
    const auto hasTree = [](bool create = true) {
        // A new drawing for each call, so that a tree created by an earlier call can't influence
        // the result.
        OxDbDatabase fresh;
        return !VyreDbTreeNode::getRootNode(&fresh, create).isNull();
    };
    EXPECT_FALSE(hasTree());
    for (const auto& [command, expected] :
         {std::pair{u"WBLOCK", true}, {u"-INSERT", true}, {u"wblock", false}, {u"LINE", false}}) {
        const RunningCommandScope running(command);
        EXPECT_EQ(hasTree(), expected) << utf8Of(CString(command));
    }
    // A loaded user interface or a document being set up is enough by itself. Each condition is
    // reset before the next check, so that they are tested separately.
    setUiModuleLoaded(true);
    EXPECT_TRUE(hasTree());
    setUiModuleLoaded(false);
    KivDocumentManager::only().beingSetUp = true;
    EXPECT_TRUE(hasTree());
    KivDocumentManager::only().beingSetUp = false;
    program = former;
    EXPECT_TRUE(hasTree());
    EXPECT_FALSE(hasTree(false));

    OxDbObjectId root;
    EXPECT_EQ(createTreeRoot(nullptr, root), Quarn::eNoDatabase);
    EXPECT_TRUE(VyreDbTreeNode::getRootNode(nullptr, true).isNull());
}

TEST_F(DrawingTest, LookingUpTheTreeKeepsTheRedoSteps) {
    drawing.setLineWeightDisplay(true);
    // Leaves one undone step waiting for redo. If creating the root below were recorded for undo,
    // this step would be lost.
    undoMark(&drawing);
    EXPECT_TRUE(undo(&drawing));
    const OxDbObjectId root = VyreDbTreeNode::getRootNode(&drawing, true);
    EXPECT_EQ(VyreDbTreeNode::getRootNode(&drawing, false), root);
    EXPECT_TRUE(redo(&drawing));
    EXPECT_TRUE(drawing.lineWeightDisplay());
}

TEST_F(TreeTest, AnErasedStyleRootIsReplaced) {
    const OxDbObjectId styles = VyreDbTreeNode::getStyleRootNode(&drawing, true);
    EXPECT_EQ(findChildByKey(root, kStylesKey), styles);
    erase(styles);
    // A lookup must not return the erased node, and without `create` it makes no new one either.
    EXPECT_TRUE(VyreDbTreeNode::getStyleRootNode(&drawing, false).isNull());
    EXPECT_FALSE(VyreDbTreeNode::getStyleRootNode(&drawing, true).isNull());
}

TEST_F(TreeTest, ANodeCanBecomeTheRoot) {
    auto* const node = new VyreDbTreeNode;
    const OxDbObjectId installed = VyreDbTreeNode::installRoot(&drawing, node);
    // installRoot() leaves the node open, so it has to be closed before it can be looked up and
    // read.
    node->close();
    EXPECT_EQ(VyreDbTreeNode::getRootNode(&drawing, false), installed);
    EXPECT_TRUE(getTreeNodeKey(installed).isNull());
    EXPECT_EQ(VyreDbTreeNode::getRootNode(&drawing, true), installed);
    EXPECT_EQ(getTreeNodeKey(installed), VyreAtom(kTreeRootKey)) << "the key is set only with `create`";
}
