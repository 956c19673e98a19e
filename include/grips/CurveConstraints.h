#pragma once

#include <map>

#include "geometry/OxGeCircArc3d.h"
#include "geometry/OxGeCompositeCurve3d.h"
#include "grips/LineConstraints.h"

// Returned by `glyphOrientation` if the axes of the glyph can't be determined.
inline constexpr Quarn::ErrorStatus eInvalidAxis = 154;

// Keeps a dragged grip on a circle. The glyph turns with the grip. On an arc, a special cursor shows that the grip has
// reached an end.
class VyreGripConstrainToCircle : public VyreGripConstraintCursorBased {
    VYRE_DECLARE_CLASS(VyreGripConstrainToCircle);

    // The circle passes through the grip point. If the grip is at the centre, the radius is 3 * `radiusFactor` instead.
    // The reference direction should be a unit vector, because its length scales the radius. If it is zero, the
    // direction from the centre to the grip is used. A zero normal means the z axis.
    VyreGripConstrainToCircle(KivGrip* grip, const OxGePoint3d& center, const OxGeVector3d& referenceDirection,
                              const OxGeVector3d& normal, double radiusFactor);
    VyreGripConstrainToCircle(KivGrip* grip, const OxGePoint3d& center, const OxGeVector3d& normal)
        : VyreGripConstrainToCircle(grip, center, {}, normal, 1) {}

    Quarn::ErrorStatus constrainPoint(OxGePoint3d& point) override;
    Quarn::ErrorStatus glyphOrientation(OxGeVector3d& xAxis, OxGeVector3d& yAxis) override;
    void draw(KivStreamQuarn& context) override;

    // Which lines are drawn during the drag:
    //
    //     showsSweep        the arc that the grip has passed
    //     showsRadius       from the centre to the glyph
    //     showsWayToGlyph   from the cursor's projection on the plane to the glyph
    //     showsProjection   from the cursor to its projection on the plane
    bool showsSweep = false, showsRadius = true, showsWayToGlyph = true, showsProjection = true;

protected:
    void build();

    OxGePoint3d radialPoint_;  // the start of the arc that `showsSweep` draws
    OxGePoint3d center_;
    OxGeVector3d referenceDirection_, normal_;
    std::optional<OxGeCircArc3d> circle_;

private:
    OxGePoint3d inPlane(const OxGePoint3d& point) const;
    // Returns the angle from `start` to `radius` about the normal. Both are vectors from the centre.
    double angleOf(const OxGeVector3d& radius, const OxGeVector3d& start) const;

    double radiusFactor_;
};

// Keeps a grip on the arc from `start` through `pointOnArc` to `end`. If the points are on one line, the grip moves on
// a full circle instead.
class VyreGripConstrainToCircleSegment : public VyreGripConstrainToCircle {
    VYRE_DECLARE_CLASS(VyreGripConstrainToCircleSegment);

    VyreGripConstrainToCircleSegment(KivGrip* grip, const OxGePoint3d& start, const OxGePoint3d& pointOnArc,
                                     const OxGePoint3d& end);
};

// Keeps a grip on a chain of curves, which are joined in the order of their keys. The chain can be extended at either
// end by a straight line.
class VyreGripConstrainToCompositeCurve : public KivGripConstraint {
    VYRE_DECLARE_CLASS(VyreGripConstrainToCompositeCurve);

    using Curves = std::map<std::int32_t, std::unique_ptr<OxGeCurve3d>>;

    // The curves are in world coordinates, in a plane whose normal is the z axis of the matrix `plane`.
    VyreGripConstrainToCompositeCurve(KivGrip* grip, Curves curves, const OxGeMatrix3d& plane, bool extendsAtStart,
                                      bool extendsAtEnd);

    // Returns `eInvalidInput` if there are no curves.
    Quarn::ErrorStatus constrainPoint(OxGePoint3d& point) override;
    Quarn::ErrorStatus glyphOrientation(OxGeVector3d& xAxis, OxGeVector3d& yAxis) override;
    void draw(KivStreamQuarn& context) override;

    bool showsProjection = true, showsWayToGlyph = true, showsWayToGrip = false;

private:
    struct End {
        OxGePoint3d point;
        OxGeVector3d outward;  // of unit length
        bool isExtended;
    };

    const Curves curves_;
    const OxGeCompositeCurve3d chain_;
    std::optional<OxGePlane> plane_;
    OxGePoint3d inPlane_;  // the last position of the cursor, projected onto the plane
    End ends_[2];
};
