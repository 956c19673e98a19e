/*
 * Checks how nodes of the settings tree are added, looked up, renamed, moved, copied, merged and
 * erased. The tests start from the emptied tree of the fixture, change it below `root`, and mostly
 * compare `childrenOf`, whose single string shows both which children are listed and their order.
 * Two ideas recur: an erased child stays listed under its key and can block it, and a parent
 * either owns a child or merely refers to it. Refused operations are tested as closely as
 * successful ones, because they must leave both nodes as they were.
 */
#include "TreeTest.h"
#include "dbobject/VyreDbEntity.h"
#include "filers/DwgIdCollector.h"
#include "formats/Xml.h"
#include "machine/Desktop.h"
#include "machine/Machine.h"
#include "settings/tree/VyreDbXTreeNode.h"

TEST_F(TreeTest, ChildrenAreFoundByKey) {
    const OxDbObjectId first = addNode(u"First"), second = addNode(u"Second");
    EXPECT_EQ(childrenOf(root), u"First Second");
    EXPECT_EQ(findChildByKey(root, key(u"Second")), second);
    EXPECT_EQ(getTreeParentId(first), root);
    EXPECT_EQ(getTreeNodeKey(first), key(u"First"));
    EXPECT_TRUE(addNode(u"First").isNull()) << "the key is taken";

    // Erasing does not remove the entry from the parent. The erased node can still be asked for
    // its key, and the parent lists it when erased children are included.
    erase(first);
    EXPECT_EQ(getTreeNodeKey(first), key(u"First"));
    EXPECT_EQ(childrenOf(root), u"Second");
    EXPECT_EQ(childrenOf(root, true), u"First Second");
    EXPECT_FALSE(hasChildWithKey(root, key(u"First")));
    EXPECT_TRUE(hasChildWithKey(root, key(u"First"), true));
    EXPECT_FALSE(read(root)->isValidName(u"First"));
    EXPECT_TRUE(addNode(u"First").isNull()) << "an erased child keeps its key";
    // Unlike the fixture's `addNode`, this function accepts a key held only by an erased child.
    // The new node goes to the end of the list, hence "Second First". If a living child has the
    // key, as in the next call, the id of that child is returned instead.
    const OxDbObjectId again = VyreDbTreeNode::addNode(root, std::make_unique<VyreDbTreeNode>(key(u"First")));
    EXPECT_EQ(childrenOf(root), u"Second First");
    EXPECT_EQ(VyreDbTreeNode::addNode(root, std::make_unique<VyreDbTreeNode>(key(u"First"))), again);
    // The third argument allows opening an erased object. Bringing `first` back fails as long as
    // `again` lives under the same key, and succeeds once `again` is erased too.
    const auto bringBack = [&] { return SmartObject<VyreDbTreeNode>(first, OxDb::kForWrite, true)->erase(false); };
    EXPECT_EQ(bringBack(), Quarn::eDuplicateKey);
    erase(again);
    EXPECT_EQ(bringBack(), Quarn::eOk);
    EXPECT_EQ(findChildByKey(root, key(u"First")), first);
    removeChildByKey(root, key(u"First"));

    EXPECT_TRUE(removeChildByKey(root, key(u"Second")));
    EXPECT_FALSE(removeChildByKey(root, key(u"Second")));
    // Removing a child by its key only takes the entry out of the parent. The node itself is not
    // erased.
    EXPECT_FALSE(second.isErased());
}

TEST_F(TreeTest, ChangingAKeyRenamesTheEntryInTheParent) {
    const OxDbObjectId first = addNode(u"First");
    addNode(u"Second");
    EXPECT_EQ(setTreeNodeKey(first, key(u"Second")), 0) << "the key is taken";
    EXPECT_EQ(getTreeNodeKey(first), key(u"First"));
    // Setting the name attribute is a second way to rename a node. The entry in the parent must
    // follow and keep its position, so "Changed" is still listed before "Second".
    EXPECT_EQ(write(first)->setAtom(kGeneralName, key(u"Changed")), Quarn::eOk);
    EXPECT_EQ(childrenOf(root), u"Changed Second");
    EXPECT_EQ(findChildByKey(root, key(u"Changed")), first);

    // Erase a node and add another one with the same name. If the erased node is then renamed, the new node must keep
    // its name.
    erase(first);
    const OxDbObjectId successor = VyreDbTreeNode::addNode(root, std::make_unique<VyreDbTreeNode>(key(u"Changed")));
    EXPECT_TRUE(setTreeNodeKey(first, key(u"Again")));
    EXPECT_EQ(findChildByKey(root, key(u"Changed")), successor);
}

