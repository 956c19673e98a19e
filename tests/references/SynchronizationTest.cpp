// When a drawing is opened, its references are synchronized: they copy their sources' data again if these have changed.

#include <filesystem>
#include <functional>

#include "ReferenceTest.h"
#include "Utils/messages/VyreEventLog.h"
#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbIdMapping.h"
#include "database/OxDbLine.h"
#include "frame/base/DatabaseHooks.h"
#include "host/DrawingLife.h"
#include "machine/Machine.h"
#include "machine/ModuleTable.h"
#include "projects/DataShortcutCheckers.h"
#include "references/VyreDependentFile.h"
#include "text/Encodings.h"
#include "units/KivVarsScope.h"
#include "units/UnitTable.h"
#include "utilities/VyreProgress.h"

namespace {

// Many tests follow one path: savePlan stores a drawing whose reference holds the source's present
// data, publish writes the source again, and openPlan or synchronizeReferences lets the reference
// catch up, after which state() is compared. savePlan leaves the handle of its reference in
// handle, and openPlan uses that handle to find the reference, so a test that wants to look at
// another reference must set handle before it calls openPlan.
class SynchronizationTest : public ReferenceTest {
protected:
    // Adds the published sign to the drawing's list of shortcuts.
    VyreDataShortcutValue& addShortcut() {
        VyreDataShortcutValue value;
        value.setSourceFileName(sourceFile);
        value.setHandle(published.handle());
        VyreDataShortcuts& shortcuts = *VyreDataShortcuts::getDataShortcuts(drawing);
        shortcuts.addShortcut(key(), value);
        // Returns the entry in the list itself, not the local value, so that a test can later give
        // the shortcut another handle or file. It must not be used once the list has been cleared
        // or the drawing closed.
        return *shortcuts.findValue(key(), false);
    }
};

// Writes the content at the new path before it deletes the old file. If writing fails, && skips
// the deletion, so the content isn't lost.
void moveFile(const CString& from, const CString& to) {
    EXPECT_TRUE(writeWholeFile(to, readWholeFile(from).value()) && deleteFile(from));
}

}  // namespace

TEST_F(SynchronizationTest, UpdatesAReferenceWhenItsSourceHasChanged) {
    struct Case {
        const char* name;
        std::function<void()> change;
        // The parts are the status, whether the last update failed, and the text of the sign.
        // Status 1 means that the data are current, 3 that they are outdated. A failed update
        // keeps the old data, hence {3, true, "Stop"}.
        State expected;
        // The folder from which the plan is opened. Only the case that moves the files needs
        // another one.
        CString folder = u"C:\\Job\\";
    };
    const Case cases[] = {
        {"unchanged", [] {}, {1, false, u"Stop"}},
        {"changed", [&] { publish(u"Go"); }, {1, false, u"Go"}},
        {"an older version was restored",
         [&] {
             // The new text is saved first, then the file is dated back by 24 hours, so it is
             // older than the version that the reference has copied. The update must therefore
             // react to any other time, not just to a later one.
             publish(u"Go");
             const std::string file = toMachinePath(sourceFile);
             std::filesystem::last_write_time(file, std::filesystem::last_write_time(file) - std::chrono::hours(24));
         },
         {1, false, u"Go"}},
        {"moved with its drawing",
         [] {
             // Both files leave C:\Job, so the path under which the source was known no longer
             // exists. It can still be found because its place relative to the plan is the same.
             for (const char16_t* name : {u"source.dwg", u"plan.dwg"})
                 moveFile(CString(u"C:\\Job\\") + name, CString(u"C:\\Moved\\") + name);
         },
         {1, false, u"Stop"},
         u"C:\\Moved\\"},
        {"missing", [] { deleteFile(sourceFile); }, {3, true, u"Stop"}},
        {"damaged", [] { EXPECT_TRUE(writeWholeFile(sourceFile, "no drawing")); }, {3, true, u"Stop"}},
        {"object erased", [&] { publish(u"Go", [](VyreDbRoadSign& sign) { sign.erase(); }); }, {3, true, u"Stop"}},
    };
    // Seven cases in two forms give 14 runs. Each run has to start from a fresh source and plan,
    // because the run before may have deleted or damaged the source.
    for (const Form form : {Form::Flag, Form::Attribute})
        for (const auto& [name, change, expected, folder] : cases) {
            SCOPED_TRACE(std::string(name) + (form == Form::Flag ? ", by flag" : ", by attribute"));
            publish(u"Stop");
            savePlan(form);
            // The change must come after savePlan, so that the plan already holds "Stop", and
            // before openPlan, which synchronizes.
            change();
            openPlan(folder + u"plan.dwg");
            EXPECT_EQ(state(), expected);
            // undo returns false if there is nothing to undo.
            EXPECT_FALSE(undo(drawing)) << "opening must not add an undo step";

            // A failure isn't final: once the source is usable again, synchronizing the drawing
            // that is still open must copy the data and clear the failure.
            if (std::get<1>(expected)) {
                publish(u"Back");
                VyreDataShortcuts::synchronizeReferences(drawing);
                EXPECT_EQ(state(), State(1, false, u"Back"));
            }
            // Sets drawing to null while the document is closed, so that no pointer to a closed
            // document remains.
            host().closeDocument(std::exchange(drawing, nullptr));
        }
}

// References contain the lengths of their source in the unit of their own drawing.
TEST_F(SynchronizationTest, ConvertsReferencesThatWereCopiedToADrawingWithAnotherUnit) {
    drawing = host().newDocument();
    // The source has metres, so after the first synchronization the board height of 0.5 is held
    // here as 0.5 / 0.3048, about 1.64 feet.
    KivVarsScope(drawing, OxDb::kForWrite)->setLinearUnit(kFoot);
    OxArray<OxDbObjectId> copied;
    copied.append(addReference(Form::Flag, *drawing));
    VyreDataShortcuts::synchronizeReferences(drawing);
    OxDbDatabase metric(true, true);
    // Records which clone belongs to which original. compute below takes the original's id from
    // the pair and fills in the id of the clone.
    OxDbIdMapping map;
    ASSERT_EQ(drawing->wblockCloneObjects(copied, metric.modelSpaceId(), map, OxDb::kKeepPresent), Quarn::eOk);
    // The clone arrives with the number in feet. The source's file hasn't changed, so its time
    // alone gives no reason to copy the data again; the different unit has to.
    VyreDataShortcuts::synchronizeReferences(&metric);
    OxDbIdPair pair{copied[0], {}};
    ASSERT_TRUE(map.compute(pair));
    EXPECT_EQ(OpenedObject<VyreDbRoadSign>(pair.target)->getDouble(kBoardHeight), 0.5);
}

