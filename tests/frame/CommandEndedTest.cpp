/*
 * Checks the work that is queued for the end of a command. When the outermost transaction of a
 * drawing ends, an update, a notify and a final phase run in this order, each with its callbacks
 * first and its objects after them. Listeners and callbacks append to the shared list `steps`, and
 * the tests compare that list with the expected order. Work for objects is done once, whereas a
 * callback stays registered for later commands as long as it returns true.
 */
#include <functional>

#include "database/OxTransactionManager.h"
#include "frame/base/VyreBaseServices.h"
#include "frame/base/VyreBaseTransactionReactor.h"
#include "frame/base/VyreCommandEndedCallbackMgr.h"
#include "runtime/HostRuntime.h"
#include "settings/base/VyreITreeoidObject.h"
#include "support/DrawingTest.h"

namespace {

using Steps = std::vector<std::string>;
// Shared by the listeners and callbacks of all tests, so the fixture clears it before each test.
Steps steps;

// A tree object that records how it is notified at the end of a command.
class Listener : public OxDbObject, public VyreITreeoidObject {
public:
    explicit Listener(std::string name) : name(std::move(name)) {}
    using OxDbObject::ownerId;

    bool getAttribute(VyreAttribute&, const Key&) const override { return false; }
    bool setAttribute(const VyreAttribute&, const Key&) override { return false; }

    void commandEndedUpdate(const std::uint64_t&, std::uint64_t value) override {
        // The object must already be open for writing when the update phase calls it.
        OxDbObject::assertWriteEnabled();
        steps.push_back("update " + name + std::to_string(value));
        // Runs before failOver(), so work that it adds is queued even if this update then throws.
        if (onUpdate) onUpdate(value);
        failOver(value);
    }
    void commandEndedNotify(const std::vector<std::uint64_t>& values) override {
        steps.push_back("notify " + name);
        // All values of an object arrive in one call: two values 2 for `b` give the single step
        // "notify b22".
        for (const std::uint64_t value : values) steps.back() += std::to_string(value);
        // The values are never expected to be empty here, and only the last one can cause a
        // failure.
        failOver(values.back());
    }
    void commandEndedFinal(const std::uint64_t&, std::uint64_t value) override {
        steps.push_back("final " + name + std::to_string(value));
        failOver(value);
    }

    // The value 7 stands for an object that fails. The exception is an int, which is what the
    // tests expect to leave endTransaction().
    static void failOver(std::uint64_t value) {
        if (value == 7) throw 1;
    }

    const std::string name;
    std::function<void(std::uint64_t)> onUpdate;
};

// A callback for any of the phases. `work` determines its result: true keeps the callback.
template <class Interface>
struct Callback : Interface {
    // Each phase has its own counter, because each instance of the template has its own static
    // member.
    explicit Callback(std::function<bool()> work) : work(std::move(work)) { ++alive; }
    ~Callback() override { --alive; }
    std::function<bool()> work;
    static inline int alive = 0;
};
struct Update : Callback<VyreCommandEndedUpdateCallback> {
    using Callback::Callback;
    bool call(const std::uint64_t&, bool) override { return work(); }
};
struct Notify : Callback<VyreCommandEndedNotifyCallback> {
    using Callback::Callback;
    bool call() override { return work(); }
};
struct Final : Callback<VyreCommandEndedFinalCallback> {
    using Callback::Callback;
    bool call(const std::uint64_t&) override { return work(); }
};

class CommandEndedTest : public DrawingTest {
protected:
    CommandEndedTest() { steps.clear(); }