TEST_F(TreeTest, EntitiesAreChildrenButAreNotOwnedByTheTree) {
    const OxDbObjectId entity = add(new VyreDbEntity), node = add(new VyreDbTreeNode(key(u"Loose")));
    EXPECT_TRUE(addChildReferenceEx(root, entity, key(u"Entity"), true));
    EXPECT_FALSE(addChildReferenceEx(root, node, key(u"Entity"), true));
    // No key is passed here, so the node is listed under its own key, "Loose". It was refused as
    // "Entity" just before because that key is taken.
    EXPECT_TRUE(addChildReference(root, node, true));
    // The entity was added before the node but is listed after it, so the order reflects ownership
    // and not the time of adding.
    EXPECT_EQ(childrenOf(root), u"Loose Entity") << "owned children come first";
    EXPECT_EQ(getTreeOwnerId(node), root);
    EXPECT_TRUE(getTreeOwnerId(entity).isNull());
    // An entity can be a child but has no children of its own, so there is nothing to remove and
    // the result is false.
    EXPECT_FALSE(removeChildByKey(entity, key(u"Any")));
    EXPECT_TRUE(addChildReference(root, add(new VyreDbTreeNode), true)) << "a child may have no key";
}

// --- traversal ---

TEST_F(TreeTest, SearchesEndEvenIfReferencesFormARing) {
    // Builds the chain A, B, C below the root, with D beside A. The two references from C then
    // close one ring to A and another to the root.
    const OxDbObjectId a = addNode(u"A"), b = addNode(a, u"B"), c = addNode(b, u"C"), d = addNode(u"D");
    EXPECT_TRUE(addChildReferenceEx(c, a, key(u"Back"), true));
    EXPECT_TRUE(addChildReferenceEx(c, root, key(u"Top"), true));
    VyreDbTreeOidList ids;
    EXPECT_EQ(getAllDescendants(root, ids), 1);
    // Each node is listed once, in depth-first order: the whole branch of A comes before D. The
    // root is left out although C refers to it.
    EXPECT_EQ(ids, (VyreDbTreeOidList{a, b, c, d}));
    // Nothing is compared for these three calls. They pass by returning, since a walk that
    // followed the rings blindly would not end.
    read(root)->flushDescendantUpdates();
    read(root)->touchChildren();
    write(root)->recordSubtreeForPartialUndo();

    VyreAttribute descendants(kGeneralDescendents);
    EXPECT_TRUE(read(a)->getAttribute(descendants));
    // From A the walk reaches B and C, then the root through the reference "Top", and D from
    // there. That makes four without A itself.
    EXPECT_EQ(descendants.value<KivULongPtrList*>()->get_count(), 4u);
    ids.removeIds({b, d});
    EXPECT_EQ(ids, (VyreDbTreeOidList{a, c}));
}

// --- names, copies and moves ---

TEST_F(TreeTest, TakenNamesGetNumbers) {
    const OxDbObjectId a = addNode(u"A");
    // Takes the first name with a dot, so `makeUniqueChildName` has to answer "A.2" further down.
    // `getUniqueChildKey` separates the number with " - " and is not affected.
    addNode(u"A.1");
    VyreAtom wanted = key(u"B");
    read(root)->getUniqueChildKey(wanted);
    EXPECT_EQ(wanted, key(u"B"));
    // Asking the parent for a child key and asking `a` for a sibling key must give the same
    // answer, as both look at the children of the root. Each round then adds the node, which
    // forces the next number in the following round.
    for (const char16_t* const expected : {u"A - 1", u"A - 2"}) {
        wanted = key(u"A");
        read(root)->getUniqueChildKey(wanted);
        EXPECT_EQ(CString(wanted.name(true)), expected);
        wanted = key(u"A");
        read(a)->getUniqueSiblingKey(wanted);
        EXPECT_EQ(CString(wanted.name(true)), expected);
        addNode(expected);
    }
    EXPECT_EQ(CString(read(a)->makeUniqueChildName(u"", root, u"A").name(true)), u"A.2");
    // With true as its second argument, the call doesn't just return the name but also renames the
    // node.
    EXPECT_EQ(write(a)->resolveNameText(u"New", true), u"New");
    EXPECT_EQ(getTreeNodeKey(a), key(u"New"));
}

