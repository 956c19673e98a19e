#pragma once

#include <memory>

#include "geometry/OxGeCircArc2d.h"
#include "geometry/OxGeCircArc3d.h"

// Convert the framework's coordinates to those that the host draws in. Here, both are the same, except that
// two-dimensional points and vectors get the height 0.
constexpr OxGePoint3d kivToDrawing(const OxGePoint3d& point) {
    return point;
}
constexpr OxGeVector3d kivToDrawing(const OxGeVector3d& vector) {
    return vector;
}
constexpr OxGePoint3d kivToDrawing(const OxGePoint2d& point) {
    return {point.x, point.y, 0};
}
constexpr OxGeVector3d kivToDrawing(const OxGeVector2d& vector) {
    return {vector.x, vector.y, 0};
}

// Returns the curve as an arc in the xy plane, or null if it isn't an arc parallel to that plane.
inline std::unique_ptr<OxGeCircArc2d> kivMakeArcInPlan(const OxGeCurve3d& curve) {
    const auto* const arc = dynamic_cast<const OxGeCircArc3d*>(&curve);
    if (!arc || !arc->normal().isParallelTo(OxGeVector3d::kZAxis)) return nullptr;
    const OxGePoint3d centre = arc->centre();
    return std::make_unique<OxGeCircArc2d>(OxGePoint2d(centre.x, centre.y), arc->radius(), arc->startAngle(),
                                           arc->endAngle(), OxGeVector2d(arc->refVec().x, arc->refVec().y),
                                           arc->normal().z < 0);
}
