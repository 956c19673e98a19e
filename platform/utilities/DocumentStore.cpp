#include "utilities/DocumentStore.h"

#include <algorithm>
#include <set>

#include "machine/Files.h"
#include "machine/Times.h"
#include "machine/VyreFilename.h"

namespace {

template <class Map>
auto* valueAt(Map& map, const typename Map::key_type& key) {
    const auto found = map.find(key);
    return found == map.end() ? nullptr : &found->second;
}

// Returns the path in the form "$/A/B", or an empty string if it isn't a document path.
CString cleanPath(TextView path) {
    CString clean;
    for (const CString& element : VyreFilename(path).normalised().split()) {
        if (!clean.IsEmpty()) clean += u'/';
        clean += element;
    }
    return clean == u"$" || clean.Left(2) == u"$/" ? clean : CString();
}

// Returns whether a name can't lead to another folder. This matters because documents are stored in local files under
// their names.
bool isPlainName(const CString& name) {
    return !name.IsEmpty() && name != u"." && name != u".." && name.FindOneOf(u"/\\:") < 0;
}

}  // namespace

DocumentStore::DocumentStore(const CString& folder) : workingFolder(folder) {
    const Id id = newId();
    folders_[id] = {id, none, u"$", u"$", nowSeconds(), {}};
    idOfPath_[u"$"] = id;
}

DocumentStore::Folder* DocumentStore::folder(Id id) {
    return valueAt(folders_, id);
}

DocumentStore::Folder* DocumentStore::folder(TextView path) {
    const Id* id = valueAt(idOfPath_, cleanPath(path));
    return id ? folder(*id) : nullptr;
}

DocumentStore::File* DocumentStore::file(Id id) {
    const Id* ofVersion = valueAt(fileOfVersion_, id);
    return valueAt(files_, ofVersion ? *ofVersion : id);
}

DocumentStore::File* DocumentStore::file(TextView path) {
    const Id* id = valueAt(idOfPath_, cleanPath(path));
    return id ? file(*id) : nullptr;
}

std::vector<DocumentStore::Folder*> DocumentStore::folders(Id parent, bool allLevels) {
    std::vector<Folder*> found;
    // A folder always has a higher id than its parent, so a single pass in the order of ids finds each parent before
    // its children.
    std::set<Id> parents{parent};
    for (auto& [id, folder] : folders_) {
        if (folder.parent == none || !parents.contains(folder.parent)) continue;
        found.push_back(&folder);
        if (allLevels) parents.insert(id);
    }
    return found;
}

std::vector<DocumentStore::File*> DocumentStore::files(Id folder, bool allLevels) {
    std::set<Id> places{folder};
    if (allLevels)
        for (const Folder* below : folders(folder, true)) places.insert(below->id);

    std::vector<File*> found;
    for (auto& [id, file] : files_)
        if (places.contains(file.folder)) found.push_back(&file);
    return found;
}

std::vector<DocumentStore::File*> DocumentStore::filesNamed(TextView name) {
    std::vector<File*> found;
    for (auto& [id, file] : files_)
        if (file.name.CompareNoCase(name) == 0) found.push_back(&file);
    return found;
}

std::vector<DocumentStore::File*> DocumentStore::filesUsing(Id used) {
    std::vector<File*> found;
    for (auto& [id, file] : files_)
        if (std::ranges::find(file.latest().uses, used) != file.latest().uses.end()) found.push_back(&file);
    return found;
}

bool DocumentStore::isFree(const Folder& parent, const CString& name) const {
    return isPlainName(name) && !idOfPath_.contains(parent.path + u"/" + name);
}

DocumentStore::Folder* DocumentStore::makeFolder(Id parentId, const CString& name) {
    const Folder* parent = folder(parentId);
    if (!parent || !isFree(*parent, name)) return nullptr;

    const Id id = newId();
    Folder& made = folders_[id] = {id, parentId, name, parent->path + u"/" + name, nowSeconds(), {}};
    idOfPath_[made.path] = id;
    return &made;
}

DocumentStore::Folder* DocumentStore::makeFolderTree(TextView path) {
    if (Folder* there = folder(path)) return there;
    const VyreFilename clean(cleanPath(path));
    if (clean.isEmpty()) return nullptr;
    const Folder* parent = makeFolderTree(clean.withoutLast().text());
    return parent ? makeFolder(parent->id, clean.last()) : nullptr;
}

DocumentStore::File* DocumentStore::addFile(Id folderId, const CString& name, Version version) {
    const Folder* parent = folder(folderId);
    if (!parent || !isFree(*parent, name)) return nullptr;

    const Id id = newId();
    File& added = files_[id] = {id, folderId, name, parent->path + u"/" + name, {}, {}};
    idOfPath_[added.path] = id;
    checkIn(id, std::move(version));
    return &added;
}

const DocumentStore::Version* DocumentStore::checkIn(Id id, Version version) {
    File* const target = valueAt(files_, id);
    if (!target) return nullptr;
    version.id = newId();
    version.made = nowSeconds();
    fileOfVersion_[version.id] = id;
    return &target->versions.emplace_back(std::move(version));
}

bool DocumentStore::setProperties(TextView path, const Properties& properties) {
    File* const target = file(path);
    Folder* const place = target ? nullptr : makeFolderTree(path);
    if (!target && !place) return false;
    for (const auto& [name, value] : properties) (target ? target->properties : place->properties)[name] = value;
    return true;
}

CString DocumentStore::documentPath(TextView localPath) const {
    const VyreFilename path(localPath), base(workingFolder);
    if (!path.isBelow(base)) return {};
    return cleanPath(CString(u"$\\") + path.relativeTo(base).text());
}

CString DocumentStore::localPath(TextView documentPath) const {
    const CString path = cleanPath(documentPath);
    if (path.IsEmpty()) return {};
    VyreFilename local(workingFolder);
    if (path.GetLength() > 2) local.append(path.Mid(2));
    return local.normalised().text();
}

bool DocumentStore::fetch(const File& file) const {
    const VyreFilename local(localPath(file.path));
    return local.prepareForWriting() && writeWholeFile(local.text(), file.latest().content);
}
