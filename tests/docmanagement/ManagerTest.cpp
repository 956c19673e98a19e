/*
 * Checks the document manager against a server in memory: its connection, the data it keeps about
 * folders and projects, and the objects and file lists of drawings. The manager calls the server
 * through replaceable slots, so a test can put its own function into a slot, let a slot throw or
 * count the calls. The manager outlives a single test; therefore both fixtures connect it at the
 * start and reset the connection at the end. Projects are supplied by a provider that is
 * registered only while it exists.
 */
#include "DocumentServerTest.h"
#include "VyreDbRoadSign.h"
#include "docmanagement/DocumentUtilities.h"
#include "docmanagement/ProjectFileTableCheck.h"
#include "docmanagement/StovraNames.h"
#include "docmanagement/WorkingFolder.h"
#include "frame/base/VyreBaseServices.h"
#include "support/DrawingTest.h"
#include "support/PrintText.h"

namespace {

using ManagerTest = DocumentServerTest;

// Two projects. The folder of the second one is inside the folder of the first one.
struct Project : StovraProject {
    Project(const char16_t* name, const char16_t* folder) : name(name), folder(folder) {}
    CString projectName() const override { return name; }
    VyreFilename projectPath() const override { return VyreFilename(u"C:\\Work").append(folder); }
    VyreFilename relativeProjectPath() const override { return VyreFilename(folder); }
    void updateDescription(const CString& text) override { description = text; }

    // The description starts as "-" so that a test can tell an untouched project from an updated
    // one.
    CString name, folder, description = u"-";
};
struct Projects : StovraProjects {
    // Registers a pointer to this object, which the destructor must withdraw before the projects
    // are gone.
    Projects() { setStovraProjects(this); }
    ~Projects() { setStovraProjects(nullptr); }
    StovraProject* projectWithId(std::int64_t id) override { return id == 1 ? &outer : id == 2 ? &inner : nullptr; }
    StovraProject* projectOfRelativePath(const VyreFilename& path) override {
        // The inner project has to be asked first. $\P\Q\a is below both folders, so with the
        // outer one first the inner project would never be found.
        for (Project* project : {&inner, &outer})
            if (path.isBelow(VyreFilename(u"$\\" + project->folder))) return project;
        return nullptr;
    }
    void refreshProjects() override {}

    Project outer{u"Outer", u"P"}, inner{u"Inner", u"P\\Q"};
};

}  // namespace

TEST_F(ManagerTest, StoresTheDataOfTheConnection) {
    CString text1, text3, text2, path, name;
    EXPECT_TRUE(manager.getConnectionTexts(text1, text3, text2));
    EXPECT_EQ(text1 + u' ' + text3 + u' ' + text2, u"server user store");
    EXPECT_EQ(CString(manager.getConnectedText()), u"server");
    std::int64_t id;
    manager.getRootFolderInfo(id, path, name);
    EXPECT_EQ(std::tuple(id, path, name), std::tuple(store.root().id, CString(u"$"), CString(u"$")));
    EXPECT_TRUE(manager.isConnectionStateDecided() && !manager.isConnectionRestricted());

    VyreFilename folder;
    EXPECT_FALSE(manager.fetchServerWorkingFolder(folder) || VyreStovraManager::isServerWorkingFolder());
    server.serverWorkingFolder = u"D:/Server/";
    // The order of the operands matters: the fetch sets the state that the second call reports. It
    // also normalizes the folder, from D:/Server/ to D:\Server.
    EXPECT_TRUE(manager.fetchServerWorkingFolder(folder) && VyreStovraManager::isServerWorkingFolder());
    EXPECT_EQ(folder.text(), u"D:\\Server");

    manager.disconnect();
    // The second call finds no connection and must not reach the server again.
    manager.disconnect();
    EXPECT_EQ(server.count(u"disconnectSlot"), 1);
    EXPECT_FALSE(manager.isLoggedIn(false) || manager.isConnectionStateDecided());
    EXPECT_FALSE(VyreStovraManager::isServerWorkingFolder());
    EXPECT_EQ(CString(manager.getConnectedText()), u"");
    manager.getRootFolderInfo(id, path, name);
    EXPECT_EQ(id, -1);
    EXPECT_TRUE(manager.updateRootFolder()) << "nothing to do";
    // After the disconnection, isLoggedIn(false) just reported the missing login; with true, the
    // manager ends up logged in again.
    EXPECT_TRUE(manager.isLoggedIn(true) && manager.checkConnection());
}

