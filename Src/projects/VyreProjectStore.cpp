/*
 * Represents one project with its folder, its details from the server and its extensions, which
 * supply shortcuts and shared objects. Server data is fetched when it is needed and kept in
 * `detail_`; without a manager, the kept data is returned as it is. Extensions are created on
 * request and only for managed projects. `extensions_` owns them, while `sharedObjects_` merely
 * points to them by type name, so the two must change together. The shortcut collection is shared
 * with the base extension.
 */
#include "projects/VyreProjectStore.h"

#include "docmanagement/DocumentUtilities.h"
#include "docmanagement/StovraNames.h"
#include "docmanagement/VyreStovraManager.h"
#include "docmanagement/base/StovraExceptions.h"
#include "projects/VyreProjectStoreCol.h"
#include "projects/VyrePseShareObjectBase.h"
#include "runtime/ScopedValue.h"

VyreProjectStore::VyreProjectStore(const CString& folder, const StovraProjectEntry& entry)
    : folder_(folder), entry_(entry) {}

VyreProjectStore::~VyreProjectStore() {
    DropExtensions();
}

// --- name and folder ---

void VyreProjectStore::SetName(const CString& name) {
    // The name is kept twice: paths are built from `name_`, while `GetFolderId` takes the name of
    // folder 0 from `entry_`.
    name_ = name;
    entry_.folder.name = name.View();
}

void VyreProjectStore::SetFolder(const CString& folder) {
    folder_ = folder;
    // Pointers obtained from `GetExtension` are invalid after this.
    DropExtensions();
}

CString VyreProjectStore::GetProjectPath() const {
    return VyreFilename(folder_).append(name_).text();
}

CString VyreProjectStore::GetRelativeProjectPath() const {
    VyreFilename workingFolder, path(GetProjectPath());
    VyreStovraManager::getWorkingFolder(workingFolder);
    makeRelativeProjectPath(workingFolder, path.text(), path, false);
    return path.text();
}

bool VyreProjectStore::IsCurrent() const {
    return VyreProjectStoreCol::GetInstance()->GetCurrentIndex() == GetId();
}

// --- data from the server ---

VyreStovraManager* VyreProjectStore::GetManager() const {
    return VyreStovraManager::getInstance();
}

VyreProjectInfo::VyreProjectDetail& VyreProjectStore::GetProjectDetail() {
    VyreStovraManager* const manager = GetManager();
    // Only the states 1 and 3 lead to a request. After a successful one the state is 0, so further
    // calls return the stored details until the state is set again.
    if (!manager || (documentState_ != 1 && documentState_ != 3)) return detail_;
    // Reset the state first, because the shared objects may call this function again while they are reloaded below.
    ProvisionalValue state(documentState_, 0);
    manager->getProjectDetail(GetId(), GetRelativeProjectPath(), detail_);
    if (shortcuts_ && shortcutsNeedReload_) {
        shortcuts_->reloadSharedObjectShortcuts(this);
        // Cleared only after the reload has succeeded, so an exception leaves the request pending.
        shortcutsNeedReload_ = false;
    }
    // Without this call, the former state comes back at the end of the scope. That happens after
    // an exception, and the next call then asks the server again.
    state.keep();
    return detail_;
}

void VyreProjectStore::UpdateDescription(const CString& description) {
    // Changes only the property on the server; `detail_` keeps its description.
    if (VyreStovraManager* const manager = GetManager())
        manager->setFileProperties(VyreFilename(GetProjectPath()), StovraProperties{{stovraDescription, description}});
}

bool VyreProjectStore::SetUpManagedProject() {
    // Must come first, because `CreateExtension` does nothing while `IsManaged()` is false. The 0
    // below stands for the classes of all kinds.
    detail_.state = entry_.state = kManaged;
    CreateExtensionsOfKind(0);
    // The extension takes over the shortcuts of the local project, because callers may be using them.
    auto* const base =
        static_cast<VyreBaseProjectStoreExtension*>(GetExtension(&VyreBaseProjectStoreExtension::runtimeClass));
    if (base && shortcuts_) base->shortcuts = shortcuts_;
    VyreStovraManager* const manager = GetManager();
    // Without a manager the result is still true, but nothing has been published or fetched.
    if (!manager) return true;
    manager->setFolderProperty(name_, detail_);
    for (VyreProjectStoreExtension* extension : extensions_.items()) extension->PublishPendingFiles();
    const VyreFilename path(GetProjectPath());
    manager->setDescriptionProperties(path, detail_.description);
    manager->getLatestFile(VyreStovraManager::getStovraPath(VyreFilename(path).append(u"project.xml")));
    return true;
}

