#pragma once

#include <map>
#include <unordered_map>
#include <vector>

#include "runtime/OxDbObjectId.h"

class OxDbIdMapping;

// An ordered list of objects that something refers to. Callers add the objects one by one, or all at once with `fill`.
class KivReferenceCollector {
public:
    KivReferenceCollector() = default;
    KivReferenceCollector(int /*mode*/, const OxDbObject* entity, const OxDbIdMapping* /*mapping*/) : object_(entity) {}

    void bind(const OxDbObject* object) { object_ = object; }
    void addObject(OxDbObjectId id) { ids.push_back(id); }
    void addEntity(OxDbObjectId id) { ids.push_back(id); }
    // Adds every id that the object files as a pointer, each only once, in the order of filing.
    Quarn::ErrorStatus fill();

    std::vector<OxDbObjectId> ids;

private:
    const OxDbObject* object_ = nullptr;
};

// Relations between the objects of a drawing. Each relation has a direction, and its opposite always exists as well: if
// A is the owner of B, then B is owned by A.
class KivRelations {
public:
    enum Kind {
        DisplayReferenceOf,
        DisplayReferenceFor,
        LocationReferenceOf,
        LocationReferenceFor,
        OwnerOf,
        OwnedBy,
        TwoWay
    };
    static constexpr Kind opposite(Kind kind) { return kind == TwoWay ? kind : static_cast<Kind>(kind ^ 1); }

    explicit KivRelations(const OxDbDatabase* drawing) : drawing_(drawing) {}

    // Adds the relation `DisplayReferenceFor` from the object to each of the collected objects. Removes all other
    // relations of this kind from the object.
    void setReferences(const OxDbObject& object, const KivReferenceCollector& references);
    void addRelation(OxDbObjectId source, OxDbObjectId target, Kind kind);
    // Removes all relations from and to the object.
    void removeRelations(OxDbObjectId id);

    // Returns the related objects and, in the same order, the kinds of the relations that lead to them. If `incoming`
    // is set, these are the kinds of the opposite relations, which lead from them to the object. The relations that
    // were added come first, in the order of adding. Owners and owned objects, which are read from the drawing, come
    // last.
    void related(OxDbObjectId id, bool incoming, std::vector<OxDbObjectId>& ids, std::vector<int>& kinds) const;
    // Returns the objects of the class and of derived classes.
    void objectsOfKind(const OxRxClass* oxClass, std::vector<OxDbObjectId>& ids) const;

private:
    struct Relation {
        OxDbObjectId target;
        Kind kind;
    };
    // The relations of one object, by number. The numbers give the order in which relations were added. The two
    // directions of a relation have numbers that differ only in the lowest bit, so `remove` finds both without
    // searching.
    using Relations = std::map<std::uint64_t, Relation>;
    void remove(OxDbObjectId source, std::uint64_t number, OxDbObjectId target);

    const OxDbDatabase* const drawing_;
    std::unordered_map<OxDbObjectId, Relations> relations_;
    std::uint64_t nextNumber_ = 0;
};

// Gives access to the relations of each drawing.
class KivRelationManager {
public:
    // Returns null if `isOff` is set.
    static KivRelationManager* instance();
    // Returns null if the drawing has no framework data, or if `hasNoRelations` is set.
    KivRelations* of(OxDbDatabase* drawing) const;

    static bool isOff;
    bool hasNoRelations = false;
};
