// Tests the module's data about drawings that are being read or saved.

#include "atoms/VyreAtom.h"
#include "attributes/PropertySetPaths.h"
#include "database/OxDbDictionary.h"
#include "database/OxDbProxy.h"
#include "database/OxDbXrecord.h"
#include "dbobject/VyreDbEntity.h"
#include "dbobject/base/VyreDbObject.h"
#include "editor/KivDocument.h"
#include "frame/VyreWblockCleanup.h"
#include "frame/base/VyreBaseServices.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "framework/KivDrawingState.h"
#include "machine/Clock.h"
#include "machine/Files.h"
#include "machine/Machine.h"
#include "properties/VyrePropertySetDefSpec.h"
#include "settings/tree/VyreDbTreeNode.h"
#include "support/DrawingTest.h"

using Quarn::ErrorStatus;

namespace {

using Data = VyreDatabaseDataVyreBase;

// Both test files contain this same number for different names, so a lookup that mixed up the two
// drawings would return the wrong id.
constexpr std::uint32_t filedId = 0x82700001;
constexpr const char16_t *outerPath = u"C:\\outer.dwg", *innerPath = u"C:\\inner.dwg";

// An object with an atom. It writes the atom with a number from another process. While the object is being read, it
// reads another drawing.
class Reading : public VyreDbObject {
    VYRE_DECLARE_CLASS(Reading);

    // The base fields come first, then the number, then the name. The order has to match
    // dwgInFields, where the base class and then VyreAtom::dwgIn take the values from the filer.
    ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const override {
        if (const ErrorStatus status = VyreDbObject::dwgOutFields(filer)) return status;
        filer->writeUInt32(filedId);
        return filer->writeText(name);
    }
    // The nested reading starts after the base fields and before the atom. The atom of the outer
    // drawing is therefore read when another drawing has already been processed in between.
    ErrorStatus dwgInFields(OxDbDwgFiler* filer) override {
        if (const ErrorStatus status = VyreDbObject::dwgInFields(filer)) return status;
        EXPECT_EQ(VyreWblockCleanup::getProcessingDatabase(), filer->database());
        // The pointer is cleared before the nested call because the inner file contains a Reading
        // too. That object then finds null and doesn't start a further reading.
        if (OxDbDatabase* const next = std::exchange(inner, nullptr)) innerStatus = next->readDwgFile(innerPath);
        // The outer drawing must be the processing database again here, whether or not the nested
        // reading succeeded, since the atom below belongs to it.
        EXPECT_EQ(VyreWblockCleanup::getProcessingDatabase(), filer->database());
        return VyreAtom().dwgIn(filer, 1214);
    }

    CString name;
    // These are static because the reading creates the object itself, so a test has no instance to
    // which it could pass the drawing.
    static inline OxDbDatabase* inner = nullptr;
    static inline ErrorStatus innerStatus = Quarn::eOk;
};
VYRE_DEFINE_CLASS(Reading, VyreDbObject, .creator = oxrxCreate<Reading>, .dxfName = u"READING")

class ReadingAndSavingTest : public DrawingTest {
protected:
    ReadingAndSavingTest() { Reading::rxInit(); }
    // Only the file outlives this function, as the drawing is a local variable. A failed assertion
    // here ends this function but not the test that called it.
    static void write(const char16_t* path, const char16_t* name) {
        OxDbDatabase made;
        auto* const object = new Reading;
        object->name = name;
        addTo(made, object);
        ASSERT_EQ(made.saveAs(path), Quarn::eOk);
    }
    // The result is 0 if the drawing has no entry for the number.
    static std::uint32_t newIdIn(OxDbDatabase& drawing) { return Data::of(&drawing)->findIdRemap(filedId); }

    VyreBaseServices& services = *getVyreBaseServices();
};

}  // namespace

