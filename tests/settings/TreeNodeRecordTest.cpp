/*
 * Checks that nodes survive being written and read: in saved drawings, in undo records, in the
 * formats of older versions, from damaged records and while the module of a class is missing. A
 * DwgRecorder writes a node into a record, and a DwgPlayer feeds a record, often changed in
 * between, back to a node. Whole drawings go through savedAndRead() or a file, and in() finds the
 * counterpart of an object in the other drawing. Much of this concerns two keys that must agree in
 * the end: the one under which a parent lists a child, and the child's own.
 */
#include "TreeTest.h"
#include "database/OxDbDictionary.h"
#include "dbobject/VyreDbEntity.h"
#include "frame/base/VyreBaseServices.h"
#include "settings/VyreDbNameTemplatesNode.h"

// Tests how nodes are stored in drawings and in undo records.

TEST_F(TreeTest, NodesAreSavedAndRead) {
    const OxDbObjectId branch = addNode(u"Branch"), layer = drawing.layerZero();
    // Not in alphabetical order, to show that the order of the children is kept and not sorted.
    addNode(branch, u"Z"), addNode(branch, u"A");
    {
        const auto node = write(branch);
        node->setDouble(kGeneralDouble, 2.5);
        node->setInt(kGeneralInt, 3);
        // Leaves the value in this drawing but out of the file, so the drawing that is read back
        // lacks it.
        node->excludeFromFiling(kGeneralInt);
        node->setString(kGeneralDescription, u"Some settings");
        node->addWatcher(kGeneralDouble, layer);
        EXPECT_TRUE(node->addChildReferenceEx(layer, true));
    }
    const auto again = savedAndRead();
    const OxDbObjectId there = in(*again, branch);
    EXPECT_EQ(findChildByKey(VyreDbTreeNode::getRootNode(again.get(), false), key(u"Branch")), there);
    // The layer is listed as the third child. It has no key of its own, so just the space before
    // it appears.
    EXPECT_EQ(childrenOf(there), u"Z A ");
    EXPECT_EQ(read(there)->getDouble(kGeneralDouble), 2.5);
    EXPECT_FALSE(read(there)->hasAttribute(kGeneralInt));
    // The records refer to objects of two different drawings, so their texts are compared instead
    // of the ids.
    EXPECT_EQ(recordOf(there).toText(), recordOf(branch).toText());
}

TEST_F(TreeTest, ChildrenWithEqualNamesAreSavedWithTheKeysOfTheirEntries) {
    const OxDbObjectId branch = addNode(u"Branch"), one = addNode(addNode(u"One"), u"Signs");
    const OxDbObjectId other = addNode(addNode(u"Other"), u"Signs"), own = addNode(branch, u"Own");
    // The entry is called Left, but the node's own key is Signs. While no other child is called
    // Signs, the file keeps Signs and Left is lost.
    EXPECT_TRUE(addChildReferenceEx(branch, one, key(u"Left"), true));
    EXPECT_EQ(childrenOf(in(*savedAndRead(), branch)), u"Own Signs")
        << "without a conflict, children have their own key";
    // Now two children would be called Signs, and one would hide the other. Both are therefore
    // saved with the keys of their entries, Left and Right.
    EXPECT_TRUE(addChildReferenceEx(branch, other, key(u"Right"), true));
    const auto again = savedAndRead();
    EXPECT_EQ(childrenOf(in(*again, branch)), u"Own Left Right");
    EXPECT_EQ(findChildByKey(in(*again, branch), key(u"Right")), in(*again, other));
    // Own was created below Branch while the other two are just referenced there, so its owner
    // must still be Branch.
    EXPECT_EQ(getTreeOwnerId(in(*again, own)), in(*again, branch));
}