TEST_F(SynchronizationTest, ConvertsReferencesAfterTheUnitOfTheirDrawingHasChanged) {
    // The conversion has to happen on both ways: by a synchronization of the open drawing, and
    // when the drawing is saved with the new unit and opened again.
    for (const bool isOpenedAgain : {false, true}) {
        savePlan(Form::Attribute);
        openPlan();
        // Changes the unit after the reference got its data in metres, while the source stays as
        // it is.
        KivVarsScope(drawing, OxDb::kForWrite)->setLinearUnit(kFoot);
        if (isOpenedAgain) {
            EXPECT_EQ(host().saveDocumentAs(drawing, u"C:\\Job\\plan.dwg"), Quarn::eOk);
            host().closeDocument(drawing);
            openPlan();
        } else {
            VyreDataShortcuts::synchronizeReferences(drawing);
        }
        // 0.5 m / 0.3048 = 1.6404 feet, which is within 0.01 of 1.64.
        EXPECT_NEAR(OpenedObject<VyreDbRoadSign>(reference)->getDouble(kBoardHeight), 1.64, 0.01);
        host().closeDocument(std::exchange(drawing, nullptr));
    }
}

TEST_F(SynchronizationTest, ConvertsReferencesAfterTheUnitOfTheirSourceHasChanged) {
    savePlan(Form::Attribute);
    // The unit must be set before publish, which writes the source's file. The number 0.5 stays
    // the same and now means feet.
    KivVarsScope(&source, OxDb::kForWrite)->setLinearUnit(kFoot);
    publish(u"Stop");
    openPlan();
    // 0.5 feet * 0.3048 = 0.1524 m. The text is "Stop" as before, so only the length shows that
    // the source was read again.
    EXPECT_NEAR(OpenedObject<VyreDbRoadSign>(reference)->getDouble(kBoardHeight), 0.1524, 1e-9);
}

TEST_F(SynchronizationTest, ConvertsReferencesThatGotTheirDataBeforeTheUnitChanged) {
    drawing = host().newDocument();
    addShortcut();
    reference = addReference(Form::Attribute, *drawing);
    // The state below is already current although nothing has been synchronized yet. The later
    // synchronization thus meets a reference with valid data in the former unit.
    SmartObject<VyreDbRoadSign>(reference, OxDb::kForWrite)->setDataShortcutKey(key(), true);
    EXPECT_EQ(state(), State(1, false, u"Stop"));
    KivVarsScope(drawing, OxDb::kForWrite)->setLinearUnit(kFoot);
    VyreDataShortcuts::synchronizeReferences(drawing);
    EXPECT_NEAR(OpenedObject<VyreDbRoadSign>(reference)->getDouble(kBoardHeight), 1.64, 0.01);
}

TEST_F(SynchronizationTest, DoesNotAcceptASourceOfAnotherClass) {
    savePlan(Form::Flag);
    // The next savePlan overwrites handle, but the first plan is opened last and needs its own.
    const OxDbHandle byFlag = handle;
    // Another folder keeps the second plan from replacing the first.
    savePlan(Form::Attribute, u"C:\\Moved\\plan.dwg");
    {
        OxDbObject* sign = nullptr;
        ASSERT_EQ(oxdbOpenObject(sign, published, OxDb::kForWrite), Quarn::eOk);
        auto* const line = new OxDbLine;
        // The line takes the sign's place in the drawing, so the handle in the references still
        // finds an object, but one of another class. The result tells the caller to delete the
        // sign, which the drawing no longer owns.
        EXPECT_EQ(sign->handOverTo(line), Quarn::eObjectToBeDeleted);
        line->close();
        delete sign;
    }
    EXPECT_EQ(source.saveAs(sourceFile), Quarn::eOk);
    openPlan(u"C:\\Moved\\plan.dwg");
    EXPECT_EQ(state(), State(3, true, u"Stop"));
    host().closeDocument(drawing);
    // openPlan looks for the reference with this handle, which belongs to the first plan.
    handle = byFlag;
    openPlan();
    EXPECT_EQ(state(), State(3, true, u"Stop"));
}

TEST_F(SynchronizationTest, ReadsEachSourceDrawingOnce) {
    OxDbDatabase* const plan = host().newDocument();
    std::vector<OxDbHandle> handles;
    for (int i = 0; i < 5; ++i) handles.push_back(addReference(Form::Attribute, *plan).handle());
    // Opening the plan below leaves this number unchanged, so it counts the reading of sources,
    // not that of the plan itself. All later expectations are relative to it.
    const std::size_t before = filesRead();
    VyreDataShortcuts::synchronizeReferences(plan);
    EXPECT_EQ(filesRead(), before + 1);
    // The progress counts references, not files: five steps although one file is read.
    EXPECT_EQ(VyreProgress::ended().back().total, 5);
    EXPECT_EQ(VyreProgress::ended().back().position, 5);
    // Synchronizes again without a change. If this read the source once more, the count after the
    // plan is opened would be too high.
    VyreDataShortcuts::synchronizeReferences(plan);
    EXPECT_EQ(host().saveDocumentAs(plan, u"C:\\Job\\plan.dwg"), Quarn::eOk);
    host().closeDocument(plan);
    // Any of the five would do. The fourth shows that the references after the first have got
    // their data too.
    handle = handles[3];
    openPlan();
    EXPECT_EQ(filesRead(), before + 1) << "nothing has changed";
    EXPECT_EQ(state(), State(1, false, u"Stop"));

    // A damaged source is read only once, not again for each reference.
    host().closeDocument(std::exchange(drawing, nullptr));
    EXPECT_TRUE(writeWholeFile(sourceFile, "no drawing"));
    openPlan();
    // One more than before for five references, so the failed attempt has to be remembered during
    // a synchronization just like a successful one.
    EXPECT_EQ(filesRead(), before + 2);
}

TEST_F(SynchronizationTest, RecognisesDifferentSpellingsOfAPath) {
    std::shared_ptr<OxDbDatabase> first, second;
    VyreDwgCacheReader& reader = VyreDwgCacheReader::getInstance();
    EXPECT_EQ(reader.readDatabase(first, sourceFile), Quarn::eOk);
    // Differs from sourceFile in upper and lower case, in the direction of the slashes and by a
    // "." folder, but names the same file.
    EXPECT_EQ(reader.readDatabase(second, u"c:/JOB/./source.dwg"), Quarn::eOk);
    // Both pointers must share one database. Two databases for one file would mean that it is read
    // twice and that its copies could differ.
    EXPECT_EQ(first, second);
}

