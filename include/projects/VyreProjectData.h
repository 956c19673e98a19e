#pragma once

#include <map>
#include <set>
#include <tuple>
#include <vector>

#include "projects/VyreDataShortcuts.h"

class VyreDatabaseDataVyreBase;

// What a drawing has to do with projects: the references in it, by their ids, and objects that others have listed.
//
// It is told what happens to them. Here that has no effect.
class VyreProjectData {
public:
    explicit VyreProjectData(OxDbDatabase* drawing = nullptr) : drawing_(drawing) {}
    virtual ~VyreProjectData();
    VyreProjectData(const VyreProjectData&) = delete;
    VyreProjectData& operator=(const VyreProjectData&) = delete;

    // Of the working drawing for null; null for a drawing without data. The drawing is the one that
    // `collectSourceMasterFileIds` means from now on.
    static VyreProjectData* getProjectData(OxDbDatabase* drawing = nullptr);

    // --- references ---
    using References = std::map<OxDbObjectId, VyreDataShortcutKey>;
    const References& references() const { return references_; }
    void setDataShortcutKey(OxDbObjectId id, const VyreDataShortcutKey& key) { references_[id] = key; }
    void removeDataShortcutKey(OxDbObjectId id) { references_.erase(id); }

    // --- what happens to them ---
    virtual void synchronizationStarts() {}
    virtual void synchronizationRuns() {}
    virtual void referenceSynchronized(OxDbObjectId /*id*/, std::int64_t /*masterFileId*/, std::int32_t /*version*/) {}
    virtual void referenceErased(OxDbObjectId id) { removeDataShortcutKey(id); }

    // Applies the updates that entities in the model space wait for.
    virtual void processModelSpace(OxDbDatabase* drawing);

    // --- listed objects, in the order of their listing ---
    struct ListedObject {
        std::uint64_t id = 0;  // an object's
        std::int64_t value = 0;
        std::int32_t state = 0;
    };
    virtual void addListedObject(const ListedObject& object) { listedObjects_.push_back(object); }
    virtual void getListedObjects(std::vector<ListedObject>& objects) const { objects = listedObjects_; }
    virtual void removeListedObject(std::uint64_t id);
    virtual void setListedObjectState(std::uint64_t id, std::int32_t state);
    // Appends those of the drawings that the listed references come from, each once.
    virtual void collectSourceMasterFileIds(std::vector<std::int64_t>& ids) const;

    // A drawing with a project uses that project's shortcuts. Modules that know it set it in the working-database hook
    // (DatabaseHooks.h) and load the project's file into `DrawingReferences::ofProject` there.
    CString project;
    bool firstFlag = false, secondFlag = false;

private:
    OxDbDatabase* drawing_;
    References references_;
    std::vector<ListedObject> listedObjects_;
};

// References that drawings attached to this one hold, and that have been brought up to date: others with the same
// shortcut take their data from there, and the source drawing needn't be read. `published`: what the key stands for.
class SourceMemo {
public:
    // The null id when there is none, or no more.
    OxDbObjectId find(const VyreDataShortcutKey& key, const VyreDataShortcutValue& published) const {
        if (references_.empty()) return {};
        const auto found = references_.find(placeOf(key, published));
        return found != references_.end() && found->second.database() ? found->second : OxDbObjectId();
    }
    void remember(const VyreDataShortcutKey& key, const VyreDataShortcutValue& published, OxDbObjectId reference) {
        references_[placeOf(key, published)] = reference;
    }
    void clear() { references_.clear(); }

private:
    // Objects that nobody has published may have the same name.
    using Place = std::tuple<CString, CString, CString, OxDbHandle>;
    static Place placeOf(const VyreDataShortcutKey& key, const VyreDataShortcutValue& published) {
        return {key.getShortcutFilePath(), key.objectType, published.getSourceFileName().MakeLower(),
                published.handle()};
    }
    std::map<Place, OxDbObjectId> references_;
};

// Applies the update that an entity waits for, and tells the project of a reference that is in step with its source.
// Always true: whoever walks through entities goes on.
bool notifySynchronizedReference(const OxDbObjectId& id, VyreProjectData* project);

// All that is kept of references for one drawing, as long as it's open.
struct DrawingReferences {
    explicit DrawingReferences(VyreDatabaseDataVyreBase& data);
    // Null means the working drawing; the answer is null for a drawing without data.
    static DrawingReferences* of(OxDbDatabase* drawing);

    VyreDataShortcuts own, ofProject;
    VyreProjectData project;
    // All references, also those that the project isn't told of, by the handle of what they show. Who asks looks at the
    // key itself: it may have had another one before.
    std::set<std::pair<OxDbHandle, OxDbObjectId>> bySource;
    SourceMemo attached;
};
