/*
 * Creates the one shared manager, ends its life and keeps its caches of folder kinds, file records
 * and folder entries. The two path caches are sorted, so everything under a folder forms one
 * unbroken run that can be located with `lower_bound` and then copied or erased. The release
 * functions first erase such runs and then hand the paths and the cache to the add-in. Objects
 * that could not be opened for deletion wait in a list for the next attempt.
 */
#include <algorithm>
#include <array>
#include <memory>
#include <ranges>

#include "dbobject/VyreDbEntity.h"
#include "docmanagement/StovraProjects.h"
#include "docmanagement/VyreStovraManager.h"
#include "docmanagement/WorkingFolder.h"

namespace {

// Destroyed when this module is unloaded. The add-in may already be unloaded by then, so the manager must not call it.
struct Instance {
    ~Instance() {
        // This body runs before the member `manager` is destroyed. The manager's destructor calls
        // `disconnect`, which returns at once when the manager is not connected and so does not
        // reach the add-in.
        if (manager) manager->setConnected(false);
    }
    std::unique_ptr<VyreStovraManager> manager;
};
Instance instance;

// Returns the entries of a sorted cache that begin at `first` and whose keys pass the test `belongs`.
template <class Cache>
auto entriesFrom(Cache& cache, auto first, const auto& belongs) {
    // The run ends at the first key that fails the test. Matching keys must therefore lie next to
    // each other in the cache's order, and `first` must be the first of them.
    const auto isOther = [&](const auto& entry) { return !belongs(entry.first); };
    return std::ranges::subrange(first, std::find_if(first, cache.end(), isOther));
}

auto entriesBelow(auto& folders, const VyreFilename& path) {
    return entriesFrom(folders, folders.lower_bound(FolderOrder::Start{path}),
                       [&](const VyreFilename& folder) { return folder.isBelow(path); });
}

// Returns the files whose paths begin with `start`.
auto entriesWithStart(auto& files, const VyreFilename& start) {
    return entriesFrom(files, files.lower_bound(start),
                       [&](const VyreFilename& file) { return file.text().View().starts_with(start); });
}

}  // namespace

bool VyreStovraManager::optionFlagA_ = false, VyreStovraManager::optionFlagB_ = false;

// Returns null if the add-in is not present or if the constructor failed, so callers must test the
// pointer.
VyreStovraManager* VyreStovraManager::getInstance() {
    if (!isAddInPresent()) return nullptr;
    if (!instance.manager) try {
            instance.manager = std::make_unique<VyreStovraManager>();
        } catch (const VyreEllipsis&) {
            // The next call will try again.
        }
    return instance.manager.get();
}

VyreStovraManager::VyreStovraManager() {
    ensureProjectManagementFolder();
}

VyreStovraManager::~VyreStovraManager() {
    try {
        disconnect();
    } catch (...) {
        // The manager must be destroyed even if the add-in fails.
    }
    // Another module may delete the shared manager. The next call of `getInstance` then creates a new one.
    if (instance.manager.get() == this) instance.manager.release();
}

// --- folders by kind ---

bool VyreStovraManager::getFolderKindEntry(const VyreFilename& project, int kind, std::int64_t& id,
                                           VyreFilename& name) const {
    const auto found = folderKinds_.find(project);
    if (found == folderKinds_.end() || kind < 0 || kind >= std::ssize(found->second)) return false;
    const StovraKindFolder& entry = found->second[kind];
    // A negative id marks a kind without a stored folder. An entry can also have an id but no
    // name; then the caller's `name` is kept, so it can hold a default.
    if (entry.id < 0) return false;
    if (!entry.name.isEmpty()) name = entry.name;
    id = entry.id;
    return true;
}

bool VyreStovraManager::setFolderKindEntry(const VyreFilename& project, int kind, std::int64_t id,
                                           const VyreFilename& name) {
    // Checked before `folderKinds_[project]`, because that expression creates an entry for an
    // unknown project. A bad `kind` thus leaves no empty entry behind.
    if (kind < 0 || kind >= std::ssize(StovraKindFolders())) return false;
    folderKinds_[project][kind] = {name, id};
    return true;
}

void VyreStovraManager::forgetProjectStores(const std::vector<const StovraProject*>& projects) {
    for (const StovraProject* project : projects) folderKinds_.erase(project->projectPath());
}

