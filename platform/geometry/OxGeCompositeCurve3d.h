#pragma once

#include <vector>

#include "geometry/OxGeCurve3d.h"

// A sequence of curves that is used as a single curve.
//
// It doesn't own the curves: the caller keeps them alive and deletes them. The parameter starts at 0 on the first
// curve. On each following curve, it starts with the value that it has at the end of the curve before. The point where
// two curves join belongs to the later one.
class OxGeCompositeCurve3d : public OxGeCurve3d {
public:
    explicit OxGeCompositeCurve3d(std::vector<const OxGeCurve3d*> curves) : curves_(std::move(curves)) {}

    const std::vector<const OxGeCurve3d*>& curves() const { return curves_; }

    void getInterval(double& lower, double& upper) const override;
    using OxGeCurve3d::evalPoint;
    // Returns the origin if there are no curves.
    OxGePoint3d evalPoint(double parameter, OxGeVector3d& firstDerivative) const override;
    // If two points are equally close, the one on the earlier curve is used.
    double paramOf(const OxGePoint3d& point) const override;
    OxGePoint3d closestPointTo(const OxGePoint3d& point) const override;

private:
    struct Nearest {
        OxGePoint3d point;
        double parameter = 0;
    };
    Nearest nearestTo(const OxGePoint3d& point) const;

    std::vector<const OxGeCurve3d*> curves_;
};
