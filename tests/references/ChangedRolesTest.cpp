// Entities that become data references, or stop being ones. What an entity knows about its source is valid only as long
// as the entity, the source's file and the published object are still the same.

#include <filesystem>
#include <functional>

#include "OwnerProperty.h"
#include "ReferenceTest.h"
#include "database/OxDbDatabaseReactor.h"
#include "database/OxDbXrecord.h"
#include "machine/Machine.h"
#include "projects/ReferenceFingerprints.h"

namespace {

constexpr char16_t planFile[] = u"C:\\Job\\plan.dwg";

class ChangedRolesTest : public ReferenceTest {
protected:
    // Creates a drawing with two signs that refer to the published sign.
    void openSigns(Form form) {
        drawing = host().newDocument();
        reference = addReference(form, *drawing);
        other = addReference(form, *drawing);
        VyreDataShortcuts::synchronizeReferences(drawing);
        undoMark(drawing);
    }
    void edit(const std::function<void(VyreDbRoadSign& sign)>& change) {
        const SmartObject<VyreDbRoadSign> sign(reference, OxDb::kForWrite);
        change(*sign);
    }
    void breakOff(const char16_t* text) {
        edit([text](VyreDbRoadSign& sign) {
            sign.clearDataReference();
            sign.setString(kSignText, text);
        });
    }
    void show(const VyreDataShortcutKey& key) {
        edit([&key](VyreDbRoadSign& sign) {
            sign.setDataReferenceFlags(true, true, false);
            sign.setDataShortcutKey(key, false);
        });
    }
    // Adds a sign whose source is the sign `reference` in the plan's file.
    OxDbObjectId addReferenceToIt(OxDbDatabase& to) {
        const OxDbObjectId shown = addReference(Form::Attribute, to);
        VyreDataShortcutKey mine = key(planFile);
        mine.handle = reference.handle();
        SmartObject<VyreDbRoadSign>(shown, OxDb::kForWrite)->setDataShortcutKey(mine, false);
        VyreDataShortcuts::synchronizeReferences(&to);
        return shown;
    }
    OxDbObjectId other;
};

}  // namespace

TEST_F(ChangedRolesTest, LetAFormerReferenceBeASource) {
    for (const bool isOldDrawing : {false, true}) {
        openSigns(Form::Attribute);
        std::uint64_t former = 0;
        EXPECT_EQ(getReferenceFingerprint(OpenedObject<VyreDbRoadSign>(reference).get(), 0, former), Quarn::eOk);
        breakOff(u"Mine");
        edit([&](VyreDbRoadSign& sign) {
            std::uint64_t kept = 0;
            EXPECT_EQ(getReferenceFingerprint(&sign, 0, kept), Quarn::eNotApplicable);
            if (isOldDrawing) setReferenceFingerprintEntry(&sign, 0, former);  // as older releases did
        });
        ASSERT_EQ(host().saveDocumentAs(drawing, planFile), Quarn::eOk);

        OxDbDatabase* const site = host().newDocument();
        const OxDbObjectId shown = addReferenceToIt(*site);
        EXPECT_EQ(stateOf(shown), State(1, false, u"Mine"));
        edit([](VyreDbRoadSign& sign) { sign.setString(kSignText, u"Changed"); });
        ASSERT_EQ(host().saveDocumentAs(drawing, planFile), Quarn::eOk);
        EXPECT_TRUE(OpenedObject<VyreDbRoadSign>(shown)->refreshDataReferenceStatus()) << isOldDrawing;
        VyreDataShortcuts::synchronizeReferences(site);
        EXPECT_EQ(stateOf(shown), State(1, false, u"Changed")) << isOldDrawing;
        host().closeDocument(site);
        host().closeDocument(std::exchange(drawing, nullptr));
    }
}

