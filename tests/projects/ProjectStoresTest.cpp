// The list of projects on a document server, and the objects that projects share.

#include "docmanagement/DocumentServerTest.h"

#include "ShortcutTest.h"
#include "docmanagement/StovraNames.h"
#include "projects/VyreProjectStoreCol.h"
#include "projects/VyrePseShareObjectBase.h"
#include "support/DrawingTest.h"
#include "support/FailingAllocations.h"

namespace {

// Shares road signs in the same way as a module of the product.
struct SharedSigns : VyrePseShareObjectBase {
    MFC_DECLARE_CREATABLE_MEMBERS(SharedSigns, VyrePseShareObjectBase);
    SharedSigns() { SetFolderKind(11); }
    // The type tags of files are compared with this name regardless of case: files tagged roadsign
    // or ROADSIGN belong to these objects too.
    CString GetTypeName() const override { return u"RoadSign"; }
    CString GetLocalFolder() const override { return GetStore()->GetProjectPath() + u"\\Signs"; }
    // Each sign depends on the sign before it.
    VyreFilename GetTargetPath(const VyreProjectFileProperties& file,
                               const std::vector<VyreProjectFileProperties>& files) const override {
        // The file is expected to be in the list. The first file depends on nothing and gets an
        // empty path; any other gets the name of its predecessor. A file that isn't in a list with
        // entries would get the name of the last one.
        const auto own = std::ranges::find(files, file.name, &VyreProjectFileProperties::name);
        targets.push_back(own == files.begin() ? CString() : std::prev(own)->name);
        return VyreFilename(targets.back());
    }
    // Records each answer in the order of the calls. It is mutable because GetTargetPath is const.
    mutable std::vector<CString> targets;
};
// Uses the same folder as the signs, so that the files in it can be told apart only by their type
// tag.
struct SharedPosts : VyrePseShareObjectBase {
    MFC_DECLARE_CREATABLE_MEMBERS(SharedPosts, VyrePseShareObjectBase);
    CString GetTypeName() const override { return u"Post"; }
    CString GetLocalFolder() const override { return GetStore()->GetProjectPath() + u"\\Signs"; }
};
struct Notes : VyreProjectStoreExtension {
    MFC_DECLARE_CREATABLE_MEMBERS(Notes, VyreProjectStoreExtension);
    void Attach(VyreProjectStore* project) override {
        // The flag is reset before the exception is thrown, so only one call fails. The base class
        // hasn't been called by then, so the failed extension isn't attached to the project.
        if (std::exchange(failsOnce, false)) throw std::runtime_error("no notes");
        VyreProjectStoreExtension::Attach(project);
    }
    // Static, because the project creates the extension itself and a test has no object to set
    // this on beforehand.
    static inline bool failsOnce = false;
};

struct Listener : VyreRefreshCallback {
    void refresh(VyreRefreshCallbackOriginator&, int change) override { changes.push_back(change); }
    std::vector<int> changes;
};

// A document server with the managed projects "Alder" and "Birch" and the local folder "Cedar".
class ServerWithProjects : public DocumentServerTest {
protected:
    // The list of an earlier test is dropped first, and the classes are registered before a
    // project exists that could ask for its extensions.
    ServerWithProjects() {
        VyreProjectStoreCol::Destroy();
        for (const auto* extension : classes) VyreProjectStoreExtension::RegisterExtensionClass(extension);
        EXPECT_TRUE(createFolderTree(u"C:\\Work"));
        for (auto [name, id] : {std::pair{u"Alder", &alder}, {u"Birch", &birch}})
            EXPECT_EQ(
                manager.createProjectOnServer(name, name, VyreFilename(u"C:\\Work").append(name), *id, false, true),
                Quarn::eOk);
        // Created directly in the store and not by the manager, so it lacks what makes a project
        // managed.
        cedar = store.makeFolder(store.root().id, u"Cedar")->id;
    }
    ~ServerWithProjects() override {
        // The projects go first, because they own extensions of the classes that are unregistered
        // next.
        VyreProjectStoreCol::Destroy();
        for (const auto* extension : classes) VyreProjectStoreExtension::UnregisterExtensionClass(extension);
    }

    // Notes is listed twice, so every test also shows that registering and unregistering a class
    // repeatedly does no harm.
    static constexpr const CRuntimeClass* classes[] = {&SharedSigns::runtimeClass, &SharedPosts::runtimeClass,
                                                       &Notes::runtimeClass, &Notes::runtimeClass};
    std::int64_t alder = -1, birch = -1, cedar = -1;
};

class ProjectStoresTest : public ServerWithProjects {
protected:
    ProjectStoresTest() { projects.AddCallback(listener); }

    std::vector<CString> names() {
        std::vector<CString> names;
        for (const auto& project : projects.GetStores()) names.push_back(project->GetName());
        return names;
    }
    using Names = std::vector<CString>;
    // Simulates another user who shares an object.
    void publish(const CString& path, const char16_t* type, const char16_t* drawing = u"$/Alder/a.dwg") {
        // Writes directly to the store and bypasses the manager. Lists that were read before don't
        // contain the file until they are read again.
        const VyreFilename file(path);
        EXPECT_NE(store.addFile(store.makeFolderTree(file.folder())->id, file.fileName(), {}), nullptr);
        store.setProperties(path, {{stovraTypeTag, type}, {stovraSourceDrawing, drawing}});
    }

    const std::shared_ptr<Listener> listener = std::make_shared<Listener>();
    // Initialised after the base class has dropped the old list and created the projects, so this
    // is a new list for the present server.
    VyreProjectStoreCol& projects = *VyreProjectStoreCol::GetInstance();
};

}  // namespace

