#pragma once

#include <map>
#include <unordered_map>
#include <vector>

#include "runtime/OxDbObjectId.h"

class OxDbIdMapping;

// An ordered list of objects that something refers to. Callers fill it one by one, or all at once with what an entity
// files.
class KivReferenceCollector {
public:
    KivReferenceCollector() = default;
    KivReferenceCollector(int /*mode*/, const OxDbObject* entity, const OxDbIdMapping* /*mapping*/) : object_(entity) {}

    void bind(const OxDbObject* object) { object_ = object; }
    void addObject(OxDbObjectId id) { ids.push_back(id); }
    void addEntity(OxDbObjectId id) { ids.push_back(id); }
    // Every id that the object points to, once, in filing order.
    Quarn::ErrorStatus fill();

    std::vector<OxDbObjectId> ids;

private:
    const OxDbObject* object_ = nullptr;
};

// How the objects of a drawing are related. A relation has a direction, and its opposite is always there too: what is
// "owner of" one way is "owned by" the other way.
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

    // The object is a display reference for each of these, and no longer for others.
    void setReferences(const OxDbObject& object, const KivReferenceCollector& references);
    void addRelation(OxDbObjectId source, OxDbObjectId target, Kind kind);
    // All that lead from or to the object.
    void removeRelations(OxDbObjectId id);

    // The related objects, and side by side the kinds of the relations that lead to them, or from them when `incoming`.
    // In the order of entering; owners and owned objects, which the drawing itself knows, come last.
    void related(OxDbObjectId id, bool incoming, std::vector<OxDbObjectId>& ids, std::vector<int>& kinds) const;
    // Objects of the class and of those derived from it.
    void objectsOfKind(const OxRxClass* oxClass, std::vector<OxDbObjectId>& ids) const;

private:
    struct Relation {
        OxDbObjectId target;
        Kind kind;
    };
    // By number, which tells the order of entering. Both directions of a relation have one, which differ in the last
    // bit alone, so that neither is searched for among thousands.
    using Relations = std::map<std::uint64_t, Relation>;
    void remove(OxDbObjectId source, std::uint64_t number, OxDbObjectId target);

    const OxDbDatabase* const drawing_;
    std::unordered_map<OxDbObjectId, Relations> relations_;
    std::uint64_t nextNumber_ = 0;
};

// The way to the relations of each drawing.
class KivRelationManager {
public:
    // Null while it is switched off.
    static KivRelationManager* instance();
    // Null for a drawing without data, and while relations are switched off.
    KivRelations* of(OxDbDatabase* drawing) const;

    static bool isOff;
    bool hasNoRelations = false;
};