// An entity that becomes a data reference must copy its source's data, even if its new key says that the data are up to
// date: this may be the key of another reference. If this is undone, it must have its own data again.
TEST_F(ChangedRolesTest, LetANewReferenceCopyItsSourcesData) {
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"the same source again", [&] { show(key()); }},
        {"with the key that it had",
         [&] { edit([](VyreDbRoadSign& sign) { sign.setDataReferenceFlags(false, true, false); }); }},
        {"with another sign's key", [&] { show(*OpenedObject<VyreDbRoadSign>(other)->dataShortcutKey()); }},
    };
    for (const Form form : {Form::Flag, Form::Attribute})
        for (const auto& [name, becomeReference] : cases) {
            SCOPED_TRACE(name);
            openSigns(form);
            breakOff(u"Mine");
            undoMark(drawing);
            EXPECT_EQ(state(), State(1, false, u"Mine"));
            becomeReference();
            undoMark(drawing);
            for (int time = 0; time < 2; ++time) {
                VyreDataShortcuts::synchronizeReferences(drawing);
                EXPECT_EQ(state(), State(1, false, u"Stop"));
                EXPECT_TRUE(undo(drawing));
                EXPECT_EQ(state(), State(1, false, u"Mine"));
                EXPECT_TRUE(undo(drawing) && redo(drawing) && redo(drawing));
            }
            host().closeDocument(std::exchange(drawing, nullptr));
        }
}

// Updates also replace the objects in the extension dictionary, such as property sets, and the extended data.
TEST_F(ChangedRolesTest, RestoreTheDataAttachedToAFormerReference) {
    const auto attach = [](VyreDbRoadSign& sign, const CString& owner, int stamp) {
        if (!owner.IsEmpty()) setOwner(sign, owner);
        sign.setBinaryData(u"NOTE", &stamp, 1);
        sign.setXData(ResbufChain(resbufNew(1001, u"Stamps")).add(1070, stamp).get());
    };
    const auto attachedTo = [this] {
        const OpenedObject<VyreDbRoadSign> sign(reference);
        void* note = nullptr;
        std::size_t length = 0;
        EXPECT_EQ(sign->getBinaryData(u"NOTE", note, length), Quarn::eOk);
        const std::tuple found(ownerOf(reference), *static_cast<char*>(note),
                               ResbufChain(sign->xData(u"Stamps"))->rbnext->resval.rint);
        oxHeapFree(note);
        return found;
    };
    struct : OxDbDatabaseReactor {
        void objectErased(const OxDbDatabase*, const OxDbObject* object, bool) override {
            EXPECT_FALSE(object->isKindOf(OxDbXrecord::desc())) << "other modules may erase what depends on the note";
        }
    } listener;
    attach(*SmartObject<VyreDbRoadSign>(published, OxDb::kForWrite), u"Smith", 1);
    publish(u"Stop");
    for (const char16_t* const owner : {u"Jones", u""}) {
        drawing = host().newDocument();
        reference = addSign(*drawing, u"Mine");
        edit([&](VyreDbRoadSign& sign) { attach(sign, owner, 2); });
        undoMark(drawing);
        drawing->addReactor(&listener);
        show(key());
        drawing->removeReactor(&listener);
        undoMark(drawing);
        for (int time = 0; time < 2; ++time) {
            VyreDataShortcuts::synchronizeReferences(drawing);
            EXPECT_EQ(attachedTo(), std::tuple(u"Smith", 1, 1));
            EXPECT_TRUE(undo(drawing));
            EXPECT_EQ(attachedTo(), std::tuple(owner, 2, 2));
            EXPECT_TRUE(redo(drawing));
        }
        host().closeDocument(std::exchange(drawing, nullptr));
    }
}

// Undo restores the former source, but not the data that were copied from it, because copying them wasn't an undo step.
TEST_F(ChangedRolesTest, ReadAFormerSourceAgainAfterUndo) {
    ASSERT_EQ(source.saveAs(u"C:\\Moved\\source.dwg"), Quarn::eOk);
    publish(u"Go");
    openSigns(Form::Attribute);
    edit([](VyreDbRoadSign& sign) { sign.clearDataReference(); });
    undoMark(drawing);
    show(key(u"C:\\Moved\\source.dwg"));
    undoMark(drawing);
    VyreDataShortcuts::synchronizeReferences(drawing);
    EXPECT_EQ(state(), State(1, false, u"Stop"));
    EXPECT_TRUE(undo(drawing) && undo(drawing));
    VyreDataShortcuts::synchronizeReferences(drawing);
    EXPECT_EQ(state(), State(1, false, u"Go"));
}

