/*
 * Checks undo and redo of a drawing. Changes go into a log that undo marks divide into steps, and
 * a step is taken back or repeated as a whole. The tests make changes, go back and forth, and
 * compare the drawing with states saved earlier; the growth of the log shows how much was
 * recorded. Others let allocations fail or listeners throw, and check that objects, names and ids
 * still agree and the log remains usable. Samples opened in a single expression are closed at its
 * end, so their changes are complete before the next statement.
 */
#include <gtest/gtest.h>

#include <map>

#include "NoticeRecorder.h"
#include "database/ObjectHooks.h"
#include "database/OxDbDictionary.h"
#include "database/OxDbGeoData.h"
#include "database/OxDbSymbolTable.h"
#include "filers/DwgRecorder.h"
#include "runtime/resbuf.h"
#include "support/FailingAllocations.h"

using namespace Quarn;
using namespace OxDb;
using Notices = NoticeRecorder::Notices;

namespace {

class Undo : public testing::Test {
protected:
    void TearDown() override { EXPECT_EQ(openObjectCount(&drawing), 0); }

    // Opens erased objects too, which is needed to reverse an erasing with `erase(false)`.
    OpenedObject<Sample> write(OxDbObjectId id) { return OpenedObject<Sample>(id, kForWrite, true); }
    // Returns all fields of all objects, and whether the objects are erased.
    std::vector<DwgRecord> content() {
        std::vector<DwgRecord> records;
        for (std::size_t i = 0; i < drawing.objects().size(); ++i) {
            const OpenedObject<Sample> object(drawing.objects().idAt(i), kForRead, true);
            // The record is added before the object is checked, so an id without an object gets an
            // empty record, and record i belongs to the i-th id.
            DwgRecorder filer(records.emplace_back(), OxDbDwgFiler::kUndoFiler, &drawing);
            if (!object) continue;
            object->dwgOutFields(&filer);
            filer.writeBool(object->isErased());
        }
        return records;
    }

    OxDbDatabase drawing{false};
    const OxDbObjectId id = addSample(drawing, 1);
};

// Builds the extended data of one application: its name followed by one integer.
ResbufChain stamp(const char16_t* application, int value) {
    ResbufChain groups;
    groups.add(1001, application).add(1070, value);
    return groups;
}

}  // namespace

TEST_F(Undo, AndRedoRestoreEveryByte) {
    // Each change is a separate step. Some changes save the whole object, others only single fields.
    const std::function<void()> changes[]{
        [&] { write(id)->setNumber(2); },
        [&] { write(id)->setText(u"one"); },
        [&] {
            // Mixes both ways of saving in one step. The first text change saves only "one", and
            // the number change then saves the whole object with "two" and 2. Undo must apply the
            // records backwards to arrive at "one" and 2 again.
            const auto object = write(id);
            object->setText(u"two");
            object->setNumber(3);
            object->setText(u"three");
            object->setNumber(4);
        },
        [&] { write(id)->setXData(stamp(u"VyreBase", 5).get()); },
        [&] { addSample(drawing, 6); },
        [&] { write(id)->setOwnerId(drawing.objects().idAt(1)); },
        [&] { write(id)->erase(); },
        [&] { write(id)->erase(false); },
    };
    // Separates the sample added by the fixture from the first change, so that undo doesn't remove
    // it.
    undoMark(&drawing);
    // `states[i]` is the content before change i, and `states[i + 1]` the content after it.
    std::vector<std::vector<DwgRecord>> states{content()};
    for (const auto& change : changes) {
        change();
        undoMark(&drawing);
        states.push_back(content());
        // Add an empty record to the earlier states for each object that didn't exist yet.
        for (auto& state : states) state.resize(states.back().size());
    }
    // The second round undoes steps that were redone, so it fails if redo doesn't leave them as
    // complete as they were.
    for (int round = 0; round < 2; ++round) {
        // Counts from the last index down to 0. The test comes before the decrement, so the
        // unsigned index isn't used after it wraps.
        for (std::size_t i = std::size(changes); i-- > 0;) {
            ASSERT_TRUE(undo(&drawing));
            EXPECT_EQ(content(), states[i]) << "undo of change " << i;
        }
        for (std::size_t i = 0; i < std::size(changes); ++i) {
            ASSERT_TRUE(redo(&drawing));
            EXPECT_EQ(content(), states[i + 1]) << "redo of change " << i;
        }
        EXPECT_FALSE(redo(&drawing));
    }
}

