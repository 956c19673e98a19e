#pragma once

#include "grips/SelectionItem.h"

// The entities that the user has selected, in the order of their selection. The set owns its items. In the functions
// below, `chain` is the chain of values by which the host describes a selection (OxEdSelection.h).
class VyreSelSet {
public:
    using Items = std::vector<std::unique_ptr<VyreSelItem>>;

    // Add one entity. `marker` identifies the part of the entity that was picked, and `point` is where the user picked
    // it.
    virtual bool add(OxDbObjectId entity, std::int64_t marker, const OxGePoint3d& point) = 0;
    virtual bool add(OxDbObjectId entity, std::int64_t marker) = 0;
    virtual bool add(const OxDbFullSubentPath& path, const OxGePoint3d& point) = 0;
    virtual bool add(const OxDbFullSubentPath& path) = 0;
    // Adds all items that are described in `chain`, and replaces the path of the first of these items by `path`.
    virtual bool add(const OxDbFullSubentPath& path, const resbuf* chain) = 0;
    // Adds all items that are described in `chain`. If the chain has an error, returns false, but still adds the items
    // before the error.
    virtual bool addSelectionResult(const resbuf* chain) = 0;
    virtual Items& items() = 0;
    virtual void clear() = 0;
    virtual ~VyreSelSet() = default;
};

class VyreImpSelectionSet : public VyreSelSet {
public:
    bool add(OxDbObjectId entity, std::int64_t marker, const OxGePoint3d& point) override;
    bool add(OxDbObjectId entity, std::int64_t marker) override;
    bool add(const OxDbFullSubentPath& path, const OxGePoint3d& point) override;
    bool add(const OxDbFullSubentPath& path) override;
    bool add(const OxDbFullSubentPath& path, const resbuf* chain) override;
    bool addSelectionResult(const resbuf* chain) override;
    Items& items() override { return items_; }
    void clear() override { items_.clear(); }

private:
    Items items_;
};

// Reads the items that the host describes in `chain`, with their polygons, and appends them to `items`. If the chain
// has an error, returns false, but still appends the items before the error.
bool readSelectionResult(const resbuf* chain, VyreSelSet::Items& items);
