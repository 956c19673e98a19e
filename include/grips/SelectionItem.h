#pragma once

#include <memory>
#include <vector>

#include "database/OxDbFullSubentPath.h"
#include "geometry/OxGeMatrix3d.h"
#include "grips/Selector.h"
#include "runtime/resbuf.h"

// An entity that the user has selected: its path, the marker of the part that was picked, and how the user picked it.
//
// The host describes a selection by a chain of values (OxEdSelection.h), from which items are read. The parameter
// `cursor` points to the next value in the chain. Each reading function moves it forward. If reading fails, `cursor`
// stays where reading has stopped, and the data that was read before is kept.
class VyreSelItem {
public:
    VyreSelItem() = default;
    explicit VyreSelItem(OxDbFullSubentPath path) : path_(std::move(path)) {}
    virtual ~VyreSelItem() = default;
    VyreSelItem(const VyreSelItem&) = delete;
    VyreSelItem& operator=(const VyreSelItem&) = delete;

    // Returns the polygon or fence with which the user selected the entity, or null if the entity was selected in
    // another way. The item owns the returned object.
    virtual VyreSelector* selector() { return nullptr; }
    // Reads the item from the chain. `cursor` must point to the entity's name. After success, it points to the value
    // that marks the end of the item's list.
    virtual bool readResbuf(const resbuf*& cursor);
    // Removes the path to the selected entity.
    virtual void clear() { path_.objectIds.removeAll(); }

    // Returns the selected entity, or a null id if there is none.
    OxDbObjectId entityId() const { return path_.objectIds.isEmpty() ? OxDbObjectId() : path_.objectIds.last(); }
    const OxDbFullSubentPath& path() const { return path_; }
    void setPath(const OxDbFullSubentPath& path) { path_ = path; }

    // Creates an empty item. Its class depends on `method`, the host's number for the way in which the user selects an
    // entity. Returns null if no class supports this method.
    static std::unique_ptr<VyreSelItem> createSelItem(int method);
    // Reads one item, which is a list within the chain, and moves `cursor` past the end of this list. Returns null if
    // the list can't be read.
    static std::unique_ptr<VyreSelItem> readSelItem(const resbuf*& cursor);

private:
    OxDbFullSubentPath path_;
};

class VyreNonGraphicalSelItem : public VyreSelItem {
public:
    using VyreSelItem::VyreSelItem;
};

class VyrePickPointSelItem : public VyreSelItem {
public:
    VyrePickPointSelItem() = default;
    explicit VyrePickPointSelItem(OxDbFullSubentPath path, const VyrePointDescriptor& point = {})
        : VyreSelItem(std::move(path)), pickPoint_(point) {}

    virtual VyrePointDescriptor pickPoint() const { return pickPoint_; }
    bool readResbuf(const resbuf*& cursor) override;
    void clear() override;

    std::unique_ptr<OxGeMatrix3d> transform;  // not set by this module

private:
    VyrePointDescriptor pickPoint_;
};

// An entity that was selected by a polygon. Entities that were selected together share one polygon.
class VyrePolygonSelItem : public VyreSelItem {
public:
    virtual std::int32_t polygonId() const { return polygonId_; }
    virtual void setPolygonId(std::int32_t id) { polygonId_ = id; }
    virtual void setPolygon(std::shared_ptr<const VyrePointDescriptors> polygon);
    virtual const VyrePointDescriptors* polygon() const { return polygon_.get(); }

    // Returns null if the item has no polygon.
    VyreSelector* selector() override { return volumeSelector(true); }
    // Reads the entity and the number of the polygon. The polygon's points are elsewhere in the chain, because several
    // items can share a polygon.
    bool readResbuf(const resbuf*& cursor) override;

protected:
    VyreSelector* volumeSelector(bool isCrossing);

private:
    std::int32_t polygonId_ = 0;
    std::shared_ptr<const VyrePointDescriptors> polygon_;
    std::unique_ptr<VyreVolumeSelector> selector_;
};

class VyreWindowSelItem : public VyrePolygonSelItem {
public:
    VyreSelector* selector() override { return volumeSelector(false); }
};

class VyreCrossingSelItem : public VyrePolygonSelItem {};

class VyreFenceSelItem : public VyreSelItem {
public:
    VyreSelector* selector() override;
    // Reads the entity and the points of the fence. If the item already has points, the new ones are added to them.
    bool readResbuf(const resbuf*& cursor) override;

private:
    VyrePointDescriptors fence_;
    std::unique_ptr<VyreFenceSelector> selector_;
};
