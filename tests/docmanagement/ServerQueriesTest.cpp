#include "DocumentServerTest.h"
#include "docmanagement/StovraNames.h"
#include "support/PrintText.h"

namespace {

struct ServerQueriesTest : DocumentServerTest {
    StovraEntityRecord add(const char16_t* folder, const char16_t* name, std::vector<std::int64_t> uses = {}) {
        DocumentStore::Version version;
        version.uses = std::move(uses);
        const auto* file = store.addFile(store.makeFolderTree(folder)->id, name, version);
        StovraEntityRecord record;
        EXPECT_TRUE(manager.getEntityRecord(file->id, record));
        return record;
    }

    const StovraEntityRecord plan = add(u"$/P", u"plan.dwg"), road = add(u"$/P/Data", u"road.xml", {plan.masterFileId});
    const std::int64_t p = store.folder(u"$/P")->id, data = store.folder(u"$/P/Data")->id;
};

}  // namespace

TEST_F(ServerQueriesTest, FindsFolders) {
    StovraIds ids;
    EXPECT_TRUE(
        manager.getFolderIds({VyreFilename(u"$/P/"), VyreFilename(u"$/None"), VyreFilename(u"$\\p\\data")}, ids));
    EXPECT_EQ(ids, (StovraIds{p, -1, data}));
    std::int64_t id = 0;
    EXPECT_FALSE(manager.getFolderId(VyreFilename(u"$/None"), id));
    EXPECT_EQ(id, -1);
    StovraFolderRecord folder;
    EXPECT_FALSE(manager.getFolderRecordOfPath(VyreFilename(u"$/None"), folder));
    EXPECT_TRUE(manager.getFolderRecordOfPath(VyreFilename(u"$/P"), folder));

    StovraFolders folders;
    EXPECT_TRUE(manager.getSubFolders(p, folders, false));
    EXPECT_EQ(folders.at(0).path, u"$/P/Data");
    EXPECT_FALSE(manager.getSubFolders(data, folders, false));
    EXPECT_TRUE(manager.getProjectFolders(folders));
    EXPECT_EQ(folders.size(), 1u);
    EXPECT_EQ(manager.getFoldersByIds({p, 999}).size(), 1u);
    StovraEntities files;
    EXPECT_TRUE(manager.getFolderContents(p, folders, files));
    EXPECT_EQ(folders.size(), 1u);
    EXPECT_EQ(files.size(), 2u);
    EXPECT_EQ(manager.lookUpFolderId(VyreFilename(u"$/P")), p);
    manager.setConnected(false);
    EXPECT_EQ(manager.lookUpFolderId(VyreFilename(u"$/P")), -1);
}

TEST_F(ServerQueriesTest, FindsFiles) {
    StovraEntityRecord record;
    EXPECT_TRUE(manager.getEntityRecordByPath(VyreFilename(u"$/P/plan.dwg"), record));
    EXPECT_EQ(record.id, plan.id);
    EXPECT_FALSE(manager.getEntityRecordByPath(VyreFilename(u"$/P/none"), record));
    EXPECT_TRUE(manager.findFileByName(data, VyreFilename(u"ROAD.xml"), record));
    EXPECT_EQ(record.id, road.id);
    EXPECT_FALSE(manager.findFileByName(p, VyreFilename(u"road.xml"), record));
    EXPECT_TRUE(manager.hasRequiredPropertyDefinitions());

    StovraEntities records;
    EXPECT_TRUE(manager.getEntityRecordsByIds({plan.id, road.id}, records));
    stovraSlots.getEntitiesByIdsSlot = [](const StovraIds&) { return StovraEntities(1); };
    EXPECT_FALSE(manager.getEntityRecordsByIds({plan.id, road.id}, records));
    EXPECT_TRUE(manager.getEntityRecordsByIds({}, records));

    stovraSlots.getVersionListsSlot = [](const StovraIds&) {
        StovraEntityRecord a, b, hidden;
        a.id = 1, b.id = 2, hidden.id = 3, hidden.flag1 = true;
        return std::vector<StovraEntities>{{a}, {a, b}, {a, hidden}, {hidden}, {}};
    };
    records.clear();
    EXPECT_TRUE(manager.getLatestVersions({1}, records));
    StovraIds latest;
    for (const StovraEntityRecord& found : records) latest.push_back(found.id);
    EXPECT_EQ(latest, (StovraIds{1, 2, 1, 3}));
}

