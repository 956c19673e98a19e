// Changes settings trees in random order. Each undo must restore every field, a saved drawing must contain the whole
// tree, and no node may be lost.
//
// To run another sequence and print each step, set the variables `WALK_SEED=7 WALK_TELL=1`.

#include <iostream>
#include <random>

#include "ClassNodeTest.h"
#include "database/OxTransactionManager.h"
#include "geometry/OxGeMatrix3d.h"
#include "settings/classes/VyreDbClassFolderNode.h"
#include "settings/styles/VyreDbStyle.h"
#include "settings/tree/VyreNameConflictRecord.h"
#include "support/DrawingContent.h"
#include "support/RandomWalks.h"

namespace {

// Supplies the random choices for the walk. They all draw from one generator, so adding or
// removing a single draw changes every later step of a given seed.
class TreeWalkTest : public ClassNodeTest {
protected:
    // Returns a number from 0 to `limit` - 1. The limit must be positive, as zero would divide by
    // zero, so callers check for empty lists first. `below(2)` also serves as a random flag.
    int below(int limit) { return static_cast<int>(random() % static_cast<unsigned>(limit)); }
    VyreAtom anyKey() {
        // Few names on purpose: steps often meet a key that is already taken, by a living or an
        // erased child.
        static constexpr const char16_t* names[] = {u"A", u"B", u"C", u"D"};
        return key(names[below(4)]);
    }
    template <class Node = VyreDbTreeNode>
    OxDbObjectId any(OxDbObjectId top) {
        // The list starts with `top` itself, so the starting node can be chosen too. Nodes of
        // other types and erased ones are then dropped, and the result is null if none is left.
        std::vector<OxDbObjectId> ids{top};
        getAllDescendantIdsById(top, ids);
        std::erase_if(ids, [](OxDbObjectId id) { return !SmartObject<Node>(id) || id.isEffectivelyErased(); });
        return ids.empty() ? OxDbObjectId() : ids[below(static_cast<int>(ids.size()))];
    }
    // Two calls in one step may return the same node, so moves and merges are also tried with a
    // node as its own target.
    SmartObject<VyreDbTreeNode> anyNode() { return write(any(top)); }
    VyreAtom anyChildOf(const VyreDbTreeNode& node) {
        KivULongList keys;
        node.getChildKeys(keys, false, {});
        // Counts down to the chosen position: with three keys and `left` at 1, the loop skips the
        // first key and returns the second. A node without children gives an empty key.
        int left = keys.get_count() ? below(static_cast<int>(keys.get_count())) : 0;
        for (const std::uint32_t key : keys)
            if (!left--) return key;
        return {};
    }

    std::mt19937 random;
    OxDbDatabase other{true, true};
    // Lies beside the random part of the tree and not below `top`, so steps that pick their nodes
    // there don't reach it.
    const OxDbObjectId count = addNode(u"Count");
    const OxDbObjectId top = addNode<VyreDbStyle>(VyreDbTreeNode::getStyleRootNode(&drawing, true), u"Top");
};

}  // namespace