// As if a network folder was temporarily unavailable. The file has the same time as before.
TEST_F(SynchronizationTest, UpdatesAReferenceOnceItsSourceIsReadableAgain) {
    namespace fs = std::filesystem;
    savePlan(Form::Attribute);
    publish(u"Go");
    const fs::path file = toMachinePath(sourceFile), aside = file.string() + ".aside";
    // Taken after "Go" was published, so it already differs from the time that the plan has stored
    // for "Stop".
    const auto written = fs::last_write_time(file);
    fs::rename(file, aside);
    fs::create_directory(file);  // reading a directory fails, even for an administrator
    // With the same time on the directory and the file, a comparison of times can't tell the
    // failed attempt from a later successful one.
    fs::last_write_time(file, written);
    openPlan();
    EXPECT_EQ(state(), State(3, true, u"Stop"));
    // The empty directory must go first, because it occupies the name that the file gets back.
    // Renaming keeps the file's time.
    fs::remove(file);
    fs::rename(aside, file);
    // If the failed attempt had stored the file's time as synchronized, this call would find
    // nothing new and leave "Stop" in place.
    VyreDataShortcuts::synchronizeReferences(drawing);
    EXPECT_EQ(state(), State(1, false, u"Go"));
}

TEST_F(SynchronizationTest, ReleasesSourceDrawingsWhenTheDocumentIsClosed) {
    // Stays open until the end, so the source has to be released when the plan is closed, not when
    // the last document is.
    OxDbDatabase* const other = host().newDocument();
    const int before = openDrawings();
    OxDbDatabase* const plan = host().newDocument();
    addReference(Form::Attribute, *plan);
    VyreDataShortcuts::synchronizeReferences(plan);
    { const OxDbDatabase aside; }
    // The two additional drawings are the plan and the source. The unrelated database that was
    // created and destroyed just before must not cause the source to be released.
    EXPECT_EQ(openDrawings(), before + 2) << "the source drawing remains open together with the plan";
    host().closeDocument(plan);
    EXPECT_EQ(openDrawings(), before);
    host().closeDocument(other);
}

TEST_F(SynchronizationTest, ReadsTenFilesForAThousandReferences) {
    std::vector<CString> files(10);
    for (std::size_t i = 0; i < files.size(); ++i) {
        // Gives "source 0.dwg" to "source 9.dwg", ten separate files with the same content.
        files[i].Format(u"C:\\Job\\source %d.dwg", static_cast<int>(i));
        ASSERT_EQ(source.saveAs(files[i]), Quarn::eOk);
    }
    OxDbDatabase* const plan = host().newDocument();
    for (std::size_t i = 0; i < 1000; ++i) {
        const OxDbObjectId id = addReference(Form::Attribute, *plan);
        // After the loop this is the handle of the last reference, which is the one that openPlan
        // looks up below.
        handle = id.handle();
        // The remainder spreads the references evenly: number 0 gets file 0, number 13 file 3 and
        // number 999 file 9, so each file is the source of 100 references.
        SmartObject<VyreDbRoadSign>(id, OxDb::kForWrite)->setDataShortcutKey(key(files[i % files.size()]), false);
    }
    const std::size_t before = filesRead();
    VyreDataShortcuts::synchronizeReferences(plan);
    // The cost must follow the number of files, not that of references: 10 files, not 1000.
    EXPECT_EQ(filesRead(), before + 10);
    VyreDataShortcuts::synchronizeReferences(plan);
    EXPECT_EQ(filesRead(), before + 10) << "the drawing is still open";

    EXPECT_EQ(host().saveDocumentAs(plan, u"C:\\Job\\plan.dwg"), Quarn::eOk);
    host().closeDocument(plan);
    openPlan();
    EXPECT_EQ(filesRead(), before + 10) << "no source has changed";
    EXPECT_EQ(state(), State(1, false, u"Stop"));
    for (const CString& file : files) deleteFile(file);
}

TEST_F(SynchronizationTest, CountsReferencesDuringAMeasurement) {
    const auto records = getGlobalCache<VyreWaypointGlobalCache>();
    OxDbDatabase* const plan = host().newDocument();
    for (int i = 0; i < 3; ++i) addReference(Form::Flag, *plan);
    VyreDataShortcuts::synchronizeReferences(plan);
    // Nothing is recorded outside a measurement, even though three references have just been
    // synchronized.
    EXPECT_EQ(records->values(u"DRefInfo").size(), 0u);
    {
        // Records as long as it exists, so the synchronization and the queries have to be in this
        // block.
        const VyreWaypointGlobalCache::Measurement measurement(*records);
        VyreDataShortcuts::synchronizeReferences(plan);
        // The three references were already current. They are counted because they were visited,
        // not because they were changed.
        EXPECT_EQ(records->values(u"DRefInfo").toText(), R"([[{"Type":"VyreDbRoadSign","Count":3}]])");
        // The plan has no attached drawings, so the list for this synchronization is empty.
        EXPECT_EQ(records->values(u"DRefInfoFromXRef").toText(), "[[]]");
    }
    host().closeDocument(plan);
}

TEST_F(SynchronizationTest, ReportsReferencesThatCannotBeUpdated) {
    OxDbDatabase* const plan = host().newDocument();
    DrawingReferences& references = *DrawingReferences::of(plan);
    // Lists the model space under the key of a road sign. It is a block, not a sign, so there is
    // an object with this id but no way to update it.
    references.project.setDataShortcutKey(plan->modelSpaceId(), key());
    VyreDataShortcuts::synchronizeReferences(plan);
    // The log belongs to the plan, so it has to be read before the plan is closed.
    const auto& events = VyreEventLog::getDatabaseEventLog(plan)->entries();
    ASSERT_FALSE(events.empty());
    // Class, name and path are those of the key, since the listed object itself is no sign.
    EXPECT_EQ(events.back()->message, u"VyreDbRoadSign Main couldn't be updated from C:\\Job\\source.dwg.");
    host().closeDocument(plan);
}

