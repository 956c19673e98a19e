// The update of a reference isn't an undo step. So if the user undoes another change, the reference may get older data
// back. It must then be out of date, and be updated again at the next synchronization.

#include "OwnerProperty.h"
#include "ReferenceTest.h"
#include "database/OxDbDictionary.h"
#include "database/OxTransactionManager.h"
#include "frame/base/VyreUndoDisabler.h"
#include "units/KivVarsScope.h"
#include "units/UnitTable.h"

namespace {

class UndoneUpdatesTest : public ReferenceTest {
protected:
    // Gives the source's owner property and its text the same new value, so that one expected
    // string checks both. An update that copies only one of them is then noticed.
    void publishBoth(const char16_t* text) {
        setOwner(*SmartObject<VyreDbRoadSign>(published, OxDb::kForWrite), text);
        publish(text);
    }
    // Checks the reference before and after a synchronization. Since it synchronizes by itself,
    // the caller goes on with a reference that is up to date, and the next undo or redo starts
    // from there.
    void expectReportedStatusIsCorrect(const char16_t* text, const char* when) {
        const auto hasAll = [&] { return std::get<2>(state()) == text && ownerOf(reference) == text; };
        // Fully current data passes with any status, as undoing a note, for example, need not
        // touch the text or the owner. Older data passes only with status 3.
        EXPECT_TRUE(hasAll() || std::get<0>(state()) == 3)
            << when << ": has older data, but reports that it is up to date";
        VyreDataShortcuts::synchronizeReferences(drawing);
        EXPECT_EQ(state(), State(1, false, text)) << when;
        EXPECT_TRUE(hasAll()) << when;
    }
};

using Change = void (*)(VyreDbRoadSign& sign);
// Each change touches another part of the reference, so undoing it restores a different part of
// the older state. DoNotAffectReferencesThatWereNotUpdated picks the place as changes[2], so a new
// entry belongs at the end.
const std::pair<const char*, Change> changes[] = {
    {"a description", [](VyreDbRoadSign& sign) { sign.setDescription(u"Mine"); }},
    {"a value", [](VyreDbRoadSign& sign) { sign.setString(kSignText, u"Mine"); }},
    {"a place", [](VyreDbRoadSign& sign) { sign.setLocation(OxGePoint3d(1, 2, 0)); }},
    {"a property", [](VyreDbRoadSign& sign) { setOwner(sign, u"Mine"); }},
    {"a note", [](VyreDbRoadSign& sign) { sign.setBinaryData(u"NOTE", "x", 1); }},
};

}  // namespace

TEST_F(UndoneUpdatesTest, AreRepeated) {
    for (const Form form : {Form::Flag, Form::Attribute})
        for (const bool hasDictionary : {false, true})
            for (const auto& [name, change] : changes) {
                SCOPED_TRACE(std::string(name) + (hasDictionary ? ", with a dictionary" : ""));
                published.setNull();
                publish(u"Stop");
                drawing = host().newDocument();
                reference = addReference(form, *drawing);
                // Exists before the first undo mark, so undoing the change can't remove the
                // dictionary itself.
                if (hasDictionary) SmartObject<VyreDbRoadSign>(reference, OxDb::kForWrite)->createExtensionDictionary();
                VyreDataShortcuts::synchronizeReferences(drawing);
                undoMark(drawing);
                // The change lies alone between two undo marks, and the update follows it. One
                // undo therefore goes back to the state before the change, when the reference held
                // Stop, although the source already says Go.
                change(*SmartObject<VyreDbRoadSign>(reference, OxDb::kForWrite));
                undoMark(drawing);
                publishBoth(u"Go");
                VyreDataShortcuts::synchronizeReferences(drawing);
                expectReportedStatusIsCorrect(u"Go", "changed");
                EXPECT_TRUE(undo(drawing));
                expectReportedStatusIsCorrect(u"Go", "undone");
                // A third text is published and copied before the redo. Whatever the redo brings
                // back dates from the time of Stop or Go, so it can't pass for the current Slow.
                publishBoth(u"Slow");
                VyreDataShortcuts::synchronizeReferences(drawing);
                EXPECT_TRUE(redo(drawing));
                expectReportedStatusIsCorrect(u"Slow", "redone");

                // The abort takes back both the change and the update, as both happen inside the
                // transaction. The source is in another drawing and keeps Go, so the reference
                // must notice that it is behind.
                drawing->transactions().startTransaction();
                change(*SmartObject<VyreDbRoadSign>(reference, OxDb::kForWrite));
                publishBoth(u"Go");
                VyreDataShortcuts::synchronizeReferences(drawing);
                drawing->transactions().abortTransaction();
                expectReportedStatusIsCorrect(u"Go", "aborted");
                host().closeDocument(std::exchange(drawing, nullptr));
            }
}