TEST_F(ProjectStoresTest, ListsTheProjectsOfTheServer) {
    EXPECT_EQ(names(), (Names{u"Alder", u"Birch", u"Cedar"}));
    // Reading the list for the first time isn't reported as a change.
    EXPECT_EQ(listener->changes, std::vector<int>{});
    // GetCount takes the folder id of a project and returns the project itself, not a number.
    VyreProjectStore* const first = projects.GetCount(alder);
    ASSERT_NE(first, nullptr);
    EXPECT_TRUE(first->IsManaged());
    EXPECT_EQ(first->GetProjectPath(), u"C:\\Work\\Alder");
    EXPECT_EQ(first->GetRelativeProjectPath(), u"$/Alder");
    EXPECT_FALSE(projects.GetCount(cedar)->IsManaged());
    EXPECT_EQ(projects.GetCount(cedar)->GetProjectPath(), u"C:\\Work\\Cedar");
    EXPECT_TRUE(projects.GetCount(cedar)->IsListed());

    // With true, only managed projects stay in the list, so Cedar disappears. The remaining
    // projects keep their objects, so that pointers to them stay valid.
    projects.Refresh(true);
    EXPECT_EQ(names(), (Names{u"Alder", u"Birch"}));
    EXPECT_EQ(projects.GetCount(alder), first) << "the same object";
    EXPECT_EQ(listener->changes, std::vector{3});
    // Loading a single project by its id also brings back a local one, here at the front. An
    // unknown id changes nothing and notifies nobody, so there are two notifications in all.
    projects.LoadProject(cedar);
    EXPECT_EQ(names(), (Names{u"Cedar", u"Alder", u"Birch"}));
    projects.LoadProject(99999);
    EXPECT_EQ(names().size(), 3u);
    EXPECT_EQ(listener->changes, (std::vector{3, 3}));

    // Refreshing drops Cedar again, but nobody hears of it while notifications are muted. The
    // second call to unmute has no counterpart and still returns 0, so the counter doesn't become
    // negative.
    VyreRefreshCallbackOriginator::MuteNotifications();
    projects.Refresh(true);
    EXPECT_EQ(VyreRefreshCallbackOriginator::UnmuteNotifications(), 0);
    EXPECT_EQ(VyreRefreshCallbackOriginator::UnmuteNotifications(), 0);
    EXPECT_EQ(listener->changes.size(), 2u);

    // While the project mode is off, the list is read as empty. The next search must not rely on
    // that, and it compares folder and name regardless of case.
    manager.setProjectModeOff(true);
    projects.Refresh(false);
    manager.setProjectModeOff(false);
    EXPECT_EQ(names(), Names{});
    EXPECT_NE(projects.FindStore(u"c:\\work", u"ALDER"), nullptr) << "reads an empty list again";
}

// Each reference of a drawing looks for its project, so an empty list must not be read every time.
TEST_F(DocumentServerTest, ReadsAnEmptyListOfProjectsOnlyOnce) {
    EXPECT_TRUE(createFolderTree(u"C:\\Work"));
    VyreProjectStoreCol::Destroy();
    VyreProjectStoreCol& projects = *VyreProjectStoreCol::GetInstance();
    int calls = 0;
    // Installed after the list was created, so that just the calls made by the search are counted.
    server.inEachCall = [&] { ++calls; };
    EXPECT_EQ(projects.FindStoreOfItem(u"RoadSign", 1, nullptr), nullptr);
    // The callback refers to a local variable, so it must be removed before the test ends.
    server.inEachCall = nullptr;
    EXPECT_EQ(calls, 0);
    VyreProjectStoreCol::Destroy();
}

TEST_F(ProjectStoresTest, NotifiesListenersWhenAProjectIsRenamed) {
    // Renames the folder on the server without telling the list. The project is recognised by its
    // id and keeps its place.
    store.folder(alder)->name = u"Ash";
    projects.Refresh(false);
    EXPECT_EQ(names(), (Names{u"Ash", u"Birch", u"Cedar"}));
    EXPECT_EQ(listener->changes, std::vector{3});
    // Nothing has changed since the last time, so no second notification may follow.
    projects.Refresh(false);
    EXPECT_EQ(listener->changes.size(), 1u);
}

TEST_F(ProjectStoresTest, AreUpdatedWhenTheWorkingFolderChanges) {
    VyreStovraManager::setWorkingFolder(VyreFilename(u"D:\\New\\Work"));
    // The path follows the new working folder at once, without a call to Refresh.
    EXPECT_EQ(projects.GetCount(alder)->GetProjectPath(), u"D:\\New\\Work\\Alder");
}

TEST_F(ProjectStoresTest, ForgetTheFoldersOfAMovedProject) {
    const VyreFilename former(projects.GetCount(alder)->GetProjectPath());
    // The entry is stored under the project's old path. If it outlived the move, a request for
    // that path would still return folder 42.
    manager.setFolderKindEntry(former, 3, 42, {});
    store.folder(alder)->parent = birch;
    // Loading a project that is already in the list updates its path, which now runs through
    // Birch.
    projects.LoadProject(alder);
    EXPECT_EQ(projects.GetCount(alder)->GetProjectPath(), u"C:\\Work\\Birch\\Alder");
    std::int64_t id = 0;
    VyreFilename name;
    EXPECT_FALSE(manager.getFolderKindEntry(former, 3, id, name));
}

// After the user's file of working folders was deleted, the first request for the working folder may come from a
// project that is just being read.
TEST_F(ProjectStoresTest, CanRequestTheWorkingFolderWhileTheyAreRead) {
    // Gives the reading below a sign to process, so that the extension is in use when the working
    // folder is requested.
    publish(u"$/Alder/Signs/Stop", u"RoadSign");
    VyreProjectStore* const first = projects.GetCount(alder);
    // Both pointers are taken beforehand. A request for the working folder in the middle of
    // reading must not replace the objects that are being read.
    const auto* const signs = first->GetOrCreateExtension(&SharedSigns::runtimeClass);
    EXPECT_TRUE(deleteFile(*machine->roamingFolder + u'\\' + VyreStovraManager::getWorkingFoldersFile()));
    EXPECT_TRUE(createFolderTree(u"C:\\Geoforma Projects") && server.connect());
    projects.ReleaseProjects(true, true);
    EXPECT_EQ(projects.GetCount(alder), first);
    EXPECT_EQ(first->GetExtension(&SharedSigns::runtimeClass), signs);
}

