#include "modules/DocumentServer/InMemoryDocumentServer.h"

#include <algorithm>
#include <functional>
#include <stdexcept>

#include "docmanagement/StovraNames.h"
#include "docmanagement/VyreStovraManager.h"
#include "formats/Xml.h"
#include "machine/Files.h"
#include "projects/VyreDataShortcuts.h"

namespace {

InMemoryDocumentServer* server = nullptr;

template <class T>
CString written(const T& argument) {
    CString text = u"…";
    if constexpr (WideText<T>) text = CString(viewOf(argument));
    if constexpr (std::integral<T>) text.Format(u"%I64d", std::int64_t(argument));
    return text;
}

void enter(const char16_t* slot, const std::vector<CString>& arguments) {
    CString call = slot;
    for (const CString& argument : arguments) call += (&argument == &arguments.front() ? u"(" : u", ") + argument;
    server->calls.push_back(arguments.empty() ? call + u"()" : call + u")");

    if (server->inEachCall) server->inEachCall();
    const auto fault = server->faults.find(slot);
    if (fault == server->faults.end()) return;
    if (fault->second == InMemoryDocumentServer::Fault::Proxy) throw VyreProxy::Exception();
    if (fault->second == InMemoryDocumentServer::Fault::Ellipsis) throw VyreEllipsis();
    if (fault->second == InMemoryDocumentServer::Fault::Other) throw std::runtime_error("other");
}

// The function for a slot. It records the call and returns the result of `answer`, or a default value if there is no
// such function.
template <auto slot>
struct Filled;
template <class R, class... A, StovraSlot<R(A...)> StovraSlots::*slot>
struct Filled<slot> {
    static inline const char16_t* name;
    static inline std::function<R(A...)> answer;

    static R call(A... arguments) {
        enter(name, {written(arguments)...});
        return answer ? answer(std::forward<A>(arguments)...) : R();
    }
};

template <auto slot, class Answer>
void answer(Answer&& answer) {
    Filled<slot>::answer = std::forward<Answer>(answer);
}

template <class Record, class Items>
std::vector<Record> recordsOf(const Items& items, Record (*record)(typename Items::value_type)) {
    std::vector<Record> records;
    for (auto* item : items) records.push_back(record(item));
    return records;
}

// If the folder is null, returns a record without an id.
StovraFolderRecord recordOfFolder(DocumentStore::Folder* folder) {
    StovraFolderRecord record;
    if (!folder) return record;
    record.id = folder->id;
    record.name = folder->name.View();
    record.path = folder->path.View();
    record.secondId = folder->parent;
    record.modified = folder->made;
    return record;
}

StovraEntityRecord recordOfFile(DocumentStore::File* file) {
    StovraEntityRecord record;
    if (!file) return record;
    record.id = file->latest().id;
    record.name = file->name.View();
    record.masterFileId = file->id;
    record.status = server->fileStatus;
    record.value7 = static_cast<std::int64_t>(file->versions.size());
    return record;
}

DocumentStore::File* fileAtLocalPath(TextView path) {
    return server->store.file(server->store.documentPath(path));
}

DocumentStore::Version versionOf(TextView localPath, const CString& comment, const StovraAssociationItems& items) {
    DocumentStore::Version version;
    version.comment = comment;
    version.content = readWholeFile(localPath).value_or(std::string());
    for (const VyreStovraAssociationItem& item : items) version.uses.push_back(item.masterFileId);
    return version;
}

// Reads the properties of an object from the file of its data shortcut.
DocumentStore::Properties propertiesOfShortcut(const VyreFilename& file) {
    XmlDocument document = XmlDocument::create();
    if (!document.load(file)) return {};
    VyreDataShortcutKey key;
    VyreDataShortcutValue value;
    VyreDataShortcuts::readShortcut(document.selectSingleNode(u"//Shortcut"), {}, {}, file.text(), key, value);
    CString handle;
    handle.Format(u"%X", value.handle().low());
    return {{stovraTypeTag, value.objectType()},
            {stovraDescription, value.description},
            {stovraObjectHandle, handle},
            {stovraSourceDrawing, VyreStovraManager::getStovraPath(value.sourceFile()).text()}};
}

CString propertyOf(const DocumentStore::Properties& properties, const char16_t* name) {
    const auto found = properties.find(name);
    return found == properties.end() ? CString() : found->second;
}

}  // namespace

