#pragma once

#include <cstdint>

#include "geometry/OxGeCurve3d.h"

// A straight line, with two ends, one or none. It keeps the two points that it was made of: parameter 0 is the first,
// parameter 1 the second, for unbounded lines too.
//
// `OxGeLine3d`, `OxGeRay3d` and `OxGeLineSeg3d` only add their constructors, so each can be passed on by value as this.
class OxGeLinearEnt3d : public OxGeCurve3d {
public:
    const OxGePoint3d& pointOnLine() const { return start_; }
    const OxGePoint3d& startPoint() const { return start_; }
    const OxGePoint3d& endPoint() const { return end_; }
    OxGeVector3d way() const { return end_ - start_; }
    OxGeVector3d direction() const { return way().normal(); }

    void getInterval(double& lower, double& upper) const override;
    using OxGeCurve3d::evalPoint;
    OxGePoint3d evalPoint(double parameter, OxGeVector3d& firstDerivative) const override;
    double paramOf(const OxGePoint3d& point) const override;
    double reach(const OxGePoint3d& point, const OxGeTol& tol = OxGeContext::gTol) const final;

    // Intersections. A meeting within the tolerance of an end counts. Parallel lines don't meet, even where they cover
    // each other.

    // The point lies on this line.
    bool intersectWith(const OxGeLinearEnt3d& other, OxGePoint3d& point, const OxGeTol& tol = OxGeContext::gTol) const;
    // As seen along the direction, whatever lies between the two.
    bool projIntersectWith(const OxGeLinearEnt3d& other, const OxGeVector3d& direction, OxGePoint3d& onThis,
                           OxGePoint3d& onOther, const OxGeTol& tol = OxGeContext::gTol) const;

    // Brings a parameter to an end that lies at most `slack` away, so that all pieces with that end answer the same
    // point. False when it lies further beyond the ends.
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