// --- folders ---

CString VyreProjectStore::GetFolderName(int kind) const {
    // `kind` must be an index of the folder table. A folder without a name of its own gets the
    // standard name of its kind.
    const VyreFilename& own = detail_.folders.at(kind).name;
    return own.isEmpty() ? getProjectFolderName(kind) : own.text();
}

// Returns the path of a project's folder. `projectPath` is the local path or the document path of the project.
static VyreFilename folderPath(const VyreProjectStore& project, const VyreFilename& projectPath, int kind) {
    // Parent 0 is the project folder and ends the recursion. If kind 4 has parent 1 and kind 1 has
    // parent 0, the path is the project path, then the name of 1, then the name of 4.
    const int parent = stovraFolderKinds[kind].parent;
    VyreFilename path = parent == 0 ? projectPath : folderPath(project, projectPath, parent);
    return path.append(project.GetFolderName(kind));
}

void VyreProjectStore::RefreshFolderTable() {
    VyreStovraManager* const manager = GetManager();
    if (!manager) return;
    const VyreFilename path = VyreStovraManager::getStovraPath(GetProjectPath());
    std::vector<VyreFilename> folders;
    for (const int kind : stovraFolderOrder) folders.push_back(folderPath(*this, path, kind));
    StovraIds ids;
    manager->getFolderIds(folders, ids);
    // The ids are matched to the folders by position. The smaller size limits the loop, so a short
    // answer leaves the remaining entries unchanged.
    for (std::size_t i = 0; i < std::min(ids.size(), folders.size()); ++i)
        detail_.folders[stovraFolderOrder[i]] = {VyreFilename(folders[i].last()), ids[i]};
}

// An id of -1 means not known. Known ids are returned without asking the server, and with `create`
// a missing folder is made together with its parents.
std::int64_t VyreProjectStore::GetFolderId(int kind, bool create) {
    if (kind < 0) return -1;
    if (kind >= std::ssize(detail_.folders)) {
        // A kind beyond the table has no entry, so the result is -1 even though folder 1 is
        // created if needed.
        if (create) GetFolderId(1, true);
        return -1;
    }
    StovraKindFolder& folder = detail_.folders[kind];
    if (folder.id != -1) return folder.id;
    if (kind == 0) {
        folder = {VyreFilename(TextView(entry_.folder.name)), GetId()};
        return folder.id;
    }
    // Looks up the folders of all listed kinds at once, so one miss also fills in the others. It
    // assigns to the table's elements, so `folder` shows the new id.
    RefreshFolderTable();
    VyreStovraManager* const manager = GetManager();
    if (folder.id != -1 || !create || !manager) return folder.id;

    const StovraFolderKind& description = stovraFolderKinds[kind];
    // The parent has to exist first. The call repeats this for its own parent until it reaches
    // parent 0.
    if (description.parent) GetFolderId(description.parent, true);
    manager->setTypeTagProperties(folderPath(*this, VyreFilename(GetProjectPath()), kind), description.typeTag,
                                  kind == 1, false);
    // The id of the new folder is learned only by this second look-up. If it fails to find the
    // folder, the caller gets -1.
    RefreshFolderTable();
    return folder.id;
}

// --- extensions ---

void VyreProjectStore::DropExtensions() {
    // These entries point into `extensions_`, so they go first. `indexedClasses_` may stay,
    // because `BuildItemNameIndex` also rebuilds the index when it is empty.
    sharedObjects_.clear();
    extensions_.DeleteAll();
    shortcuts_.reset();
}

