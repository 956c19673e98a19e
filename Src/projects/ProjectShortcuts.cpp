#include "Utils/ModuleText.h"
#include "docmanagement/VyreStovraManager.h"
#include "formats/Xml.h"
#include "machine/Files.h"
#include "projects/VyreDataShortcuts.h"
#include "projects/VyreObjectAccess.h"
#include "projects/VyreProjectStoreCol.h"
#include "projects/VyrePseShareObjectBase.h"
#include "runtime/ScopedValue.h"
#include "utilities/VyreProgress.h"

// Fills collections of shortcuts from a project's file "project.xml" and from the objects that the project shares.

Quarn::ErrorStatus VyreDataShortcuts::loadProjectFile(const VyreFilename& parentFolder, const CString& projectName) {
    // The drawing may belong to another project now. The folder doesn't matter: if the user has another working folder
    // now, the shortcuts are still valid.
    const CString former = std::exchange(projectName_, projectName);
    if (!former.IsEmpty() && former.CompareNoCase(projectName) != 0) clear();
    // Until the file can be read, the collection may only contain values that were created from keys.
    const auto isMadeFromKey = [](const auto& entry) { return entry.second.uses(VyreDataShortcutValue::kMadeFromKey); };
    if (!std::ranges::all_of(entries(), isMadeFromKey)) return Quarn::eOk;
    const VyreFilename file = VyreFilename(parentFolder).append(projectName).append(u"project.xml");
    const auto info = fileInfo(file);  // before reading, so that later changes of the file are noticed
    if (!info || (entries().empty() && findSharedProjectFileShortcuts(file))) return Quarn::eOk;
    XmlDocument document = XmlDocument::create();
    if (!document) return Quarn::eOk;
    try {
        VyreDataShortcuts read;  // a failure must leave this collection unchanged, so that the file is read again later
        if (!document.load(file)) return Quarn::eFileInternalErr;
        if (const auto status = read.readProjectXml(document, file.text(), parentFolder.text())) return status;
        if (entries().empty() && contents_.use_count() == 1)
            contents_ = read.contents_;
        else  // other collections may share the contents, and other code may have pointers to the values
            for (const auto& [key, value] : read.entries()) addShortcut(key, value);
        projectFile_ = {file, info->lastWrite};
        return Quarn::eOk;
    } catch (const _com_error&) {
    } catch (const VyreProxy::Exception&) {
    } catch (const VyreEllipsis&) {
    }
    return Quarn::eFileInternalErr;
}

Quarn::ErrorStatus VyreDataShortcuts::readProjectXml(const XmlDocument& document, const CString& xmlPath,
                                                     const CString& parentFolder) {
    if (!document) return Quarn::eInvalidInput;
    const XmlNode description = document.selectSingleNode(u"/ProjectInfo/ProjectDesc");
    const CString project = description ? description.text() : CString();
    std::vector<XmlNode> shortcuts = document.selectNodes(u"/ProjectInfo/Shortcuts/Shortcut");
    if (shortcuts.empty()) shortcuts = document.selectNodes(u"//Shortcuts/Shortcut");

    VyreFilename baseFolder(parentFolder);
    if (VyreStovraManager::getInstance()) VyreStovraManager::getWorkingFolder(baseFolder);
    for (const XmlNode& shortcut : shortcuts) {
        VyreDataShortcutKey key;
        VyreDataShortcutValue value;
        readShortcut(shortcut, parentFolder, project, xmlPath, key, value);
        fixUpShortcutSourceDrawing(xmlPath, baseFolder, key, value);
        addShortcut(std::move(key), std::move(value));
    }
    return Quarn::eOk;
}

void VyreDataShortcuts::fixUpShortcutSourceDrawing(const CString& xmlPath, const VyreFilename& baseFolder,
                                                   VyreDataShortcutKey& key, VyreDataShortcutValue& value) {
    VyreStovraManager* const manager = VyreStovraManager::getInstance();
    if (!manager || !manager->isLoggedIn(false) || !VyreFilename(xmlPath).isBelow(baseFolder)) return;
    const VyreProjectStore* const project = VyreProjectStoreCol::GetInstance()->Load(xmlPath);
    if (!project) return;

    VyreFilename source(value.sourceFile());
    if (source.form() == VyreFilename::Form::Document)
        source = VyreStovraManager::getLocalPath(source);
    else if (source.form() == VyreFilename::Form::Relative)
        source = VyreFilename(project->GetProjectPath()).append(source).normalised();
    value.setSourceFileName(source.text());
    key.sourceDrawing = source.text();
}

int VyreDataShortcuts::addSharedObjectShortcuts(VyreProjectStore* project) {
    if (!project) return 0;
    std::vector<VyrePseShareObjectBase*> sharedObjects;
    project->GetSharedObjects(sharedObjects);
    for (VyrePseShareObjectBase* sharedObject : sharedObjects) {
        if (sharedObject->GetItems().IsEmpty()) continue;
        // Call this before the loop: if the server has failed before, it reads the items again.
        VyreDataShortcuts& shortcuts = *project->GetShortcuts();
        for (const auto& item : sharedObject->GetItems()) addShortcutOf(item->file, shortcuts);
    }
    return 1;
}

int VyreDataShortcuts::reloadSharedObjectShortcuts(VyreProjectStore* project) {
    ProvisionalValue contents(contents_, contents_);
    clear();
    const int isAdded = addSharedObjectShortcuts(project);
    contents.keep();
    return isAdded;
}

// Finds the key's value in the projects on the server. The project that contains the shortcut's file comes first,
// because other projects may share objects of the same master file. Returns null if the server can't be reached.
static VyreDataShortcutValue* findSharedValue(const VyreDataShortcutKey& key, VyreDataShortcuts*& shortcuts) {
    return resultOrStovraFailure<VyreDataShortcutValue*>(nullptr, nullptr, [&]() -> VyreDataShortcutValue* {
        VyreProjectStoreCol& projects = *VyreProjectStoreCol::GetInstance();
        // Must be called first, because it reads the list of projects if necessary.
        VyreProjectStore* const ofMasterFile = projects.FindStoreOfItem(key.objectType, key.masterFileId, nullptr);
        for (VyreProjectStore* project : {projects.FindStoreOfFile(key.getShortcutFilePath()), ofMasterFile}) {
            VyreDataShortcuts* const shared = project ? project->GetShortcuts() : nullptr;
            VyreDataShortcutValue* const value = shared ? shared->findValue(key, false) : nullptr;
            if (!value) continue;
            shortcuts = shared;
            return value;
        }
        return nullptr;
    });
}

bool VyreDataShortcuts::findValueInProjects(const VyreDataShortcutKey& key, VyreDataShortcutValue*& value,
                                            VyreDataShortcuts** shortcuts) {
    VyreDataShortcuts* collection = getDataShortcuts();
    value = collection ? collection->findValue(key, false) : nullptr;
    // A value that was created from a key is only a substitute, used while the projects aren't available. Prefer the
    // project's value.
    if (!value || value->uses(VyreDataShortcutValue::kMadeFromKey))
        if (VyreDataShortcutValue* const published = findSharedValue(key, collection)) value = published;
    if (value && shortcuts) *shortcuts = collection;
    return value;
}

void VyreDataShortcuts::validateAll() {
    const VyreProgressTask task(vyreText(21120), std::ssize(entries()));  // "Checking data shortcuts"
    const VyreDataReferences processing;
    std::int64_t count = 0;
    for (auto& [key, value] : *this) {
        VyreProgress::setProgressTaskStatus(++count);
        value.isValid = VyreObjectAccess(key, value).isValid();
    }
}
