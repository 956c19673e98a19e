/*
 * Measures and projects points and vectors with dot products against the plane's unit normal and
 * unit axis. Because these have length 1, the products are distances and need no division.
 */
#include "geometry/OxGePlane.h"

#include "geometry/Reach.h"
#include "geometry/VyreGeUtils.h"

// `normal_` is declared before `axis_`, so it is ready when `axis_` is derived from it.
OxGePlane::OxGePlane(const OxGePoint3d& point, const OxGeVector3d& normal)
    : point_(point), normal_(normal.normal()), axis_(normal_.perpVector()) {}

OxGePlane::OxGePlane(const OxGePoint3d& point, const OxGeVector3d& axis1, const OxGeVector3d& axis2)
    : point_(point), normal_(axis1.normal().crossProduct(axis2.normal()).normal()), axis_(axis1.normal()) {}

bool OxGePlane::isOn(const OxGePoint3d& point, const OxGeTol& tol) const {
    return std::abs((point - point_).dotProduct(normal_)) <= reachAt(point, tol);
}

OxGePoint3d OxGePlane::closestPointTo(const OxGePoint3d& point) const {
    return point - normal_ * (point - point_).dotProduct(normal_);
}

double OxGePlane::angleOnPlane(const OxGeVector3d& vector) const {
    // The part of the vector along the normal drops out of both products.
    return VyreGeUtils::checkAngle(
        std::atan2(vector.dotProduct(normal_.crossProduct(axis_)), vector.dotProduct(axis_)));
}

OxGePoint3d OxGePoint3d::project(const OxGePlane& plane, const OxGeVector3d& direction) const {
    const OxGeVector3d way = direction.normal();
    const double rise = way.dotProduct(plane.normal());
    // A direction of zero length also ends here, because its rise is 0.
    if (std::abs(rise) <= OxGeContext::gTol.equalVector()) return *this;
    return *this + way * ((plane.pointOnPlane() - *this).dotProduct(plane.normal()) / rise);
}