// --- caches that the add-in fills ---

bool VyreStovraManager::getCachedEntityRecord(const VyreFilename& path, StovraEntityRecord& record) const {
    const auto found = entityRecords_.find(path);
    if (found == entityRecords_.end()) return false;
    record = found->second;
    return true;
}

void VyreStovraManager::mergeEntityRecords(const StovraEntityCache& records) {
    // A new record replaces the cached one with the same path; cached records for other paths
    // stay.
    for (const auto& [path, record] : records) entityRecords_.insert_or_assign(path, record);
}

// True means that at least one folder at this place is cached, even if it has no entries. The
// entries are appended to the caller's list.
bool VyreStovraManager::findEntriesUnderPath(const VyreFilename& path, std::vector<StovraFolderEntry>& entries) const {
    bool isFound = false;
    for (const auto& [folder, ofFolder] : entriesBelow(folderEntries_, path)) {
        isFound = true;
        entries.insert(entries.end(), ofFolder.begin(), ofFolder.end());
    }
    return isFound;
}

bool VyreStovraManager::removeCachedFileEntry(const VyreFilename& path) {
    const auto folder = folderEntries_.find(path.folder());
    if (folder == folderEntries_.end()) return false;
    std::vector<StovraFolderEntry>& entries = folder->second;
    const auto found = std::ranges::find_if(
        entries, [&](const StovraFolderEntry& entry) { return entry.path.text().CollateNoCase(path) == 0; });
    if (found != entries.end()) entries.erase(found);
    // True tells that the folder is cached, whether or not the file was among its entries.
    return true;
}

std::int64_t VyreStovraManager::callSlot4822(const StovraPaths& paths) {
    return stovraSlots.loadEntityRecordsSlot.orElse(0, paths, entityRecords_);
}

std::int64_t VyreStovraManager::callSlot4830(const StovraPaths& paths) {
    return stovraSlots.releaseFoldersSlot.orElse(0, paths, folderEntries_);
}

void VyreStovraManager::releaseFiles(bool release, bool selectedOnly, const std::vector<VyreFilename>& paths) {
    if (!release) return;
    // Without `selectedOnly` the whole cache is emptied and the loop finds nothing more to erase,
    // but `paths` still goes to the add-in below.
    if (!selectedOnly) entityRecords_.clear();
    for (const VyreFilename& path : paths) {
        entityRecords_.erase(path);
        // The path itself was erased above as a file; this erases what lies under it as a folder.
        // The trailing backslash keeps similar names apart: "C:\A" covers "C:\A\x" but not
        // "C:\AB\x".
        const auto files = entriesWithStart(entityRecords_, VyreFilename(path).ensureTrailingBackslash());
        entityRecords_.erase(files.begin(), files.end());
    }
    // Must come after the erasing, because the slot receives the cache itself and records that it
    // adds would otherwise be erased again.
    callSlot4822(paths);
}

void VyreStovraManager::releaseFolders(bool release, bool selectedOnly, const std::vector<VyreFilename>& paths) {
    if (!release) return;
    if (!selectedOnly) folderEntries_.clear();
    for (const VyreFilename& path : paths) {
        const auto folders = entriesBelow(folderEntries_, path);
        folderEntries_.erase(folders.begin(), folders.end());
    }
    callSlot4830(paths);
}

void VyreStovraManager::releaseAll(const std::vector<VyreFilename>& paths, bool files, bool folders,
                                   bool selectedOnly) {
    releaseFiles(files, selectedOnly, paths);
    releaseFolders(folders, selectedOnly, paths);
}

// --- pending deletions ---

void VyreStovraManager::erasePendingObjects() {
    // `exchange` empties the member before the loop starts. Ids that are put back during the loop
    // go into the new list, so they are not visited again in this pass and the loop ends.
    for (const OxDbObjectId id : std::exchange(pendingDeletions_, {})) {
        VyreDbEntity* entity = nullptr;
        // A result other than zero means that the object could not be opened. Ids of objects that
        // are already erased are dropped from the list.
        if (VyreDbEntity::openObject(entity, id, OxDb::kForWrite)) {
            if (!id.isErased()) pendingDeletions_.push_back(id);  // it may be in use, so try again later
            continue;
        }
        entity->erase();
        entity->close();
    }
}
