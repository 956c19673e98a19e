// Objects in drawings: the shortcuts that publish them, their fingerprints, and the references that show them.

#include "ShortcutTest.h"
#include "Utils/messages/VyreEventLog.h"
#include "VyreDbRoadSign.h"
#include "database/OxDbBlockTableRecord.h"
#include "database/OxDmUtil.h"
#include "projects/ArrowheadNames.h"
#include "projects/LayoutEntities.h"
#include "projects/ReferenceFingerprints.h"
#include "projects/VyreProjectData.h"
#include "projects/base/DataReferenceScopes.h"
#include "samples/SampleModule.h"
#include "utilities/VyreProgress.h"

namespace {

// A drawing with a file name and a sign in model space.
class ObjectShortcutsTest : public DrawingTest {
protected:
    // Runs once before the first fixture is constructed, because the member initialisers below
    // already create a sign and ask for its class.
    static void SetUpTestSuite() { loadRoadSigns(); }
    // The members are initialised before this body runs, so the first sign is already in the
    // drawing when the drawing gets its file name.
    ObjectShortcutsTest() { drawing.setFileName(file); }

    // Returns the id of a closed sign, so that each test can open it again in the mode it needs.
    // The status is checked with EXPECT, because ASSERT can't be used in a function that returns a
    // value.
    OxDbObjectId addSign(const char16_t* name) {
        const SmartObject<OxDbBlockTableRecord> space(drawing.modelSpaceId(), OxDb::kForWrite);
        auto* const sign = new VyreDbRoadSign;
        OxDbObjectId id;
        EXPECT_EQ(space->appendEntity(id, sign), Quarn::eOk);
        sign->setName(VyreAtom::findOrCreate(name, VyreAttribute::kATOM));
        sign->close();
        return id;
    }
    // Turns an ordinary sign into a reference by setting the flag and the key directly. No source
    // object is needed, so the key may also name a shortcut that doesn't exist.
    OxDbObjectId addReference(const VyreDataShortcutKey& key) {
        const OxDbObjectId id = addSign(u"reference");
        const OpenedObject<VyreDbRoadSign> sign(id, OxDb::kForWrite);
        sign->impForWrite()->setFlag(VyreImpEnt::kIsDataReference, true);
        sign->setDataShortcutKey(key, false);
        return id;
    }
    // The handle decides which object the shortcut stands for, and it may deliberately differ from
    // that of the sign with the same name.
    void publish(const char16_t* path, const char16_t* name, OxDbHandle handle) {
        VyreDataShortcutKey key;
        key.shortcutFile = path;
        key.objectType = type;
        VyreDataShortcutValue value;
        value.setObjectName(name);
        value.setHandle(handle);
        // The drawing's name is in lower case, so a search that finds this shortcut must ignore
        // case when it compares file names.
        value.setSourceFileName(CString(file).MakeUpper());
        value.sourceDrawingMasterFileId = 7;
        EXPECT_TRUE(shortcuts.addShortcut(key, value));
    }

    static constexpr char16_t file[] = u"C:\\signs.dwg";
    const OxDbObjectId id = addSign(u"Stop");
    const CString type = VyreDbRoadSign::desc()->name();
    // Bound once, before a project is assigned to the drawing. A later call of getDataShortcuts
    // can return another object, as the test of the source drawings shows.
    VyreDataShortcuts& shortcuts = *VyreDataShortcuts::getDataShortcuts(&drawing);
    // The searches write their result here. Both are meaningful only after a search has returned
    // true.
    const VyreDataShortcutKey* key = nullptr;
    VyreDataShortcutValue* value = nullptr;
};

}  // namespace