TEST_F(SynchronizationTest, AlsoUpdatesAttachedDrawings) {
    savePlan(Form::Attribute);
    publish(u"Go");
    drawing = host().newDocument();
    OxDbObjectId block;
    // Attaching alone must bring the references of the plan up to date; synchronizeReferences
    // isn't called before the state is checked.
    ASSERT_EQ(drawing->attachXref(u"C:\\Job\\plan.dwg", u"Plan", block), Quarn::eOk);
    OxDbDatabase* const attached = SmartObject<OxDbBlockTableRecord>(block)->xrefDatabase();
    // The handle was stored by savePlan and is the same in the attached database. The id is not,
    // so it has to be looked up there.
    ASSERT_EQ(attached->getOxDbObjectId(reference, false, handle), Quarn::eOk);
    EXPECT_EQ(state(), State(1, false, u"Go"));

    // References in the drawing itself copy their data from the attached drawing.
    const std::size_t before = filesRead();
    const OxDbObjectId own = addReference(Form::Flag, *drawing);
    VyreDataShortcuts::synchronizeReferences(drawing);
    EXPECT_EQ(stateOf(own), State(1, false, u"Go"));
    // No further reading of the source, because the attached plan already has "Go".
    EXPECT_EQ(filesRead(), before);
}

// When the outer drawing is opened, the attached drawing reads the source. The outer drawing then copies the data from
// the attached drawing, so that the source is read only once.
TEST_F(SynchronizationTest, CopiesDataFromAttachedDrawings) {
    savePlan(Form::Attribute);
    // Kept because handle is about to be set to the reference in the outer drawing.
    const OxDbHandle inPlan = handle;
    OxDbDatabase* const site = host().newDocument();
    OxDbObjectId block;
    ASSERT_EQ(site->attachXref(u"C:\\Job\\plan.dwg", u"Plan", block), Quarn::eOk);
    handle = addReference(Form::Attribute, *site).handle();
    ASSERT_EQ(host().saveDocumentAs(site, u"C:\\Moved\\plan.dwg"), Quarn::eOk);
    host().closeDocument(site);

    // Published while both drawings are closed, so both files still contain "Stop" when the outer
    // one is opened.
    publish(u"Go");
    const std::size_t before = filesRead();
    openPlan(u"C:\\Moved\\plan.dwg");
    EXPECT_EQ(state(), State(1, false, u"Go"));
    // The id from before belongs to the drawing that was closed, so the block is looked up again
    // by its name.
    EXPECT_EQ(SmartObject<OxDbSymbolTable>(drawing->blockTableId())->getAt(u"Plan", block), Quarn::eOk);
    const OxDbDatabase* const attached = SmartObject<OxDbBlockTableRecord>(block)->xrefDatabase();
    ASSERT_EQ(attached->getOxDbObjectId(reference, false, inPlan), Quarn::eOk);
    EXPECT_EQ(state(), State(1, false, u"Go"));
    // One reading serves both drawings. Two would mean that the outer drawing went to the source
    // instead of the attached plan.
    EXPECT_EQ(filesRead(), before + 1);

    // The time stamp is that of the source's file, not that of the attached drawing's file.
    ASSERT_EQ(drawing->getOxDbObjectId(reference, false, handle), Quarn::eOk);
    EXPECT_EQ(OpenedObject<VyreDbRoadSign>(reference)->dataShortcutKey()->timeStamp, fileInfo(sourceFile)->lastWrite);
}

// Other modules and users can add data to a reference. These belong to that reference, not to its source.
TEST_F(SynchronizationTest, CopiesNoDataThatWereAddedToAReferenceInAnAttachedDrawing) {
    // Also leaves the new reference in reference. The last call is the one for the outer drawing,
    // so the checks at the end concern that one.
    const auto addReferenceWithNote = [this](OxDbDatabase& to, const char* note) {
        reference = addReference(Form::Flag, to);
        const SmartObject<VyreDbRoadSign> sign(reference, OxDb::kForWrite);
        // Stores four bytes without a terminating zero, which is why the text is later built with
        // the length that getBinaryData returns.
        EXPECT_EQ(sign->setBinaryData(u"Note", note, 4), Quarn::eOk);
    };
    OxDbDatabase* const plan = host().newDocument();
    addReferenceWithNote(*plan, "plan");
    ASSERT_EQ(host().saveDocumentAs(plan, u"C:\\Job\\plan.dwg"), Quarn::eOk);
    host().closeDocument(plan);

    drawing = host().newDocument();
    addReferenceWithNote(*drawing, "site");
    OxDbObjectId block;
    ASSERT_EQ(drawing->attachXref(u"C:\\Job\\plan.dwg", u"Plan", block), Quarn::eOk);
    // The reference in the attached plan has the same source and a note of its own. Taking over
    // everything from it would replace "site" by "plan".
    VyreDataShortcuts::synchronizeReferences(drawing);
    EXPECT_EQ(state(), State(1, false, u"Stop"));
    void* note = nullptr;
    std::size_t length = 0;
    ASSERT_EQ(SmartObject<VyreDbRoadSign>(reference)->getBinaryData(u"Note", note, length), Quarn::eOk);
    EXPECT_EQ(std::string(static_cast<const char*>(note), length), "site");
    // getBinaryData hands over a buffer that the caller has to free.
    oxHeapFree(note);
}

// An attached source is displayed as it was when it was attached. A reference that is loaded later must still get the
// data from the source's present file.
TEST_F(SynchronizationTest, ReadsTheFileOfASourceThatWasAttachedEarlier) {
    savePlan(Form::Attribute);
    drawing = host().newDocument();
    OxDbObjectId block;
    // Must happen before "Go" is published, so that the attached source still holds "Stop". In the
    // other order, both the file and the attached source would have the new text and the test
    // would show nothing.
    ASSERT_EQ(drawing->attachXref(sourceFile, u"Source", block), Quarn::eOk);
    publish(u"Go");
    // Reuses block, which from here on stands for the plan and no longer for the source.
    ASSERT_EQ(drawing->attachXref(u"C:\\Job\\plan.dwg", u"Plan", block), Quarn::eOk);
    const OxDbDatabase* const attached = SmartObject<OxDbBlockTableRecord>(block)->xrefDatabase();
    ASSERT_EQ(attached->getOxDbObjectId(reference, false, handle), Quarn::eOk);
    EXPECT_EQ(state(), State(1, false, u"Go"));
}