TEST_F(TreeTest, AllContentsOfANodeCanBeMovedToAnother) {
    const OxDbObjectId from = addNode(u"From"), to = addNode(u"To"), parent = addNode(u"Parent");
    const OxDbObjectId child = addNode(from, u"Child"), erased = addNode(from, u"Erased");
    addNode(parent, u"Own");
    write(from)->setDouble(kGeneralDouble, 2);
    erase(erased);
    undoMark(&drawing);
    // Records the node so that the two refused transfers can be shown to have changed nothing in
    // it.
    const DwgRecord before = recordOf(from);
    EXPECT_FALSE(write(from)->transferContentsTo(nullptr));
    EXPECT_FALSE(write(from)->transferContentsTo(write(parent).get())) << "the target has a child";
    EXPECT_EQ(recordOf(from), before);

    EXPECT_TRUE(write(from)->transferContentsTo(write(to).get()));
    undoMark(&drawing);
    erase(from);
    EXPECT_EQ(childrenOf(to), u"Child");
    EXPECT_EQ(read(child)->getParentId(), to);
    EXPECT_EQ(read(to)->getDouble(kGeneralDouble), 2);
    // The erased child was handed over along with the living one. Brought back after `from` is
    // gone, it must therefore appear in `to`.
    SmartObject<VyreDbTreeNode>(erased, OxDb::kForWrite, true)->erase(false);
    EXPECT_EQ(childrenOf(to), u"Child Erased");
}

TEST_F(TreeTest, CopyingFieldsKeepsTheTargetsNameAndChildren) {
    const OxDbObjectId from = addNode(u"From"), to = addNode(u"To");
    addNode(from, u"Theirs");
    addNode(to, u"Own");
    write(from)->setDouble(kGeneralDouble, 2);
    // Only values such as the double are taken over. If the key were copied too, the root would
    // have two children named "From".
    EXPECT_EQ(write(to)->copyFrom(read(from).get()), Quarn::eOk);
    EXPECT_EQ(read(to)->getDouble(kGeneralDouble), 2);
    EXPECT_EQ(childrenOf(root), u"From To");
    EXPECT_EQ(childrenOf(to), u"Own");
    EXPECT_EQ(getTreeNodeKey(to), key(u"To"));
}

TEST_F(TreeTest, NodesCanBeCopiedAsAChildOrASibling) {
    const OxDbObjectId node = addNode(u"Node");
    addNode(node, u"Child");
    write(node)->setDouble(kGeneralDouble, 2);

    // With false, the copy gets neither the values nor the children of its source. "Child" is
    // already taken below the node, so the copy becomes "Child - 1".
    const OxDbObjectId child = write(node)->copyAsChild(key(u"Child"), false);
    EXPECT_EQ(childrenOf(node), u"Child Child - 1");
    EXPECT_FALSE(read(child)->hasAttribute(kGeneralDouble));
    const OxDbObjectId sibling = write(node)->copyAsSibling(key(u"Node"), true);
    EXPECT_EQ(childrenOf(root), u"Node Node - 1");
    EXPECT_EQ(childrenOf(sibling), u"Child Child - 1");
    // Collects the ids that the copy files as owned. Both lists must be empty, because the copy
    // lists the same children as its source and an object can have only one owner.
    DwgIdCollector filed(OxDbDwgFiler::kPurgeFiler, &drawing);
    read(sibling)->dwgOutFields(&filed);
    EXPECT_TRUE(filed.softOwnershipIds.empty() && filed.hardOwnershipIds.empty())
        << "the children still belong to the source";
    EXPECT_EQ(read(sibling)->getDouble(kGeneralDouble), 2);

    // The search for an unused numbered name ignores erased children. But an erased child is still listed under its
    // name, so the copy can't be added under this name.
    erase(child);
    EXPECT_TRUE(write(node)->copyAsChild(key(u"Child"), false).isNull());
}