TEST_F(ProjectStoresTest, KeepAllProjectsIfTheServerFails) {
    VyreProjectStore* const first = projects.GetCount(alder);
    // The two calls fail at different stages, after which the old list must still be complete in
    // both cases.
    for (const char16_t* slot : {u"getFoldersByIdsSlot", u"getProjectDetailsSlot"}) {
        server.faults = {{slot, Fault::Other}};
        EXPECT_ANY_THROW(projects.Refresh(false));
        server.faults.clear();
        EXPECT_EQ(names(), (Names{u"Alder", u"Birch", u"Cedar"}));
        // The failed attempt must not count as done. This one succeeds and finds the same object
        // for the same id.
        projects.Refresh(false);
        EXPECT_EQ(projects.GetCount(alder), first) << "the list must be read again";
    }
    stovraSlots.getProjectDetailsSlot = nullptr;  // the manager then returns false
    projects.Refresh(false);
    EXPECT_EQ(projects.GetCount(alder), first);
}

TEST_F(ProjectStoresTest, ReadADetailAgainAfterAFailure) {
    VyreProjectStore& project = *projects.GetCount(alder);
    // Changed only on the server, so the text below can come only from a new reading.
    store.setProperties(u"$/Alder", {{stovraDescription, u"Trees"}});
    project.setDocumentState(1);
    server.faults = {{u"getProjectDetailSlot", Fault::Other}};
    // The failure must not mark the detail as read, or the next call would return the old
    // description.
    EXPECT_ANY_THROW(project.GetProjectDetail());
    server.faults.clear();
    EXPECT_EQ(project.GetProjectDetail().description, u"Trees");
}

TEST_F(ProjectStoresTest, KeepAllProjectsIfMemoryRunsOut) {
    bool hasFailed = true;
    // Each round lets a later allocation fail, together with all that follow it. The loop ends
    // when Refresh needs fewer allocations than that, or at the first failed check.
    for (int call = 1; hasFailed && !HasFailure(); ++call) {
        SCOPED_TRACE(call);
        const FailingAllocation failing{.call = call, .failsAfterwards = true};
        hasFailed = runWithFailingAllocation(failing, [&] { projects.Refresh(false); }).hasFailed;
        // The new list may replace the old one only when it is complete, so even the earliest
        // failure leaves all three names.
        EXPECT_EQ(names(), (Names{u"Alder", u"Birch", u"Cedar"}));
    }
}

TEST(VyreProjectStore, UsesTheNewDocumentManagerAfterTheOldOneIsDeleted) {
    const TestMachine machine;
    stovraSlots.connectSlot = [] { return true; };
    // Created while the old manager still exists, so it could have remembered that one.
    const VyreProjectStore project(u"C:\\Work", {});
    delete VyreStovraManager::getInstance();
    const auto another = std::make_unique<VyreStovraManager>();  // may get the same address as the deleted one
    // The address alone can't show that the manager has changed. The project must ask for the
    // present one.
    EXPECT_EQ(project.GetManager(), VyreStovraManager::getInstance());
    // The slots are shared by all tests, so the replacement must not remain.
    stovraSlots.connectSlot = nullptr;
}

TEST_F(ProjectStoresTest, AreReadAgainIfTheFirstAttemptFailed) {
    bool hasFailed = true;
    for (int call = 1; hasFailed && !HasFailure(); ++call) {
        SCOPED_TRACE(call);
        // Empties the list at the start of each round, so that a failed attempt has no former
        // projects to fall back on.
        manager.setProjectModeOff(true);
        projects.Refresh(false);
        manager.setProjectModeOff(false);
        hasFailed = runWithFailingAllocation({call}, [&] { projects.Refresh(false); }).hasFailed;
        // An empty list that was read successfully isn't read again by a search. After a failed
        // attempt it must be, so the failure has to be remembered separately from the empty
        // result.
        projects.FindStoreOfItem(u"RoadSign", 1, nullptr);
        EXPECT_EQ(names(), (Names{u"Alder", u"Birch", u"Cedar"}));
    }
}

TEST_F(ProjectStoresTest, AreReadAgainIfTheServerRefusedToDescribeThem) {
    manager.setProjectModeOff(true);
    projects.Refresh(false);
    manager.setProjectModeOff(false);
    // Here the manager reports the failure by its return value and not by an exception. The list
    // must be marked as unread in this case too.
    const auto details = std::exchange(stovraSlots.getProjectDetailsSlot, nullptr);  // the manager then returns false
    projects.Refresh(false);
    // The slot must work again before the search, because the search is what reads the list.
    stovraSlots.getProjectDetailsSlot = details;
    projects.FindStoreOfItem(u"RoadSign", 1, nullptr);
    EXPECT_EQ(names(), (Names{u"Alder", u"Birch", u"Cedar"}));
}