TEST_F(Undo, SavesAWholeObjectOnlyOnceInAStep) {
    // Returns by how many records a change lengthens the log.
    const auto recordsOf = [&](auto&& change) {
        const std::size_t before = drawing.undoLog().position();
        change();
        return drawing.undoLog().position() - before;
    };
    const auto addTen = [&] {
        // Opens and closes the sample each time, so what was saved must be remembered for the step
        // and not just for one opening.
        for (int i = 0; i < 10; ++i) {
            const auto object = write(id);
            object->setNumber(object->number() + 1);
        }
    };
    undoMark(&drawing);
    EXPECT_EQ(recordsOf(addTen), 1);
    drawing.transactions().startTransaction();  // the transaction may be undone separately
    EXPECT_EQ(recordsOf(addTen), 1);
    drawing.transactions().abortTransaction();
    EXPECT_EQ(write(id)->number(), 11);
    // The abort has brought the number from 21 back to 11. The next changes need a record again,
    // although the step is still the same one. Undo then applies the records from before and after
    // the transaction, which leads from 21 to 1.
    EXPECT_EQ(recordsOf(addTen), 1);
    EXPECT_TRUE(undo(&drawing));
    EXPECT_EQ(write(id)->number(), 1);
    EXPECT_TRUE(redo(&drawing));
    EXPECT_EQ(write(id)->number(), 21);
}

// Code that looks for an entry may create it, which isn't recorded for undo. If undo or redo restores another object of
// the same name, that object gets its name back.
TEST_F(Undo, GivesARestoredObjectItsNameBack) {
    // The fixture's drawing starts empty, but this test needs a named objects dictionary.
    OxDbDatabase named;
    const auto entry = [&] {
        OxDbObjectId found;
        OpenedObject<OxDbDictionary>(named.namedObjectsDictionaryId())->getAt(u"Units", found);
        return found;
    };
    // Makes a sample named "Units". Without `isStep`, recording is off until the sample is closed,
    // so that nothing of its creation gets into the log.
    const auto make = [&](bool isStep) {
        named.disableUndoRecording(!isStep);
        auto* const made = new Sample;
        OxDbObjectId id;
        EXPECT_EQ(OpenedObject<OxDbDictionary>(named.namedObjectsDictionaryId(), kForWrite)->setAt(u"Units", made, id),
                  eOk);
        made->close();
        named.disableUndoRecording(false);
        return id;
    };
    const auto erase = [&] { OpenedObject<Sample>(entry(), kForWrite)->erase(); };
    // Checks that one object has the name and the other has given way. The owner is compared too,
    // since the entry and the object's link to its dictionary must agree.
    const auto expectEntry = [&](OxDbObjectId present, OxDbObjectId other) {
        EXPECT_EQ(entry(), present);
        EXPECT_TRUE(other.isErased());
        EXPECT_EQ(OpenedObject<Sample>(present)->ownerId(), named.namedObjectsDictionaryId());
    };

    undoMark(&named);
    const OxDbObjectId first = make(true);
    undoMark(&named);
    EXPECT_TRUE(undo(&named));
    // Undo has freed the name, and an unrecorded sample now takes it. Redo brings the first sample
    // back, so the second must be erased, and the next undo must give it the name again.
    const OxDbObjectId second = make(false);
    EXPECT_TRUE(redo(&named));
    expectEntry(first, second);
    EXPECT_TRUE(undo(&named));
    EXPECT_EQ(entry(), second);
    EXPECT_TRUE(redo(&named));

    undoMark(&named);
    erase();
    undoMark(&named);
    // The first sample is erased in one step, and the unrecorded third one gets its number in the
    // next. The undo before the loop takes back only that number. Within the loop, undoing and
    // redoing the erasing exchanges the two samples.
    const OxDbObjectId third = make(false);
    OpenedObject<Sample>(third, kForWrite)->setNumber(3);
    undoMark(&named);
    EXPECT_TRUE(undo(&named));
    for (int round = 0; round < 2; ++round) {
        EXPECT_TRUE(undo(&named));
        expectEntry(first, third);
        EXPECT_TRUE(redo(&named));
        expectEntry(third, first);
    }
    EXPECT_TRUE(redo(&named));
    EXPECT_EQ(OpenedObject<Sample>(entry())->number(), 3);

    // An abort must settle the names as undo does: the third sample returns, and the fourth, which
    // took its name meanwhile, is erased.
    named.transactions().startTransaction();
    erase();
    const OxDbObjectId fourth = make(false);
    named.transactions().abortTransaction();
    expectEntry(third, fourth);
    EXPECT_EQ(openObjectCount(&named), 0);
}

