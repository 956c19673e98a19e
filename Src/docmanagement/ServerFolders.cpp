// The functions of VyreStovraManager that create folders on the server.

#include "docmanagement/DocumentUtilities.h"
#include "docmanagement/StovraNames.h"
#include "docmanagement/VyreStovraManager.h"
#include "docmanagement/WorkingFolder.h"

StovraFolderRecord& VyreStovraManager::createFolder(StovraFolderRecord& record, std::int64_t parentId,
                                                    const VyreFilename& name) const {
    record = {};
    resultOrStovraFailure(false, false, [&] {
        record = VyreStovraInterface::createFolder(name.text(), parentId, false);
        return record.id >= 0 &&
               setFileProperties(getLocalPath(record.path), StovraProperties{{stovraVisibility, u"True"}});
    });
    return record;
}

std::int64_t VyreStovraManager::getOrCreateChildFolder(std::int64_t, std::int64_t parentId,
                                                       const VyreFilename& name) const {
    const StovraFolders folders = VyreStovraInterface::getSubFolders(parentId, false);
    if (name.isEmpty()) return parentId;
    for (auto folder = folders.rbegin(); folder != folders.rend(); ++folder)
        if (name.text().CollateNoCase(folder->name) == 0) return folder->id;
    StovraFolderRecord made;
    createFolder(made, parentId, name);
    return made.id >= 0 ? made.id : parentId;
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

Quarn::ErrorStatus VyreStovraManager::createProjectFolder(const CString& name, const CString& description,
                                                          const VyreFilename& parent, std::int64_t& id) const {
    return resultOrStovraFailure(Quarn::eDelDoesNotExist, Quarn::eInvalidInput, [&] {
        const bool isInRoot = parent.isSamePath(workingFolderOrDefault());
        const StovraFolderRecord folder =
            isInRoot ? VyreStovraInterface::getRootFolder()
                     : VyreStovraInterface::getFolderByPath(getStovraPath(parent).normalised().text());
        const StovraFolderRecord made = VyreStovraInterface::createFolder(name, folder.id, false);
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