TEST_F(ServerQueriesTest, FindsAssociatedFiles) {
    std::int64_t value = 0;
    EXPECT_TRUE(manager.getAssociatedValue(road.masterFileId, plan.id, value));
    EXPECT_EQ(value, 1);
    EXPECT_FALSE(manager.getAssociatedValue(plan.masterFileId, road.id, value));
    const StovraEntityRecord other = add(u"$/P", u"other.dwg");
    StovraIds unassociated = {5};
    manager.filterUnassociatedIds(plan.masterFileId, {-other.masterFileId, -road.masterFileId}, unassociated);
    EXPECT_EQ(unassociated, (StovraIds{5, -other.masterFileId}));
}

TEST_F(ServerQueriesTest, RemovesAProjectsDataFilesFromSearchResults) {
    add(u"$/Q", u"PointsGeometry.db");
    add(u"$/P/Project Data/Points", u"PointsGeometry.db");
    add(u"$/P/Project Data/Survey", u"Survey.sqlite");
    add(u"$/P", u"project.xml");
    const StovraTexts names = {u"PointsGeometry.db", u"Survey.sqlite", u"project.xml"};
    std::vector<StovraCandidates> lists;
    ASSERT_EQ(manager.findFilesByNames(names, lists), Quarn::eOk);
    StovraEntityRecord record;
    const auto take = [&](const char16_t* name) {
        return manager.takeProjectDataFileRecord(u"P", name, names, lists, record);
    };
    EXPECT_TRUE(take(u"POINTSGEOMETRY.db"));
    EXPECT_FALSE(take(u"PointsGeometry.db")) << "the record was removed by the first call";
    EXPECT_EQ(lists[0].size(), 1u);
    EXPECT_FALSE(take(u"Survey.sqlite")) << "the folder has another name";
    manager.setFolderKindEntry(VyreFilename(u"P"), 3, 9, VyreFilename(u"Survey"));
    manager.setFolderKindEntry(VyreFilename(u"P"), 1, -1, VyreFilename(u"Unused"));
    EXPECT_TRUE(take(u"Survey.sqlite"));
    EXPECT_TRUE(take(u"project.xml"));
    lists.clear();
    EXPECT_FALSE(take(u"project.xml"));
}

TEST_F(ServerQueriesTest, CreatesFolders) {
    std::int64_t id = 0;
    VyreFilename failed;
    EXPECT_TRUE(manager.ensureFolderPath(VyreFilename(u"$/P/B/C"), id, failed));
    EXPECT_EQ(id, store.folder(u"$/P/B/C")->id);
    EXPECT_FALSE(manager.ensureFolderPath(VyreFilename(u"$/P/plan.dwg/C"), id, failed));
    EXPECT_EQ(failed.text(), u"$/P/plan.dwg");
    EXPECT_FALSE(manager.ensureFolderPath(VyreFilename(u"$\\P"), id, failed));

    StovraEntityCache made;
    id = manager.getOrCreateFolderPath(p, VyreFilename(u"$\\p\\data\\Sub"), &made);
    EXPECT_EQ(id, store.folder(u"$/P/Data/Sub")->id);
    EXPECT_EQ(made.size(), 2u);
    EXPECT_EQ(made[VyreFilename(u"$/P/data")].id, data);
    EXPECT_EQ(store.folder(u"$/P/Data/Sub")->properties.at(stovraVisibility), u"True");
    const auto folders = store.folders(store.root().id, true).size();
    EXPECT_EQ(manager.getOrCreateFolderPath(999, VyreFilename(u"$/P/X"), nullptr), 999) << "no such folder";
    EXPECT_EQ(manager.getOrCreateFolderPath(p, VyreFilename(u"$/P2/X"), nullptr), p) << "not below it";
    EXPECT_EQ(store.folders(store.root().id, true).size(), folders);
    EXPECT_EQ(manager.getOrCreateChildFolder(0, p, VyreFilename(u"plan.dwg")), p) << "the folder can't be created";

    StovraFolders list;
    EXPECT_TRUE(manager.createProjectFolders(u"$/New", list));
    EXPECT_EQ(store.folder(u"$/New")->properties.at(stovraTypeTag), u"VyreFolderProject");
    stovraSlots.createFolderWithPropertiesSlot = [](const CString&, const StovraProperties&, StovraFolders&,
                                                    const std::vector<CString>&) { return true; };
    list.clear();
    EXPECT_FALSE(manager.createProjectFolders(u"$/New", list)) << "the server returned no folders";
}

