// The functions of VyreStovraManager for whole projects, on the server and in the working folder.

#include "docmanagement/DocumentUtilities.h"
#include "docmanagement/InteractionFlagsScope.h"
#include "docmanagement/StovraNames.h"
#include "docmanagement/StovraProjects.h"
#include "machine/Files.h"
#include "projects/base/VyreDataShortcutKey.h"

Quarn::ErrorStatus VyreStovraManager::createProjectOnServer(const CString& name, const CString& description,
                                                            const VyreFilename& localFolder, std::int64_t& id,
                                                            bool mirrorLocalFolders, bool quiet) const {
    return resultOrStovraFailure(Quarn::eDelDoesNotExist, Quarn::eInvalidInput, [&] {
        const VyreFilename folder = localFolder.normalised();
        // The project's subfolders are found on the server by their local paths, so the local folder must have the
        // project's name.
        if (folder.last().CompareNoCase(name) != 0) return Quarn::eInvalidInput;
        if (const auto status = createProjectFolder(name, description, folder.folder(), id)) return status;

        VyreFilename folders[std::size(stovraFolderKinds)] = {folder};
        for (const int kind : stovraFolderOrder) {
            folders[kind] = VyreFilename(folders[stovraFolderKinds[kind].parent]).append(getProjectFolderName(kind));
            // Folder 1 contains the project's data. Users don't need to see it.
            setTypeTagProperties(folders[kind], stovraFolderKinds[kind].typeTag, kind == 1, false);
        }
        if (!mirrorLocalFolders) return Quarn::eOk;

        for (const CString& below : walkFolders(folder)) getOrCreateFolderPath(id, getStovraPath(below), nullptr);
        if (!quiet) callSlot4815(localFolder, true);
        return Quarn::eOk;
    });
}

Quarn::ErrorStatus VyreStovraManager::deleteLocalProjectData(const CString& localFolder, const std::int64_t* folderId) {
    if (localFolder.IsEmpty()) return Quarn::eInvalidInput;  // "" would mean the drive's root folder
    const InteractionFlagsScope quiet(*this);
    return resultOrStovraFailure(Quarn::eInvalidInput, Quarn::eInvalidInput, [&] {
        const bool getsNewFiles = folderId && *folderId >= 0;
        // If the user isn't logged in, the files can't be replaced.
        if (getsNewFiles && !stovraSlots.isLoggedInSlot.orElse(true)) return Quarn::eInvalidInput;
        for (const char16_t* name : {u"\\PointsGeometry.mdb", u"\\PointsStatus.mdb", u"\\PointsGeometry.db",
                                     u"\\PointsStatus.db", u"\\project.xml"})
            moveToRecycleBin(localFolder + name);
        if (getsNewFiles) VyreStovraInterface::getLatestFolder(*folderId);
        return Quarn::eOk;
    });
}

Quarn::ErrorStatus VyreStovraManager::updateProjectDescription(std::int64_t projectId,
                                                               const CString& description) const {
    return resultOrStovraFailure(Quarn::eCreateFailed, Quarn::eOk, [&] {
        StovraProject* const project = stovraProjects() ? stovraProjects()->projectWithId(projectId) : nullptr;
        VyreProjectInfo::VyreProjectDetail detail;
        if (project && getProjectDetail(projectId, project->projectPath().text(), detail) &&
            detail.description.Collate(description) != 0)
            project->updateDescription(description);
        return Quarn::eOk;
    });
}

bool VyreStovraManager::collectProjectFiles(const VyreFilename& project,
                                            std::vector<VyreProjectFileProperties>& files) const {
    std::vector<StovraFolderEntry> entries;
    if (!findEntriesUnderPath(project, entries)) return false;
    for (const StovraFolderEntry& entry : entries) {
        VyreProjectFileProperties& file = files.emplace_back();
        file.name = entry.path.text();
        file.objectName = splitShortcutPath(file.name).name;
        for (const auto& [name, value] : entry.properties) {
            const auto isNamed = [&](const char16_t* other) { return name.CompareNoCase(other) == 0; };
            if (isNamed(stovraInternalId)) file.internalId = value;
            if (isNamed(stovraTypeTag)) file.typeTag = value;
            if (isNamed(stovraDescription)) file.description = value;
            if (isNamed(stovraSourceDrawing)) file.sourceDrawing = getLocalPath(value).text();
            if (isNamed(stovraParentXmlFile)) file.parentXmlFile = getLocalPath(value).text();
            if (isNamed(stovraVisable)) file.visible = value.CompareNoCase(u"true") == 0;
            if (const char16_t* digits = value; isNamed(stovraObjectHandle)) file.handleLow = parseHexNumber(digits);
        }
        for (const VyreFilename& dependent : entry.fileNames)
            file.dependentFiles.push_back(getLocalPath(dependent).text());
    }
    return true;
}