TEST_F(ManagerTest, DoesNotConnectWithoutARootFolder) {
    VyreFilename folder;
    VyreStovraManager::getWorkingFolder(folder);
    stovraSlots.getRootFolderSlot = [] { return StovraFolderRecord(); };
    EXPECT_FALSE(server.connect());
    EXPECT_FALSE(manager.isLoggedIn(false));
    // An attempt that fails at the root folder must close the connection it has begun.
    EXPECT_EQ(server.count(u"disconnectSlot"), 1);
}

TEST_F(ManagerTest, CanBeDestroyedEvenIfTheAddInThrows) {
    for (const Fault fault : faults) {
        server.faults[u"disconnectSlot"] = fault;
        VyreStovraManager another;
        // Makes the destructor disconnect at the end of this block. Destructors are noexcept by
        // default, so an exception that leaves it would end the process. The three faults give the
        // three calls counted below.
        another.setConnected(true);
    }
    EXPECT_EQ(server.count(u"disconnectSlot"), 3);
    EXPECT_EQ(VyreStovraManager::getInstance(), &manager);
}

TEST(StovraManager, IsCreatedAgainAfterItWasDeleted) {
    const TestMachine machine;
    // This test has no fixture, so it supplies the slot itself and has to clear it at the end.
    stovraSlots.connectSlot = [] { return true; };
    VyreStovraManager::getInstance()->setRootFolderInfo(1, {}, {});
    delete VyreStovraManager::getInstance();
    std::int64_t id;
    CString path, name;
    VyreStovraManager::getInstance()->getRootFolderInfo(id, path, name);
    // The id 1 was given to the deleted manager; -1 shows that a new one without a root folder has
    // taken its place.
    EXPECT_EQ(id, -1);
    stovraSlots.connectSlot = nullptr;
}

TEST_F(ManagerTest, AllowsQuestionsOnlyWhenGettingTheLatestFile) {
    static VyreStovraManager::Interaction seen;
    // Static, like seen, so that the functions put into the slots can use it without a capture.
    // They record the interaction flags at the moment the manager calls the server.
    static constexpr auto look = [] { seen = VyreStovraManager::getInstance()->interaction(); };
    stovraSlots.getFolderByPathSlot = [](const std::u16string&) { return look(), StovraFolderRecord(); };
    stovraSlots.getLatestFileSlot = [](std::int64_t, std::int64_t) { return look(), std::int64_t(0); };
    manager.lookUpFolderId(VyreFilename(u"$"));
    EXPECT_FALSE(seen.first || seen.second || seen.latestFile);
    // The file must exist on the server, or getLatestFile would have nothing to get. During that
    // call, only the third flag may be set.
    store.addFile(store.root().id, u"a", {});
    EXPECT_TRUE(manager.getLatestFile(VyreFilename(u"$/a")));
    EXPECT_TRUE(!seen.first && !seen.second && seen.latestFile);
}

TEST_F(ManagerTest, ReturnsTheStatusOfLocalFiles) {
    const VyreFilename file = write(u"C:\\Work\\a.dwg", ""), missing(u"C:\\Work\\none");
    // The list also has values between and next to the expected ones, such as 12 and 15, so a
    // simple range check from 11 to 19 would fail.
    for (const std::int32_t status : {11, 13, 14, 16, 17, 19, 62, 64, 66, 69, 0, 12, 15, 18, 63, 70, 71}) {
        server.fileStatus = status;
        const bool expected = status == 11 || status == 13 || status == 14 || status == 16 || status == 17 ||
                              status == 19 || status == 62 || status == 64 || status == 66 || status == 69;
        EXPECT_EQ(VyreStovraManager::isFileStatusMOrN(file), expected) << status;
    }

    // A file missing on the disk gives 0, an existing one that hasn't been added gives 2, and the
    // same file gives 1 after addDependentFiles.
    EXPECT_EQ(manager.compareFileNumber(missing, -1), 0);
    EXPECT_EQ(manager.compareFileNumber(file, -1), 2);
    EXPECT_TRUE(manager.addDependentFiles(file, file, file, u""));
    EXPECT_EQ(manager.compareFileNumber(file, -1), 1);
    StovraEntityRecord record;
    EXPECT_TRUE(manager.getFileInfo(file.text(), record) && !manager.getFileInfo(missing.text(), record));

    stovraSlots.fileListOperationSlot = nullptr;
    // An empty array succeeds even without the slot, since there is nothing to send. With a file,
    // the missing slot has to be reported as a failure.
    EXPECT_TRUE(manager.callWithFileArray(1, {}, u""));
    EXPECT_FALSE(manager.callWithFileList(1, file, u""));
}

