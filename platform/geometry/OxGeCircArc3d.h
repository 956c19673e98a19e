#pragma once

#include <numbers>

#include "geometry/OxGeLinearEnt3d.h"
#include "geometry/OxGePlane.h"

// A circle or circular arc in space. It runs counter-clockwise around its normal, and its parameter is the angle from
// the reference vector. A clockwise arc has the opposite normal.
class OxGeCircArc3d : public OxGeCurve3d {
public:
    // The unit circle in the xy plane.
    OxGeCircArc3d() = default;
    // A full circle.
    OxGeCircArc3d(const OxGePoint3d& centre, const OxGeVector3d& normal, double radius);
    // If the end angle is less than the start angle, full turns are added to it.
    OxGeCircArc3d(const OxGePoint3d& centre, const OxGeVector3d& normal, const OxGeVector3d& reference, double radius,
                  double startAngle, double endAngle);
    // Makes an arc from its start, the vector from there to the centre, and the sweep. All points are computed from the
    // start. So the arc passes through its ends even if it is very flat and its centre is far away.
    OxGeCircArc3d(const OxGePoint3d& start, const OxGeVector3d& toCentre, const OxGeVector3d& normal, double sweep);
    // Makes an arc from the first point through the second to the third. If the points are on one line or two of them
    // are equal, the normal has zero length and all other values are meaningless.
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
    // Returns false for a full circle.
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
    // Returns the end of the arc that is nearer to the point, measured along the arc.
    OxGePoint3d endNear(const OxGePoint3d& point) const {
        return 2 * paramOf(point) < startAngle_ + endAngle_ ? start_ : endPoint();
    }

    void getInterval(double& lower, double& upper) const override;
    using OxGeCurve3d::evalPoint;
    OxGePoint3d evalPoint(double parameter, OxGeVector3d& firstDerivative) const override;
    // For a point on the axis, this is the parameter of the start.
    double paramOf(const OxGePoint3d& point) const override;
    OxGePoint3d closestPointTo(const OxGePoint3d& point) const override;
    double reach(const OxGePoint3d& point, const OxGeTol& tol = OxGeContext::gTol) const override;

    // Intersects the arc with a line. There are up to two points on the arc, in their order along the line. A tangent
    // touches the arc at a single point.
    bool intersectWith(const OxGeLinearEnt3d& line, int& count, OxGePoint3d& p1, OxGePoint3d& p2,
                       const OxGeTol& tol = OxGeContext::gTol) const;
    // Finds the places where the arc and the line seem to cross when looking along the direction. For each place,
    // returns the point on the arc and the point on the line.
    bool projIntersectWith(const OxGeLinearEnt3d& line, const OxGeVector3d& direction, int& count, OxGePoint3d& onArc1,
                           OxGePoint3d& onArc2, OxGePoint3d& onLine1, OxGePoint3d& onLine2,
                           const OxGeTol& tol = OxGeContext::gTol) const;

    // Finds the point where the arc meets another curve. At first, `crossing` is an intersection of the full circle
    // with the other curve. It is replaced by the point on the arc. Returns false if the arc and the other curve don't
    // meet there.
    //
    // Two curves also meet if an end of one is within reach of the other (Reach.h). If they cross at a small angle,
    // this end may be far from the crossing. An end is preferred to the crossing, so that all pieces of a curve that
    // share an end return the same point.
    //
    // `otherEnd` is the end of the other curve that is nearer to the crossing. `isOn` returns whether a point is within
    // reach of the other curve. `isNear` does the same for the other curve extended beyond its ends.
    template <class IsNear, class IsOn>
    bool adjustToMeeting(OxGePoint3d& crossing, const OxGePoint3d& otherEnd, IsNear&& isNear, IsOn&& isOn) const {
        if (!isNear(closestPointTo(crossing))) return false;  // the arc doesn't come near the crossing
        const OxGeCircArc3d whole = fullCircle();
        for (const OxGePoint3d& wanted : {otherEnd, endNear(crossing), crossing}) {
            const OxGePoint3d point = closestPointTo(wanted);
            if (!isNear(point) || !isOn(point)) continue;
            // Skip the point if the two curves are apart half-way between the crossing and the point, because it then
            // belongs to another crossing.
            const double start = whole.paramOf(crossing), way = whole.paramOf(point) - start;
            if (!isNear(whole.evalPoint(start + std::remainder(way, 2 * std::numbers::pi) / 2))) continue;
            crossing = point;
            return true;
        }
        return false;
    }

private:
    // Returns the unit vector from the centre to the start.
    OxGeVector3d radialAtStart() const {
        return reference_ * std::cos(startAngle_) + normal_.crossProduct(reference_) * std::sin(startAngle_);
    }
    // Returns the angle from the start to the point of the arc that is closest to `point`. In the second half of a turn
    // it is negative, because small angles are more exact.
    double angleToClosestPoint(const OxGePoint3d& point) const;
    // Returns the point of the full circle at the angle `turn` from the start.
    OxGePoint3d circlePoint(double turn) const;

    OxGePoint3d centre_;
    OxGePoint3d start_{1, 0, 0};
    OxGeVector3d normal_ = OxGeVector3d::kZAxis;
    OxGeVector3d reference_ = OxGeVector3d::kXAxis;
    double radius_ = 1;
    double size_ = 1;  // size of the values that points are computed from (Reach.h); for a flat arc, its length
    double startAngle_ = 0;
    double endAngle_ = 2 * std::numbers::pi;
};
