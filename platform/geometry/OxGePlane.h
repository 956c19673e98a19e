#pragma once

#include "geometry/OxGePoint3d.h"

// An unbounded plane with a direction from which angles on it are counted. The XY plane by default.
class OxGePlane {
public:
    OxGePlane() = default;
    // Angles count from the normal's `perpVector`.
    OxGePlane(const OxGePoint3d& point, const OxGeVector3d& normal);
    // Angles count from the first axis towards the second.
    OxGePlane(const OxGePoint3d& point, const OxGeVector3d& axis1, const OxGeVector3d& axis2);

    const OxGePoint3d& pointOnPlane() const { return point_; }
    const OxGeVector3d& normal() const { return normal_; }  // unit length

    bool isOn(const OxGePoint3d& point, const OxGeTol& tol = OxGeContext::gTol) const;
    OxGePoint3d closestPointTo(const OxGePoint3d& point) const;
    // The direction of the vector's image on the plane, at least 0 and below 2π.
    double angleOnPlane(const OxGeVector3d& vector) const;

private:
    OxGePoint3d point_;
    OxGeVector3d normal_ = OxGeVector3d::kZAxis;
    OxGeVector3d axis_ = OxGeVector3d::kXAxis;
};