    OxDbObjectId listen(const char* name, std::function<void(std::uint64_t)> onUpdate = {}) {
        auto* const listener = new Listener(name);
        listener->onUpdate = std::move(onUpdate);
        return add(listener);
    }
    // Runs a command without failures and returns what was done at its end.
    Steps command() {
        // Two transactions are nested, so ending the first one only closes the inner level. The
        // phases must start with the second end.
        steps.clear();
        transactions.startTransaction();
        transactions.startTransaction();
        EXPECT_EQ(transactions.endTransaction(), Quarn::eOk);
        EXPECT_EQ(steps, Steps()) << "the end of an inner transaction must not start the phases";
        EXPECT_EQ(transactions.endTransaction(), Quarn::eOk);
        // Hands over the steps and leaves the list empty for the next command.
        return std::exchange(steps, {});
    }
    static std::function<bool()> noting(const char* step, bool stays = true) {
        // The comma operator records the step first and then returns `stays`, which decides if the
        // callback is kept.
        return [=] { return steps.push_back(step), stays; };
    }

    VyreBaseServices& services = *getVyreBaseServices();
    OxTransactionManager& transactions = *drawing.transactionManager();
};

}  // namespace

TEST_F(CommandEndedTest, RunsEachPhaseOnceInOrder) {
    // `b` is updated with 1 and then with 2, and adds the same work for `a` each time. The first
    // attempt succeeds, and the second fails because that work is still waiting.
    const OxDbObjectId a = listen("a"), b = listen("b", [&](std::uint64_t value) {
                                            EXPECT_EQ(services.addUpdateObject(a, 9), value == 1);
                                        });
    // The callbacks are created and added in the reverse order of the phases, so the expected
    // order can't come from the order of adding.
    Final final(noting("final callback"));
    Notify notify(noting("notify callback"));
    Update update(noting("update callback"));
    EXPECT_TRUE(services.addFinalCallback(&drawing, &final));
    EXPECT_TRUE(services.addNotifyCallback(&drawing, &notify));
    EXPECT_TRUE(services.addUpdateCallback(&drawing, &update));
    EXPECT_FALSE(services.addUpdateCallback(&drawing, &update));
    EXPECT_FALSE(services.addUpdateCallback(nullptr, &update));

    EXPECT_TRUE(services.addFinalObject(a, 1));
    // Notify values are kept as often as they are added, unlike the update values below, where a
    // repeated 1 is refused.
    for (const std::uint64_t value : {2, 2}) EXPECT_TRUE(services.addNotifyValue(b, value));
    EXPECT_EQ(services.getNotifyValues(b).size(), 2u);
    EXPECT_TRUE(services.getNotifyValues(a).empty());
    // Added as 2 and 1, but the updates are expected in ascending order.
    for (const std::uint64_t value : {2, 1}) EXPECT_TRUE(services.addUpdateObject(b, value));
    EXPECT_FALSE(services.addUpdateObject(b, 1));
    EXPECT_FALSE(services.addUpdateObject({}, 1));
    EXPECT_TRUE(services.addUpdateObject(drawing.layerZero(), 1)) << "objects outside the tree are skipped";

    EXPECT_EQ(command(), (Steps{"update callback", "update b1", "update b2", "update a9", "notify callback",
                                "notify b22", "final callback", "final a1"}));
    // The work for objects is used up, but the callbacks returned true and run again.
    EXPECT_EQ(command(), (Steps{"update callback", "notify callback", "final callback"}));

    EXPECT_TRUE(services.removeUpdateCallback(&drawing, &update));
    EXPECT_FALSE(services.removeUpdateCallback(&drawing, &update));
    EXPECT_TRUE(services.removeNotifyCallback(&drawing, &notify));
    EXPECT_TRUE(services.removeFinalCallback(&drawing, &final));
    EXPECT_EQ(command(), Steps());
}

