// Adds, renames, moves, changes and erases objects in random order. Undo, redo and aborted transactions must restore
// the name, the place and the value of each object. This must work even if other objects were created on demand in the
// meantime, or if memory runs out. The test covers the settings tree and the host's dictionaries.
//
// To run another sequence and print each step, set the variables `WALK_SEED=7 WALK_TELL=1`.

#include <iostream>
#include <map>
#include <optional>
#include <random>

#include "TreeTest.h"
#include "database/OxDbDictionary.h"
#include "database/OxTransactionManager.h"
#include "frame/base/VyreUndoDisabler.h"
#include "support/OnAllocation.h"
#include "support/RandomWalks.h"

namespace {

// What an owner holds under one name. Two lists are equal only if the order, the names, the ids
// and the values agree.
struct Entry {
    CString name;
    OxDbObjectId id;
    int value = 0;
    bool operator==(const Entry&) const = default;
};
using Entries = std::vector<Entry>;

// The last argument also opens erased objects, which the walk needs to bring them back.
SmartObject<VyreDbTreeNode> node(OxDbObjectId id) {
    return SmartObject<VyreDbTreeNode>(id, OxDb::kForWrite, true);
}

// The test runs once with the nodes of a settings tree and once with the entries of dictionaries. InTree and
// InDictionary contain the functions for these two cases.
struct InTree {
    static VyreAtom keyOf(const CString& name) { return VyreAtom::findOrCreate(name, VyreAttribute::kATOM); }
    static OxDbObjectId makeOwner(OxDbDatabase& drawing, const char16_t* name) {
        return add(VyreDbTreeNode::getRootNode(&drawing, true), name);
    }
    // Returns the owner's child with this name. If there is none, adds one.
    static OxDbObjectId add(OxDbObjectId owner, const CString& name) {
        return VyreDbTreeNode::addNode(owner, std::make_unique<VyreDbTreeNode>(keyOf(name)));
    }
    static void rename(OxDbObjectId, const Entry& entry, const CString& name) { setTreeNodeKey(entry.id, keyOf(name)); }
    static void move(OxDbObjectId from, const Entry& entry, OxDbObjectId to) {
        node(from)->moveChildTo(keyOf(entry.name), node(to).get());
    }
    static Entries entriesOf(OxDbObjectId owner) {
        Entries entries;
        KivULongList keys;
        node(owner)->getChildKeys(keys, false, {});
        for (const std::uint32_t key : keys) entries.push_back({VyreAtom(key).name(true), findChildByKey(owner, key)});
        // The owner's list and the key stored in the child itself must agree after every change.
        for (const Entry& entry : entries) EXPECT_EQ(getTreeNodeKey(entry.id), keyOf(entry.name));
        return entries;
    }
};

struct InDictionary {
    static SmartObject<OxDbDictionary> at(OxDbObjectId id) { return SmartObject<OxDbDictionary>(id, OxDb::kForWrite); }
    static OxDbObjectId makeOwner(OxDbDatabase& drawing, const char16_t* name) {
        OxDbObjectId id;
        NewObject made(std::make_unique<OxDbDictionary>());
        EXPECT_EQ(at(drawing.namedObjectsDictionaryId())->setAt(name, made.get(), id), Quarn::eOk);
        made.keep();
        return id;
    }
    static OxDbObjectId add(OxDbObjectId owner, const CString& name) {
        OxDbObjectId id;
        // The status for success is zero, so this returns the entry that already has the name.
        if (!at(owner)->getAt(name, id)) return id;
        NewObject made(std::make_unique<VyreDbTreeNode>());
        EXPECT_EQ(at(owner)->setAt(name, made.get(), id), Quarn::eOk);
        made.keep();
        return id;
    }
    static void rename(OxDbObjectId owner, const Entry& entry, const CString& name) {
        at(owner)->rename(entry.name, name);
    }
    static void move(OxDbObjectId, const Entry& entry, OxDbObjectId to) {
        OxDbObjectId id;
        // A name that is taken in the target stops the move, as setAt would replace the entry
        // there. This also covers a move to the same owner.
        if (!at(to)->getAt(entry.name, id)) return;
        EXPECT_EQ(at(to)->setAt(entry.name, node(entry.id).get(), id), Quarn::eOk);
    }
    static Entries entriesOf(OxDbObjectId owner) {
        Entries entries;
        for (const auto& entry : at(owner)->entries()) entries.push_back({entry.name, entry.id});
        return entries;
    }
};

// Compares the drawing with snapshots taken after each undo step. Which changes take effect isn't
// checked by itself: a rename or move may be refused, and the snapshot records whatever came out.
// Nodes made on demand stay outside the snapshots.
template <class Names>
class NamesWalk {
public:
    explicit NamesWalk(unsigned seed) : random_(seed) {}

