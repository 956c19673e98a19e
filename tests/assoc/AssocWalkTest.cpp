// Creates, attaches, changes, evaluates, copies and erases actions in random order. Each step is repeated until it
// succeeds: in the first attempt, memory runs out early, and in each further attempt later. Undo must always restore
// the drawing, no object may remain open, and all dependencies on an object must be found.
//
// `WALK_SEED=7 WALK_LENGTH=200 WALK_TELL=1` runs a particular sequence and prints each step.

#include <random>

#include "assoc/VyreDbAssocActionBody.h"
#include "assoc/VyreDbAssocDependency.h"
#include "database/OxDbIdMapping.h"
#include "database/OxDbXrecord.h"
#include "database/OxTransactionManager.h"
#include "support/DrawingContent.h"
#include "support/DrawingTest.h"
#include "support/FailingAllocations.h"
#include "support/RandomWalks.h"

using OxDb::kForWrite;
using Manager = VyreDbAssocManager;
using Ids = std::vector<OxDbObjectId>;

namespace {

// Adds up the values that its action reads, and writes the sum.
class Follower : public VyreDbAssocActionBody {
    VYRE_DECLARE_CLASS(Follower);

    Quarn::ErrorStatus evaluateBody() override {
        // Emptied before the call, so that bodies evaluated later, or by the step itself, don't
        // run it a second time. The action is opened only afterwards, because the step may erase
        // it.
        if (const auto act = std::exchange(meanwhile, {})) act();
        OxDbObjectIdArray read, written;
        const SmartObject<OxDbAssocAction> action(parentAction());
        if (!action) return action.status();  // erased during the evaluation
        action->dependentObjects(true, false, read);
        action->dependentObjects(false, true, written);
        // Starts at 1, so that a body without inputs writes something too, and wraps around at
        // 256. Inputs of 5 and 7 give 13.
        std::uint8_t sum = 1;
        for (const OxDbObjectId id : read)
            if (const SmartObject<OxDbXrecord> cell(id); cell && !cell->bytes().empty()) sum += cell->bytes()[0];
        // Every cell that was read is closed again by now, so a cell that is both read and written
        // can be opened for writing.
        for (const OxDbObjectId id : written)
            if (const SmartObject<OxDbXrecord> cell(id, kForWrite); cell) cell->setBytes(&sum, 1);
        return VyreDbAssocActionBody::evaluateBody();
    }

    static inline std::function<void()> meanwhile;  // called once, by the first body that is evaluated
};
VYRE_DEFINE_CLASS(Follower, VyreDbAssocActionBody, .creator = oxrxCreate<Follower>, .dxfName = u"FOLLOWER")

class AssocWalkTest : public DrawingTest {
protected:
    AssocWalkTest() {
        Follower::rxInit();
        // Gives the steps cells to choose from at the start.
        for (int i = 0; i < 3; ++i) add(new OxDbXrecord);
    }
    // The stored step holds a pointer to this fixture and must not outlive it.
    ~AssocWalkTest() override { Follower::meanwhile = {}; }

    // Returns the objects of a class in the order of the drawing's store, without the marker. With
    // `erased` it returns only the erased ones, otherwise only those that aren't effectively
    // erased.
    template <class T>
    Ids all(bool erased = false) const {
        Ids ids;
        for (std::size_t i = 0; i < drawing.objects().size(); ++i) {
            const OxDbObjectId id = drawing.objects().idAt(i);
            const SmartObject<T> object(id, OxDb::kForRead, erased);
            if (object && id != marker && (erased ? object->isErased() : !id.isEffectivelyErased())) ids.push_back(id);
        }
        return ids;
    }
    // Checks what must hold after every step, whether it failed or not: no object is open, each
    // dependency is known both to the object it depends on and to the action that owns it, and
    // each action belongs to a network.
    void expectSound() {
        EXPECT_EQ(openObjectCount(&drawing), 0);
        for (const OxDbObjectId id : all<OxDbAssocDependency>()) {
            const SmartObject<OxDbAssocDependency> dependency(id);
            OxDbObjectIdArray on, listed;
            OxDbAssocDependency::dependenciesOnObject(dependency->dependsOn(), true, true, on);
            // A dependency that isn't attached to an object can't be found through one, so it is
            // exempt.
            EXPECT_TRUE(dependency->dependsOn().isNull() || on.contains(id)) << id.handle().value() << " isn't found";
            const SmartObject<OxDbAssocAction> action(dependency->ownerId());
            // If the owner can't be opened, `listed` stays empty and the check below fails, so a
            // dependency without an action is an error too.
            if (action) action->dependencies(true, true, listed);
            EXPECT_TRUE(listed.contains(id)) << id.handle().value() << " isn't listed";
        }
        for (const OxDbObjectId id : all<VyreDbAssocAction>()) {
            const SmartObject<VyreDbAssocAction> action(id);
            const SmartObject<OxDbAssocNetwork> network(action->ownerId());
            EXPECT_TRUE(network && network->actions().contains(id)) << id.handle().value() << " isn't in a network";
            OxDbObjectIdArray listed;
            action->dependencies(true, true, listed);
            for (const OxDbObjectId each : listed)
                EXPECT_TRUE(ObjectStore::objectOf(each)) << "lists a deleted dependency";
        }
    }

