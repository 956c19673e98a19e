#include "SampleEntity.h"
#include "Utils/ContentFolders.h"
#include "Utils/FreshProcess.h"
#include "database/OxDbDictionary.h"
#include "database/OxDbLine.h"
#include "dbobject/FrameworkFactories.h"
#include "dbobject/ImplementationChanges.h"
#include "dbobject/VyreDbDictRecord.h"
#include "dbobject/VyreDbFilename.h"
#include "dbobject/VyreDbRuntimeState.h"
#include "dbobject/VyreSubEntEditLock.h"
#include "dbobject/base/VyreDbObject.h"
#include "docmanagement/base/StovraSlots.h"
#include "framework/KivDbEntityProxy.h"
#include "host/OxDbHostApplicationServices.h"
#include "machine/Environment.h"
#include "machine/Files.h"
#include "machine/Machine.h"
#include "machine/Registry.h"
#include "utilities/SubEntServicesStandIn.h"

using Quarn::eOk;

namespace {

class SmallRecordsTest : public EntityTest {};

// An object that refers to a file.
class Poster : public VyreDbObject {
    VYRE_DECLARE_CLASS(Poster);

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override {
        return picture.dwgInFields(filer, version, database(), true);
    }
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int) const override {
        return picture.dwgOutFields(filer);
    }
    mutable VyreDbFilename picture;
};
VYRE_DEFINE_CLASS(Poster, VyreDbObject, .creator = oxrxCreate<Poster>, .dxfName = u"POSTER")

}  // namespace

TEST_F(SmallRecordsTest, DoNotFileTheStringsOfARuntimeState) {
    auto* const made = new VyreDbRuntimeState;
    made->setValue1(u"one");
    made->setValue2(u"two");
    made->setDescription(u"kept");
    const OxDbObjectId state = add(made);
    const auto again = savedAndRead();
    VyreDbRuntimeState* read = nullptr;
    ASSERT_EQ(openRuntimeState(read, in(*again, state), OxDb::kForRead), eOk);
    EXPECT_EQ(read->getValue1() + read->getValue2() + read->impForRead()->description(), u"kept");
    read->close();
    EXPECT_EQ(openRuntimeState(read, id, OxDb::kForRead), Quarn::eNotThatKindOfClass);
    EXPECT_EQ(read, nullptr);
    made->impForWrite()->clearTexts();
    EXPECT_EQ(made->impForRead()->value1, u"");
    EXPECT_EQ(VyreDbRuntimeState(true).impForRead(), nullptr);
}

TEST_F(SmallRecordsTest, IncludeDictionaryRecordsThatAreFiled) {
    VyreDict dictionary(u"SIGN_LISTS", VyreDbDictRecord::desc(), 0, false, &drawing);
    auto* const record = dynamic_cast<VyreDbDictRecord*>(dictionary.newRecord());
    ASSERT_EQ(dictionary.add(u"First", record), eOk);
    record->close();
    const OxDbObjectId vars = add(new VyreDbVars);
    const auto again = savedAndRead();
    EXPECT_EQ(OpenedObject<VyreDbDictRecord>(in(*again, record->objectId()))->name(), u"First");
    EXPECT_TRUE(OpenedObject<VyreDbVars>(in(*again, vars)));
    EXPECT_EQ(VyreDbDictRecord::getTextStyleName(drawing.textstyle()), u"Standard");
    EXPECT_EQ(VyreDbDictRecord::getTextStyleName(id), u"");
}