TEST_F(ChangedRolesTest, ReportNoMissingSourceForAFormerReference) {
    openSigns(Form::Attribute);
    deleteFile(sourceFile);
    VyreDataShortcuts::synchronizeReferences(drawing);
    EXPECT_EQ(state(), State(3, true, u"Stop"));
    breakOff(u"Mine");
    EXPECT_EQ(state(), State(1, false, u"Mine"));
}

// --- changed files ---

TEST_F(ChangedRolesTest, AcceptASourceThatWasRestoredUnchanged) {
    namespace fs = std::filesystem;
    const fs::path file = toMachinePath(sourceFile), aside = file.string() + ".aside";
    const std::tuple<const char*, std::function<void()>, State> cases[] = {
        {"away", [&] { fs::remove(file); }, {3, true, u"Stop"}},
        {"newer", [&] { publish(u"Go"); }, {3, false, u"Stop"}},
    };
    for (const Form form : {Form::Flag, Form::Attribute})
        for (const auto& [name, change, meanwhile] : cases) {
            SCOPED_TRACE(name);
            publish(u"Stop");
            openSigns(form);
            fs::copy_file(file, aside);
            fs::last_write_time(aside, fs::last_write_time(file));
            change();
            OpenedObject<VyreDbRoadSign>(reference)->refreshDataReferenceStatus();
            EXPECT_EQ(state(), meanwhile);
            if (std::get<1>(meanwhile)) VyreDataShortcuts::synchronizeReferences(drawing);
            fs::rename(aside, file);
            VyreDataShortcuts::synchronizeReferences(drawing);
            EXPECT_EQ(state(), State(1, false, u"Stop"));
            host().closeDocument(std::exchange(drawing, nullptr));
        }
}

// The plan stores the source's path relative to its own folder. If only the plan is moved, this path is wrong. The
// source must then be found at the place where it was published.
TEST_F(ChangedRolesTest, FindTheSourceAfterOnlyTheDrawingWasMoved) {
    for (const Form form : {Form::Flag, Form::Attribute}) {
        savePlan(form);
        ASSERT_TRUE(writeWholeFile(u"C:\\Moved\\plan.dwg", readWholeFile(planFile).value()));
        openPlan(u"C:\\Moved\\plan.dwg");
        EXPECT_EQ(state(), State(1, false, u"Stop"));
        EXPECT_EQ(OpenedObject<VyreDbRoadSign>(reference)->dataShortcutKey()->sourceDrawing, sourceFile);
        EXPECT_EQ(DrawingReferences::of(drawing)->project.references().at(reference).sourceDrawing, sourceFile);
        host().closeDocument(std::exchange(drawing, nullptr));
    }
}

// Updates aren't undo steps, so undo doesn't remove what they have stored.
TEST_F(ChangedRolesTest, LetAReferenceBeASourceAfterUndo) {
    drawing = host().newDocument();
    reference = addSign(*drawing, u"Mine");
    undoMark(drawing);
    show(key());
    undoMark(drawing);
    VyreDataShortcuts::synchronizeReferences(drawing);
    EXPECT_TRUE(undo(drawing));
    EXPECT_FALSE(OpenedObject<VyreDbRoadSign>(reference)->isDataReference());
    ASSERT_EQ(host().saveDocumentAs(drawing, planFile), Quarn::eOk);

    OxDbDatabase* const site = host().newDocument();
    const OxDbObjectId shown = addReferenceToIt(*site);
    edit([](VyreDbRoadSign& sign) { sign.setString(kSignText, u"Changed"); });
    ASSERT_EQ(host().saveDocumentAs(drawing, planFile), Quarn::eOk);
    VyreDataShortcuts::synchronizeReferences(site);
    EXPECT_EQ(stateOf(shown), State(1, false, u"Changed"));
    host().closeDocument(site);
}
