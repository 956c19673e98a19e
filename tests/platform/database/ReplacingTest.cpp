/*
 * Checks what happens to ids, owners and notifications when an object is cloned, replaced by a
 * successor or swapped with another one. The fixture provides three sample objects, two of which
 * have the numbers 1 and 2, so a test can tell by its number which object an id leads to.
 * Replacing and swapping are also undone, which must bring back the former object under its id.
 */
#include <gtest/gtest.h>

#include "NoticeRecorder.h"
#include "database/OxDbIdMapping.h"
#include "database/OxDbProxy.h"
#include "runtime/resbuf.h"

using namespace Quarn;
using namespace OxDb;

namespace {

class Replacing : public testing::Test {
protected:
    void TearDown() override { EXPECT_EQ(openObjectCount(&drawing), 0); }

    int number(OxDbObjectId id) { return OpenedObject<Sample>(id)->number(); }

    OxDbDatabase drawing{false};
    const OxDbObjectId owner = addSample(drawing), id = addSample(drawing, 1), other = addSample(drawing, 2);
};

}  // namespace

TEST_F(Replacing, ClonesHaveEqualFieldsButNoIdAndNoOwner) {
    OpenedObject<Sample>(id, kForWrite)->setOwnerId(owner);
    // The clone is in no drawing, so the test owns it and has to delete it.
    const std::unique_ptr<OxRxObject> clone(OpenedObject<Sample>(id)->clone());
    const auto* copy = dynamic_cast<Sample*>(clone.get());
    ASSERT_TRUE(copy);
    EXPECT_EQ(copy->number(), 1);
    EXPECT_TRUE(copy->ownerId().isNull() && copy->objectId().isNull());
    EXPECT_EQ(std::make_unique<Sample>()->copyFrom(&drawing), eWrongObjectType);
}

TEST_F(Replacing, HandOverGivesTheNewObjectTheOldId) {
    undoMark(&drawing);
    OxDbObject* old = nullptr;
    ASSERT_EQ(oxdbOpenObject(old, id, kForRead), eOk);
    const OxDbHandle handle = old->handle();
    auto* successor = new Sample;
    successor->setNumber(9);
    EXPECT_EQ(old->handOverTo(successor), eInvalidInput) << "not open for write";
    ASSERT_EQ(old->upgradeOpen(), eOk);
    // The successor must be new. An object that is already in the drawing has an id of its own.
    EXPECT_EQ(old->handOverTo(static_cast<Sample*>(ObjectStore::objectOf(other))), eInvalidInput);
    ResbufChain stamp;
    stamp.add(1001, u"App").add(1070, 3);
    old->setXData(stamp.get());
    old->setOwnerId(owner);

    // Is created after the changes above, so it records just the handover and what follows.
    NoticeRecorder recorder(drawing);
    // This status means success. The old object has left the drawing, and the caller must now
    // delete it.
    EXPECT_EQ(old->handOverTo(successor), eObjectToBeDeleted);
    EXPECT_EQ(old->database(), nullptr);
    delete old;
    EXPECT_EQ(successor->objectId(), id);
    EXPECT_EQ(successor->handle(), handle);
    EXPECT_EQ(successor->ownerId(), owner);
    EXPECT_TRUE(resbufEqual(ResbufChain(successor->xData(u"App")).get(), stamp.get()));
    successor->setNumber(10);
    successor->close();
    // The handover and the later change of the number cause a single notice.
    EXPECT_EQ(recorder.take(), (NoticeRecorder::Notices{"modified 2"}));

    // The second round shows that undo and redo can be repeated. The states alternate between the
    // number 1 without an owner and the number 10 with one.
    for (int round = 0; round < 2; ++round) {
        undo(&drawing);
        EXPECT_EQ(number(id), 1);
        EXPECT_TRUE(OpenedObject<Sample>(id)->ownerId().isNull());
        redo(&drawing);
        EXPECT_EQ(number(id), 10);
        EXPECT_EQ(OpenedObject<Sample>(id)->ownerId(), owner);
    }
}

// Without its class, the object could never be read again by its module.
TEST_F(Replacing, UndoRestoresTheClassOfAnObjectWhoseModuleIsNotLoaded) {
    const auto unloaded = std::make_shared<FiledClass>();
    OxDbObject* old = OxDbProxy::make(unloaded, false);
    OxDbObjectId proxy;
    ASSERT_EQ(drawing.addOxDbObject(proxy, old), eOk);
    undoMark(&drawing);
    auto* successor = new Sample;
    ASSERT_EQ(old->handOverTo(successor), eObjectToBeDeleted);
    delete old;
    successor->close();
    undo(&drawing);
    // The restored proxy must refer to the very same class, since the pointers are compared.
    EXPECT_EQ(OxDbProxy::of(OpenedObject<OxDbObject>(proxy).get())->originalClass(), unloaded);
}

TEST_F(Replacing, TheSuccessorOfAnErasedObjectIsErased) {
    undoMark(&drawing);
    OxDbObject* old = nullptr;
    ASSERT_EQ(oxdbOpenObject(old, id, kForWrite), eOk);
    old->erase();
    auto* successor = new Sample;
    ASSERT_EQ(old->handOverTo(successor), eObjectToBeDeleted);
    delete old;
    successor->close();
    // The successor itself was never erased. It takes over the state that belongs to the id.
    EXPECT_TRUE(id.isErased());
    undo(&drawing);
    EXPECT_EQ(number(id), 1);

    // An object can't swap ids with its owner, because it would then own itself.
    OpenedObject<Sample>(id, kForWrite)->setOwnerId(owner);
    EXPECT_EQ(OpenedObject<Sample>(id, kForWrite)->swapIdWith(owner), eInvalidInput);
    EXPECT_EQ(OpenedObject<Sample>(owner, kForWrite)->swapIdWith(id), eInvalidInput);
}

TEST_F(Replacing, SwappedObjectsExchangeIdsAndRemainOpenInATransaction) {
    undoMark(&drawing);
    auto& transactions = *drawing.transactionManager();
    transactions.startTransaction();
    OxDbObject* first = nullptr;
    ASSERT_EQ(transactions.getObject(first, id, kForWrite), eOk);
    first->setOwnerId(owner);
    OxDbObjectId goesTo;
    // Is called during the swap with the map of exchanged ids, and looks up where the first object
    // goes.
    static_cast<Sample*>(first)->onSwap = [&](OxDbIdMapping& places) {
        OxDbIdPair pair{id, {}};
        if (places.compute(pair)) goesTo = pair.target;
    };
    EXPECT_EQ(first->swapIdWith(other), eOk);
    EXPECT_EQ(goesTo, other);
    EXPECT_EQ(first->objectId(), other);
    // Also closes the object that was opened by the transaction, so no `close` is needed after the
    // swap.
    transactions.endTransaction();
    EXPECT_EQ(number(id), 2);
    EXPECT_EQ(number(other), 1);
    // The owner was set on the object with the number 1, but the object with the number 2 has it
    // now.
    EXPECT_EQ(OpenedObject<Sample>(id)->ownerId(), owner) << "the owner belongs to the id";
    undo(&drawing);
    EXPECT_EQ(number(id), 1);
}
