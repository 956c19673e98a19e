// The functions of VyreStovraManager that send files to the server, or get files from it.

#include <algorithm>

#include "docmanagement/DocumentUtilities.h"
#include "docmanagement/InteractionFlagsScope.h"
#include "docmanagement/WorkingFolder.h"

namespace {

// Adds an item to the list. If the list already has an item for the master file, only the id of that item is changed.
void addAssociation(StovraAssociationItems& items, std::int64_t masterFileId, std::int64_t id,
                    const VyreFilename& path) {
    const auto found = std::ranges::find(items, masterFileId, &VyreStovraAssociationItem::masterFileId);
    if (found == items.end())
        items.push_back({masterFileId, id, path, {}});
    else
        found->id = id, found->text = {};
}

StovraAssociationItems itemsOf(const VyreStovraAssociationItem& associated) {
    StovraAssociationItems items;
    if (associated.id != -1) addAssociation(items, associated.masterFileId, associated.id, associated.path);
    return items;
}

// Calls the add-in's follow-up function after a file was sent. If that function throws VyreProxy::Exception, the file
// has been sent all the same, so the exception is ignored.
void followUp(const StovraEntityRecord& file) {
    try {
        VyreStovraInterface::callSlot4879(file.id, file.name);
    } catch (const VyreProxy::Exception&) {
    }
}

// Returns whether the server has accepted a file. If it hasn't, the record that it returns has no id.
bool isAccepted(const StovraEntityRecord& sent) {
    return sent.id >= 1;
}

// Must be called after a file was sent: returns the file's record to the caller, and notifies the add-in that the local
// file has been stored.
void reportStoredFile(StovraEntityRecord& record, const StovraEntityRecord& sent, const VyreFilename& localPath) {
    record = sent;
    stovraSlots.fileStoredSlot.orElse(0, localPath.text());
}

const StovraEntityRecord* findNamed(const StovraEntities& files, const CString& name) {
    const auto found =
        std::ranges::find_if(files, [&](const StovraEntityRecord& file) { return name.CompareNoCase(file.name) == 0; });
    return found == files.end() ? nullptr : &*found;
}

}  // namespace

// --- sending files ---

Quarn::ErrorStatus VyreStovraManager::addFile(std::int64_t folderId, const VyreFilename& localPath,
                                              const CString& comment, StovraEntityRecord& record, bool flagA,
                                              std::int32_t number, bool isFollowedUp) const {
    if (!localPath.exists()) return Quarn::eFileNotFound;
    const StovraAssociationItems none;
    const StovraEntityRecord sent =
        VyreStovraInterface::addFile(folderId, localPath.text(), comment, &none, none, number, flagA);
    if (!isAccepted(sent)) return Quarn::eInvalidInput;
    if (isFollowedUp) followUp(sent);
    reportStoredFile(record, sent, localPath);
    return Quarn::eOk;
}

Quarn::ErrorStatus VyreStovraManager::addFile(std::int64_t folderId, const VyreFilename& localPath,
                                              const CString& comment, const StovraAssociationItems* extraList,
                                              StovraEntityRecord& record, bool flagA, std::int32_t number,
                                              bool isFollowedUp, const VyreStovraAssociationItem& associated) const {
    try {
        const StovraEntityRecord sent = VyreStovraInterface::addFile(folderId, localPath.text(), comment, extraList,
                                                                     itemsOf(associated), number, flagA);
        if (!isAccepted(sent)) return Quarn::eInvalidInput;
        if (isFollowedUp) followUp(sent);
        reportStoredFile(record, sent, localPath);
        return Quarn::eOk;
    } catch (...) {
        return Quarn::eInvalidInput;
    }
}

bool VyreStovraManager::checkInFile(std::int64_t folderId, const VyreFilename& localPath, const CString& comment,
                                    const StovraAssociationItems* extraList, bool flagA, StovraEntityRecord& record,
                                    bool flagB, std::int32_t number, bool isFollowedUp,
                                    const VyreStovraAssociationItem& associated) const {
    if (flagB) {
        // Several folders may contain files with this name. A local file in the working folder must only replace one in
        // the same folder on the server, or below it: the server keeps a project's points databases in a folder below.
        const VyreFilename path = getStovraPath(localPath);
        const StovraFolderRecord folder = VyreStovraInterface::callSlot4867(folderId);
        if (path.isBelow(VyreFilename(TextView(folder.path))) && !getFolderId(path.folder(), folderId)) return false;
    }
    // Search the folder itself before those below it.
    StovraEntities files = VyreStovraInterface::getFilesInFolder(folderId, false);
    const StovraEntityRecord* file = findNamed(files, localPath.last());
    if (!file && flagB) {
        files = VyreStovraInterface::getFilesInFolder(folderId, true);
        file = findNamed(files, localPath.last());
    }
    if (!file) return false;
    if (!file->flag1) callWithFileList(6, localPath, {});

    StovraAssociationItems items = itemsOf(associated);
    const auto lists = VyreStovraInterface::getAssociations(StovraIds{file->id}, 1, false, false);
    if (!lists.empty())
        for (const StovraAssociation& association : lists.front())
            if (const StovraEntityRecord& other = association.farEnd; association.kind == 1)
                addAssociation(items, other.masterFileId, other.id, VyreFilename(TextView(other.name)));

    try {
        const StovraEntityRecord sent = VyreStovraInterface::checkInFile(
            file->masterFileId, comment, flagA, localPath.text(), extraList, items, number, flagB, std::u16string());
        if (!isAccepted(sent)) return false;
        if (isFollowedUp) followUp(sent);
        reportStoredFile(record, sent, localPath);
        return true;
    } catch (const VyreProxy::Exception&) {
        return false;
    }
}