// In a single step, an object was renamed, and another one was created with its former name and erased. Undo restores
// the second object only for a moment.
TEST_F(Undo, GivesARenamedObjectItsFormerName) {
    OxDbDatabase named;
    // Opens the dictionary for a single expression. Holding it open for writing would get in the
    // way of the next opening and of undo.
    const auto dictionary = [&] { return OpenedObject<OxDbDictionary>(named.namedObjectsDictionaryId(), kForWrite); };
    const auto entry = [&](const char16_t* name) {
        OxDbObjectId found;
        dictionary()->getAt(name, found);
        return found;
    };
    const auto make = [&] {
        auto* const made = new Sample;
        OxDbObjectId id;
        EXPECT_EQ(dictionary()->setAt(u"Units", made, id), eOk);
        made->close();
        return id;
    };
    const auto makeOnDemand = [&] {
        named.disableUndoRecording(true);
        make();
        named.disableUndoRecording(false);
    };
    // Made before the mark, so undoing the step renames this sample but doesn't remove it.
    const OxDbObjectId own = make();
    undoMark(&named);
    EXPECT_EQ(dictionary()->rename(u"Units", u"Own units"), eOk);
    makeOnDemand();
    OpenedObject<Sample>(entry(u"Units"), kForWrite)->erase();
    undoMark(&named);
    // This sample isn't recorded and holds "Units" when undo begins.
    makeOnDemand();
    for (int round = 0; round < 2; ++round) {
        // Going backwards, undo first restores the erased sample, which takes "Units" from the
        // latest one. It then reverses the renaming, and the name has to pass on to `own`. Only
        // this final result is checked.
        EXPECT_TRUE(undo(&named));
        EXPECT_EQ(entry(u"Units"), own);
        EXPECT_TRUE(entry(u"Own units").isNull());
        EXPECT_TRUE(redo(&named));
        EXPECT_EQ(entry(u"Own units"), own);
    }
}

