#pragma once

#include "geometry/OxArray.h"
#include "geometry/OxGePoint3d.h"
#include "runtime/ErrorStatus.h"

class OxDbEntity;

// What others meet when they intersect something: a polyline, or entities of the host, null ones among them.
struct VyreIntersectGeometry {
    enum Kind : std::uint32_t { kPoints = 0, kEntities = 1 };

    Kind kind = kPoints;
    OxArray<OxGePoint3d> points;
    OxArray<const OxDbEntity*> entities;
};

// An entity that describes itself for intersections, so that the host needn't know its class.
class VyreIntersectGeometrySource {
public:
    // The marker names a part of the entity; 0 is all of it. Other than 0: intersect the entity itself.
    virtual Quarn::ErrorStatus getIntersectGeometry(VyreIntersectGeometry& geometry, std::int64_t marker) const = 0;

protected:
    ~VyreIntersectGeometrySource() = default;
};
