#pragma once

#include <map>

#include "geometry/OxGeCircArc3d.h"
#include "geometry/OxGeCompositeCurve3d.h"
#include "grips/LineConstraints.h"

// What a constraint answers when the glyph's axes can't be measured.
inline constexpr Quarn::ErrorStatus eInvalidAxis = 154;

// Keeps a dragged grip on a circle. Its glyph turns with it, and the cursor tells of the ends of an arc.
class VyreGripConstrainToCircle : public VyreGripConstraintCursorBased {
    VYRE_DECLARE_CLASS(VyreGripConstrainToCircle);

    // The circle goes through the grip point. For a grip on the centre, the radius is three times the factor in the
    // reference direction. A zero direction leads from the centre to the grip, a zero normal is the Z axis.
    VyreGripConstrainToCircle(KivGrip* grip, const OxGePoint3d& center, const OxGeVector3d& referenceDirection,
                              const OxGeVector3d& normal, double radiusFactor);
    VyreGripConstrainToCircle(KivGrip* grip, const OxGePoint3d& center, const OxGeVector3d& normal)
        : VyreGripConstrainToCircle(grip, center, {}, normal, 1) {}

    Quarn::ErrorStatus constrainPoint(OxGePoint3d& point) override;
    Quarn::ErrorStatus glyphOrientation(OxGeVector3d& xAxis, OxGeVector3d& yAxis) override;
    void draw(KivStreamQuarn& context) override;

    // Which lines are drawn: the arc that was swept, the radius, from the glyph to the cursor's point, and from there
    // to the plane.
    bool showsSweep = false, showsRadius = true, showsWayToGlyph = true, showsProjection = true;

protected:
    void build();

    OxGePoint3d radialPoint_;  // where the grip starts
    OxGePoint3d center_;
    OxGeVector3d referenceDirection_, normal_;
    std::optional<OxGeCircArc3d> circle_;

private:
    OxGePoint3d inPlane(const OxGePoint3d& point) const;
    // Of a vector from the centre, counted from `start`.
    double angleOf(const OxGeVector3d& radius, const OxGeVector3d& start) const;

    double radiusFactor_;
};

// On the arc from one point over another to a third. Points in one line stand for a full circle through the grip.
class VyreGripConstrainToCircleSegment : public VyreGripConstrainToCircle {
    VYRE_DECLARE_CLASS(VyreGripConstrainToCircleSegment);

    VyreGripConstrainToCircleSegment(KivGrip* grip, const OxGePoint3d& start, const OxGePoint3d& pointOnArc,
                                     const OxGePoint3d& end);
};

// On a chain of curves, in the order of their keys. It may go on straight at either end.
class VyreGripConstrainToCompositeCurve : public KivGripConstraint {
    VYRE_DECLARE_CLASS(VyreGripConstrainToCompositeCurve);

    using Curves = std::map<std::int32_t, std::unique_ptr<OxGeCurve3d>>;

    // The curves are in world coordinates, and lie on the matrix's XY plane.
    VyreGripConstrainToCompositeCurve(KivGrip* grip, Curves curves, const OxGeMatrix3d& plane, bool extendsAtStart,
                                      bool extendsAtEnd);

    // `eInvalidInput` for a chain without curves.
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
    OxGePoint3d inPlane_;  // the cursor's last point
    End ends_[2];
};