TEST_F(UndoneUpdatesTest, AreRepeatedIfUndoRestoresPropertySets) {
    drawing = host().newDocument();
    reference = addReference(Form::Attribute, *drawing);
    publishBoth(u"Stop");
    VyreDataShortcuts::synchronizeReferences(drawing);
    undoMark(drawing);
    OxDbObjectId sets;
    const OxDbObjectId extension = OpenedObject<VyreDbRoadSign>(reference)->extensionDictionary();
    ASSERT_EQ(SmartObject<OxDbDictionary>(extension)->getAt(u"KIV_PROPERTY_SETS", sets), Quarn::eOk);
    // The erased sets hold the owner Stop. The next update must store Go in new ones, and the undo
    // then brings the old sets back.
    SmartObject<OxDbObject>(sets, OxDb::kForWrite)->erase();
    undoMark(drawing);
    publishBoth(u"Go");
    VyreDataShortcuts::synchronizeReferences(drawing);
    EXPECT_TRUE(undo(drawing));
    expectReportedStatusIsCorrect(u"Go", "undone");
}

// The first sign with an owner also creates the definition of that property, which references then use.
TEST_F(UndoneUpdatesTest, AreRepeatedIfUndoRemovesADefinitionInUse) {
    publishBoth(u"Stop");
    drawing = host().newDocument();
    const OxDbObjectId own = addSign(*drawing, u"Own");
    reference = addReference(Form::Attribute, *drawing);
    undoMark(drawing);
    setOwner(*SmartObject<VyreDbRoadSign>(own, OxDb::kForWrite), u"Mine");
    undoMark(drawing);
    // The reference gets its owner only here, with the definition that the step has just made.
    // Undoing the step takes this definition away from under the reference, whose owner must still
    // be Stop after the next update.
    VyreDataShortcuts::synchronizeReferences(drawing);
    EXPECT_TRUE(undo(drawing));
    expectReportedStatusIsCorrect(u"Stop", "undone");
    EXPECT_TRUE(redo(drawing));
    expectReportedStatusIsCorrect(u"Stop", "redone");
    EXPECT_EQ(ownerOf(own), u"Mine");
}

// References convert the lengths of their source to the unit of their drawing.
TEST_F(UndoneUpdatesTest, AreRepeatedIfTheUnitIsRestored) {
    // Status 3 is required here without exception, since the unit has just changed and the stored
    // height no longer fits it. For example, 0.5 metres are 0.5 / 0.3048 = 1.64 feet.
    const auto expectHeight = [&](double height, const char* when) {
        EXPECT_EQ(std::get<0>(state()), 3) << when << ": has the former unit, but reports that it is up to date";
        VyreDataShortcuts::synchronizeReferences(drawing);
        EXPECT_EQ(std::get<0>(state()), 1) << when;
        EXPECT_NEAR(SmartObject<VyreDbRoadSign>(reference)->getDouble(kBoardHeight), height, 0.01) << when;
    };
    drawing = host().newDocument();
    reference = addReference(Form::Attribute, *drawing);
    VyreDataShortcuts::synchronizeReferences(drawing);
    undoMark(drawing);
    KivVarsScope(drawing, OxDb::kForWrite)->setDrawingScale(40);
    publish(u"Go");
    VyreDataShortcuts::synchronizeReferences(drawing);
    EXPECT_TRUE(undo(drawing));
    // Undoing the scale leaves the unit, and with it the copied lengths, valid, so the reference
    // needs no further update.
    EXPECT_EQ(state(), State(1, false, u"Go")) << "only the scale was restored";

    KivVarsScope(drawing, OxDb::kForWrite)->setLinearUnit(kFoot);
    expectHeight(1.64, "changed");
    EXPECT_TRUE(undo(drawing));
    expectHeight(0.5, "undone");
    EXPECT_TRUE(redo(drawing));
    expectHeight(1.64, "redone");

    // The transaction holds the set-up variables, so their change isn't notified before the references are updated.
    for (const bool isSingle : {false, true}) {
        drawing->transactions().startTransaction();
        OxDbObject* vars = nullptr;
        ASSERT_EQ(drawing->transactions().getObject(vars, KivSetupVars::idIn(drawing), OxDb::kForWrite), Quarn::eOk);
        EXPECT_EQ(static_cast<KivSetupVars*>(vars)->setLinearUnit(kMetre), Quarn::eOk);
        publish(u"Slow");
        if (isSingle) {
            const VyreUndoDisabler undoOff(drawing);
            // Declared after the disabler and so destroyed before it, which means that the sign is
            // closed while undo is still off.
            const SmartObject<VyreDbRoadSign> sign(reference, OxDb::kForWrite);
            sign->setDataReferenceUpdatePending(true);
            EXPECT_TRUE(sign->applyPendingDataReferenceUpdate());
        } else {
            VyreDataShortcuts::synchronizeReferences(drawing);
        }
        drawing->transactions().abortTransaction();
        // The redo above left the drawing in feet, and each abort returns to feet. The update
        // inside the transaction ran with metres, so the height must be converted again to 1.64.
        expectHeight(1.64, isSingle ? "aborted after an update of one reference" : "aborted");
    }
}

