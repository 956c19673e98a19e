// The functions of VyreStovraManager that look up folders and files on the server.

#include <algorithm>
#include <cstdlib>

#include "docmanagement/InteractionFlagsScope.h"
#include "docmanagement/StovraNames.h"

namespace {

// Returns the result of `work`, or false if `work` throws an exception, for example because there is no add-in.
template <class Work>
bool falseIfThrown(Work&& work) {
    try {
        return work();
    } catch (...) {
        // The exception may arrive after `work` has already assigned some of its outputs, so false
        // does not mean that the caller's variables are unchanged.
        return false;
    }
}

// Replaces the caller's list even when `found` is empty, so earlier entries do not survive a
// lookup without results. If the call that produces `found` throws, this function is never entered
// and the list stays as it was.
template <class List>
bool fill(List& list, List found) {
    list = std::move(found);
    return !list.empty();
}

// Leaves `record` untouched when nothing was found, so callers must test the result before they
// read the record.
template <class Record>
bool takeFirst(Record& record, const std::vector<Record>& found) {
    if (!found.empty()) record = found.front();
    return !found.empty();
}

// Compares names exactly, including case, and returns the id of the first definition that matches.
// The result -1 means that no definition has this name.
std::int64_t propertyId(std::u16string_view name) {
    for (const StovraPropertyDefinition& definition : VyreStovraInterface::getPropertyDefinitions())
        if (definition.text4 == name) return definition.id;
    return -1;
}

}  // namespace

// --- folders ---

bool VyreStovraManager::getFolderIds(const std::vector<VyreFilename>& paths, StovraIds& ids) const {
    StovraTexts texts;
    // The paths are normalised here, whereas the lookups of a single path below send the text as
    // it is.
    for (const VyreFilename& path : paths) texts.push_back(path.normalised().text());
    // Ids are appended to what the caller passed, and the result tells whether the whole list has
    // entries. It reflects this lookup alone only if the caller starts with an empty list.
    for (const StovraFolderRecord& folder : VyreStovraInterface::getFoldersByPaths(texts)) ids.push_back(folder.id);
    return !ids.empty();
}

// There are two ways to fail: no record comes back, and `id` keeps its old value, or a record with
// id -1 comes back, and `id` becomes -1.
bool VyreStovraManager::getFolderId(const VyreFilename& path, std::int64_t& id) const {
    StovraFolderRecord folder;
    if (!takeFirst(folder, VyreStovraInterface::getFoldersByPaths(StovraTexts{path.text()}))) return false;
    id = folder.id;
    return id != -1;
}

bool VyreStovraManager::getFolderRecordOfPath(const VyreFilename& path, StovraFolderRecord& record) const {
    return takeFirst(record, VyreStovraInterface::getFoldersByPaths(StovraTexts{path.text()})) && record.id != -1;
}

std::int64_t VyreStovraManager::lookUpFolderId(const VyreFilename& path) {
    if (!connected_) return -1;
    // Must stay alive until the lookup below has returned, so it is a named local variable and not
    // a temporary object.
    const InteractionFlagsScope quiet(*this);
    return resultOrStovraFailure<std::int64_t>(-1, -1,
                                               [&] { return VyreStovraInterface::getFolderByPath(path.text()).id; });
}

// True means only that the call did not throw. Unlike `getFolderRecordOfPath`, this does not
// compare the id of the returned record with -1.
bool VyreStovraManager::getFolderRecord(std::int64_t id, StovraFolderRecord& record) const {
    return falseIfThrown([&] {
        record = VyreStovraInterface::callSlot4867(id);
        return true;
    });
}

StovraFolders VyreStovraManager::getFoldersByIds(const StovraIds& ids) const {
    return stovraSlots.getFoldersByIdsSlot.orElse({}, ids);
}

bool VyreStovraManager::getSubFolders(std::int64_t folderId, StovraFolders& folders, bool recursive) const {
    // After an exception `folders` still holds what the caller passed, and the result is computed
    // from that content.
    falseIfThrown([&] { return fill(folders, VyreStovraInterface::getSubFolders(folderId, recursive)); });
    return !folders.empty();
}

bool VyreStovraManager::getFolderLists(std::int64_t folderId, std::vector<StovraFolders>& lists, bool recursive) const {
    return fill(lists, VyreStovraInterface::getFolderLists(folderId, recursive));
}

// A root folder without subfolders counts as success here and gives an empty list, while
// `getSubFolders` returns false for an empty list. False therefore means that the call threw an
// exception.
bool VyreStovraManager::getProjectFolders(StovraFolders& folders) const {
    return falseIfThrown([&] {
        folders = VyreStovraInterface::getSubFolders(rootFolderId_, false);
        return true;
    });
}

bool VyreStovraManager::getFolderContents(std::int64_t folderId, StovraFolders& folders, StovraEntities& files) const {
    return falseIfThrown([&] {
        // The files are assigned before the folders are requested. If the second request throws,
        // the result is false although `files` already has its new content.
        files = VyreStovraInterface::getFilesInFolder(folderId, true);
        folders = VyreStovraInterface::getSubFolders(folderId, false);
        return true;
    });
}

// --- files ---

bool VyreStovraManager::getEntityRecord(std::int64_t id, StovraEntityRecord& record) const {
    return falseIfThrown([&] {
        record = VyreStovraInterface::getEntityRecord(id);
        return true;
    });
}

