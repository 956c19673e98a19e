/*
 * Keeps one list of projects for the whole process, fills it from the server and finds projects in
 * it by id, folder, name, path or shared item. `Refresh` and `LoadProject` call `PrepareToRead`;
 * then `UpdateStores` sets the old projects aside, `ListProjects` walks through the server's
 * records, and `FindOrCreateStore` takes an old project back or makes a new one. The list owns its
 * projects, so a pointer from a look-up is valid only until a read or `Destroy` deletes that
 * project. `isUpdating_` blocks a second read during a rebuild.
 */
#include "projects/VyreProjectStoreCol.h"

#include <functional>

#include "Utils/PathHelpers.h"
#include "docmanagement/DocumentUtilities.h"
#include "docmanagement/VyreStovraManager.h"
#include "projects/VyrePseShareObjectBase.h"
#include "runtime/UnloadingModule.h"

VyreProjectStore* VyreProjectStoreArray::FindById(std::int64_t id) const {
    for (const auto& project : *this)
        if (project->GetId() == id) return project.get();
    return nullptr;
}

VyreProjectStore* VyreProjectStoreArray::Find(const CString& folder, const CString& name) const {
    for (const auto& project : *this)
        if (project->GetFolder().CompareNoCase(folder) == 0 && project->GetName().CompareNoCase(name) == 0)
            return project.get();
    return nullptr;
}

// --- single instance ---

static std::unique_ptr<VyreProjectStoreCol> instance;
VyreProjectStoreCol::ReadAttempts VyreProjectStoreCol::remainingReadAttempts = ReadAttempts::Any;

void VyreProjectStoreCol::Create() {
    if (instance) return;
    instance.reset(new VyreProjectStoreCol);  // before `Refresh`, which may need the instance
    setStovraProjects(instance.get());
    try {
        instance->Refresh(false);
    } catch (const VyreProxy::Exception&) {
    } catch (const VyreEllipsis&) {
    }
    // If the server can't be reached, the list stays empty and the next look-up tries again.
}

void VyreProjectStoreCol::Destroy() {
    if (!instance) return;
    instance->stores_.DeleteAll();  // projects may use each other while they are deleted
    setStovraProjects(nullptr);
    instance.reset();
}

VyreProjectStoreCol* VyreProjectStoreCol::GetInstance() {
    Create();
    return instance.get();
}

VyreProjectStoreCol::~VyreProjectStoreCol() = default;

void VyreProjectStoreExtension::UnregisterExtensionClass(const CRuntimeClass* extensionClass) {
    std::erase(extensionClasses(), extensionClass);
    // Uses `instance` directly, because `GetInstance` would create the list and start a read just
    // to delete extensions.
    if (!instance) return;
    for (VyreProjectStore* project : instance->GetStores().items()) project->DeleteExtensionsOf(extensionClass);
}

// Binding `classes` here constructs the class list before `forget`, so at exit the class list is
// destroyed after it.
static const OnModuleUnload forget(
    [&classes = VyreProjectStoreExtension::extensionClasses()](const UnloadingModule& module) {
        // Loops over a copy, because `UnregisterExtensionClass` erases from `classes`, which would
        // invalidate the loop's iterators.
        for (const CRuntimeClass* const extensionClass : std::vector(classes))
            if (module.holds(extensionClass)) VyreProjectStoreExtension::UnregisterExtensionClass(extensionClass);
    });

// --- reading the list ---

// Returns whether the projects can be read now. If projects are switched off, also empties the list.
bool VyreProjectStoreCol::PrepareToRead() {
    VyreStovraManager* const manager = VyreStovraManager::getInstance();
    if (isUpdating_ || !manager || !manager->isLoggedIn(false)) return false;
    if (manager->isProjectModeOff()) {
        // Take the projects out of `stores_` before they are deleted. `ending` destroys them when
        // the block ends, and code that runs then finds an empty list.
        const VyreProjectStoreArray ending = std::exchange(stores_, {});
        isRead_ = false;
        return false;
    }
    VyreFilename folder;
    VyreStovraManager::getWorkingFolder(folder);
    return folder.canReadWrite();
}