TEST_F(Undo, NeverLeavesEntriesHalfChangedIfMemoryRunsOut) {
    OxDbDatabase named;
    OxDbObjectId from, to, part, replaced;
    // Makes the dictionaries "A" and "B", each with a sample named "Part", so that moving the one
    // from "A" to "B" has an entry to replace.
    for (auto [name, owner, entry] : {std::tuple{u"A", &from, &part}, {u"B", &to, &replaced}}) {
        ASSERT_EQ(findOrMakeEntry<OxDbDictionary>(named.namedObjectsDictionaryId(), name, *owner), eOk);
        ASSERT_EQ(findOrMakeEntry<Sample>(*owner, u"Part", *entry), eOk);
    }
    OxDbObjectId layer;
    ASSERT_EQ(addNewRecord<OxDbLayerTableRecord>(named.layerTableId(), u"Walls", layer), eOk);
    // Collects what a change could leave half done: the owner of the part, the layer found under
    // its first and its present name, the geographic data, and both names in both dictionaries. A
    // name that isn't found leaves a null id in the list, so lists can be compared as a whole.
    const auto state = [&] {
        std::vector<OxDbObjectId> places{OpenedObject<Sample>(part)->ownerId()};
        const OpenedObject<OxDbSymbolTable> layers(named.layerTableId());
        for (const CString& name : {CString(u"Walls"), OpenedObject<OxDbLayerTableRecord>(layer)->getName()})
            layers->getAt(name, places.emplace_back());
        oxdbGetGeoDataObjId(&named, places.emplace_back());
        for (const OxDbObjectId dictionary : {from, to})
            for (const auto* const name : {u"Part", u"Own part"}) findEntry(dictionary, name, places.emplace_back());
        return places;
    };
    const auto open = [](OxDbObjectId dictionary) { return OpenedObject<OxDbDictionary>(dictionary, kForWrite); };
    const std::pair<const char*, std::function<ErrorStatus()>> changes[] = {
        {"move and replace",
         [&] {
             OxDbObjectId id;
             return open(to)->setAt(u"Part", OpenedObject<Sample>(part, kForWrite).get(), id);
         }},
        {"rename", [&] { return open(from)->rename(u"Part", u"Own part"); }},
        {"remove", [&] { return open(from)->remove(u"Part"); }},
        {"add geographic data",
         [&] {
             // The pointer frees the object if adding it fails. After a success the drawing owns
             // it, so it is released and only closed.
             auto place = std::make_unique<OxDbGeoData>();
             const ErrorStatus status = place->postToDb(&named);
             if (!status) place.release()->close();
             return status;
         }},
        {"rename a layer",
         [&] {
             return OpenedObject<OxDbLayerTableRecord>(layer, kForWrite)
                 ->setName(u"Walls and fences of the neighbours");
         }},
    };
    const auto before = state();
    for (const auto& [name, change] : changes) {
        SCOPED_TRACE(name);
        failEachAllocation([&](auto&& fail) {
            // Stays false if the failure leaves the change by an exception. A change that returns
            // is done if its status is eOk, which is zero.
            bool isDone = false;
            undoMark(&named);
            fail([&] { isDone = !change(); });
            // The state must differ exactly if the change reports success. A failed change that
            // moved an entry or a successful one that did nothing would both be found here.
            EXPECT_EQ(state() != before, isDone);
            undoMark(&named);
            // A failed change has left nothing to take back, and undo could reach an earlier step
            // instead.
            if (isDone) undo(&named);
            EXPECT_EQ(state(), before);
        });
    }
    // The change that fails follows another change of the open dictionary, which must be kept.
    for (const bool renames : {false, true})
        failEachAllocation([&](auto&& fail) {
            undoMark(&named);
            {
                // The dictionary remains open for both changes. Restoring it to its state at
                // opening would therefore lose the first renaming too, which `renamed` would
                // reveal.
                const auto entries = open(from);
                ASSERT_EQ(entries->rename(u"Part", u"Own part"), eOk);
                const auto renamed = state();
                bool isDone = false;
                fail([&] {
                    isDone = !(renames ? entries->rename(u"Own part", u"Part") : entries->remove(u"Own part"));
                });
                EXPECT_EQ(state() != renamed, isDone);
            }
            undoMark(&named);
            // Needed even after a failure, because the first renaming belongs to this step.
            undo(&named);
            EXPECT_EQ(state(), before);
        });
    EXPECT_EQ(openObjectCount(&named), 0);
}

TEST_F(Undo, SavesNoOtherObjectsWhenAnEntryChanges) {
    OxDbDatabase named;
    const OxDbObjectId index = addSample(named, 1);
    OxDbObjectId part;
    ASSERT_EQ(findOrMakeEntry<Sample>(named.namedObjectsDictionaryId(), u"Part", part), eOk);
    undoMark(&named);
    // Changes the sample and tells whether that added a record. Within a step this should be so
    // only the first time, even though each call opens the sample anew.
    const auto savesIndex = [&] {
        const std::size_t records = named.undoLog().position();
        write(index)->setNumber(2);
        return named.undoLog().position() > records;
    };
    EXPECT_TRUE(savesIndex());
    {
        const OpenedObject<OxDbDictionary> entries(named.namedObjectsDictionaryId(), kForWrite);
        EXPECT_EQ(entries->rename(u"Part", u"Own part"), eOk);
        // Changing an entry may protect itself against failures, but must not make unrelated
        // objects count as unsaved, or large drawings would be saved again and again.
        EXPECT_FALSE(savesIndex());
        EXPECT_EQ(entries->remove(u"Own part"), eOk);
        EXPECT_FALSE(savesIndex());
    }
    // One undo takes back the sample's number as well as the renaming and the removal of the
    // entry.
    EXPECT_TRUE(undo(&named));
    EXPECT_EQ(write(index)->number(), 1);
    EXPECT_EQ(findEntry(named.namedObjectsDictionaryId(), u"Part", part), eOk);
}