InMemoryDocumentServer::InMemoryDocumentServer(DocumentStore& store) : store(store) {
    server = this;
    answerConnection();
    answerFolders();
    answerFiles();
    answerProjects();
    answerCaches();

    const auto connect = &Filled<&StovraSlots::connectSlot>::call;
#define slot(number, slotName, ...)                        \
    Filled<& StovraSlots::slotName>::name = u## #slotName; \
    if constexpr (number != 95) stovraSlots.slotName = Filled<&StovraSlots::slotName>::call;
#include "docmanagement/base/StovraSlots.def"
    stovraSlots.connectSlot = connect;
}

InMemoryDocumentServer::~InMemoryDocumentServer() {
    stovraSlots.connectSlot = nullptr;
    stovraSlots = {};
#define slot(number, slotName, ...) Filled<& StovraSlots::slotName>::answer = nullptr;
#include "docmanagement/base/StovraSlots.def"
    server = nullptr;
}

bool InMemoryDocumentServer::connect() {
    return VyreStovraManager::getInstance()->startConnection(u"server", nullptr, u"store", u"user", nullptr, false);
}

int InMemoryDocumentServer::count(TextView slot) const {
    const CString start = CString(slot) + u'(';
    return std::ranges::count_if(calls, [&](const CString& call) { return call.Find(start) == 0; });
}

void InMemoryDocumentServer::answerConnection() {
    answer<&StovraSlots::connectSlot>([this] { return isLoggedIn; });
    answer<&StovraSlots::isLoggedInSlot>([this] { return isLoggedIn; });
    answer<&StovraSlots::stovraSlot4888>([] { return true; });
    answer<&StovraSlots::stovraSlot4847>([] { return 6; });
    answer<&StovraSlots::disconnectSlot>([] {
        VyreStovraManager::getInstance()->resetConnection();
        return 0;
    });
    answer<&StovraSlots::getServerFolderTextSlot>([this](bool*) { return serverWorkingFolder; });
    answer<&StovraSlots::setWorkingFolderSlot>([this](const std::u16string& folder) {
        store.workingFolder = folder;
        return true;
    });
}

void InMemoryDocumentServer::answerFolders() {
    answer<&StovraSlots::getRootFolderSlot>([this] { return recordOfFolder(store.folder(u"$")); });
    answer<&StovraSlots::getFolderByPathSlot>(
        [this](const std::u16string& path) { return recordOfFolder(store.folder(path)); });
    answer<&StovraSlots::getFoldersByPathsSlot>([this](const StovraTexts& paths) {
        StovraFolders folders;
        for (const std::u16string& path : paths) folders.push_back(recordOfFolder(store.folder(path)));
        return folders;
    });
    answer<&StovraSlots::stovraSlot4867>([this](std::int64_t id) { return recordOfFolder(store.folder(id)); });
    answer<&StovraSlots::getFoldersByIdsSlot>([this](const StovraIds& ids) {
        StovraFolders folders;
        for (const std::int64_t id : ids)
            if (DocumentStore::Folder* folder = store.folder(id)) folders.push_back(recordOfFolder(folder));
        return folders;
    });
    answer<&StovraSlots::queryByIdSlot>([this](std::int64_t masterFileId) {
        StovraFolders folders;
        if (const DocumentStore::File* file = store.file(masterFileId))
            folders.push_back(recordOfFolder(store.folder(file->folder)));
        return folders;
    });
    answer<&StovraSlots::getSubFoldersSlot>([this](std::int64_t folder, bool allLevels) {
        return recordsOf(store.folders(folder, allLevels), recordOfFolder);
    });
    answer<&StovraSlots::getFolderListsSlot>([this](std::int64_t folder, bool allLevels) {
        return std::vector<StovraFolders>{recordsOf(store.folders(folder, allLevels), recordOfFolder)};
    });
    answer<&StovraSlots::createFolderSlot>([this](const std::u16string& name, std::int64_t parent, bool) {
        return recordOfFolder(store.makeFolder(parent, name));
    });
    answer<&StovraSlots::createFolderWithPropertiesSlot>(
        [this](const CString& path, const StovraProperties& properties, StovraFolders& made, const auto&) {
            if (!store.setProperties(path, {properties.begin(), properties.end()})) return false;
            made.push_back(recordOfFolder(store.folder(path)));
            return true;
        });
}

