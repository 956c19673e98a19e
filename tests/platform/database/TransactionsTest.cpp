/*
 * Checks that nested transactions hold objects open, take changes back on an abort and tell
 * listeners about it in a fixed order. The fixture owns a drawing with two closed samples and its
 * transaction manager. Tests open the samples through the manager, end or abort the transactions,
 * and compare the notices a recorder has collected. No object may be open after a test, so a test
 * has to end or abort what it starts.
 */
#include <gtest/gtest.h>

#include "NoticeRecorder.h"

using namespace Quarn;
using namespace OxDb;
using Notices = NoticeRecorder::Notices;

namespace {

class Transactions : public testing::Test {
protected:
    void TearDown() override { EXPECT_EQ(openObjectCount(&drawing), 0); }

    // The transaction closes the object later, so callers don't. The cast is unchecked: pass only
    // ids of samples.
    Sample* get(OxDbObjectId id, OpenMode mode) {
        OxDbObject* object = nullptr;
        EXPECT_EQ(manager.getObject(object, id, mode), eOk);
        return static_cast<Sample*>(object);
    }

    OxDbDatabase drawing{false};
    OxTransactionManager& manager = *drawing.transactionManager();
    // Initialized after the drawing they are added to. Notices name objects by their place in the
    // drawing, not by their number: a third sample is reported as 3 although its number is 0.
    const OxDbObjectId id = addSample(drawing, 1), second = addSample(drawing, 2);
};

}  // namespace

TEST_F(Transactions, KeepObjectsOpenUntilTheOutermostEnds) {
    NoticeRecorder recorder(drawing);
    recorder.onEnded = [&] {
        // After the inner end, one transaction is active and still holds the sample. At the
        // outermost end the count is 0 and the sample is closed, so even a listener can open it
        // for writing.
        if (manager.numActiveTransactions()) return;
        EXPECT_EQ(OpenedObject<Sample>(id, kForWrite).status(), eOk);
    };
    manager.startTransaction();
    Sample* object = get(id, kForRead);
    manager.startTransaction();
    EXPECT_EQ(get(id, kForWrite), object);
    object->setNumber(5);
    object->setNumber(6);
    // Within a transaction, this succeeds but leaves the object open, so it can still be read
    // below.
    EXPECT_EQ(object->close(), eOk);
    get(second, kForWrite)->setText(u"x");
    EXPECT_EQ(manager.endTransaction(), eOk);
    EXPECT_EQ(object->number(), 6) << "still open";
    EXPECT_EQ(manager.endTransaction(), eOk);
    // The two changes of the first sample give one "openedForModify", and "modified" waits for the
    // outermost end.
    EXPECT_EQ(recorder.take(), (Notices{"aboutToStart 0", "started 1", "aboutToStart 1", "started 2",
                                        "openedForModify 1", "openedForModify 2", "aboutToEnd 2", "ended 1",
                                        "outermost 1", "aboutToEnd 1", "modified 1", "modified 2", "ended 0"}));
}

TEST_F(Transactions, AreCompletelyUndoneByAnAbort) {
    manager.startTransaction();
    get(id, kForWrite)->setNumber(5);
    NoticeRecorder recorder(drawing);
    manager.startTransaction();
    auto* added = new Sample;
    OxDbObjectId addedId;
    ASSERT_EQ(drawing.addOxDbObject(addedId, added), eOk);
    manager.addNewlyCreatedObject(added);
    get(id, kForWrite)->setNumber(6);
    get(second, kForWrite)->setText(u"x");
    get(second, kForWrite)->erase();
    EXPECT_EQ(manager.abortTransaction(), eOk);
    // The abort goes backwards: the erasing is reversed before the addition. The first sample has
    // no "openedForModify" here because the outer transaction had already changed it.
    EXPECT_EQ(recorder.take(),
              (Notices{"aboutToStart 1", "started 2", "appended 3", "openedForModify 2", "erased 2", "aboutToAbort 2",
                       "unerased 2", "unappended 3", "modified 1", "modified 2", "aborted 1"}));
    EXPECT_EQ(OpenedObject<Sample>(addedId).status(), ePermanentlyErased);
    EXPECT_EQ(OpenedObject<Sample>(second)->text(), u"");
    EXPECT_EQ(get(id, kForRead)->number(), 5) << "the outer transaction's change is kept";
    manager.abortTransaction();
    EXPECT_EQ(OpenedObject<Sample>(id)->number(), 1);
}

TEST_F(Transactions, KeepAnAbortedObjectUntilItsCallerClosesIt) {
    manager.startTransaction();
    auto* added = new Sample;
    OxDbObjectId addedId;
    ASSERT_EQ(drawing.addOxDbObject(addedId, added), eOk);
    added->setNumber(1);
    manager.abortTransaction();
    // The sample wasn't handed over with addNewlyCreatedObject, so the abort must leave the
    // caller's pointer usable.
    added->setNumber(2);
    EXPECT_EQ(added->close(), eOk);
    EXPECT_EQ(added->database(), nullptr);
}

TEST_F(Transactions, MayOpenMoreObjectsWhileTheyEnd) {
    manager.startTransaction();
    get(id, kForRead)->onClose = [&](Sample& object) {
        // This runs while the manager is closing objects. The second sample joins the ending
        // transaction, and must keep its change and be closed too.
        if (object.isReallyClosing()) get(second, kForWrite)->setNumber(9);
        return eOk;
    };
    EXPECT_EQ(manager.endTransaction(), eOk);
    EXPECT_EQ(OpenedObject<Sample>(second)->number(), 9);
    // Cleared without opening the sample, as closing it could call the function again when no
    // transaction is active.
    static_cast<Sample*>(ObjectStore::objectOf(id))->onClose = nullptr;
}

TEST_F(Transactions, CannotBeUsedIfNoneIsActive) {
    OxDbObject* object = nullptr;
    EXPECT_EQ(manager.getObject(object, id, kForRead), eNoActiveTransactions);
    EXPECT_EQ(manager.endTransaction(), eNoActiveTransactions);
    EXPECT_EQ(manager.abortTransaction(), eNoActiveTransactions);
    EXPECT_EQ(manager.topTransaction(), nullptr);
}

// All listeners are notified of the end, even if one of them throws.
TEST_F(Transactions, NotifyAllListenersOfTheirEnd) {
    struct : OxDbDatabaseReactor, OxTransactionReactor {
        void objectModified(const OxDbDatabase*, const OxDbObject*) override { throw 1; }
        void transactionEnded(int&, OxTransactionManager*) override { throw 2; }
        void transactionAborted(int&, OxTransactionManager*) override { throw 3; }
    } failing;
    drawing.addReactor(&failing);
    manager.addReactor(&failing);
    NoticeRecorder recorder(drawing);
    // The end comes last, so the 5 checked after the loop is a change that was kept.
    for (const bool aborts : {true, false}) {
        manager.startTransaction();
        get(id, kForWrite)->setNumber(5);
        EXPECT_THROW(aborts ? manager.abortTransaction() : manager.endTransaction(), int);
        EXPECT_EQ(manager.numActiveTransactions(), 0);
        EXPECT_EQ(recorder.take().back(), aborts ? "aborted 0" : "ended 0");
    }
    drawing.removeReactor(&failing);
    manager.removeReactor(&failing);
    EXPECT_EQ(OpenedObject<Sample>(id)->number(), 5);
}
