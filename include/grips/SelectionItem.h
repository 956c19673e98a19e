#pragma once

#include <memory>
#include <vector>

#include "database/OxDbFullSubentPath.h"
#include "geometry/OxGeMatrix3d.h"
#include "grips/Selector.h"
#include "runtime/resbuf.h"

// One selected entity: the way to it, the marker of the part that was hit, and how the user has picked it.
//
// Items are read from the chain in which the host describes a selection (OxEdSelection.h). A reader takes a cursor into
// the chain and moves it; on a failure the cursor stays where reading has stopped, and so does what was read.
class VyreSelItem {
public:
    VyreSelItem() = default;
    explicit VyreSelItem(OxDbFullSubentPath path) : path_(std::move(path)) {}
    virtual ~VyreSelItem() = default;
    VyreSelItem(const VyreSelItem&) = delete;
    VyreSelItem& operator=(const VyreSelItem&) = delete;

    // The item's own; null when it was picked without geometry.
    virtual VyreSelector* selector() { return nullptr; }
    // From the entity's name to the list's end, where the cursor stays.
    virtual bool readResbuf(const resbuf*& cursor);
    // Forgets the path.
    virtual void clear() { path_.objectIds.removeAll(); }

    // The selected entity, or null.
    OxDbObjectId entityId() const { return path_.objectIds.isEmpty() ? OxDbObjectId() : path_.objectIds.last(); }
    const OxDbFullSubentPath& path() const { return path_; }
    void setPath(const OxDbFullSubentPath& path) { path_ = path; }

    // An empty item for a method of selecting; null for one that has none.
    static std::unique_ptr<VyreSelItem> createSelItem(int method);
    // A whole list, behind which the cursor then stands; null for one that can't be read.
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

    std::unique_ptr<OxGeMatrix3d> transform;  // nobody sets it yet

private:
    VyrePointDescriptor pickPoint_;
};

// Picked by a polygon. Items of the same polygon share it.
class VyrePolygonSelItem : public VyreSelItem {
public:
    virtual std::int32_t polygonId() const { return polygonId_; }
    virtual void setPolygonId(std::int32_t id) { polygonId_ = id; }
    virtual void setPolygon(std::shared_ptr<const VyrePointDescriptors> polygon);
    virtual const VyrePointDescriptors* polygon() const { return polygon_.get(); }

    // Null without a polygon.
    VyreSelector* selector() override { return volumeSelector(true); }
    // The polygon itself stands elsewhere in the chain.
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
    // Adds to the fence that is there.
    bool readResbuf(const resbuf*& cursor) override;

private:
    VyrePointDescriptors fence_;
    std::unique_ptr<VyreFenceSelector> selector_;
};
