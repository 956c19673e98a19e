#include "geometry/OxGeVector3d.h"

#include <numbers>

#include "geometry/OxGeMatrix3d.h"

double OxGeVector3d::angleTo(const OxGeVector3d& other, const OxGeVector3d& reference) const {
    const double angle = angleTo(other);
    return crossProduct(other).dotProduct(reference) < 0 ? 2 * std::numbers::pi - angle : angle;
}

OxGeVector3d OxGeVector3d::perpVector() const {
    const double size = length();
    if (size == 0) return *this;
    // Never change this limit between the two cases. Stored data relies on getting the same axis whenever a normal is
    // read.
    constexpr double nearZ = 0.01;
    const bool alongZ = std::abs(x) < nearZ * size && std::abs(y) < nearZ * size;
    // Subtract from 0 instead of changing the sign, to avoid negative zeros.
    const OxGeVector3d side = alongZ ? OxGeVector3d(z, 0, 0 - x) : OxGeVector3d(0 - y, x, 0);
    return side * (size / side.length());
}

OxGeVector3d& OxGeVector3d::rotateBy(double angle, const OxGeVector3d& axis) {
    const OxGeVector3d k = axis.normal();
    if (k.isZeroLength()) return *this;
    const double cosine = std::cos(angle);
    return *this = *this * cosine + k.crossProduct(*this) * std::sin(angle) + k * (k.dotProduct(*this) * (1 - cosine));
}

OxGeVector3d& OxGeVector3d::transformBy(const OxGeMatrix3d& matrix) {
    return *this = matrix * *this;
}
