#pragma once

#include "geometry/OxGePoint3d.h"

// An infinite plane, with a direction from which angles on the plane are measured. The default is the xy plane.
class OxGePlane {
public:
    OxGePlane() = default;
    // Angles are measured from the normal's `perpVector`.
    OxGePlane(const OxGePoint3d& point, const OxGeVector3d& normal);
    // Angles are measured from the first axis towards the second.
    OxGePlane(const OxGePoint3d& point, const OxGeVector3d& axis1, const OxGeVector3d& axis2);

    const OxGePoint3d& pointOnPlane() const { return point_; }
    const OxGeVector3d& normal() const { return normal_; }  // unit length

    bool isOn(const OxGePoint3d& point, const OxGeTol& tol = OxGeContext::gTol) const;
    OxGePoint3d closestPointTo(const OxGePoint3d& point) const;
    // Projects the vector onto the plane and returns its angle there. The angle is at least 0 and less than 2π.
    double angleOnPlane(const OxGeVector3d& vector) const;

private:
    OxGePoint3d point_;
    OxGeVector3d normal_ = OxGeVector3d::kZAxis;
    OxGeVector3d axis_ = OxGeVector3d::kXAxis;
};