TEST_F(ProjectStoresTest, FindTheProjectOfAPath) {
    EXPECT_EQ(projects.FindStoreOfFile(u"C:\\Work\\Alder\\a.dwg"), projects.GetCount(alder));
    // Case and the direction of slashes don't matter.
    EXPECT_EQ(projects.FindStoreOfFile(u"c:/WORK/alder/a.dwg"), projects.GetCount(alder));
    // The path begins with the text of Alder's folder but doesn't lie in it. Whole folder names
    // must be compared, not just the beginning of the text.
    EXPECT_EQ(projects.FindStoreOfFile(u"C:\\Work\\Alder 2\\a.dwg"), nullptr);
    EXPECT_EQ(projects.Load(u"C:\\Work\\birch\\Plans\\a.dwg"), projects.GetCount(birch));
    EXPECT_EQ(projects.Load(u"D:\\a.dwg"), nullptr);
    EXPECT_EQ(projects.FindStoreOfRelativePath(u"$/Alder/a.dwg"), projects.GetCount(alder));
    EXPECT_EQ(projects.FindStoreOfRelativePath(u"$\\ALDER"), projects.GetCount(alder));
    EXPECT_EQ(projects.FindStoreByName(u"ALDER"), projects.GetCount(alder));
    // The result is written to this variable and also returned. A file outside all projects leaves
    // it empty.
    VyreFilename path;
    EXPECT_EQ(projects.GetProjectPathOfFile(path, u"C:\\Work\\Cedar\\x").text(), u"C:\\Work\\Cedar");
    EXPECT_TRUE(projects.GetProjectPathOfFile(path, u"C:\\x").isEmpty());
    EXPECT_EQ(projects.GetStoreId(u"C:\\Work", u"Birch"), birch);

    // The argument is the folder id of the project, not a position in the list.
    projects.SetCurrentIndex(birch);
    EXPECT_TRUE(projects.GetCount(birch)->IsCurrent() && projects.IsIndexUsed(birch));
    CString name;
    VyreStovraManager::getProjectNameOfPath(name, VyreFilename(u"$/Birch/Data"));
    EXPECT_EQ(name, u"Birch") << "the document management knows the list";
}

// The folders Region, Region/South and Region/South/Dogwood are all listed as projects, in any order.
TEST_F(ProjectStoresTest, FindTheInnermostProjectOfAPath) {
    StovraIds ids;
    for (const char16_t* folder : {u"$/Region", u"$/Region/South", u"$/Region/South/Dogwood"})
        ids.push_back(store.makeFolderTree(folder)->id);
    // Three folders have six orders. All of them are tried only if the ids are in ascending order
    // at the start, because next_permutation reports false when it returns to the sorted order.
    do {
        for (const std::int64_t id : ids) projects.LoadProject(id);
        for (const auto& [place, name] : {std::pair{u"a.dwg", u"Region"},
                                          {u"South\\a.dwg", u"South"},
                                          {u"south/DOGWOOD/a.dwg", u"Dogwood"},
                                          {u"South\\Dogwood 2\\a.dwg", u"South"}}) {
            // Several projects contain the path, and the innermost must win. Dogwood 2 is an
            // ordinary folder in South and must not be taken for Dogwood.
            EXPECT_EQ(projects.Load(CString(u"c:\\work\\region\\") + place)->GetName(), name) << utf8Of(place);
        }
    } while (std::ranges::next_permutation(ids).found);
}

TEST_F(ProjectStoresTest, CreateMissingFoldersWithTheirParents) {
    VyreProjectStore& project = *projects.GetCount(cedar);
    // Kind 0 is the folder of the project itself, so nothing has to be created.
    EXPECT_EQ(project.GetFolderId(0, false), cedar);
    // Without permission to create it, a missing folder gives -1.
    EXPECT_EQ(project.GetFolderId(6, false), -1);
    // Both parents are missing as well. They are created first and get their own properties, as
    // the check of Project Data shows.
    const std::int64_t offsets = project.GetFolderId(6, true);
    const DocumentStore::Folder* const folder = store.folder(u"$/Cedar/Project Data/Alignments/Offset Alignments");
    ASSERT_NE(folder, nullptr);
    EXPECT_EQ(folder->id, offsets);
    EXPECT_EQ(folder->properties.at(stovraTypeTag), u"VyreFolderAlignmentsOffset");
    EXPECT_EQ(store.folder(u"$/Cedar/Project Data")->properties.at(stovraVisibility), u"False");
    // This number has no folder, so even permission to create one gives -1.
    EXPECT_EQ(project.GetFolderId(17, true), -1);
    EXPECT_EQ(project.GetCorridorsFolderName(), u"Corridors");
}

TEST_F(ProjectStoresTest, CreateExtensionsWhenTheyAreFirstRequested) {
    VyreProjectStore& project = *projects.GetCount(alder);
    // GetExtension never creates anything, so it shows which extensions exist at each point of
    // this test.
    EXPECT_EQ(project.GetExtension(&Notes::runtimeClass), nullptr);
    // One request for a shared object creates those of all registered classes of this kind, here
    // signs and posts. Notes is of another kind and has to be requested by itself.
    ASSERT_NE(project.GetOrCreateExtension(&SharedSigns::runtimeClass), nullptr);
    EXPECT_NE(project.GetExtension(&SharedPosts::runtimeClass), nullptr) << "of the same kind";
    EXPECT_EQ(project.GetExtension(&Notes::runtimeClass), nullptr);
    Notes::failsOnce = true;
    EXPECT_THROW(project.GetOrCreateExtension(&Notes::runtimeClass), std::runtime_error);
    // The class failed once while it was attached. The incomplete object must not have been kept,
    // so this request creates a new one.
    const VyreProjectStoreExtension* const notes =
        VyreProjectStore::GetExtensionOfProject(u"$/ALDER", &Notes::runtimeClass);
    EXPECT_TRUE(notes && notes->GetStore() == &project) << "the extension must be complete";
    EXPECT_EQ(projects.GetExtensionByName(u"$\\Alder", u"Notes"), project.GetExtension(&Notes::runtimeClass));
    EXPECT_EQ(projects.GetCount(cedar)->GetOrCreateExtension(&Notes::runtimeClass), nullptr) << "a local project";

    // A copy has another address than the original, as it would in another module. The class must
    // be recognised by its content, not by its address.
    const CRuntimeClass ofAnotherModule = VyreBaseProjectStoreExtension::runtimeClass;
    const std::shared_ptr<VyreDataShortcuts> shortcuts =
        static_cast<VyreBaseProjectStoreExtension*>(project.GetOrCreateExtension(&ofAnotherModule))->shortcuts;
    EXPECT_EQ(project.GetShortcuts(), shortcuts.get());
    EXPECT_NE(project.FindSharedObjectByName(u"Post"), nullptr);
    // Unregistering a class also removes its objects from projects that exist already.
    VyreProjectStoreExtension::UnregisterExtensionClass(&SharedPosts::runtimeClass);
    EXPECT_EQ(project.FindSharedObjectByName(u"Post"), nullptr);
    // Reading a list of signs may load another module.
    for (const auto& [name, signs] : project.BuildItemNameIndex()) {
        // Registering the class again in the middle of the loop must not disturb the index that is
        // being traversed. The index was built while posts were unknown, so it contains signs
        // only.
        VyreProjectStoreExtension::RegisterExtensionClass(&SharedPosts::runtimeClass);
        EXPECT_NE(project.FindSharedObjectByName(u"Post"), nullptr);
        EXPECT_EQ(name, u"RoadSign");
    }

    // The project object survives, but its extensions are dropped and have to be requested again.
    projects.Refresh(false);
    EXPECT_EQ(projects.GetCount(alder), &project);
    EXPECT_EQ(project.GetExtension(&Notes::runtimeClass), nullptr) << "extensions are created again when needed";
    EXPECT_NE(projects.GetCount(cedar)->GetShortcuts(), nullptr);
}

