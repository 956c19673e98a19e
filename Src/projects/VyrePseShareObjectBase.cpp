#include "projects/VyrePseShareObjectBase.h"

#include "database/OxDbDatabase.h"
#include "docmanagement/DocumentUtilities.h"
#include "docmanagement/StovraNames.h"
#include "docmanagement/VyreStovraManager.h"
#include "docmanagement/base/StovraExceptions.h"
#include "machine/Files.h"

void makeShortcutOfProjectFile(const VyreProjectFileProperties& file, VyreDataShortcutKey& key,
                               VyreDataShortcutValue& value) {
    const OxDbHandle handle(file.handleLow, file.handleHigh);
    key.shortcutFile = file.name;
    key.objectType = file.typeTag;
    key.sourceDrawing = file.sourceDrawing;
    key.masterFileId = file.masterFileId;
    key.handle = handle;
    value.setObjectType(file.typeTag);
    value.setObjectName(file.objectName);
    value.setSourceFileName(file.sourceDrawing);
    value.sourceDrawingMasterFileId = file.masterFileId;
    value.setHandle(handle);
    value.description = file.description;
    value.isVisible = file.visible;
}

void addShortcutOf(const VyreProjectFileProperties& file, VyreDataShortcuts& shortcuts) {
    VyreDataShortcutKey key;
    VyreDataShortcutValue value;
    makeShortcutOfProjectFile(file, key, value);
    shortcuts.addShortcut(std::move(key), std::move(value));
}

// --- items ---

void VyrePseShareObjectBase::Attach(VyreProjectStore* project) {
    VyreProjectStoreExtension::Attach(project);
    SetReloadFlag(true);
    LoadItems();
}

VyreProjectObjectArray& VyrePseShareObjectBase::GetItems() {
    LoadItems();
    return items_;
}

// Adds the server's data about the drawing that contains the file's object.
static void fillDrawingIds(const VyreStovraManager& manager, const VyrePseShareObjectBase& kind,
                           VyreProjectFileProperties& file) {
    if (file.masterFileId != -1) return;
    StovraEntityRecord record;
    manager.getFileInfo(file.sourceDrawing, record);
    file.masterFileId = record.masterFileId;
    file.status = record.status;
    if (!file.parentXmlFile.IsEmpty()) file.secondId = kind.GetSourceDrawingMasterFileId(file.parentXmlFile);
}

void VyrePseShareObjectBase::LoadItems() {
    if (!needsReload_) return;
    resultOrEllipsisFailure(false, [&] {
        VyreProjectObjectArray items;  // replaces the old items when it is complete
        std::vector<VyreProjectFileProperties> files;
        const VyreStovraManager* const manager = VyreStovraManager::getInstance();
        if (manager) manager->collectProjectFiles(VyreFilename(GetLocalFolder()).folderForm(), files);

        std::vector<VyreFilename> drawings;
        for (const VyreProjectFileProperties& file : files)
            if (std::ranges::find(drawings, VyreFilename(file.sourceDrawing)) == drawings.end())
                drawings.emplace_back(file.sourceDrawing);
        if (!drawings.empty()) manager->refreshFolder(drawings);

        for (VyreProjectFileProperties& file : files) {
            if (!MatchesTypeName(file.typeTag)) continue;
            fillDrawingIds(*manager, *this, file);
            items.Add(std::make_unique<VyreProjectObject>(VyreProjectObject{false, std::move(file)}));
        }
        std::swap(items_, items);
        // Add the items to the project's shortcuts, because these may have been created while the server couldn't be
        // reached.
        if (const auto* const base = static_cast<VyreBaseProjectStoreExtension*>(
                GetStore() ? GetStore()->GetExtension(&VyreBaseProjectStoreExtension::runtimeClass) : nullptr))
            for (const auto& item : items_) addShortcutOf(item->file, *base->shortcuts);
        needsReload_ = false;
        return true;
    });
}

bool VyrePseShareObjectBase::RemoveItem(const CString& path) {
    for (const auto& item : items_)
        if (item->file.name.CompareNoCase(path) == 0) return items_.RemoveOne(item.get()) != nullptr;
    return false;
}

bool VyrePseShareObjectBase::AddItem(const VyreProjectFileProperties& file, bool flag) {
    VyreProjectObject item{flag, file};
    for (CString* path : {&item.file.internalId, &item.file.sourceDrawing})
        *path = VyreStovraManager::getLocalPath(*path).text();
    items_.Add(std::make_unique<VyreProjectObject>(item));
    // Don't use the item in the list here. If the server failed before, `GetShortcuts` reads the list again, which
    // destroys this item.
    if (GetStore()) addShortcutOf(item.file, *GetStore()->GetShortcuts());
    return true;
}

std::int64_t VyrePseShareObjectBase::GetSourceDrawingMasterFileId(const CString& path) const {
    const VyreStovraManager* const manager = VyreStovraManager::getInstance();
    if (path.IsEmpty() || !manager) return -1;
    std::vector<StovraFolderEntry> entries;
    manager->findEntriesUnderPath(VyreFilename(path).folder(), entries);
    const auto entry = std::ranges::find_if(
        entries, [&](const StovraFolderEntry& known) { return known.path.text().CompareNoCase(path) == 0; });
    if (entry == entries.end()) return -1;
    for (const auto& [name, value] : entry->properties) {
        if (name.CompareNoCase(stovraSourceDrawing) != 0) continue;
        StovraEntityRecord record;
        manager->getFileInfo(VyreStovraManager::getLocalPath(value).text(), record);
        return record.masterFileId;
    }
    return -1;
}

