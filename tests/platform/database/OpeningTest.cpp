/*
 * Checks when an object of a drawing can be opened, upgraded and closed, and which status is
 * returned otherwise. The fixture adds one sample object with the number 7 and keeps a direct
 * pointer to it, so that tests can install callbacks and look at the object whatever its open
 * state is. Tests that open it through `open` find it in `opened` and must close it themselves,
 * because the teardown counts objects that are still open. The tests at the end need no sample
 * object: they convert handles to text and look them up in a drawing.
 */
#include <gtest/gtest.h>

#include "NoticeRecorder.h"
#include "database/OxDbLine.h"
#include "database/OxDbSymbolTable.h"

using namespace Quarn;
using namespace OxDb;

namespace {

class Opening : public testing::Test {
protected:
    // Runs after each test of the fixture, so a forgotten `close` fails the test even if its own
    // checks passed.
    void TearDown() override { EXPECT_EQ(openObjectCount(&drawing), 0); }

    // Tries to open the object for read, write and notify, and closes it again. Returns the three statuses.
    std::array<ErrorStatus, 3> ask() {
        // The open modes serve as indexes, so the answers are in the order read, write, notify.
        std::array<ErrorStatus, 3> answers;
        for (const OpenMode mode : {kForRead, kForWrite, kForNotify}) {
            // Starts with a pointer that isn't null, so that the check below proves that a failed
            // attempt resets it to null.
            OxDbObject* object = sample;
            answers[mode] = oxdbOpenObject(object, id, mode);
            EXPECT_EQ(object, answers[mode] ? nullptr : sample);
            if (object) object->close();
        }
        return answers;
    }
    void open(OpenMode mode) { ASSERT_EQ(oxdbOpenObject(opened, id, mode), eOk); }

    using Answers = std::array<ErrorStatus, 3>;
    // The order of these members matters: `id` is created in `drawing`, and `sample` is looked up
    // by `id`.
    OxDbDatabase drawing{false};
    const OxDbObjectId id = addSample(drawing, 7);
    Sample* const sample = static_cast<Sample*>(ObjectStore::objectOf(id));
    OxDbObject* opened = nullptr;
};

// Calls a function when it is notified that an object was modified.
struct Listener : OxDbDatabaseReactor {
    explicit Listener(std::function<void()> call) : call(std::move(call)) {}
    void objectModified(const OxDbDatabase*, const OxDbObject*) override { call(); }
    std::function<void()> call;
};

}  // namespace

TEST_F(Opening, DependsOnHowTheObjectIsAlreadyOpen) {
    EXPECT_EQ(ask(), (Answers{0, 0, 0})) << "closed";

    open(kForRead);
    // Another reader is admitted next to the first one, but a writer is refused as long as
    // somebody reads.
    EXPECT_EQ(ask(), (Answers{0, eHeldForRead, 0})) << "open for read";
    opened->close();

    open(kForWrite);
    EXPECT_EQ(ask(), (Answers{eWasOpenForWrite, eWasOpenForWrite, 0})) << "open for write";
    opened->close();

    open(kForNotify);
    EXPECT_EQ(ask(), (Answers{0, eWasOpenForWrite, 0})) << "open for notify";
    opened->close();

    // Marks the object as being read without opening it. Even readers are then refused, with the
    // same status as for an object that is open for write.
    drawing.objects().beginReading(id, sample);
    EXPECT_EQ(ask(), (Answers{eWasOpenForWrite, eWasOpenForWrite, 0})) << "being read";
    drawing.objects().endReading(id);

    // The zeros match neither of the expectations below, so a callback that is never called is
    // noticed.
    Answers during{};
    Listener listener([&] { during = ask(); });
    drawing.addReactor(&listener);
    // The change notifies the listener, which calls `ask` in the middle of the notification.
    // Reading is possible at that moment, writing isn't.
    OpenedObject<Sample>(id, kForWrite)->setNumber(8);
    drawing.removeReactor(&listener);
    EXPECT_EQ(during, (Answers{0, eBusyNotifying, 0})) << "notifying its listeners";

    OpenedObject<Sample>(id, kForWrite)->setText(u"a");
    // While undo is applied, even opening for notify is refused, which succeeded in all the states
    // above.
    sample->onUndo = [&] { during = ask(); };
    undo(&drawing);
    EXPECT_EQ(during, (Answers{eWasOpenForUndo, eWasOpenForUndo, eWasOpenForUndo})) << "undo is being applied";
}