TEST_F(TreeTest, ChangesCanBeUndone) {
    const OxDbObjectId branch = addNode(u"Branch");
    undoMark(&drawing);
    // The order matters, as later changes build on earlier ones: A is renamed to First and is then
    // removed under that name.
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
        {"its own key", [&] { EXPECT_EQ(setTreeNodeKey(branch, key(u"Another branch")), 1); }},
        {"a whole branch reported", [&] { write(branch)->recordSubtreeForPartialUndo(); }},
        {"removed", [&] { EXPECT_TRUE(removeChildByKey(branch, key(u"First"))); }},
        {"the name", [&] { write(branch)->setString(kGeneralDescription, u"Some settings"); }},
        {"all removed", [&] { EXPECT_TRUE(write(branch)->removeAllChildren()); }},
    };
    // Compare the undo records of the nodes. Unlike files, they also contain each child's position and the key under
    // which it is listed.
    const auto state = [&] {
        // The root is included because it lists Branch under a key, which changes when Branch gets
        // a new key.
        return recordOf(root, OxDbDwgFiler::kUndoFiler).toText() + recordOf(branch, OxDbDwgFiler::kUndoFiler).toText();
    };
    // states[i] is the state before change i, and states[i + 1] the state after it. The 10 changes
    // thus give 11 states.
    std::vector<std::string> states{state()};
    for (const auto& [_, change] : changes) {
        change();
        undoMark(&drawing);
        states.push_back(state());
    }
    // The second round shows that undoing and redoing everything once leaves the steps intact.
    for (int round = 0; round < 2; ++round) {
        // Tests the index before lowering it, so the unsigned index runs from 9 down to 0 without
        // wrapping around.
        for (std::size_t i = std::size(changes); i-- > 0;) {
            EXPECT_TRUE(undo(&drawing)) << changes[i].first;
            ASSERT_EQ(state(), states[i]) << "undone: " << changes[i].first;
        }
        for (std::size_t i = 0; i < std::size(changes); ++i) {
            EXPECT_TRUE(redo(&drawing)) << changes[i].first;
            ASSERT_EQ(state(), states[i + 1]) << "redone: " << changes[i].first;
        }
    }
}

// --- other releases ---

namespace {

// Writes a node in the format of the given version.
DwgRecord recordOfRelease(std::int16_t version, VyreAtom key, OxDbObjectId child, OxDbObjectId watcher) {
    DwgRecord record;
    DwgRecorder filer(record, OxDbDwgFiler::kFileFiler);
    filer.writeUInt32(key.id());
    filer.writeText(u"An old node");
    filer.writeUInt32(1);
    filer.writeSoftOwnershipId(child);
    filer.writeUInt32(100);
    filer.writeUInt32(0);
    if (version >= 548) filer.writeBool(true);
    // Two attributes follow, each with its id before its value: one with a null reference and one
    // with the number 1.5.
    filer.writeUInt32(2);
    filer.writeUInt32(0x10000001);
    filer.writeHardPointerId({});
    filer.writeUInt32(kGeneralDouble);
    filer.writeDouble(1.5);
    if (version >= 505) filer.writeBool(false);  // the attribute has a single value, not a table of values
    // Records before version 320 end here. An additional value would be left over and fail the
    // check for remaining values.
    if (version < 320) return record;
    filer.writeUInt32(2);
    // The second watcher is null, as a reader must cope with references that lead nowhere.
    for (const OxDbObjectId id : {watcher, OxDbObjectId()}) {
        filer.writeUInt32(kGeneralDouble);
        filer.writeSoftPointerId(id);
    }
    return record;
}

}  // namespace

TEST_F(TreeTest, RecordsOfAllReleasesCanBeRead) {
    const OxDbObjectId node = addNode(u"Old"), child = add(new VyreDbTreeNode);
    // Pairs such as 319 and 320 lie on both sides of a change in the format, so that a limit that
    // is off by one is noticed.
    for (const int version : {127, 174, 175, 229, 230, 319, 320, 473, 474, 547, 548, 909, 910, 1214}) {
        SCOPED_TRACE(version);
        // The root is read differently from other nodes, see the last check, so both kinds of key
        // are tried.
        for (const VyreAtom key : {VyreAtom(kTreeRootKey), VyreAtom(100)}) {
            const DwgRecord record = recordOfRelease(version, key, child, node);
            DwgPlayer player(record, OxDbDwgFiler::kFileFiler, &drawing);
            const auto opened = write(node);
            EXPECT_EQ(opened->dwgInFieldsVersioned(&player, version), Quarn::eOk);
            // The reader must consume exactly what was written for this version; a value that is
            // left over means that it misread the format.
            EXPECT_EQ(player.remaining(), 0u);
            EXPECT_EQ(opened->getAtom(kGeneralName), key);
            EXPECT_EQ(opened->getString(kGeneralDescription), u"An old node");
            EXPECT_EQ(opened->getDouble(kGeneralDouble), 1.5);
            // The child is written with key 100, but versions 175 to 229 are read with the key
            // lowered by one. Version 229 gives 99, version 230 gives 100 again.
            EXPECT_TRUE(opened->hasChildWithKey(version >= 175 && version <= 229 ? 99 : 100, false));
            // This attribute is dropped for the root before version 910. With version 909 the root
            // loses it and the node with key 100 keeps it; with 910 both have it.
            EXPECT_EQ(opened->hasAttribute(0x10000001), version >= 910 || key != kTreeRootKey);
        }
    }
}

