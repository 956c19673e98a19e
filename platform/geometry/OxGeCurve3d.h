#pragma once

#include "geometry/OxGePoint3d.h"

// A curve in space, run through by a parameter.
class OxGeCurve3d {
public:
    virtual ~OxGeCurve3d() = default;

    // The parameters at both ends; infinite where the curve has no end.
    virtual void getInterval(double& lower, double& upper) const = 0;
    // The derivative is the one by the parameter, not normalised.
    virtual OxGePoint3d evalPoint(double parameter, OxGeVector3d& firstDerivative) const = 0;
    OxGePoint3d evalPoint(double parameter) const;

    // The parameter of the curve's closest point.
    virtual double paramOf(const OxGePoint3d& point) const = 0;
    virtual OxGePoint3d closestPointTo(const OxGePoint3d& point) const { return evalPoint(paramOf(point)); }
    // The parameter is set in any case, to that of the closest point.
    bool isOn(const OxGePoint3d& point, double& parameter, const OxGeTol& tol = OxGeContext::gTol) const;
    bool isOn(const OxGePoint3d& point, const OxGeTol& tol = OxGeContext::gTol) const;

    // How far off a point may lie and still count as on the curve. Where the curve starts counts too: its points are
    // computed from there.
    virtual double reach(const OxGePoint3d& point, const OxGeTol& tol = OxGeContext::gTol) const;
};