TEST_F(TreeTest, ChildrenMoveOnlyIfTheTargetDoesNotUseTheirKey) {
    const OxDbObjectId from = addNode(u"From"), to = addNode(u"To");
    const OxDbObjectId a = addNode(from, u"A"), b = addNode(from, u"B"), taken = addNode(to, u"B");
    erase(taken);
    // The target stays open until the end of the test, so `childrenOf(to)` below must already see
    // the changes made through this pointer.
    const auto target = write(to);
    EXPECT_TRUE(write(from)->moveChildTo(key(u"A"), target.get()));
    EXPECT_EQ(getTreeOwnerId(a), to);
    EXPECT_FALSE(write(from)->moveChildTo(key(u"B"), target.get())) << "an erased child has the key";
    EXPECT_FALSE(write(from)->moveChildTo(key(u"B"), nullptr));
    EXPECT_EQ(childrenOf(from), u"B") << "the child must not be lost";
    EXPECT_EQ(getTreeOwnerId(b), from);
    addNode(from, u"C");
    // `from` now holds B and C. B stays because the erased child in `to` has its key, so just one
    // child is moved and counted.
    EXPECT_EQ(write(from)->moveAllChildrenTo(target.get()), 1u);
    EXPECT_EQ(childrenOf(to), u"A C");
}

// A node that counts its children. For this, it overrides functions of its base class, as classes of other modules may
// do.
struct Counting : VyreDbTreeNode {
    using VyreDbTreeNode::VyreDbTreeNode;
    // Adds the result of the base class to the count, which works because that result is 1 for an
    // added child and 0 for a refused one.
    int addChild(OxDbObjectId id, bool fromObject, VyreAtom key, Ownership ownership, OxDbObject* open) override {
        const int isAdded = VyreDbTreeNode::addChild(id, fromObject, key, ownership, open);
        count += isAdded;
        return isAdded;
    }
    // Can misbehave in two ways. For the key `kept` it refuses without calling the base class, so
    // the child stays. With `reportsRemoval` off, the child is removed and the count drops, but
    // the caller is told that nothing happened.
    bool removeChildByKey(VyreAtom key) override {
        if (key == kept) return false;
        const bool isRemoved = VyreDbTreeNode::removeChildByKey(key);
        count -= isRemoved;
        return isRemoved && reportsRemoval;
    }
    int count = 0;
    VyreAtom kept;
    bool reportsRemoval = true;
};