TEST_F(ReadingAndSavingTest, NestedReadingKeepsTheIdsOfDrawingsSeparate) {
    write(outerPath, u"outer lanes");
    write(innerPath, u"inner lanes");
    // Atoms are found by name, so these are the ids to which the filed number has to lead in this
    // process.
    const std::uint32_t outerId = VyreAtom::findOrCreate(u"outer lanes", 0x02000000).id();
    const std::uint32_t innerId = VyreAtom::findOrCreate(u"inner lanes", 0x02000000).id();

    OxDbDatabase outer(false), inner(false);
    // This must be set before the outer drawing is read, as its Reading object takes the pointer
    // during that call.
    Reading::inner = &inner;
    ASSERT_EQ(outer.readDwgFile(outerPath), Quarn::eOk);
    EXPECT_EQ(Reading::innerStatus, Quarn::eOk);
    EXPECT_EQ(newIdIn(outer), outerId);
    EXPECT_EQ(newIdIn(inner), innerId);

    // The ids are also kept separate if the inner drawing can't be read.
    ASSERT_TRUE(writeWholeFile(innerPath, "no drawing"));
    // New drawings are used because the first two already have entries for the number, which would
    // hide a failure.
    OxDbDatabase again(false), damaged(false);
    Reading::inner = &damaged;
    ASSERT_EQ(again.readDwgFile(outerPath), Quarn::eOk);
    EXPECT_NE(Reading::innerStatus, Quarn::eOk);
    EXPECT_EQ(newIdIn(again), outerId);
    // The reading failed, so the number must not have been entered in the damaged drawing, and the
    // outer drawing's entry must not have ended up there.
    EXPECT_EQ(newIdIn(damaged), 0u);
    EXPECT_EQ(services.getProcessingDatabase(), nullptr);
}

// Objects of missing modules are written back with their old numbers. Other modules write ids without names. So if a
// file contains objects of missing modules, everything else must use the old numbers too.
TEST_F(ReadingAndSavingTest, OnlyDrawingsWithProxiesAreSavedWithOldIds) {
    const VyreAtom posts = VyreAtom::findOrCreate(u"Posts", 0x0A000000);
    // This is the number that the atom has in the file. It only has to differ from the current id.
    const std::uint32_t former = posts.id() + 0x9999;
    ASSERT_FALSE(
        VyreDbTreeNode::addNode(VyreDbTreeNode::getRootNode(&drawing, true), std::make_unique<VyreDbTreeNode>(posts))
            .isNull());
    Data::addIdRemapFor(&drawing, former, posts.id());
    // Saves and reads the drawing, then looks up both numbers. Exactly one may lead to the atom:
    // if the former number was filed, the lookup of the current id has to return 0, and the other
    // way round.
    const auto expectFiledAs = [&](std::uint32_t number) {
        const auto again = savedAndRead();
        for (const std::uint32_t each : {posts.id(), former})
            EXPECT_EQ(Data::of(&*again)->findIdRemap(each), each == number ? posts.id() : 0);
    };
    expectFiledAs(posts.id());
    const auto notLoaded = std::make_shared<FiledClass>();
    notLoaded->proxyFlags = OxDb::kEraseAllowed;
    const OxDbObjectId missing = add(OxDbProxy::make(notLoaded, false));
    expectFiledAs(former);
    // The mark makes the erasing a step of its own, so that the undo below brings back just the
    // proxy.
    undoMark(&drawing);
    ASSERT_EQ(SmartObject<OxDbObject>(missing, OxDb::kForWrite)->erase(), Quarn::eOk);
    // An erased proxy no longer counts, and after the undo it counts again. The choice of numbers
    // thus has to follow the state of the drawing at each save.
    expectFiledAs(posts.id());
    ASSERT_TRUE(undo(&drawing));
    expectFiledAs(former);
}