// One round replaces the updated object by a clone that takes over its id; the other updates the
// reference while only its own undo recording is off. In both, the reference must still notice
// after the undo that its data is older.
TEST_F(UndoneUpdatesTest, AreRepeatedAfterHandOverAndWithUndoOff) {
    for (const bool handsOver : {false, true}) {
        publishBoth(u"Stop");
        savePlan(Form::Attribute);
        openPlan();
        const auto open = [&] { return SmartObject<VyreDbRoadSign>(reference, OxDb::kForWrite); };
        undoMark(drawing);
        publishBoth(u"Go");
        if (handsOver) {
            open()->setString(kSignText, u"Mine");
            undoMark(drawing);
            VyreDataShortcuts::synchronizeReferences(drawing);
            OxDbObject* former = nullptr;
            ASSERT_EQ(oxdbOpenObject(former, reference, OxDb::kForWrite), Quarn::eOk);
            auto* const next = static_cast<OxDbObject*>(former->clone());
            // This status means that the caller now owns the former object and has to delete it,
            // while the clone has its id and is closed like any open object.
            ASSERT_EQ(former->handOverTo(next), Quarn::eObjectToBeDeleted);
            delete former;
            next->close();
            // Takes back the hand-over, which followed the second mark. The undo after the
            // branches then takes back the text Mine.
            EXPECT_TRUE(undo(drawing));
        } else {
            const auto sign = open();
            sign->disableUndoRecording(true);
            sign->setDataShortcutKey(key(), true);
            sign->disableUndoRecording(false);
        }
        EXPECT_TRUE(undo(drawing));
        expectReportedStatusIsCorrect(u"Go", handsOver ? "handed over" : "undo off");
        host().closeDocument(std::exchange(drawing, nullptr));
    }
}

// References that are marked by a flag are updated when the drawing is opened, before all undo steps.
TEST_F(UndoneUpdatesTest, DoNotAffectReferencesThatWereNotUpdated) {
    const Change removeNote = [](VyreDbRoadSign& sign) {
        OxDbObjectId note;
        ASSERT_EQ(findEntry(sign.extensionDictionary(), u"NOTE", note), Quarn::eOk);
        SmartObject<OxDbObject>(note, OxDb::kForWrite)->erase();
    };
    publishBoth(u"Stop");
    for (const Form form : {Form::Flag, Form::Attribute})
        for (const bool aborts : {false, true})
            for (const Change change : {removeNote, changes[2].second}) {
                SCOPED_TRACE(testing::Message() << int(form) << aborts << (change == removeNote));
                savePlan(form);
                openPlan();
                const auto open = [](OxDbObjectId id) { return SmartObject<VyreDbRoadSign>(id, OxDb::kForWrite); };
                setOwner(*open(reference), u"Mine");
                open(reference)->setBinaryData(u"NOTE", "x", 1);
                const OxDbObjectId another = addReference(form, *drawing);
                undoMark(drawing);

                if (aborts) drawing->transactions().startTransaction();
                change(*open(reference));
                {
                    const VyreUndoDisabler undoOff(drawing);
                    open(another)->setDataShortcutKey(key(), true);
                }
                EXPECT_EQ(stateOf(another), State(1, false, u"Stop"));
                EXPECT_TRUE(aborts ? !drawing->transactions().abortTransaction() : undo(drawing));

                EXPECT_EQ(state(), State(1, false, u"Stop"));
                VyreDataShortcuts::synchronizeReferences(drawing);
                EXPECT_EQ(ownerOf(reference), u"Mine");
                host().closeDocument(std::exchange(drawing, nullptr));
            }
}