TEST_F(TreeTest, OverridesAreCalledForEachChildAddedOrRemoved) {
    // Hides the `add` that other tests use for loose objects. This one creates a counting node
    // below the given parent.
    const auto add = [&](OxDbObjectId parent) {
        return VyreDbTreeNode::addNewChildById(parent, std::make_unique<Counting>(key(u"Node")));
    };
    const OxDbObjectId from = add(root), to = add(addNode(u"Other"));
    for (const char16_t* const name : {u"A", u"B", u"C"}) addNode(from, name);
    // The cast is to a reference, so it throws if the node is not a `Counting`, rather than
    // yielding a null pointer.
    const auto countOf = [](OxDbObjectId id) { return dynamic_cast<const Counting&>(*read(id)).count; };
    EXPECT_TRUE(write(from)->moveChildTo(key(u"A"), write(to).get()));
    EXPECT_EQ(countOf(from), 2);
    // `from` starts with three children and has given A away. Merging moves B and C as well, so
    // the counts go from 2 and 1 to 0 and 3, which shows that the overrides ran for each child.
    EXPECT_TRUE(write(to)->mergeChildrenFrom(from));
    EXPECT_EQ(countOf(from), 0);
    EXPECT_EQ(countOf(to), 3);

    // The source now refuses to release B. The move must fail, and the target must end with a
    // count of 0, without a leftover entry for B.
    dynamic_cast<Counting&>(*write(to)).kept = key(u"B");
    EXPECT_FALSE(write(to)->moveChildTo(key(u"B"), write(from).get()));
    EXPECT_EQ(countOf(from), 0);
    EXPECT_EQ(childrenOf(to), u"A B C");
    EXPECT_EQ(read(findChildByKey(to, key(u"B")))->ownerId(), to);

    // Now the target refuses to give up B as well. Had the move already added B there, it could
    // not take it back through the override, yet B must still not remain in both nodes.
    dynamic_cast<Counting&>(*write(from)).kept = key(u"B");
    EXPECT_FALSE(write(to)->moveChildTo(key(u"B"), write(from).get()));
    EXPECT_EQ(childrenOf(from), u"") << "the child must not be in both nodes";
    // C really leaves the source here, although the override reports false. If the move trusted
    // that report and took C back from the target, C would be in neither node.
    dynamic_cast<Counting&>(*write(to)).reportsRemoval = false;
    EXPECT_TRUE(write(to)->moveChildTo(key(u"C"), write(from).get()));
    EXPECT_EQ(childrenOf(from), u"C") << "the child must not be lost";
}

TEST_F(TreeTest, TheKeyOfAChildInAClosedDrawingCanBeUsedAgain) {
    const OxDbObjectId parent = addNode(u"Parent"), child = addNode(u"Child");
    // Adds an entry under the fixed key "Child" that refers to the object without owning it. The
    // result is 1 if the entry was added and 0 if the key is taken.
    const auto refer = [&](OxDbObjectId id) {
        return write(parent)->addChildEntry(id, false, key(u"Child"), VyreITreeoidObject::Ownership::Referenced);
    };
    {
        // This drawing is destroyed at the end of the block, while `parent` still has an entry for
        // its root node. Until then the entry blocks the key; afterwards it must not.
        OxDbDatabase other(true, true);
        EXPECT_EQ(refer(VyreDbTreeNode::getRootNode(&other, true)), 1);
        EXPECT_EQ(refer(child), 0);
    }
    EXPECT_EQ(refer(child), 1);
    EXPECT_EQ(findChildByKey(parent, key(u"Child")), child);
}

TEST_F(TreeTest, ANodeCannotBecomeAChildOfItsDescendants) {
    // `inner` has the same key as `node`, its ancestor. The merge below needs this, as nodes with
    // different keys are not merged.
    const OxDbObjectId node = addNode(u"Node"), child = addNode(node, u"Child"), inner = addNode(child, u"Node");
    // If `node` moved into `inner`, the three nodes would own each other in a ring and could no
    // longer be reached from the root. Moving it into itself, as in the next call, has the same
    // effect.
    EXPECT_FALSE(write(root)->moveChildTo(key(u"Node"), write(inner).get()));
    EXPECT_FALSE(write(root)->moveChildTo(key(u"Node"), write(node).get()));
    EXPECT_FALSE(write(node)->transferContentsTo(write(inner).get()));
    EXPECT_EQ(getTreeOwnerId(node), root);
    // The merge is accepted because the keys match, but `child` contains `inner` and can't move
    // into it. All three lists therefore stay as they were, the last one being empty.
    EXPECT_TRUE(write(inner)->mergeChildrenFrom(node));
    EXPECT_EQ(childrenOf(root) + u"; " + childrenOf(node) + u"; " + childrenOf(inner), u"Node; Child; ");

    const OxDbObjectId loose = add(new VyreDbTreeNode(key(u"Loose"))), below = addNode(loose, u"Below");
    // The rule also holds for nodes that are not attached to the root.
    EXPECT_FALSE(addChildReference(below, loose, true));
    EXPECT_TRUE(addChildReferenceEx(inner, node, key(u"Back"), true)) << "references may form a ring";
}