TEST_F(TreeTest, DamagedRecordsAreReadWithoutHarm) {
    const OxDbObjectId node = addNode(u"Node");
    addNode(node, u"A"), addNode(node, u"B");
    write(node)->setDouble(kGeneralDouble, 1);
    write(node)->addWatcher(kGeneralDouble, root);
    DwgRecord whole;
    DwgRecorder recorder(whole, OxDbDwgFiler::kFileFiler, &drawing);
    EXPECT_EQ(read(node)->dwgOutFields(&recorder), Quarn::eOk);
    const auto values = whole.values();
    // The same node is used for all reads below, so a read that fails halfway must leave it in a
    // state in which it can be read again.
    const auto opened = write(node);
    // Cuts the record off after each possible number of values, from none to all but the last.
    // Each time the end must be reported as an error.
    for (std::size_t length = 0; length < values.size(); ++length) {
        const DwgRecord cut(std::vector(values.begin(), values.begin() + length));
        DwgPlayer player(cut, OxDbDwgFiler::kFileFiler, &drawing);
        EXPECT_NE(opened->dwgInFields(&player), Quarn::eOk) << length;
    }
    for (const DwgValue& count : values) {  // a count that is too high must not do any harm
        // Counts can't be told from keys and other 32-bit values, so each value of this kind is
        // replaced in turn.
        if (count.kind() != DwgKind::UInt32) continue;
        auto damaged = values;
        // `count` refers to an element of `values`, so the distance from the start is its index. A
        // loop over copies would break this.
        damaged[&count - values.data()] = DwgValue(std::uint32_t{0xFFFFFFFF});
        const DwgRecord record(damaged);
        DwgPlayer player(record, OxDbDwgFiler::kFileFiler, &drawing);
        // The result isn't checked, because a replaced value that is no count may still be read
        // successfully.
        opened->dwgInFields(&player);
    }
}

// --- drawings from other installations ---

namespace {

// Writes the node to a record, replaces the keys of the children that it owns by `key`, and reads the record again.
void readWithChildKeys(OxDbObjectId id, const std::vector<DwgValue>& key) {
    const SmartObject<VyreDbTreeNode> node(id, OxDb::kForWrite);
    DwgRecord filed;
    DwgRecorder recorder(filed, OxDbDwgFiler::kFileFiler, id.database());
    EXPECT_EQ(node->dwgOutFields(&recorder), Quarn::eOk);
    const auto values = filed.values();
    std::vector<DwgValue> changed;
    for (std::size_t i = 0; i < values.size(); ++i) {
        changed.push_back(values[i]);
        if (values[i].kind() != DwgKind::SoftOwnershipId) continue;
        // The key follows the id of the child, and its highest bit tells whether a name comes
        // next. With the replacement {0}, the values id, key, name become id, 0.
        if (values[++i].as<std::uint32_t>() >> 31) ++i;  // some keys are followed by their name, so skip it too
        changed.insert(changed.end(), key.begin(), key.end());
    }
    const DwgRecord record(changed);
    DwgPlayer player(record, OxDbDwgFiler::kFileFiler, id.database());
    EXPECT_EQ(node->dwgInFields(&player), Quarn::eOk);
}

// Stands for a class of a module that isn't always loaded.
class ForeignNode : public VyreDbTreeNode {
    VYRE_DECLARE_CLASS(ForeignNode);
    using VyreDbTreeNode::VyreDbTreeNode;
};
VYRE_DEFINE_CLASS(ForeignNode, VyreDbTreeNode, .creator = oxrxCreate<ForeignNode>, .dxfName = u"FOREIGN_NODE")

}  // namespace

TEST_F(TreeTest, ChildrenKeepTheirKeysIfTheirModuleIsMissing) {
    ForeignNode::rxInit();
    for (const char16_t* const name : {u"A", u"B", u"C"}) addNode<ForeignNode>(root, name);
    ASSERT_EQ(drawing.saveAs(u"C:\\foreign.dwg"), Quarn::eOk);
    const auto rootOf = [](OxDbDatabase& read) {
        EXPECT_EQ(read.readDwgFile(u"C:\\foreign.dwg"), Quarn::eOk);
        return VyreDbTreeNode::getRootNode(&read, false);
    };
    // Takes the class away as if its module were missing. Its objects are then read as
    // placeholders that are no tree nodes.
    deleteOxRxClass(ForeignNode::desc());
    {
        OxDbDatabase without(false);
        const OxDbObjectId there = rootOf(without);
        // Compares the first three names, which take five characters with their spaces. The root
        // may have further children after them.
        EXPECT_EQ(childrenOf(there).Left(5), u"A B C");
        // The parent still knows the key A, but the placeholder can't be asked for its own. The
        // saved file therefore depends on the key in the parent's entry.
        EXPECT_TRUE(getTreeNodeKey(findChildByKey(there, key(u"A"))).isNull());
        ASSERT_EQ(without.saveAs(u"C:\\foreign.dwg"), Quarn::eOk);
    }
    // Has to be registered before the file is read again, or the children would remain
    // placeholders.
    ForeignNode::rxInit();
    OxDbDatabase again(false);
    const OxDbObjectId there = rootOf(again);
    EXPECT_EQ(childrenOf(there).Left(5), u"A B C");
    EXPECT_EQ(getTreeNodeKey(findChildByKey(there, key(u"B"))), key(u"B"));
}