    void run(int length) {
        const std::pair<const char*, std::function<void()>> changes[] = {
            {"add", [&] { all_.insert(Names::add(anyOwner(), anyName())); }},
            {"rename", [&] { withAny([&](auto owner, auto& entry) { Names::rename(owner, entry, anyName()); }); }},
            {"move", [&] { withAny([&](auto owner, auto& entry) { Names::move(owner, entry, anyOwner()); }); }},
            {"value", [&] { withAny([&](auto, auto& entry) { node(entry.id)->setInt(kGeneralInt, below(100)); }); }},
            {"erase", [&] { withAny([&](auto, auto& entry) { node(entry.id)->erase(); }); }},
            {"unerase",
             [&] {
                 // An id without a class has no object that could be brought back. Nodes made on
                 // demand are left out, as in every other change to a chosen entry.
                 Entries erased;
                 for (const OxDbObjectId id : all_)
                     if (id.isErased() && id.objectClass() && !onDemand_.contains(id)) erased.push_back({{}, id});
                 if (!erased.empty()) node(erased[below(erased.size())].id)->erase(false);
             }},
            {"save the owner for undo",
             [&] { SmartObject<OxDbObject>(anyOwner(), OxDb::kForWrite)->assertWriteEnabled(); }},
        };
        const auto change = [&] {
            for (int count = 1 + below(3); count--;) {
                const auto& [name, call] = changes[below(std::size(changes))];
                call();
                tell(name);
            }
        };
        // Separates the creation of the two owners from the first step, so that undo doesn't
        // remove them.
        undoMark(&drawing_);
        std::vector<std::vector<Entries>> states{state()};
        // At the start of each round, states.back() is the present state of the drawing. The walk
        // stops after a failure, since later comparisons would build on a wrong state.
        for (int step = 0; step < length && !testing::Test::HasFailure(); ++step) {
            if (!below(6)) {
                OxTransactionManager& transactions = *drawing_.transactionManager();
                transactions.startTransaction();
                change();
                // The node is made inside the transaction that is about to be aborted, so the
                // abort meets a node that was added without undo.
                makeOnDemand();
                transactions.abortTransaction();
                check(states.back(), "aborted");
                continue;
            }
            const std::size_t before = drawing_.undoLog().position();
            change();
            undoMark(&drawing_);
            // A change can have no effect, such as adding a name that exists. Then there is no
            // step to undo, and another snapshot would put states out of step with the undo log.
            if (drawing_.undoLog().position() != before) states.push_back(state());
            check(states.back(), "changed");
            makeOnDemand();
            // With 4 states, at is 3. If back is 2, undo must lead to states 2 and 1, and redo to
            // 2 and 3 again.
            std::size_t at = states.size() - 1, back = std::min<std::size_t>(at, below(6));
            for (std::size_t i = 0; i < back; ++i, makeOnDemand()) {
                replay(undo);
                check(states[--at], "undone");
            }
            if (!below(3)) {  // don't redo, but continue from this state
                // The next change discards the steps that could be redone, so their snapshots go
                // too.
                states.resize(at + 1);
                continue;
            }
            for (std::size_t i = 0; i < back; ++i, makeOnDemand()) {
                replay(redo);
                check(states[++at], "redone");
            }
        }
    }

private:
    // Returns 0 to limit - 1. The limit must not be 0, hence the tests for an empty list in the
    // callers.
    int below(std::size_t limit) { return static_cast<int>(random_() % limit); }
    OxDbObjectId anyOwner() { return owners_[below(2)]; }
    CString anyName() { return CString(u"ABC"[below(3)]); }
    template <class Change>
    void withAny(Change&& change) {
        const OxDbObjectId owner = anyOwner();
        if (const Entries entries = recorded(owner); !entries.empty()) change(owner, entries[below(entries.size())]);
    }
    // Undoes or redoes a step. Usually, lets memory allocations fail during the first attempts: either a single
    // allocation, or all allocations after a certain one.
    void replay(bool (*way)(OxDbDatabase*)) {
        bool isDone = false;
        for (int tries = below(4); tries-- && !isDone;) {
            const FailingAllocation failing{.call = 1 + below(60), .failsAfterwards = below(2) == 1};
            // If the attempt fails, isDone stays false and the same step is tried again. A failed
            // attempt must therefore leave the drawing ready for a repetition.
            runWithFailingAllocation(failing, [&] { isDone = way(&drawing_); });
        }
        // Calls the function again only if no attempt has succeeded, as it would otherwise undo or
        // redo one step too many.
        EXPECT_TRUE(isDone || way(&drawing_));
    }
    // In half of all calls, adds a node without an undo step, as happens when settings are created on demand.
    void makeOnDemand() {
        if (!below(2)) return;
        const VyreUndoDisabler undisturbed(&drawing_);
        // An id that was already known belongs to the recorded nodes or is listed already, and
        // keeps its place.
        if (const OxDbObjectId id = Names::add(anyOwner(), anyName()); all_.insert(id).second) onDemand_.insert(id);
        tell("on demand");
    }

