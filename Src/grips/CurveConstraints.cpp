#include "grips/CurveConstraints.h"

#include <numbers>

#include "geometry/OxGeMatrix3d.h"
#include "geometry/Reach.h"

using Quarn::ErrorStatus;

VYRE_DEFINE_CLASS(VyreGripConstrainToCircle, VyreGripConstraintCursorBased)
VYRE_DEFINE_CLASS(VyreGripConstrainToCircleSegment, VyreGripConstrainToCircle)
VYRE_DEFINE_CLASS(VyreGripConstrainToCompositeCurve, KivGripConstraint)

// --- circles ---

VyreGripConstrainToCircle::VyreGripConstrainToCircle(KivGrip* grip, const OxGePoint3d& center,
                                                     const OxGeVector3d& referenceDirection, const OxGeVector3d& normal,
                                                     double radiusFactor)
    : VyreGripConstraintCursorBased(grip),
      center_(center),
      referenceDirection_(referenceDirection),
      normal_(normal.isZeroLength() ? OxGeVector3d::kZAxis : normal.normal()),
      radiusFactor_(radiusFactor) {
    build();
}

// Creates the circle. If the reference direction isn't a unit vector, its length scales the radius.
void VyreGripConstrainToCircle::build() {
    if (!grip() || !grip()->hasGripPoint()) return;
    const OxGeVector3d toGrip = grip()->gripPoint() - center_;
    if (referenceDirection_.isZeroLength()) referenceDirection_ = toGrip.normal();
    const double distance = toGrip.length() == 0 ? 3 * radiusFactor_ : toGrip.length();
    radialPoint_ = center_ + referenceDirection_ * distance;
    circle_.emplace(center_, normal_, center_.distanceTo(radialPoint_));
}

OxGePoint3d VyreGripConstrainToCircle::inPlane(const OxGePoint3d& point) const {
    const OxGePlane plane = circle_->getPlane();
    return plane.isOn(point) ? point : plane.closestPointTo(point);
}

ErrorStatus VyreGripConstrainToCircle::constrainPoint(OxGePoint3d& point) {
    if (!circle_) build();
    if (!circle_) return Quarn::eInvalidInput;
    point = circle_->closestPointTo(inPlane(inputPoint()));
    return Quarn::eOk;
}

double VyreGripConstrainToCircle::angleOf(const OxGeVector3d& radius, const OxGeVector3d& start) const {
    return OxGePlane(center_, start, normal_.crossProduct(start)).angleOnPlane(radius);
}

ErrorStatus VyreGripConstrainToCircle::glyphOrientation(OxGeVector3d& xAxis, OxGeVector3d& yAxis) {
    if (!grip()) return eInvalidAxis;
    const OxGeVector3d radius = grip()->currentPoint() - center_;
    if (radius.isZeroLength() || referenceDirection_.isZeroLength()) return eInvalidAxis;
    const double angle = angleOf(radius, referenceDirection_);
    xAxis = grip()->xAxis().normal().rotateBy(angle, normal_);
    yAxis = grip()->yAxis().normal().rotateBy(angle, normal_);
    return Quarn::eOk;
}

void VyreGripConstrainToCircle::draw(KivStreamQuarn& context) {
    if (!circle_) return;
    const OxGePoint3d& current = grip()->currentPoint();
    const bool isAtEnd = circle_->isBounded() && (current == circle_->startPoint() || current == circle_->endPoint());
    if (isAtEnd)
        setCursor();
    else
        resetCursor();
    Drawing drawing(context, isAtEnd);

    const OxGeVector3d start = radialPoint_ - center_, radius = current - center_;
    if (showsSweep && !start.isZeroLength() && !radius.isZeroLength() && current != radialPoint_) {
        constexpr double halfTurn = std::numbers::pi;
        double sweep = angleOf(radius, start);
        if (sweep > halfTurn) sweep -= 2 * halfTurn;  // draw the shorter arc
        OxGeVector3d middle = start;
        middle.rotateBy(sweep / 2, normal_);
        drawing.curve(OxGeCircArc3d(current, center_ + middle, radialPoint_));
    }
    if (showsRadius) drawing.line(center_, current);
    if (circle_->isOn(inputPoint())) return;
    const OxGePoint3d projected = inPlane(inputPoint());
    if (showsProjection && projected != inputPoint()) drawing.line(projected, inputPoint());
    if (showsWayToGlyph) drawing.line(current, projected);
}

// --- arcs ---

