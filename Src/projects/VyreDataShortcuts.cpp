#include "projects/VyreDataShortcuts.h"

#include <algorithm>
#include <tuple>
#include <unordered_map>
#include <unordered_set>

#include "docmanagement/VyreStovraManager.h"
#include "machine/Files.h"
#include "projects/VyreProjectData.h"
#include "projects/base/ObjectTypes.h"

// Returns whether references to this object may use the value. If the value was made from the key of a reference, it is
// only valid for the same object.
static bool isFor(const VyreDataShortcutValue& value, const CString& drawing, OxDbHandle object) {
    return !value.uses(VyreDataShortcutValue::kMadeFromKey) ||
           (value.handle() == object && value.getSourceFileName().CompareNoCase(drawing) == 0);
}

// The contents of a collection. Collections that have read the same project file share them.
struct VyreDataShortcuts::Contents {
    // Hash and comparison for an index by local path and type. Most look-ups use this index, because searching the
    // sorted map is much slower.
    struct PathAndType {
        using is_transparent = void;
        using Place = VyreDataShortcutKeyCompare::Place;
        static Place placeOf(const Place& place) { return place; }
        static Place placeOf(Position at) { return at->first; }
        std::size_t operator()(const auto& entry) const {
            const Place place = placeOf(entry);
            return std::hash<std::u16string_view>()(place.path) ^ place.type.size();
        }
        bool operator()(const auto& a, const auto& b) const {
            const Place x = placeOf(a), y = placeOf(b);
            return sameText(x.path, y.path) && sameText(x.type, y.type);
        }
    };
    // An entry of the index by master file and handle. The index is created when it is first needed. If a key has no
    // handle, the handle of its value is used instead. The value's handle may change, so such a key is entered with the
    // handle 0.
    struct Place {
        std::int64_t masterFileId;
        OxDbHandle handle;
        bool operator==(const Place&) const = default;
    };
    struct Hash {
        std::size_t operator()(const Place& place) const {
            return static_cast<std::size_t>(place.masterFileId) * 0x9E3779B97F4A7C15 ^ place.handle.value();
        }
    };
    using Index = std::unordered_multimap<Place, Position, Hash>;

    Map map;
    std::vector<Map::node_type> replaced;
    // An unpublished object is identified by a reference's key. Several such objects may have the same name but
    // different sources. `map` contains the first one, and `otherUnpublished` contains the rest.
    using UnpublishedSource = std::tuple<CString, CString, CString, OxDbHandle>;  // path, type, drawing, handle
    std::map<UnpublishedSource, VyreDataShortcutValue> otherUnpublished;
    std::unordered_set<Position, PathAndType, PathAndType> byPath;
    std::unique_ptr<Index> byMasterFile;
    bool hasDocumentPaths = false;
    CString documentRoot;  // the folder for "$" when the local paths were created

    void enter(Index& index, Position at) {
        const VyreDataShortcutKey& key = at->first;
        if (key.masterFileId >= 0)
            index.emplace(Place{key.masterFileId, key.handle.low() ? key.handle : OxDbHandle()}, at);
    }

    Position find(const VyreDataShortcutKeyCompare::Place& place) {
        if (byPath.empty()) {
            decltype(byPath) all;
            for (auto at = map.begin(); at != map.end(); ++at) all.insert(at);
            byPath = std::move(all);
        }
        const auto found = byPath.find(place);
        return found == byPath.end() ? map.end() : *found;
    }

