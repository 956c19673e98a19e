// A project gets from one user's machine to the server, and from there to another user's machine.

#include "DocumentServerTest.h"
#include "docmanagement/DocumentUtilities.h"
#include "docmanagement/StovraNames.h"
#include "support/PrintText.h"

namespace {

struct ProjectOnServerTest : DocumentServerTest {
    ProjectOnServerTest() {
        EXPECT_EQ(manager.createProjectOnServer(u"Alder", u"Alder Hill", VyreFilename(u"C:\\Work\\Alder"), projectId,
                                                false, true),
                  Quarn::eOk);
    }

    std::int64_t projectId = -1;
};

}  // namespace

TEST_F(ProjectOnServerTest, HasItsFoldersAndDescription) {
    const DocumentStore::Folder* const project = store.folder(u"$/Alder");
    ASSERT_NE(project, nullptr);
    EXPECT_EQ(project->id, projectId);
    const DocumentStore::Properties expected = {{stovraDescription, u"Alder Hill"},
                                                {stovraFormat, u"2"},
                                                {stovraTypeTag, u"VyreFolderProject"},
                                                {stovraVisibility, u"True"}};
    EXPECT_EQ(project->properties, expected);
    EXPECT_TRUE(store.root().properties.empty()) << "the working folder must not be marked as a project";

    std::map<CString, CString> tags;
    for (const DocumentStore::Folder* folder : store.folders(projectId, true))
        tags[folder->path] = folder->properties.at(stovraTypeTag);
    EXPECT_EQ(tags.size(), 16u);
    EXPECT_EQ(tags[u"$/Alder/Project Data"], u"VyreFolderLandvistaData");
    EXPECT_EQ(tags[u"$/Alder/Project Data/Alignments/Rail Alignments"], u"VyreFolderAlignmentsRail");
    EXPECT_EQ(tags[u"$/Alder/Project Data/Sample Line Groups"], u"VyreFolderSampleLineGroups");
    EXPECT_EQ(store.folder(u"$/Alder/Project Data")->properties.at(stovraVisibility), u"False");

    EXPECT_EQ(manager.createProjectOnServer(u"Alder", u"", VyreFilename(u"C:\\Work\\Alder"), projectId, false, true),
              Quarn::eDelDoesNotExist)
        << "the project already exists";
    for (const char16_t* folder : {u"C:\\Work\\Elder", u"C:\\Work\\Elder\\", u""})
        EXPECT_EQ(manager.createProjectOnServer(u"Birch", u"", VyreFilename(folder), projectId, false, true),
                  Quarn::eInvalidInput);
    EXPECT_FALSE(store.folder(u"$/Birch"));
    EXPECT_EQ(
        manager.createProjectOnServer(u"Birch", u"", VyreFilename(u"c:\\work\\Alder\\Birch"), projectId, false, true),
        Quarn::eOk);
}

TEST_F(ProjectOnServerTest, MirrorsLocalFolders) {
    ASSERT_TRUE(createFolderTree(u"C:\\Work\\Birch\\Plans\\Old"));
    EXPECT_EQ(manager.createProjectOnServer(u"Birch", u"", VyreFilename(u"C:\\Work\\BIRCH\\"), projectId, true, false),
              Quarn::eOk);
    EXPECT_TRUE(store.folder(u"$/Birch/Plans/Old"));
    EXPECT_EQ(server.calls.back(), u"stovraSlot4815(C:\\Work\\BIRCH\\, 1)");
}