TEST_F(ObjectShortcutsTest, FindsTheShortcutByHandleAndThenByName) {
    const auto found = [&] {
        return VyreDataShortcuts::findShortcutOfObjectId(id, key, value, false) ? key->shortcutFile : CString(u"-");
    };
    EXPECT_EQ(found(), u"-");
    // Both shortcuts have the sign's name but foreign handles. 2.xml is published first and is
    // still the last one, so the order of the paths counts and not the order of publishing.
    publish(u"C:\\2.xml", u"Stop", OxDbHandle(1));
    publish(u"C:\\1.xml", u"Stop", OxDbHandle(2));
    EXPECT_EQ(found(), u"C:\\2.xml") << "the last shortcut with this name";
    // The search in a database goes by handle, so the equal name isn't enough here.
    EXPECT_FALSE(VyreDataShortcuts::findShortcutOfObjectInDatabase(id, &drawing, key, value));
    // Now the handle fits but the name doesn't. The handle must win over the two shortcuts named
    // Stop.
    publish(u"C:\\0.xml", u"Go", id.handle());
    EXPECT_EQ(found(), u"C:\\0.xml");
    EXPECT_TRUE(VyreDataShortcuts::findShortcutOfObjectInDatabase(id, &drawing, key, value));
    EXPECT_EQ(value->objectName(), u"Go");

    // The reference has a handle and a name of its own. It leads to the shortcut only through its
    // key, and only if the last argument accepts references.
    const OxDbObjectId reference = addReference(*key);
    EXPECT_FALSE(VyreDataShortcuts::findShortcutOfObjectId(reference, key, value, false));
    EXPECT_TRUE(VyreDataShortcuts::findShortcutOfObjectId(reference, key, value, true));
    EXPECT_EQ(value->objectName(), u"Go");
    EXPECT_FALSE(VyreDataShortcuts::findShortcutOfObjectId(drawing.layerZero(), key, value, true));

    // Neither this handle nor that of the next sign fits the other, so a result could come only
    // from comparing two missing names, which must not count as a match.
    publish(u"C:\\unnamed.xml", u"", OxDbHandle(3));
    EXPECT_FALSE(VyreDataShortcuts::findShortcutOfObjectId(addSign(u""), key, value, false)) << "another unnamed sign";
}

// A new drawing has no file name, and the key of a reference doesn't always name a source drawing.
TEST_F(ObjectShortcutsTest, FindsNoShortcutOfAnObjectInANewDrawing) {
    VyreDataShortcutKey shown;
    shown.shortcutFile = u"C:\\Work\\Alder\\Signs\\Stop";
    shown.objectType = type;
    shown.handle = id.handle();
    // With true, findValue creates the missing entry from the key. It has the sign's type and
    // handle, so only the source drawing can tell that it belongs to another object.
    shortcuts.findValue(shown, true);
    drawing.setFileName(u"");
    EXPECT_FALSE(VyreDataShortcuts::findShortcutOfObjectId(id, key, value, false));
    EXPECT_FALSE(VyreDataShortcuts::findShortcutOfObjectInDatabase(id, &drawing, key, value));
}

// An object that used to be a reference can be published like any other object.
TEST_F(ObjectShortcutsTest, FindsTheOwnShortcutOfAFormerReference) {
    publish(u"C:\\source.xml", u"Source", id.handle());
    const OxDbObjectId former = addReference(shortcuts.begin()->first);
    OpenedObject<VyreDbRoadSign>(former, OxDb::kForWrite)->clearDataReference();
    // The former reference still must not lead to the source's shortcut, even if references are
    // accepted. Its own handle and name don't fit that shortcut either.
    EXPECT_FALSE(VyreDataShortcuts::findShortcutOfObjectId(former, key, value, true));
    publish(u"C:\\own.xml", u"Own", former.handle());
    // The object is no longer a reference, so the last argument must make no difference.
    for (const bool acceptReference : {false, true}) {
        EXPECT_TRUE(VyreDataShortcuts::findShortcutOfObjectId(former, key, value, acceptReference));
        EXPECT_EQ(key->shortcutFile, u"C:\\own.xml");
    }
}