    VyreDataShortcutValue* findByMasterFile(const VyreDataShortcutKey& key, const CString& source) {
        if (key.masterFileId < 0) return nullptr;
        if (!byMasterFile) {
            auto all = std::make_unique<Index>(map.size());
            for (auto at = map.begin(); at != map.end(); ++at) enter(*all, at);
            byMasterFile = std::move(all);
        }
        Position first = map.end();
        const auto look = [&](OxDbHandle handle, auto&& matches) {
            const auto [from, to] = byMasterFile->equal_range({key.masterFileId, handle});
            for (auto entry = from; entry != to; ++entry) {
                const Position at = entry->second;
                // Not all references name their source drawing. The master file and the handle must then suffice.
                if (!matches(*at) || !(source.IsEmpty() || isFor(at->second, source, key.handle))) continue;
                if (first == map.end() || map.key_comp()(at->first, first->first)) first = at;
            }
        };
        look(OxDbHandle(), [&](const auto& entry) { return entry.second.handle() == key.handle; });
        if (key.handle.low()) look(key.handle, [](const auto&) { return true; });
        return first == map.end() ? nullptr : &first->second;
    }

    // The next look-up creates the indices again.
    void clearIndices() {
        byPath.clear();
        byMasterFile.reset();
    }

    // If "$" now stands for another folder, updates the local paths and sorts the shortcuts again.
    void updateLocalPaths() {
        if (!hasDocumentPaths) return;
        const CString root = VyreStovraManager::getLocalPath(u"$").text();
        if (root == documentRoot) return;
        std::vector<CString> paths;  // allocate all memory before changing the map
        for (const auto& [key, value] : map) paths.push_back(key.getShortcutFilePath());
        replaced.reserve(replaced.size() + map.size());
        documentRoot = root;
        clearIndices();
        Map former = std::exchange(map, {});
        for (CString& path : paths) {
            auto entry = former.extract(former.begin());
            entry.key().localPath = std::move(path);
            // Two paths may now lead to the same file. Keep the shortcut that is replaced, because other code may have
            // a pointer to it.
            auto placed = map.insert(std::move(entry));
            if (placed.inserted) continue;
            if (placed.position->second.xmlFilePath.IsEmpty()) placed.position->second = placed.node.mapped();
            replaced.push_back(std::move(placed.node));
        }
    }
};

// All existing collections. They are searched for contents that can be shared.
static std::vector<VyreDataShortcuts*>& collections() {
    static std::vector<VyreDataShortcuts*> all;
    return all;
}

VyreDataShortcuts::VyreDataShortcuts() : contents_(std::make_shared<Contents>()) {
    collections().push_back(this);
}

VyreDataShortcuts::~VyreDataShortcuts() {
    std::erase(collections(), this);
}

VyreDataShortcuts* VyreDataShortcuts::getDataShortcuts(OxDbDatabase* drawing) {
    DrawingReferences* const references = DrawingReferences::of(drawing);
    if (!references) return nullptr;
    return references->project.project.IsEmpty() ? &references->own : &references->ofProject;
}

VyreDataShortcuts::Contents& VyreDataShortcuts::contents() const {
    contents_->updateLocalPaths();
    return *contents_;
}

const VyreDataShortcuts::Map& VyreDataShortcuts::entries() const {
    return contents().map;
}

VyreDataShortcuts::Position VyreDataShortcuts::begin() {
    return contents().map.begin();
}

VyreDataShortcuts::Position VyreDataShortcuts::end() {
    return contents().map.end();
}

bool VyreDataShortcuts::addShortcut(VyreDataShortcutKey key, VyreDataShortcutValue value) {
    Contents& contents = this->contents();
    CString localPath = key.getShortcutFilePath();
    const bool isDocumentPath = key.shortcutFile[0] == u'$';
    VyreStoredShortcutKey stored{std::move(key), std::move(localPath)};
    // If the shortcut exists, `try_emplace` doesn't move its arguments.
    auto [at, isNew] = contents.map.try_emplace(std::move(stored), std::move(value));
    if (!isNew) {
        if (!at->second.xmlFilePath.IsEmpty()) return false;
        // Also replace the key, because the shortcut may have belonged to another object of this name. If it is the
        // same object, keep the id of its master file, which project files may lack.
        if (stored.masterFileId < 0 && stored.handle == at->first.handle) stored.masterFileId = at->first.masterFileId;
        contents.byPath.erase(at);
        contents.byMasterFile.reset();
        auto entry = contents.map.extract(at);
        entry.key() = std::move(stored);
        entry.mapped() = std::move(value);
        at = contents.map.insert(std::move(entry)).position;
    }
    try {
        if (!contents.byPath.empty()) contents.byPath.insert(at);
        if (contents.byMasterFile) contents.enter(*contents.byMasterFile, at);
    } catch (...) {
        contents.clearIndices();
        throw;
    }
    if (isDocumentPath && !std::exchange(contents.hasDocumentPaths, true))
        contents.documentRoot = VyreStovraManager::getLocalPath(u"$").text();
    return true;
}

