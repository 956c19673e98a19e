#include "associative/OxDbAssoc.h"

#include <gtest/gtest.h>

#include "database/ObjectFields.h"
#include "database/OxDbBlockReference.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbDictionary.h"
#include "database/OxDbIdMapping.h"
#include "database/OxTransactionManager.h"
#include "runtime/HostRuntime.h"
#include "support/Allocations.h"

using OxDb::kForWrite;
using Ids = std::vector<OxDbObjectId>;

namespace {

class Cell : public OxDbObject {
public:
    OXRX_DECLARE_MEMBERS(Cell);
    OXDB_FIELD(std::int32_t, number, setNumber);
    OXDB_FILED_FIELDS;
};
OXRX_DEFINE_MEMBERS(Cell)
OXDB_DEFINE_FILING(Cell, OxDbObject, record(number_))

// Adds up the cells that its action reads, plus 1, and writes the sum to the cells that its action writes.
class Sum : public OxDbAssocActionBody {
public:
    OXRX_DECLARE_MEMBERS(Sum);

    void evaluate() override {
        runs.push_back(objectId());
        if (onEvaluate) onEvaluate(*this);
        evaluateDependencies();
        OxDbObjectIdArray ids, read, written;
        const SmartObject<OxDbAssocAction> action(parentAction());
        action->dependentObjects(true, false, read);
        action->dependentObjects(false, true, written);
        std::int32_t sum = 1;
        for (const OxDbObjectId id : read)
            if (const SmartObject<Cell> cell(id); cell) sum += cell->number();
        for (const OxDbObjectId id : written)
            if (const SmartObject<Cell> cell(id, kForWrite); cell) cell->setNumber(sum);
        if (!staysChanged) setStatus(kAssocUpToDate);
    }

    static inline Ids runs;
    static inline bool staysChanged = false;
    static inline std::function<void(Sum&)> onEvaluate;
};
OXRX_DEFINE_MEMBERS(Sum)

// An action with a class of its own, as modules have them.
class Feature : public OxDbAssocAction {
public:
    OXRX_DECLARE_MEMBERS(Feature);
};
OXRX_DEFINE_MEMBERS(Feature)

const HostClasses classes{{u"Cell", u"OxDbObject", oxrxCreate<Cell>, u"CELL"},
                          {u"Feature", u"OxDbAssocAction", oxrxCreate<Feature>, u"FEATURE"},
                          {u"Sum", u"OxDbAssocActionBody", oxrxCreate<Sum>, u"SUM"}};

enum Way { Reads, Writes, Both };

class OxDbAssocTest : public testing::Test {
protected:
    OxDbAssocTest() {
        OxDbAssocManager::initialize();
        Sum::runs.clear();
        Sum::staysChanged = false;
        Sum::onEvaluate = {};
    }
    ~OxDbAssocTest() override { EXPECT_EQ(openObjectCount(&drawing), 0); }

    OxDbObjectId add(OxDbObject* object) {
        OxDbObjectId id;
        EXPECT_EQ(drawing.addOxDbObject(id, object), Quarn::eOk);
        object->close();
        return id;
    }
    OxDbObjectId cell() { return add(new Cell); }
    // Creates an action with a `Sum` as its body. Returns the body.
    OxDbObjectId sum(std::initializer_list<std::pair<Way, OxDbObjectId>> objects) {
        const OxDbObjectId id = add(new Feature), body = add(new Sum);
        const SmartObject<OxDbAssocNetwork> network(
            OxDbAssocNetwork::getInstanceFromObject(drawing.modelSpaceId(), true, true), kForWrite);
        EXPECT_EQ(network->addAction(id, true), Quarn::eOk);
        EXPECT_EQ((SmartObject<OxDbAssocAction>(id, kForWrite)->setActionBody(body)), Quarn::eOk);
        for (const auto& [way, object] : objects) depend(body, way, object);
        return body;
    }
    OxDbObjectId depend(OxDbObjectId body, Way way, OxDbObjectId object) {
        const OxDbObjectId id = add(new OxDbAssocDependency);
        const SmartObject<OxDbAssocDependency> dependency(id, kForWrite);
        dependency->setRead(way != Writes);
        dependency->setWrite(way != Reads);
        EXPECT_EQ((SmartObject<Sum>(body, kForWrite)->addDependency(id, true)), Quarn::eOk);
        EXPECT_EQ(dependency->attach(object), Quarn::eOk);
        return id;
    }