    // Returns a number from 0 to `limit - 1`; the limit must not be 0. The generator's numbers are
    // fixed by the standard and the remainder adds nothing of its own, so a seed always gives the
    // same walk.
    int below(std::size_t limit) { return static_cast<int>(random() % limit); }
    template <class T>
    OxDbObjectId any(bool erased = false) {
        const Ids ids = all<T>(erased);
        // An empty list gives a null id, which the steps have to cope with.
        return ids.empty() ? OxDbObjectId() : ids[below(ids.size())];
    }

    // Returns the body of the action that owns the dependency.
    static OxDbObjectId bodyOf(OxDbObjectId dependency) {
        // Gives a null id if the dependency or its action can't be opened.
        const SmartObject<OxDbAssocDependency> open(dependency);
        const SmartObject<OxDbAssocAction> action(open ? open->ownerId() : OxDbObjectId());
        return action ? action->actionBody() : OxDbObjectId();
    }

    // Calls undo or redo. If memory runs out before it has finished, a second call completes it.
    void replay(bool (*step)(OxDbDatabase*), const DrawingContent& expected, bool failsAfterwards) {
        const FailingAllocation failing{.call = below(20), .failsAfterwards = failsAfterwards};
        const FailureOutcome done = runWithFailingAllocation(failing, [&] { step(&drawing); });
        // Called again only if the expected content hasn't been reached. If the failure came after
        // the work was done, another call would go one mark too far.
        if (done.wasInterrupted && contentOf(drawing) != expected) step(&drawing);
        expectSame(contentOf(drawing), expected, "after undo or redo");
        expectSound();
    }