TEST_F(Opening, FailsForErasedObjectsAndClosedDrawings) {
    OxDbObject* object = sample;
    EXPECT_EQ(oxdbOpenObject(object, {}, kForRead), eNullObjectId);
    EXPECT_EQ(object, nullptr);

    OpenedObject<Sample>(id, kForWrite)->erase();
    // Erasing only marks the object. Its id remains valid, and the object can still be opened if
    // the last argument asks for erased objects, with its number intact.
    EXPECT_TRUE(id.isValid() && id.isErased());
    EXPECT_EQ(OpenedObject<Sample>(id).status(), eWasErased);
    EXPECT_EQ(OpenedObject<Sample>(id, kForRead, true)->number(), 7);

    auto other = std::make_unique<OxDbDatabase>(false);
    const OxDbObjectId gone = addSample(*other);
    EXPECT_EQ(gone.database(), other.get());
    // The id outlives its drawing. From here on, it must answer every question without the object
    // or the drawing: with false, null or a status.
    other.reset();
    EXPECT_FALSE(gone.isValid() || gone.isErased() || gone.isEffectivelyErased());
    EXPECT_EQ(gone.database(), nullptr);
    EXPECT_EQ(gone.objectClass(), nullptr);
    EXPECT_EQ(OpenedObject<Sample>(gone).status(), ePermanentlyErased);
    EXPECT_NE(addSample(drawing), gone) << "ids are never reused";
}

TEST_F(Opening, ObjectsOfAnErasedOwnerAreEffectivelyErased) {
    const OxDbObjectId child = addSample(drawing);
    OpenedObject<Sample>(child, kForWrite)->setOwnerId(id);
    EXPECT_FALSE(child.isEffectivelyErased());
    // Now each of the two objects owns the other one. The search for an erased owner must end
    // nevertheless, and it finds none yet.
    OpenedObject<Sample>(id, kForWrite)->setOwnerId(child);
    EXPECT_FALSE(child.isEffectivelyErased()) << "a ring of owners doesn't cause an endless loop";
    OpenedObject<Sample>(id, kForWrite)->erase();
    EXPECT_TRUE(child.isEffectivelyErased() && !child.isErased());
}

TEST_F(Opening, SmartObjectsRestoreTheFormerMode) {
    open(kForRead);
    // The object is already open for read, so the smart object has to raise the access for this
    // statement and lower it again afterwards.
    SmartObject<Sample>(id, kForWrite)->setNumber(8);
    EXPECT_TRUE(opened->isReadEnabled() && !opened->isWriteEnabled());
    opened->close();

    open(kForWrite);
    EXPECT_EQ(SmartObject<Sample>(id)->number(), 8);
    EXPECT_EQ(SmartObject<Sample>(opened, kForWrite)->number(), 8);
    EXPECT_TRUE(opened->isWriteEnabled());
    opened->close();

    open(kForNotify);
    // An object that is open for notify can't be read directly. The smart object in the next line
    // makes it readable, but only for as long as it exists.
    EXPECT_THROW(sample->number(), OxDbAccessError);
    EXPECT_EQ(SmartObject<Sample>(id)->number(), 8);
    EXPECT_FALSE(opened->isReadEnabled());
    opened->close();

    EXPECT_EQ(SmartObject<Sample>(id)->number(), 8) << "closed";
    // This object has no id and is never opened, so the smart object must accept a bare pointer
    // without looking for a drawing.
    Sample loose;
    SmartObject<Sample>(&loose, kForWrite)->setNumber(3);
    EXPECT_EQ(loose.number(), 3) << "in no drawing";
}

TEST_F(Opening, FailsIfTheObjectHasAnotherClass) {
    class Other : public Sample {
    public:
        // Returns the description of a class to which the sample doesn't belong. Both wrappers
        // must then report a status instead of handing out a pointer of the wrong type.
        static OxRxClass* desc() { return OxRxClass::desc(); }
    };
    EXPECT_EQ(OpenedObject<Other>(id).status(), eWrongObjectType);
    EXPECT_EQ(SmartObject<Other>(id).status(), eWrongObjectType);
}