// The references in an attached drawing are synchronized, but its file still contains the old data. References to them
// must show what the file contains.
TEST_F(SynchronizationTest, UsesTheFileIfAnAttachedSourceHasNewerData) {
    savePlan(Form::Attribute);
    OxDbDatabase* const site = host().newDocument();
    const OxDbObjectId shown = addReference(Form::Attribute, *site);
    // Builds a chain: the sign in the outer drawing refers to the sign in plan.dwg, which refers
    // to the one in source.dwg. At this point handle still is that of the sign in plan.dwg.
    SmartObject<VyreDbRoadSign>(shown, OxDb::kForWrite)
        ->setDataShortcutKey(signKey(u"C:\\Job\\plan.dwg:Main", {u"C:\\Job\\plan.dwg", handle.value()}), false);
    ASSERT_EQ(host().saveDocumentAs(site, u"C:\\Moved\\plan.dwg"), Quarn::eOk);
    // The handle has to be taken before the drawing is closed, because the id is of no use
    // afterwards.
    handle = shown.handle();
    host().closeDocument(site);

    publish(u"Go");
    drawing = host().newDocument();
    OxDbObjectId block;
    // plan.dwg comes first, so its references already hold "Go" in memory when the outer drawing
    // is attached. Both files are called plan.dwg; path + 3 skips the drive and keeps the folder,
    // so the two blocks get different names. After the loop, block is that of C:\Moved\plan.dwg.
    for (const char16_t* const path : {u"C:\\Job\\plan.dwg", u"C:\\Moved\\plan.dwg"})
        ASSERT_EQ(drawing->attachXref(path, path + 3, block), Quarn::eOk);
    // "Go" would mean that the data came from the attached plan in memory, which is ahead of its
    // file.
    EXPECT_EQ(stateOf(idOf(*SmartObject<OxDbBlockTableRecord>(block)->xrefDatabase(), handle.value())),
              State(1, false, u"Stop"));
}

// The key of the reference contains the source's former path. The drawing's project knows the present path, which must
// be used instead.
TEST_F(SynchronizationTest, FindsASourceThroughItsProject) {
    const AlderProject project;
    const CString shortcut = u"C:\\Job\\Alder\\Main.xml", moved = u"C:\\Moved\\source.dwg";
    // The project maps the shortcut to the new path before the file is moved there. The handle
    // stays the same.
    project.publish({{shortcut, {moved, published.handle().value()}}});
    moveFile(sourceFile, moved);
    drawing = host().newDocument();
    reference = addReference(Form::Attribute, *drawing);
    SmartObject<VyreDbRoadSign>(reference, OxDb::kForWrite)
        ->setDataShortcutKey(signKey(shortcut, {sourceFile, published.handle().value()}), false);
    VyreDataShortcuts::synchronizeReferences(drawing);
    EXPECT_EQ(state(), State(1, false, u"Stop"));
    // The synchronization also writes the present path into the key, not just the data into the
    // sign.
    EXPECT_EQ(OpenedObject<VyreDbRoadSign>(reference)->dataShortcutKey()->sourceDrawing, moved);
}

TEST_F(SynchronizationTest, CopiesTheNewSourceOfARetargetedReference) {
    savePlan(Form::Attribute);
    {
        const SmartObject<VyreDbRoadSign> sign(published, OxDb::kForWrite);
        sign->setString(kSignText, u"Other");
    }
    // Creates a second file with the same handles but another text. The file in C:\Job still has
    // "Stop".
    EXPECT_EQ(source.saveAs(u"C:\\Moved\\source.dwg"), Quarn::eOk);
    openPlan();
    std::vector<VyreDependentFile> files;
    {
        // The block closes the sign before the synchronization, which has to open it itself.
        const OpenedObject<VyreDbRoadSign> sign(reference, OxDb::kForWrite);
        EXPECT_TRUE(sign->getDependentFiles(files, false));
        // An id that isn't one of this reference is refused and must leave the key as it is.
        EXPECT_FALSE(sign->retargetByReferenceId({u"other", u"C:\\Moved\\source.dwg"}));
        EXPECT_FALSE(sign->retargetByReferenceId({files[0].referenceId, sourceFile}))
            << "the path already is the source";
        EXPECT_TRUE(sign->retargetByReferenceId({files[0].referenceId, u"C:\\Moved\\source.dwg"}));
    }
    VyreDataShortcuts::synchronizeReferences(drawing);
    EXPECT_EQ(state(), State(1, false, u"Other"));
    // The relative path described the former source. If it was kept, it could lead back there.
    EXPECT_EQ(OpenedObject<VyreDbRoadSign>(reference)->dataShortcutKey()->relativeDrawing, u"");

    // Undo restores the former source. Its data are copied again at the next synchronization.
    EXPECT_TRUE(undo(drawing));
    VyreDataShortcuts::synchronizeReferences(drawing);
    EXPECT_EQ(state(), State(1, false, u"Stop"));
}

// Two references have the same source. A change to one of them must not affect the other.
TEST_F(SynchronizationTest, LeavesOtherReferencesUnchangedAfterRetargeting) {
    // "Side" goes to the file in C:\Moved, then publish writes "Stop" to the one in C:\Job. In
    // both files the sign has the same handle, so the path alone distinguishes them.
    SmartObject<VyreDbRoadSign>(published, OxDb::kForWrite)->setString(kSignText, u"Side");
    ASSERT_EQ(source.saveAs(u"C:\\Moved\\source.dwg"), Quarn::eOk);
    publish(u"Stop");
    drawing = host().newDocument();
    const OxDbObjectId kept = addReference(Form::Flag, *drawing), moved = addReference(Form::Flag, *drawing);
    VyreDataShortcuts::synchronizeReferences(drawing);
    // Saves, closes and opens the drawing and returns the texts of kept and moved, in this order.
    // It shows that the separation of the two references is also stored in the file.
    const auto openedAnew = [&] {
        EXPECT_EQ(host().saveDocumentAs(drawing, u"C:\\Job\\plan.dwg"), Quarn::eOk);
        // Handles survive the closing of the drawing, ids don't.
        const OxDbHandle handles[] = {kept.handle(), moved.handle()};
        host().closeDocument(drawing);
        EXPECT_EQ(host().openDocument(u"C:\\Job\\plan.dwg", drawing), Quarn::eOk);
        std::vector<CString> texts;
        for (const OxDbHandle shown : handles) {
            handle = shown;
            EXPECT_EQ(drawing->getOxDbObjectId(reference, false, shown), Quarn::eOk);
            texts.push_back(std::get<2>(state()));
        }
        return texts;
    };
    ASSERT_EQ(host().saveDocumentAs(drawing, u"C:\\Job\\plan.dwg"), Quarn::eOk);
    // Changes one of two references whose keys are equal up to now. If both shared one entry by
    // key, the other would be redirected as well.
    EXPECT_TRUE(SmartObject<VyreDbRoadSign>(moved, OxDb::kForWrite)
                    ->retargetByHandleList({VyreDependentFile::getHandleString(moved), u"C:\\Moved\\source.dwg"}));
    VyreDataShortcuts::synchronizeReferences(drawing);
    EXPECT_EQ(stateOf(kept), State(1, false, u"Stop"));
    EXPECT_EQ(stateOf(moved), State(1, false, u"Side"));
    EXPECT_EQ(openedAnew(), (std::vector<CString>{u"Stop", u"Side"}));
}

