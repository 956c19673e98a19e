#pragma once

#include <set>

#include "Utils/VyreULHashTableT.h"
#include "grips/SelectionSet.h"

// The parts of one entity that are selected, by their markers.
struct VyreSubentityIdSet {
    std::set<std::int64_t> markers;
    std::uint32_t flags = 0;

    bool isMarked() const { return flags & 1; }
    void setMarked(bool on) { flags = on ? flags | 1 : flags & ~1u; }
};

// Which parts of which entities are selected.
//
//     const VyreMarkerTable selected(set);
//     if (selected.hasMarker(road.objectId(), lane)) …
//
// The keys are object ids. The further operations of the hash table read it; its records belong to this one.
class VyreMarkerTable : public VyreULPtrHashTable {
public:
    VyreMarkerTable() = default;
    explicit VyreMarkerTable(VyreSelSet& selection);
    ~VyreMarkerTable() override;

    // The entity's record; null when there is no memory for one.
    VyreSubentityIdSet* addMarker(OxDbObjectId entity, std::int64_t marker);
    bool getMarkers(OxDbObjectId entity, VyreSubentityIdSet*& record, bool create = false);
    bool hasMarker(OxDbObjectId entity, std::int64_t marker) const;
    // False when there was none.
    bool removeEntry(OxDbObjectId entity);
    // An entity without markers leaves the table.
    bool removeMarker(OxDbObjectId entity, std::int64_t marker);
    void clear();
    // The first record; `get_next` goes on.
    VyreSubentityIdSet* getFirst(OxDbObjectId& entity) const;
    // On the host's command line.
    void dump() const;

private:
    VyreSubentityIdSet* find(OxDbObjectId entity) const {
        return static_cast<VyreSubentityIdSet*>(get(entity.value()));
    }
    VyreSubentityIdSet* findOrMake(OxDbObjectId entity);
    template <class Call>
    void forEach(Call&& call) const;
};

// Adds each item under its entity's id. The index must not outlive the set, nor any change of it.
void indexSelection(VyreSelSet& selection, VyreULPtrHashTable& index);