TEST_F(ProjectOnServerTest, KeepsTheAssociationsOfItsFiles) {
    const VyreFilename plan = write(u"C:\\Work\\Alder\\plan.dwg", "first");
    const VyreFilename terrain = write(u"C:\\Work\\Alder\\terrain.dwg", "hills");
    StovraEntityRecord used, sent;
    ASSERT_EQ(manager.addFile(projectId, terrain, u"", used, false, 0, false), Quarn::eOk);
    const VyreStovraAssociationItem associated{used.masterFileId, used.id, terrain, {}};
    ASSERT_EQ(manager.addFile(projectId, plan, u"new", nullptr, sent, false, 0, true, associated), Quarn::eOk);
    EXPECT_EQ(server.calls.back(), u"fileStoredSlot(C:\\Work\\Alder\\plan.dwg)");

    write(u"C:\\Work\\Alder\\plan.dwg", "second");
    StovraEntityRecord checkedIn;
    const VyreFilename otherCase(u"C:\\Work\\Alder\\PLAN.dwg");
    ASSERT_TRUE(manager.checkInFile(projectId, otherCase, u"again", nullptr, false, checkedIn, false, 0, true, {}));
    EXPECT_EQ(checkedIn.masterFileId, sent.masterFileId);
    EXPECT_NE(checkedIn.id, sent.id);
    CString followUp;
    followUp.Format(u"stovraSlot4879(%d, plan.dwg)", static_cast<int>(checkedIn.id));
    EXPECT_EQ(server.calls.end()[-2], followUp) << "for the new version of the file";
    const DocumentStore::File& file = *store.file(u"$/Alder/plan.dwg");
    ASSERT_EQ(file.versions.size(), 2u);
    EXPECT_EQ(file.latest().comment, u"again");
    EXPECT_EQ(file.latest().uses, (std::vector{used.masterFileId})) << "the association must be kept";
    EXPECT_EQ(server.count(u"fileListOperationSlot"), 1);

    TestMachine another;
    manager.resetConnection();
    ASSERT_TRUE(server.connect());
    VyreStovraManager::setWorkingFolder(VyreFilename(u"C:\\Work"));
    EXPECT_FALSE(exists(plan));
    EXPECT_TRUE(manager.getLatestFile(VyreFilename(u"$/Alder/plan.dwg")));
    EXPECT_EQ(readWholeFile(plan), "second");
    EXPECT_FALSE(manager.getLatestFile(VyreFilename(u"$/Alder/none.dwg")));
    EXPECT_FALSE(manager.getLatestFile(VyreFilename(u"$/None/plan.dwg")));
}

// The server can refuse a request without throwing. For a new file or version, it then returns an empty record.
TEST_F(ProjectOnServerTest, ReportsAFailureIfTheServerRefusesAFile) {
    const VyreFilename plan = write(u"C:\\Work\\Alder\\plan.dwg", "plan"),
                       road = write(u"C:\\Work\\Alder\\road.dwg", "");
    StovraEntityRecord before, record;
    ASSERT_EQ(manager.addFile(projectId, plan, u"", before, false, 0, false), Quarn::eOk);
    stovraSlots.addFileSlot = [](auto...) { return StovraEntityRecord(); };
    stovraSlots.checkInFileSlot = [](auto...) { return StovraEntityRecord(); };
    stovraSlots.fileListOperationSlot = [](auto, const auto&, const auto&) { return false; };
    server.calls.clear();

    record = before;
    EXPECT_EQ(manager.addFile(projectId, road, u"", record, false, 0, true), Quarn::eInvalidInput);
    EXPECT_EQ(manager.addFile(projectId, road, u"", nullptr, record, false, 0, true, {}), Quarn::eInvalidInput);
    EXPECT_FALSE(manager.checkInFile(projectId, plan, u"", nullptr, false, record, false, 0, true, {}));
    EXPECT_FALSE(manager.runFileAction({}, before, u"", nullptr, record)) << "someone else has checked the file out";
    EXPECT_EQ(record.id, before.id);
    EXPECT_EQ(server.count(u"stovraSlot4879") + server.count(u"fileStoredSlot"), 0);
    EXPECT_EQ(manager.addFileByPath(road, VyreFilename(u"$/Alder/road.dwg"), record), VyreStovraManager::notAdded);
}