// If an object isn't published in a project, the key of each reference alone determines its source.
TEST_F(SynchronizationTest, DistinguishesUnpublishedSourcesWithTheSameName) {
    OxDbObjectId second;
    // A second sign in the same source. Both files will contain it with the same text, so only the
    // first sign tells them apart.
    auto* const sign = new VyreDbRoadSign(u"Yield", RoadSignKind::Warning, {});
    ASSERT_EQ(transAddToModelSpace(second, sign, &source), Quarn::eOk);
    sign->close();
    SmartObject<VyreDbRoadSign>(published, OxDb::kForWrite)->setString(kSignText, u"Side");
    ASSERT_EQ(source.saveAs(u"C:\\Moved\\source.dwg"), Quarn::eOk);
    publish(u"Stop");
    for (const char16_t* const name : {u"C:\\Job\\Main.xml", u"C:\\Job\\source.dwg:"}) {
        drawing = host().newDocument();
        const OxDbObjectId kept = addReference(Form::Flag, *drawing), moved = addReference(Form::Flag, *drawing),
                           other = addReference(Form::Attribute, *drawing);
        VyreDataShortcutKey shown = key();
        // All three references get the same shortcut name, so the name can't say which object or
        // file is meant. The handle separates other from the first two, and later the path
        // separates moved from kept.
        shown.shortcutFile = name;
        for (const OxDbObjectId id : {kept, moved, other}) {
            // other comes last in the list, so the changed handle doesn't reach kept and moved.
            if (id == other) shown.handle = second.handle();
            SmartObject<VyreDbRoadSign>(id, OxDb::kForWrite)->setDataShortcutKey(shown, false);
        }
        const auto texts = [&] {
            VyreDataShortcuts::synchronizeReferences(drawing);
            std::vector<CString> texts;
            for (const OxDbObjectId id : {kept, moved, other}) texts.push_back(std::get<2>(stateOf(id)));
            return texts;
        };
        using Texts = std::vector<CString>;
        EXPECT_EQ(texts(), (Texts{u"Stop", u"Stop", u"Yield"}));
        ASSERT_EQ(host().saveDocumentAs(drawing, u"C:\\Job\\plan.dwg"), Quarn::eOk);
        // The two marks enclose the retargeting alone. The synchronization after the second one
        // adds no step, so a single undo takes the retargeting back.
        undoMark(drawing);
        EXPECT_TRUE(
            SmartObject<VyreDbRoadSign>(moved, OxDb::kForWrite)->retargetDataReferenceSource(u"C:\\Moved\\source.dwg"));
        undoMark(drawing);
        EXPECT_EQ(texts(), (Texts{u"Stop", u"Side", u"Yield"}));
        EXPECT_TRUE(undo(drawing));
        // Synchronizes between undo and redo. This must not discard the step that is redone next.
        EXPECT_EQ(texts(), (Texts{u"Stop", u"Stop", u"Yield"}));
        EXPECT_TRUE(redo(drawing));
        EXPECT_EQ(texts(), (Texts{u"Stop", u"Side", u"Yield"}));
        host().closeDocument(std::exchange(drawing, nullptr));
    }
}

TEST_F(SynchronizationTest, UpdatesAReferenceAfterEachChange) {
    ASSERT_EQ(source.saveAs(u"C:\\Moved\\source.dwg"), Quarn::eOk);
    drawing = host().newDocument();
    const OxDbObjectId ids[] = {addReference(Form::Flag, *drawing), addReference(Form::Attribute, *drawing)};
    for (const char16_t* const text : {u"Stop", u"Go", u"Slow"}) {
        publish(text);
        // One call has to update both forms after every change, not just after the first one.
        VyreDataShortcuts::synchronizeReferences(nullptr);  // null stands for the working drawing
        for (const OxDbObjectId id : ids) EXPECT_EQ(stateOf(id), State(1, false, text));
    }
    // A reference that was added later, and has swapped its id with another reference, is updated too.
    const OxDbObjectId late = addReference(Form::Attribute, *drawing);
    // After the swap, the id late stands for the object that was ids[1] and the other way round.
    // Anything remembered by id from earlier synchronizations would now belong to the wrong
    // object.
    EXPECT_EQ(SmartObject<VyreDbRoadSign>(late, OxDb::kForWrite)->swapIdWith(ids[1]), Quarn::eOk);
    const std::size_t before = filesRead();
    VyreDataShortcuts::synchronizeReferences(drawing);
    for (const OxDbObjectId id : {late, ids[1]}) EXPECT_EQ(stateOf(id), State(1, false, u"Slow"));
    // The source is still open from the loop and its file hasn't changed since "Slow", so the new
    // reference is served without reading it again.
    EXPECT_EQ(filesRead(), before);
}

// An object can be published again with another handle or file, without a change to the source's drawing. In a new
// revision of a drawing, which is another file, the objects keep their handles.
TEST_F(SynchronizationTest, UsesTheObjectThatTheShortcutNowRefersTo) {
    constexpr char16_t revision[] = u"C:\\Moved\\source.dwg";
    OxDbObjectId second;
    auto* const sign = new VyreDbRoadSign(u"Yield", RoadSignKind::Warning, {});
    ASSERT_EQ(transAddToModelSpace(second, sign, &source), Quarn::eOk);
    sign->close();
    publish(u"Stop");
    for (const Form form : {Form::Flag, Form::Attribute}) {
        drawing = host().newDocument();
        reference = addReference(form, *drawing);
        // Refers to the entry in the drawing's list, so the changes below act on the list
        // directly.
        VyreDataShortcutValue& shortcut = addShortcut();
        VyreDataShortcuts::synchronizeReferences(drawing);
        EXPECT_EQ(state(), State(1, false, u"Stop"));
        // Neither a file nor the key of the reference changes here. A comparison of file times
        // alone would miss that another object is meant.
        shortcut.setHandle(second.handle());
        VyreDataShortcuts::synchronizeReferences(drawing);
        EXPECT_EQ(state(), State(1, false, u"Yield"));
        // The key takes over the handle from the shortcut, so both agree again.
        EXPECT_EQ(OpenedObject<VyreDbRoadSign>(reference)->dataShortcutKey()->handle, second.handle());

        // "Revised" is needed in the revision's file only. After saving, the sign in memory gets
        // "Yield" back, as in the file in C:\Job.
        SmartObject<VyreDbRoadSign>(second, OxDb::kForWrite)->setString(kSignText, u"Revised");
        ASSERT_EQ(source.saveAs(revision), Quarn::eOk);
        SmartObject<VyreDbRoadSign>(second, OxDb::kForWrite)->setString(kSignText, u"Yield");
        shortcut.setSourceFileName(revision);
        // The status must report the new file before any synchronization has taken place.
        EXPECT_TRUE(OpenedObject<VyreDbRoadSign>(reference)->refreshDataReferenceStatus());
        VyreDataShortcuts::synchronizeReferences(drawing);
        EXPECT_EQ(state(), State(1, false, u"Revised"));
        EXPECT_EQ(OpenedObject<VyreDbRoadSign>(reference)->dataShortcutKey()->sourceDrawing, revision);
        host().closeDocument(std::exchange(drawing, nullptr));
    }
}