// With `onlyManaged`, local projects aren't taken over from the old list, so they are deleted
// along with the projects that the server no longer lists. If `UpdateStores` throws, `isRead_`
// keeps its old value.
void VyreProjectStoreCol::Refresh(bool onlyManaged) {
    if (!PrepareToRead()) return;
    StovraIds ids;
    VyreStovraManager::getInstance()->fillProjectIds(current_, ids);
    isRead_ = UpdateStores(ids, false, onlyManaged);
}

// Adds or updates one project and leaves the others in the list. `isRead_` stays as it is, because
// one project isn't the whole list.
void VyreProjectStoreCol::LoadProject(std::int64_t id) {
    if (PrepareToRead()) UpdateStores({id}, true, false);
}

bool VyreProjectStoreCol::UpdateStores(const StovraIds& ids, bool keepUnlisted, bool onlyManaged) {
    // Projects that are still in `oldStores` at the end are put back into the list, even if the add-in fails halfway.
    struct Rebuilding {
        // Reserves room for all old and new projects, because the destructor must not need memory.
        Rebuilding(VyreProjectStoreCol& projects, std::size_t listed) : projects(projects) {
            const std::size_t most = projects.stores_.GetSize() + listed;
            projects.usedIds_.reserve(most);
            oldStores.Reserve(most);
            // Set only after the reservations. If one of them throws, the destructor doesn't run,
            // and the flag would block reads for good.
            projects.isUpdating_ = true;
            std::swap(oldStores, projects.stores_);
        }
        ~Rebuilding() {
            oldStores.MoveAllTo(projects.stores_);
            projects.isUpdating_ = false;
            projects.usedIds_.clear();
            // Rebuilds the used ids from the final list, so ids that `SetCurrentIndex` added for
            // unlisted projects are dropped.
            for (const auto& project : projects.stores_) projects.usedIds_.push_back(project->GetId());
        }
        VyreProjectStoreCol& projects;
        VyreProjectStoreArray oldStores;
    };

    bool isChanged = false, isListed = false;
    {
        const bool wasEmpty = stores_.IsEmpty();
        Rebuilding rebuilding(*this, ids.size());
        VyreProjectStoreArray& unlisted = rebuilding.oldStores;
        try {
            isListed = ListProjects(ids, unlisted, onlyManaged, isChanged);
        } catch (...) {
            // Look-ups read the list again only if it is empty, so an incomplete list would remain incomplete.
            if (wasEmpty) stores_.DeleteAll();
            throw;
        }
        // If the details can't be fetched, `isListed` is false, and the destructor of `rebuilding`
        // puts the leftover projects back instead of deleting them here.
        if (isListed && !keepUnlisted && !unlisted.IsEmpty()) {
            const std::vector<VyreProjectStore*> projects = unlisted.items();
            VyreStovraManager::getInstance()->forgetProjectStores({projects.begin(), projects.end()});
            unlisted.DeleteAll();
            isChanged = true;
        }
    }
    // Called after `rebuilding` has ended, so agents find the complete list and may start a read
    // themselves. After an exception they aren't notified.
    if (isChanged) NotifyAgents(kProjectListChanged);
    return isListed;
}