TEST_F(ProjectOnServerTest, ChecksInAFileOnlyInItsOwnFolderOrBelow) {
    const struct {
        const char16_t* folder;
        std::vector<const char16_t*> files;  // files that exist on the server
        const char16_t* local;
        bool allLevels;
        const char16_t* changed;  // the file that gets a new version, or ""
    } cases[] = {
        {u"$/P1", {u"$/P1/Old/a", u"$/P1/a"}, u"C:\\Work\\P1\\a", true, u"$/P1/a"},
        {u"$/P2", {u"$/P2/Points/a"}, u"C:\\Work\\P2\\A", true, u"$/P2/Points/a"},
        {u"$/P3", {u"$/P3/Old/a"}, u"C:\\Work\\P3\\a", false, u""},
        {u"$/P4", {u"$/P4/a", u"$/P4/New/a", u"$/P4/Old/a"}, u"C:\\Work\\P4\\Old\\A", true, u"$/P4/Old/a"},
        {u"$/P5", {u"$/P5/North/a"}, u"C:\\Work\\P5\\South\\a", true, u""},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(utf8Of(row.folder));
        for (const char16_t* path : row.files) {
            const VyreFilename file(path);
            store.addFile(store.makeFolderTree(file.folder())->id, file.fileName(), {});
        }
        StovraEntityRecord record;
        const bool isSent = manager.checkInFile(store.folder(row.folder)->id, write(row.local, "new"), u"", nullptr,
                                                false, record, row.allLevels, 0, false, {});
        EXPECT_EQ(isSent, *row.changed != 0);
        for (const char16_t* path : row.files)
            EXPECT_EQ(store.file(path)->versions.size(), CString(path) == row.changed ? 2u : 1u) << utf8Of(path);
    }
}

TEST_F(ProjectOnServerTest, AddsFilesByPathAndCreatesMissingFolders) {
    const VyreFilename plan = write(u"C:\\Work\\Alder\\New\\Deep\\plan.dwg", "plan");
    const VyreFilename terrain = write(u"C:\\Work\\Alder\\terrain.dwg", "hills");
    StovraEntityCache records;
    std::map<VyreFilename, VyreStovraManager::AddStatus> statuses;
    std::map<VyreFilename, VyreFilename> files;
    for (const VyreFilename& file : {plan, terrain, VyreFilename(u"C:\\Work\\none")})
        files[file] = VyreStovraManager::getStovraPath(file);
    for (int time = 0; time < 2; ++time) {
        EXPECT_EQ(manager.addFilesByPath(files, records, statuses), 2);
        EXPECT_EQ(records.size(), 2u);
        EXPECT_EQ(statuses, (std::map{std::pair(VyreFilename(u"C:\\Work\\none"), VyreStovraManager::noLocalFile)}));
    }
    EXPECT_TRUE(store.file(u"$/Alder/New/Deep/plan.dwg"));
    StovraEntityRecord record;
    EXPECT_EQ(manager.addFileByPath(plan, VyreFilename(u"$/Alder/terrain.dwg/plan.dwg"), record),
              VyreStovraManager::noFolder);

    std::int64_t project = 0, folder = 0;
    EXPECT_TRUE(
        manager.findLocalFileRecordInProject(u"$/Alder", u"C:\\Work\\Alder\\TERRAIN.dwg", record, project, folder));
    EXPECT_EQ(std::tuple(record.name, project, folder), std::tuple(u"terrain.dwg", projectId, projectId));
    EXPECT_TRUE(manager.getFile(u"c:/work/Alder/terrain.dwg", record));
    EXPECT_FALSE(manager.getFile(u"C:\\Work\\Alder\\none.dwg", record));
    EXPECT_FALSE(manager.getFile(u"C:\\Work\\None\\a.dwg", record));
}