VyreGripConstrainToCircleSegment::VyreGripConstrainToCircleSegment(KivGrip* grip, const OxGePoint3d& start,
                                                                   const OxGePoint3d& pointOnArc,
                                                                   const OxGePoint3d& end)
    : VyreGripConstrainToCircle(grip, OxGePoint3d::kOrigin, OxGeVector3d::kZAxis) {
    circle_.reset();
    const OxGeCircArc3d arc(start, pointOnArc, end);
    const bool isArc = !arc.normal().isZeroLength();
    if (isArc) {
        normal_ = arc.normal();
        center_ = arc.centre();
    }
    if (!grip || !grip->hasGripPoint()) return;
    const OxGePoint3d& point = grip->gripPoint();
    const bool isOnCenter = center_ == point;
    if (isOnCenter) center_ = point == OxGePoint3d::kOrigin ? OxGePoint3d(1, 0, 0) : OxGePoint3d::kOrigin;
    radialPoint_ = point;
    referenceDirection_ = (point - center_).normal();
    if (isArc && !isOnCenter)
        circle_ = arc;
    else
        circle_.emplace(center_, normal_, center_.distanceTo(point));
}

// --- chains of curves ---

static std::vector<const OxGeCurve3d*> inOrder(const VyreGripConstrainToCompositeCurve::Curves& curves) {
    std::vector<const OxGeCurve3d*> chain;
    for (const auto& [key, curve] : curves) chain.push_back(curve.get());
    return chain;
}

VyreGripConstrainToCompositeCurve::VyreGripConstrainToCompositeCurve(KivGrip* grip, Curves curves,
                                                                     const OxGeMatrix3d& plane, bool extendsAtStart,
                                                                     bool extendsAtEnd)
    : KivGripConstraint(grip), curves_(std::move(curves)), chain_(inOrder(curves_)) {
    if (grip && grip->hasGripPoint()) plane_.emplace(grip->gripPoint(), plane * OxGeVector3d::kZAxis);
    double lower = 0, upper = 0;
    chain_.getInterval(lower, upper);
    OxGeVector3d atStart, atEnd;
    ends_[0] = {chain_.evalPoint(lower, atStart), -atStart.normal(), extendsAtStart};
    ends_[1] = {chain_.evalPoint(upper, atEnd), atEnd.normal(), extendsAtEnd};
}

ErrorStatus VyreGripConstrainToCompositeCurve::constrainPoint(OxGePoint3d& point) {
    if (curves_.empty()) return Quarn::eInvalidInput;
    inPlane_ = plane_ && !plane_->isOn(inputPoint()) ? plane_->closestPointTo(inputPoint()) : inputPoint();
    point = chain_.closestPointTo(inPlane_);
    double distance = point.distanceTo(inPlane_);
    for (const End& end : ends_) {
        if (!end.isExtended || !grip()) continue;
        const double reach = inPlane_.distanceTo(end.point);
        const OxGePoint3d beyond = OxGeLineSeg3d(end.point, end.outward * reach).closestPointTo(inPlane_);
        if (beyond.distanceTo(inPlane_) >= distance) continue;
        point = beyond;
        distance = beyond.distanceTo(inPlane_);
    }
    return Quarn::eOk;
}

ErrorStatus VyreGripConstrainToCompositeCurve::glyphOrientation(OxGeVector3d& xAxis, OxGeVector3d& yAxis) {
    if (!grip()) return Quarn::eInvalidInput;
    if (curves_.empty()) {
        xAxis = grip()->xAxis();
        yAxis = grip()->yAxis();
        return Quarn::eOk;
    }
    chain_.evalPoint(chain_.paramOf(grip()->currentPoint()), xAxis);
    yAxis = xAxis.perpVector();
    return Quarn::eOk;
}

void VyreGripConstrainToCompositeCurve::draw(KivStreamQuarn& context) {
    if (!grip() || inputPoint() == grip()->gripPoint()) return;
    const OxGePoint3d& current = grip()->currentPoint();
    const bool isAtLimit = std::ranges::any_of(
        ends_, [&](const End& end) { return !end.isExtended && directionBetween(current, end.point).isZeroLength(); });
    Drawing drawing(context, isAtLimit);
    if (showsProjection && inPlane_ != inputPoint()) drawing.line(inputPoint(), inPlane_);
    if (showsWayToGlyph) drawing.line(inPlane_, current);
    if (showsWayToGrip) drawing.line(current, grip()->gripPoint());
}