// The objects of the module can't be read yet, because the server has failed.
TEST_F(ProjectStoresTest, FindKnownSharedObjectsAfterAnotherModuleIsLoaded) {
    // Posts must be unknown while the signs are read, so that their class arrives later, when the
    // server no longer answers.
    VyreProjectStoreExtension::UnregisterExtensionClass(&SharedPosts::runtimeClass);
    publish(u"$/Alder/Signs/Stop", u"RoadSign");
    projects.ReleaseProjects(true, true);
    VyreProjectStore& project = *projects.GetCount(alder);
    VyrePseShareObjectBase* const signs = project.FindSharedObjectByName(u"RoadSign");
    VyreProjectStoreExtension::RegisterExtensionClass(&SharedPosts::runtimeClass);
    // From here on each call to the server throws. Posts can't be created, but the signs that are
    // already known must still be found, as the same object.
    server.inEachCall = [] { throw VyreProxy::Exception(); };
    EXPECT_EQ(project.FindSharedObjectByName(u"Post"), nullptr);
    EXPECT_EQ(project.FindSharedObjectByName(u"RoadSign"), signs);
    EXPECT_EQ(project.BuildItemNameIndex().size(), 1u);
    server.inEachCall = nullptr;
    // The failed attempt to create posts isn't final: the next request tries again.
    EXPECT_NE(project.FindSharedObjectByName(u"Post"), nullptr);
}

TEST_F(ProjectStoresTest, PublishShortcutsForOtherDrawings) {
    VyreProjectStore& project = *projects.GetCount(alder);
    auto& signs = static_cast<SharedSigns&>(*project.GetOrCreateExtension(&SharedSigns::runtimeClass));
    const VyreFilename drawing = write(u"C:\\Work\\Alder\\a.dwg", "drawing");
    StovraEntityRecord sent;
    // The drawing needs a master file id on the server, which the published signs then refer to.
    ASSERT_EQ(manager.addFile(alder, drawing, u"", sent, false, 0, false), Quarn::eOk);

    VyreProjectFileProperties file;
    file.typeTag = u"ROADSIGN";
    file.handleLow = 0x2A;
    VyreProjectInfo::VyreProjectDetail detail = project.GetProjectDetail();
    // The names need different treatment. The colon becomes an underscore, which collides with the
    // second name, so that one gets (1). Two dots would mean the parent folder, so .xml is added,
    // and the backslash must not start a subfolder.
    for (const char16_t* name : {u"a:b", u"a_b", u"..", u"x\\y"}) {
        file.objectName = name;
        file.sourceDrawing = drawing.text();
        detail.files.push_back(file);
    }
    project.SetDetail(detail);
    // Publishes all four files of the detail, although their type tag is in upper case.
    EXPECT_TRUE(signs.PublishPendingFiles());
    std::vector<CString> paths;
    for (const auto& item : signs.GetItems()) {
        paths.push_back(item->file.name);
        EXPECT_TRUE(exists(item->file.name));
        EXPECT_EQ(item->file.masterFileId, sent.masterFileId);
    }
    const CString folder = u"C:\\Work\\Alder\\Signs\\";
    EXPECT_EQ(paths, (std::vector{folder + u"a_b", folder + u"a_b(1)", folder + u"...xml", folder + u"x_y"}));
    EXPECT_EQ(project.GetShortcuts()->entries().size(), 4u);
    // Each sign asked for its dependency when the list already had the final path of its
    // predecessor, for example a_b for the sign a_b(1).
    EXPECT_EQ(signs.targets, (std::vector{CString(), paths[0], paths[1], paths[2]})) << "the list has the new paths";

    // The key has no path. Type, master file id and handle are enough to find the project and the
    // value.
    VyreDataShortcutKey key;
    key.objectType = u"RoadSign";
    key.masterFileId = sent.masterFileId;
    key.handle = OxDbHandle(0x2A);
    CString source;
    EXPECT_EQ(projects.FindStoreOfItem(key.objectType, key.masterFileId, &source), &project);
    EXPECT_EQ(source, drawing.text());
    EXPECT_EQ(projects.FindStoreOfItemPath(source), &project);
    VyreDataShortcutValue* value = nullptr;
    VyreDataShortcuts* found = nullptr;
    EXPECT_TRUE(VyreDataShortcuts::findValueInProjects(key, value, &found));
    EXPECT_EQ(found, project.GetShortcuts());

    // The path is compared regardless of case. A second attempt finds nothing to remove and
    // returns false.
    EXPECT_TRUE(signs.RemoveItem(CString(paths[2]).MakeUpper()));
    EXPECT_FALSE(signs.RemoveItem(paths[2]));
    // Now the server can't record the dependency, so publishing fails at a late step. The file
    // that was already written must be deleted, and the list keeps the three signs that remain
    // after the removal.
    stovraSlots.addFileDependencySlot = nullptr;
    file.objectName = u"refused";
    EXPECT_EQ(signs.PublishShortcut(drawing.text(), file, {}), 0);
    EXPECT_FALSE(exists(folder + u"refused"));
    EXPECT_EQ(signs.GetItems().GetSize(), 3);
}