// The source's file is moved while the drawing with the reference is open. The file keeps its time.
TEST_F(SynchronizationTest, NoticesThatASourceWasMovedAndPublishedAgain) {
    const CString moved = u"C:\\Moved\\source.dwg";
    for (const Form form : {Form::Flag, Form::Attribute}) {
        publish(u"Stop");
        drawing = host().newDocument();
        reference = addReference(form, *drawing);
        VyreDataShortcutValue& shortcut = addShortcut();
        VyreDataShortcuts::synchronizeReferences(drawing);
        // A rename keeps the file's time, so nothing but the path shows that something has
        // happened.
        std::filesystem::rename(toMachinePath(sourceFile), toMachinePath(moved));
        VyreDataShortcuts::synchronizeReferences(drawing);
        // The shortcut still names the old place, where there is no file now. The copied text
        // stays.
        EXPECT_EQ(state(), State(3, true, u"Stop"));
        shortcut.setSourceFileName(moved);
        VyreDataShortcuts::synchronizeReferences(drawing);
        EXPECT_EQ(state(), State(1, false, u"Stop"));
        // The source may be published at its new place before the next synchronization.
        std::filesystem::rename(toMachinePath(moved), toMachinePath(sourceFile));
        // Back at the first place with the first time: the reference must accept a path that it
        // had used and given up before.
        shortcut.setSourceFileName(sourceFile);
        VyreDataShortcuts::synchronizeReferences(drawing);
        EXPECT_EQ(state(), State(1, false, u"Stop"));
        host().closeDocument(std::exchange(drawing, nullptr));
    }
}

// An update that the user requests is an undo step. Undo also restores the time stamp that says how old the data are.
TEST_F(SynchronizationTest, CanBeUndoneIfTheUserRequestedIt) {
    savePlan(Form::Attribute);
    openPlan();
    publish(u"Go");
    // Together with the mark after the block, this makes the update one undo step of its own.
    undoMark(drawing);
    {
        const OpenedObject<VyreDbRoadSign> sign(reference, OxDb::kForWrite);
        sign->setDataReferenceUpdatePending(true);
        EXPECT_TRUE(sign->applyPendingDataReferenceUpdate());
        const auto& listed = DrawingReferences::of(drawing)->project.references();
        // The time stamp is kept twice, in the drawing's list of references and in the key of the
        // sign. If they differed, the list and the sign would disagree on whether an update is
        // due.
        EXPECT_EQ(listed.at(reference).timeStamp, sign->dataShortcutKey()->timeStamp);
    }
    undoMark(drawing);
    EXPECT_EQ(state(), State(1, false, u"Go"));
    // The second round shows that undo and redo restore everything the next step needs, not just
    // the text.
    for (int round = 0; round < 2; ++round) {
        EXPECT_TRUE(undo(drawing));
        // Outdated but not failed: the old data are back and the source is readable.
        EXPECT_EQ(state(), State(3, false, u"Stop"));
        EXPECT_TRUE(redo(drawing));
        EXPECT_EQ(state(), State(1, false, u"Go"));
    }
    EXPECT_TRUE(undo(drawing));
    // If undo left the time stamp of "Go" on the data of "Stop", this call would consider them
    // current and copy nothing.
    VyreDataShortcuts::synchronizeReferences(drawing);
    EXPECT_EQ(state(), State(1, false, u"Go"));
}

TEST_F(SynchronizationTest, IsNotNeededToSeeWhichReferencesOfAFileAreOutdated) {
    savePlan(Form::Flag);
    publish(u"Go");
    OxDbDatabase plan(false);
    // Reads the file directly instead of opening it as a document, so the references in it aren't
    // synchronized and still hold "Stop".
    ASSERT_EQ(plan.readDwgFile(u"C:\\Job\\plan.dwg"), Quarn::eOk);
    const OpenedObject<VyreDbRoadSign> sign(idOf(plan, handle.value()));
    VyreDataShortcuts::getDataShortcuts(&plan)->findValue(*sign->dataShortcutKey(), true);
    // 3 is the status for outdated data, the same number as in State.
    EXPECT_EQ(sign->dataReferenceStatus(), 3u);
}

TEST_F(SynchronizationTest, ReportsNoChangeOfASourceThatWasRenamedBefore) {
    savePlan(Form::Flag);
    // The new name is already in the file when the plan is opened, so it has been taken into
    // account by then.
    publish(u"Stop", [](VyreDbRoadSign& sign) { sign.setName(VyreAtom::findOrCreate(u"New", VyreAttribute::kATOM)); });
    openPlan();
    publish(u"Stop");
    // The source was published again with the same text. That alone is no change to report.
    EXPECT_FALSE(OpenedObject<VyreDbRoadSign>(reference)->refreshDataReferenceStatus());
}

// References that are in no drawing have no id, so a status that is cached by id must not be used for them.
TEST_F(SynchronizationTest, DeterminesTheStatusOfReferencesInNoDrawing) {
    savePlan(Form::Flag);
    openPlan();
    // Builds a sign that belongs to no drawing, marks its data as being from the given time and
    // returns the status. The unique_ptr deletes it, since no drawing owns it.
    const auto copyOf = [&](FILETIME time) {
        auto copy = std::make_unique<VyreDbRoadSign>(u"?", RoadSignKind::Information, OxGePoint3d());
        copy->setDataReferenceFlags(true, false, false);
        copy->setDataShortcutKey(key(), false);
        copy->markDataReferenceSynchronized(time);
        copy->refreshDataReferenceStatus();
        return copy->dataReferenceStatus();
    };
    // An empty time stands for data that are older than the source.
    EXPECT_EQ(copyOf({}), 3u);
    // Both copies have the same empty id. With a cache by id, this call would get the answer 3 of
    // the call before.
    EXPECT_EQ(copyOf(fileInfo(sourceFile)->lastWrite), 1u);
}