TEST_F(CommandEndedTest, CallbacksMayAddAndRemoveCallbacks) {
    // Each callback removes and deletes the other one, adds a third one, and returns false. So only one of them is
    // called.
    std::vector<Update*> pair;
    // `other` is captured by value because it ends with this call. `pair` is captured by
    // reference, as it is filled only after both callbacks exist.
    const auto replace = [&](int other) {
        return [&, other] {
            steps.push_back("replace");
            EXPECT_TRUE(services.removeUpdateCallback(&drawing, pair[other]));
            // Removing a callback gives it back to the caller, who must delete it.
            delete pair[other];
            // Adding succeeds, so the result is false and the running callback is deleted after
            // its call. The new one must wait for the next command.
            return !services.addUpdateCallback(&drawing, new Update(noting("added", false)));
        };
    };
    pair = {new Update(replace(1)), new Update(replace(0))};
    for (Update* const callback : pair) EXPECT_TRUE(services.addUpdateCallback(&drawing, callback));
    // This callback removes itself, so it isn't deleted.
    Final leaving([&] { return !services.removeFinalCallback(&drawing, &leaving); });
    EXPECT_TRUE(services.addFinalCallback(&drawing, &leaving));

    EXPECT_EQ(command(), Steps{"replace"});
    EXPECT_EQ(command(), Steps{"added"});
    EXPECT_EQ(command(), Steps());
    // One callback was deleted by the other, and the remaining two because they returned false.
    EXPECT_EQ(Update::alive, 0);
}

TEST_F(CommandEndedTest, TransactionsOfACallbackDoNotStartThePhasesAgain) {
    // Inside a callback, this transaction looks like a complete command. If its end started the
    // phases, "edit" would appear more than once for each callback.
    const auto edit = [&] {
        steps.push_back("edit");
        transactions.startTransaction();
        return transactions.endTransaction() == Quarn::eOk;
    };
    Update update(edit);
    Final final(edit);
    services.addUpdateCallback(&drawing, &update);
    services.addFinalCallback(&drawing, &final);
    EXPECT_EQ(command(), (Steps{"edit", "edit"}));
}

TEST_F(CommandEndedTest, NoWorkCanBeAddedDuringNotifications) {
    const OxDbObjectId a = listen("a");
    Notify notify([&] {
        // The manager can't be reached during this phase, so the services refuse new work and
        // report no values.
        EXPECT_EQ(getCommandEndedCallbackMgr(), nullptr);
        EXPECT_FALSE(services.addUpdateObject(a, 1));
        EXPECT_TRUE(services.getNotifyValues(a).empty());
        // The return after it is never reached, but gives the lambda the bool result that the
        // callback needs.
        throw 1;
        return true;
    });
    services.addNotifyCallback(&drawing, &notify);
    transactions.startTransaction();
    EXPECT_THROW(transactions.endTransaction(), int);
    // The exception must not leave the manager hidden or the state stuck in the ending
    // transaction.
    EXPECT_NE(getCommandEndedCallbackMgr(), nullptr);
    EXPECT_EQ(services.getDatabaseDataObject(&drawing)->state(), VyreBaseTransactionReactor::State::None);
}

TEST_F(CommandEndedTest, AnExceptionDoesNotDiscardOtherWork) {
    const OxDbObjectId a = listen("a"), b = listen("b"), c = listen("c");
    // Counterpart of command() for an end that fails: the exception must leave endTransaction(),
    // and the steps up to it are returned.
    const auto brokenOff = [&] {
        steps.clear();
        transactions.startTransaction();
        EXPECT_THROW(transactions.endTransaction(), int);
        return std::exchange(steps, {});
    };
    for (const OxDbObjectId id : {a, c}) services.addUpdateObject(id, 1);
    // `b` is added last but updated before `c`, so the order is that of the objects and not that
    // of adding.
    services.addUpdateObject(b, 7);
    EXPECT_EQ(brokenOff(), (Steps{"update a1", "update b7"}));
    EXPECT_FALSE(services.addUpdateObject(c, 1)) << "the object must still be waiting";
    // Only `c` is left: `a` was done, and the failed update of `b` isn't tried again.
    EXPECT_EQ(command(), Steps{"update c1"});

    // If an object throws in the notify or final phase, all objects are notified again at the end of the next command.
    const std::pair<OxDbObjectId, std::uint64_t> entries[] = {{a, 1}, {b, 7}, {c, 1}};
    for (const auto& [id, value] : entries) services.addFinalObject(id, value);
    for (int i = 0; i < 2; ++i) EXPECT_EQ(brokenOff(), (Steps{"final a1", "final b7"}));
    // The final entries are still waiting, but the notify phase throws before they are reached.
    for (const auto& [id, value] : entries) services.addNotifyValue(id, value);
    for (int i = 0; i < 2; ++i) EXPECT_EQ(brokenOff(), (Steps{"notify a1", "notify b7"}));
}