TEST_F(SmallRecordsTest, FindFilesAfterTheirFoldersHaveMoved) {
    inFreshProcess([&] {
        Machine& machine = Machine::current();
        const auto makeFile = [](const char16_t* path) {
            EXPECT_TRUE(VyreFilename(path).folder().createFolderTree());
            EXPECT_EQ(OxDbDatabase().saveAs(path), eOk);
        };
        machine.environment.set(u"VYRECONTENT_DIR", CString(u"C:\\Content"));
        machine.registry
            .createKey(HKEY_LOCAL_MACHINE,
                       oxdbHostApplicationServices()->machineRegistryProductRootKey + u"\\KIV\\Directories")
            .setText(u"DataDir", u"C:\\Data\\");
        const struct {
            const char16_t *path, *stored;
        } forms[] = {
            {u"C:\\CONTENT\\Styles\\a.xml", u"<VYRECONTENT_DIR>\\Styles\\a.xml"},
            {u"C:\\data\\A.xml", u"<DATADIR>\\A.xml"},
            {u"C:/Data/A.xml", u"<DATADIR>\\A.xml"},
            {u"C:\\Content2\\a.xml", u"..\\content2\\a.xml"},
            {u"C:\\Work\\Sub\\B.xml", u"sub\\b.xml"},
            {u"D:\\Other\\B.xml", u"d:\\other\\b.xml"},
        };
        for (const auto& [path, stored] : forms) EXPECT_EQ(VyreDbFilename(path, u"C:\\Work").getStoragePath(), stored);

        // "<DATADIR>" and "<VYRECONTENT_DIR>" are replaced by the configured folders. Here, the path of the data folder
        // ends with a backslash.
        makeFile(u"C:\\Data\\a.dwg");
        for (const char16_t* const stored : {u"<DATADIR>a.dwg", u"<DATADIR>\\a.dwg"})
            EXPECT_EQ(VyreDbFilename(u"D:\\old\\a.dwg", stored, nullptr).getFullPath(), u"C:\\Data\\a.dwg");
        makeFile(u"C:\\Content2\\b.dwg");
        EXPECT_EQ(VyreDbFilename(u"D:\\old\\b.dwg", u"<VYRECONTENT_DIR>2\\b.dwg", nullptr).getFullPath(),
                  u"C:\\Content2\\b.dwg");

        makeFile(u"C:\\Content\\a.dwg");
        makeFile(u"C:\\Work\\b.dwg");
        VyreDbFilename content(u"D:\\old\\a.dwg", u"<VYRECONTENT_DIR>\\a.dwg", nullptr);
        EXPECT_EQ(content.getFullPath(), u"C:\\Content\\a.dwg");
        VyreDbFilename gone(u"D:\\old\\x.dwg", u"<VYRECONTENT_DIR>\\x.dwg", nullptr);
        EXPECT_EQ(gone.findFile(u"C:\\Work"), u"D:\\old\\x.dwg");
        EXPECT_EQ(gone.getStoragePath(), u"<VYRECONTENT_DIR>\\x.dwg") << "the file may reappear";
        VyreDbFilename moved(u"D:\\old\\b.dwg", u"b.dwg", nullptr);
        EXPECT_EQ(moved.findFile(u"C:\\Work"), u"C:\\Work\\b.dwg");
        EXPECT_EQ(moved.findFile(u"C:\\Elsewhere"), u"C:\\Work\\b.dwg") << "there is no such file in that folder";
        moved.setPathOnly(u"C:\\new.dwg");
        EXPECT_EQ(moved.getFullPath(), u"C:\\new.dwg") << "the stored portable path is ignored";

        // In the third case, `getFullPath` is called before the name is filed. This must not change what is filed.
        for (const auto& [path, stored, filedPath, asked] :
             {std::tuple{u"D:\\old\\b.dwg", u"b.dwg", u"C:\\Work\\b.dwg", u""},
              {u"D:\\old\\x.dwg", u"x.dwg", u"D:\\old\\x.dwg", u""},
              {u"D:\\old\\x.dwg", u"x.dwg", u"D:\\old\\x.dwg", u"C:\\Work\\x.dwg"}}) {
            VyreDbFilename written(path, stored, nullptr), read;
            written.setBaseFolder(u"C:\\Work");
            EXPECT_TRUE(!*asked || written.getFullPath() == asked);
            DwgRecord record;
            DwgRecorder out(record);
            EXPECT_EQ(written.dwgOutFields(&out), eOk);
            DwgPlayer in(record);
            EXPECT_EQ(read.dwgInFields(&in, 0, nullptr, true), eOk);
            EXPECT_EQ(read.getPath(), filedPath);
            EXPECT_EQ(read.findFile(u"C:\\Elsewhere"), path == filedPath ? u"C:\\Elsewhere\\x.dwg" : filedPath);
        }
    });
    inFreshProcess([] {  // if the environment variable is missing, the content folder is a whole drive
        EXPECT_EQ(getContentRootDirectory(), u"C:");
        EXPECT_EQ(VyreDbFilename(u"C:\\Work\\B.xml", u"C:\\Work").getStoragePath(), u"b.xml");
    });
}