TEST_F(ManagerTest, StoresTheFoldersOfProjectsByKind) {
    const VyreFilename p(u"C:\\Work\\P");
    std::int64_t id = 0;
    VyreFilename name(u"before");
    EXPECT_TRUE(manager.setFolderKindEntry(p, 2, 7, {}));
    EXPECT_TRUE(manager.getFolderKindEntry(p, 2, id, name));
    // The entry was stored with an empty name, so reading it sets the id to 7 but leaves the
    // caller's name alone.
    EXPECT_EQ(std::pair(id, name.text()), std::pair(std::int64_t(7), CString(u"before")));
    EXPECT_FALSE(manager.getFolderKindEntry(p, 3, id, name));
    for (const int kind : {-1, 17}) {
        EXPECT_FALSE(manager.setFolderKindEntry(p, kind, 1, {}));
        EXPECT_FALSE(manager.getFolderKindEntry(p, kind, id, name));
    }
    const Project project(u"P", u"P"), other(u"Q", u"Q");
    // Entries are found by the project's folder: project has the path C:\Work\P, the same as p.
    // The other project has no entry and, coming first, must not stop the removal.
    manager.forgetProjectStores({&other, &project});
    EXPECT_FALSE(manager.getFolderKindEntry(p, 2, id, name));
}

TEST_F(ManagerTest, FindsTheProjectOfAFolder) {
    CString name;
    VyreStovraManager::getProjectNameOfPath(name, VyreFilename(u"$/P/a"));
    EXPECT_EQ(name, u"");
    Projects projects;
    // The last path belongs to no project. Its name must be emptied, although the variable still
    // holds "Inner", and its folder falls back to the working folder.
    for (const auto& [path, expected, folder] : {std::tuple{u"$/P/a", u"Outer", u"C:\\Work\\P"},
                                                 {u"$/P/Q/a", u"Inner", u"C:\\Work\\P\\Q"},
                                                 {u"$/R", u"", u"C:\\Work"}}) {
        StovraFolderRecord record;
        record.path = path;
        VyreStovraManager::getProjectNameOfRecord(name, record);
        EXPECT_EQ(name, expected);
        EXPECT_EQ(manager.getProjectStoreFolder(record), folder);
    }

    stovraSlots.getProjectDetailSlot = [](std::int64_t, CString, VyreProjectInfo::VyreProjectDetail& detail) {
        detail.description = u"known";
        return true;
    };
    // The server knows the description "known" for any id. Project 1 gets the same text and isn't
    // updated, project 2 differs in case and is, and the unknown id 3 still returns eOk.
    for (const auto& [id, text] : {std::pair{1, u"known"}, {2, u"Known"}, {3, u"other"}})
        EXPECT_EQ(manager.updateProjectDescription(id, text), Quarn::eOk);
    EXPECT_EQ(projects.outer.description + u' ' + projects.inner.description, u"- Known");
}

TEST_F(ManagerTest, ShowsMessagesFromTheServer) {
    static CString shown;
    getVyreBaseServices()->setHook([](const char16_t* text, const char16_t* caption, std::uint32_t style) {
        // The bar at the end is added only for style 0, so the expected text checks the style too.
        shown = CString(text) + u'|' + caption + (style ? u"" : u"|");
        return 0u;
    });
    VyreStovraManager::showNotice(u"Hello");
    getVyreBaseServices()->setHook(nullptr);
    EXPECT_EQ(shown, u"The document management system sent this message.|Hello|");
}

// --- drawings on the server ---

struct DrawingOnServerTest : DrawingTest {
    DrawingOnServerTest() { EXPECT_TRUE(server.connect()); }
    ~DrawingOnServerTest() override { manager.resetConnection(); }

    OxDbObjectId addSign(const char16_t* name) {
        auto* const sign = new VyreDbRoadSign(u"", RoadSignKind::Warning, {});
        sign->setName(VyreAtom::findOrCreate(name, VyreAttribute::kATOM));
        return add(sign);
    }

    // The server refers to the store and therefore has to be declared after it. Both exist before
    // the constructor's body connects.
    DocumentStore store{u"C:\\Work"};
    InMemoryDocumentServer server{store};
    VyreStovraManager& manager = *VyreStovraManager::getInstance();
};