bool VyreProjectStoreCol::ListProjects(StovraIds ids, VyreProjectStoreArray& oldStores, bool onlyManaged,
                                       bool& isChanged) {
    // The ids 7, 3, 7 become 3, 7. Otherwise the second 7 would no longer find its old project in
    // `oldStores`, and the project could be listed twice.
    std::ranges::sort(ids);
    const auto repeated = std::ranges::unique(ids);
    ids.erase(repeated.begin(), repeated.end());

    const VyreStovraManager& manager = *VyreStovraManager::getInstance();
    const StovraFolders records = manager.getFoldersByIds(ids);
    std::vector<VyreProjectInfo::VyreProjectDetail> details;
    StovraFolders listed;
    // No records still counts as a successful listing, so `Refresh` then deletes all the old
    // projects.
    if (records.empty()) return true;
    if (!manager.getProjectDetails(records, details, listed, true)) return false;

    // The details are in the order of the records. Local projects have no detail.
    auto detail = details.begin();
    for (const StovraFolderRecord& record : records) {
        // `detail` moves on only when its folder matches the record. With records 3, 5, 9 and
        // details for 3 and 9, record 5 is taken as local while `detail` waits at 9.
        if (detail != details.end() && detail->folders[0].id == record.id) {
            // A project whose detail has no `flag` isn't added, but its detail must still be
            // passed, or later records wouldn't match.
            if (detail->flag) FindOrCreateStore(record, &*detail, oldStores, isChanged);
            ++detail;
        } else if (!onlyManaged && !record.flag1) {
            VyreProjectStore& project = FindOrCreateStore(record, nullptr, oldStores, isChanged);
            project.SetListed(std::ranges::find(listed, record.id, &StovraFolderRecord::id) != listed.end());
        }
    }
    return true;
}

VyreProjectStore& VyreProjectStoreCol::FindOrCreateStore(const StovraFolderRecord& record,
                                                         const VyreProjectInfo::VyreProjectDetail* detail,
                                                         VyreProjectStoreArray& oldStores, bool& isChanged) {
    const CString name = detail ? detail->projectName : CString(record.name);
    // The record contains the path of the project's own folder, but the detail contains the path of the folder above
    // it.
    const CString folder = (detail ? VyreFilename(detail->folderPath)
                                   : VyreStovraManager::getLocalPath(VyreFilename(TextView(record.path)).folder()))
                               .normalised()
                               .text();
    StovraProjectEntry entry;
    entry.folder = record;
    entry.modified = record.modified;
    entry.dateText = formatTimeValue(&entry.modified);
    if (detail) entry.description = detail->description;
    entry.state = detail ? VyreProjectStore::kManaged : VyreProjectStore::kLocal;

    VyreProjectStore* const old = oldStores.FindById(record.id);
    std::unique_ptr<VyreProjectStore> project;
    // An old project is kept only if both id and folder match. Keeping the object keeps its
    // address, so pointers to it stay valid across a read.
    if (old && old->GetFolder().CompareNoCase(folder) == 0) {
        project = oldStores.RemoveOne(old);
        project->SetFolder(folder);
        project->SetEntry(entry);
        // Compare before `SetName` below, or the names would always be equal. A new spelling of
        // the folder alone doesn't count as a change.
        isChanged |= project->GetName() != name;
    } else {
        // Make the new project before the old one is removed. If this throws, the old one is still
        // in `oldStores` and goes back into the list.
        project = std::make_unique<VyreProjectStore>(folder, entry);
        if (old) {  // the project was moved to another folder
            VyreStovraManager::getInstance()->forgetProjectStores({old});
            oldStores.RemoveOne(old);
        }
        isChanged = true;
    }
    project->SetName(name);
    if (detail) project->SetDetail(*detail);
    // The list owns the project from here. The reference stays valid when the list grows, because
    // the list holds pointers to the projects.
    return *stores_.Add(std::move(project));
}

