#include "Utils/ContentFolders.h"

#include "Utils/HostEnvironment.h"
#include "Utils/ModuleText.h"
#include "framework/KivAppMox.h"
#include "framework/KivSettings.h"
#include "host/OxDbHostApplicationServices.h"
#include "machine/Environment.h"
#include "machine/Machine.h"
#include "machine/Registry.h"

namespace {

struct Placeholder {
    CString name;
    CString folder;
};

CString installFolder() {
    VyreFilename folder = getHostExecutablePath().folder();
    if (!folder.isEmpty()) folder.ensureTrailingBackslash();
    return folder.slashesToBackslashes().text();
}

CString contentFolder(ContentFolder source) {
    if (source == ContentFolder::OfUser)
        if (const CString setting = getToolContentRoot(); !setting.IsEmpty()) return setting;
    const CString folder = Machine::current().environment.get(u"VYRECONTENT_DIR").value_or(CString()).TrimRight(u'\\');
    return folder.IsEmpty() ? CString(u"C:") : folder;
}

// Puts exactly one separator between the folder and the rest of the path.
bool putFolder(CString& path, Placeholder placeholder) {
    const int at = path.Find(placeholder.name);
    if (at < 0) return false;
    const int end = at + placeholder.name.GetLength();
    if (path[end] == u'\\') placeholder.folder.TrimRight(u"\\/");
    path = path.Left(at) + placeholder.folder + path.Mid(end);
    return true;
}

// The folder must end where a name in the path ends: "C:\Host" doesn't contain "C:\Host2\a".
bool putPlaceholder(CString& path, Placeholder placeholder) {
    CString folder = VyreFilename(placeholder.folder.MakeUpper()).slashesToBackslashes().text();
    if (folder.Right(1) == u"\\") folder.Delete(folder.GetLength() - 1);
    if (folder.IsEmpty()) return false;
    const CString upper = CString(path).MakeUpper();
    for (int at = upper.Find(folder); at >= 0; at = upper.Find(folder, at + 1)) {
        const int end = at + folder.GetLength();
        if (end < upper.GetLength() && upper[end] != u'\\') continue;
        path = path.Left(at) + placeholder.name + path.Mid(end);
        return true;
    }
    return false;
}

}  // namespace

bool substituteContentFolders(TextView path, bool expand, ContentFolder content, CString& result) {
    result = VyreFilename(path).slashesToBackslashes().text();
    const auto substitute = expand ? putFolder : putPlaceholder;
    return substitute(result, {u"%INSTALL_DIR%", installFolder()}) ||
           substitute(result, {u"%VYRECONTENT_DIR%", contentFolder(content)});
}

bool expandContentPath(const char16_t* path, bool expand, ContentFolder content, CString& result) {
    return path && !isUrlPath(path) && substituteContentFolders(path, expand, content, result);
}

const CString& getContentRootDirectory() {
    static CString folder;
    if (folder.IsEmpty()) expandContentPath(u"%VYRECONTENT_DIR%", true, ContentFolder::OfMachine, folder);
    return folder;
}

const CString& getKivDataDirectory() {
    static CString folder;
    if (const auto* host = oxdbHostApplicationServices(); host && folder.IsEmpty())
        folder = Machine::current()
                     .registry
                     .text(HKEY_LOCAL_MACHINE, host->machineRegistryProductRootKey + u"\\KIV\\Directories", u"DataDir")
                     .value_or(CString());
    return folder;
}

CString getToolContentRoot() {
    const KivAppMox* application = KivAppMox::find(vyreResourceModule);
    return application ? application->settings().readText(u"Tools", u"ToolContentRoot", {}) : CString();
}

bool isUrlPath(TextView path) {
    return path.starts_with(u"http://") || path.starts_with(u"ftp://");
}
