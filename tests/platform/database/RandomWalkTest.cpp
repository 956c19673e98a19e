/*
 * Changes a drawing at random and keeps a model of maps in step with it. A step of the walk either
 * makes a change in both, sets an undo mark, or calls undo or redo. `done_` is the stack of former
 * model states, whose last element is the state at the last mark, and `undone_` contains those
 * that redo can bring back. After each step, the test reads the drawing with `content` and
 * compares it with `expected`. The random numbers depend only on the seed, so a failing walk can
 * be repeated.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <random>

#include "NoticeRecorder.h"
#include "database/ObjectFields.h"
#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbDictionary.h"
#include "database/OxDbEntity.h"
#include "database/OxDbIdMapping.h"
#include "database/OxTransactionManager.h"
#include "filers/DwgIdCollector.h"
#include "machine/TestMachine.h"
#include "runtime/HostRuntime.h"
#include "support/RandomWalks.h"

using namespace Quarn;
using OxDb::kForRead;
using OxDb::kForWrite;

// Compares a drawing with a simple model that consists of maps. Thousands of random changes are made, undone, redone,
// aborted and copied. After each of them, the whole drawing must be equal to the model.
namespace {

class Node : public OxDbEntity {
public:
    OXRX_DECLARE_MEMBERS(Node);
    OXDB_FIELD(std::int32_t, number, setNumber, 0);
    // Refers to another node, so that copying has to translate ids between objects and not just
    // plain values.
    OXDB_FIELD(OxDbHardPointerId, partner, setPartner);
    OXDB_FILED_FIELDS;
};
OXRX_DEFINE_MEMBERS(Node)
OXDB_DEFINE_FILING(Node, OxDbEntity, record(number_), record(partner_))
const HostClasses classes{{u"Node", u"OxDbEntity", oxrxCreate<Node>, u"NODE"}};

// The defaults must be those of a new `Node`, because the model adds new nodes without setting any
// field.
struct Plain {
    std::int32_t number = 0;
    OxDbObjectId partner;
    bool isErased = false;
    bool operator==(const Plain&) const = default;
};

// Dictionaries and blocks contain their nodes in order, including erased nodes.
struct Model {
    using Entries = std::vector<std::pair<CString, OxDbObjectId>>;

    std::map<OxDbObjectId, Plain> nodes;
    std::map<OxDbObjectId, Entries> dictionaries;
    std::map<OxDbObjectId, std::vector<OxDbObjectId>> blocks;

    // Returns the model without erased nodes, because callers don't see them in a drawing.
    Model visible() const {
        // Works on a copy, because the model itself must remember the places of erased nodes: a
        // node that is restored appears there again. The nodes themselves stay in the result, with
        // their flag.
        Model seen = *this;
        const auto isErased = [&](OxDbObjectId id) { return nodes.at(id).isErased; };
        for (auto& [id, entries] : seen.dictionaries)
            std::erase_if(entries, [&](const auto& entry) { return isErased(entry.second); });
        for (auto& [id, entities] : seen.blocks) std::erase_if(entities, isErased);
        return seen;
    }
    // A node is in one container at most, so it has to leave its former place before it is added
    // to another one. That place can be in the same container.
    void takeOut(OxDbObjectId node) {
        for (auto& [id, entries] : dictionaries)
            std::erase_if(entries, [&](const auto& entry) { return entry.second == node; });
        for (auto& [id, entities] : blocks) std::erase(entities, node);
    }
    bool operator==(const Model&) const = default;
};

class RandomWalk {
public:
    explicit RandomWalk(unsigned seed) : random_(seed) {
        for (int i = 0; i < 3; ++i) {
            OxDbObjectId id;
            auto* dictionary = new OxDbDictionary;
            EXPECT_EQ(drawing.addOxDbObject(id, dictionary), eOk);
            dictionary->close();
            // Creates an empty entry. The walk chooses only among containers that are in the
            // model.
            model_.dictionaries[id];
            auto* block = new OxDbBlockTableRecord;
            block->setName(nameOf(i));
            EXPECT_EQ(OpenedObject<OxDbSymbolTable>(drawing.blockTableId(), kForWrite)->add(block, id), eOk);
            block->close();
            model_.blocks[id];
        }
        mark();
        // Replaces whatever `mark` has stored, so that exactly one state is at the bottom of the
        // stack. It contains the three dictionaries and the three blocks.
        done_ = {model_};
    }

    void step() {
        const std::size_t position = drawing.undoLog().position();
        // Changes that are listed twice are twice as likely.
        static constexpr void (RandomWalk::*changes[])(){
            &RandomWalk::enter,  &RandomWalk::enter,     &RandomWalk::append, &RandomWalk::append, &RandomWalk::remove,
            &RandomWalk::rename, &RandomWalk::change,    &RandomWalk::change, &RandomWalk::erase,  &RandomWalk::erase,
            &RandomWalk::copy,   &RandomWalk::copyBlock, &RandomWalk::move,   &RandomWalk::abort,
        };
        // There are 14 changes, so the number is below 20: 0 to 13 make a change, 14 and 15 set a
        // mark, 16 and 17 undo, 18 and 19 redo.
        const auto what = number(std::size(changes) + 6);
        if (what < std::size(changes)) {
            (this->*changes[what])();
            // Whatever was undone can't be redone after a new change. Some changes do nothing, for
            // example when the chosen dictionary is empty; the position in the log then stays the
            // same, and redo must still work.
            if (drawing.undoLog().position() != position) undone_.clear();
        } else if (what < std::size(changes) + 2) {
            mark();
        } else if (what < std::size(changes) + 4) {
            // Changes since the last mark become a step of their own, so undo takes back just
            // these.
            mark();
            if (done_.size() == 1) return;  // the dictionaries and blocks must remain
            ASSERT_TRUE(undo(&drawing));
            // The last state is the one being undone. With the states A and B, B moves to
            // `undone_` and the model becomes A.
            undone_.push_back(std::move(done_.back()));
            done_.pop_back();
            model_ = done_.back();
            // Undo has moved the position in the log. Without this line, the next mark would take
            // that for a change.
            marked_ = drawing.undoLog().position();
        } else {
            mark();
            // Redo must succeed exactly when the model has a state to return to.
            ASSERT_EQ(redo(&drawing), !undone_.empty());
            if (!undone_.empty()) {
                done_.push_back(model_ = std::move(undone_.back()));
                undone_.pop_back();
            }
            marked_ = drawing.undoLog().position();
        }
    }

    // Returns the contents of the drawing as a model.
    Model content() const {
        Model found;
        for (const auto& [id, node] : model_.nodes) {
            // Erased nodes are opened too, since the model also keeps them. A node that can't be
            // opened is left out, which makes the comparison fail.
            const OpenedObject<Node> object(id, kForRead, true);
            if (object) found.nodes[id] = {object->number(), object->partner(), object->isErased()};
        }
        for (const auto& [id, entries] : model_.dictionaries)
            for (const auto& entry : OpenedObject<OxDbDictionary>(id)->entries())
                found.dictionaries[id].emplace_back(entry.name, entry.id);
        for (const auto& [id, entities] : model_.blocks)
            for (const OxDbObjectId entity : OpenedObject<OxDbBlockTableRecord>(id)->entities())
                found.blocks[id].push_back(entity);
        // Containers without entries were not added by the loops above, but the model has them.
        // Maps with and without an empty entry aren't equal.
        for (const auto& [id, entries] : model_.dictionaries) found.dictionaries[id];
        for (const auto& [id, entities] : model_.blocks) found.blocks[id];
        return found;
    }
    Model expected() const { return model_.visible(); }

    OxDbDatabase drawing;

private:
    // `end` must not be 0. Callers therefore check containers that can be empty before they choose
    // from them.
    std::size_t number(std::size_t end) { return random_() % end; }
    // The steps use only the numbers 0 to 5, so names often collide.
    static CString nameOf(std::size_t number) { return u"Name " + OxDbHandle(number).text(); }
    template <class Map>
    auto& any(Map& map) {
        return *std::next(map.begin(), static_cast<long>(number(map.size())));
    }
    // Returns a null id if there are no nodes. Opening it fails, and the steps then do nothing.
    OxDbObjectId anyNode() { return model_.nodes.empty() ? OxDbObjectId() : any(model_.nodes).first; }

    void mark() {
        undoMark(&drawing);
        if (std::exchange(marked_, drawing.undoLog().position()) != marked_) done_.push_back(model_);
    }

    // Returns a new node, or one that is already in the drawing. The second value is true for a new node.
    std::pair<Node*, bool> anyObject() {
        OxDbObject* present = nullptr;
        // In one of four cases, a present node is tried. If there is none, or if it is erased,
        // opening fails and a new node is used instead. The caller must close the object in both
        // cases.
        if (number(4) == 0 && oxdbOpenObject(present, anyNode(), kForWrite) == eOk)
            return {static_cast<Node*>(present), false};
        return {new Node, true};
    }
    void enter() {
        auto& [id, entries] = any(model_.dictionaries);
        const CString name = nameOf(number(6));
        const auto [object, isNew] = anyObject();
        // Must be looked up before the drawing is changed, because it tells which node loses its
        // name.
        const auto taken = std::ranges::find(entries, name, &Model::Entries::value_type::first);
        OxDbObjectId entered;
        ASSERT_EQ(OpenedObject<OxDbDictionary>(id, kForWrite)->setAt(name, object, entered), eOk);
        object->close();
        if (isNew) model_.nodes[entered];
        // A new entry erases the node that had the name before. If it is the same node, nothing
        // changes, not even its place. The iterator must be used before `takeOut`, which can
        // remove entries from the same vector.
        if (taken != entries.end()) {
            if (taken->second == entered) return;
            model_.nodes[taken->second].isErased = true;
            entries.erase(taken);
        }
        model_.takeOut(entered);
        entries.emplace_back(name, entered);
    }
    void append() {
        auto& [id, entities] = any(model_.blocks);
        const auto [object, isNew] = anyObject();
        OxDbObjectId entered;
        ASSERT_EQ(OpenedObject<OxDbBlockTableRecord>(id, kForWrite)->appendEntity(entered, object), eOk);
        object->close();
        if (isNew) model_.nodes[entered];
        // A node that was already in this block moves to its end.
        model_.takeOut(entered);
        entities.push_back(entered);
    }
    // Moves two nodes to other blocks. Sometimes, this moves a node back to its former block.
    void move() {
        for (int i = 0; i < 2; ++i) {
            auto& [id, entities] = any(model_.blocks);
            const OxDbObjectId node = anyNode();
            const OpenedObject<Node> object(node, kForWrite);
            // The node is null or erased. A move that was made in the first round remains.
            if (!object) return;
            OxDbObjectId entered;
            ASSERT_EQ(OpenedObject<OxDbBlockTableRecord>(id, kForWrite)->appendEntity(entered, object.get()), eOk);
            model_.takeOut(node);
            entities.push_back(node);
        }
    }
    void remove() {
        auto& [id, entries] = any(model_.dictionaries);
        const CString name = nameOf(number(6));
        const auto found = std::ranges::find(entries, name, &Model::Entries::value_type::first);
        // The drawing treats the entry of an erased node as missing, but the model keeps it.
        // Removing an entry doesn't erase the node, which just leaves the dictionary.
        const bool isThere = found != entries.end() && !model_.nodes[found->second].isErased;
        ASSERT_EQ(OpenedObject<OxDbDictionary>(id, kForWrite)->remove(name), isThere ? eOk : eKeyNotFound);
        if (isThere) entries.erase(found);
    }
    void rename() {
        auto& [id, entries] = any(model_.dictionaries);
        if (entries.empty()) return;
        auto& [name, node] = any(entries);
        const CString to = nameOf(number(6));
        if (model_.nodes[node].isErased || name == to) return;
        const auto taken = std::ranges::find(entries, to, &Model::Entries::value_type::first);
        // An erased node doesn't block its name. Its entry is dropped below when the name is given
        // to another node.
        const bool isFree = taken == entries.end() || model_.nodes[taken->second].isErased;
        ASSERT_EQ(OpenedObject<OxDbDictionary>(id, kForWrite)->rename(name, to), isFree ? eOk : eDuplicateKey);
        if (!isFree) return;
        // The entry keeps its place. It must be renamed before the other one is erased, because
        // erasing moves the elements behind it, and `name` could then refer to a different entry.
        name = to;
        if (taken != entries.end()) entries.erase(taken);
    }
    void change() {
        // Both can be the same node, so a node can be its own partner. The partner can also be
        // erased.
        const OxDbObjectId id = anyNode(), partner = anyNode();
        const OpenedObject<Node> object(id, kForWrite);
        if (!object) return;
        Plain& node = model_.nodes[id];
        object->setNumber(node.number = static_cast<std::int32_t>(number(1000)));
        if (number(2)) object->setPartner(node.partner = partner);
    }
    // Erases a node, or restores it unless another one has taken its name.
    void erase() {
        const OxDbObjectId id = anyNode();
        const OpenedObject<Node> object(id, kForWrite, true);
        if (!object) return;
        Plain& node = model_.nodes[id];
        const ErrorStatus status = object->erase(!node.isErased);
        // For example, a node is erased as "Name 2" and another one is entered with that name.
        // `enter` then drops the entry of the first node, so it can't be restored. Nodes whose
        // owner isn't a dictionary have no name to lose.
        const bool hasPlace = [&] {
            if (!model_.dictionaries.contains(object->ownerId())) return true;
            const auto& entries = model_.dictionaries[object->ownerId()];
            return std::ranges::find(entries, id, &Model::Entries::value_type::second) != entries.end();
        }();
        ASSERT_EQ(status, !node.isErased || hasPlace ? eOk : eDuplicateKey);
        // The flag changes only if the drawing accepted the call.
        if (!status) node.isErased = !node.isErased;
    }
    // If a node and its partner are both copied, the copies are partners of each other.
    void copy() {
        auto& [id, entities] = any(model_.blocks);
        OxArray<OxDbObjectId> ids;
        // Chooses up to three nodes, possibly the same one more than once. Erased nodes are left
        // out.
        for (std::size_t i = number(4); i-- > 0;)
            if (const OxDbObjectId node = anyNode(); !node.isNull() && !model_.nodes[node].isErased) ids.append(node);
        OxDbIdMapping map;
        ASSERT_EQ(drawing.deepCloneObjects(ids, id, map), eOk);
        const auto copied = [&](OxDbObjectId source) {
            // The target starts as the source, so a partner that isn't copied remains the partner
            // of the copy.
            OxDbIdPair pair{source, source};
            map.compute(pair);
            return pair.target;
        };
        // Follows the map and not the chosen ids, so each pair in it adds one node to the end of
        // the block.
        for (std::size_t i = 0; i < map.size(); ++i) {
            Plain node = model_.nodes[map[i].source];
            node.partner = copied(node.partner);
            model_.nodes[map[i].target] = node;
            entities.push_back(map[i].target);
        }
    }
    // Copies a block to another drawing twice; the second copy replaces the first one. No id in the other drawing may
    // then refer to the source drawing.
    void copyBlock() {
        const OxDbObjectId id = any(model_.blocks).first;
        OxDbDatabase other;
        for (int i = 0; i < 2; ++i) {
            OxDbIdMapping map;
            OxArray<OxDbObjectId> ids;
            ids.append(id);
            ASSERT_EQ(drawing.wblockCloneObjects(ids, other.blockTableId(), map, OxDb::kReplacePresent), eOk);
            OxDbIdPair pair{id, {}};
            ASSERT_TRUE(map.compute(pair));
            const auto copied = [&] {
                std::vector<std::int32_t> numbers;
                for (const OxDbObjectId entity : OpenedObject<OxDbBlockTableRecord>(pair.target)->entities())
                    numbers.push_back(OpenedObject<Node>(entity)->number());
                return numbers;
            };
            // The ids differ between the drawings, so only the numbers and their order are
            // compared. Erased nodes aren't expected in the copy.
            std::vector<std::int32_t> present;
            for (const OxDbObjectId entity : model_.blocks[id])
                if (const Plain& node = model_.nodes[entity]; !node.isErased) present.push_back(node.number);
            ASSERT_EQ(copied(), present);
            // Separates the two copies, so that the undo below takes back only the second one.
            undoMark(&other);
            if (!i) continue;
            undo(&other);
            // The block is opened by the id of the second copy. After undo, the same id must lead
            // to the block that was replaced.
            ASSERT_EQ(copied(), present) << "of the replaced block";
            redo(&other);
            ASSERT_EQ(copied(), present);
        }
        // Lets every object that can be opened write its fields, and collects the ids among them.
        // This also finds references that aren't visible in the contents of the block.
        DwgIdCollector filed;
        for (std::size_t i = 0; i < other.objects().size(); ++i)
            if (const SmartObject<OxDbObject> object(other.objects().idAt(i)); object) object->dwgOutFields(&filed);
        for (const auto* ids : {&filed.hardOwnershipIds, &filed.hardPointerIds, &filed.softPointerIds})
            for (const OxDbObjectId filedId : *ids) ASSERT_EQ(filedId.database(), &other);
    }
    void abort() {
        if (isInTransaction_) return;
        const Model before = model_;
        const std::size_t position = drawing.undoLog().position();
        isInTransaction_ = true;
        drawing.transactions().startTransaction();
        // The changes run in this order, and each can use the nodes of those before it. They
        // update the model as usual.
        change(), enter(), erase(), append();
        ASSERT_EQ(drawing.transactions().abortTransaction(), eOk);
        isInTransaction_ = false;
        // The former model is put back as a whole, so the result doesn't depend on which changes
        // were made.
        model_ = before;
        // An aborted transaction must leave no trace in the log. `step` relies on it: the position
        // is unchanged, so states that can be redone are kept.
        ASSERT_EQ(drawing.undoLog().position(), position);
    }

    std::mt19937 random_;
    Model model_;
    std::vector<Model> done_, undone_;  // the model at the end of each step
    std::size_t marked_ = 0;
    bool isInTransaction_ = false;
};

}  // namespace

TEST(RandomWalk, DrawingsBehaveLikeASimpleModel) {
    runWalks(40, 250, [](unsigned seed, int length) {
        RandomWalk walk(seed);
        for (int i = 0; i < length; ++i) {
            walk.step();
            // A failed assertion only leaves the function in which it stands, so the walk has to
            // be stopped here.
            if (testing::Test::HasFatalFailure()) FAIL() << "step " << i;
            const Model found = walk.content(), expected = walk.expected();
            // Nodes, dictionaries and blocks are compared one by one, so the message shows which
            // of them differs.
            ASSERT_TRUE(found.nodes == expected.nodes) << "step " << i;
            ASSERT_TRUE(found.dictionaries == expected.dictionaries) << "step " << i;
            ASSERT_TRUE(found.blocks == expected.blocks) << "step " << i;
        }
        ASSERT_EQ(openObjectCount(&walk.drawing), 0);
    });
}