    Entries recorded(OxDbObjectId owner) {
        Entries entries = Names::entriesOf(owner);
        std::erase_if(entries, [&](const Entry& entry) { return onDemand_.contains(entry.id); });
        for (Entry& entry : entries) entry.value = node(entry.id)->getInt(kGeneralInt);
        return entries;
    }
    std::vector<Entries> state() { return {recorded(owners_[0]), recorded(owners_[1])}; }
    void check(const std::vector<Entries>& expected, const char* what) {
        tell(what);
        EXPECT_TRUE(state() == expected) << what;
        std::map<OxDbObjectId, int> names;
        // Counts an entry only in the owner that the object itself names as its owner.
        for (const OxDbObjectId owner : owners_)
            for (const Entry& entry : Names::entriesOf(owner)) names[entry.id] += node(entry.id)->ownerId() == owner;
        // A live object must have exactly one name. Erased objects and ids without a class must
        // have none.
        for (const OxDbObjectId id : all_)
            EXPECT_EQ(names[id], id.objectClass() && !id.isErased()) << what << ": names of " << id.handle().value();
    }
    void tell(const char* what) {
        // Any value switches the output on, even 0.
        if (!std::getenv("WALK_TELL")) return;
        std::cerr << what << ':';
        for (const OxDbObjectId owner : owners_) {
            for (const Entry& entry : Names::entriesOf(owner))
                std::cerr << ' ' << testing::PrintToString(entry.name) << entry.id.handle().value();
            std::cerr << (owner == owners_[0] ? " |" : "\n");
        }
    }

    std::mt19937 random_;
    OxDbDatabase drawing_{true, true};
    // Must be declared after drawing_, because members are initialized in this order and the
    // owners are made in that drawing.
    const OxDbObjectId owners_[2] = {Names::makeOwner(drawing_, u"First"), Names::makeOwner(drawing_, u"Second")};
    std::set<OxDbObjectId> all_, onDemand_;
};

template <class Names>
void walk() {
    // Each seed gets a new NamesWalk and thus a new drawing.
    runWalks(100, 40, [](unsigned seed, int length) { NamesWalk<Names>(seed).run(length); });
}

}  // namespace

TEST(NamesWalk, UndoRestoresNamesInTheTree) {
    walk<InTree>();
}
TEST(NamesWalk, UndoRestoresNamesInDictionaries) {
    walk<InDictionary>();
}