void VyreProjectStoreCol::ReleaseProjects(bool releaseFiles, bool releaseFolders) {
    std::vector<VyreFilename> paths;
    GetProjectPaths(paths);
    VyreStovraManager* const manager = VyreStovraManager::getInstance();
    if (!manager) return;
    manager->releaseAll(paths, releaseFiles, releaseFolders, false);
    for (VyreProjectStore* project : stores_.items()) {
        if (!project->IsManaged()) continue;
        std::vector<VyrePseShareObjectBase*> sharedObjects;
        project->GetSharedObjects(sharedObjects);
        // Must come before the shortcuts are reloaded. Without the flag, `LoadItems` returns at
        // once and the old items stay.
        for (VyrePseShareObjectBase* sharedObject : sharedObjects) sharedObject->SetReloadFlag(true);
        project->GetShortcuts()->reloadSharedObjectShortcuts(project);
    }
}

// --- finding a project ---

VyreProjectStore* VyreProjectStoreCol::GetCount(std::int64_t id) {
    // Gives the project with this id, not a number, or null. Unlike `FindStore`, it doesn't read
    // an empty list.
    return stores_.FindById(id);
}

VyreProjectStore* VyreProjectStoreCol::FindStore(const CString& folder, const CString& name) {
    VyreProjectStore* const found = stores_.Find(folder, name);
    // Only an empty list is read, so a miss in a filled list is final even if the server has got
    // new projects.
    if (found || !stores_.IsEmpty()) return found;
    Refresh(false);
    return stores_.Find(folder, name);
}

VyreProjectStore* VyreProjectStoreCol::FindStoreByName(const CString& name) {
    const VyreStovraManager* const manager = VyreStovraManager::getInstance();
    if (!manager) return nullptr;
    for (VyreProjectStore* project : stores_.items())
        if (project->GetName().CompareNoCase(name) == 0 &&
            manager->getProjectDetail(project->GetId(), project->GetRelativeProjectPath(), project->GetProjectDetail()))
            return project;
    return nullptr;
}

VyreProjectStore* VyreProjectStoreCol::Load(const CString& filePath) {
    VyreFilename folder, document;
    VyreStovraManager::getWorkingFolder(folder);
    if (folder.isEmpty() || !makeRelativeProjectPath(folder, filePath, document, false)) return nullptr;
    if (stores_.IsEmpty()) Refresh(false);
    // Begin with the innermost folder, because a project may be inside another project's folder.
    const int top = folder.normalised().text().GetLength();
    // For `C:\Work\A\B\x.dwg` with the working folder `C:\Work`, this looks for `x.dwg` in
    // `C:\Work\A\B`, then `B` in `C:\Work\A`, then `A` in `C:\Work`. The length check stops it at
    // the working folder.
    for (VyreFilename place = VyreFilename(filePath).normalised(); place.text().GetLength() > top;
         place = place.folder())
        if (VyreProjectStore* const found = stores_.Find(place.folder().text(), place.fileName())) return found;
    VyreStovraManager* const manager = VyreStovraManager::getInstance();
    // No local folder matched, so ask the server for a folder id instead. Only a project that is
    // already listed can be found this way.
    return manager ? GetCount(manager->lookUpFolderId(VyreFilename(u"$/" + document.withoutFirst().first()))) : nullptr;
}

// Returns the innermost project that contains `path`, or null. `pathOf` is the function that returns a project's path.
// Upper and lower case don't matter, because users may have typed either path.
static VyreProjectStore* findInnermostProject(const VyreProjectStoreArray& projects, const CString& path, auto pathOf) {
    const VyreFilename place(path);
    VyreProjectStore* innermost = nullptr;
    int length = 0;
    for (const auto& project : projects) {
        const VyreFilename folder = std::invoke(pathOf, *project);
        // The longest folder wins, whatever the order of the list: for a file in `C:\A\B`, the
        // project at `C:\A\B` is preferred to the one at `C:\A`. A project with an empty path is
        // skipped, because its length isn't above 0.
        if (folder.text().GetLength() <= length || !place.isBelow(folder)) continue;
        innermost = project.get();
        length = folder.text().GetLength();
    }
    return innermost;
}

VyreProjectStore* VyreProjectStoreCol::FindStoreOfFile(const CString& path) {
    return findInnermostProject(stores_, path, &VyreProjectStore::projectPath);
}