TEST_F(ObjectShortcutsTest, FindsTheReferenceThatShowsAShortcut) {
    VyreDataShortcutKey shown;
    shown.shortcutFile = u"C:\\Stop.xml";
    shown.objectType = u"VyreDbRoadSign";
    OxDbObjectId reference;
    // Starts as true, so that the check below proves that the search has set it.
    bool hasParent = true;
    VyreEventLog& log = *VyreEventLog::getDatabaseEventLog(&drawing);
    log.clear();
    EXPECT_FALSE(VyreDataShortcuts::findReferenceOfShortcut(shown, reference, &drawing, hasParent, true));
    // A search without a result logs nothing, whereas the successful one below adds exactly one
    // entry.
    EXPECT_TRUE(log.entries().empty());
    const OxDbObjectId expected = addReference(shown);
    EXPECT_TRUE(VyreDataShortcuts::findReferenceOfShortcut(shown, reference, &drawing, hasParent, true));
    EXPECT_EQ(reference, expected);
    EXPECT_FALSE(hasParent);
    EXPECT_EQ(log.entries().size(), 1u);
    // The handle is part of the comparison: with another handle, the same file and type no longer
    // lead to the reference.
    shown.handle = OxDbHandle(1);
    EXPECT_FALSE(VyreDataShortcuts::findReferenceOfShortcut(shown, reference, &drawing, hasParent, false));
}

TEST_F(ObjectShortcutsTest, DetectsChangesByFingerprint) {
    const OpenedObject<VyreDbRoadSign> source(id, OxDb::kForWrite);
    std::uint64_t stored = 0, present = 0;
    EXPECT_EQ(getReferenceFingerprint(source.get(), 0, stored), Quarn::eNotApplicable);
    EXPECT_EQ(getReferenceFingerprint(source.get(), -1, stored), Quarn::eInvalidInput);
    // Writing entry 2 of an empty list fills the entries before it with 0, so entry 1 can be read
    // while entry 3 is still unknown. The value needs more than 32 bits, which shows that its
    // upper half is kept too.
    EXPECT_EQ(setReferenceFingerprintEntry(source.get(), 2, 0x100000002), Quarn::eOk);
    EXPECT_EQ(getReferenceFingerprint(source.get(), 2, stored), Quarn::eOk);
    EXPECT_EQ(stored, 0x100000002u);
    EXPECT_EQ(getReferenceFingerprint(source.get(), 1, stored), Quarn::eOk);
    EXPECT_EQ(stored, 0u);
    EXPECT_EQ(getReferenceFingerprint(source.get(), 3, stored), Quarn::eKeyNotFound);
    EXPECT_EQ(setReferenceFingerprint(source.get(), 1), Quarn::eInvalidInput) << "the entity isn't a reference";

    const OpenedObject<VyreDbRoadSign> reference(addReference({}), OxDb::kForWrite);
    // The reference has no fingerprint yet, so there is nothing to compare. This is a different
    // result from a fingerprint that differs.
    EXPECT_EQ(compareReferenceFingerprints(reference.get(), source.get()), Quarn::eNotApplicable);
    // Entry 0 of the source exists since entry 2 was written, but it is 0, which counts as not
    // stored. The comparison therefore computes the source's present fingerprint.
    ASSERT_TRUE(source->computeFingerprint(0, present));
    EXPECT_EQ(setReferenceFingerprint(reference.get(), present), Quarn::eOk);
    EXPECT_EQ(compareReferenceFingerprints(reference.get(), source.get()), Quarn::eOk)
        << "no fingerprint is stored, so it is computed";
    // The new text changes the computed fingerprint, while the reference keeps the earlier one.
    source->setString(kSignText, u"Go");
    EXPECT_EQ(compareReferenceFingerprints(reference.get(), source.get()), Quarn::eSetFailed);
    // Stores the fingerprint from before the change of text. The comparison succeeds again,
    // because a stored value takes precedence over a computed one.
    EXPECT_EQ(setReferenceFingerprintEntry(source.get(), 0, present), Quarn::eOk);
    EXPECT_EQ(compareReferenceFingerprints(reference.get(), source.get()), Quarn::eOk)
        << "the stored fingerprint is used";
    EXPECT_EQ(checkReferenceFingerprint(source.get(), 0), Quarn::eSetFailed);
    // The order of the arguments matters: the first one must be the reference.
    EXPECT_EQ(compareReferenceFingerprints(source.get(), reference.get()), Quarn::eInvalidInput);
    EXPECT_FALSE(isSurfaceObject(source.get()) || isSurfaceObject(nullptr));
}

