#pragma once

#include <vector>

#include "geometry/OxGeCurve3d.h"

// Several curves, run through one after the other.
//
// It does not own them: its maker keeps them alive and deletes them. The parameters of the first curve start at 0, each
// next one's where the last one's end. A joint belongs to the later curve.
class OxGeCompositeCurve3d : public OxGeCurve3d {
public:
    explicit OxGeCompositeCurve3d(std::vector<const OxGeCurve3d*> curves) : curves_(std::move(curves)) {}

    const std::vector<const OxGeCurve3d*>& curves() const { return curves_; }

    void getInterval(double& lower, double& upper) const override;
    using OxGeCurve3d::evalPoint;
    // The origin when there are no curves.
    OxGePoint3d evalPoint(double parameter, OxGeVector3d& firstDerivative) const override;
    // Of two points equally close, the one on the earlier curve.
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
