/*
 * Implements the queries that curves share on top of the virtual evalPoint, paramOf,
 * closestPointTo and reach, so overriding those also changes the results here.
 */
#include "geometry/OxGeCurve3d.h"

#include "geometry/Reach.h"

OxGePoint3d OxGeCurve3d::evalPoint(double parameter) const {
    OxGeVector3d unused;
    return evalPoint(parameter, unused);
}

bool OxGeCurve3d::isOn(const OxGePoint3d& point, double& parameter, const OxGeTol& tol) const {
    parameter = paramOf(point);
    return isOn(point, tol);
}

bool OxGeCurve3d::isOn(const OxGePoint3d& point, const OxGeTol& tol) const {
    // A distance equal to the reach still counts.
    return closestPointTo(point).distanceTo(point) <= reach(point, tol);
}

double OxGeCurve3d::reach(const OxGePoint3d& point, const OxGeTol& tol) const {
    return reachAt(point, tol);
}
