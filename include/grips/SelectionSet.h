#pragma once

#include "grips/SelectionItem.h"

// What the user has selected, in order. The set owns its items.
class VyreSelSet {
public:
    using Items = std::vector<std::unique_ptr<VyreSelItem>>;

    // By the marker of the part that was hit, with or without the picked point.
    virtual bool add(OxDbObjectId entity, std::int64_t marker, const OxGePoint3d& point) = 0;
    virtual bool add(OxDbObjectId entity, std::int64_t marker) = 0;
    virtual bool add(const OxDbFullSubentPath& path, const OxGePoint3d& point) = 0;
    virtual bool add(const OxDbFullSubentPath& path) = 0;
    // The items of a chain, of which the first gets the path.
    virtual bool add(const OxDbFullSubentPath& path, const resbuf* chain) = 0;
    // A whole chain. False for one that can't be read to its end; the items before stay.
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

// Appends the items of a chain, with their polygons.
bool readSelectionResult(const resbuf* chain, VyreSelSet::Items& items);
