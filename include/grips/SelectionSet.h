#pragma once

#include "grips/SelectionItem.h"

// The entities that the user has selected, in this order. The set owns its items.
class VyreSelSet {
public:
    using Items = std::vector<std::unique_ptr<VyreSelItem>>;

    // Add one entity. `marker` identifies the part that was picked, `point` is the position at which the user picked
    // it.
    virtual bool add(OxDbObjectId entity, std::int64_t marker, const OxGePoint3d& point) = 0;
    virtual bool add(OxDbObjectId entity, std::int64_t marker) = 0;
    virtual bool add(const OxDbFullSubentPath& path, const OxGePoint3d& point) = 0;
    virtual bool add(const OxDbFullSubentPath& path) = 0;
    // Adds the items of a chain of values from the host, and sets the path of the first one to `path`.
    virtual bool add(const OxDbFullSubentPath& path, const resbuf* chain) = 0;
    // Adds the items of a whole chain. Returns false if the chain can't be read to its end. The items before the fault
    // are added nevertheless.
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

// Appends the items of a chain, with their polygons. Returns false if the chain can't be read to its end.
bool readSelectionResult(const resbuf* chain, VyreSelSet::Items& items);