TEST_F(ObjectShortcutsTest, ListsTheSourceDrawingsOfAProjectsObjects) {
    publish(u"C:\\Stop.xml", u"Stop", id.handle());
    VyreProjectData& project = *VyreProjectData::getProjectData(&drawing);
    OxDbDatabase another;
    VyreProjectData::getProjectData(&another);  // other drawings must make no difference
    // The copied key has the path of the published shortcut, so the shortcut is still found after
    // the id in the key was made older.
    VyreDataShortcutKey stop = shortcuts.entries().begin()->first, unpublished;
    stop.masterFileId = 6;  // the shortcut has a newer id
    unpublished.masterFileId = 8;
    for (const OxDbObjectId listed :
         {id, addReference(stop), addReference(stop), addReference(unpublished), drawing.layerZero()})
        project.addListedObject({listed.value(), 0, 0});
    // The sign and both references to it give 7, the id in the shortcut, instead of the 6 in the
    // key. The unpublished reference has no shortcut, so the 8 in its key is used. The layer gives
    // nothing, and 7 is listed once.
    std::vector<std::int64_t> ids;
    project.collectSourceMasterFileIds(ids);
    EXPECT_EQ(ids, (std::vector<std::int64_t>{7, 8}));

    // The second call replaces the key of the same object. Together with the three references from
    // above this makes four entries and not five.
    project.setDataShortcutKey(id, stop);
    project.setDataShortcutKey(id, {});
    ASSERT_EQ(project.references().size(), 4u) << "references register themselves";
    EXPECT_EQ(project.references().at(id).shortcutFile, u"");
    project.referenceErased(id);
    EXPECT_FALSE(project.references().contains(id));

    // The list of references remains correct when ids are swapped, and after undo and redo.
    const OxDbObjectId reference = addReference(stop);
    // The marks before and after the exchange make it a single step for undo and redo.
    undoMark(&drawing);
    ASSERT_EQ(OpenedObject<VyreDbRoadSign>(reference, OxDb::kForWrite)->swapIdWith(id), Quarn::eOk);
    undoMark(&drawing);
    // The states are checked after the exchange, after undo and after redo. The last round undoes
    // the exchange once more, so the original ids are back at the end.
    for (const bool isTraded : {true, false, true}) {
        EXPECT_EQ(project.references().contains(id), isTraded);
        EXPECT_EQ(project.references().contains(reference), !isTraded);
        EXPECT_TRUE(isTraded ? undo(&drawing) : redo(&drawing));
    }

    project.project = u"Alder Hill";
    EXPECT_NE(VyreDataShortcuts::getDataShortcuts(&drawing), &shortcuts) << "the project's shortcuts are used";
}

TEST_F(ObjectShortcutsTest, CollectsTheEntitiesOfAllLayouts) {
    const auto collect = [&](const OxRxClass* oxClass, bool derived) {
        OxArray<OxDbObjectId> ids;
        EXPECT_TRUE(collectLayoutEntityIds(&drawing, oxClass, ids, derived, false));
        // The erased sign was added after this one. If it were collected, it would be the last id.
        EXPECT_TRUE(ids.isEmpty() || *std::prev(ids.end()) == id);
        return static_cast<int>(ids.length());
    };
    const OxDbObjectId erased = addSign(u"erased");
    OpenedObject<VyreDbRoadSign>(erased, OxDb::kForWrite)->erase();
    const int all = 4;  // every new drawing contains three signs
    EXPECT_EQ(collect(nullptr, false), all);
    EXPECT_EQ(collect(VyreDbRoadSign::desc(), false), all);
    // Without derived classes the class must be the same, so the base class finds nothing,
    // although each sign is derived from it.
    EXPECT_EQ(collect(VyreDbEntity::desc(), false), 0);
    EXPECT_EQ(collect(VyreDbEntity::desc(), true), all);
    OxArray<OxDbObjectId> none;
    EXPECT_FALSE(collectLayoutEntityIds(nullptr, nullptr, none, false, false));

    EXPECT_EQ(getDataReferenceCounterName(u"VyreDbVAlignment"), u"NumberOfProfile");
    // The lookup is case-sensitive, and a class name that isn't known is returned unchanged.
    EXPECT_EQ(getDataReferenceCounterName(u"vyredbvalignment"), u"vyredbvalignment");
}

