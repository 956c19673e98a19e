/*
 * Defines an unbounded line through two points, or through one point and that point moved by a
 * vector.
 */
#pragma once

#include "geometry/OxGeLinearEnt3d.h"

// A straight line without ends.
class OxGeLine3d : public OxGeLinearEnt3d {
public:
    OxGeLine3d(const OxGePoint3d& start, const OxGePoint3d& end) : OxGeLinearEnt3d(Kind::Line, start, end) {}
    OxGeLine3d(const OxGePoint3d& start, const OxGeVector3d& way) : OxGeLine3d(start, start + way) {}
};