    static void change(OxDbObjectId id, std::int32_t number) { OpenedObject<Cell>(id, kForWrite)->setNumber(number); }
    static std::int32_t numberOf(OxDbObjectId id) { return OpenedObject<Cell>(id)->number(); }
    static int statusOf(OxDbObjectId body) { return SmartObject<Sum>(body)->status(); }
    int networkStatus() {
        return SmartObject<OxDbAssocNetwork>(OxDbAssocNetwork::topLevelNetwork(&drawing, false))->status();
    }
    Ids evaluate(OxDbAssocEvaluationCallback* callback = nullptr) {
        Sum::runs.clear();
        OxDbAssocManager::evaluateTopLevel(&drawing, callback);
        return Sum::runs;
    }

    OxDbDatabase drawing;
};

}  // namespace

TEST_F(OxDbAssocTest, ChangedActionsRunOnceInOrderOfDependency) {
    const OxDbObjectId x = cell(), y = cell(), z = cell();
    const OxDbObjectId b = sum({{Reads, y}, {Writes, z}}), a = sum({{Reads, x}, {Writes, y}});
    EXPECT_EQ(evaluate(), Ids());
    change(x, 5);
    EXPECT_EQ(statusOf(a), kAssocChanged);
    EXPECT_EQ(statusOf(b), kAssocUpToDate);
    EXPECT_EQ(networkStatus(), kAssocChanged);
    EXPECT_EQ(evaluate(), Ids({a, b}));
    EXPECT_EQ(numberOf(z), 7);
    for (const OxDbObjectId body : {a, b}) EXPECT_EQ(statusOf(body), kAssocUpToDate);
    EXPECT_EQ(networkStatus(), kAssocUpToDate);

    // An action that only writes an object runs before one that also reads it. Actions in a ring run only once.
    const OxDbObjectId both = sum({{Both, x}}), writer = sum({{Writes, x}});
    for (const OxDbObjectId body : {both, writer}) SmartObject<Sum>(body, kForWrite)->setStatus(2);
    EXPECT_EQ(evaluate(), Ids({writer, both, a, b}));
    const OxDbObjectId p = cell(), q = cell();
    const OxDbObjectId after = sum({{Reads, q}}), first = sum({{Reads, p}, {Writes, q}}),
                       second = sum({{Reads, q}, {Writes, p}});
    change(p, 1);
    EXPECT_EQ(evaluate(), Ids({first, second, after}));
    EXPECT_EQ(statusOf(first), kAssocChanged);  // it was marked again after its turn
    EXPECT_EQ(networkStatus(), kAssocChanged);
}

TEST_F(OxDbAssocTest, ActionsAreNotMarkedByTheirOwnChanges) {
    const OxDbObjectId x = cell(), a = sum({{Both, x}});
    change(x, 1);
    EXPECT_EQ(evaluate(), Ids({a}));
    EXPECT_EQ(evaluate(), Ids());

    // In a transaction, notifications are sent much later. If the object was changed again after the evaluation, they
    // must still mark the action.
    for (const bool changesAfterwards : {false, true}) {
        change(x, 2);
        OxTransactionManager& transactions = drawing.transactions();
        transactions.startTransaction();
        OxDbObject* held = nullptr;
        EXPECT_EQ(transactions.getObject(held, x, kForWrite), Quarn::eOk);
        EXPECT_EQ(evaluate(), Ids({a}));
        if (changesAfterwards) dynamic_cast<Cell&>(*held).setNumber(77);
        transactions.endTransaction();
        EXPECT_EQ(evaluate(), changesAfterwards ? Ids({a}) : Ids());
    }

    Sum::staysChanged = true;
    change(x, 3);
    EXPECT_EQ(evaluate(), Ids({a}));
    EXPECT_EQ(statusOf(a), kAssocChanged);
}

