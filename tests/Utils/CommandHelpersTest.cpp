/*
 * Tests helpers for command names, editor class ids, flag enums, cached side databases and lists
 * of object ids. Fixtures based on DrawingTest supply the drawing that is saved to a file or whose
 * ids are filed. The clock, the files and the registered classes belong to a test environment, so
 * a test can let time pass, damage a file or register a broken class. Some of this state is
 * global, and the order of steps within a test matters.
 */
#include "Utils/CommandState.h"
#include "Utils/EditorClassIds.h"
#include "Utils/FlagEnum.h"
#include "Utils/ObjectIdFiling.h"
#include "Utils/VyreSideDatabaseCache.h"
#include "editor/KivDocument.h"
#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"
#include "framework/KivSystemTools.h"
#include "machine/Clock.h"
#include "machine/Files.h"
#include "machine/Machine.h"
#include "palette/ClassTable.h"
#include "runtime/OxRxEvent.h"
#include "support/DrawingTest.h"
#include "support/PrintText.h"

class CommandStateTest : public DrawingTest {};

TEST_F(CommandStateTest, RecognisesTheRunningCommand) {
    EXPECT_EQ(getCurrentCommandName(), u"");
    // The empty name in this list must not match the empty name that means no command is running.
    const char16_t* const withEmpty[] = {u"", u"LINE"};
    EXPECT_FALSE(isCurrentCommandIn(withEmpty));
    {
        const RunningCommandScope running(u"HideObjects");
        // Taken before the inner command starts, so it keeps the outer name. The functions without
        // an argument look at the innermost command instead, which is "mredo".
        const VyreCommandNameSnapshot snapshot;
        const RunningCommandScope inner(u"mredo");
        EXPECT_EQ(snapshot.name, u"HideObjects");
        EXPECT_TRUE(isIsolateCommand(snapshot.name));
        EXPECT_TRUE(isUndoCommandActive());
        EXPECT_FALSE(isIsolateCommandActive());
    }
    EXPECT_TRUE(isUndoCommand(u"u"));
    EXPECT_FALSE(isUndoCommand(u""));
    EXPECT_FALSE(isUndoCommand(nullptr));
}

TEST(EditorClassIds, HaveDefaultsWithoutAUserInterface) {
    // A minimal COM object that counts its references. It is never deleted, so the count can still
    // be read after the last release.
    struct Editor : IUnknown {
        HRESULT QueryInterface(const GUID&, void** object) override {
            // COM requires QueryInterface to add a reference for the caller.
            AddRef();
            *object = this;
            return S_OK;
        }
        std::uint32_t AddRef() override { return ++references; }
        std::uint32_t Release() override { return --references; }
        std::uint32_t references = 0;
    };
    // Static, so that the lambda below can return its address without a capture.
    static Editor editor;
    const GUID editorClass = guidOfText(u"{00000000-0000-0000-0000-000000000001}");
    registerClass(editorClass, u"Vyre.Editor.13.6", [] { return &editor; });
    // This class is registered, but creating its object gives null.
    registerClass(guidOfText(u"{00000000-0000-0000-0000-000000000002}"), u"Vyre.Broken.13.6", [] { return nullptr; });
    KivSystemTools::nameClassIds[u"Vyre.Name.13.6"] = editorClass;

    const auto editorOf = [](const char16_t* programId) {
        GUID classId;
        EXPECT_EQ(getEditorClassId(programId, classId), Quarn::eOk);
        return classId;
    };
    const GUID defaultEditor = guidOfText(u"{EE76E4F5-116C-4A4E-A629-B4FFE25E69BD}");
    GUID classId;
    EXPECT_TRUE(isUiModuleNotLoaded());
    // The editor's class is registered already, but isn't used while the user interface isn't
    // loaded.
    EXPECT_EQ(editorOf(u"Vyre.Editor"), defaultEditor);
    EXPECT_EQ(resolveVersionedName(u"Vyre.Name", classId), Quarn::eOk);
    EXPECT_EQ(classId, guidOfText(u"{E89B39BB-5AE4-4C52-9011-B70FC663F249}"));

    setUiModuleLoaded(1);
    // Now the registered class is found, although the name is in lower case and lacks the version.
    EXPECT_EQ(editorOf(u"vyre.editor"), editorClass);
    // The object made to try out the class has been released again.
    EXPECT_EQ(editor.references, 0u);
    // A class that can't be created and one that isn't registered both give the default without an
    // error. Only getVersionedClassId below reports a missing class.
    EXPECT_EQ(editorOf(u"Vyre.Broken"), defaultEditor);
    EXPECT_EQ(editorOf(u"Vyre.Missing"), defaultEditor);
    EXPECT_EQ(resolveVersionedName(u"Vyre.Name", classId), Quarn::eOk);
    EXPECT_EQ(classId, editorClass);
    EXPECT_EQ(getVersionedClassId(u"Vyre.Missing", classId), Quarn::eInvalidInput);
    // Both settings are global and would otherwise affect later tests.
    setUiModuleLoaded(0);
    KivSystemTools::nameClassIds.clear();
}

enum class LaneFlags : std::uint32_t { None = 0, Left = 1, Right = 2, Both = 3 };
// Turns on the bit operators for this enum.
template <>
inline constexpr bool isFlagEnum<LaneFlags> = true;