TEST_F(ObjectShortcutsTest, FindsArrowheadsOfAttachedDrawings) {
    const auto addBlock = [&](const char16_t* name) {
        const SmartObject<OxDbSymbolTable> blocks(drawing.blockTableId(), OxDb::kForWrite);
        auto* const block = new OxDbBlockTableRecord;
        block->setName(name);
        OxDbObjectId added;
        EXPECT_EQ(blocks->add(block, added), Quarn::eOk);
        block->close();
        return added;
    };
    struct Leader : OxDbArrowheadOwner {
        // Refuses the first name, so that the caller would have to try a second one if it had any.
        Quarn::ErrorStatus setArrowhead(const char16_t* blockName) override {
            names.push_back(blockName);
            return names.size() == 1 ? Quarn::eInvalidInput : Quarn::eOk;
        }
        std::vector<CString> names;
    };
    CString name;
    // The part before the bar names the attached drawing. What remains is Dot, which is a built-in
    // arrowhead and gets an underscore.
    const OxDbObjectId attached = addBlock(u"Site|Dot");
    EXPECT_EQ(getArrowheadName(name, attached), u"_Dot");
    const OxDbObjectId own = addBlock(u"Site|MyArrow");
    // MyArrow isn't built in, and the drawing has no block of its own with this name yet. The same
    // call succeeds once that block has been added.
    EXPECT_EQ(getArrowheadName(name, own), u"");
    addBlock(u"MyArrow");
    EXPECT_EQ(getArrowheadName(name, own), u"MyArrow");
    EXPECT_EQ(getArrowheadName(name, {}), u"");
    Leader leader;
    setArrowheadByName(leader, own);
    EXPECT_EQ(leader.names, std::vector<CString>{u"MyArrow"}) << "there is no built-in arrowhead with this name";
}

TEST_F(ObjectShortcutsTest, ChecksWhetherSourceObjectsExist) {
    // The source drawing must exist as a file, because the validation looks for the objects in it.
    ASSERT_EQ(drawing.saveAs(file), Quarn::eOk);
    publish(u"C:\\1.xml", u"Stop", id.handle());
    publish(u"C:\\2.xml", u"gone", OxDbHandle(0xFFFF));
    publish(u"C:\\3.xml", u"no drawing", id.handle());
    // The entries are sorted by path, so the last one is 3.xml. Its handle is good, but its
    // drawing doesn't exist, whereas 2.xml has a good drawing and an unknown handle.
    std::prev(shortcuts.end())->second.setSourceFileName(u"C:\\gone.dwg");
    shortcuts.validateAll();
    std::vector<bool> valid;
    for (const auto& [path, published] : shortcuts.entries()) valid.push_back(published.isValid);
    EXPECT_EQ(valid, (std::vector{true, false, false}));
    // The progress advances once for each shortcut, including the two that aren't valid.
    EXPECT_EQ(VyreProgress::ended().back().position, 3);
    EXPECT_FALSE(VyreDataReferences::isProcessing());
}

TEST_F(ObjectShortcutsTest, NotifiesTheProjectOfSynchronisedReferences) {
    struct Project : VyreProjectData {
        void referenceSynchronized(OxDbObjectId id, std::int64_t masterFileId, std::int32_t) override {
            heard.emplace_back(id, masterFileId);
        }
        std::vector<std::pair<OxDbObjectId, std::int64_t>> heard;
    } project;
    // Both references have the same key, so only the mark on the second one can explain that the
    // project hears of one reference.
    VyreDataShortcutKey inStep;
    inStep.masterFileId = 5;
    addReference(inStep);
    const OxDbObjectId reference = addReference(inStep);
    OpenedObject<VyreDbRoadSign>(reference)->markDataReferenceSynchronized({});
    project.processModelSpace(&drawing);
    ASSERT_EQ(project.heard.size(), 1u);
    EXPECT_EQ(project.heard[0], (std::pair<OxDbObjectId, std::int64_t>{reference, 5}));
}