TEST_F(ReadingAndSavingTest, TheStateAndNamesOfASaveAreRecorded) {
    // The saving state can only be seen from inside a save, so a reactor looks at it. It is
    // registered for as long as the object lives, which covers all the saves below.
    class Watcher : public OxRxEventReactor {
    public:
        explicit Watcher(OxDbDatabase& drawing) : drawing(drawing) { oxrxEvent()->addReactor(this); }
        ~Watcher() override { oxrxEvent()->removeReactor(this); }
        void beginSave(OxDbDatabase*, const char16_t*) override {
            EXPECT_TRUE(getVyreBaseServices()->isSaving(&drawing));
        }
        OxDbDatabase& drawing;
    } const watcher(drawing);

    // A reference to the drawing's own data, so each check below sees what the latest save has
    // changed.
    const Data& data = *Data::of(&drawing);
    ASSERT_EQ(host().saveDocumentAs(&drawing, u"C:\\a.dwt"), Quarn::eOk);
    EXPECT_FALSE(services.isSaving(&drawing));
    ASSERT_EQ(host().saveDocumentAs(&drawing, u"C:\\b.dwg"), Quarn::eOk);
    EXPECT_EQ(data.saveFileName, u"C:\\b.dwg");
    EXPECT_EQ(data.sourceFileName, u"") << "a template must not be stored as the source";
    ASSERT_EQ(drawing.saveAs(u"C:\\c.SV$", true), Quarn::eOk);
    EXPECT_EQ(data.autoSaveFileName, u"C:\\c.SV$");
    // The source follows one save behind: it was still empty after b.dwg was saved, and becomes
    // b.dwg with the next save.
    EXPECT_EQ(data.sourceFileName, u"C:\\b.dwg");
    // The save has to fail because c.SV$ is a file and can't serve as a folder. The saving state
    // must be reset after a failure too.
    EXPECT_NE(drawing.saveAs(u"C:\\c.SV$\\d.dwg"), Quarn::eOk);
    EXPECT_FALSE(services.isSaving(&drawing));
    EXPECT_EQ(data.saveFileName, u"C:\\c.SV$") << "only saves by a user's command are recorded";
}

// A property that no longer exists is left out of the file, but undo can restore it in the drawing.
TEST_F(ReadingAndSavingTest, SavingKeepsTheUndoAndRedoSteps) {
    OxDbObjectId posts;
    EnsurePropertySetDefinition(&drawing, posts, u"Posts", {{u"Owner", true, 2}}, {}, 0, false);
    const std::uint32_t number = findOrAddPropertySetPath(&drawing, u"Posts:Owner");
    // Saves the drawing, reads the file into a new one and returns the path that the number has
    // there, or an empty string if the file doesn't contain it.
    const auto filedPath = [&] {
        EXPECT_EQ(host().saveDocumentAs(&drawing, u"C:\\posts.dwg"), Quarn::eOk);
        OxDbDatabase again(false);
        EXPECT_EQ(again.readDwgFile(u"C:\\posts.dwg"), Quarn::eOk);
        return getPropertySetPath(&again, number);
    };
    undoMark(&drawing);
    ASSERT_EQ(SmartObject<OxDbObject>(posts, OxDb::kForWrite)->erase(), Quarn::eOk);
    // Adding an object and undoing it leaves a step to redo, while erasing the definition remains
    // a step to undo. The save below must preserve both.
    undoMark(&drawing);
    const OxDbObjectId added = add(new Reading);
    ASSERT_TRUE(undo(&drawing));

    EXPECT_EQ(filedPath(), u"");
    EXPECT_TRUE(redo(&drawing) && added.isValid());
    // The first undo removes the added object again and the second restores the definition. The
    // operands run from left to right, so the last one sees the result of both.
    EXPECT_TRUE(undo(&drawing) && undo(&drawing) && !posts.isErased());
    EXPECT_EQ(getPropertySetPath(&drawing, number), u"Posts:Owner");
    EXPECT_EQ(filedPath(), u"Posts:Owner");
}