// The host reads a temporary copy of the drawing from another folder. Relative paths in it are relative to the original
// drawing.
TEST_F(SynchronizationTest, FindsSourcesForATemporaryCopyOfADrawing) {
    // The second source is on another drive, so there is no relative path from the plan to it and
    // its full path has to be used.
    constexpr char16_t farSource[] = u"D:\\Lib\\source.dwg", copyFile[] = u"C:\\Moved\\plan.ac$";
    ASSERT_TRUE(createFolderTree(u"D:\\Lib"));
    ASSERT_EQ(source.saveAs(farSource), Quarn::eOk);
    OxDbDatabase* const plan = host().newDocument();
    const OxDbObjectId ids[] = {addReference(Form::Flag, *plan), addReference(Form::Attribute, *plan)};
    SmartObject<VyreDbRoadSign>(ids[1], OxDb::kForWrite)->setDataShortcutKey(key(farSource), false);
    ASSERT_EQ(host().saveDocumentAs(plan, u"C:\\Job\\plan.dwg"), Quarn::eOk);
    const OxDbHandle handles[] = {ids[0].handle(), ids[1].handle()};
    host().closeDocument(plan);
    // The file no longer exists under its original name. From here on, that path is just a
    // starting point for relative paths.
    moveFile(u"C:\\Job\\plan.dwg", copyFile);

    OxDbDatabase copy(false, true);
    ASSERT_EQ(copy.readDwgFile(copyFile), Quarn::eOk);
    // The second pass finds current references and must leave their paths as they are, not turn
    // them into paths relative to the copy's folder.
    for (int time = 0; time < 2; ++time) {
        // The last argument is the original path of the drawing, from which relative paths are
        // resolved.
        VyreDataShortcuts::synchronizeReferences(&copy, nullptr, u"C:\\Job\\plan.dwg");
        for (const int i : {0, 1}) {
            OxDbObjectId id;
            ASSERT_EQ(copy.getOxDbObjectId(id, false, handles[i]), Quarn::eOk);
            EXPECT_EQ(stateOf(id), State(1, false, u"Stop"));
            // Reference 0 has its source in C:\Job, reference 1 the one on drive D.
            EXPECT_EQ(OpenedObject<VyreDbRoadSign>(id)->dataShortcutKey()->sourceDrawing, i ? farSource : sourceFile);
        }
    }
    deleteFile(farSource);
    deleteFile(copyFile);
}

// A listener that is notified of a changed reference may load the shortcuts again.
TEST_F(SynchronizationTest, SurvivesThatAListenerClearsTheShortcuts) {
    drawing = host().newDocument();
    std::vector<OxDbObjectId> ids;
    for (int i = 0; i < 3; ++i) ids.push_back(addReference(Form::Flag, *drawing));
    VyreDataShortcutValue stale;
    stale.setSourceFileName(sourceFile);
    stale.setHandle(published.handle());
    stale.sourceDrawingMasterFileId = 7;  // causes a notification for each reference
    VyreDataShortcuts::getDataShortcuts(drawing)->addShortcut(key(), stale);
    // Clears the list in the middle of a synchronization. Pointers to its entries are invalid
    // after the hook has run, so the synchronization can't keep one across the notification.
    DatabaseHooks::setReferenceHook([](const VyreDataShortcutKey&, VyreDataShortcutKey* changed, auto*) {
        VyreDataShortcuts::getDataShortcuts()->clear();
        return changed;
    });
    VyreDataShortcuts::synchronizeReferences(drawing);
    // The hook isn't tied to a drawing and would also act in later tests.
    DatabaseHooks::setReferenceHook({});
    for (const OxDbObjectId id : ids) EXPECT_EQ(stateOf(id), State(1, false, u"Stop"));
}

TEST_F(SynchronizationTest, TellsOtherModulesWhetherASourceHasChanged) {
    savePlan(Form::Flag);
    openPlan();
    const OpenedObject<VyreDbRoadSign> sign(reference);
    // Returns the answers of both checkers, first for the key, then for the shortcut's value. True
    // means that the source has changed. The value is looked up again on each call.
    const auto ask = [&](OxDbDatabase* in) {
        const VyreDataShortcutKey& key = *sign->dataShortcutKey();
        const VyreDataShortcutValue* const value = VyreDataShortcuts::getDataShortcuts(drawing)->findValue(key, true);
        return std::pair(validateDataShortcutKey(sign.get(), &key, in),
                         validateDataShortcutValue(sign.get(), value, in));
    };
    using Answers = std::pair<bool, bool>;
    EXPECT_EQ(ask(nullptr), Answers(false, false));
    publish(u"Stop",
            [](VyreDbRoadSign& sign) { sign.setName(VyreAtom::findOrCreate(u"Other", VyreAttribute::kATOM)); });
    // The two checkers differ here: the one for the key ignores a new name, the one for the value
    // reports it.
    EXPECT_EQ(ask(nullptr), Answers(false, true)) << "only the name has changed";
    publish(u"Go");
    EXPECT_EQ(ask(nullptr), Answers(true, true));
    EXPECT_EQ(ask(&source), Answers(true, true));
    deleteFile(sourceFile);
    EXPECT_EQ(ask(nullptr), Answers(true, true)) << "a missing source counts as changed";
    releaseCheckedDrawings();

    // A reference to the path of the host program in the simulated machine, so an assignment
    // changes which program the checkers believe to run in.
    CString& program = Machine::current().modules.host().path;
    const CString former = std::exchange(program, u"C:\\AddInProcess.exe");
    // In this program both answers are false, although the source's file is missing and counted as
    // changed just before.
    EXPECT_EQ(ask(nullptr), Answers(false, false));
    program = u"C:\\OxCoreConsole.exe";
    publish(u"Stop");
    EXPECT_EQ(ask(nullptr), Answers(true, true));
    // The machine is shared, so the path has to be restored for whatever runs afterwards.
    program = former;
    // Without a key there is nothing to compare, and the answer is false.
    EXPECT_FALSE(validateDataShortcutKey(sign.get(), nullptr, nullptr));
}
