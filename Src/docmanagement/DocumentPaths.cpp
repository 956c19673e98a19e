/*
 * Converts between local paths below the working folder and document paths, which begin with "$",
 * and builds the paths of project files from them. Both conversions return their input unchanged
 * if the working folder is not known, so a caller can detect a failure by looking at the first
 * character. takeProjectDataFileRecord works the other way round: it builds the expected document
 * path of a file and takes the matching record out of a list of candidates.
 */
#include <algorithm>

#include "docmanagement/DocumentUtilities.h"
#include "docmanagement/StovraNames.h"
#include "docmanagement/StovraProjects.h"
#include "docmanagement/VyreStovraManager.h"
#include "docmanagement/WorkingFolder.h"

static bool isDocumentPath(std::u16string_view path) {
    return path.starts_with(u'$');
}

// Returns the working folder without a "\" at the end. Returns false if only the default folder is available or if the
// add-in fails; in both cases, paths must not be converted.
static bool findWorkingFolder(VyreFilename& folder) {
    return resultOrStovraFailure(false, false, [&] {
        const bool isKnown = VyreStovraManager::getWorkingFolder(folder);
        folder.removeTrailingBackslash();
        return isKnown;
    });
}

VyreFilename VyreStovraManager::getStovraPath(TextView localPath) {
    VyreFilename folder;
    if (localPath.empty() || !findWorkingFolder(folder)) return VyreFilename(localPath);
    const VyreFilename given = VyreFilename(localPath).slashesToBackslashes();
    // The views point into `given` and `folder`, which must outlive them. The minimum is needed
    // because substr throws if it starts past the end of a shorter path.
    const std::u16string_view path = given, start = folder, rest = path.substr(std::min(start.size(), path.size()));
    // The rest must begin with a backslash, or "C:\Work2\a" would count as lying below "C:\Work".
    // The working folder itself has an empty rest and is also returned unchanged.
    if (!rest.starts_with(u'\\') || compareTextNoCase(path.substr(0, start.size()), start) != 0)
        return VyreFilename(localPath);
    return VyreFilename(CString(u'$') += rest).normalised();
}

VyreFilename VyreStovraManager::getLocalPath(TextView documentPath) {
    VyreFilename folder;
    if (!isDocumentPath(documentPath) || !findWorkingFolder(folder)) return VyreFilename(documentPath);
    // With the working folder "C:\Work", "$/A/b.dwg" becomes "C:\Work/A/b.dwg" and then
    // "C:\Work\A\b.dwg".
    return VyreFilename(CString(folder.text()) += documentPath.substr(1)).slashesToBackslashes();
}

VyreFilename VyreStovraManager::getLocalFilePath(TextView documentFolder, TextView fileName) const {
    const VyreFilename folder = getLocalPath(documentFolder);
    // If the path couldn't be converted, `folder` is still a document path.
    if (!isDocumentPath(documentFolder) || isDocumentPath(folder)) return {};
    return VyreFilename(folder).append(fileName).slashesToBackslashes();
}

VyreFilename VyreStovraManager::getProjectXmlPath(TextView project) const {
    constexpr std::u16string_view file = u"project.xml";
    // A path that already contains the file name after its start is returned as it is, without
    // conversion. The search is case-sensitive.
    if (const std::size_t at = project.find(file); at != project.npos && at > 0) return VyreFilename(project);
    const VyreFilename root = workingFolderOrDefault();
    VyreFilename folder = getLocalPath(project);
    // The name of a project may begin with a backslash. Only paths with a drive or a server are complete.
    const bool isComplete = folder.form() == VyreFilename::Form::Network || folder.text().Find(u':') == 1;
    if (!isComplete && !folder.isBelow(root)) folder = VyreFilename(root).append(folder);
    return folder.append(file);
}

void VyreStovraManager::getPointsDatabasePaths(TextView project, VyreFilename& geometry, VyreFilename& status) const {
    const VyreFilename folder = workingFolderOrDefault().append(project);
    geometry = VyreFilename(folder).append(stovraPointsGeometry);
    status = VyreFilename(folder).append(stovraPointsStatus);
}

CString VyreStovraManager::getProjectStoreFolder(const StovraFolderRecord& record) const {
    const StovraProject* const project =
        stovraProjects() ? stovraProjects()->projectOfRelativePath(VyreFilename(TextView(record.path))) : nullptr;
    // A record that belongs to no known project, or a missing project list, leads to the working
    // folder.
    return (project ? project->projectPath() : workingFolderOrDefault()).text();
}

VyreFilename VyreStovraManager::replaceWorkingFolder(VyreFilename path) {
    const VyreFilename folder = getInstance() ? workingFolderOrDefault() : VyreFilename();
    return VyreFilename(replaceWorkingFolderByDollar(path.text(), folder)).normalised();
}

bool VyreStovraManager::takeProjectDataFileRecord(TextView project, TextView fileName, const StovraTexts& fileNames,
                                                  std::vector<StovraCandidates>& lists,
                                                  StovraEntityRecord& record) const {
    static constexpr struct {
        const char16_t* name;
        int folderKind;
    } dataFiles[] = {{stovraPointsGeometry, 2},
                     {stovraPointsStatus, 2},
                     {stovraSurvey, 3},
                     {stovraSurveyCompanion, 3},
                     {stovraSurveyInfo, 3}};
    const auto isNamed = [&](std::u16string_view name) { return compareTextNoCase(name, fileName) == 0; };
    try {
        const auto asked = std::ranges::find_if(fileNames, isNamed);
        if (asked == fileNames.end()) return false;
        // The lists run parallel to `fileNames`, so the position of the name selects its
        // candidates. If there are fewer lists than names, `at` throws and the function returns
        // false.
        StovraCandidates& candidates = lists.at(asked - fileNames.begin());

        const VyreStovraManager* const manager = getInstance();
        const auto folderName = [&](int kind) {
            // The name starts as the general one for this kind. The manager's result is not
            // checked, so whatever `name` holds after the call is used.
            VyreFilename name(getProjectFolderName(kind));
            std::int64_t id;
            if (manager) manager->getFolderKindEntry(VyreFilename(project), kind, id, name);
            return name.text();
        };
        CString path = CString(u"$/") + CString(project) + u'/';
        // Only the files in the table lie two folders down, in the folder of kind 1 and then that
        // of their own kind. For project "P", any other file is expected directly at "$/P/" plus
        // its name.
        for (const auto& file : dataFiles)
            if (isNamed(file.name)) path += folderName(1) + u'/' + folderName(file.folderKind) + u'/';
        path += fileName;

        const auto found = std::ranges::find_if(
            candidates, [&](const auto& candidate) { return path.CompareNoCase(candidate.second) == 0; });
        if (found == candidates.end()) return false;
        // The record must be copied before the erase, which invalidates `found`. Removing the
        // candidate ensures that a later call can't take the same entry again.
        record = found->first;
        candidates.erase(found);
        return true;
    } catch (...) {
        return false;
    }
}
