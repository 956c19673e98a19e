#pragma once

#include "geometry/OxGePoint3d.h"

// Base class of curves in space. Each point of a curve has a parameter.
class OxGeCurve3d {
public:
    virtual ~OxGeCurve3d() = default;

    // Returns the parameters of both ends. They are infinite if the curve has no end.
    virtual void getInterval(double& lower, double& upper) const = 0;
    // Returns the point at the parameter. `firstDerivative` is the derivative with respect to the parameter. It isn't
    // normalized.
    virtual OxGePoint3d evalPoint(double parameter, OxGeVector3d& firstDerivative) const = 0;
    OxGePoint3d evalPoint(double parameter) const;

    // Returns the parameter of the point on the curve that is closest to `point`.
    virtual double paramOf(const OxGePoint3d& point) const = 0;
    virtual OxGePoint3d closestPointTo(const OxGePoint3d& point) const { return evalPoint(paramOf(point)); }
    // `parameter` is always set to that of the closest point, even if the function returns false.
    bool isOn(const OxGePoint3d& point, double& parameter, const OxGeTol& tol = OxGeContext::gTol) const;
    bool isOn(const OxGePoint3d& point, const OxGeTol& tol = OxGeContext::gTol) const;

    // Returns how far a point may be from the curve and still count as lying on it (Reach.h). This also depends on
    // where the curve starts, because its points are computed from there.
    virtual double reach(const OxGePoint3d& point, const OxGeTol& tol = OxGeContext::gTol) const;
};
