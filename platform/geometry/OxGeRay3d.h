#pragma once

#include "geometry/OxGeLinearEnt3d.h"

// A straight line that starts at its first point and has no end.
class OxGeRay3d : public OxGeLinearEnt3d {
public:
    OxGeRay3d(const OxGePoint3d& start, const OxGePoint3d& end) : OxGeLinearEnt3d(Kind::Ray, start, end) {}
    OxGeRay3d(const OxGePoint3d& start, const OxGeVector3d& way) : OxGeRay3d(start, start + way) {}
};