TEST_F(ProjectOnServerTest, ListsPublishedObjectsAfterTheCacheIsRefreshed) {
    const VyreFilename xml = write(u"C:\\Work\\Alder\\Road.xml", "<a/>");
    StovraEntityRecord sent;
    ASSERT_EQ(manager.addFile(projectId, xml, u"", sent, false, 0, false), Quarn::eOk);
    store.setProperties(u"$/Alder/Road.xml", {{u"VYREINTERNALID", u"7"},
                                              {stovraTypeTag, u"VyreFolderAlignments"},
                                              {stovraObjectHandle, u"1A2B"},
                                              {stovraSourceDrawing, u"$/Alder/plan.dwg"},
                                              {stovraVisable, u"yes"}});
    const VyreFilename alder(u"C:\\Work\\Alder");
    std::vector<VyreProjectFileProperties> files;
    EXPECT_FALSE(manager.collectProjectFiles(alder, files));
    manager.releaseAll({}, true, true, false);
    ASSERT_TRUE(manager.collectProjectFiles(VyreFilename(u"c:\\work\\alder\\"), files));
    ASSERT_EQ(files.size(), 1u);
    EXPECT_EQ(files[0].name, xml.text());
    EXPECT_EQ(files[0].objectName, u"Road");
    EXPECT_EQ(files[0].internalId, u"7");
    EXPECT_EQ(files[0].handleLow, 0x1A2Bu);
    EXPECT_EQ(files[0].sourceDrawing, u"C:\\Work\\Alder\\plan.dwg");
    EXPECT_FALSE(files[0].visible);
    StovraEntityRecord record;
    EXPECT_TRUE(manager.getCachedEntityRecord(xml, record));
    manager.releaseFiles(true, true, {VyreFilename(u"C:\\Work\\Ald")});
    EXPECT_TRUE(manager.getCachedEntityRecord(xml, record)) << "the file is in another folder";

    EXPECT_TRUE(manager.removeCachedFileEntry(VyreFilename(u"C:\\Work\\Alder\\ROAD.xml")));
    EXPECT_TRUE(manager.removeCachedFileEntry(xml)) << "the cache contains the folder";
    EXPECT_FALSE(manager.removeCachedFileEntry(VyreFilename(u"C:\\Work\\None\\a")));
    const int calls = server.count(u"releaseFoldersSlot");
    manager.releaseFolders(false, false, {});
    EXPECT_EQ(server.count(u"releaseFoldersSlot"), calls);

    manager.callSlot4830({alder});
    EXPECT_EQ(server.count(u"releaseFoldersSlot"), calls + 1);

    // With `selectedOnly`, only the entries below the given folder are removed.
    stovraSlots.releaseFoldersSlot = nullptr;
    store.makeFolderTree(u"$/Alder2");
    manager.releaseFolders(true, true, {VyreFilename(u"C:\\Work\\Alder2")});
    std::vector<StovraFolderEntry> entries;
    EXPECT_TRUE(manager.findEntriesUnderPath(alder, entries));
    manager.releaseFolders(true, true, {alder});
    EXPECT_FALSE(manager.findEntriesUnderPath(alder, entries));
}

TEST_F(ProjectOnServerTest, MovesLocalDataToTheRecycleBin) {
    write(u"C:\\project.xml", "another's");
    write(u"C:\\Work\\Alder\\project.xml", "");
    write(u"C:\\Work\\Alder\\PointsStatus.db", "");
    const VyreFilename plan = write(u"C:\\Work\\Alder\\plan.dwg", "");
    const std::int64_t none = -1;
    EXPECT_EQ(manager.deleteLocalProjectData(u"", &projectId), Quarn::eInvalidInput);
    EXPECT_TRUE(exists(u"C:\\project.xml"));
    const auto update = [&] { return manager.deleteLocalProjectData(u"C:\\Work\\Alder", &projectId); };
    server.isLoggedIn = false;
    EXPECT_EQ(update(), Quarn::eInvalidInput);
    EXPECT_TRUE(exists(u"C:\\Work\\Alder\\project.xml")) << "it can't be replaced";
    server.isLoggedIn = true;
    EXPECT_EQ(manager.deleteLocalProjectData(u"C:\\Work\\Alder", &none), Quarn::eOk);
    EXPECT_EQ(server.count(u"getLatestFolderSlot"), 0);
    EXPECT_EQ(update(), Quarn::eOk);
    EXPECT_EQ(server.count(u"getLatestFolderSlot"), 1);
    EXPECT_EQ(machine->recycled.size(), 2u);
    EXPECT_TRUE(exists(plan));
}