TEST_F(ServerQueriesTest, ReportsFailuresToTheCaller) {
    StovraEntityRecord record;
    StovraFolderRecord folder;
    StovraEntities records(1);
    StovraFolders folders(1);
    std::vector<StovraCandidates> lists;
    std::int64_t id = 0;
    const VyreFilename path(u"$/P/plan.dwg"), local = write(u"C:\\Work\\P\\plan.dwg", ""),
                                              newFile = write(u"C:\\Work\\P\\n", "");
    const std::int64_t value = 0;
    const struct {
        const char16_t* slot;
        std::function<int()> work;
        const char* results;  // after VyreProxy::Exception, VyreEllipsis and another exception
    } cases[] = {
        {u"getEntityRecordSlot", [&] { return manager.getEntityRecord(1, record); }, "0 0 0"},
        {u"stovraSlot4867", [&] { return manager.getFolderRecord(1, folder); }, "0 0 0"},
        {u"getPropertyDefinitionsSlot", [&] { return manager.hasRequiredPropertyDefinitions(); }, "proxy 0 other"},
        {u"createFolderSlot", [&] { return manager.createProjectFolder(u"N", u"", VyreFilename(u"C:\\Work"), id); },
         "342 3 other"},
        {u"createFolderSlot", [&] { return int(manager.createFolder(folder, p, VyreFilename(u"N")).id); },
         "-1 -1 other"},
        {u"getFoldersByPathsSlot", [&] { return manager.getFolderId(path, id); }, "proxy ellipsis other"},
        {u"getSubFoldersSlot", [&] { return manager.getSubFolders(p, folders, false); }, "1 1 1"},
        {u"getSubFoldersSlot", [&] { return manager.getProjectFolders(folders); }, "0 0 0"},
        {u"getFilesInFolderSlot", [&] { return manager.getFolderContents(p, folders, records); }, "0 0 0"},
        {u"getVersionListsSlot", [&] { return manager.getLatestVersions({1}, records); }, "0 0 0"},
        {u"getEntitiesByIdsSlot", [&] { return manager.getEntityRecordsByIds({1}, records); }, "0 0 0"},
        {u"findFilesByNamesSlot", [&] { return manager.findFilesByNames({}, lists); }, "proxy ellipsis other"},
        {u"getFolderByPathSlot", [&] { return int(manager.lookUpFolderId(path)); }, "-1 -1 other"},
        {u"getFolderByPathSlot", [&] { return manager.getFile(local.text(), record); }, "0 0 other"},
        {u"getLatestFileSlot", [&] { return manager.getLatestFile(path); }, "0 0 0"},
        {u"fileListOperationSlot", [&] { return manager.runFileAction(folder, plan, u"", nullptr, record); },
         "0 0 other"},
        {u"addFileSlot", [&] { return manager.addFile(p, newFile, u"", record, false, 0, false); },
         "proxy ellipsis other"},
        {u"addFileSlot", [&] { return manager.addFile(p, newFile, u"", nullptr, record, false, 0, false, {}); },
         "3 3 3"},
        {u"stovraSlot4879", [&] { return manager.addFile(data, local, u"", nullptr, record, false, 0, true, {}); },
         "0 3 3"},
        {u"checkInFileSlot",
         [&] { return manager.checkInFile(p, local, u"", nullptr, false, record, false, 0, true, {}); },
         "0 ellipsis other"},
        {u"getFilesInFolderSlot",
         [&] { return manager.checkInFile(p, local, u"", nullptr, false, record, false, 0, true, {}); },
         "proxy ellipsis other"},
        {u"setPropertiesSlot", [&] { return manager.setTypeTagProperties(path, u"", true, true); }, "342 3 other"},
        {u"getLatestFolderSlot", [&] { return manager.deleteLocalProjectData(u"C:\\Work\\None", &p); }, "3 3 other"},
        {u"stovraSlot4887", [&] { return int(manager.callSlot4887()); }, "0 0 other"},
        {u"stovraSlot4889", [&] { return int(manager.callSlot4889()); }, "proxy 0 other"},
        {u"setWorkingFolderSlot", [&] { return VyreStovraManager::setWorkingFolderInStovra(local); }, "0 0 0"},
        {u"getRootFolderSlot", [&] { return manager.checkConnection(); }, "0 0 other"},
        {u"getRootFolderSlot", [&] { return manager.updateRootFolder(); }, "0 0 other"},
        {u"getRootFolderSlot",
         [&] { return manager.startConnection(u"", nullptr, u"", u"", &value, false) || manager.isLoggedIn(false); },
         "0 0 0"},
    };
    for (const auto& row : cases) EXPECT_EQ(withEachFault(row.slot, row.work), row.results) << utf8Of(row.slot);

    stovraSlots.getFolderByPathSlot = nullptr;
    manager.setConnected(true);
    EXPECT_THROW(manager.lookUpFolderId(path), long);
    EXPECT_TRUE(manager.interaction().first);
}
