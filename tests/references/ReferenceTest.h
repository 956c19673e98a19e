// Tools for tests of data references: a sign that one drawing publishes, and signs in other drawings that refer to it.
#pragma once

#include <gtest/gtest.h>

#include "Utils/TransactionHelpers.h"
#include "VyreDbRoadSign.h"
#include "database/OxDbBlockTableRecord.h"
#include "frame/base/DatabaseHooks.h"
#include "host/HostSession.h"
#include "machine/Files.h"
#include "machine/VyreFilename.h"
#include "projects/VyreDataShortcuts.h"
#include "projects/VyreProjectData.h"
#include "references/GlobalCaches.h"
#include "samples/SampleModule.h"
#include "support/PrintText.h"
#include "text/Encodings.h"

// --- signs ---

inline OxDbObjectId addSign(OxDbDatabase& drawing, const CString& text) {
    // The drawing takes over the sign when it is added, so the pointer is closed here and not
    // deleted.
    auto* const sign = new VyreDbRoadSign(text, RoadSignKind::Warning, {});
    OxDbObjectId id;
    EXPECT_EQ(transAddToModelSpace(id, sign, &drawing), Quarn::eOk);
    sign->close();
    return id;
}
inline OxDbObjectId idOf(const OxDbDatabase& drawing, std::uint64_t handle) {
    OxDbObjectId id;
    EXPECT_EQ(drawing.getOxDbObjectId(id, false, OxDbHandle(handle)), Quarn::eOk);
    return id;
}
// The status, whether the source is missing, and the text.
using State = std::tuple<std::uint32_t, bool, CString>;
inline State stateOf(OxDbObjectId id) {
    const OpenedObject<VyreDbRoadSign> sign(id);
    return {sign->dataReferenceStatus(), sign->isDataReferenceSourceMissing(), sign->getString(kSignText)};
}

// --- sources ---

struct SignPlace {
    CString file;
    std::uint64_t handle = 0;
};
inline VyreDataShortcutKey signKey(const CString& shortcut, const SignPlace& sign) {
    VyreDataShortcutKey key;
    key.shortcutFile = shortcut;
    key.objectType = u"VyreDbRoadSign";
    key.handle = OxDbHandle(sign.handle);
    key.sourceDrawing = sign.file;
    return key;
}

// While this object exists, all drawings that users open belong to the project "C:\Job\Alder". Usually, other modules
// determine the project of a drawing.
class AlderProject {
public:
    AlderProject() {
        createFolderTree(u"C:\\Job\\Alder");
        // The hook returns false for a drawing without DrawingReferences, before it touches any
        // project data.
        DatabaseHooks::setWorkingDatabaseHook([](OxDbDatabase* working) {
            DrawingReferences* const references = DrawingReferences::of(working);
            if (!references) return false;
            references->project.project = u"Alder";
            return references->ofProject.loadProjectFile(VyreFilename(u"C:\\Job"), u"Alder") == Quarn::eOk;
        });
    }
    // The hook is set through a static function, so it would otherwise outlive this object and
    // reach later tests.
    ~AlderProject() { DatabaseHooks::setWorkingDatabaseHook({}); }
    AlderProject(const AlderProject&) = delete;
    AlderProject& operator=(const AlderProject&) = delete;

    // Replaces the contents of the project.
    static void publish(const std::map<CString, SignPlace>& signs) {
        CString xml = u"<ProjectInfo><Shortcuts>";
        for (const auto& [shortcut, sign] : signs) {
            CString element;
            // The element holds the low part of the handle alone, so signs must have handles that
            // fit in it.
            element.Format(
                uR"(<Shortcut name="%s"><Criteria><File name="%s"/><Object type="VyreDbRoadSign"
                useType="true" handleLow="%u" useHandle="true"/></Criteria></Shortcut>)",
                shortcut.GetString(), sign.file.GetString(), OxDbHandle(sign.handle).low());
            xml += element;
        }
        xml += u"</Shortcuts></ProjectInfo>";
        EXPECT_TRUE(writeWholeFile(u"C:\\Job\\Alder\\project.xml", utf8Of(xml)));
    }
};

// A block counts as attached if it has an xref path. The list is empty if the block table can't be
// opened.
inline std::vector<OxDbObjectId> attachedBlocks(const OxDbDatabase& drawing) {
    std::vector<OxDbObjectId> attached;
    if (const SmartObject<OxDbSymbolTable> blocks(drawing.blockTableId()); blocks)
        for (const auto& entry : blocks->records())
            if (!SmartObject<OxDbBlockTableRecord>(entry.id)->xrefPath().IsEmpty()) attached.push_back(entry.id);
    return attached;
}