VyreProjectStore::ExtensionKind VyreProjectStore::GetExtensionKind(const CRuntimeClass* extensionClass) {
    const std::u16string_view name = extensionClass->name;
    if (name == VyreBaseProjectStoreExtension::runtimeClass.name) return kShortcuts;
    if (extensionClass->IsDerivedFrom(&VyrePseShareObjectBase::runtimeClass)) return kSharedObjects;
    // These classes belong to another module, so compare only their names.
    return name == u"VyrePsePoint" || name == u"VyrePseSurvey" ? kPointsAndSurvey : kOther;
}

VyreProjectStoreExtension* VyreProjectStore::GetExtension(const CRuntimeClass* extensionClass) const {
    if (!extensionClass) return nullptr;
    return resultOrEllipsisFailure<VyreProjectStoreExtension*>(nullptr, [&]() -> VyreProjectStoreExtension* {
        for (const auto& extension : extensions_)
            if (extension->IsKindOf(extensionClass)) return extension.get();
        return nullptr;
    });
}

VyreProjectStoreExtension* VyreProjectStore::GetOrCreateExtension(const CRuntimeClass* extensionClass) {
    if (VyreProjectStoreExtension* const present = GetExtension(extensionClass)) return present;
    if (!extensionClass) return nullptr;
    const auto& classes = VyreProjectStoreExtension::extensionClasses();
    const auto found = std::ranges::find(classes, std::u16string_view(extensionClass->name), &CRuntimeClass::name);
    if (found == classes.end()) return nullptr;
    extensionClass = *found;  // the caller may have passed another module's copy of the class
    // A kind of 0 must not reach `CreateExtensionsOfKind`, where it would stand for all classes.
    // Such a class is created alone, while others are created with their whole kind.
    if (const ExtensionKind kind = GetExtensionKind(extensionClass))
        CreateExtensionsOfKind(kind);
    else
        CreateExtension(extensionClass);
    // Looks again instead of assuming success, because creation does nothing for an unmanaged
    // project. The result is then null.
    return GetExtension(extensionClass);
}

VyreProjectStoreExtension* VyreProjectStore::GetExtensionOfProject(const CString& relativePath,
                                                                   const CRuntimeClass* extensionClass) {
    return resultOrEllipsisFailure<VyreProjectStoreExtension*>(nullptr, [&]() -> VyreProjectStoreExtension* {
        for (VyreProjectStore* project : VyreProjectStoreCol::GetInstance()->GetStores().items())
            if (project->relativeProjectPath().isSamePath(VyreFilename(relativePath)))
                return project->GetOrCreateExtension(extensionClass);
        return nullptr;
    });
}

void VyreProjectStore::CreateExtension(const CRuntimeClass* extensionClass) {
    if (!extensionClass || !IsManaged() || GetExtension(extensionClass)) return;
    // Must precede `Add`. Once the new extension is in the list, `ReleaseFilesOfKind` would find
    // its kind there and return without releasing anything.
    ReleaseFilesOfKind(extensionClass);
    std::unique_ptr<CObject> made(extensionClass->CreateObject());
    // An object of an unsuitable class is destroyed here by `made`. Ownership passes to the list
    // only after this check.
    if (!made || !made->IsKindOf(&VyreProjectStoreExtension::runtimeClass)) return;
    // Add the extension to the project before attaching it, because `Attach` may look for it there.
    VyreProjectStoreExtension* const extension = extensions_.Add(
        std::unique_ptr<VyreProjectStoreExtension>(static_cast<VyreProjectStoreExtension*>(made.release())));
    try {
        extension->Attach(this);
    } catch (...) {
        DeleteExtension(extension);  // so that the next request creates a complete extension
        throw;
    }
}

void VyreProjectStore::CreateExtensionsOfKind(int kind) {
    // A copy, so the loop stays valid if further classes are registered while extensions are
    // created.
    const VyreProjectStoreExtension::ClassArray classes = VyreProjectStoreExtension::extensionClasses();
    for (const CRuntimeClass* extensionClass : classes)
        if (kind == 0 || GetExtensionKind(extensionClass) == kind) CreateExtension(extensionClass);
}