TEST_F(CommandEndedTest, ObjectsChangedInTheLastPhaseAreStillUpdated) {
    const OxDbObjectId a = listen("a");
    Update update(noting("update callback"));
    Final final([&] {
        // The end of this transaction doesn't run the update callback again, yet `a` must still be
        // updated before the command is over.
        transactions.startTransaction();
        EXPECT_TRUE(services.addUpdateObject(a, 1));
        return transactions.endTransaction() == Quarn::eOk;
    });
    services.addUpdateCallback(&drawing, &update);
    services.addFinalCallback(&drawing, &final);
    EXPECT_EQ(command(), (Steps{"update callback", "update a1"}));
}

TEST_F(CommandEndedTest, NothingRunsAfterAnAbortOrForAClosedDrawing) {
    Update update(noting("update"));
    services.addUpdateCallback(&drawing, &update);
    transactions.startTransaction();
    EXPECT_EQ(transactions.abortTransaction(), Quarn::eOk);
    // This reactor adds work while the drawing is being closed.
    struct : OxDbDatabaseReactor {
        // The reactor gets a const drawing, but adding a callback needs a mutable one.
        void goodbye(const OxDbDatabase* closing) override {
            getVyreBaseServices()->addFinalCallback(const_cast<OxDbDatabase*>(closing), &final);
        }
        Final final{noting("final")};
    } late;
    {
        OxDbDatabase other;
        OxDbDatabase* const side = &other;
        services.addUpdateCallback(side, &update);
        services.addUpdateObject(other.layerZero(), 1);
        // The drawing is closed at the end of this block with work still queued. `late` is
        // declared outside, so it and its callback outlive the drawing.
        other.addReactor(&late);
    }
    EXPECT_EQ(steps, Steps());
    // Closing a drawing drops its callbacks without deleting them.
    EXPECT_EQ(Update::alive, 1);
}

TEST_F(CommandEndedTest, TheStateIsThatOfTheInnermostTransaction) {
    using State = VyreBaseTransactionReactor::State;
    VyreBaseTransactionReactor& reactor = *services.getDatabaseDataObject(&drawing);
    OxDbDatabase other;
    EXPECT_EQ(reactor.state(), State::None);
    transactions.startTransaction();
    other.transactionManager()->startTransaction();
    EXPECT_EQ(reactor.state(), State::Started);
    int count = 0;
    // The reactor is called directly with the manager of another drawing, and must ignore it.
    reactor.transactionAboutToAbort(count, other.transactionManager());
    EXPECT_EQ(reactor.state(), State::Started) << "another drawing's transaction";

    // The condition is the callback's result, so it stays registered only if the state was right
    // during the phase. The removal below succeeds only in that case.
    Update update([&] { return reactor.state() == State::AboutToEnd && !reactor.isOutermostEnding(); });
    services.addUpdateCallback(&drawing, &update);
    transactions.endTransaction();
    EXPECT_TRUE(services.removeUpdateCallback(&drawing, &update))
        << "the outermost transaction must still be about to end";
    EXPECT_EQ(reactor.state(), State::None);
    // No transaction of this drawing is open, so the mere report of a start must not change the
    // state.
    reactor.transactionStarted(count, &transactions);
    EXPECT_EQ(reactor.state(), State::None);
    EXPECT_EQ(services.getDatabaseDataObject(nullptr), nullptr);
}