TEST_F(OxDbAssocTest, DependenciesReportThatTheirObjectIsErased) {
    const OxDbObjectId x = cell(), a = sum({});
    const OxDbObjectId id = depend(a, Reads, x);
    const auto status = [&] { return SmartObject<OxDbAssocDependency>(id)->status(); };
    undoMark(&drawing);
    OpenedObject<Cell>(x, kForWrite)->erase();
    EXPECT_EQ(status(), kAssocErased);
    EXPECT_EQ(statusOf(a), kAssocChanged);
    undoMark(&drawing);

    // Undo restores the former statuses, and nothing else changes them.
    EXPECT_TRUE(undo(&drawing));
    EXPECT_EQ(status(), kAssocUpToDate);
    EXPECT_EQ(statusOf(a), kAssocUpToDate);
    EXPECT_TRUE(redo(&drawing));
    EXPECT_EQ(status(), kAssocErased);
    OpenedObject<Cell>(x, kForWrite, true)->erase(false);
    EXPECT_EQ(status(), kAssocChanged);
    OpenedObject<Cell>(x, kForWrite)->erase();

    const OpenedObject<Sum> body(a, kForWrite);
    body->evaluateDependencies();
    EXPECT_EQ(status(), kAssocErased);
    const OpenedObject<OxDbAssocDependency> dependency(id, kForWrite);
    EXPECT_EQ(body->removeDependency(id, true), Quarn::eOk);
    EXPECT_TRUE(id.isErased());
    OxDbObjectIdArray left;
    OxDbAssocDependency::dependenciesOnObject(x, true, true, left);
    EXPECT_TRUE(left.isEmpty());
}

TEST_F(OxDbAssocTest, AttachingToAnotherObjectClearsTheErasedStatus) {
    const OxDbObjectId x = cell(), y = cell(), id = depend(sum({}), Reads, x);
    const OpenedObject<OxDbAssocDependency> dependency(id, kForWrite);
    for (const bool isDetached : {false, true})
        for (const auto& [former, object, present] :
             {std::tuple{kAssocErased, y, kAssocChanged}, {kAssocUpToDate, x, kAssocUpToDate}}) {
            dependency->setStatus(former);
            if (isDetached) dependency->detach();
            EXPECT_EQ(dependency->attach(object), Quarn::eOk);
            EXPECT_EQ(dependency->status(), present);
        }
}

TEST_F(OxDbAssocTest, AbortedTransactionsRestoreTheStatus) {
    const OxDbObjectId x = cell(), a = sum({{Reads, x}});
    drawing.transactions().startTransaction();
    OpenedObject<Cell>(x, kForWrite)->erase();
    EXPECT_EQ(statusOf(a), kAssocChanged);
    drawing.transactions().abortTransaction();
    EXPECT_EQ(statusOf(a), kAssocUpToDate);
}

TEST_F(OxDbAssocTest, DependenciesAreReturnedInOrderOfAttachment) {
    const OxDbObjectId x = cell(), a = sum({});
    const OxDbObjectId reader1 = depend(a, Reads, x), reader2 = depend(a, Reads, x), writer = depend(a, Writes, x);
    const auto on = [&](bool read, bool write, OxDbObjectId object) {
        OxDbObjectIdArray ids;
        OxDbAssocDependency::dependenciesOnObject(object, read, write, ids);
        return Ids(ids.begin(), ids.end());
    };
    EXPECT_EQ(on(true, true, x), Ids({reader1, reader2, writer}));
    undoMark(&drawing);
    for (const OxDbObjectId id : {reader1, reader2}) OpenedObject<OxDbAssocDependency>(id, kForWrite)->detach();
    for (const OxDbObjectId id : {reader1, reader2}) OpenedObject<OxDbAssocDependency>(id, kForWrite)->attach(x);
    EXPECT_EQ(on(true, true, x), Ids({writer, reader1, reader2}));
    EXPECT_EQ(on(true, false, x), Ids({reader1, reader2}));
    EXPECT_EQ(on(false, true, x), Ids({writer}));

    const char16_t* const path = u"C:\\order.dwg";
    ASSERT_EQ(drawing.saveAs(path), Quarn::eOk);
    OxDbDatabase again(false);
    ASSERT_EQ(again.readDwgFile(path), Quarn::eOk);
    OxDbObjectId there;
    again.getOxDbObjectId(there, false, x.handle());
    Ids handles;
    for (const OxDbObjectId id : on(true, true, there)) {
        OxDbObjectId here;
        drawing.getOxDbObjectId(here, false, id.handle());
        handles.push_back(here);
    }
    EXPECT_EQ(handles, Ids({writer, reader1, reader2}));

    EXPECT_TRUE(undo(&drawing));
    EXPECT_EQ(on(true, true, x), Ids({reader1, reader2, writer}));
}

