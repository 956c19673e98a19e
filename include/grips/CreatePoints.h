#pragma once

#include <vector>

#include "database/OxDbEntity.h"

// Finds points along entities, for the commands that create points. An object of this class is attached to each
// supported entity class of the host while the module is loaded.
//
//     if (auto* points = oxrxCast<VyreProtExtCreatePointsBase>(entity->queryX(VyreProtExtCreatePointsBase::desc())))
//         points->pointAtDistance(entity, station, nullptr, point, direction, elevation);
class VyreProtExtCreatePointsBase : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(VyreProtExtCreatePointsBase);

    // Returns whether users can select entities of this class in a command that creates points. `kind` is a number that
    // the command defines.
    virtual bool isSelectable(std::int32_t kind) const = 0;
    // Sets `z` to the elevation of the entity at a position. `pointAtDistance` sets its `elevation` to the result of
    // this function.
    virtual std::int32_t elevationAt(const OxDbEntity* entity, double x, double y, double& z) const = 0;
    // Finds the point at a distance from the start of the entity, and the direction of the entity there. Lines are
    // extended beyond their ends, and arcs to a full circle. Returns false if there is no such point.
    virtual bool pointAtDistance(const OxDbEntity* entity, double distance, void* unused, OxGePoint3d& point,
                                 OxGeVector3d& direction, std::int32_t& elevation) const = 0;
};

// For classes whose entities can't be selected in any of these commands.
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

// The last segment is extended beyond the end. A negative distance is measured forwards too, along the first segment.
class VyreProtExtCreatePointsPolyline : public VyreProtExtCreatePointsSelectable {
public:
    using VyreProtExtCreatePointsSelectable::VyreProtExtCreatePointsSelectable;
    bool pointAtDistance(const OxDbEntity* entity, double distance, void* unused, OxGePoint3d& point,
                         OxGeVector3d& direction, std::int32_t& elevation) const override;
};

// Called at the start and end of the module.
void registerCreatePointsExtensions();
void unregisterCreatePointsExtensions();