void InMemoryDocumentServer::answerFiles() {
    answer<&StovraSlots::addFileSlot>([this](std::int64_t folder, const std::u16string& path,
                                             const std::u16string& comment, const StovraAssociationItems*,
                                             const StovraAssociationItems& items, std::int32_t, bool) {
        const VyreFilename local{TextView(path)};
        return recordOfFile(store.addFile(folder, local.fileName(), versionOf(path, comment, items)));
    });
    answer<&StovraSlots::checkInFileSlot>([this](std::int64_t file, const std::u16string& comment, bool,
                                                 const std::u16string& path, const StovraAssociationItems*,
                                                 const StovraAssociationItems& items, std::int32_t, bool,
                                                 const std::u16string&) {
        const bool isThere = store.checkIn(file, versionOf(path, comment, items));
        return recordOfFile(isThere ? store.file(file) : nullptr);
    });
    answer<&StovraSlots::getLatestFileSlot>([this](std::int64_t file, std::int64_t) {
        const DocumentStore::File* const found = store.file(file);
        return found && store.fetch(*found);
    });

    answer<&StovraSlots::getEntityRecordSlot>([this](std::int64_t id) { return recordOfFile(store.file(id)); });
    answer<&StovraSlots::getEntitiesByIdsSlot>([this](const StovraIds& ids) {
        StovraEntities files;
        for (const std::int64_t id : ids) files.push_back(recordOfFile(store.file(id)));
        return files;
    });
    answer<&StovraSlots::getEntitiesByPathsSlot>([this](const StovraTexts& paths) {
        StovraEntities files;
        for (const std::u16string& path : paths) files.push_back(recordOfFile(store.file(path)));
        return files;
    });
    answer<&StovraSlots::getFilesInFolderSlot>([this](std::int64_t folder, bool allLevels) {
        return recordsOf(store.files(folder, allLevels), recordOfFile);
    });
    answer<&StovraSlots::getEntityListsInFolderSlot>([this](std::int64_t folder, bool allLevels) {
        return std::vector<StovraEntities>{recordsOf(store.files(folder, allLevels), recordOfFile)};
    });
    answer<&StovraSlots::getVersionListsSlot>([this](const StovraIds& ids) {
        std::vector<StovraEntities> lists;
        for (const std::int64_t id : ids) {
            DocumentStore::File* const file = store.file(id);
            StovraEntities& versions = lists.emplace_back();
            if (file)
                for (const DocumentStore::Version& version : file->versions)
                    versions.emplace_back(recordOfFile(file)).id = version.id;
        }
        return lists;
    });
    answer<&StovraSlots::getAssociationsSlot>([this](const StovraIds& ids, std::int32_t, bool, bool) {
        std::vector<std::vector<StovraAssociation>> lists;
        for (const std::int64_t id : ids) {
            auto& associations = lists.emplace_back();
            DocumentStore::File* const file = store.file(id);
            if (!file) continue;
            for (const std::int64_t used : file->latest().uses)
                associations.push_back({0, recordOfFile(file), recordOfFile(store.file(used)), 1, {}});
        }
        return lists;
    });

    answer<&StovraSlots::findFilesByNamesSlot>([this](const StovraTexts& names) {
        std::vector<StovraCandidates> lists;
        for (const std::u16string& name : names) {
            StovraCandidates& candidates = lists.emplace_back();
            for (DocumentStore::File* file : store.filesNamed(name))
                candidates.emplace_back(recordOfFile(file), file->path);
        }
        return lists;
    });
    answer<&StovraSlots::findFilesSlot>([this](const StovraIds& folders, bool,
                                               const std::vector<StovraSearchCondition>& conditions, const StovraIds&,
                                               bool, const std::u16string&, std::int64_t&) {
        StovraEntities found;
        for (const std::int64_t folder : folders)
            for (DocumentStore::File* file : store.files(folder, false))
                if (file->name.CompareNoCase(conditions.at(0).text) == 0) found.push_back(recordOfFile(file));
        return found;
    });
    answer<&StovraSlots::getPropertyDefinitionsSlot>([] {
        std::vector<StovraPropertyDefinition> definitions;
        for (const char16_t* name : {u"Name", stovraTypeTag, stovraInternalId, stovraObjectHandle}) {
            definitions.emplace_back().id = static_cast<std::int64_t>(definitions.size());
            definitions.back().text4 = name;
        }
        return definitions;
    });

    answer<&StovraSlots::fileNumberSlot>([](const CString& path) {
        const DocumentStore::File* const file = fileAtLocalPath(path);
        return file ? static_cast<std::int32_t>(file->versions.size()) : -1;
    });
    answer<&StovraSlots::getFileInfoSlot>([](const CString& path, StovraEntityRecord& record, void*, void*) {
        record = recordOfFile(fileAtLocalPath(path));
        return record.id != -1;
    });
    answer<&StovraSlots::getFileStatusSlot>([this](const VyreFilename&, std::int32_t& status, CString&) {
        status = fileStatus;
        return 0;
    });
    answer<&StovraSlots::fileListOperationSlot>([](auto&&...) { return true; });
    answer<&StovraSlots::addFileDependencySlot>([this](const VyreFilename& path, auto&&...) {
        const VyreFilename document(store.documentPath(path));
        const DocumentStore::Folder* const folder = store.makeFolderTree(document.folder());
        if (!folder) return false;
        if (!store.file(document)) store.addFile(folder->id, path.fileName(), versionOf(path, {}, {}));
        return store.setProperties(document, propertiesOfShortcut(path));
    });
}