VyreProjectStore* VyreProjectStoreCol::FindStoreOfRelativePath(const CString& path) {
    return findInnermostProject(stores_, path, &VyreProjectStore::relativeProjectPath);
}

VyreFilename& VyreProjectStoreCol::GetProjectPathOfFile(VyreFilename& projectPath, const CString& path) {
    const VyreProjectStore* const project = FindStoreOfFile(path);
    return projectPath = project ? VyreFilename(project->GetProjectPath()) : VyreFilename();
}

VyreProjectStore* VyreProjectStoreCol::FindStoreOfItem(const CString& sharedObject, std::int64_t itemId,
                                                       CString* sourceDrawing) {
    // Reading the list deletes the extensions of listed projects, which the caller may be using. So read it only if it
    // is empty.
    if (!isRead_ && stores_.IsEmpty() && remainingReadAttempts != ReadAttempts::None) {
        // Use up the single attempt before the read, so that a read that throws counts too.
        if (remainingReadAttempts == ReadAttempts::One) remainingReadAttempts = ReadAttempts::None;
        Refresh(false);
    }
    for (VyreProjectStore* project : stores_.items()) {
        VyrePseShareObjectBase* const shared = project->FindSharedObjectByName(sharedObject);
        if (!shared) continue;
        for (const auto& item : shared->GetItems()) {
            if (item->file.masterFileId != itemId) continue;
            if (sourceDrawing) *sourceDrawing = item->file.sourceDrawing;
            return project;
        }
    }
    return nullptr;
}

// Goes through the projects' indexes and compares paths exactly, including case, so pass the path
// as the items spell it. An empty list isn't read first.
VyreProjectStore* VyreProjectStoreCol::FindStoreOfItemPath(const CString& sourceDrawing) {
    for (VyreProjectStore* project : stores_.items())
        for (const auto& [name, shared] : project->BuildItemNameIndex())
            for (const auto& item : shared->GetItems())
                if (item->file.sourceDrawing == sourceDrawing) return project;
    return nullptr;
}

// --- all projects ---

void VyreProjectStoreCol::GetProjectDetails(std::vector<StovraProjectEntry>& entries) const {
    for (const auto& project : stores_) entries.push_back(project->GetEntry());
}

void VyreProjectStoreCol::GetProjectPaths(std::vector<VyreFilename>& paths, bool) const {
    for (const auto& project : stores_) paths.emplace_back(project->GetProjectPath());
}

VyreProjectStoreExtension* VyreProjectStoreCol::GetExtension(const CString& relativePath,
                                                             const CRuntimeClass* extensionClass) {
    return VyreProjectStore::GetExtensionOfProject(relativePath, extensionClass);
}

VyreProjectStoreExtension* VyreProjectStoreCol::GetExtensionByName(const CString& relativePath,
                                                                   const CString& className) {
    for (const CRuntimeClass* extensionClass : VyreProjectStoreExtension::extensionClasses())
        if (className == extensionClass->name) return GetExtension(relativePath, extensionClass);
    return nullptr;
}

std::int64_t VyreProjectStoreCol::GetStoreId(const CString& folder, const CString& name) {
    const VyreProjectStore* const project = FindStore(folder, name);
    return project ? project->GetId() : -1;
}

// `id` is a project's id, not a position in the list. The next `Refresh` passes it to the manager
// when it asks for the ids to read.
void VyreProjectStoreCol::SetCurrentIndex(std::int64_t id) {
    current_ = id;
    if (!IsIndexUsed(id)) usedIds_.push_back(id);
    if (const VyreStovraManager* const manager = VyreStovraManager::getInstance())
        manager->notifyCurrentProject(current_, usedIds_);
}

bool VyreProjectStoreCol::IsIndexUsed(std::int64_t id) const {
    return std::ranges::find(usedIds_, id) != usedIds_.end();
}
