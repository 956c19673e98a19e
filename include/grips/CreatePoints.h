#pragma once

#include <vector>

#include "database/OxDbEntity.h"

// An extension that finds points along an entity, for example the point on an arc that is 20 m from its start. Other
// modules of the product use it in their commands that create points. While this module is loaded, an extension of a
// derived class is attached to each supported entity class of the host.
//
//     if (auto* points = oxrxCast<VyreProtExtCreatePointsBase>(entity->queryX(VyreProtExtCreatePointsBase::desc())))
//         points->pointAtDistance(entity, station, nullptr, point, direction, elevation);
class VyreProtExtCreatePointsBase : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(VyreProtExtCreatePointsBase);

    // Returns whether a command that creates points accepts entities of this class. The command identifies itself by
    // the number `kind`.
    virtual bool isSelectable(std::int32_t kind) const = 0;
    // Sets `z` to the entity's elevation at the position (`x`, `y`). The returned number is passed on by
    // `pointAtDistance` as `elevation`. In the classes of this module, the function does nothing and returns 0.
    virtual std::int32_t elevationAt(const OxDbEntity* entity, double x, double y, double& z) const = 0;
    // Sets `point` to the point that is `distance` along the entity from its start, and `direction` to the entity's
    // direction at this point. Only the direction of this vector matters, not its length. Lines are extended beyond
    // their ends, and arcs to a full circle. Returns false if there is no such point.
    virtual bool pointAtDistance(const OxDbEntity* entity, double distance, void* unused, OxGePoint3d& point,
                                 OxGeVector3d& direction, std::int32_t& elevation) const = 0;
};

// For entity classes that can't be selected in commands that create points.
class VyreProtExtCreatePointsDefault : public VyreProtExtCreatePointsBase {
public:
    bool isSelectable(std::int32_t) const override { return false; }
    std::int32_t elevationAt(const OxDbEntity*, double, double, double&) const override { return 0; }
    bool pointAtDistance(const OxDbEntity*, double, void*, OxGePoint3d&, OxGeVector3d&, std::int32_t&) const override {
        return false;
    }
};

class VyreProtExtCreatePointsSelectable : public VyreProtExtCreatePointsDefault {
public:
    explicit VyreProtExtCreatePointsSelectable(std::vector<std::int32_t> kinds) : kinds_(std::move(kinds)) {}
    bool isSelectable(std::int32_t kind) const override;

private:
    const std::vector<std::int32_t> kinds_;
};

class VyreProtExtCreatePointsLine : public VyreProtExtCreatePointsSelectable {
public:
    using VyreProtExtCreatePointsSelectable::VyreProtExtCreatePointsSelectable;
    bool pointAtDistance(const OxDbEntity* entity, double distance, void* unused, OxGePoint3d& point,
                         OxGeVector3d& direction, std::int32_t& elevation) const override;
};

class VyreProtExtCreatePointsArc : public VyreProtExtCreatePointsSelectable {
public:
    using VyreProtExtCreatePointsSelectable::VyreProtExtCreatePointsSelectable;
    bool pointAtDistance(const OxDbEntity* entity, double distance, void* unused, OxGePoint3d& point,
                         OxGeVector3d& direction, std::int32_t& elevation) const override;
};

// Finds points along a polyline. Beyond the end of the polyline, the last segment is extended. A negative distance is
// measured forwards, along the first segment.
class VyreProtExtCreatePointsPolyline : public VyreProtExtCreatePointsSelectable {
public:
    using VyreProtExtCreatePointsSelectable::VyreProtExtCreatePointsSelectable;
    bool pointAtDistance(const OxDbEntity* entity, double distance, void* unused, OxGePoint3d& point,
                         OxGeVector3d& direction, std::int32_t& elevation) const override;
};

// Called when this module is loaded and unloaded.
void registerCreatePointsExtensions();
void unregisterCreatePointsExtensions();
