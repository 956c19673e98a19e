/*
 * Moves a point in place, either around a centre or by a whole matrix including its translation.
 */
#include "geometry/OxGePoint3d.h"

#include "geometry/OxGeMatrix3d.h"

OxGePoint3d& OxGePoint3d::rotateBy(double angle, const OxGeVector3d& axis, const OxGePoint3d& centre) {
    return *this = centre + (*this - centre).rotateBy(angle, axis);
}

OxGePoint3d& OxGePoint3d::transformBy(const OxGeMatrix3d& matrix) {
    return *this = matrix * *this;
}