    // --- steps ---
    struct Action {
        const char* name;
        std::function<void()> act;
    };
    OxDbObjectId make(OxDbObjectId x) {
        OxDbObjectId body;
        // Turns the null id into an exception, so that the step ends here and doesn't go on with a
        // body that doesn't exist.
        if (Manager::findOrCreateActionBody(body, x, Follower::desc(), true).isNull()) throw std::bad_alloc();
        return body;
    }
    static void change(OxDbObjectId x, std::uint8_t value) {
        if (const SmartObject<OxDbXrecord> cell(x, kForWrite); cell) cell->setBytes(&value, 1);
    }
    // Bit 1 of `way` means reading and bit 2 writing, so 3 does both. A null `dependency` creates
    // a new one, while any other is pointed at `x`.
    static void attach(OxDbObjectId body, OxDbObjectId x, int way, OxDbObjectId dependency = {}) {
        if (const SmartObject<Follower> open(body, kForWrite); open)
            open->attachDependency(dependency, x, way & 1, way & 2, 0);
    }
    static void addNewDependency(OxDbObjectId body, OxDbObjectId x) {
        const SmartObject<Follower> open(body, kForWrite);
        if (!open) return;
        std::unique_ptr<VyreDbAssocDependency> given(new VyreDbAssocDependency);
        // Covers a `new` that returns null when memory runs out, as the failing allocations may
        // make it do.
        if (!given) throw std::bad_alloc();
        given->attach(x);
        // On success the drawing owns the dependency, which is then only closed. On failure it
        // still belongs to `given`, which deletes it.
        if (!open->addDependency(given.get(), true)) given.release()->close();
    }
    static void setNewBody(OxDbObjectId id) {
        const SmartObject<VyreDbAssocAction> action(id, kForWrite);
        std::unique_ptr<Follower> given(new Follower);
        if (!given) throw std::bad_alloc();
        // Ownership passes as in `addNewDependency`: the body is closed if the action took it, and
        // deleted if not.
        if (!action->setActionBody(given.get())) given.release()->close();
    }
    void copy(OxDbObjectId x, OxDbObjectId y, OxDbDatabase* other) {
        OxArray<OxDbObjectId> ids;
        ids.append(x);
        // The same object must not be listed twice if both choices fell on it.
        if (x != y) ids.append(y);
        OxDbIdMapping map;
        // The result is ignored, because a copy that fails is allowed here. What counts is the
        // state of the drawing afterwards.
        static_cast<void>(
            other ? drawing.wblockCloneObjects(ids, other->namedObjectsDictionaryId(), map, OxDb::kKeepPresent)
                  : drawing.deepCloneObjects(ids, drawing.namedObjectsDictionaryId(), map));
    }
    static void erase(OxDbObjectId id, bool erasing) {
        // Opens erased objects as well, since the same function restores them.
        if (const SmartObject<OxDbObject> open(id, kForWrite, true); open) open->erase(erasing);
    }

    // Chooses the next step at random. The objects are chosen here and not when the step runs, so that the step can be
    // repeated with the same objects.
    Action next() {
        const Action action = nextAlone();
        // Four steps out of five run by themselves. The fifth runs in the middle of an evaluation.
        if (below(5)) return action;
        return {action.name, [=, this, x = any<OxDbXrecord>()] {
                    // Changing a cell gives the evaluation a reason to run a body. If no body
                    // depends on this cell and nothing else is pending, the step stays in
                    // `meanwhile` and isn't run here.
                    change(x, 'x');
                    Follower::meanwhile = action.act;
                    Manager::evaluateTopLevelNetwork({}, &drawing, nullptr, {});
                }};
    }
    Action nextAlone() {
        // All choices are drawn on every call, whichever step is picked in the end.
        const OxDbObjectId x = any<OxDbXrecord>(), y = any<OxDbXrecord>(), gone = any<OxDbXrecord>(true),
                           body = any<Follower>(), dependency = any<VyreDbAssocDependency>();
        const OxDbObjectId parts[] = {any<VyreDbAssocAction>(), body, dependency, any<VyreDbAssocDependencyBody>()};
        const OxDbObjectId part = parts[below(4)];
        // Ids are traded either between two cells or between two dependencies, never between a
        // cell and a dependency.
        const std::pair traded = below(2) ? std::pair(x, y) : std::pair(dependency, any<VyreDbAssocDependency>());
        // 1, 2 or 3: reading, writing or both, as `attach` expects.
        const int way = 1 + below(3);
        const std::uint8_t value = below(100);
        // The steps hold copies of the chosen ids, because they run after this function has
        // returned and may run many times.
        const Action actions[] = {
            {"make", [=, this] { attach(make(x), x, 1); }},
            {"attach", [=] { attach(body, x, way); }},
            {"attach another object", [=] { attach(body, y, way); }},
            {"attach to another object", [=] { attach(bodyOf(dependency), x, way, dependency); }},
            {"add a new dependency", [=] { addNewDependency(body, x); }},
            {"detach",
             [=] {
                 if (const SmartObject<Follower> open(bodyOf(dependency), kForWrite); open)
                     open->removeDependency(dependency, true);
             }},
            {"change", [=] { change(x, value); }},
            {"evaluate", [this] { Manager::evaluateTopLevelNetwork({}, &drawing, nullptr, {}); }},
            {"erase", [=] { erase(x, true); }},
            {"erase a part", [=] { erase(part, true); }},
            {"restore", [=] { erase(gone, false); }},
            {"swap ids",
             [=] {
                 const auto& [first, second] = traded;
                 if (const SmartObject<OxDbObject> open(first, kForWrite); open) open->swapIdWith(second);
             }},
            {"copy", [=, this] { copy(x, y, nullptr); }},
            {"copy to another drawing",
             [=, this] {
                 // Lives only as long as the step, so the other drawing is already gone when the
                 // content is compared.
                 OxDbDatabase other;
                 copy(x, y, &other);
             }},
        };
        return actions[below(std::size(actions))];
    }