// If a shortcut was renamed, references find it by the master file and handle of its object.
TEST_F(ProjectStoresTest, ReuseTheNameOfARemovedObject) {
    VyreProjectStore& project = *projects.GetCount(alder);
    auto& signs = static_cast<SharedSigns&>(*project.GetOrCreateExtension(&SharedSigns::runtimeClass));
    VyreProjectFileProperties file;
    file.name = u"C:\\Work\\Alder\\Signs\\Stop";
    file.typeTag = u"RoadSign";
    file.masterFileId = 7;
    // Searches by master file and handle alone, with neither path nor type in the key.
    const auto findObject = [&](std::uint32_t handle) {
        VyreDataShortcutKey key;
        key.masterFileId = file.masterFileId;
        key.handle = OxDbHandle(handle);
        return project.GetShortcuts()->findValue(key, false);
    };
    file.handleLow = 0x2A;
    signs.AddItem(file, false);
    EXPECT_NE(findObject(0x2A), nullptr);
    // Removing the sign must also remove the entry for its handle. Otherwise the new sign with the
    // same path would still be found by the old handle 0x2A.
    EXPECT_TRUE(signs.RemoveItem(file.name));
    file.handleLow = 0x2B;
    signs.AddItem(file, false);
    EXPECT_EQ(findObject(0x2A), nullptr) << "the removed object";
    EXPECT_NE(findObject(0x2B), nullptr);
}

// The server failed when the list of signs was read, so the list is read again while a sign is added.
TEST_F(ProjectStoresTest, AddAnItemWhileTheListIsRead) {
    VyreProjectStore& project = *projects.GetCount(alder);
    VyrePseShareObjectBase& signs = *project.FindSharedObjectByName(u"RoadSign");
    // Marks the list as unread, so that AddItem has to read it before it can add anything.
    signs.SetReloadFlag(true);
    publish(u"$/Alder/Signs/Stop", u"RoadSign");
    // Refreshes the folders that the manager knows, so that reading finds the sign that was just
    // published.
    manager.releaseAll({VyreFilename(project.GetProjectPath())}, true, true, false);
    VyreProjectFileProperties file;
    file.name = u"C:\\Work\\Alder\\Signs\\Stop";
    file.typeTag = u"RoadSign";
    // Reading already adds a sign with this path. The item must be compared with the list after
    // that reading, or the sign would appear twice.
    signs.AddItem(file, false);
    EXPECT_EQ(signs.GetItems().GetSize(), 1);
    ASSERT_EQ(project.GetShortcuts()->entries().size(), 1u);
    EXPECT_EQ(project.GetShortcuts()->entries().begin()->first.shortcutFile, file.name);
}

// The server fails once, so the list of signs is read again while their shortcuts are added.
TEST_F(ProjectStoresTest, AddShortcutsWhileTheListIsRead) {
    publish(u"$/Alder/Signs/Stop", u"RoadSign");
    VyreProjectStore& project = *projects.GetCount(alder);
    auto& signs = static_cast<SharedSigns&>(*project.GetOrCreateExtension(&SharedSigns::runtimeClass));
    ASSERT_EQ(signs.GetItems().GetSize(), 1);
    signs.SetReloadFlag(true);
    // Throws in the first call only. The flag belongs to the lambda, so the lambda has to be
    // mutable.
    server.inEachCall = [fails = true]() mutable {
        if (std::exchange(fails, false)) throw VyreEllipsis();
    };
    // The shortcuts are added from a list that may be read again meanwhile. The one sign must be
    // counted once and must end up in the project just once.
    EXPECT_EQ(VyreDataShortcuts().addSharedObjectShortcuts(&project), 1);
    server.inEachCall = nullptr;
    EXPECT_EQ(project.GetShortcuts()->entries().size(), 1u);
}

// Another user has published a "Stop" after the list was read.
TEST_F(ProjectStoresTest, PublishUnderANameThatTheServerDoesNotHave) {
    auto& signs =
        static_cast<SharedSigns&>(*projects.GetCount(alder)->GetOrCreateExtension(&SharedSigns::runtimeClass));
    // Reads the list while it is still empty, so the project believes that the name Stop is free.
    EXPECT_TRUE(signs.GetItems().IsEmpty());
    publish(u"$/Alder/Signs/Stop", u"RoadSign");
    VyreProjectFileProperties file;
    file.typeTag = u"RoadSign";
    file.objectName = u"Stop";
    // The name is taken only on the server, so the conflict shows up during publishing. The next
    // free name is then used, and the other user's file stays as it is.
    EXPECT_EQ(signs.PublishShortcut(u"C:\\Work\\Alder\\a.dwg", file, {}), 1);
    EXPECT_NE(store.file(u"$/Alder/Signs/Stop(1)"), nullptr);
    EXPECT_EQ((*signs.GetItems().begin())->file.name, u"C:\\Work\\Alder\\Signs\\Stop(1)");
}

