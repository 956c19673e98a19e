#include "Utils/PathHelpers.h"

#include <algorithm>

#include "Utils/RegistryValues.h"
#include "database/OxDbDatabase.h"
#include "host/OxDbHostApplicationServices.h"

// Returns an empty string if there is no working drawing or if it has no file.
static CString folderOfWorkingDrawing() {
    CString name;
    if (const OxDbDatabase* const drawing = oxdbWorkingDatabase()) drawing->getFilename(name);
    return VyreFilename(name).folder().text();
}

CString expandPathVariable(const CString& path, const CString& folder) {
    return path.Find(u'$') == 0 ? folder + path.Mid(1) : path;
}

VyreFilename combinePathWithBase(const CString& base, const CString& path) {
    return VyreFilename::absolute(VyreFilename(path), VyreFilename(base)).value_or(VyreFilename(path));
}

bool resolvePathAgainstBase(const char16_t* base, const char16_t* path, bool makeAbsolute, CString& result) {
    if (!base || !path) return false;
    const VyreFilename folder(base), file = VyreFilename::ofUrl(path);
    if (makeAbsolute) {
        const auto absolute = VyreFilename::absolute(file, folder);
        if (absolute) result = absolute->text();
        return absolute.has_value();
    }
    const CString relative = file.relativeTo(folder).text();
    result = relative.IsEmpty() || relative.Find(u"..") >= 0 ? CString(path) : relative;
    return true;
}

CString resolveDrawingRelativePath(const CString& path) {
    return combinePathWithBase(folderOfWorkingDrawing(), path).text();
}

CString adjustPathToWorkingDrawing(const CString& path) {
    const CString folder = folderOfWorkingDrawing();
    return folder.IsEmpty() ? path : VyreFilename(folder).append(VyreFilename(path).fileName()).text();
}

bool isInCloudDriveWorkspace(const CString& path) {
    std::vector<CString> workspaces;
    readRegistryStringList(HKEY_CURRENT_USER, u"Software\\Vantoro\\Cloudmere\\", u"Workspaces", workspaces);
    return std::ranges::any_of(
        workspaces, [&](const CString& workspace) { return VyreFilename(path).isBelow(VyreFilename(workspace)); });
}

bool isFilebridgeTempFile(const VyreFilename& path) {
    return path.folder().isBelow(VyreFilename(u"C:\\ProgramData\\Vantoro\\KQZ")) && path.stem().Find(u"FOStmp") >= 0;
}