    std::mt19937 random;
    // Changed before each attempt. `all` leaves it out, so no step ever picks it.
    const OxDbObjectId marker = add(new OxDbXrecord);
};

}  // namespace

TEST_F(AssocWalkTest, LeavesNoObjectsBehindIfMemoryRunsOut) {
    // The body and its dependencies exist before anything fails, so each action below starts from
    // a sound drawing.
    const OxDbObjectId x = add(new OxDbXrecord), y = add(new OxDbXrecord), body = make(x),
                       action = SmartObject<Follower>(body)->parentAction();
    for (int i = 0; i < 3; ++i) attach(body, x, 1);
    const Action actions[] = {
        {"make", [&] { make(y); }},
        {"attach a reader", [&] { attach(body, x, 1); }},
        {"attach a writer", [&] { attach(body, x, 2); }},
        {"add a new dependency", [&] { addNewDependency(body, x); }},
        {"set a new body", [&] { setNewBody(action); }},
    };
    for (const auto& [name, act] : actions) {
        SCOPED_TRACE(name);
        failEachAllocation([&](auto&& fail) {
            const Ids before = all<OxDbObject>();
            const bool hasFailed = fail(act);
            expectSound();
            // A failed action must leave exactly the objects that were there before, and a
            // successful one must change the list. Both directions are checked at once.
            EXPECT_EQ(all<OxDbObject>() == before, hasFailed);
        });
    }
}

TEST_F(AssocWalkTest, CanUndoAndRedoEveryStepCompletely) {
    OxTransactionManager& transactions = drawing.transactions();
    runWalks(1, 40, [&](unsigned seed, int length) {
        random.seed(seed);
        for (int step = 0; step < length && !HasFailure(); ++step) {
            while (all<OxDbXrecord>().size() < 3) add(new OxDbXrecord);
            // Chosen once per step, so that each attempt below repeats the same action on the same
            // objects.
            const auto [name, act] = next();
            const bool ofObjects = !below(4), inTransaction = !below(3);
            const bool failsAfterwards = below(2);
            if (std::getenv("WALK_TELL")) std::cerr << step << ' ' << name << '\n';
            bool isWhole = false;
            // `call` is the number of the allocation that fails. It grows faster and faster, because copying all
            // objects may need thousands of allocations.
            for (int call = 1 + below(3); !isWhole && !HasFailure(); call += 1 + below(5 + call / 4)) {
                SCOPED_TRACE(std::to_string(step) + ' ' + name + ", " + std::to_string(call));
                undoMark(&drawing);
                // Taken before the marker is changed, so undo has to restore the marker as well.
                const DrawingContent before = contentOf(drawing);
                OpenedObject<OxDbXrecord>(marker, kForWrite)->setBytes(&call, 1);  // gives undo something to restore
                if (inTransaction) transactions.startTransaction();
                const FailureOutcome done = runWithFailingAllocation({call, ofObjects, failsAfterwards}, act);
                isWhole = !done.hasFailed;
                // Only an interrupted step is aborted. One that met the failure but returned
                // normally is ended like a success, and what it left must be sound.
                if (inTransaction)
                    done.wasInterrupted ? transactions.abortTransaction() : transactions.endTransaction();
                expectSound();
                const DrawingContent after = contentOf(drawing);
                // Closes off this attempt, so that the undo below takes back this attempt and
                // nothing earlier.
                undoMark(&drawing);
                // Undo must lead exactly to the content before the attempt and redo to the content
                // after it, even if the attempt failed halfway.
                replay(undo, before, failsAfterwards);
                replay(redo, after, failsAfterwards);
                // Three failed attempts out of four are taken back. After the others, the next
                // attempt starts from whatever the failed one left behind.
                if (!isWhole && below(4)) undo(&drawing);
            }
        }
    });
}