TEST_F(ProjectStoresTest, LeaveNoFilesBehindIfPublishingFails) {
    int round = 0;
    // Each round makes another call to the server fail. The signs of earlier rounds remain, so
    // each round needs a new name.
    failAtEachCall([&](auto&& attempt) {
        VyreProjectStore& project = *projects.GetCount(alder);
        auto& signs = static_cast<SharedSigns&>(*project.GetOrCreateExtension(&SharedSigns::runtimeClass));
        VyreProjectFileProperties file;
        file.typeTag = u"RoadSign";
        file.objectName.Format(u"Sign %d", ++round);
        const CString path = signs.GetLocalFolder() + u'\\' + file.objectName;
        const auto publish = [&] { return signs.PublishShortcut(u"C:\\Work\\Alder\\a.dwg", file, {}); };

        int published = 0;
        attempt([&] { published = publish(); });
        // The number of published files is 0 or 1, so the local file must exist exactly if
        // publishing has succeeded.
        EXPECT_EQ(exists(path), published);
        // After a failure the same name must work at once. Anything left behind would lead to a
        // name with a number, and the next check wouldn't find the file.
        EXPECT_TRUE(published || publish());
        EXPECT_NE(store.file(store.documentPath(path)), nullptr);
        EXPECT_EQ(signs.GetItems().GetSize(), round);
        EXPECT_EQ(project.GetShortcuts()->entries().size(), std::size_t(round));
    });
    // Makes sure that failures were really injected in several calls and the loop didn't end
    // early.
    EXPECT_GT(round, 8);
}

TEST_F(ProjectStoresTest, KeepAllSharedObjectsIfARefreshFails) {
    publish(u"$/Alder/Signs/Stop", u"RoadSign");
    publish(u"$/Birch/Signs/Turn", u"RoadSign");
    projects.ReleaseProjects(true, true);
    // Used for failures of the server and of memory alike. Both projects are checked, because a
    // failure in one must not cost the other its signs.
    const auto refresh = [&](auto&& attempt) {
        attempt([&] { projects.ReleaseProjects(true, true); });
        for (const std::int64_t id : {alder, birch}) {
            VyreProjectStore& project = *projects.GetCount(id);
            EXPECT_EQ(project.FindSharedObjectByName(u"RoadSign")->GetItems().GetSize(), 1);
            EXPECT_EQ(project.GetShortcuts()->entries().size(), 1u);
        }
    };
    failAtEachCall(refresh);
    failEachAllocation(refresh);  // each memory allocation fails in turn
}

TEST_F(ProjectStoresTest, ReadObjectsPublishedOnTheServer) {
    const VyreFilename drawing = write(u"C:\\Work\\Alder\\a.dwg", "drawing");
    StovraEntityRecord sent;
    ASSERT_EQ(manager.addFile(alder, drawing, u"", sent, false, 0, false), Quarn::eOk);
    // The tag differs from the type name only in case, so it counts. The next file lies in the
    // same folder but has another type and must be skipped.
    publish(u"$/Alder/Signs/Stop", u"roadsign");
    publish(u"$/Alder/Signs/Tree", u"Tree");
    VyreProjectStore& project = *projects.GetCount(alder);
    auto& signs = static_cast<SharedSigns&>(*project.GetOrCreateExtension(&SharedSigns::runtimeClass));
    ASSERT_EQ(signs.GetItems().GetSize(), 1);
    const VyreProjectFileProperties& file = (*signs.GetItems().begin())->file;
    EXPECT_EQ(file.objectName, u"Stop");
    // The id isn't stored with the sign. It is found through the source drawing, which is on the
    // server.
    EXPECT_EQ(file.masterFileId, sent.masterFileId);
    EXPECT_EQ(project.GetShortcuts()->entries().size(), 1u);

    // The change stays unnoticed until the projects are released, because the list isn't read for
    // each request.
    store.setProperties(u"$/Alder/Signs/Tree", {{stovraTypeTag, u"RoadSign"}});
    EXPECT_EQ(signs.GetItems().GetSize(), 1);
    projects.ReleaseProjects(true, true);
    EXPECT_EQ(signs.GetItems().GetSize(), 2);
    EXPECT_EQ(project.GetShortcuts()->entries().size(), 2u);
}

// Other users get the name of the object only from the name of the file.
TEST_F(ProjectStoresTest, ShowOtherUsersTheCompleteObjectNames) {
    auto& signs =
        static_cast<SharedSigns&>(*projects.GetCount(alder)->GetOrCreateExtension(&SharedSigns::runtimeClass));
    const auto namesOf = [&] {
        std::set<CString> names;
        for (const auto& item : signs.GetItems()) names.insert(item->file.objectName);
        return names;
    };
    VyreProjectFileProperties file;
    file.typeTag = u"RoadSign";
    // The dots belong to the names. If the part after the last dot were cut off as an ending, km
    // 4.5 would come back as km 4. Names that end in .xml themselves must not lose that either.
    for (const char16_t* name :
         {u"km 4.5", u"A.B.C", u"St. Mary", u"12.50", u"2nd St.", u"..", u"Site.xml", u"Site.XML.1", u".5"}) {
        file.objectName = name;
        EXPECT_EQ(signs.PublishShortcut(u"C:\\Work\\Alder\\a.dwg", file, {}), 1);
    }
    const std::set<CString> published = namesOf();
    EXPECT_EQ(published.size(), 9u);
    // Forces a new reading, so the names now come from the server and not from the objects that
    // were published here.
    projects.ReleaseProjects(true, true);
    EXPECT_EQ(namesOf(), published);
}

// While the server can't be reached, a value that was created from the reference's key serves as a substitute. As soon
// as the server is available, the published value must be used.
TEST_F(ProjectStoresTest, PreferPublishedDataToDataFromAKey) {
    OxDbDatabase* const drawing = host().newDocument();
    StovraEntityRecord sent;
    // The result is an error status, so false means success.
    EXPECT_FALSE(manager.addFile(alder, write(u"C:\\Work\\Alder\\a.dwg", "drawing"), u"", sent, false, 0, false));
    publish(u"$/Alder/Signs/Stop", u"RoadSign");

    VyreDataShortcutKey key;
    key.shortcutFile = u"C:\\Work\\Alder\\Signs\\Stop";
    key.objectType = u"RoadSign";
    key.masterFileId = sent.masterFileId;
    // Differs from the path of the published sign, so the source file name shows which of the two
    // values was used.
    key.sourceDrawing = u"C:\\Old\\a.dwg";
    // With true, the value is created from the key and stored in the drawing. It is the substitute
    // that the first search below must return.
    VyreDataShortcutValue* const own = VyreDataShortcuts::getDataShortcuts(drawing)->findValue(key, true);
    VyreDataShortcutValue* value = nullptr;
    server.faults = {{u"releaseFoldersSlot", Fault::Proxy}};
    EXPECT_TRUE(VyreDataShortcuts::findValueInProjects(key, value));
    EXPECT_EQ(value, own);
    server.faults.clear();
    // The drawing still has its substitute, but the published value must win now that the project
    // can be read.
    EXPECT_TRUE(VyreDataShortcuts::findValueInProjects(key, value));
    EXPECT_EQ(value ? value->getSourceFileName() : CString(), u"C:\\Work\\Alder\\a.dwg");
    host().closeDocument(drawing);
}

