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
// With a normal, the cursor's point is first brought into the plane through the grip: so a point that is picked in a
// view from the side lands where the grip moves.

// A constraint that may show a cursor of its own.
class VyreGripConstraintCursorBased : public KivGripConstraint {
    VYRE_DECLARE_CLASS(VyreGripConstraintCursorBased);
    using KivGripConstraint::KivGripConstraint;

    // Shows it, where the user wants such cursors.
    void setCursor();
    void resetCursor() override { cursor_.reset(); }

private:
    std::optional<ConstraintCursor> cursor_;
};

// A straight way, and the plane that the cursor's point is brought into.
struct LineWay {
    OxGeLinearEnt3d line;
    std::optional<OxGePlane> plane;

    // Along `direction`; a zero one means the closest point.
    OxGePoint3d inPlane(const OxGePoint3d& point, const OxGeVector3d& direction = {}) const;
};

// Along the line through the grip point. A zero direction is the X axis.
class VyreGripConstrainToLine : public VyreGripConstraintCursorBased {
    VYRE_DECLARE_CLASS(VyreGripConstrainToLine);

    // A zero normal stands for one that is perpendicular to the direction.
    VyreGripConstrainToLine(KivGrip* grip, const OxGeVector3d& direction,
                            const std::optional<OxGeVector3d>& normal = std::nullopt);

    // The way along which points are brought into the plane; zero for the closest one.
    OxGeVector3d projectionDirection() const { return projectionDirection_; }
    void setProjectionDirection(const OxGeVector3d& direction) { projectionDirection_ = direction; }

    Quarn::ErrorStatus constrainPoint(OxGePoint3d& point) override;
    void orientationChanged(const OxGeVector3d& xAxis, const OxGeVector3d& yAxis) override;
    void draw(KivStreamQuarn& context) override;

    // Which lines are drawn: to the plane, from there to the glyph, and from the glyph to where the drag began.
    bool showsProjection = true, showsWayToGlyph = true, showsWayToGrip = true;

private:
    void build();

    OxGeVector3d direction_, projectionDirection_;
    std::optional<OxGeVector3d> normal_;
    std::optional<LineWay> way_;
};

// What the two below have in common. While the cursor is beyond an end, the grip stays there; with `snapsAt…` for that
// end, it goes back to where the drag began.
class BoundedLineConstraint : public KivGripConstraint {
public:
    Quarn::ErrorStatus constrainPoint(OxGePoint3d& point) override;
    void orientationChanged(const OxGeVector3d& xAxis, const OxGeVector3d& yAxis) override;

    bool snapsAtStart = true, snapsAtEnd;

protected:
    BoundedLineConstraint(KivGrip* grip, const OxGeLinearEnt3d& line, const std::optional<OxGeVector3d>& normal,
                          bool snapsAtEnd);

private:
    std::optional<LineWay> way_;  // none for a line without length
    std::optional<OxGeVector3d> normal_;
};

// From one point to another. Equal points stand for a segment of one unit along X.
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