// All folders contain a file with the same name.
TEST_F(SmallRecordsTest, FindFilesAfterTheDrawingWasSavedInAnotherFolder) {
    Poster::rxInit();
    for (const char16_t* const path : {u"C:\\One\\a.xml", u"C:\\Two\\a.xml", u"C:\\Moved\\a.xml"})
        EXPECT_TRUE(VyreFilename(path).folder().createFolderTree() && writeWholeFile(path, "picture"));
    EXPECT_TRUE(writeWholeFile(u"C:\\One\\a.xml", "another"));  // has the same size
    auto* const made = new Poster;
    made->picture.setPath(u"C:\\One\\a.xml", &drawing);
    const OxDbObjectId poster = add(made);
    const auto fileIn = [&](const char16_t* path) {
        OxDbDatabase read(false);
        EXPECT_EQ(read.readDwgFile(path), eOk);
        return OpenedObject<Poster>(in(read, poster))->picture.getFullPath().MakeLower();
    };
    ASSERT_EQ(drawing.saveAs(u"C:\\One\\d.dwg"), eOk);
    EXPECT_TRUE(writeWholeFile(u"C:\\Moved\\d.dwg", readWholeFile(u"C:\\One\\d.dwg").value()));
    EXPECT_EQ(fileIn(u"C:\\Moved\\d.dwg"), u"c:\\moved\\a.xml") << "the file was moved together with the drawing";

    made->picture.setPath(u"C:\\One\\a.xml", &drawing);  // now, the drawing has a folder
    ASSERT_EQ(drawing.saveAs(u"C:\\Two\\d.dwg"), eOk);
    EXPECT_EQ(fileIn(u"C:\\Two\\d.dwg"), u"c:\\one\\a.xml");
    undoMark(&drawing);
    { OpenedObject<Poster>(poster, OxDb::kForWrite)->assertWriteEnabled(); }
    undo(&drawing);
    EXPECT_EQ(OpenedObject<Poster>(poster)->picture.getFullPath(), u"C:\\One\\a.xml");

    for (const char16_t* const folder : {u"C:\\Plans\\Road", u"D:\\Copy\\Plans\\Road", u"D:\\Copy\\One"})
        EXPECT_TRUE(createFolderTree(folder));
    ASSERT_EQ(drawing.saveAs(u"C:\\Plans\\Road\\d.dwg"), eOk);
    for (const CString path : {u"\\Plans\\Road\\d.dwg", u"\\One\\a.xml"})
        EXPECT_TRUE(writeWholeFile(u"D:\\Copy" + path, readWholeFile(u"C:" + path).value()));
    EXPECT_EQ(fileIn(u"D:\\Copy\\Plans\\Road\\d.dwg"), u"d:\\copy\\one\\a.xml") << "both folders were copied";

    made->picture = VyreDbFilename(u"C:\\Gone\\b.xml", u"b.xml", &drawing);
    ASSERT_EQ(drawing.saveAs(u"C:\\Moved\\d.dwg"), eOk);
    EXPECT_TRUE(writeWholeFile(u"C:\\Moved\\b.xml", "picture"));
    EXPECT_EQ(fileIn(u"C:\\Moved\\d.dwg"), u"c:\\moved\\b.xml") << "the missing file was put next to the drawing";

    made->picture.setPathAndBaseFolder(u"C:\\One\\a.xml", u"C:\\One");
    ASSERT_EQ(drawing.saveAs(u"C:\\Two\\d.dwg"), eOk);
    OxDbDatabase read(false);
    ASSERT_EQ(read.readDwgFile(u"C:\\Two\\d.dwg"), eOk);
    EXPECT_EQ(OpenedObject<Poster>(in(read, poster))->picture.findFile(u"C:\\Moved"), u"C:\\Moved\\a.xml")
        << "the module has moved its own base folder";
}