void InMemoryDocumentServer::answerProjects() {
    const auto setProperties = [this](const VyreFilename& path, const StovraProperties& properties) {
        return store.setProperties(store.documentPath(path), {properties.begin(), properties.end()});
    };
    answer<&StovraSlots::setPropertiesSlot>(setProperties);
    answer<&StovraSlots::setFilePropertiesSlot>(setProperties);

    // Only projects that are marked as managed have details.
    const auto fillDetail = [this](const DocumentStore::Folder& project, VyreProjectInfo::VyreProjectDetail& detail) {
        if (propertyOf(project.properties, stovraTypeTag) != stovraFolderKinds[0].typeTag) return false;
        detail.projectName = project.name;
        detail.folderPath = store.localPath(store.folder(project.parent)->path);
        detail.description = propertyOf(project.properties, stovraDescription);
        detail.flag = true;
        detail.folders[0] = {VyreFilename(project.name), project.id};
        for (const DocumentStore::Folder* folder : store.folders(project.id, true))
            for (std::size_t kind = 1; kind < detail.folders.size(); ++kind)
                if (propertyOf(folder->properties, stovraTypeTag) == stovraFolderKinds[kind].typeTag)
                    detail.folders[kind] = {VyreFilename(folder->name), folder->id};
        return true;
    };
    answer<&StovraSlots::fillProjectIdsSlot>([this](std::int64_t, StovraIds& ids) {
        for (const DocumentStore::Folder* folder : store.folders(store.root().id, false)) ids.push_back(folder->id);
        return 0;
    });
    answer<&StovraSlots::getProjectDetailSlot>(
        [this, fillDetail](std::int64_t id, const CString&, VyreProjectInfo::VyreProjectDetail& detail) {
            const DocumentStore::Folder* const project = store.folder(id);
            return project && fillDetail(*project, detail);
        });
    answer<&StovraSlots::getProjectDetailsSlot>(
        [this, fillDetail](const StovraFolders& folders, auto& details, StovraFolders& listed, bool) {
            for (const StovraFolderRecord& folder : folders) {
                VyreProjectInfo::VyreProjectDetail detail;
                if (fillDetail(*store.folder(folder.id), detail))
                    details.push_back(detail);
                else
                    listed.push_back(folder);
            }
            return true;
        });
}

void InMemoryDocumentServer::answerCaches() {
    // Without paths, returns all folders.
    const auto foldersOf = [this](const StovraPaths& paths) {
        std::vector<DocumentStore::Folder*> folders;
        for (const VyreFilename& path : paths.empty() ? StovraPaths{VyreFilename(store.workingFolder)} : paths) {
            DocumentStore::Folder* const top = store.folder(store.documentPath(path));
            if (!top) continue;
            folders.push_back(top);
            const auto below = store.folders(top->id, true);
            folders.insert(folders.end(), below.begin(), below.end());
        }
        return folders;
    };
    answer<&StovraSlots::releaseFoldersSlot>([this, foldersOf](const StovraPaths& paths, StovraFolderCache& cache) {
        for (const DocumentStore::Folder* folder : foldersOf(paths)) {
            auto& entries = cache[VyreFilename(store.localPath(folder->path))];
            entries.clear();
            for (const DocumentStore::File* file : store.files(folder->id, false)) {
                StovraFolderEntry& entry = entries.emplace_back();
                entry.path = VyreFilename(store.localPath(file->path));
                entry.properties = {file->properties.begin(), file->properties.end()};
                for (const std::int64_t used : file->latest().uses)
                    if (const auto* other = store.file(used)) entry.fileNames.emplace_back(other->path);
            }
        }
        return 0;
    });
    answer<&StovraSlots::loadEntityRecordsSlot>([this, foldersOf](const StovraPaths& paths, StovraEntityCache& cache) {
        const auto enter = [&](DocumentStore::File* file) {
            cache[VyreFilename(store.localPath(file->path))] = recordOfFile(file);
        };
        for (const VyreFilename& path : paths)
            if (DocumentStore::File* const file = fileAtLocalPath(path)) enter(file);
        for (const DocumentStore::Folder* folder : foldersOf(paths))
            for (DocumentStore::File* file : store.files(folder->id, false)) enter(file);
        return 0;
    });
}