// Lets each memory allocation fail in turn: either only this one, or all later ones too.
TEST_F(Undo, KeepsObjectsAndStepsIntactIfMemoryRunsOut) {
    const OxDbObjectId second = addSample(drawing, 2);
    for (const OxDbObjectId each : {id, second}) write(each)->setText(u"a text before");
    undoMark(&drawing);
    const auto before = content();
    // Gives the step records of different kinds: single fields, whole objects, extended data and
    // an erasing.
    for (const OxDbObjectId each : {id, second}) {
        const auto object = write(each);
        object->setText(u"a text of its own");
        object->setNumber(5);
        object->setXData(stamp(u"VyreBase", 5).get());
        object->setNumber(6);
    }
    write(second)->erase();
    undoMark(&drawing);
    const auto after = content();
    // `failures` counts attempts that didn't succeed, to prove at the end that failures really
    // occurred. `places` is the highest allocation tried while only one fails at a time.
    int failures = 0, places = 0;
    // What follows a failed attempt: the same way again, the way back at once, a new undo mark
    // first, or another attempt that fails too.
    enum Next { GoOn, TakeBack, BeginACommand, FailAgain };
    // Goes `there` with one failing allocation after another and returns with `back`. `start` and
    // `end` are the contents on the two sides, so the same code tests undo and redo.
    const auto tryEach = [&](bool failsAfterwards, Next next, const auto& there, const auto& back, const auto& start,
                             const auto& end) {
        bool hasFailed = true;
        // With `failsAfterwards`, all later allocations fail too. A failed attempt then adds a record, so the next
        // attempts need more memory. Limit their number, so that the loop ends.
        for (int call = 1; hasFailed && (!failsAfterwards || call < places) && !HasFailure(); ++call) {
            if (!failsAfterwards) places = std::max(places, call);
            SCOPED_TRACE("allocation " + std::to_string(call));
            bool isDone = false;
            // Once `call` exceeds the number of allocations needed, nothing fails and the loop
            // ends.
            hasFailed =
                runWithFailingAllocation({call, false, failsAfterwards}, [&] { isDone = there(&drawing); }).hasFailed;
            failures += !isDone;
            // After a single failure, the objects must be as they were. If all later allocations
            // fail too, restoring them can fail as well, so this is checked only after the way
            // back.
            EXPECT_TRUE(isDone || failsAfterwards || content() == start);
            if (!isDone && next == GoOn) isDone = there(&drawing);
            if (!isDone && next == BeginACommand) undoMark(&drawing);
            if (!isDone && next == FailAgain) {
                runWithFailingAllocation({5}, [&] { isDone = there(&drawing); });
                EXPECT_TRUE(isDone || content() == start);
            }
            EXPECT_TRUE(!isDone || content() == end);
            // If the content is already that of the start, going back is not required and could
            // leave the step under test. Otherwise it must succeed, even from a state that was
            // only partly changed.
            EXPECT_TRUE(content() == start || back(&drawing));
            EXPECT_EQ(content(), start);
            // Goes both ways once more without failures, to show that the log is still complete.
            EXPECT_TRUE(there(&drawing));
            EXPECT_EQ(content(), end);
            EXPECT_TRUE(back(&drawing));
            EXPECT_EQ(content(), start);
        }
    };
    // `false` has to come first, since it determines `places`, the limit for the rounds with
    // `true`.
    for (const bool failsAfterwards : {false, true})
        for (const Next next : {GoOn, TakeBack, BeginACommand, FailAgain}) {
            tryEach(failsAfterwards, next, undo, redo, after, before);
            // Each call of tryEach returns to where it started. This moves on to the state in
            // which redo can be tested, and the redo below returns for the next round.
            EXPECT_TRUE(undo(&drawing));
            tryEach(failsAfterwards, next, redo, undo, before, after);
            EXPECT_TRUE(redo(&drawing));
        }
    EXPECT_GT(failures, 20);
}

TEST_F(Undo, CompletesAStepEvenIfListenersThrow) {
    struct : OxDbDatabaseReactor {
        void objectModified(const OxDbDatabase*, const OxDbObject*) override { throw 1; }
    } failing;
    for (const int number : {2, 3}) {
        undoMark(&drawing);
        write(id)->setNumber(number);
    }
    drawing.addReactor(&failing);
    // The exception gets out, but only after the step is complete: the numbers go from 3 to 2 and
    // then to 1. If the first undo had stopped halfway, the second would not arrive at 1.
    for (const int number : {2, 1}) {
        EXPECT_THROW(undo(&drawing), int);
        EXPECT_EQ(OpenedObject<Sample>(id)->number(), number);
    }
    drawing.removeReactor(&failing);
    for (const int number : {2, 3}) {
        EXPECT_TRUE(redo(&drawing));
        EXPECT_EQ(OpenedObject<Sample>(id)->number(), number);
    }
}