TEST_F(TreeWalkTest, EveryStepCanBeUndoneAndSaved) {
    // Any value switches the output on, even 0, as only the presence of the variable is tested.
    const bool tells = std::getenv("WALK_TELL");
    using Folder = VyreDbClassFolderNode;
    const OxDbObjectId folders = Folder::getClassFolderNode(&drawing, VyreDbEntity::desc(), true);
    const auto anyFolder = [&] { return SmartObject<Folder>(any<Folder>(folders), OxDb::kForWrite); };
    getRootSettingsNodeId(&drawing);
    savedAndRead();  // saving creates some nodes on demand, so do it before the first step
    std::vector<std::uint32_t> attributes;
    for (const char16_t* const name : {u"Owner", u"Height"}) attributes.push_back(defineText(name));
    const VyreAttributeTypeInfoString info;
    const auto anyAttribute = [&] { return attributes[below(2)]; };
    // Most steps ignore whether their change was accepted. A refused change is a valid step too,
    // provided that the checks after it still hold.
    const std::pair<const char*, std::function<void()>> steps[] = {
        {"add", [&] { VyreDbTreeNode::addNode(any(top), std::make_unique<VyreDbTreeNode>(anyKey())); }},
        {"add a style", [&] { VyreDbTreeNode::addNode(any(top), std::make_unique<VyreDbStyle>(anyKey())); }},
        {"value", [&] { anyNode()->setDouble(kGeneralDouble, below(9)); }},
        {"name", [&] { anyNode()->setString(kGeneralDescription, VyreAtom(anyKey()).name(true)); }},
        {"key", [&] { anyNode()->setAtom(kGeneralName, anyKey()); }},
        {"move",
         [&] {
             const auto node = anyNode();
             node->moveChildTo(anyChildOf(*node), anyNode().get());
         }},
        {"move all", [&] { anyNode()->moveAllChildrenTo(anyNode().get()); }},
        {"merge", [&] { anyNode()->mergeChildrenFrom(any(top)); }},
        {"transfer",
         [&] {
             const auto to = anyNode();
             const VyreAtom former = to->getAtom(kGeneralName);
             // The transfer also gives the target the name of the source, so the entry in its
             // parent must be renamed. If that fails, for example because a sibling has the name,
             // the former key is restored, so that node and entry agree again.
             if (anyNode()->transferContentsTo(to.get()) &&
                 !write(to->getParentId())->rekeyChild(former, to->getAtom(kGeneralName)))
                 to->setOwnKey(former);
         }},
        {"copy below", [&] { anyNode()->copyAsChild(anyKey(), below(2)); }},
        {"copy beside",
         [&] {
             // A sibling of `top` would lie outside the part of the tree from which the steps
             // choose, so `top` is not copied this way.
             if (const OxDbObjectId id = any(top); id != top) write(id)->copyAsSibling(anyKey(), below(2));
         }},
        {"refer",
         [&] {
             const OxDbObjectId id = any(top);
             // Avoids listing the same object twice in one parent. The chosen node may be an
             // ancestor, so references can form rings.
             if (const auto node = anyNode(); !node->hasChildId(id, true)) node->addChildReference(id, true, anyKey());
         }},
        {"erase",
         [&] {
             if (const OxDbObjectId id = any(top); id != top) erase(id);
         }},
        {"unerase",
         [&] {
             std::vector<OxDbObjectId> ids;
             getAllDescendantIdsById(top, ids, true);
             std::erase_if(ids, [](OxDbObjectId id) { return !id.isErased(); });
             // Without erased nodes there is nothing to choose from, and `below` can't be called
             // with zero.
             if (ids.empty()) return;
             const OxDbObjectId id = ids[below(static_cast<int>(ids.size()))];
             SmartObject<OxDbObject>(id, OxDb::kForWrite, true)->erase(false);
         }},
        {"component",
         [&] {
             // There is always a style to find, because `top` is one itself and the erase step
             // spares it.
             const SmartObject<VyreDbStyle> style(any<VyreDbStyle>(top), OxDb::kForWrite);
             style->addComponentA(below(2), 0);
             // The index is drawn anew and may differ from the one just added, so the component
             // can be missing.
             if (KivDisplayComponent* const component = style->getComponentA(below(2), 0)) component->color = below(9);
         }},
        {"new folder", [&] { anyFolder()->createSubFolder(VyreAtom(anyKey()).name(true)); }},
        {"move folder",
         [&] {
             const auto folder = anyFolder();
             folder->moveSubFolder(anyChildOf(*folder), *anyFolder(), below(2));
         }},
        {"remove folder", [&] { anyFolder()->removeSubFolder(VyreAtom(anyKey()).name(true), below(2)); }},
        {"delete folder", [&] { anyFolder()->deleteSubFolder(VyreAtom(anyKey()).name(true)); }},
        {"define", [&] { nodeOf(classNode)->addUserAttributeEntry(anyAttribute(), info.duplicate()); }},
        {"classify",
         [&] {
             const auto node = nodeOf(classNode);
             const std::uint32_t id = anyAttribute();
             // A definition is a child of its classification, so the source of the move is found
             // as the parent of the definition.
             const auto from = write(getTreeParentId(node->findDefinition(id)));
             const auto to = write(node->getClassification(anyKey()));
             node->moveUserDefinedAttribute(id, from.get(), to.get(), node.get());
         }},
        {"remove attribute", [&] { nodeOf(classNode)->removeAttribute(anyAttribute()); }},
        {"class value", [&] { nodeOf(classNode)->setString(anyAttribute(), VyreAtom(anyKey()).name(true)); }},
        {"erase classification",
         [&] {
             const OxDbObjectId id = any<VyreDbUserDefinedAttributeClassification>(classNode);
             if (!id.isNull()) erase(id);
         }},
    };
    int sites = 0;
    getRootSettingsNodeId(&other);
    VyreDbTreeNode::getStyleRootNode(&other, true);
    classNodeIn(other);
    // Runs a copy into the other drawing and checks that a single undo and redo cover all of it.
    // The first mark separates the copy from earlier ones. The copy stays in place afterwards, so
    // later copies meet the names that it left.
    const auto copied = [&](auto&& copy) {
        OxDbDatabase* const to = &other;
        undoMark(to);
        const DrawingContent before = contentOf(*to);
        copy(*to);
        undoMark(to);
        EXPECT_EQ(lostNodesIn(*to), u"") << "copied";
        const DrawingContent after = contentOf(*to);
        // If nothing was copied there is no step to undo, and the undo below would take back an
        // earlier copy instead.
        if (after == before) return;
        EXPECT_TRUE(undo(to));
        expectSame(contentOf(*to), before, "copy undone");
        EXPECT_TRUE(redo(to));
        expectSame(contentOf(*to), after, "copy redone");
    };
    const std::pair<const char*, std::function<void()>> more[] = {
        {"export",
         [&] {
             copied([&](OxDbDatabase& to) {
                 VyreNameConflictRecord record;
                 record.setApplyToAll();
                 record.setLastAnswer(below(4));
                 OxArray<OxDbObjectId> ids;
                 // Both draws may give the same node, so the export must also cope with duplicate
                 // ids.
                 ids.append(any(top));
                 ids.append(any(top));
                 EXPECT_EQ(VyreDbStyle::exportToDatabase(ids, &to, &record), Quarn::eOk);
             });
         }},
        {"insert",
         [&] {
             copied([&](OxDbDatabase& to) { EXPECT_EQ(to.insert(OxGeMatrix3d::kIdentity, &drawing), Quarn::eOk); });
         }},
        {"bind",
         [&] {
             // The drawing is attached by its path, so its current state has to be saved there
             // first.
             EXPECT_EQ(drawing.saveAs(u"C:\\site.dwg"), Quarn::eOk);
             copied([&](OxDbDatabase& to) {
                 OxDbObjectId block;
                 CString name;
                 // The other drawing keeps the blocks of earlier steps, so each one gets a new
                 // name: Site1, Site2 and so on.
                 name.Format(u"Site%d", ++sites);
                 EXPECT_EQ(to.attachXref(u"C:\\site.dwg", name, block), Quarn::eOk);
                 EXPECT_EQ(to.bindXref(block), Quarn::eOk);
             });
         }},
        {"wblock",
         [&] {
             OxDbDatabase* made = nullptr;
             EXPECT_EQ(drawing.wblock(made), Quarn::eOk);
             EXPECT_EQ(lostNodesIn(*made), u"") << "wblock";
             delete made;
         }},
    };
    runWalks(8, 60, [&](unsigned seed, int length) {
        random.seed(seed);
        undoMark(&drawing);
        // Holds the content after each step that can still be undone, oldest first. Between steps,
        // the last entry must equal the current drawing, or all later comparisons are off.
        std::vector<DrawingContent> states{contentOf(drawing)};
        for (int step = 0; step < length && !HasFailure(); ++step) {
            // Nine times out of ten an ordinary step is taken, otherwise one that copies the whole
            // drawing or parts of it.
            const auto& [name, change] = below(10) ? steps[below(std::size(steps))] : more[below(std::size(more))];
            if (tells) std::cerr << "== " << step << ' ' << name << '\n';
            // One step in eight runs in a transaction that is aborted. It must leave no trace, so
            // no state is added and the loop goes on directly.
            if (!below(8)) {
                OxTransactionManager& transactions = *drawing.transactionManager();
                transactions.startTransaction();
                change();
                transactions.abortTransaction();
                expectSame(contentOf(drawing), states.back(), "aborted");
                continue;
            }
            write(count)->setInt(kGeneralInt, step);  // so that there is always a step to undo
            change();
            undoMark(&drawing);
            states.push_back(contentOf(drawing));
            EXPECT_EQ(openObjectCount(&drawing), 0) << name;
            EXPECT_EQ(lostNodesIn(drawing), u"") << name;
            // Usually goes back one step, and in a quarter of the cases 0 to 7 steps. The limit
            // keeps the walk from undoing changes made before its first state: with three states
            // and a draw of 7, it goes back 2.
            const std::size_t back = std::min<std::size_t>(states.size() - 1, below(4) ? 1 : below(8));
            std::size_t at = states.size() - 1;
            for (std::size_t i = 0; i < back; ++i) {
                EXPECT_TRUE(undo(&drawing));
                expectSame(contentOf(drawing), states[--at], name);
            }
            if (!below(4)) {  // don't redo, but continue from this state
                // The next change makes the undone steps impossible to redo, so their states are
                // dropped. With five states and two steps undone, `at` is 2 and three states
                // remain.
                states.resize(at + 1);
                continue;
            }
            for (std::size_t i = 0; i < back; ++i) {
                EXPECT_TRUE(redo(&drawing));
                expectSame(contentOf(drawing), states[++at], name);
            }
        }
        if (HasFailure()) return;
        const auto again = savedAndRead();
        // Both sides are recorded with the file filer, so the comparison is limited to what is
        // written when a drawing is saved.
        expectSame(contentOf(*again, OxDbDwgFiler::kFileFiler), contentOf(drawing, OxDbDwgFiler::kFileFiler), "filed");
    });
}