// If a module isn't loaded, its nodes may be saved without their keys.
TEST_F(TreeTest, ChildrenSavedWithoutAKeyGetTheirOwnKeyBack) {
    ForeignNode::rxInit();
    const OxDbObjectId branch = addNode(u"Branch");
    addNode(branch, u"A"), addNode<ForeignNode>(branch, u"B"), addNode<ForeignNode>(branch, u"C");
    // A null key is normal for this node, so a missing key in a file must not be taken for damage
    // here.
    const OxDbObjectId unnamed = VyreDbNameTemplatesNode::getNameTemplatesNode(&drawing, {}, true);
    const OxDbObjectId templates = getTreeParentId(unnamed);
    ASSERT_EQ(drawing.saveAs(u"C:\\foreign.dwg"), Quarn::eOk);
    deleteOxRxClass(ForeignNode::desc());
    {
        OxDbDatabase without(false);
        ASSERT_EQ(without.readDwgFile(u"C:\\foreign.dwg"), Quarn::eOk);
        // Replaces the keys of all owned children by 0. A can still tell its own key, while B and
        // C are placeholders and get empty names below.
        for (const OxDbObjectId id : {branch, templates}) readWithChildKeys(in(without, id), {std::uint32_t{0}});
        EXPECT_EQ(childrenOf(in(without, branch)), u"A  ");
        // `true` would create a missing node, so getting the same id proves that the existing one
        // was found.
        EXPECT_EQ(VyreDbNameTemplatesNode::getNameTemplatesNode(&without, {}, true), in(without, unnamed));
        ASSERT_EQ(without.saveAs(u"C:\\foreign.dwg"), Quarn::eOk);
    }
    ForeignNode::rxInit();
    OxDbDatabase again(false);
    ASSERT_EQ(again.readDwgFile(u"C:\\foreign.dwg"), Quarn::eOk);
    EXPECT_EQ(childrenOf(in(again, branch)), u"A B C");
    // Handles stay the same when a drawing is saved, so equal handles show that this is the
    // original child and not a new one.
    EXPECT_EQ(findChildByKey(in(again, branch), key(u"C")).handle(), findChildByKey(branch, key(u"C")).handle());
    EXPECT_EQ(VyreDbNameTemplatesNode::getNameTemplatesNode(&again, {}, true), in(again, unnamed));
}

// Two names that differ in one language may be equal in another.
TEST_F(TreeTest, ChildrenWhoseNamesBecomeEqualGetNumbers) {
    const OxDbObjectId classNode = VyreDbClassNode::getClassNode(&drawing, VyreDbEntity::desc(), true);
    for (const OxDbObjectId branch : {addNode(u"Branch"), classNode}) {
        // Starts from an empty node, because the class node may already have children of its own.
        write(branch)->removeAllChildren();
        for (const char16_t* const name : {u"Plain", u"Other", u"Third"})
            write(addNode(branch, name))->setOwnKey(key(u"Plain"));
        // Now the entries in the parent are equal too, as in a file in which the names have become
        // the same.
        readWithChildKeys(branch, {key(u"Plain").id(), u"Plain"});
        // The numbers are given by this upgrade: the first child keeps Plain, and the others
        // become "Plain - 1" and "Plain - 2" in their order.
        getVyreBaseServices()->upgradeDatabaseObjects(&drawing);
        const auto again = savedAndRead();
        for (OxDbDatabase* const each : {&drawing, again.get()}) {
            const OxDbObjectId there = in(*each, branch);
            EXPECT_EQ(childrenOf(there), u"Plain Plain - 1 Plain - 2");
            const OxDbObjectId last = findChildByKey(there, key(u"Plain - 2"));
            // The child's own key must be changed along with the entry, or the two would disagree.
            EXPECT_EQ(getTreeNodeKey(last), key(u"Plain - 2"));
        }
    }
}