// A style that was copied to the drawing may show properties that the drawing doesn't have yet.
TEST_F(ReadingAndSavingTest, SavingKeepsThePathsThatTextRefersTo) {
    OxDbObjectId posts;
    EnsurePropertySetDefinition(&drawing, posts, u"Posts", {{u"Owner", true, 2}}, {}, 0, false);
    // Only "Posts" is defined, so neither path has a property behind it. They differ only in that
    // the text below refers to the first.
    const std::uint32_t used = findOrAddPropertySetPath(&drawing, u"Walls:Owner"),
                        unused = findOrAddPropertySetPath(&drawing, u"Walls:Maker");
    CString text;
    text.Format(u"Owner: <[PS:%u]>", used);
    SmartObject<VyreDbTreeNode>(VyreDbTreeNode::getStyleRootNode(&drawing, true), OxDb::kForWrite)
        ->setString(VyreAttribute::kMTEXTWITHPROPERTIES, text);
    // An update of this entity during the save would reach this method and fail the test.
    struct Waiting : VyreDbEntity {
        void updateImplementation() override { ADD_FAILURE() << "saving must not change entities"; }
    };
    {
        // With updates off, the entity is still waiting for its update when it is added. The scope
        // ends before the save, so the switch isn't what holds the update back there.
        const KivSwitchScope updatesOff(KivDrawingState::of(&drawing), &KivDrawingState::updatesOff);
        auto* const entity = new Waiting;
        entity->markModified();
        add(entity);
    }
    ASSERT_EQ(host().saveDocumentAs(&drawing, u"C:\\walls.dwg"), Quarn::eOk);
    OxDbDatabase again(false);
    ASSERT_EQ(again.readDwgFile(u"C:\\walls.dwg"), Quarn::eOk);
    EXPECT_EQ(getPropertySetPath(&again, used), u"Walls:Owner");
    // Shows that the other path was kept because of the text and not because all paths are filed.
    EXPECT_EQ(getPropertySetPath(&again, unused), u"");
}

TEST_F(ReadingAndSavingTest, AStampContainsTheTimeAndVersion) {
    Clock& clock = Machine::current().clock;
    // The time stands still, so both calls in the loop fall in the same second and have to share
    // one entry.
    clock.fix(1675130167);
    for (int i = 0; i < 2; ++i) EXPECT_EQ(services.stampDatabase(&drawing, nullptr), Quarn::eOk);
    EXPECT_EQ(services.stampDatabase(nullptr, nullptr), Quarn::eNoDatabase);
    // The clock belongs to the machine and not to this test, so the set time has to be removed
    // again.
    clock = Clock();

    OxDbObjectId id;
    const SmartObject<OxDbDictionary> named(drawing.namedObjectsDictionaryId());
    ASSERT_EQ(named->getAt(u"{24DE2741-47F6-4298-B91B-737E814BAE3E}", id), Quarn::eOk);
    const SmartObject<OxDbDictionary> stamps(id);
    EXPECT_EQ(stamps->numEntries(), 2u)
        << "one stamp is from creating the document; calls in the same second share the other";
    // The entry is named after the time in UTC. The set time is 6967 seconds after midnight, and
    // 3600 + 56 * 60 + 7 = 6967 gives 01_56_07.
    ASSERT_EQ(stamps->getAt(u"01_31_2023-01_56_07", id), Quarn::eOk);
    const SmartObject<OxDbXrecord> stamp(id);
    const ResbufChain data = stamp->data();
    EXPECT_EQ(data->resval.mnInt64, 1675130167);
    EXPECT_EQ(data->rbnext->resval.rint, vyreCurrentObjectVersion());
}

TEST_F(ReadingAndSavingTest, TheLastApplicationVersionIsStored) {
    // Without a stored version the result equals a default version.
    EXPECT_EQ(Data::getLastSavedAppVersion(&drawing), KivAppVersion());
    EXPECT_EQ(Data::saveAppVersion(&drawing, {13, 6, 129, 0}), Quarn::eOk);
    EXPECT_EQ(Data::getLastSavedAppVersion(&drawing), KivAppVersion(13, 6, 129, 0));

    OxDbObjectId id;
    ASSERT_EQ(SmartObject<OxDbDictionary>(drawing.namedObjectsDictionaryId())->getAt(u"VYRE_LASTSAVED_APPVERSION", id),
              Quarn::eOk);
    ResbufChain data;
    // The new record has a string, the number 14 and another string. Only the number is used, so
    // it becomes the first part of the version and the other three parts are 0.
    data.add(1, u"13").add(70, 14).add(1, u"beta");
    EXPECT_EQ(SmartObject<OxDbXrecord>(id, OxDb::kForWrite)->setData(data.get()), Quarn::eOk);
    EXPECT_EQ(Data::getLastSavedAppVersion(&drawing), KivAppVersion(14, 0, 0, 0))
        << "strings in the record must be ignored";
}