// Flag sets the first argument of setDataReferenceFlags and Attribute the second, the two ways in
// which these tests mark a sign as a reference.
enum class Form { Flag, Attribute };

// Each test starts with a source file whose published sign says Stop. A test that needs a saved
// reference calls savePlan and then openPlan, which finds the sign again by the handle that
// savePlan kept.
class ReferenceTest : public testing::Test {
protected:
    static void SetUpTestSuite() { loadRoadSigns(); }
    ReferenceTest() {
        createFolderTree(u"C:\\Job");
        createFolderTree(u"C:\\Moved");
        publish(u"Stop");
    }
    ~ReferenceTest() override {
        // The document is closed before its file is deleted. A test that closes it itself must set
        // drawing to null.
        if (drawing) host().closeDocument(drawing);
        for (const char16_t* folder : {u"C:\\Job\\", u"C:\\Moved\\"})
            for (const char16_t* file : {u"source.dwg", u"plan.dwg"}) deleteFile(CString(folder) + file);
    }

    // Gives the published sign the text, and saves the source drawing. `change` can make other changes to the sign,
    // which is open for write.
    void publish(const char16_t* text, void (*change)(VyreDbRoadSign& sign) = nullptr) {
        // The sign is made once and changed from then on, so its handle stays the same and
        // existing references still lead to it.
        if (published.isNull()) {
            auto* const sign = new VyreDbRoadSign(text, RoadSignKind::Warning, {});
            sign->setName(VyreAtom::findOrCreate(u"Main", VyreAttribute::kATOM));
            EXPECT_EQ(transAddToModelSpace(published, sign, &source), Quarn::eOk);
            sign->close();
        }
        {
            // The third argument opens the sign even if it is erased, since an earlier change may
            // have erased it. Publishing again brings it back.
            const SmartObject<VyreDbRoadSign> sign(published, OxDb::kForWrite, true);
            if (sign->isErased()) sign->erase(false);
            sign->setString(kSignText, text);
            // Runs after the text is set, so it can override the text or erase the sign.
            if (change) change(*sign);
        }
        EXPECT_EQ(source.saveAs(sourceFile), Quarn::eOk);
    }

    // The name ends in Main, the name that publish gives the sign, as in C:\Job\source.dwg:Main.
    VyreDataShortcutKey key(const CString& file = sourceFile) const {
        return signKey(file + u":Main", {file, published.handle().value()});
    }
    // Adds a sign that refers to the published one. It gets its data when the references of its drawing are
    // synchronized.
    OxDbObjectId addReference(Form form, OxDbDatabase& to) {
        // The question mark differs from the published Stop, so a reference that got no data is
        // easy to tell.
        auto* const sign = new VyreDbRoadSign(u"?", RoadSignKind::Information, {5, 0, 0});
        sign->setDataReferenceFlags(form == Form::Flag, form == Form::Attribute, false);
        OxDbObjectId id;
        EXPECT_EQ(transAddToModelSpace(id, sign, &to), Quarn::eOk);
        sign->setDataShortcutKey(key(), false);
        sign->close();
        return id;
    }
    // Saves a drawing with a reference that is up to date.
    void savePlan(Form form, const CString& file = u"C:\\Job\\plan.dwg") {
        OxDbDatabase* const plan = host().newDocument();
        handle = addReference(form, *plan).handle();
        // Without this, the plan could be saved with the question mark and not with the text of
        // the source.
        VyreDataShortcuts::synchronizeReferences(plan);
        EXPECT_EQ(host().saveDocumentAs(plan, file), Quarn::eOk);
        host().closeDocument(plan);
    }
    // Needs savePlan first, which sets the handle. The id is looked up anew, since ids belong to
    // the open document and the handle is what the file keeps.
    void openPlan(const CString& file = u"C:\\Job\\plan.dwg") {
        ASSERT_EQ(host().openDocument(file, drawing), Quarn::eOk);
        ASSERT_EQ(drawing->getOxDbObjectId(reference, false, handle), Quarn::eOk);
    }

    State state() const { return stateOf(reference); }
    // Tests compare this count before and after an action to see whether a file was read.
    static std::size_t filesRead() { return VyreDwgCacheReader::getInstance().cache().readings().size(); }

    static constexpr char16_t sourceFile[] = u"C:\\Job\\source.dwg";
    OxDbDatabase source{true, true};
    // Null until the first publish, which the constructor calls.
    OxDbObjectId published;
    OxDbDatabase* drawing = nullptr;
    OxDbHandle handle;
    OxDbObjectId reference;
};