TEST_F(DrawingOnServerTest, ErasesPendingObjectsOfTheProduct) {
    const OxDbObjectId sign = addSign(u"a"), erased = addSign(u"b"), other = drawing.modelSpaceId();
    SmartObject<OxDbObject>(erased, OxDb::kForWrite)->erase();
    manager.setPendingDeletions({OxDbObjectId(), other, sign, erased});
    {
        // While the sign is open here, it can't be erased. It has to stay pending, so that the
        // call after this block succeeds.
        const OpenedObject<VyreDbRoadSign> inUse(sign);
        manager.erasePendingObjects();
        EXPECT_FALSE(sign.isErased());
    }
    manager.erasePendingObjects();
    EXPECT_TRUE(sign.isErased());
    EXPECT_FALSE(other.isErased());
    // The last argument of SmartObject opens objects that are already erased, and erase(false)
    // restores them. The next call must leave them alone, which requires that their ids are no
    // longer pending, including the one that was erased beforehand.
    for (const OxDbObjectId id : {sign, erased}) SmartObject<OxDbObject>(id, OxDb::kForWrite, true)->erase(false);
    manager.erasePendingObjects();
    EXPECT_FALSE(sign.isErased() || erased.isErased()) << "the user has restored the objects";
}

TEST_F(DrawingOnServerTest, UpdatesTheProjectsListOfFiles) {
    workingFolderState().workingFolder = VyreFilename(u"C:\\Work");
    DocumentStore::File& otherDrawing = *store.addFile(store.makeFolderTree(u"$/P")->id, u"other.dwg", {});
    const OxDbObjectId sign = addSign(u"New name");
    constexpr std::int64_t thisDrawing = 77;
    const auto file = [](std::int64_t drawingId, std::uint32_t handle, const char16_t* source) {
        VyreProjectFileProperties file;
        file.masterFileId = drawingId;
        file.handleLow = handle;
        file.objectName = u"Old name";
        file.sourceDrawing = source;
        return file;
    };
    // In order: an object of this drawing, a handle that doesn't exist, an object that isn't of
    // the product, a file known to the server, an entry that is replaced below, and a file the
    // server doesn't have.
    std::vector<VyreProjectFileProperties> files = {
        file(thisDrawing, sign.handle().low(), u"C:\\Work\\P\\this.dwg"),
        file(thisDrawing, 0xFFFFFF, u"C:\\Work\\P\\this.dwg"),
        file(thisDrawing, drawing.modelSpaceId().handle().low(), u"C:\\Work\\P\\this.dwg"),
        file(otherDrawing.id, 1, u"C:\\Old\\other.dwg"),
        file(otherDrawing.id, 2, u"C:\\Old\\renamed.dwg"),
        file(999, 3, u"C:\\Old\\gone.dwg"),
    };
    // An entry with the same drawing id and handle replaces the one in the list, here the fifth;
    // otherwise it is appended. Both keep their source as given.
    const VyreProjectFileProperties changed = file(otherDrawing.id, 2, u"mine"), added = file(5, 5, u"added");
    checkProjectFiles(files, manager, &drawing, thisDrawing, 4, {changed, added});

    // The found object gets its present name and the status 4 passed above. Entries whose object
    // or drawing isn't found get the id -1. For the other drawing, the server's path replaces
    // C:\Old\other.dwg, and the internal id joins this path and the name with a colon.
    const struct {
        std::int64_t drawingId;
        std::int32_t status;
        const char16_t *name, *source, *internalId;
    } expected[] = {
        {thisDrawing, 4, u"New name", u"$\\P\\this.dwg", u""},
        {-1, 0, u"Old name", u"$\\P\\this.dwg", u""},
        {-1, 0, u"Old name", u"$\\P\\this.dwg", u""},
        {otherDrawing.id, 0, u"Old name", u"$\\P\\other.dwg", u"$\\P\\other.dwg:Old name"},
        {otherDrawing.id, 0, u"Old name", u"mine", u""},
        {-1, 0, u"Old name", u"C:\\Old\\gone.dwg", u""},
        {5, 0, u"Old name", u"added", u""},
    };
    ASSERT_EQ(files.size(), std::size(expected));
    for (std::size_t i = 0; i < files.size(); ++i) {
        SCOPED_TRACE(i);
        EXPECT_EQ(files[i].masterFileId, expected[i].drawingId);
        EXPECT_EQ(files[i].status, expected[i].status);
        EXPECT_EQ(files[i].objectName, expected[i].name);
        EXPECT_EQ(files[i].sourceDrawing, expected[i].source);
        EXPECT_EQ(files[i].internalId, expected[i].internalId);
    }

    // No projects are registered in this test, so the call must end successfully before it asks
    // the server about files.
    const int asked = server.count(u"findFilesByNamesSlot");
    EXPECT_EQ(manager.checkProjectFileTable(&drawing, 1, thisDrawing, 4, {}), Quarn::eOk) << "no such project";
    EXPECT_EQ(server.count(u"findFilesByNamesSlot"), asked);
}
