/*
 * Keeps places in space apart from vectors, so that a matrix can translate the former and leave
 * the latter unshifted. Subtracting two points gives a vector, and adding a vector to a point
 * gives a point. The longer operations are defined elsewhere, because they need the full matrix or
 * plane type.
 */
#pragma once

#include "geometry/OxGeVector3d.h"

// Only declared here, because the header of the plane includes this one.
class OxGePlane;

class OxGePoint3d {
public:
    double x = 0;
    double y = 0;
    double z = 0;

    static const OxGePoint3d kOrigin;

    constexpr OxGePoint3d() = default;
    constexpr OxGePoint3d(double x, double y, double z) : x(x), y(y), z(z) {}

    constexpr OxGePoint3d& set(double newX, double newY, double newZ) { return *this = {newX, newY, newZ}; }
    // Every index except 0 and 1 gives z, without a range check.
    constexpr double operator[](int index) const { return index == 0 ? x : index == 1 ? y : z; }
    constexpr double& operator[](int index) { return index == 0 ? x : index == 1 ? y : z; }

    double distanceTo(const OxGePoint3d& other) const { return (*this - other).length(); }
    bool isEqualTo(const OxGePoint3d& other, const OxGeTol& tol = OxGeContext::gTol) const {
        return distanceTo(other) <= tol.equalPoint();
    }
    friend bool operator==(const OxGePoint3d& a, const OxGePoint3d& b) { return a.isEqualTo(b); }

    // Changes this point and returns it, unlike `project`, which returns a new point.
    OxGePoint3d& rotateBy(double angle, const OxGeVector3d& axis, const OxGePoint3d& centre = kOrigin);
    OxGePoint3d& transformBy(const OxGeMatrix3d& matrix);
    // Projects the point onto the plane along the direction. Returns the point itself if the direction is parallel to
    // the plane.
    OxGePoint3d project(const OxGePlane& plane, const OxGeVector3d& direction) const;

    constexpr OxGePoint3d& operator+=(const OxGeVector3d& v) { return *this = {x + v.x, y + v.y, z + v.z}; }
    constexpr OxGePoint3d& operator-=(const OxGeVector3d& v) { return *this = {x - v.x, y - v.y, z - v.z}; }

    friend constexpr OxGePoint3d operator+(OxGePoint3d p, const OxGeVector3d& v) { return p += v; }
    friend constexpr OxGePoint3d operator-(OxGePoint3d p, const OxGeVector3d& v) { return p -= v; }
    friend constexpr OxGeVector3d operator-(const OxGePoint3d& a, const OxGePoint3d& b) {
        return {a.x - b.x, a.y - b.y, a.z - b.z};
    }
};

// Defined after the class, because a constant of its own type needs the complete class.
inline constexpr OxGePoint3d OxGePoint3d::kOrigin{0, 0, 0};
