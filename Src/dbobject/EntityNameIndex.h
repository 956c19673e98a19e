#pragma once

#include <map>
#include <set>
#include <unordered_map>
#include <vector>

#include "atoms/VyreAtom.h"
#include "database/ObjectStore.h"
#include "database/OxDbDatabase.h"

class VyreDatabaseDataVyreBase;
class VyreImpEnt;

// Finds the entities of a drawing by class and name. Belongs to the drawing's data (VyreDatabaseDataVyreBase).
//
// The index contains all entities that have or had a name, and checks the present name of each entity that it finds. So
// it must be notified when an entity gets a name, but not when an entity loses its name, is erased or is restored.
// Entities that are new in the drawing are added at the next look-up.
class EntityNameIndex final : public OxDbDatabaseReactor {
public:
    explicit EntityNameIndex(VyreDatabaseDataVyreBase& data);
    ~EntityNameIndex() override { drawing_.removeReactor(this); }
    EntityNameIndex(const EntityNameIndex&) = delete;
    EntityNameIndex& operator=(const EntityNameIndex&) = delete;

    // Returns the first entity in the drawing that has this name and exactly this class. Ignores the entity `except`.
    OxDbObjectId find(const OxRxClass* oxClass, const CString& name, OxDbObjectId except);
    // Notifies the index that an entity gets a name. May be called before or after the change.
    static void noteName(const VyreImpEnt& entity, VyreAtom name);
    void objectOpenedForModify(const OxDbDatabase*, const OxDbObject* object) override { noteChange(*object); }
    void objectModified(const OxDbDatabase*, const OxDbObject* object) override { noteChange(*object); }

private:
    struct OfClass {
        void add(const CString& name, OxDbObjectId id) { byName.emplace(std::hash<CString>()(name), id); }
        // Reads the names of these entities again, and empties the set. Returns whether a computed name has changed.
        bool check(std::set<OxDbObjectId>& ids);

        // The ids of the entities, sorted by the hash of the entity's name. Entities with the same hash are sorted by
        // id, which is their order in the drawing. Different names may have the same hash, so the name itself must also
        // be checked.
        std::set<std::pair<std::size_t, OxDbObjectId>> byName;
        std::size_t seen = 0;                            // number of the drawing's objects that have been examined
        std::map<OxDbObjectId, VyreAtom> computedNames;  // last names of entities whose class computes their names
        std::set<OxDbObjectId> replaced;                 // ids that have led to another object since the last look-up
        std::set<OxDbObjectId> changed;                  // entities with computed names that may have changed
        std::uint32_t step = 0;                          // the undo step in which all computed names were last checked
        bool isInUse = false;                            // whether a look-up is under way
        bool dependOnEachOther = false;                  // whether names were computed by looking up others
    };

    // If the class of an entity computes its name, the name may change with the entity.
    void noteChange(const OxDbObject& object);
    void refresh(const OxRxClass* oxClass, OfClass& entities);
    void addNewObjects(const OxRxClass* oxClass, OfClass& entities);
    // Reads the name of an entity again. Returns whether it is a computed name that has changed.
    static bool updateEntry(OxDbObjectId id, OfClass& entities);

    OxDbDatabase& drawing_;
    std::unordered_map<const OxRxClass*, OfClass> classes_;
    ObjectStore::Moment moment_;
};