VyreStovraManager::AddStatus VyreStovraManager::addFileByPath(const VyreFilename& localPath,
                                                              const VyreFilename& documentPath,
                                                              StovraEntityRecord& record) const {
    if (!localPath.exists()) return noLocalFile;
    if (getEntityRecordByPath(documentPath, record)) return alreadyThere;

    // Document paths that this module has created may contain backslashes.
    CString folder = documentPath.folder().text();
    folder.Replace(u'\\', u'/');
    std::int64_t folderId = -1;
    VyreFilename failed;
    if (!ensureFolderPath(VyreFilename(folder), folderId, failed)) return noFolder;

    const StovraAssociationItems none;
    record = VyreStovraInterface::addFile(folderId, localPath.text(), std::u16string(), &none, none, 0, false);
    return record.id != -1 ? added : notAdded;
}

int VyreStovraManager::addFilesByPath(const std::map<VyreFilename, VyreFilename>& files, StovraEntityCache& records,
                                      std::map<VyreFilename, AddStatus>& statuses) const {
    int count = 0;
    for (const auto& [localPath, documentPath] : files) {
        StovraEntityRecord record;
        const AddStatus status = addFileByPath(localPath, documentPath, record);
        if (status == added || status == alreadyThere) {
            records[documentPath] = record;
            ++count;
        } else {
            statuses[localPath] = status;
        }
    }
    return count;
}

bool VyreStovraManager::runFileAction(const StovraFolderRecord& folder, const StovraEntityRecord& file,
                                      const CString& text, const void*, StovraEntityRecord& record) const {
    return resultOrStovraFailure(false, false, [&] {
        const std::int64_t masterFileId = file.masterFileId;  // both records may be the same object
        if (!callWithFileList(6, getLocalFilePath(folder.path, file.name), text)) return false;
        getEntityRecord(masterFileId, record);
        return true;
    });
}

// --- finding the record of a local file ---

bool VyreStovraManager::findLocalFileRecord(const CString& localPath, StovraEntityRecord& record,
                                            std::int64_t& folderId) {
    const VyreFilename path(localPath, 1);
    VyreFilename documentPath = path;  // left unchanged if the file isn't in the working folder
    makeRelativeProjectPath(workingFolderOrDefault(), localPath, documentPath, true);
    CString folderPath = documentPath.folder().normalised().removeTrailingBackslash().text();
    folderPath.Replace(u'\\', u'/');

    const InteractionFlagsScope quiet(*this);
    return resultOrStovraFailure(false, false, [&] {
        const std::int64_t id = VyreStovraInterface::getFolderByPath(folderPath).id;
        if (id < 0) return false;
        const StovraEntities files = VyreStovraInterface::getFilesInFolder(id, false);
        const StovraEntityRecord* const found = findNamed(files, path.fileName());
        if (!found) return false;
        record = *found;
        folderId = id;
        return true;
    });
}

bool VyreStovraManager::findLocalFileRecordInProject(const CString& projectPath, const CString& localPath,
                                                     StovraEntityRecord& record, std::int64_t& projectId,
                                                     std::int64_t& folderId) {
    projectId = lookUpFolderId(VyreFilename(projectPath));
    return projectId != -1 && findLocalFileRecord(localPath, record, folderId);
}

bool VyreStovraManager::getFile(const CString& localPath, StovraEntityRecord& record) {
    std::int64_t folderId = -1;
    return findLocalFileRecord(localPath, record, folderId);
}

// --- getting files ---

bool VyreStovraManager::getLatestFile(const VyreFilename& documentPath) {
    try {
        std::int64_t folderId = -1;
        StovraEntityRecord file;
        if (!getFolderId(documentPath.folder().normalised(), folderId) || !getEntityRecordByPath(documentPath, file))
            return false;
        const InteractionFlagsScope asksForFile(*this, {.first = false, .second = false, .latestFile = true});
        VyreStovraInterface::getLatestFile(file.masterFileId, folderId);
        return true;
    } catch (...) {
        return false;
    }
}