TEST_F(Opening, ForcedWriteAccessIgnoresReaders) {
    open(kForRead);
    {
        accessOxDbObjectForWrite access(opened);
        sample->setNumber(9);
        // Ends the forced access early. Although `access` still exists, the object is merely open
        // for read again, so the next setter throws.
        access.revert();
        EXPECT_THROW(sample->setNumber(10), OxDbAccessError);
    }
    opened->close();
    {
        // Here, the object isn't open at all. The access ends with the block, without a call of
        // `revert`.
        const accessOxDbObjectForWrite access(sample);
        sample->setNumber(11);
    }
    EXPECT_EQ(SmartObject<Sample>(id)->number(), 11);
}

TEST(LockedLayers, AllowOnlyForcedWriteAccess) {
    OxDbDatabase drawing;
    auto* const line = new OxDbLine;
    OxDbObjectId id;
    ASSERT_EQ(drawing.addOxDbObject(id, line), eOk);
    line->close();
    // The line was never given a layer. That it is refused below shows that it lies on layer zero.
    OpenedObject<OxDbLayerTableRecord>(drawing.layerZero(), kForWrite)->setIsLocked(true);

    EXPECT_EQ(OpenedObject<OxDbLine>(id, kForWrite).status(), eLayerLocked);
    // Remains open for read until the end of the test, so that upgrading and forced access are
    // tried on an object that is already open.
    const OpenedObject<OxDbLine> reader(id);
    ASSERT_TRUE(reader);
    EXPECT_EQ(line->upgradeOpen(), eLayerLocked);
    EXPECT_EQ(SmartObject<OxDbLine>(id, kForWrite).status(), eLayerLocked);
    const accessOxDbObjectForWrite access(line);
    line->setLinetypeScale(3);
    EXPECT_EQ(line->linetypeScale(), 3);
}

TEST_F(Opening, CanBeUpgradedAndDowngraded) {
    open(kForRead);
    EXPECT_EQ(opened->upgradeOpen(), eOk);
    EXPECT_EQ(opened->upgradeOpen(), eWasOpenForWrite);
    EXPECT_EQ(opened->downgradeOpen(), eOk);
    {
        const OpenedObject<Sample> reader(id);
        // The second reader prevents the upgrade. It closes at the end of the block, and `opened`
        // remains open for read.
        EXPECT_EQ(opened->upgradeOpen(), eHeldForRead);
    }
    opened->close();

    open(kForNotify);
    EXPECT_EQ(opened->upgradeFromNotify(), eOk);
    EXPECT_TRUE(opened->isWriteEnabled());
    opened->downgradeToNotify();
    EXPECT_FALSE(opened->isWriteEnabled());
    opened->close();

    open(kForWrite);
    OxDbObject* follower = nullptr;
    ASSERT_EQ(oxdbOpenObject(follower, id, kForNotify), eOk);
    EXPECT_EQ(follower->upgradeFromNotify(), eWasOpenForWrite);
    // The upgrade has failed, so this call has nothing to take back. It must not take the write
    // access away from `opened`, which is checked below.
    follower->downgradeToNotify();
    follower->close();
    EXPECT_TRUE(opened->isWriteEnabled());
    opened->close();
}

TEST_F(Opening, ListenersAreNotifiedOnceMoreIfAListenerCausesAnUpdate) {
    // Keeps the number equal to the length of the text whenever the object is closed. The first
    // change sets the text to "a", so the number becomes 1 before the listeners are called.
    sample->onClose = [](Sample& s) {
        if (s.number() != s.text().GetLength()) s.setNumber(s.text().GetLength());
        return eOk;
    };
    std::vector<int> seen;
    Listener first([&] { seen.push_back(sample->number()); });
    // Makes the text longer on every call. After the first round it is "aa" and the number is 2,
    // which `first` sees in the second round. There is no third round, because otherwise the two
    // would go on forever.
    Listener second([&] { SmartObject<Sample>(id, kForWrite)->setText(sample->text() + u"a"); });
    for (Listener* const listener : {&first, &second}) drawing.addReactor(listener);
    OpenedObject<Sample>(id, kForWrite)->setText(u"a");
    for (Listener* const listener : {&first, &second}) drawing.removeReactor(listener);
    EXPECT_EQ(seen, (std::vector{1, 2}));
}