void VyreDataShortcuts::clear() {
    contents_ = std::make_shared<Contents>();
    projectFile_ = {};
}

bool VyreDataShortcuts::findSharedProjectFileShortcuts(const VyreFilename& file) {
    for (const VyreDataShortcuts* other : collections()) {
        const auto& [path, lastWrite] = other->projectFile_;
        if (other == this || path.isEmpty() || path.text().CompareNoCase(file) != 0) continue;
        if (!isFileFrom(path, lastWrite)) continue;
        contents_ = other->contents_;
        projectFile_ = other->projectFile_;
        return true;
    }
    return false;
}

// --- finding values and keys ---

VyreDataShortcuts::Position VyreDataShortcuts::find(const VyreDataShortcutKey& key) {
    const CString path = key.getShortcutFilePath();
    return contents().find({path, key.objectType, key.handle});
}

// Returns the source drawing of an unpublished object. The result isn't stored, because files may be created or deleted
// at any time.
static CString sourceOf(const VyreDataShortcutKey& key) {
    const CString source = key.getSourceFileName(), path = key.getShortcutFilePath();
    const bool isNamed =
        sameText(path.View().substr(0, source.GetLength()), source) && path[source.GetLength()] == u':';
    const CString drawing = isNamed ? CString() : splitShortcutPath(path).drawing;
    if (drawing.IsEmpty() || exists(source)) return source;
    return VyreDataShortcuts::resolveDrawingPath(VyreFilename(drawing)).text();
}

static VyreDataShortcutValue makeValue(const VyreDataShortcutKey& key, const CString& source) {
    VyreDataShortcutValue value;
    value.setObjectName(splitShortcutPath(key.getShortcutFilePath()).name);
    value.setObjectType(key.objectType);
    value.setSourceFileName(source);
    value.setHandle(key.handle);
    value.setUseHandle(true);
    value.setUse(value.kMadeFromKey, true);
    return value;
}

VyreDataShortcutValue* VyreDataShortcuts::findValue(const VyreDataShortcutKey& key, bool create) {
    const Position found = find(key);
    VyreDataShortcutValue* const present = found == contents_->map.end() ? nullptr : &found->second;
    if (present && !present->uses(present->kMadeFromKey)) return present;
    const CString source = sourceOf(key);
    if (present && isFor(*present, source, key.handle)) return present;
    if (VyreDataShortcutValue* const published = contents_->findByMasterFile(key, source)) return published;
    if (!present && !create) return nullptr;

    if (!present) {
        addShortcut(key, makeValue(key, source));
        return &find(key)->second;
    }
    Contents::UnpublishedSource other{found->first.localPath, key.objectType, CString(source).MakeLower(), key.handle};
    return &contents_->otherUnpublished.try_emplace(std::move(other), makeValue(key, source)).first->second;
}

const VyreDataShortcutKey* VyreDataShortcuts::findKey(const CString& path, const CString& objectType) {
    for (const auto& [key, value] : entries())
        if (foldAlignmentTypes(key.objectType) == objectType.View() && key.localPath == path) return &key;
    return nullptr;
}

void VyreDataShortcuts::listShortcutsOfType(const CString& objectType, std::vector<Position>& positions) {
    VyreDataShortcuts* const shortcuts = getDataShortcuts();
    if (!shortcuts) return;
    for (Position at = shortcuts->begin(); at != shortcuts->end(); ++at)
        if (foldAlignmentTypes(at->second.objectType()) == objectType.View()) positions.push_back(at);
}