// Both projects share signs of the same drawings. One of these drawings isn't on the server. Then another user replaces
// the signs of the second project.
TEST_F(ProjectStoresTest, FindPublishedDataInTheProjectOfTheShortcut) {
    StovraEntityRecord sent;
    EXPECT_FALSE(manager.addFile(alder, write(u"C:\\Work\\Alder\\a.dwg", "drawing"), u"", sent, false, 0, false));
    for (const CString project : {u"$/Alder", u"$/Birch"}) {
        // Stop has a source drawing with a master file id, while the drawing of Turn was never
        // added to the server. The two signs therefore reach the search by different ways.
        publish(project + u"/Signs/Stop", u"RoadSign", u"$/Alder/a.dwg");
        publish(project + u"/Signs/Turn", u"RoadSign", u"$/Alder/new.dwg");
    }
    // The keys are copied, because reading the projects again replaces the entries they come from.
    std::vector<VyreDataShortcutKey> keys;
    for (const auto& [key, value] : *projects.GetCount(birch)->GetShortcuts()) keys.push_back(key);
    EXPECT_EQ(keys.size(), 2u);
    // The old keys of Birch now fit the unchanged signs in Alder by their source drawing. Only the
    // path of the shortcut still leads to Birch, so it must take precedence.
    for (const char16_t* sign : {u"$/Birch/Signs/Stop", u"$/Birch/Signs/Turn"})
        store.setProperties(sign, {{stovraSourceDrawing, u"$/Birch/b.dwg"}});
    projects.ReleaseProjects(true, true);
    for (const VyreDataShortcutKey& key : keys) {
        VyreDataShortcutValue* value = nullptr;
        EXPECT_TRUE(VyreDataShortcuts::findValueInProjects(key, value));
        EXPECT_EQ(value ? value->getSourceFileName() : CString(), u"C:\\Work\\Birch\\b.dwg");
    }
}

TEST_F(ProjectStoresTest, CanMoveALocalProjectToTheServer) {
    VyreProjectStore& project = *projects.GetCount(cedar);
    // Remembered to show below that the project keeps this object when it becomes managed, so that
    // pointers to the shortcuts remain valid.
    const VyreDataShortcuts* const shortcuts = project.GetShortcuts();
    VyreProjectInfo::VyreProjectDetail detail;
    detail.files.emplace_back().typeTag = u"RoadSign";
    detail.files.back().objectName = u"Stop";
    // Case and slashes differ from the path of the project, but the drawing must still be
    // recognised as one of its files.
    detail.files.back().sourceDrawing = u"c:/work/Cedar/a.dwg";
    project.SetDetail(detail);
    // Users repeat this if the server has failed. Files must not be published twice.
    for (int attempt = 0; attempt < 2; ++attempt) {
        // The detail still lists the file in the second round. It must be recognised as published,
        // so there is one sign after both rounds.
        EXPECT_TRUE(project.SetUpManagedProject());
        projects.ReleaseProjects(true, true);  // reads the published files from the server
    }
    const VyreProjectObjectArray& signs = project.FindSharedObjectByName(u"RoadSign")->GetItems();
    EXPECT_EQ(signs.GetSize(), 1);
    // Another sign of this name wasn't published, because the server refused it.
    detail.files.back().name = (*signs.begin())->file.name;
    // The path is that of the published sign, but the source drawing is another. This makes it a
    // different sign, which still has to be published.
    detail.files.back().sourceDrawing = u"C:\\Work\\Cedar\\b.dwg";
    project.SetDetail(detail);
    EXPECT_TRUE(project.SetUpManagedProject());
    EXPECT_EQ(signs.GetSize(), 2);
    EXPECT_TRUE(project.IsManaged());
    const VyreProjectStoreExtension* const base = project.GetExtension(&VyreBaseProjectStoreExtension::runtimeClass);
    EXPECT_EQ(static_cast<const VyreBaseProjectStoreExtension*>(base)->shortcuts.get(), shortcuts);
    // A local project refuses this extension, so its presence shows that the project is now
    // treated as managed.
    EXPECT_NE(project.GetExtension(&Notes::runtimeClass), nullptr);
    EXPECT_EQ(store.folder(cedar)->properties.at(stovraTypeTag), u"VyreFolderProject");
    project.UpdateDescription(u"Trees");
    EXPECT_EQ(store.folder(cedar)->properties.at(stovraDescription), u"Trees");
}

TEST(ProjectFileNameTest, IsMadeValid) {
    // Each forbidden character becomes a different number of underscores: the bar four, the colon
    // one, the greater-than sign two and the less-than sign three. The slash is kept, so paths
    // stay intact.
    for (const auto& [text, valid] : {std::pair{u"a<b", u"a___b"}, {u"a|b:c>d", u"a____b_c__d"}, {u"a/b", u"a/b"}}) {
        CString name(text);
        // A negative result means that nothing had to be replaced, so it is expected exactly where
        // text and valid name are equal.
        EXPECT_EQ(VyreProjectFileName::MakeValid(name) < 0, CString(text) == valid);
        EXPECT_EQ(name, valid);
    }
}
