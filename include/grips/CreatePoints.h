#pragma once

#include <vector>

#include "database/OxDbEntity.h"

// Helps commands that make points along entities: attached to the host's classes while the module runs.
//
//     if (auto* points = oxrxCast<VyreProtExtCreatePointsBase>(entity->queryX(VyreProtExtCreatePointsBase::desc())))
//         points->pointAtDistance(entity, station, nullptr, point, direction, elevation);
class VyreProtExtCreatePointsBase : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(VyreProtExtCreatePointsBase);

    // Whether the entity's class serves a kind of point creation. The commands number these kinds.
    virtual bool isSelectable(std::int32_t kind) const = 0;
    // The z of the entity at a place; the answer is handed on by `pointAtDistance`.
    virtual std::int32_t elevationAt(const OxDbEntity* entity, double x, double y, double& z) const = 0;
    // The point at a distance from the start, and the entity's direction there. A line goes on beyond its ends, an arc
    // as a full circle.
    virtual bool pointAtDistance(const OxDbEntity* entity, double distance, void* unused, OxGePoint3d& point,
                                 OxGeVector3d& direction, std::int32_t& elevation) const = 0;
};

// Serves no kind.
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

// Goes on beyond its ends as its first and last segment do. Distances before the start count forwards.
class VyreProtExtCreatePointsPolyline : public VyreProtExtCreatePointsSelectable {
public:
    using VyreProtExtCreatePointsSelectable::VyreProtExtCreatePointsSelectable;
    bool pointAtDistance(const OxDbEntity* entity, double distance, void* unused, OxGePoint3d& point,
                         OxGeVector3d& direction, std::int32_t& elevation) const override;
};

// At the module's start and end.
void registerCreatePointsExtensions();
void unregisterCreatePointsExtensions();
