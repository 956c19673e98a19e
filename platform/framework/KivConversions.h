#pragma once

#include <memory>

#include "geometry/OxGeCircArc2d.h"
#include "geometry/OxGeCircArc3d.h"

// From the framework's coordinates to those that the host draws in, which are the same here. What lies in plan gets the
// height 0.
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

// The arc in plan; null for a curve that isn't one there.
inline std::unique_ptr<OxGeCircArc2d> kivMakeArcInPlan(const OxGeCurve3d& curve) {
    const auto* const arc = dynamic_cast<const OxGeCircArc3d*>(&curve);
    if (!arc || !arc->normal().isParallelTo(OxGeVector3d::kZAxis)) return nullptr;
    const OxGePoint3d centre = arc->centre();
    return std::make_unique<OxGeCircArc2d>(OxGePoint2d(centre.x, centre.y), arc->radius(), arc->startAngle(),
                                           arc->endAngle(), OxGeVector2d(arc->refVec().x, arc->refVec().y),
                                           arc->normal().z < 0);
}
