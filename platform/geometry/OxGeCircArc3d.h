#pragma once

#include <numbers>

#include "geometry/OxGeLinearEnt3d.h"
#include "geometry/OxGePlane.h"

// A circle or an arc of one. It runs counter-clockwise about its normal; its parameter is the angle from the reference
// vector. An arc that runs clockwise has its normal turned round.
class OxGeCircArc3d : public OxGeCurve3d {
public:
    // The unit circle on the XY plane.
    OxGeCircArc3d() = default;
    // A full circle.
    OxGeCircArc3d(const OxGePoint3d& centre, const OxGeVector3d& normal, double radius);
    // An end angle below the start angle is taken a full turn further.
    OxGeCircArc3d(const OxGePoint3d& centre, const OxGeVector3d& normal, const OxGeVector3d& reference, double radius,
                  double startAngle, double endAngle);
    // By its start and the way from there to the centre. However far off the centre lies, the arc runs through its
    // points: everything is measured from the start.
    OxGeCircArc3d(const OxGePoint3d& start, const OxGeVector3d& toCentre, const OxGeVector3d& normal, double sweep);
    // From the first point over the second to the third. Where the three lie in one line, or two are the same, the
    // normal has zero length and nothing else of the arc means anything.
    OxGeCircArc3d(const OxGePoint3d& start, const OxGePoint3d& pointOnArc, const OxGePoint3d& end,
                  const OxGeTol& tol = OxGeContext::gTol);

    const OxGePoint3d& centre() const { return centre_; }
    const OxGeVector3d& normal() const { return normal_; }
    const OxGeVector3d& refVec() const { return reference_; }
    double radius() const { return radius_; }
    double startAngle() const { return startAngle_; }
    double endAngle() const { return endAngle_; }
    OxGePoint3d startPoint() const { return evalPoint(startAngle_); }
    OxGePoint3d endPoint() const { return evalPoint(endAngle_); }
    OxGePlane getPlane() const { return {start_, reference_, normal_.crossProduct(reference_)}; }
    // False for a full circle.
    bool isBounded() const;
    OxGeCircArc3d fullCircle() const {
        OxGeCircArc3d whole = *this;
        whole.endAngle_ = startAngle_ + 2 * std::numbers::pi;
        return whole;
    }
    OxGeCircArc3d movedBy(const OxGeVector3d& way) const {
        OxGeCircArc3d moved = *this;
        moved.centre_ += way;
        moved.start_ += way;
        return moved;
    }
    // The end that is nearer along the arc.
    OxGePoint3d endNear(const OxGePoint3d& point) const {
        return 2 * paramOf(point) < startAngle_ + endAngle_ ? start_ : endPoint();
    }

    void getInterval(double& lower, double& upper) const override;
    using OxGeCurve3d::evalPoint;
    OxGePoint3d evalPoint(double parameter, OxGeVector3d& firstDerivative) const override;
    // A point on the axis belongs to the start point.
    double paramOf(const OxGePoint3d& point) const override;
    OxGePoint3d closestPointTo(const OxGePoint3d& point) const override;
    double reach(const OxGePoint3d& point, const OxGeTol& tol = OxGeContext::gTol) const override;

    // Intersections: up to two points on the arc, ordered along the line. A tangent gives one.
    bool intersectWith(const OxGeLinearEnt3d& line, int& count, OxGePoint3d& p1, OxGePoint3d& p2,
                       const OxGeTol& tol = OxGeContext::gTol) const;
    // As seen along the direction, with the points on the line that belong to them.
    bool projIntersectWith(const OxGeLinearEnt3d& line, const OxGeVector3d& direction, int& count, OxGePoint3d& onArc1,
                           OxGePoint3d& onArc2, OxGePoint3d& onLine1, OxGePoint3d& onLine2,
                           const OxGeTol& tol = OxGeContext::gTol) const;

    // Brings a point where the full circle crosses another curve to where the two meet; false when they don't.
    //
    // An end of either counts when it is within reach of the other: at a small angle that is long before they cross. It
    // goes before the crossing, so that all pieces with that end answer the same point. `isNear` tells whether a point
    // is within reach of the other curve without its ends, `isOn` whether that holds with them.
    template <class IsNear, class IsOn>
    bool meetNear(OxGePoint3d& crossing, const OxGePoint3d& otherEnd, IsNear&& isNear, IsOn&& isOn) const {
        if (!isNear(closestPointTo(crossing))) return false;  // the arc doesn't come near it
        const OxGeCircArc3d whole = fullCircle();
        for (const OxGePoint3d& wanted : {otherEnd, endNear(crossing), crossing}) {
            const OxGePoint3d point = closestPointTo(wanted);
            if (!isNear(point) || !isOn(point)) continue;
            // The way there may lead past another crossing.
            const double start = whole.paramOf(crossing), way = whole.paramOf(point) - start;
            if (!isNear(whole.evalPoint(start + std::remainder(way, 2 * std::numbers::pi) / 2))) continue;
            crossing = point;
            return true;
        }
        return false;
    }

private:
    // The directions from the centre to the start, and of the curve there.
    OxGeVector3d radialAtStart() const {
        return reference_ * std::cos(startAngle_) + normal_.crossProduct(reference_) * std::sin(startAngle_);
    }
    // From the start to the closest point. Negative for the second half of a turn: an angle is exact near 0 alone.
    double turnTo(const OxGePoint3d& point) const;
    // Of the whole circle, `turn` behind the start.
    OxGePoint3d circlePoint(double turn) const;

    OxGePoint3d centre_;
    OxGePoint3d start_{1, 0, 0};
    OxGeVector3d normal_ = OxGeVector3d::kZAxis;
    OxGeVector3d reference_ = OxGeVector3d::kXAxis;
    double radius_ = 1;
    double size_ = 1;  // what its points were computed from: a flat arc that keeps its start has only its own length
    double startAngle_ = 0;
    double endAngle_ = 2 * std::numbers::pi;
};
