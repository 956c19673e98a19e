// Folders that are made on the server.

#include "docmanagement/DocumentUtilities.h"
#include "docmanagement/StovraNames.h"
#include "docmanagement/VyreStovraManager.h"
#include "docmanagement/WorkingFolder.h"

StovraFolderRecord& VyreStovraManager::createFolder(StovraFolderRecord& record, std::int64_t parentId,
                                                    const VyreFilename& name) const {
    record = {};
    answering(false, false, [&] {
        record = VyreStovraInterface::createFolder(name.text(), parentId, false);
        return record.id >= 0 &&
               setFileProperties(getLocalPath(record.path), StovraProperties{{stovraVisibility, u"True"}});
    });
    return record;
}

// The last one of that name; -1 when there is none.
static std::int64_t findChildFolder(std::int64_t parentId, const CString& name) {
    std::int64_t id = -1;
    for (const StovraFolderRecord& folder : VyreStovraInterface::getSubFolders(parentId, false))
        if (name.CollateNoCase(folder.name) == 0) id = folder.id;
    return id;
}

std::int64_t VyreStovraManager::getOrCreateChildFolder(std::int64_t, std::int64_t parentId,
                                                       const VyreFilename& name) const {
    if (name.isEmpty()) return parentId;
    std::int64_t id = findChildFolder(parentId, name.text());
    StovraFolderRecord made;
    if (id < 0) id = createFolder(made, parentId, name).id;
    if (id < 0) id = findChildFolder(parentId, name.text());  // a colleague was faster
    return id < 0 ? parentId : id;
}

bool VyreStovraManager::ensureFolderPath(const VyreFilename& path, std::int64_t& id, VyreFilename& failed) const {
    if (!isSlashDocumentPath(path.text())) return false;
    if (getFolderId(path, id)) return true;

    id = VyreStovraInterface::getRootFolder().id;
    std::vector<VyreFilename> names;
    splitStovraPath(path, names);
    CString above = u"$";
    for (const VyreFilename& name : names) {
        above += u'/' + name.text();
        std::int64_t folderId = -1;
        if (!getFolderId(VyreFilename(above), folderId))
            folderId = VyreStovraInterface::createFolder(name.text(), id, false).id;
        if (folderId == -1) getFolderId(VyreFilename(above), folderId);  // a colleague was faster
        id = folderId;
        if (id != -1) continue;
        failed = VyreFilename(above);
        return false;
    }
    return true;
}

std::int64_t VyreStovraManager::getOrCreateFolderPath(std::int64_t baseId, const VyreFilename& path,
                                                      StovraEntityCache* made) const {
    StovraFolderRecord base;
    if (!getFolderRecord(baseId, base)) return baseId;
    std::vector<CString> names = path.normalised().split();
    CString above;
    if (!names.empty() && names.front() == u"$") {
        const VyreFilename basePath{TextView(base.path)};
        if (!path.isBelow(basePath)) return baseId;
        names.erase(names.begin(), names.begin() + basePath.split().size());
        above = base.path;
    }

    std::int64_t id = baseId;
    for (const CString& name : names) {
        id = getOrCreateChildFolder(0, id, VyreFilename(name));
        above += u'/' + name;
        if (made) ((*made)[VyreFilename(above)] = {}).id = id;
    }
    return id;
}

// What a try that failed half-way has left: an empty folder that isn't marked as a project.
static StovraFolderRecord findUnfinishedProject(const VyreStovraManager& manager, const CString& path) {
    const StovraFolderRecord found = VyreStovraInterface::getFolderByPath(path);
    StovraFolders folders;
    StovraEntities files;
    VyreProjectInfo::VyreProjectDetail detail;
    const bool isUnfinished = found.id >= 0 && manager.getFolderContents(found.id, folders, files) && folders.empty() &&
                              files.empty() && !manager.getProjectDetail(found.id, path, detail);
    return isUnfinished ? found : StovraFolderRecord();
}

Quarn::ErrorStatus VyreStovraManager::createProjectFolder(const CString& name, const CString& description,
                                                          const VyreFilename& parent, std::int64_t& id) const {
    return answering(Quarn::eDelDoesNotExist, Quarn::eInvalidInput, [&] {
        const bool isInRoot = parent.isSamePath(anyWorkingFolder());
        const StovraFolderRecord folder = isInRoot ? VyreStovraInterface::getRootFolder()
                                                   : VyreStovraInterface::getFolderByPath(getStovraPath(parent).text());
        if (folder.id < 0) return Quarn::eDelDoesNotExist;
        StovraFolderRecord made = VyreStovraInterface::createFolder(name, folder.id, false);
        if (made.id < 0) made = findUnfinishedProject(*this, CString(TextView(folder.path)) + u'/' + name);
        if (made.id < 0) return Quarn::eDelDoesNotExist;
        id = made.id;
        const bool isDescribed = setDescriptionProperties(VyreFilename(parent).append(name), description);
        return isDescribed ? Quarn::eOk : Quarn::eCreateFailed;
    });
}

bool VyreStovraManager::createProjectFolders(const CString& description, StovraFolders& folders) const {
    const StovraProperties properties = {
        {stovraFormat, u"2"}, {stovraVisibility, u"True"}, {stovraTypeTag, stovraFolderKinds[0].typeTag}};
    return stovraSlots.createFolderWithPropertiesSlot.orElse(false, description, properties, folders, {}) &&
           !folders.empty();
}
