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
// If a constraint has a normal, it first projects the cursor's position onto the plane through the grip with this
// normal. Thus the grip also follows the cursor in views from the side.

// A constraint that can show a special cursor.
class VyreGripConstraintCursorBased : public KivGripConstraint {
    VYRE_DECLARE_CLASS(VyreGripConstraintCursorBased);
    using KivGripConstraint::KivGripConstraint;

    // Shows the cursor, if such cursors are turned on.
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
    // Returns `point` itself if there is no plane.
    OxGePoint3d inPlane(const OxGePoint3d& point, const OxGeVector3d& direction = {}) const;
};

// Keeps a grip on the infinite line through the grip point. A zero direction means the x axis.
class VyreGripConstrainToLine : public VyreGripConstraintCursorBased {
    VYRE_DECLARE_CLASS(VyreGripConstrainToLine);

    // A zero normal means any normal that is perpendicular to the direction.
    VyreGripConstrainToLine(KivGrip* grip, const OxGeVector3d& direction,
                            const std::optional<OxGeVector3d>& normal = std::nullopt);

    // The direction in which the cursor's position is projected onto the plane. Zero means at right angles to the
    // plane.
    OxGeVector3d projectionDirection() const { return projectionDirection_; }
    void setProjectionDirection(const OxGeVector3d& direction) { projectionDirection_ = direction; }

    Quarn::ErrorStatus constrainPoint(OxGePoint3d& point) override;
    void orientationChanged(const OxGeVector3d& xAxis, const OxGeVector3d& yAxis) override;
    void draw(KivStreamQuarn& context) override;

    // Which lines are drawn during the drag:
    //
    //     showsProjection   from the cursor to its projection on the plane
    //     showsWayToGlyph   from this projection to the glyph
    //     showsWayToGrip    from the glyph to where the drag began
    bool showsProjection = true, showsWayToGlyph = true, showsWayToGrip = true;

private:
    void build();

    OxGeVector3d direction_, projectionDirection_;
    std::optional<OxGeVector3d> normal_;
    std::optional<ConstraintLine> way_;
};

// Base class of the constraints to a segment and to a ray. If the cursor is beyond an end, the grip stops at that end
// or, if `snapsAt…` is set for this end, returns to where the drag began.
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

// Keeps a grip on the segment between two points. If they are equal, the segment is one unit long, along the x axis.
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