TEST_F(OxDbAssocTest, ABodyMayStartAnotherEvaluation) {
    const OxDbObjectId x = cell(), a = sum({{Reads, x}}), b = sum({{Reads, x}}), c = sum({{Reads, x}});
    Sum::onEvaluate = [&](Sum&) { OxDbAssocManager::evaluateTopLevel(&drawing, nullptr); };
    change(x, 1);
    EXPECT_EQ(evaluate(), Ids({a, b, c}));
    EXPECT_EQ(networkStatus(), kAssocUpToDate);
}

TEST_F(OxDbAssocTest, AnExceptionSetsTheErrorStatusOfTheNetwork) {
    const OxDbObjectId x = cell(), a = sum({{Reads, x}});
    struct Stop : OxDbAssocEvaluationCallback {
        bool shouldStop() override { return true; }
    } stop;
    change(x, 1);
    EXPECT_EQ(evaluate(&stop), Ids());
    Sum::onEvaluate = [&](Sum& body) {
        EXPECT_EQ(body.currentCallback()->draggingState(), 0);
        throw std::runtime_error("no");
    };
    EXPECT_THROW(evaluate(), std::runtime_error);
    EXPECT_EQ(networkStatus(), kAssocInError);
    Sum::onEvaluate = {};
    EXPECT_EQ(evaluate(), Ids({a}));
    EXPECT_EQ(networkStatus(), kAssocUpToDate);
}

TEST_F(OxDbAssocTest, ChangedActionsWaitForTheirModule) {
    const OxDbObjectId x = cell(), y = cell();
    sum({{Reads, x}, {Writes, y}});
    change(x, 5);
    const char16_t* const path = u"C:\\sums.dwg";
    ASSERT_EQ(drawing.saveAs(path), Quarn::eOk);
    const auto evaluateThere = [&] {
        OxDbDatabase there(false);
        EXPECT_EQ(there.readDwgFile(path), Quarn::eOk);
        OxDbObjectId written;
        there.getOxDbObjectId(written, false, y.handle());
        OxDbAssocManager::evaluateTopLevel(&there, nullptr);
        EXPECT_EQ(there.saveAs(path), Quarn::eOk);
        const int status = SmartObject<OxDbAssocNetwork>(OxDbAssocNetwork::topLevelNetwork(&there, false))->status();
        return std::pair(numberOf(written), status);
    };
    using Outcome = std::pair<std::int32_t, int>;
    deleteOxRxClass(Sum::desc());
    EXPECT_EQ(evaluateThere(), Outcome(0, kAssocChanged));
    deleteOxRxClass(Feature::desc());
    EXPECT_EQ(evaluateThere(), Outcome(0, kAssocChanged));
    newOxRxClass(u"Sum", u"OxDbAssocActionBody", 0, oxrxCreate<Sum>, u"SUM");
    newOxRxClass(u"Feature", u"OxDbAssocAction", 0, oxrxCreate<Feature>, u"FEATURE");
    oxrxBuildClassHierarchy();
    EXPECT_EQ(evaluateThere(), Outcome(6, kAssocUpToDate));
}

TEST_F(OxDbAssocTest, AllActionsAreMarkedEvenIfAListenerThrows) {
    struct Listener : OxDbDatabaseReactor {
        void hear() {
            if (left && !--left) throw std::runtime_error("a listener");
        }
        void objectOpenedForModify(const OxDbDatabase*, const OxDbObject*) override { hear(); }
        void objectModified(const OxDbDatabase*, const OxDbObject*) override { hear(); }
        int left = 0;
    } listener;
    const OxDbObjectId x = cell();
    const Ids bodies{sum({{Reads, x}}), sum({{Reads, x}})};
    drawing.addReactor(&listener);
    const auto expectStatus = [&](int expected) {
        for (const OxDbObjectId body : bodies) EXPECT_EQ(statusOf(body), expected);
        EXPECT_EQ(networkStatus(), expected);
    };
    evaluate();
    // Start with the second notification. The first one is sent before the cell changes, so an exception would prevent
    // the change.
    bool hasThrown = true;
    for (int call = 2; hasThrown; ++call) {
        SCOPED_TRACE(call);
        undoMark(&drawing);
        listener.left = call;
        change(x, call);
        hasThrown = !std::exchange(listener.left, 0);
        expectStatus(kAssocChanged);
        EXPECT_TRUE(undo(&drawing));
        expectStatus(kAssocUpToDate);
    }
    drawing.removeReactor(&listener);
}

