#include <algorithm>
#include <array>
#include <memory>
#include <ranges>

#include "dbobject/VyreDbEntity.h"
#include "docmanagement/StovraProjects.h"
#include "docmanagement/VyreStovraManager.h"
#include "docmanagement/WorkingFolder.h"

namespace {

// Lives until the module goes. The add-in may be gone by then, so it isn't asked for anything.
struct Instance {
    ~Instance() {
        if (manager) manager->setConnected(false);
    }
    std::unique_ptr<VyreStovraManager> manager;
};
Instance instance;

// What a cache keeps from `first` on, as long as it belongs there.
template <class Cache>
auto entriesFrom(Cache& cache, auto first, const auto& belongs) {
    const auto isOther = [&](const auto& entry) { return !belongs(entry.first); };
    return std::ranges::subrange(first, std::find_if(first, cache.end(), isOther));
}

auto entriesBelow(auto& folders, const VyreFilename& path) {
    return entriesFrom(folders, folders.lower_bound(FolderOrder::Start{path}),
                       [&](const VyreFilename& folder) { return folder.isBelow(path); });
}

// Of files whose paths begin with that text.
auto entriesWithStart(auto& files, const VyreFilename& start) {
    return entriesFrom(files, files.lower_bound(start),
                       [&](const VyreFilename& file) { return file.text().View().starts_with(start); });
}

}  // namespace

bool VyreStovraManager::optionFlagA_ = false, VyreStovraManager::optionFlagB_ = false;

VyreStovraManager* VyreStovraManager::getInstance() {
    if (!isAddInPresent()) return nullptr;
    if (!instance.manager) try {
            instance.manager = std::make_unique<VyreStovraManager>();
        } catch (const VyreEllipsis&) {
            // The next caller tries again.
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
        // Whatever the add-in has to say, the manager goes.
    }
    // Somebody else may free the one of the process; the next caller gets a new one then.
    if (instance.manager.get() == this) instance.manager.release();
}

// --- folders by kind ---

bool VyreStovraManager::getFolderKindEntry(const VyreFilename& project, int kind, std::int64_t& id,
                                           VyreFilename& name) const {
    const auto found = folderKinds_.find(project);
    if (found == folderKinds_.end() || kind < 0 || kind >= std::ssize(found->second)) return false;
    const StovraKindFolder& entry = found->second[kind];
    if (entry.id < 0) return false;
    if (!entry.name.isEmpty()) name = entry.name;
    id = entry.id;
    return true;
}

bool VyreStovraManager::setFolderKindEntry(const VyreFilename& project, int kind, std::int64_t id,
                                           const VyreFilename& name) {
    if (kind < 0 || kind >= std::ssize(StovraKindFolders())) return false;
    folderKinds_[project][kind] = {name, id};
    return true;
}

void VyreStovraManager::forgetProjectStores(const std::vector<const StovraProject*>& projects) {
    for (const StovraProject* project : projects) folderKinds_.erase(project->projectPath());
}

// --- what the add-in has reported ---

bool VyreStovraManager::getCachedEntityRecord(const VyreFilename& path, StovraEntityRecord& record) const {
    const auto found = entityRecords_.find(path);
    if (found == entityRecords_.end()) return false;
    record = found->second;
    return true;
}

void VyreStovraManager::mergeEntityRecords(const StovraEntityCache& records) {
    for (const auto& [path, record] : records) entityRecords_.insert_or_assign(path, record);
}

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
    if (!selectedOnly) entityRecords_.clear();
    for (const VyreFilename& path : paths) {
        const auto files = entriesWithStart(entityRecords_, path);
        entityRecords_.erase(files.begin(), files.end());
    }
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

// --- objects that wait for their end ---

void VyreStovraManager::erasePendingObjects() {
    for (const OxDbObjectId id : pendingDeletions_) {
        VyreDbEntity* entity = nullptr;
        if (VyreDbEntity::openObject(entity, id, OxDb::kForWrite)) continue;
        entity->erase();
        entity->close();
    }
}