// Deletes cached data about the project's files before the first extension of a kind is created, because they may be
// outdated.
void VyreProjectStore::ReleaseFilesOfKind(const CRuntimeClass* extensionClass) {
    const ExtensionKind kind = GetExtensionKind(extensionClass);
    VyreStovraManager* const manager = GetManager();
    if (!manager || (kind != kSharedObjects && kind != kPointsAndSurvey)) return;
    for (const auto& extension : extensions_)
        if (GetExtensionKind(extension->GetRuntimeClass()) == kind) return;
    const std::vector<VyreFilename> paths = {VyreFilename(GetProjectPath())};
    if (kind == kSharedObjects)
        manager->releaseFolders(true, true, paths);
    else
        manager->releaseFiles(true, true, paths);
}

void VyreProjectStore::DeleteExtension(VyreProjectStoreExtension* extension) {
    // One extension may be entered under several names. All of them must go before it is
    // destroyed.
    std::erase_if(sharedObjects_, [&](const auto& entry) { return entry.second == extension; });
    indexedClasses_.clear();  // another extension may have the same type name
    resultOrEllipsisFailure(false, [&] { return extensions_.RemoveOne(extension) != nullptr; });
}

void VyreProjectStore::DeleteExtensionsOf(const CRuntimeClass* extensionClass) {
    // Walks the pointers from `items()`, because `DeleteExtension` removes elements from
    // `extensions_` during the loop. Only the exact class matches, not derived ones.
    for (VyreProjectStoreExtension* extension : extensions_.items())
        if (extension->GetRuntimeClass() == extensionClass) DeleteExtension(extension);
}

// --- shared objects ---

void VyreProjectStore::GetSharedObjects(std::vector<VyrePseShareObjectBase*>& objects) {
    // Creates missing extensions first, so this call may contact the server and throw. The objects
    // are appended; earlier contents of the list remain.
    CreateExtensionsOfKind(kSharedObjects);
    for (const auto& extension : extensions_)
        if (extension->IsKindOf(&VyrePseShareObjectBase::runtimeClass))
            objects.push_back(static_cast<VyrePseShareObjectBase*>(extension.get()));
}

const VyreProjectStore::SharedObjects& VyreProjectStore::BuildItemNameIndex() {
    const VyreProjectStoreExtension::ClassArray classes = VyreProjectStoreExtension::extensionClasses();
    // The index is reused while the registered classes are the same. A newly registered class, or
    // `DeleteExtension` clearing `indexedClasses_`, causes a rebuild.
    if (!sharedObjects_.empty() && indexedClasses_ == classes) return sharedObjects_;
    std::vector<VyrePseShareObjectBase*> objects;
    try {
        GetSharedObjects(objects);
    } catch (...) {
        if (sharedObjects_.empty()) throw;
        return sharedObjects_;  // the server may fail; the next call tries again to read the objects of other modules
    }
    SharedObjects byName;
    for (VyrePseShareObjectBase* object : objects) {
        std::vector<CString> names;
        object->AppendTypeName(names);
        // If two objects give the same name, the one that comes first in `extensions_` keeps it.
        for (const CString& name : names) byName.try_emplace(name, object);
    }
    sharedObjects_.merge(byName);  // keeps the existing entries, because a caller may be walking the list
    indexedClasses_ = classes;
    return sharedObjects_;
}

VyrePseShareObjectBase* VyreProjectStore::FindSharedObjectByName(const CString& name) {
    const auto found = BuildItemNameIndex().find(name);
    // `BuildItemNameIndex` returns `sharedObjects_` itself, so its `end()` fits the iterator. The
    // object still belongs to `extensions_`.
    return found == sharedObjects_.end() ? nullptr : found->second;
}

VyreDataShortcuts* VyreProjectStore::GetShortcuts() {
    if (shortcuts_) return shortcuts_.get();
    if (auto* const base = static_cast<VyreBaseProjectStoreExtension*>(
            GetOrCreateExtension(&VyreBaseProjectStoreExtension::runtimeClass)))
        shortcuts_ = base->shortcuts;
    // Projects without a base extension, such as local ones, get a collection of their own.
    // `SetUpManagedProject` later hands it to the extension, so pointers returned here remain
    // valid.
    if (!shortcuts_) shortcuts_ = std::make_shared<VyreDataShortcuts>();
    return shortcuts_.get();
}
