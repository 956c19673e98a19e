#include "docmanagement/ProjectFileTableCheck.h"

#include <algorithm>

#include "attributes/GeneralAttributes.h"
#include "database/OxDbDatabase.h"
#include "dbobject/VyreDbEntity.h"
#include "docmanagement/InteractionFlagsScope.h"
#include "docmanagement/StovraProjects.h"
#include "docmanagement/WorkingFolder.h"

namespace {

using File = VyreProjectFileProperties;

bool updateFromObject(File& file, const OxDbDatabase& drawing, std::int32_t status) {
    OxDbObjectId id;
    VyreDbEntity* entity = nullptr;
    if (drawing.getOxDbObjectId(id, false, OxDbHandle(file.handleLow, file.handleHigh)) ||
        VyreDbEntity::openObject(entity, id, OxDb::kForRead))
        return false;
    file.status = status;
    const CString name = entity->getAtom(kGeneralName).name(true);
    if (name.CollateNoCase(file.objectName) != 0) file.objectName = name;
    entity->close();
    return true;
}

// Returns the local path of the drawing with this id, or an empty string if the server doesn't know the drawing.
CString findDrawing(VyreStovraManager& manager, std::int64_t masterFileId, const std::vector<StovraCandidates>& lists) {
    for (const StovraCandidates& candidates : lists)
        for (const auto& [record, path] : candidates)
            if (record.masterFileId == masterFileId) return VyreStovraManager::getLocalPath(path).text();

    const StovraFolders folders = [&] {
        const InteractionFlagsScope quiet(manager);
        return VyreStovraInterface::queryById(masterFileId);
    }();
    StovraEntityRecord record;
    if (folders.empty() || !manager.getEntityRecord(masterFileId, record)) return {};
    return manager.getLocalFilePath(folders.front().path, record.name).text();
}

bool updateFromServerPath(File& file, const CString& drawing) {
    if (drawing.IsEmpty()) return false;
    file.sourceDrawing = drawing;
    file.internalId = drawing + u':' + file.objectName;
    return true;
}

}  // namespace

void checkProjectFiles(std::vector<File>& files, VyreStovraManager& manager, OxDbDatabase* drawing,
                       std::int64_t drawingFileId, std::int32_t status, const std::vector<File>& records) {
    const VyreFilename workingFolder = workingFolderOrDefault();
    StovraTexts names;
    for (const File& file : files) names.push_back(VyreFilename(file.sourceDrawing).fileName());
    const std::vector<StovraCandidates> lists = VyreStovraInterface::findFilesByNames(names);

    for (File& file : files) {
        const bool isKnown = file.masterFileId == drawingFileId
                                 ? updateFromObject(file, *drawing, status)
                                 : updateFromServerPath(file, findDrawing(manager, file.masterFileId, lists));
        if (!isKnown) file.masterFileId = -1;
        for (CString* const path : {&file.sourceDrawing, &file.internalId})
            *path = replaceWorkingFolderByDollar(*path, workingFolder);
    }

    for (const File& record : records) {
        const auto same = std::ranges::find_if(files, [&](const File& file) {
            return file.handleLow == record.handleLow && file.handleHigh == record.handleHigh &&
                   file.masterFileId == record.masterFileId;
        });
        if (same != files.end())
            *same = record;
        else
            files.push_back(record);
    }
}

Quarn::ErrorStatus VyreStovraManager::checkProjectFileTable(OxDbDatabase* drawing, std::int64_t projectId,
                                                            std::int64_t drawingFileId, std::int32_t status,
                                                            const std::vector<VyreProjectFileProperties>& records) {
    return resultOrStovraFailure(Quarn::eCreateFailed, Quarn::eOk, [&] {
        const StovraProject* const project = stovraProjects() ? stovraProjects()->projectWithId(projectId) : nullptr;
        VyreProjectInfo::VyreProjectDetail detail;
        // So far, the checked list isn't stored anywhere. The check is done because it makes the add-in look up the
        // drawings.
        if (project && getProjectDetail(projectId, project->relativeProjectPath().text(), detail))
            checkProjectFiles(detail.files, *this, drawing, drawingFileId, status, records);
        return Quarn::eOk;
    });
}
