#pragma once

#include <set>
#include <unordered_map>
#include <vector>

#include "atoms/VyreAtom.h"
#include "database/ObjectStore.h"

class VyreDatabaseDataVyreBase;
class VyreImpEnt;

// Finds the entities of a drawing by class and name. The drawing's data keep it.
//
// It remembers who has or had a name, and each answer is tested: so an entity only has to tell when it gets a name, and
// not when it loses one, is erased or comes back. New objects are looked at when the next name is asked for.
class EntityNameIndex {
public:
    explicit EntityNameIndex(VyreDatabaseDataVyreBase& data);

    // The first in the drawing's order, but not `except`. Only entities of this very class count.
    OxDbObjectId find(const OxRxClass* oxClass, const CString& name, OxDbObjectId except);
    // The entity is called so, or will be at once.
    static void tell(const VyreImpEnt& entity, VyreAtom name);

private:
    struct OfClass {
        void add(const CString& name, OxDbObjectId id) { byName.emplace(std::hash<CString>()(name), id); }

        // By the hashes of their names, which are tested anyway; equal ones in the drawing's order.
        std::set<std::pair<std::size_t, OxDbObjectId>> byName;
        std::size_t seen = 0;  // of the drawing's objects
        // Whose class works their names out itself: nobody tells when these change.
        std::set<OxDbObjectId> workedOut;
    };

    void lookAtNewObjects(const OxRxClass* oxClass, OfClass& entities);
    static void look(OxDbObjectId id, OfClass& entities);

    OxDbDatabase& drawing_;
    std::unordered_map<const OxRxClass*, OfClass> classes_;
    ObjectStore::Moment moment_;
};
