#pragma once

#include <numbers>

#include "geometry/OxArray.h"
#include "geometry/OxGePoint2d.h"

// A circle or circular arc in the plane.
//
// Angles are measured from the reference vector, in the direction in which the arc runs. So even for a clockwise arc,
// the end angle is never less than the start angle, and their difference is the sweep.
class OxGeCircArc2d {
public:
    // A full circle, counter-clockwise from the x axis.
    OxGeCircArc2d(const OxGePoint2d& centre, double radius)
        : OxGeCircArc2d(centre, radius, 0, 2 * std::numbers::pi, OxGeVector2d::kXAxis, false) {}
    OxGeCircArc2d(const OxGePoint2d& centre, double radius, double startAngle, double endAngle,
                  const OxGeVector2d& reference, bool isClockwise);
    // The bulge is the tangent of a quarter of the sweep. It is positive for a counter-clockwise arc, and must not be
    // 0. `bulgeFlag` must be false: if it is true, the bulge has another meaning, which isn't supported.
    OxGeCircArc2d(const OxGePoint2d& start, const OxGePoint2d& end, double bulge, bool bulgeFlag = false);

    const OxGePoint2d& centre() const { return centre_; }
    double radius() const { return radius_; }
    const OxGeVector2d& refVec() const { return reference_; }
    bool isClockwise() const { return isClockwise_; }
    double startAngle() const { return startAngle_; }
    double endAngle() const { return endAngle_; }
    OxGePoint2d startPoint() const { return evalPoint(startAngle_); }
    OxGePoint2d endPoint() const { return evalPoint(endAngle_); }
    OxGePoint2d evalPoint(double angle) const;

    // Returns whether the arc ends where it starts.
    bool isClosed(const OxGeTol& tol = OxGeContext::gTol) const {
        return endAngle_ - startAngle_ > 2 * std::numbers::pi - 1e-12 || startPoint().isEqualTo(endPoint(), tol);
    }

    // Returns points at equally spaced angles. If the arc is closed, its end is left out.
    OxArray<OxGePoint2d> getSamplePoints(int count) const;

private:
    OxGePoint2d centre_;
    double radius_;
    OxGeVector2d reference_;  // unit length
    bool isClockwise_;
    double startAngle_;
    double endAngle_;
};