// Tests the swap with a listener that throws, and with a failure of each memory allocation. Followers must always know
// which object has which id.
TEST_F(Undo, ReversesIdSwapsCompletelyEvenAfterFailures) {
    // Static, because the function installed below captures nothing.
    static std::map<OxDbObjectId, int> numbers;
    struct Following {
        // Follows objects by id as they come and go. The destructor removes the function again, or
        // it would also be called in later tests.
        Following() {
            objectHooks().followers[ObjectHooks::Module].appended = [](OxDbObject& object, bool comes) {
                numbers.erase(object.objectId());
                if (comes) numbers[object.objectId()] = static_cast<Sample&>(object).number();
            };
        }
        ~Following() { objectHooks().followers[ObjectHooks::Module] = {}; }
    } const following;
    struct : OxTransactionReactor {
        void objectIdSwapped(const OxDbObject*, const OxDbObject*, OxTransactionManager*) override { throw 1; }
    } failing;
    const OxDbObjectId other = addSample(drawing, 2);
    undoMark(&drawing);
    // Set by hand: the first sample was added before the follower existed, and addSample sets the
    // number only after adding, when the follower has already read it.
    numbers = {{id, 1}, {other, 2}};
    // Compares the follower's numbers with those of the opened samples on each call, then tells
    // whether the ids are swapped. At first `id` leads to 1, after a swap to 2.
    const auto areTraded = [&] {
        const std::map<OxDbObjectId, int> present{{id, write(id)->number()}, {other, write(other)->number()}};
        EXPECT_EQ(numbers, present);
        return numbers[id] == 2;
    };
    const auto trade = [&] { return write(id)->swapIdWith(other, true) == eOk; };

    // Fails while the references are being updated, when the swap can still be given up. It must
    // then be reversed completely.
    write(other)->onSwap = [](OxDbIdMapping&) { throw std::bad_alloc(); };
    EXPECT_THROW(trade(), std::bad_alloc);
    write(other)->onSwap = nullptr;
    EXPECT_FALSE(areTraded()) << "the references to them weren't updated";

    drawing.transactions().addReactor(&failing);
    // This listener hears of the swap when it is finished. Its exception reaches the caller, but
    // the swap stays and can be undone.
    EXPECT_THROW(trade(), int);
    drawing.transactions().removeReactor(&failing);
    EXPECT_TRUE(areTraded());
    EXPECT_TRUE(undo(&drawing));
    EXPECT_FALSE(areTraded());

    const auto tryEach = [&](auto&& act, auto&& takeBack) {
        failEachAllocation([&](auto&& fail) {
            const bool before = areTraded();
            bool isDone = false;
            fail([&] { isDone = act(); });
            // A failure may strike before or after the swap, so either result is accepted. It must
            // only be a whole one, which areTraded checks, and must be reversible.
            EXPECT_TRUE(!isDone || areTraded() != before);
            EXPECT_TRUE(areTraded() == before || takeBack());
            EXPECT_EQ(areTraded(), before);
        });
    };
    const auto undoIt = [&] { return undo(&drawing); };
    tryEach(trade, undoIt);
    // The attempts above end with the ids not swapped, so undo needs a new swap to work on.
    EXPECT_TRUE(trade());
    tryEach(undoIt, [&] { return redo(&drawing); });
}

TEST_F(Undo, CannotBeRedoneAfterANewChange) {
    undoMark(&drawing);
    write(id)->setNumber(2);
    EXPECT_TRUE(undo(&drawing));
    // Starts from the restored state, so the undone step no longer fits and must be dropped.
    write(id)->setNumber(3);
    EXPECT_FALSE(redo(&drawing));
    EXPECT_EQ(OpenedObject<Sample>(id)->number(), 3);
}

