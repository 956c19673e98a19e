#include "grips/LineConstraints.h"

using Quarn::ErrorStatus;

VYRE_DEFINE_CLASS(VyreGripConstraintCursorBased, KivGripConstraint)
VYRE_DEFINE_CLASS(VyreGripConstrainToLine, VyreGripConstraintCursorBased)
VYRE_DEFINE_CLASS(VyreGripConstrainToLineSegment, KivGripConstraint)
VYRE_DEFINE_CLASS(VyreGripConstrainToLineRay, KivGripConstraint)

void VyreGripConstraintCursorBased::setCursor() {
    if (isConstraintCursorOn && !cursor_) cursor_.emplace();
}

OxGePoint3d ConstraintLine::inPlane(const OxGePoint3d& point, const OxGeVector3d& direction) const {
    if (!plane || plane->isOn(point)) return point;
    return direction.isZeroLength() ? plane->closestPointTo(point) : point.project(*plane, direction);
}

// Returns a vector in the given direction that is at least as long as the distance between `from` and the origin. The
// result is used for a line, which is stored as two points. If these points were near each other, but far from the
// origin, rounding errors would change the direction of the line.
static OxGeVector3d longDirection(const OxGePoint3d& from, const OxGeVector3d& direction) {
    if (direction.isZeroLength()) return direction;
    return direction.normal() * std::max(1.0, from.distanceTo(OxGePoint3d::kOrigin));
}

// --- a line without ends ---

VyreGripConstrainToLine::VyreGripConstrainToLine(KivGrip* grip, const OxGeVector3d& direction,
                                                 const std::optional<OxGeVector3d>& normal)
    : VyreGripConstraintCursorBased(grip),
      direction_(direction.isZeroLength() ? OxGeVector3d::kXAxis : direction),
      normal_(normal) {
    build();
}

void VyreGripConstrainToLine::build() {
    if (normal_ && normal_->isZeroLength()) {
        const bool isAlongY = direction_.isParallelTo(OxGeVector3d::kYAxis);
        normal_ = (isAlongY ? OxGeVector3d::kXAxis : OxGeVector3d::kYAxis).crossProduct(direction_);
    }
    if (!grip() || !grip()->hasGripPoint()) return;
    const OxGePoint3d& point = grip()->gripPoint();
    way_.emplace(ConstraintLine{OxGeLine3d(point, longDirection(point, direction_)), std::nullopt});
    if (normal_) way_->plane.emplace(point, *normal_);
}

ErrorStatus VyreGripConstrainToLine::constrainPoint(OxGePoint3d& point) {
    if (!way_) build();
    if (!way_) return Quarn::eInvalidInput;
    point = way_->line.closestPointTo(way_->inPlane(inputPoint(), projectionDirection_));
    return Quarn::eOk;
}

void VyreGripConstrainToLine::orientationChanged(const OxGeVector3d& xAxis, const OxGeVector3d& yAxis) {
    if (normal_ && xAxis.isCodirectionalTo(direction_)) normal_ = direction_.crossProduct(yAxis);
}

void VyreGripConstrainToLine::draw(KivStreamQuarn& context) {
    if (!way_ || inputPoint() == grip()->gripPoint()) return;
    Drawing drawing(context, false);
    const OxGePoint3d inPlane = way_->inPlane(inputPoint());
    if (showsProjection && inPlane != inputPoint()) drawing.line(inputPoint(), inPlane);
    if (showsWayToGlyph) drawing.line(inPlane, grip()->currentPoint());
    if (showsWayToGrip) drawing.line(grip()->currentPoint(), grip()->gripPoint());
}

// --- lines with ends ---

BoundedLineConstraint::BoundedLineConstraint(KivGrip* grip, const OxGeLinearEnt3d& line,
                                             const std::optional<OxGeVector3d>& normal, bool snapsAtEnd)
    : KivGripConstraint(grip), snapsAtEnd(snapsAtEnd), normal_(normal) {
    const OxGeVector3d direction = line.direction();
    if (direction.isZeroLength()) return;
    way_.emplace(ConstraintLine{line, std::nullopt});
    if (!normal_ || normal_->isZeroLength() || normal_->isParallelTo(direction)) return;
    // Use only the part of the normal that is perpendicular to the line. This calculation also reverses the normal,
    // which makes no difference for the plane.
    normal_ = direction.crossProduct(direction.crossProduct(normal_->normal()));
    if (grip && grip->hasGripPoint()) way_->plane.emplace(grip->gripPoint(), *normal_);
}

ErrorStatus BoundedLineConstraint::constrainPoint(OxGePoint3d& point) {
    if (!way_) return Quarn::eInvalidInput;
    point = way_->line.closestPointTo(way_->inPlane(inputPoint()));
    const bool isAtEnd =
        (snapsAtStart && point == way_->line.startPoint()) || (snapsAtEnd && point == way_->line.endPoint());
    if (isAtEnd && grip()) point = grip()->gripPoint();
    return Quarn::eOk;
}

void BoundedLineConstraint::orientationChanged(const OxGeVector3d& xAxis, const OxGeVector3d& yAxis) {
    if (!way_ || !normal_) return;
    const OxGeVector3d direction = way_->line.direction();
    if (xAxis.isCodirectionalTo(direction)) normal_ = direction.crossProduct(yAxis);
}

VyreGripConstrainToLineSegment::VyreGripConstrainToLineSegment(KivGrip* grip, const OxGePoint3d& start,
                                                               const OxGePoint3d& end,
                                                               const std::optional<OxGeVector3d>& normal)
    : BoundedLineConstraint(grip, OxGeLineSeg3d(start, start == end ? start + OxGeVector3d::kXAxis : end), normal,
                            true) {}

VyreGripConstrainToLineRay::VyreGripConstrainToLineRay(KivGrip* grip, const OxGePoint3d& origin,
                                                       const OxGeVector3d& direction,
                                                       const std::optional<OxGeVector3d>& normal)
    : BoundedLineConstraint(grip, OxGeRay3d(origin, longDirection(origin, direction)), normal, false) {}