TEST_F(TreeTest, NodesWithTheSameKeyAreMerged) {
    const OxDbObjectId one = addNode(u"One"), other = addNode(u"Other");
    const OxDbObjectId into = addNode(one, u"Node"), from = addNode(other, u"Node");
    const OxDbObjectId both = addNode(into, u"Both"), bothToo = addNode(from, u"Both");
    addNode(both, u"A"), addNode(bothToo, u"A"), addNode(bothToo, u"B"), addNode(from, u"C");
    // Leaves an erased D in the target, so that the living D of the source finds its key taken.
    erase(addNode(into, u"D")), addNode(from, u"D");
    // Both branches get a reference back to their top, so a merge that followed these references
    // would never end.
    EXPECT_TRUE(addChildReferenceEx(both, into, key(u"Back"), true));
    EXPECT_TRUE(addChildReferenceEx(bothToo, from, key(u"Back"), true));

    EXPECT_FALSE(write(one)->mergeChildrenFrom(other)) << "the keys differ";
    // Both nodes have a child "Both", so these two are merged in turn: B moves over, while A and
    // "Back" already exist in the target. C moves directly, and D is blocked by the erased D.
    EXPECT_TRUE(write(into)->mergeChildrenFrom(from));
    EXPECT_EQ(childrenOf(into), u"Both C");
    EXPECT_EQ(childrenOf(both), u"A B Back");
    EXPECT_EQ(childrenOf(from), u"Both D") << "children whose key is taken are kept";
}

// --- the current child ---

TEST_F(TreeTest, XTreeNodesHaveACurrentChild) {
    const OxDbObjectId styles = addNode<VyreDbXTreeNode>(root, u"Styles");
    EXPECT_TRUE(getDefaultChildId(styles, true).isNull());
    const OxDbObjectId a = addNode(styles, u"A"), b = addNode(styles, u"B");
    // With false, only a choice made earlier is reported. With true, the first child is chosen if
    // there is none, and remembered for later calls.
    EXPECT_TRUE(getDefaultChildId(styles, false).isNull());
    EXPECT_EQ(getDefaultChildId(styles, true), a);
    EXPECT_EQ(getDefaultChildId(styles, false), a) << "remembered";
    EXPECT_TRUE(setDefaultChildId(styles, b));
    const auto again = savedAndRead();
    EXPECT_EQ(getDefaultChildId(in(*again, styles), false), in(*again, b));

    // Switching the current child off hides it but does not forget it: asking with true still
    // gives `b`, not the first child.
    EXPECT_TRUE(setUseDefaultChild(styles, false));
    EXPECT_TRUE(getDefaultChildId(styles, false).isNull());
    EXPECT_EQ(getDefaultChildId(styles, true), b);
    erase(b);
    // The remembered child is erased, so the first one left takes its place.
    EXPECT_EQ(getDefaultChildId(styles, true), a);
    EXPECT_FALSE(usesDefaultChild(root) || setUseDefaultChild(root, true)) << "a plain node";
}

TEST_F(TreeTest, CopiesDontUseTheCurrentChildOfTheirSource) {
    const OxDbObjectId source = addNode<VyreDbXTreeNode>(root, u"A"), other = addNode<VyreDbXTreeNode>(root, u"B");
    const OxDbObjectId child = addNode(source, u"Child"), own = addNode(other, u"Child");
    setDefaultChildId(source, child);
    setDefaultChildId(other, own);
    // This copy has no children, so even a call that may choose one finds nothing. Keeping the
    // choice of the source would point to a child of another node.
    EXPECT_TRUE(getDefaultChildId(write(source)->copyAsSibling(key(u"C"), false), true).isNull());
    EXPECT_EQ(getDefaultChildId(write(source)->copyAsSibling(key(u"D"), true), true), child)
        << "it has the same children";
    // The target keeps its own children when fields are copied, so it must also keep its own
    // current child, although both children are named "Child".
    EXPECT_EQ(write(other)->copyFrom(read(source).get()), Quarn::eOk);
    EXPECT_EQ(getDefaultChildId(other, true), own);

    // A dialog may change a copy of a node and then copy it back.
    const OxDbObjectId chosen = addNode(other, u"Chosen");
    const std::unique_ptr<VyreDbXTreeNode> edited(VyreDbXTreeNode::cast(read(other)->clone()));
    edited->setDefaultChildId(chosen);
    // This time the choice is taken over, because `chosen` is a child of `other` itself.
    EXPECT_EQ(write(other)->copyFrom(edited.get()), Quarn::eOk);
    EXPECT_EQ(getDefaultChildId(other, true), chosen);
}