TEST_F(Undo, IncludesChangesMadeByListeners) {
    // Always sets the number of the second sample to twice the number of the first one.
    struct Doubling : OxDbDatabaseReactor {
        void objectModified(const OxDbDatabase*, const OxDbObject* changed) override {
            if (changed->objectId() == from)
                OpenedObject<Sample>(to, kForWrite)->setNumber(2 * static_cast<const Sample*>(changed)->number());
        }
        OxDbObjectId from, to;
    } doubling;
    doubling.from = id;
    // Added before the listener is registered. Its number 2 already is twice the first one, so the
    // rule holds for the original state too.
    doubling.to = addSample(drawing, 2);
    drawing.addReactor(&doubling);
    undoMark(&drawing);
    for (const int number : {5, 6, 7}) {
        // The sample is closed here, and the listener changes the other one before the mark. Both
        // changes therefore belong to one step.
        write(id)->setNumber(number);
        undoMark(&drawing);
    }
    const auto numbers = [&] {
        return std::pair(OpenedObject<Sample>(id)->number(), OpenedObject<Sample>(doubling.to)->number());
    };
    for (int round = 0; round < 2; ++round) {
        for (const int number : {6, 5, 1}) {
            ASSERT_TRUE(undo(&drawing));
            // One undo must take back both numbers, as from 7 and 14 to 6 and 12. Listeners are
            // also called during undo, and what this one does then must not discard the steps that
            // redo needs.
            EXPECT_EQ(numbers(), std::pair(number, 2 * number));
        }
        for (const int number : {5, 6, 7}) {
            ASSERT_TRUE(redo(&drawing));
            EXPECT_EQ(numbers(), std::pair(number, 2 * number));
        }
        EXPECT_FALSE(redo(&drawing));
    }
    drawing.removeReactor(&doubling);
}

TEST_F(Undo, IgnoresChangesMadeWhileRecordingWasOff) {
    // Belongs to the step before the mark, so the undo below doesn't reach it.
    write(id)->setNumber(2);
    undoMark(&drawing);
    write(id)->setText(u"x");
    drawing.disableUndoRecording(true);
    write(id)->setNumber(3);
    EXPECT_EQ(write(id)->undoFiler(), nullptr);
    drawing.disableUndoRecording(false);
    // Switches recording off for this sample alone. The setting must outlast this opening, as the
    // change is made in the next one.
    write(id)->disableUndoRecording(true);
    write(id)->setNumber(4);
    write(id)->disableUndoRecording(false);
    EXPECT_TRUE(undo(&drawing));
    EXPECT_EQ(OpenedObject<Sample>(id)->text(), u"");
    // The text change saved only the text. Had it saved the whole object, undo would have brought
    // the number back to 2.
    EXPECT_EQ(OpenedObject<Sample>(id)->number(), 4);
}

TEST_F(Undo, DoesNotRestoreObjectsErasedWhileRecordingWasOff) {
    undoMark(&drawing);
    write(id)->erase();
    ASSERT_TRUE(undo(&drawing));
    drawing.disableUndoRecording(true);
    write(id)->erase();
    drawing.disableUndoRecording(false);
    // Redo finds the sample already erased. The undo after it must not bring the sample back,
    // since the erasing that counts was not recorded.
    for (bool (*const way)(OxDbDatabase*) : {redo, undo}) {
        EXPECT_TRUE(way(&drawing));
        EXPECT_TRUE(id.isErased());
    }
}

TEST_F(Undo, OfAnAdditionKeepsTheIdWithoutAnObject) {
    undoMark(&drawing);
    const OxDbObjectId added = addSample(drawing, 2);
    NoticeRecorder recorder(drawing);
    undo(&drawing);
    // The id outlives its object, so ids kept elsewhere stay valid and lead to the object again
    // after redo.
    EXPECT_TRUE(added.isValid());
    EXPECT_EQ(OpenedObject<Sample>(added).status(), ePermanentlyErased);
    redo(&drawing);
    EXPECT_EQ(OpenedObject<Sample>(added)->number(), 2);
    EXPECT_EQ(recorder.take(), (Notices{"unappended 2", "reappended 2"}));
}