TEST_F(OxDbAssocTest, ActionsAreCopiedWithTheObjectsTheyWrite) {
    const OxDbObjectId source = cell(), result = cell(), a = sum({{Reads, source}, {Writes, result}});
    change(source, 1);
    evaluate();
    const auto copied = [&](std::initializer_list<OxDbObjectId> ids) {
        OxArray<OxDbObjectId> array;
        for (const OxDbObjectId id : ids) array.append(id);
        OxDbIdMapping map;
        EXPECT_EQ(drawing.deepCloneObjects(array, drawing.namedObjectsDictionaryId(), map), Quarn::eOk);
        Ids copies;
        for (OxDbObjectId id : ids) {
            OxDbIdPair pair{id, {}};
            map.compute(pair);
            copies.push_back(pair.target);
        }
        return copies;
    };
    const Ids both = copied({source, result}), alone = copied({result}), plain = copied({source});
    EXPECT_EQ(evaluate(), Ids());
    change(both[0], 10);
    change(plain[0], 50);
    EXPECT_EQ(evaluate().size(), 1u);
    EXPECT_EQ(numberOf(both[1]), 11);
    EXPECT_EQ(numberOf(result), 2);
    change(source, 20);
    EXPECT_EQ(evaluate().size(), 2u);
    EXPECT_EQ(Sum::runs[0], a);
    EXPECT_EQ(numberOf(result), 21);
    EXPECT_EQ(numberOf(alone[0]), 21);
    EXPECT_EQ(numberOf(both[1]), 11);

    // In another drawing, the copied action has no dependencies on objects that weren't copied.
    OxDbDatabase other;
    OxDbIdMapping map;
    OxArray<OxDbObjectId> ids;
    ids.append(result);
    EXPECT_EQ(drawing.wblockCloneObjects(ids, other.namedObjectsDictionaryId(), map, OxDb::kKeepPresent), Quarn::eOk);
    OxDbIdPair pair{a, {}};
    ASSERT_TRUE(map.compute(pair));
    OxDbObjectIdArray left;
    OpenedObject<OxDbAssocActionBody>(pair.target)->dependencies(true, true, left);
    EXPECT_EQ(left.length(), 1);
    EXPECT_EQ(statusOf(pair.target), kAssocChanged);
    Sum::runs.clear();
    OxDbAssocManager::evaluateTopLevel(&other, nullptr);
    EXPECT_EQ(Sum::runs.size(), 1u);
    EXPECT_EQ(openObjectCount(&other), 0);
}

TEST_F(OxDbAssocTest, CopiedActionsUseTheInputsOfTheOtherDrawing) {
    OxDbDatabase other;
    const auto addNamed = [](OxDbDatabase& to) {
        auto* const made = new Cell;
        OxDbObjectId id;
        const SmartObject<OxDbDictionary> names(to.namedObjectsDictionaryId(), kForWrite);
        EXPECT_EQ(names->setAt(u"Input", made, id), Quarn::eOk);
        made->close();
        return id;
    };
    const OxDbObjectId source = addNamed(drawing), result = cell();
    change(addNamed(other), 10);
    sum({{Reads, source}, {Writes, result}});
    change(source, 1);
    evaluate();
    OxArray<OxDbObjectId> ids;
    ids.append(source);
    ids.append(result);
    OxDbIdMapping map;
    EXPECT_EQ(drawing.wblockCloneObjects(ids, other.namedObjectsDictionaryId(), map, OxDb::kKeepPresent), Quarn::eOk);
    OxDbAssocManager::evaluateTopLevel(&other, nullptr);
    OxDbIdPair pair{result, {}};
    ASSERT_TRUE(map.compute(pair));
    EXPECT_EQ(numberOf(pair.target), 11);
}

TEST_F(OxDbAssocTest, CopyingManyInputsTakesLinearTime) {
    const auto allocationsFor = [&](int count) {
        const OxDbObjectId body = sum({});
        OxArray<OxDbObjectId> ids;
        for (int i = 0; i < count; ++i) {
            ids.append(cell());
            depend(body, Reads, ids.last());
        }
        static int calls;
        calls = 0;
        onAllocation = [](std::size_t) { ++calls; };
        OxDbIdMapping map;
        EXPECT_EQ(drawing.deepCloneObjects(ids, drawing.namedObjectsDictionaryId(), map), Quarn::eOk);
        onAllocation = nullptr;
        return calls;
    };
    EXPECT_LT(allocationsFor(400), 3 * allocationsFor(200));
}