TEST_F(SmallRecordsTest, FindFilesThatWereCopiedTogetherWithASavedDrawing) {
    Poster::rxInit();
    for (const char16_t* const folder : {u"C:\\One", u"C:\\Temp", u"C:\\Pack", u"D:\\New"})
        EXPECT_TRUE(createFolderTree(folder));
    drawing.setFileName(u"C:\\One\\d.dwg");
    auto* const made = new Poster;
    const OxDbObjectId poster = add(made);
    for (const char16_t* const saved : {u"C:\\Temp\\copy.dwg", u"C:\\Temp\\backup.sv$", u"C:\\Pack\\copy.dwg"}) {
        // The folder "Pack" already contains a copy of the file when the drawing is saved.
        for (const char16_t* const path : {u"C:\\One\\a.xml", u"C:\\Pack\\a.xml", u"D:\\New\\a.xml"})
            EXPECT_TRUE(writeWholeFile(path, "picture"));
        made->picture.setPath(u"C:\\One\\a.xml", &drawing);
        ASSERT_EQ(drawing.saveAs(saved, true), eOk);
        EXPECT_TRUE(writeWholeFile(u"D:\\New\\d.dwg", readWholeFile(saved).value()));
        EXPECT_TRUE(deleteFile(u"C:\\One\\a.xml")) << "another computer doesn't have this folder";
        OxDbDatabase read(false);
        ASSERT_EQ(read.readDwgFile(u"D:\\New\\d.dwg"), eOk);
        EXPECT_EQ(OpenedObject<Poster>(in(read, poster))->picture.getFullPath(), u"D:\\New\\a.xml");
    }
}

TEST_F(SmallRecordsTest, FindAFileNearTheDrawingWhileTheAttachedFileIsMissing) {
    Poster::rxInit();
    const CString attached = u"c:\\one\\lib\\a.xml", copied = u"d:\\new\\lib\\a.xml", saved = u"D:\\New\\Plans\\d.dwg";
    for (const CString& path : {attached, copied, saved})
        EXPECT_TRUE(VyreFilename(path).folder().createFolderTree() && writeWholeFile(path, "picture"));
    auto* const made = new Poster;
    made->picture.setPath(attached, &drawing);
    const OxDbObjectId poster = add(made);
    ASSERT_EQ(drawing.saveAs(saved), eOk);
    for (const bool isMissing : {false, true, false}) {
        EXPECT_TRUE(isMissing ? deleteFile(attached) : writeWholeFile(attached, "picture"));
        OxDbDatabase read(false);
        ASSERT_EQ(read.readDwgFile(saved), eOk);
        EXPECT_EQ(OpenedObject<Poster>(in(read, poster))->picture.getFullPath().MakeLower(),
                  isMissing ? copied : attached);
        undoMark(&read);
        { OpenedObject<Poster>(in(read, poster), OxDb::kForWrite)->assertWriteEnabled(); }
        EXPECT_TRUE(undo(&read));
        ASSERT_EQ(read.saveAs(u"d:/new/plans/d.dwg"), eOk);  // neither undo nor saving attaches the other file
    }
    VyreDbFilename missing(u"C:\\Gone\\lib\\a.xml", u"..\\..\\lib\\a.xml", nullptr);
    EXPECT_EQ(missing.findFile(u"D:\\New\\Plans"), u"D:\\New\\lib\\a.xml");
    EXPECT_EQ(missing.getStoragePath(), u"..\\..\\lib\\a.xml") << "the file may reappear";
    // A missing file isn't replaced if the drawing wasn't moved, nor by any file with its name in the folder above.
    for (const auto& [path, folder] :
         {std::pair{u"D:\\New\\Old\\lib\\a.xml", u"D:\\New"}, {u"S:\\Maps\\a.xml", u"D:\\New\\lib\\Plans"}})
        EXPECT_EQ(VyreDbFilename(path, path, nullptr).findFile(folder), path);
}