TEST_F(Undo, ForgetsAnAdditionIfAListenerThrows) {
    struct : OxDbDatabaseReactor {
        void objectAppended(const OxDbDatabase*, const OxDbObject*) override { throw 1; }
    } failing;
    // Registered before the failing listener, so it hears of the addition before the exception and
    // then has to hear that it was withdrawn.
    NoticeRecorder recorder(drawing);
    drawing.addReactor(&failing);
    const std::size_t recorded = drawing.undoLog().position();
    // A failed addition leaves the object with its caller. The pointer keeps it until the second
    // attempt succeeds and the drawing takes it over.
    auto made = std::make_unique<Sample>();
    OxDbObjectId added;
    EXPECT_THROW(static_cast<void>(drawing.addOxDbObject(added, made.get())), int);
    drawing.removeReactor(&failing);
    EXPECT_EQ(recorder.take(), (Notices{"appended 2", "unappended 2"}));
    // Both the caller's id and the object's own are cleared, without which the object couldn't be
    // added again as a new one.
    EXPECT_TRUE(added.isNull() && made->objectId().isNull());
    EXPECT_EQ(drawing.undoLog().position(), recorded);
    EXPECT_EQ(drawing.addOxDbObject(added, made.get()), eOk);
    made.release()->close();
}

TEST_F(Undo, PreventsChangesThatCannotBeRecorded) {
    struct Unsaved : Sample {
        Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler*) const override { return eOutOfMemory; }
    };
    auto* const object = new Unsaved;
    OxDbObjectId added;
    ASSERT_EQ(drawing.addOxDbObject(added, object), eOk);
    object->close();
    undoMark(&drawing);
    // Opening for writing works, since the object is saved only when it is about to change.
    const OpenedObject<OxDbObject> opened(added, kForWrite);
    // assertWriteEnabled saves the object before the number is assigned. It must throw if that
    // fails, because setNumber has no status to check and would go on to make a change that undo
    // can't reverse.
    EXPECT_THROW(object->setNumber(5), std::bad_alloc);
    EXPECT_EQ(object->number(), 0);
}

TEST_F(Undo, RecordsNothingIfErasingIsRefused) {
    undoMark(&drawing);
    const auto object = write(id);
    // Set before the position of the log is read, so only the refused erasing could add records.
    object->onErase = [](bool) { return eNotApplicable; };
    const std::size_t recorded = drawing.undoLog().position();
    NoticeRecorder recorder(drawing);
    EXPECT_EQ(object->erase(), eNotApplicable);
    EXPECT_FALSE(id.isErased());
    EXPECT_EQ(recorder.take(), Notices{});
    EXPECT_EQ(drawing.undoLog().position(), recorded);
}

TEST_F(Undo, ExtendedDataIsReplacedForEachApplication) {
    const auto object = write(id);
    ResbufChain both = stamp(u"A", 1);
    both.append(stamp(u"B", 2).release());
    EXPECT_EQ(object->setXData(both.get()), eOk);
    // Replaces the data of "A" only. That of "B" must remain although the new chain doesn't
    // mention it.
    EXPECT_EQ(object->setXData(stamp(u"A", 3).get()), eOk);
    EXPECT_TRUE(resbufEqual(ResbufChain(object->xData(u"A")).get(), stamp(u"A", 3).get()));
    EXPECT_TRUE(resbufEqual(ResbufChain(object->xData(u"B")).get(), stamp(u"B", 2).get()));
    EXPECT_EQ(object->xData(u"C"), nullptr);
    // The order counts in this comparison: replaced data moves to the end, so "B" now precedes
    // "A".
    ResbufChain all = stamp(u"B", 2);
    all.append(stamp(u"A", 3).release());
    EXPECT_TRUE(resbufEqual(ResbufChain(object->xData()).get(), all.get()));
    EXPECT_EQ(object->setXData(nullptr), eInvalidInput);

    // If memory runs out, the former data must not be lost.
    const ResbufChain one = stamp(u"B", 4);
    failEachAllocation([&](auto&& fail) {
        // Remains an error if the call throws before it returns a status. The data of "B" must
        // then still be 2, and after a success it must be 4.
        ErrorStatus status = eOutOfMemory;
        fail([&] { status = object->setXData(one.get()); });
        EXPECT_TRUE(resbufEqual(ResbufChain(object->xData(u"A")).get(), stamp(u"A", 3).get()));
        EXPECT_TRUE(resbufEqual(ResbufChain(object->xData(u"B")).get(), stamp(u"B", status ? 2 : 4).get()));
        // Puts the 2 back, so that each attempt starts from the same data.
        EXPECT_EQ(object->setXData(stamp(u"B", 2).get()), eOk);
    });
}
