/*
 * Turns stored names of drawings and shortcut files into paths to use on this machine. Drawing
 * names go through the user's search folders, which are read from the registry at the first lookup
 * and then shared through searchFolders() for the life of the process. Names of shortcut files go
 * through path variables or the Stovra manager instead. The getters of keys and values at the end
 * resolve again at each call and leave the stored text unchanged.
 */
#include "Utils/PathHelpers.h"
#include "docmanagement/VyreStovraManager.h"
#include "frame/base/HostProductRegistry.h"
#include "machine/Environment.h"
#include "machine/Machine.h"
#include "machine/Registry.h"
#include "projects/SearchFolders.h"
#include "projects/VyreDataShortcuts.h"

// Finds shortcut files and source drawings on this machine.

// --- search folders ---

SearchFolders& searchFolders() {
    static SearchFolders folders;
    return folders;
}

const CString& VyreDataShortcuts::getProfileRegistryKey() {
    CString& key = searchFolders().profileKey;
    // An empty key counts as not yet read, so the profile is asked again until it gives one.
    if (key.IsEmpty()) key = getCurrentProfileKey();
    return key;
}

// Returns false if the feature is switched off or either folder has no registry value. The out-box
// folder may already be set by then, so use the results only after true. `searchOutBoxFirst` is
// left alone if its value is absent, so the caller must initialise it.
bool VyreDataShortcuts::readDrawingSearchPaths(CString& outBoxFolder, CString& serverFolder, bool& searchOutBoxFirst) {
    const auto read = [key = getProfileRegistryKey() + u"\\Rondal\\DataShortcut"](const char16_t* name) {
        return Machine::current().registry.text(HKEY_CURRENT_USER, key, name);
    };
    const auto isTrue = [](const CString& text) { return text.CompareNoCase(u"true") == 0; };

    // An absent value means enabled; only a value other than "true" switches the search off.
    const auto enabled = read(u"EnableDatashortRegistryUse");
    if (enabled && !isTrue(*enabled)) return false;
    const auto outBox = read(u"OutBoxDrawingSearchPath");
    if (!outBox) return false;
    outBoxFolder = expandEnvironmentVariables(*outBox);
    const auto server = read(u"ServerDrawingSearchPath");
    if (!server) return false;
    serverFolder = expandEnvironmentVariables(*server);
    if (const auto outBoxFirst = read(u"SearchOutBoxFirst")) searchOutBoxFirst = isTrue(*outBoxFirst);
    return true;
}

// Looks for the bare file name in each search folder, which takes precedence over the given path.
// For example, with the folders C:\Out and S:\Srv, D:\Old\Road.dwg is tried as C:\Out\Road.dwg,
// then as S:\Srv\Road.dwg, and is returned unchanged if neither exists.
VyreFilename VyreDataShortcuts::resolveDrawingPath(const VyreFilename& path) {
    auto& folders = searchFolders().folders;
    if (!folders) {
        CString outBox, server;
        bool outBoxFirst = true;
        // Set before reading, so that an empty list is remembered and the registry isn't read
        // again at the next call.
        folders.emplace();
        if (readDrawingSearchPaths(outBox, server, outBoxFirst)) {
            if (!outBoxFirst) std::swap(outBox, server);
            for (const CString& folder : {outBox, server})
                if (!folder.IsEmpty()) folders->emplace_back(folder);
        }
    }
    if (folders->empty() || path.isEmpty()) return path;
    for (const VyreFilename& folder : *folders) {
        const VyreFilename there = VyreFilename(folder).append(path.fileName());
        if (there.exists()) return there;
    }
    return path;
}

// The returned reference is `resolved` itself, so that object must outlive its use.
VyreFilename& VyreDataShortcuts::resolveShortcutDrawingPath(VyreFilename& resolved, const CString& rootFolder,
                                                            const VyreFilename& path) {
    if (!rootFolder.IsEmpty() && path.form() == VyreFilename::Form::Document)
        resolved = VyreFilename(expandPathVariable(path.text(), rootFolder)).normalised();
    else
        resolved = VyreStovraManager::getInstance() ? VyreStovraManager::getLocalPath(path) : path;
    return resolved;
}

CString expandEnvironmentVariables(const CString& text) {
    return text.Find(u'%') < 0 ? text : Machine::current().environment.expand(text);
}

// --- keys and values ---

CString VyreDataShortcutKey::getShortcutFilePath() const {
    return shortcutFile[0] == u'$' ? VyreStovraManager::getLocalPath(shortcutFile).text() : shortcutFile;
}

void VyreDataShortcutKey::convertToStovraPath() {
    if (masterFileId > 0) shortcutFile = VyreStovraManager::getStovraPath(shortcutFile).text();
}

CString VyreDataShortcutKey::getSourceFileName() const {
    // Two keys that store different folders can give the same name here if a search folder has a
    // file of that name.
    return VyreDataShortcuts::resolveDrawingPath(VyreFilename(sourceDrawing)).text();
}

CString VyreDataShortcutValue::getSourceFileName() const {
    return VyreDataShortcuts::resolveDrawingPath(VyreFilename(sourceFile_)).text();
}