TEST_F(SmallRecordsTest, ContainTheFullAndThePortablePathOfAFile) {
    VyreDbFilename written(u"D:\\Signs\\A.xml", u"D:\\Signs"), read;
    DwgRecord record;
    DwgRecorder out(record);
    ASSERT_EQ(written.dwgOutFields(&out), eOk);
    DwgPlayer in(record);
    ASSERT_EQ(read.dwgInFields(&in, 0, &drawing, true), eOk);
    EXPECT_EQ(read.getPath(), u"D:\\Signs\\A.xml");
    EXPECT_EQ(read.getBaseFolder(), u"") << "a new drawing has no folder";
    EXPECT_EQ(read.getFullPath(), u"D:\\Signs\\A.xml");
}

TEST_F(SmallRecordsTest, LetDerivedFileNamesChooseTheBaseFolder) {
    struct SignFile : VyreDbFilename {
        void setBaseFolder(const CString&) override { VyreDbFilename::setBaseFolder(u"P:\\Signs"); }
    } file;
    file.setPath(u"P:\\Signs\\Sub\\A.xml", &drawing);
    EXPECT_EQ(file.getStoragePath(), u"sub\\a.xml");
}

TEST_F(SmallRecordsTest, RestoreTheEditingStateAfterAnEditLock) {
    EXPECT_EQ(VyreSubEntEditLock(id, 2).status(), Quarn::eNoDocument);
    SubEntServicesStandIn services;
    {
        const VyreSubEntEditLock lock(id, 2), second(id, 2);
        EXPECT_TRUE(lock.isLocked());
        EXPECT_FALSE(second.isLocked());
        EXPECT_EQ(second.status(), eOk);
        EXPECT_TRUE(services.isEditing);
        EXPECT_EQ(services.edits.size(), 1u);
    }
    EXPECT_FALSE(services.isEditing);
    EXPECT_TRUE(services.edits.empty());
    EXPECT_EQ(services.lockMode(id), 0u);
    services.locks[id] = 1;
    EXPECT_FALSE(VyreSubEntEditLock(id, 4).isLocked());
    EXPECT_EQ(services.lockMode(id), 1u);
}

TEST_F(SmallRecordsTest, LetTheAddInConfirmDeleting) {
    EXPECT_EQ(VyreDbEntity::confirmDeleteHook(nullptr), 0);
    stovraDeleteHook = [](OxDbObject*) { return 5; };
    EXPECT_EQ(VyreDbEntity::confirmDeleteHook(nullptr), 5);
    stovraDeleteHook = nullptr;
}

TEST_F(SmallRecordsTest, RecordChangesOfAnImplementationInItsObject) {
    const OpenedObject<Pipe> pipe(id, OxDb::kForWrite);
    recordImplementationChange(*pipe->impForWrite(), 2, true, true);
    EXPECT_TRUE(pipe->isModified());
}

TEST_F(SmallRecordsTest, CreateAProxyForAnEntity) {
    KivDbEntityProxy* proxy = nullptr;
    createEntityProxy(proxy, OpenedObject<Pipe>(id).get());
    EXPECT_EQ(std::unique_ptr<KivDbEntityProxy>(proxy)->entityId(), id);
    for (const int failing : {1, 2}) {
        oxHeapFailAt(failing);
        EXPECT_NO_THROW(createEntityProxy(proxy, nullptr));
        oxHeapFailAt(0);
        EXPECT_EQ(proxy, nullptr);
    }
}