// Each object changes whenever the one before it has changed, and a listener changes them all.
TEST_F(Opening, ALongChainOfChangesNeedsFewNotifications) {
    struct Chain : OxDbDatabaseReactor {
        void objectModified(const OxDbDatabase*, const OxDbObject* object) override {
            ++calls;
            SmartObject<Sample>(object->objectId(), kForWrite)->setText(u"a");
            // Only objects of the chain change while this listener is attached, so the search
            // succeeds and adding 1 yields at most `ids.end()`.
            const auto next = std::ranges::find(ids, object->objectId()) + 1;
            if (next != ids.end()) OpenedObject<Sample>(*next, kForWrite)->setText(u"b");
        }
        std::vector<OxDbObjectId> ids;
        int calls = 0;
    } chain;
    while (chain.ids.size() < 16) {
        chain.ids.push_back(addSample(drawing));
        static_cast<Sample*>(ObjectStore::objectOf(chain.ids.back()))->onClose = [](Sample& changed) {
            if (changed.isModified()) changed.setNumber(changed.number() + 1);
            return eOk;
        };
    }
    drawing.addReactor(&chain);
    OpenedObject<Sample>(chain.ids[0], kForWrite)->setText(u"b");
    drawing.removeReactor(&chain);
    // For 16 objects, this allows about 12 calls each. If every link of the chain doubled the
    // number of calls, there would be tens of thousands.
    EXPECT_LT(chain.calls, 200);
}

TEST_F(Opening, ClosingRunsSubClose) {
    std::vector<bool> reallyClosing;
    sample->onClose = [&](Sample& s) {
        reallyClosing.push_back(s.isReallyClosing());
        SmartObject<Sample>(id, kForWrite)->setNumber(s.number() + 1);  // `subClose` may change the object
        return eNotApplicable;
    };
    NoticeRecorder recorder(drawing);
    open(kForRead);
    open(kForRead);
    // The status of the callback is passed on to the caller, but the object is closed all the
    // same. The first of the two calls leaves one reader, so only the second one is really
    // closing.
    EXPECT_EQ(opened->close(), eNotApplicable);
    EXPECT_EQ(opened->close(), eNotApplicable);
    EXPECT_EQ(reallyClosing, (std::vector{false, true}));
    EXPECT_EQ(recorder.take(),
              (NoticeRecorder::Notices{"openedForModify 1", "modified 1", "openedForModify 1", "modified 1"}));

    sample->onClose = [](Sample&) -> ErrorStatus { throw 1; };
    open(kForRead);
    // The exception reaches the caller, yet the object must count as closed, or the teardown would
    // fail.
    EXPECT_THROW(opened->close(), int);
    // The wrapper in the next line closes the object too, and the callback would throw again.
    sample->onClose = nullptr;
    // The number was 7, and each of the two successful closes added 1.
    EXPECT_EQ(OpenedObject<Sample>(id)->number(), 9);
}

TEST(Handles, ConvertToTextAndToTwoHalves) {
    // Contains the smallest and the greatest value, and 0x100000000, whose low half is 0 and whose
    // high half is 1.
    const std::pair<std::uint64_t, const char16_t*> cases[]{
        {0, u"0"}, {0x2F, u"2F"}, {0xFFFFFFFFFFFFFFFF, u"FFFFFFFFFFFFFFFF"}, {0x100000000, u"100000000"}};
    for (const auto& [value, text] : cases) {
        EXPECT_EQ(OxDbHandle(value).text(), text);
        EXPECT_EQ(OxDbHandle(text).value(), value);
        EXPECT_EQ(OxDbHandle(OxDbHandle(value).low(), OxDbHandle(value).high()).value(), value);
    }
    // A single wrong digit makes the whole handle null. The valid start of the text isn't used.
    EXPECT_TRUE(OxDbHandle(u"12G").isNull());
}

TEST(Handles, FindObjectsEvenIfThereAreGaps) {
    OxDbDatabase drawing(false);
    std::vector<OxDbObjectId> ids;
    // The step depends on the handle: 1, 3, 4, 6, 7, 9, 10 and so on. Every third number, such as
    // 2, 5 and 8, is left out.
    for (std::uint64_t handle = 1; handle < 2000; handle += 1 + handle % 3)
        ids.push_back(drawing.objects().reserve(OxDbHandle(handle)));
    for (const OxDbObjectId id : ids) EXPECT_EQ(drawing.objects().find(id.handle()), id);
    EXPECT_TRUE(drawing.objects().find(OxDbHandle()).isNull());
    EXPECT_TRUE(drawing.objects().find(OxDbHandle(2)).isNull());
    EXPECT_TRUE(drawing.objects().find(OxDbHandle(5000)).isNull());
    // 7 is already taken and also lower than the last reserved handle, so the result is a null id.
    EXPECT_TRUE(drawing.objects().reserve(OxDbHandle(7)).isNull()) << "handles must be higher than existing ones";
}
