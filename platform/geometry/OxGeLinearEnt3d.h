#pragma once

#include <cstdint>

#include "geometry/OxGeCurve3d.h"

// A straight line with two ends, one end or none. It stores the two points from which it was made. Parameter 0 is the
// first point and parameter 1 the second, even if the line has no ends.
//
// `OxGeLine3d`, `OxGeRay3d` and `OxGeLineSeg3d` only add constructors, so they can be copied to an `OxGeLinearEnt3d`
// without any loss.
class OxGeLinearEnt3d : public OxGeCurve3d {
public:
    const OxGePoint3d& pointOnLine() const { return start_; }
    const OxGePoint3d& startPoint() const { return start_; }
    const OxGePoint3d& endPoint() const { return end_; }
    OxGeVector3d startToEnd() const { return end_ - start_; }
    OxGeVector3d direction() const { return startToEnd().normal(); }

    void getInterval(double& lower, double& upper) const override;
    using OxGeCurve3d::evalPoint;
    OxGePoint3d evalPoint(double parameter, OxGeVector3d& firstDerivative) const override;
    double paramOf(const OxGePoint3d& point) const override;
    double reach(const OxGePoint3d& point, const OxGeTol& tol = OxGeContext::gTol) const final;

    // Intersections. Lines also meet if an end of one is within the tolerance of the other. Parallel lines never meet,
    // even if they cover each other.

    // The returned point is on this line.
    bool intersectWith(const OxGeLinearEnt3d& other, OxGePoint3d& point, const OxGeTol& tol = OxGeContext::gTol) const;
    // Finds the intersection that is seen when looking along the direction, however far apart the lines are.
    bool projIntersectWith(const OxGeLinearEnt3d& other, const OxGeVector3d& direction, OxGePoint3d& onThis,
                           OxGePoint3d& onOther, const OxGeTol& tol = OxGeContext::gTol) const;

    // Moves a parameter to an end of the line if it is at most `slack` away from that end. So all pieces of a curve
    // that share an end return the same point. Returns false if the parameter is farther outside.
    bool clampParam(double& parameter, double slack) const {
        if (kind_ == Kind::Line) return true;
        const double end = parameter > 0.5 && kind_ == Kind::Segment ? 1 : 0;
        if (std::abs(parameter - end) > slack) return parameter > 0 && (parameter < 1 || kind_ == Kind::Ray);
        parameter = end;
        return true;
    }

protected:
    enum class Kind : std::uint8_t { Line, Ray, Segment };

    OxGeLinearEnt3d(Kind kind, const OxGePoint3d& start, const OxGePoint3d& end)
        : start_(start), end_(end), kind_(kind) {}

private:
    OxGePoint3d start_;
    OxGePoint3d end_;
    Kind kind_;
};
