#pragma once

#include "geometry/OxArray.h"
#include "geometry/OxGePoint3d.h"
#include "runtime/ErrorStatus.h"

class OxDbEntity;

// The geometry that an entity uses for intersections: a polyline, or entities of the host. The list of entities may
// contain null.
struct VyreIntersectGeometry {
    enum Kind : std::uint32_t { kPoints = 0, kEntities = 1 };

    Kind kind = kPoints;
    OxArray<OxGePoint3d> points;
    OxArray<const OxDbEntity*> entities;
};

// Interface of an entity that provides its own geometry for intersections, so that the host doesn't need to know its
// class.
class VyreIntersectGeometrySource {
public:
    // `marker` selects a part of the entity; 0 selects the whole entity. If the result isn't 0, the entity itself is
    // intersected.
    virtual Quarn::ErrorStatus getIntersectGeometry(VyreIntersectGeometry& geometry, std::int64_t marker) const = 0;

protected:
    ~VyreIntersectGeometrySource() = default;
};
