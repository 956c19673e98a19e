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
    // The entities of a class by the hashes of their names, which are tested anyway. Nearly every name has one entity,
    // so there is no memory of its own for each; the others are in `several`.
    class OfClass {
    public:
        void add(const CString& name, OxDbObjectId id);
        // The first that `test` finds good, in the drawing's order.
        template <class Test>
        OxDbObjectId find(const CString& name, Test&& test);

        std::size_t seen = 0;       // of the drawing's objects
        bool areWorkedOut = false;  // by the class itself: nobody tells when these names change

    private:
        struct Slot {
            std::size_t hash = 0;  // 0: free
            OxDbObjectId id;       // null: see `several_`
        };
        Slot& slotOf(std::size_t hash);
        void grow();

        std::vector<Slot> slots_ = std::vector<Slot>(16);  // open addressing
        std::size_t used_ = 0;
        std::unordered_map<std::size_t, std::set<OxDbObjectId>> several_;
    };
    void lookAtNewObjects(const OxRxClass* oxClass, OfClass& entities);
    static void look(OxDbObjectId id, OfClass& entities);

    OxDbDatabase& drawing_;
    std::unordered_map<const OxRxClass*, OfClass> classes_;
    ObjectStore::Moment moment_;
};