TEST(FlagEnum, CombinesBits) {
    using enum LaneFlags;
    LaneFlags flags = Left | Right;
    EXPECT_EQ(flags, Both);
    flags &= ~Left;
    EXPECT_EQ(flags, Right);
    // The right side can be a plain number: 2 ^ 3 = 1, which is Left. The next two steps go up to
    // 2 and back to 1.
    flags ^= 3;
    EXPECT_EQ(flags, Left);
    EXPECT_EQ(flags++, Right);  // returns the new value
    EXPECT_EQ(--flags, Left);
}

class SideDatabaseCacheTest : public DrawingTest {};

TEST_F(SideDatabaseCacheTest, ReadsAFileAgainAfterSomeSeconds) {
    const std::u16string path = u"C:\\Side.dwg";
    Clock& clock = Machine::current().clock;
    // Stops the clock, so that only the calls to move() let time pass.
    clock.fix(1675130167);
    VyreSideDatabaseCache cache(2);
    // The file doesn't exist yet. This failure must not be remembered, because the same path has
    // to work once the drawing is saved.
    EXPECT_EQ(cache.getDatabase(path), nullptr);
    ASSERT_EQ(drawing.saveAs(path.c_str()), Quarn::eOk);
    OxDbDatabase* const first = cache.getDatabase(path);
    ASSERT_NE(first, nullptr);
    // The id shows later whether this database was deleted. Comparing pointers wouldn't, since a
    // new database may get the same address.
    const OxDbObjectId inFirst = first->namedObjectsDictionaryId();
    // One step short of 30,000,000, the cached database is still returned. The next step reaches
    // the limit, so the file is read again and the first database is deleted.
    clock.move(29'999'999);
    EXPECT_EQ(cache.getDatabase(path), first);
    clock.move(1);
    EXPECT_NE(cache.getDatabase(path), nullptr);
    EXPECT_FALSE(inFirst.isValid());

    // If the file can no longer be read, the next call tries again, even if the clock was set back.
    clock.move(30'000'000);
    const auto whole = readWholeFile(path);
    ASSERT_TRUE(writeWholeFile(path, "damaged"));
    // The cached database has expired, so it must not be returned in place of the damaged file.
    EXPECT_EQ(cache.getDatabase(path), nullptr);
    ASSERT_TRUE(writeWholeFile(path, *whole));
    // Returns to the time of the last successful read, so the retry can't depend on time having
    // passed since the failure.
    clock.move(-30'000'000);
    const OxDbDatabase* const last = cache.getDatabase(path);
    ASSERT_NE(last, nullptr);
    const OxDbObjectId inLast = last->namedObjectsDictionaryId();
    // The clock hasn't moved since the last read, so only this call can be what deletes the
    // database.
    OnModuleUnload::callAll(UnloadingModule(nullptr), OnModuleUnload::BeforeCodeIsUnloaded);
    EXPECT_FALSE(inLast.isValid()) << "the drawing may contain objects of the module";
    deleteFile(path);
    // A database still in the cache would be returned here, although its file is gone.
    EXPECT_EQ(cache.getDatabase(path), nullptr);
}

TEST_F(SideDatabaseCacheTest, CanBeClearedByListenersWhileAFileIsRead) {
    struct Clearing : OxRxEventReactor {
        Clearing() { oxrxEvent()->addReactor(this); }
        // This runs before the members are destroyed, so the listener can no longer be called when
        // its cache goes away.
        ~Clearing() override { oxrxEvent()->removeReactor(this); }
        void dwgFileOpened(OxDbDatabase*, const char16_t*) override { cache.clear(); }
        VyreSideDatabaseCache cache{2};
    } listener;
    ASSERT_EQ(drawing.saveAs(u"C:\\Side.dwg"), Quarn::eOk);
    OxDbDatabase* const first = listener.cache.getDatabase(u"C:\\Side.dwg");
    EXPECT_NE(first, nullptr);
    // The database that was being read during clear() is still cached afterwards, so the second
    // call returns the same one.
    EXPECT_EQ(listener.cache.getDatabase(u"C:\\Side.dwg"), first);
}

class ObjectIdFilingTest : public DrawingTest {};

TEST_F(ObjectIdFilingTest, StopsAtTheEndOfADamagedRecord) {
    // The null id in the middle has to keep its place when the list is read back.
    const std::vector<OxDbObjectId> ids = {drawing.layerZero(), {}, drawing.modelSpaceId()};
    // Starts with an entry, to show that reading replaces the list instead of appending to it.
    std::vector<OxDbObjectId> read = {drawing.layerZero()};
    DwgRecord soft, hard, damaged;
    DwgRecorder toSoft(soft), toHard(hard), toDamaged(damaged);
    EXPECT_EQ(dwgOutSoftPointerIds(ids, &toSoft), Quarn::eOk);
    DwgPlayer fromSoft(soft);
    EXPECT_EQ(dwgInSoftPointerIds(read, &fromSoft), Quarn::eOk);
    EXPECT_EQ(read, ids);
    EXPECT_EQ(dwgOutHardPointerIds({}, &toHard), Quarn::eOk);
    DwgPlayer fromHard(hard);
    EXPECT_EQ(dwgInHardPointerIds(read, &fromHard), Quarn::eOk);
    EXPECT_TRUE(read.empty());

    // Claims four billion ids, but only one follows. A reader that reserved memory for the claimed
    // number would need gigabytes, so it has to stop where the data ends.
    toDamaged.writeUInt32(4'000'000'000);
    toDamaged.writeHardPointerId(drawing.layerZero());
    DwgPlayer fromDamaged(damaged);
    EXPECT_EQ(dwgInHardPointerIds(read, &fromDamaged), Quarn::eEndOfFile);
    // The id read before the end of the record stays in the list.
    EXPECT_EQ(read.size(), 1u);
}