bool VyreStovraManager::getEntityRecordByPath(const VyreFilename& path, StovraEntityRecord& record) const {
    return takeFirst(record, VyreStovraInterface::getEntitiesByPaths(StovraTexts{path.text()})) && record.id != -1;
}

// An empty `ids` succeeds without a server call and leaves `records` as it was. Otherwise all ids
// must be answered: 3 ids and 2 records give false, although `records` then holds those 2.
bool VyreStovraManager::getEntityRecordsByIds(StovraIds ids, StovraEntities& records) {
    return ids.empty() || falseIfThrown([&] {
               const InteractionFlagsScope quiet(*this);
               records = VyreStovraInterface::getEntitiesByIds(ids);
               return records.size() == ids.size();
           });
}

// Appends at most one record for each version list. Ids whose list is empty add nothing, so
// `records` can be shorter than `ids` and positions in the two lists need not correspond.
bool VyreStovraManager::getLatestVersions(StovraIds ids, StovraEntities& records) const {
    return ids.empty() || falseIfThrown([&] {
               for (const StovraEntities& versions : VyreStovraInterface::getVersionLists(ids)) {
                   if (versions.empty()) continue;
                   // A flagged last version is passed over in favour of the one before it,
                   // provided there is one. With 3 versions and a flagged last one, index 3 - 2 =
                   // 1 is taken; a single flagged version is still taken, at index 0.
                   const bool skipsLast = versions.size() > 1 && versions.back().flag1;
                   records.push_back(versions[versions.size() - (skipsLast ? 2 : 1)]);
               }
               return true;
           });
}

// Exceptions are not caught here, unlike in `getFolderContents`, so the caller has to handle them.
bool VyreStovraManager::getFilesInFolder(std::int64_t folderId, StovraEntities& records, bool recursive) const {
    return fill(records, VyreStovraInterface::getFilesInFolder(folderId, recursive));
}

bool VyreStovraManager::getEntityListsInFolder(std::int64_t folderId, std::vector<StovraEntities>& lists,
                                               bool flag) const {
    return fill(lists, VyreStovraInterface::getEntityListsInFolder(folderId, flag));
}

// Only a completely empty outer list gives `eFileNotFound`. If the server returns lists that are
// themselves empty, the result is `eOk`, so callers must still look into each list.
Quarn::ErrorStatus VyreStovraManager::findFilesByNames(const StovraTexts& names,
                                                       std::vector<StovraCandidates>& lists) const {
    return fill(lists, VyreStovraInterface::findFilesByNames(names)) ? Quarn::eOk : Quarn::eFileNotFound;
}

bool VyreStovraManager::findFileByName(std::int64_t folderId, const VyreFilename& name,
                                       StovraEntityRecord& record) const {
    // If there is no definition called "Name", the condition is sent with the property id -1; the
    // search is not skipped.
    const std::vector<StovraSearchCondition> conditions = {{.propertyId = propertyId(u"Name"), .text = name.text()}};
    std::int64_t unused = 0;
    return takeFirst(record, VyreStovraInterface::findFiles(StovraIds{folderId}, true, conditions, StovraIds(), false,
                                                            std::u16string(), unused));
}

bool VyreStovraManager::hasRequiredPropertyDefinitions() const {
    const auto isRequired = [](const StovraPropertyDefinition& definition) {
        return std::ranges::any_of(std::array{stovraTypeTag, stovraInternalId, stovraObjectHandle},
                                   [&](TextView name) { return compareTextNoCase(definition.text4, name) == 0; });
    };
    // Counts matching definitions, not distinct names, so the test relies on each of the three
    // names being defined once. A fourth match, such as the same name in other letter case, makes
    // the result false.
    return resultOrEllipsisFailure(
        false, [&] { return std::ranges::count_if(VyreStovraInterface::getPropertyDefinitions(), isRequired) == 3; });
}

// --- associations ---

bool VyreStovraManager::getAssociatedValue(std::int64_t fileId, std::int64_t otherId, std::int64_t& value) const {
    // The first association whose far end has the id `otherId` decides the result. Without a match
    // `value` is not changed.
    for (const auto& associations : VyreStovraInterface::getAssociations(StovraIds{fileId}, 1, false, true))
        for (const StovraAssociation& association : associations)
            if (association.farEnd.id == otherId) {
                value = association.farEnd.value7;
                return true;
            }
    return false;
}

void VyreStovraManager::filterUnassociatedIds(std::int64_t fileId, const StovraIds& ids,
                                              StovraIds& unassociated) const {
    if (ids.empty()) return;
    StovraIds asked;
    // The server is asked with absolute values because `ids` may contain negative ids. The caller
    // gets the ids back with their original sign.
    for (const std::int64_t id : ids) asked.push_back(std::abs(id));

    std::size_t index = 0;
    for (const auto& associations : VyreStovraInterface::getAssociations(asked, 1, true, true)) {
        // Relies on the server returning one list per requested id, in the same order. For `ids`
        // {-5, 8} the server is asked for {5, 8}, and if the first list has no match, -5 is
        // reported. More lists than ids would make `at` throw.
        const std::int64_t id = ids.at(index++);
        const bool isAssociated = std::ranges::any_of(associations, [&](const StovraAssociation& association) {
            // The file can be at either end of an association, so both ends are compared.
            return association.nearEnd.masterFileId == fileId || association.farEnd.masterFileId == fileId;
        });
        if (!isAssociated) unassociated.push_back(id);
    }
}
