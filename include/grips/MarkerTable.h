#pragma once

#include <set>

#include "Utils/VyreULHashTableT.h"
#include "grips/SelectionSet.h"

// The selected parts of one entity, identified by their markers.
struct VyreSubentityIdSet {
    std::set<std::int64_t> markers;
    std::uint32_t flags = 0;

    bool isMarked() const { return flags & 1; }
    void setMarked(bool on) { flags = on ? flags | 1 : flags & ~1u; }
};

// Tells which parts of which entities are selected.
//
//     const VyreMarkerTable selected(set);
//     if (selected.hasMarker(road.objectId(), lane)) …
//
// The keys are object ids. The table owns its records, so use the inherited functions of the hash table only for
// reading.
class VyreMarkerTable : public VyreULPtrHashTable {
public:
    VyreMarkerTable() = default;
    explicit VyreMarkerTable(VyreSelSet& selection);
    ~VyreMarkerTable() override;

    // Returns the entity's record, or null if memory runs out.
    VyreSubentityIdSet* addMarker(OxDbObjectId entity, std::int64_t marker);
    bool getMarkers(OxDbObjectId entity, VyreSubentityIdSet*& record, bool create = false);
    bool hasMarker(OxDbObjectId entity, std::int64_t marker) const;
    // Returns false if the entity has no record.
    bool removeEntry(OxDbObjectId entity);
    // Also removes the entity's record if this was its last marker. Returns false if the entity has no such marker.
    bool removeMarker(OxDbObjectId entity, std::int64_t marker);
    void clear();
    // Returns the first record, or null if the table is empty. `get_next` returns the following ones.
    VyreSubentityIdSet* getFirst(OxDbObjectId& entity) const;
    // Writes the table to the host's command line.
    void dump() const;

private:
    VyreSubentityIdSet* find(OxDbObjectId entity) const {
        return static_cast<VyreSubentityIdSet*>(get(entity.value()));
    }
    VyreSubentityIdSet* findOrMake(OxDbObjectId entity);
    template <class Call>
    void forEach(Call&& call) const;
};

// Adds each item to `index`, by its entity's id. Don't use the index after the selection has changed or has been
// destroyed.
void indexSelection(VyreSelSet& selection, VyreULPtrHashTable& index);
