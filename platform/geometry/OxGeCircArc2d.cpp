/*
 * Builds planar arcs and computes points on them. Both constructors reduce their input to a
 * centre, radius, unit reference vector and direction, from which evalPoint computes points,
 * including the samples.
 */
#include "geometry/OxGeCircArc2d.h"

#include <cassert>

#include "geometry/SamplePoints.h"

OxGeCircArc2d::OxGeCircArc2d(const OxGePoint2d& centre, double radius, double startAngle, double endAngle,
                             const OxGeVector2d& reference, bool isClockwise)
    : centre_(centre),
      radius_(radius),
      reference_(reference.normal()),
      isClockwise_(isClockwise),
      startAngle_(startAngle),
      endAngle_(endAngle) {
    assert(endAngle >= startAngle);
}

OxGeCircArc2d::OxGeCircArc2d(const OxGePoint2d& start, const OxGePoint2d& end, double bulge,
                             [[maybe_unused]] bool bulgeFlag)
    : isClockwise_(bulge < 0), startAngle_(0), endAngle_(4 * std::atan(std::abs(bulge))) {
    assert(!bulgeFlag && bulge != 0);
    const OxGeVector2d chord = end - start;
    // From (0, 0) to (2, 0) with bulge 0.5, the factor is 0.375, so the centre is 0.75 from the
    // chord's middle and the radius is 1.25. A negative bulge puts the centre on the other side.
    centre_ = start + chord / 2 + chord.perpVector() * ((1 - bulge * bulge) / (4 * bulge));
    radius_ = start.distanceTo(centre_);
    reference_ = (start - centre_).normal();
}

OxGePoint2d OxGeCircArc2d::evalPoint(double angle) const {
    // The direction is applied here, so angles grow along clockwise arcs too.
    const OxGeVector2d side = isClockwise_ ? -reference_.perpVector() : reference_.perpVector();
    return centre_ + (reference_ * std::cos(angle) + side * std::sin(angle)) * radius_;
}

OxArray<OxGePoint2d> OxGeCircArc2d::getSamplePoints(int count) const {
    return samplePoints(count, startAngle_, endAngle_, isClosed(), [&](double angle) { return evalPoint(angle); });
}