// --- folder on the server ---

std::int64_t VyrePseShareObjectBase::GetFolderId() {
    if (!GetStore()) return -1;
    const std::int64_t id = GetStore()->GetFolderId(folderKind_, false);
    return id != -1 ? id : GetStore()->GetFolderId(1, false);
}

std::int64_t VyrePseShareObjectBase::EnsureFolder() {
    return GetStore() ? GetStore()->GetFolderId(folderKind_, true) : -1;
}

int VyreProjectFileName::MakeValid(CString& text) {
    int result = text.FindOneOf(u"<>|:");
    if (result < 0) return result;
    text.Replace(u":", u"_");
    text.Replace(u">", u"__");
    text.Replace(u"<", u"___");
    return text.Replace(u"|", u"____");
}

VyreFilename VyrePseShareObjectBase::MakeUniquePath(const CString&, const CString& displayName) {
    CString name = displayName;
    VyreProjectFileName::MakeValid(name);
    // Names come from drawings and from the server. Replace separators, so that the file is always created in this
    // folder.
    name.Replace(u'\\', u'_');
    name.Replace(u'/', u'_');
    // Other users get the object's name from the file name. That fails if the name ends with a dot or a blank, or with
    // ".xml". In these cases, add ".xml", which is removed again when the name is read.
    const auto pathOf = [&](const CString& name) {
        const bool isWhole = CString(name).TrimRight(u". ") == name && splitShortcutPath(name).name == name;
        return VyreFilename(GetLocalFolder()).append(isWhole ? name : name + u".xml");
    };

    // Also ask the server, because other users may have published files since the items were read.
    VyreStovraManager* const manager = VyreStovraManager::getInstance();
    const auto isOnServer = [&](const VyreFilename& path) {
        StovraEntityRecord record;
        return manager && manager->isLoggedIn(false) &&
               manager->getEntityRecordByPath(VyreStovraManager::getStovraPath(path), record);
    };
    const auto isTaken = [&](const VyreFilename& path) {
        return path.exists() || isOnServer(path) || std::ranges::any_of(GetItems(), [&](const auto& item) {
                   return item->file.name.CompareNoCase(path) == 0;
               });
    };
    VyreFilename path = pathOf(name);
    for (int number = 1; isTaken(path); ++number) {
        CString suffix;
        suffix.Format(u"(%d)", number);
        path = pathOf(name + suffix);
    }
    return path;
}

// --- publishing ---

int VyrePseShareObjectBase::PublishShortcut(const CString& sourceDrawing, const VyreProjectFileProperties& file,
                                            const StovraDependencies& dependencies) {
    VyreProjectFileProperties published = file;
    const VyreFilename path = MakeUniquePath(file.typeTag, file.objectName);
    published.name = path.text();
    if (!sourceDrawing.IsEmpty()) published.sourceDrawing = sourceDrawing;

    VyreDataShortcutKey key;
    VyreDataShortcutValue value;
    makeShortcutOfProjectFile(published, key, value);
    if (!writeShortcutFile(path, key, value)) return 0;

    VyreStovraManager* const manager = GetStore() ? GetStore()->GetManager() : nullptr;
    const CString source = value.getSourceFileName();
    try {
        if (!manager || !manager->addFileToProject(path, path.normalised(), VyreFilename(source), dependencies)) {
            deleteFile(path);
            return 0;
        }
    } catch (...) {
        deleteFile(path);  // otherwise the name couldn't be used again
        throw;
    }
    StovraEntityRecord record;
    manager->getFile(source, record);
    published.masterFileId = record.masterFileId;
    published.status = record.status;
    AddItem(published, false);
    return 1;
}

int VyrePseShareObjectBase::PublishDrawing(const OxDbDatabase* drawing, const VyreProjectFileProperties& file) {
    CString fileName;
    if (!drawing || !GetStore() || drawing->getFilename(fileName) || fileName.IsEmpty()) return 0;
    EnsureFolder();
    StovraDependencies dependencies;
    AddDependencies(drawing, file, dependencies);
    return PublishShortcut(fileName, file, dependencies);
}

// Returns whether the file is one of the items. Compares their objects too, because a file that the server refused may
// have got the same path as the file of another object.
static bool contains(const VyreProjectObjectArray& items, const VyreProjectFileProperties& file) {
    const VyreFilename drawing = VyreStovraManager::getLocalPath(file.sourceDrawing);
    return std::ranges::any_of(items, [&](const auto& item) {
        return item->file.name == file.name && item->file.handleLow == file.handleLow &&
               drawing.isSamePath(VyreFilename(item->file.sourceDrawing));
    });
}

bool VyrePseShareObjectBase::PublishPendingFiles() {
    if (!GetStore()) return true;
    EnsureFolder();
    // Store the new paths in the list, because files later in the list may depend on these files.
    std::vector<VyreProjectFileProperties>& files = GetStore()->GetProjectDetail().files;
    for (std::size_t i = 0; i < files.size(); ++i) {  // by index, because the calls below may reload the list
        if (!MatchesTypeName(files[i].typeTag)) continue;
        if (contains(GetItems(), files[i])) continue;  // published by an earlier attempt, before the server failed
        files[i].name = MakeUniquePath(files[i].typeTag, files[i].objectName).text();
        const VyreProjectFileProperties file = files[i];
        StovraDependencies dependencies;
        if (const VyreFilename target = GetTargetPath(file, files); !target.isEmpty())
            dependencies.emplace_back(target, getParentAlignmentLabel());
        PublishShortcut(file.sourceDrawing, file, dependencies);
    }
    return true;
}
