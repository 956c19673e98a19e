#pragma once

#include <map>

#include "geometry/OxGeCircArc3d.h"
#include "geometry/OxGeCompositeCurve3d.h"
#include "grips/LineConstraints.h"

// The status that `glyphOrientation` returns if it can't determine the axes of the grip's glyph.
inline constexpr Quarn::ErrorStatus eInvalidAxis = 154;

// Keeps a dragged grip on a circle. The grip's glyph turns as the grip moves around the centre. The derived class for
// arcs shows a special cursor if the grip is at an end of its arc.
class VyreGripConstrainToCircle : public VyreGripConstraintCursorBased {
    VYRE_DECLARE_CLASS(VyreGripConstrainToCircle);

    // The circle passes through the grip point. If the grip is at the centre, the radius is 3 * `radiusFactor` instead.
    // A zero normal means the z axis.
    //
    // The glyph is turned by the angle between `referenceDirection` and the direction from the centre to the grip.
    // `referenceDirection` should be a unit vector, because its length scales the radius. If it is zero, the direction
    // from the centre to the grip point is used.
    VyreGripConstrainToCircle(KivGrip* grip, const OxGePoint3d& center, const OxGeVector3d& referenceDirection,
                              const OxGeVector3d& normal, double radiusFactor);
    VyreGripConstrainToCircle(KivGrip* grip, const OxGePoint3d& center, const OxGeVector3d& normal)
        : VyreGripConstrainToCircle(grip, center, {}, normal, 1) {}

    Quarn::ErrorStatus constrainPoint(OxGePoint3d& point) override;
    Quarn::ErrorStatus glyphOrientation(OxGeVector3d& xAxis, OxGeVector3d& yAxis) override;
    void draw(KivStreamQuarn& context) override;

    // Which lines are drawn during the drag:
    //
    //     showsSweep        the arc from the reference direction to the grip
    //     showsRadius       from the centre to the grip
    //     showsWayToGlyph   from the cursor's projection on the circle's plane to the grip
    //     showsProjection   from the cursor to its projection on the circle's plane
    bool showsSweep = false, showsRadius = true, showsWayToGlyph = true, showsProjection = true;

protected:
    void build();

    OxGePoint3d radialPoint_;  // the start of the arc that `showsSweep` draws
    OxGePoint3d center_;
    OxGeVector3d referenceDirection_, normal_;
    std::optional<OxGeCircArc3d> circle_;

private:
    OxGePoint3d inPlane(const OxGePoint3d& point) const;
    // Returns the angle from the vector `start` to the vector `radius`, measured about the circle's normal. Both
    // vectors begin at the centre.
    double angleOf(const OxGeVector3d& radius, const OxGeVector3d& start) const;

    double radiusFactor_;
};

// Keeps a grip on the arc from `start` through `pointOnArc` to `end`. If the three points are on one line, there is no
// such arc, and the grip is kept on a full circle around the origin.
class VyreGripConstrainToCircleSegment : public VyreGripConstrainToCircle {
    VYRE_DECLARE_CLASS(VyreGripConstrainToCircleSegment);

    VyreGripConstrainToCircleSegment(KivGrip* grip, const OxGePoint3d& start, const OxGePoint3d& pointOnArc,
                                     const OxGePoint3d& end);
};

// Keeps a grip on a chain of curves. The keys of the map `Curves` define the order of the curves in the chain. At
// either end, the chain can be extended by a straight line.
class VyreGripConstrainToCompositeCurve : public KivGripConstraint {
    VYRE_DECLARE_CLASS(VyreGripConstrainToCompositeCurve);

    using Curves = std::map<std::int32_t, std::unique_ptr<OxGeCurve3d>>;

    // The curves are in world coordinates and lie in one plane. The z axis of the matrix `plane` is the normal of this
    // plane.
    VyreGripConstrainToCompositeCurve(KivGrip* grip, Curves curves, const OxGeMatrix3d& plane, bool extendsAtStart,
                                      bool extendsAtEnd);

    // Returns `eInvalidInput` if the chain has no curves.
    Quarn::ErrorStatus constrainPoint(OxGePoint3d& point) override;
    Quarn::ErrorStatus glyphOrientation(OxGeVector3d& xAxis, OxGeVector3d& yAxis) override;
    void draw(KivStreamQuarn& context) override;

    bool showsProjection = true, showsWayToGlyph = true, showsWayToGrip = false;

private:
    struct End {
        OxGePoint3d point;
        OxGeVector3d outward;  // points away from the chain, unit length
        bool isExtended;
    };

    const Curves curves_;
    const OxGeCompositeCurve3d chain_;
    std::optional<OxGePlane> plane_;
    OxGePoint3d inPlane_;  // the last position of the cursor, projected onto the plane of the curves
    End ends_[2];
};
