#pragma once

#include <optional>

#include "editor/KivGrip.h"
#include "frame/base/ClassRegistration.h"
#include "geometry/OxGeLine3d.h"
#include "geometry/OxGeLineSeg3d.h"
#include "geometry/OxGePlane.h"
#include "geometry/OxGeRay3d.h"
#include "grips/ConstraintCursor.h"

// Constraints that keep a dragged grip on a line, a segment or a ray.
//
//     grip->setConstraint(std::make_unique<VyreGripConstrainToLine>(grip, direction));
//
// A constraint can be created with a normal. It then projects the cursor's position onto the plane that passes through
// the grip and has this normal. The grip moves to the point of the line that is nearest to the projected position.

// A constraint that can show a special cursor.
class VyreGripConstraintCursorBased : public KivGripConstraint {
    VYRE_DECLARE_CLASS(VyreGripConstraintCursorBased);
    using KivGripConstraint::KivGripConstraint;

    // Shows the special cursor if `isConstraintCursorOn` is set.
    void setCursor();
    void resetCursor() override { cursor_.reset(); }

private:
    std::optional<ConstraintCursor> cursor_;
};

// The line on which a grip moves, and the plane onto which the cursor's position is projected.
struct ConstraintLine {
    OxGeLinearEnt3d line;
    std::optional<OxGePlane> plane;

    // Projects `point` onto the plane along `direction`, or at right angles to the plane if `direction` is zero.
    // Returns `point` unchanged if there is no plane.
    OxGePoint3d inPlane(const OxGePoint3d& point, const OxGeVector3d& direction = {}) const;
};

// Keeps a grip on an infinite line through the grip point. If `direction` is zero, the line runs along the x axis.
class VyreGripConstrainToLine : public VyreGripConstraintCursorBased {
    VYRE_DECLARE_CLASS(VyreGripConstrainToLine);

    // If `normal` is a zero vector, the constraint chooses a normal that is perpendicular to the line.
    VyreGripConstrainToLine(KivGrip* grip, const OxGeVector3d& direction,
                            const std::optional<OxGeVector3d>& normal = std::nullopt);

    // The direction in which the cursor's position is projected onto the plane. A zero vector means at right angles to
    // the plane.
    OxGeVector3d projectionDirection() const { return projectionDirection_; }
    void setProjectionDirection(const OxGeVector3d& direction) { projectionDirection_ = direction; }

    Quarn::ErrorStatus constrainPoint(OxGePoint3d& point) override;
    void orientationChanged(const OxGeVector3d& xAxis, const OxGeVector3d& yAxis) override;
    void draw(KivStreamQuarn& context) override;

    // Which lines are drawn during the drag:
    //
    //     showsProjection   from the cursor to its projection on the plane
    //     showsWayToGlyph   from the cursor's projection on the plane to the grip
    //     showsWayToGrip    from the grip to where the drag began
    bool showsProjection = true, showsWayToGlyph = true, showsWayToGrip = true;

private:
    void build();

    OxGeVector3d direction_, projectionDirection_;
    std::optional<OxGeVector3d> normal_;
    std::optional<ConstraintLine> way_;
};

// Base class for constraints that keep a grip on a segment or a ray. If the cursor is beyond the start of the line and
// `snapsAtStart` is set, the grip returns to where the drag began. If `snapsAtStart` isn't set, the grip stops at the
// start of the line. `snapsAtEnd` does the same for the end of the line.
class BoundedLineConstraint : public KivGripConstraint {
public:
    Quarn::ErrorStatus constrainPoint(OxGePoint3d& point) override;
    void orientationChanged(const OxGeVector3d& xAxis, const OxGeVector3d& yAxis) override;

    bool snapsAtStart = true, snapsAtEnd;

protected:
    BoundedLineConstraint(KivGrip* grip, const OxGeLinearEnt3d& line, const std::optional<OxGeVector3d>& normal,
                          bool snapsAtEnd);

private:
    std::optional<ConstraintLine> way_;  // not set if the line has no length
    std::optional<OxGeVector3d> normal_;
};

// Keeps a grip on the segment between two points. If both points are equal, the segment begins there and is one unit
// long, along the x axis.
class VyreGripConstrainToLineSegment : public BoundedLineConstraint {
    VYRE_DECLARE_CLASS(VyreGripConstrainToLineSegment);

    VyreGripConstrainToLineSegment(KivGrip* grip, const OxGePoint3d& start, const OxGePoint3d& end,
                                   const std::optional<OxGeVector3d>& normal = std::nullopt);
};

class VyreGripConstrainToLineRay : public BoundedLineConstraint {
    VYRE_DECLARE_CLASS(VyreGripConstrainToLineRay);

    VyreGripConstrainToLineRay(KivGrip* grip, const OxGePoint3d& origin, const OxGeVector3d& direction,
                               const std::optional<OxGeVector3d>& normal = std::nullopt);
};
