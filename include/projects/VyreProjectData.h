#pragma once

#include <map>
#include <optional>
#include <set>
#include <tuple>
#include <vector>

#include "database/OxDbDatabaseReactor.h"
#include "projects/VyreDataShortcuts.h"

class VyreDatabaseDataVyreBase;

// Data about a drawing's role in projects: its data references by id, and a list of objects that other modules
// maintain.
//
// Other modules can derive classes from this one, to be notified of what happens to the references.
class VyreProjectData {
public:
    VyreProjectData() = default;
    virtual ~VyreProjectData();
    VyreProjectData(const VyreProjectData&) = delete;
    VyreProjectData& operator=(const VyreProjectData&) = delete;

    // If `drawing` is null, uses the working drawing. Returns null if the drawing has no data of this module.
    static VyreProjectData* getProjectData(OxDbDatabase* drawing = nullptr);

    // --- references ---
    using References = std::map<OxDbObjectId, VyreDataShortcutKey>;
    const References& references() const { return references_; }
    void setDataShortcutKey(OxDbObjectId id, const VyreDataShortcutKey& key) { references_[id] = key; }
    void removeDataShortcutKey(OxDbObjectId id) { references_.erase(id); }

    // --- notifications about references ---
    virtual void synchronizationStarts() {}
    virtual void synchronizationRuns() {}
    virtual void referenceSynchronized(OxDbObjectId /*id*/, std::int64_t /*masterFileId*/, std::int32_t /*version*/) {}
    virtual void referenceErased(OxDbObjectId id) { removeDataShortcutKey(id); }

    // Applies all pending updates of references in model space.
    virtual void processModelSpace(OxDbDatabase* drawing);

    // --- listed objects, in the order in which they were added ---
    struct ListedObject {
        std::uint64_t id = 0;  // the id of an object
        std::int64_t value = 0;
        std::int32_t state = 0;
    };
    virtual void addListedObject(const ListedObject& object) { listedObjects_.push_back(object); }
    virtual void getListedObjects(std::vector<ListedObject>& objects) const { objects = listedObjects_; }
    virtual void removeListedObject(std::uint64_t id);
    virtual void setListedObjectState(std::uint64_t id, std::int32_t state);
    // Appends the master-file ids of the source drawings of the listed references. Each id is appended once.
    virtual void collectSourceMasterFileIds(std::vector<std::int64_t>& ids) const;

    // The name of the drawing's project, if it has one. The drawing then uses the project's shortcuts. Modules that
    // know the project set its name in the working-database hook (DatabaseHooks.h), and there load the project's file
    // into `DrawingReferences::ofProject`.
    CString project;
    bool firstFlag = false, secondFlag = false;

private:
    References references_;
    std::vector<ListedObject> listedObjects_;
};

// Remembers references in attached drawings that have been updated. Other references to the same object then copy the
// data from these references, so that the source drawing needn't be read. `published` is the value that belongs to the
// key.
class UpdatedAttachedReferences {
public:
    // Returns the null id if there is no such reference, or if its drawing has been closed.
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
    // Identifies a source object: path, type, source drawing and handle. The path alone isn't enough, because several
    // objects that were never published may have the same path.
    using Place = std::tuple<CString, CString, CString, OxDbHandle>;
    static Place placeOf(const VyreDataShortcutKey& key, const VyreDataShortcutValue& published) {
        return {key.getShortcutFilePath(), key.objectType, published.getSourceFileName().MakeLower(),
                published.handle()};
    }
    std::map<Place, OxDbObjectId> references_;
};

// Applies the pending update of an entity. If the entity is then a synchronised reference, notifies the project. Always
// returns true, because callers use the result to continue a loop.
bool notifySynchronizedReference(const OxDbObjectId& id, VyreProjectData* project);

// Everything that is stored about references while a drawing is open.
//
// References contain the lengths of their sources in the unit of their drawing. When this unit changes, the data of all
// references are marked as outdated, so that the next synchronization copies them again.
struct DrawingReferences final : OxDbDatabaseReactor {
    explicit DrawingReferences(VyreDatabaseDataVyreBase& data);
    ~DrawingReferences() override;
    // If `drawing` is null, uses the working drawing. Returns null if the drawing has no data of this module.
    static DrawingReferences* of(OxDbDatabase* drawing);

    // If the drawing's unit isn't the same as at the last call, marks the data of all references as outdated. Must be
    // called before data are copied to references: if a transaction has changed the unit, this object is only notified
    // at the end of the transaction.
    void followUnit();
    void objectOpenedForModify(const OxDbDatabase* drawing, const OxDbObject* object) override;
    void objectModified(const OxDbDatabase* drawing, const OxDbObject* object) override;

    VyreDataShortcuts own, ofProject;
    VyreProjectData project;
    // All references of the drawing, by the handle of their source object. This includes references that `project`
    // isn't notified of. An entry may be outdated if the reference's key has changed, so always check the key.
    std::set<std::pair<OxDbHandle, OxDbObjectId>> bySource;
    UpdatedAttachedReferences attached;

private:
    OxDbDatabase& drawing_;
    // The drawing's units at the last call of `followUnit` (VyreUnitConverter::getDrawingUnits).
    std::optional<std::pair<std::uint32_t, std::uint32_t>> units_;
};
