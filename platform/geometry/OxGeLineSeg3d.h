#pragma once

#include "geometry/OxGeLinearEnt3d.h"

// A straight line that ends at both points.
class OxGeLineSeg3d : public OxGeLinearEnt3d {
public:
    OxGeLineSeg3d(const OxGePoint3d& start, const OxGePoint3d& end) : OxGeLinearEnt3d(Kind::Segment, start, end) {}
    OxGeLineSeg3d(const OxGePoint3d& start, const OxGeVector3d& way) : OxGeLineSeg3d(start, start + way) {}

    double length() const { return startPoint().distanceTo(endPoint()); }
};