TEST_F(TreeTest, NumbersOfErasedChildrenAreUsedAgain) {
    // Only asks for the next unused name and adds nothing, so repeated calls give the same answer
    // while the tree is unchanged.
    const auto next = [&] {
        VyreAtom name = key(u"A");
        read(root)->getUniqueChildKey(name);
        return CString(name.name(true));
    };
    addNode(u"A");
    OxDbObjectId second;
    for (const char16_t* const name : {u"A - 1", u"A - 2", u"A - 3"}) {
        EXPECT_EQ(next(), name);
        const OxDbObjectId id = addNode(name);
        // Picks the node "A - 2": it is the one after whose addition the next unused name is "A -
        // 3".
        if (second.isNull() && next() == u"A - 3") second = id;
    }
    EXPECT_EQ(next(), u"A - 4");
    undoMark(&drawing);
    // The lowest unused number is chosen, so the gap at 2 is filled before 4. Undoing the erase
    // closes the gap again.
    erase(second);
    EXPECT_EQ(next(), u"A - 2");
    undo(&drawing);
    EXPECT_EQ(next(), u"A - 4");
    removeChildByKey(root, key(u"A - 3"));
    EXPECT_EQ(next(), u"A - 3");

    // `root` refers to these two objects without owning them. When they are erased, the numbers in their names must
    // become available again.
    const OxDbObjectId entity = add(new VyreDbEntity), node = addNode(addNode(u"B"), u"Node");
    EXPECT_TRUE(addChildReferenceEx(root, entity, key(u"A - 3"), true));
    EXPECT_TRUE(addChildReferenceEx(root, node, key(u"A - 4"), true));
    EXPECT_EQ(next(), u"A - 5");
    erase(node);
    EXPECT_EQ(next(), u"A - 4");
    // The fixture's `erase` opens objects as tree nodes, which this entity is not, so it is opened
    // by its base class.
    SmartObject<OxDbObject>(entity, OxDb::kForWrite)->erase();
    EXPECT_EQ(next(), u"A - 3");
}

TEST_F(TreeTest, TheTreeCanBeWrittenAsXml) {
    const OxDbObjectId node = addNode(u"Node"), entity = add(new VyreDbEntity);
    write(node)->setDouble(kGeneralDouble, 2);
    addChildReferenceEx(node, entity, key(u"Entity"), true);
    // A reference back to the root makes a ring, which the output has to cut off to stay finite.
    addChildReferenceEx(node, root, key(u"Back"), true);
    Desktop& desktop = Machine::current().desktop;
    // Forgets programs started earlier, so that the only entry afterwards comes from the dump. Its
    // first argument is the path of the written document.
    desktop.started.clear();
    read(root)->dumpToXml();
    ASSERT_EQ(desktop.started.size(), 1u);
    XmlDocument document = XmlDocument::create();
    ASSERT_TRUE(document.load(desktop.started[0].arguments.at(0)));
    EXPECT_EQ(readXmlText(document.rootElement(), u"global_name"), u"root");
    const XmlNode written = document.selectSingleNode(u"//VyreDbTreeNode[@global_name='Node']");
    EXPECT_EQ(readXmlText(written, u"handle"), node.handle().text());
    EXPECT_EQ(readXmlText(written, u"num_children"), u"2");
    const XmlNode value = written.selectSingleNode(u"Attributes/Attribute[@type='kDOUBLE']");
    EXPECT_EQ(readXmlText(value, u"id"), CString(VyreAtom(kGeneralDouble).name(true)));
    // The entity is listed under the key "Entity", but the output doesn't use that key as its
    // name.
    EXPECT_EQ(readXmlText(written.selectSingleNode(u"VyreDbEntity"), u"global_name"), u"noname");
}
