#pragma once

#include <set>

#include "Utils/VyreULHashTableT.h"
#include "grips/SelectionSet.h"

// The selected parts of one entity. Each part is identified by its marker, a number that the host reports when the part
// is picked.
struct VyreSubentityIdSet {
    std::set<std::int64_t> markers;
    std::uint32_t flags = 0;

    bool isMarked() const { return flags & 1; }
    void setMarked(bool on) { flags = on ? flags | 1 : flags & ~1u; }
};

// Stores which parts of which entities are selected.
//
//     const VyreMarkerTable selected(set);
//     if (selected.hasMarker(road.objectId(), lane)) …
//
// The table has a record for each entity, and the entity's object id is the key. The table owns its records, so don't
// add or remove any by the inherited functions of the hash table.
class VyreMarkerTable : public VyreULPtrHashTable {
public:
    VyreMarkerTable() = default;
    explicit VyreMarkerTable(VyreSelSet& selection);
    ~VyreMarkerTable() override;

    // Returns the record of the entity, or null if memory runs out.
    VyreSubentityIdSet* addMarker(OxDbObjectId entity, std::int64_t marker);
    bool getMarkers(OxDbObjectId entity, VyreSubentityIdSet*& record, bool create = false);
    bool hasMarker(OxDbObjectId entity, std::int64_t marker) const;
    // Returns false if the entity has no record.
    bool removeEntry(OxDbObjectId entity);
    // Removes a marker from the entity's record. If it was the last marker, the whole record is removed. Returns false
    // if the entity has no such marker.
    bool removeMarker(OxDbObjectId entity, std::int64_t marker);
    void clear();
    // Returns the first record and sets `entity` to the id of the entity that it belongs to. Returns null if the table
    // is empty. The inherited function `get_next` returns the other records.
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

// Adds the items of a selection to the hash table `index`. The key of an item is the object id of its entity. The
// selection still owns the items, so don't use `index` after the selection has changed or has been destroyed.
void indexSelection(VyreSelSet& selection, VyreULPtrHashTable& index);
