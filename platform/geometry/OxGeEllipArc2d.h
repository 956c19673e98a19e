#pragma once

#include "geometry/OxArray.h"
#include "geometry/OxGePoint2d.h"

// A full ellipse. Its parameter is 0 at the end of the major axis, and runs to 2π.
class OxGeEllipArc2d {
public:
    OxGeEllipArc2d(const OxGePoint2d& centre, const OxGeVector2d& majorAxis, const OxGeVector2d& minorAxis,
                   double majorRadius, double minorRadius)
        : centre_(centre), major_(majorAxis.normal() * majorRadius), minor_(minorAxis.normal() * minorRadius) {}

    // Returns points at equally spaced parameters. No point is repeated.
    OxArray<OxGePoint2d> getSamplePoints(int count) const;

private:
    OxGePoint2d centre_;
    OxGeVector2d major_;
    OxGeVector2d minor_;
};
