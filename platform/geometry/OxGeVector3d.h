#pragma once

#include "geometry/OxGeVectorRules.h"

class OxGeMatrix3d;

class OxGeVector3d : public OxGeVectorRules<OxGeVector3d> {
public:
    double x = 0;
    double y = 0;
    double z = 0;

    static const OxGeVector3d kIdentity;  // the zero vector
    static const OxGeVector3d kXAxis;
    static const OxGeVector3d kYAxis;
    static const OxGeVector3d kZAxis;

    constexpr OxGeVector3d() = default;
    constexpr OxGeVector3d(double x, double y, double z) : x(x), y(y), z(z) {}

    constexpr OxGeVector3d& set(double newX, double newY, double newZ) { return *this = {newX, newY, newZ}; }
    constexpr double operator[](int index) const { return index == 0 ? x : index == 1 ? y : z; }
    constexpr double& operator[](int index) { return index == 0 ? x : index == 1 ? y : z; }

    constexpr double dotProduct(const OxGeVector3d& other) const { return x * other.x + y * other.y + z * other.z; }
    constexpr OxGeVector3d crossProduct(const OxGeVector3d& other) const {
        return {y * other.z - z * other.y, z * other.x - x * other.z, x * other.y - y * other.x};
    }

    // Returns an angle between 0 and π.
    double angleTo(const OxGeVector3d& other) const {
        return std::atan2(crossProduct(other).length(), dotProduct(other));
    }
    // Returns an angle between 0 and 2π, measured counter-clockwise for a viewer that `reference` points to.
    double angleTo(const OxGeVector3d& other, const OxGeVector3d& reference) const;

    // Returns a perpendicular vector of the same length. It is the x axis of the object coordinate system whose normal
    // is this vector. A vector in the xy plane is turned by 90° to the left. For the z axis, the result is the x axis.
    OxGeVector3d perpVector() const;

    // Turns the vector by the right-hand rule. The axis may have any length.
    OxGeVector3d& rotateBy(double angle, const OxGeVector3d& axis);
    // Ignores the translation of the matrix.
    OxGeVector3d& transformBy(const OxGeMatrix3d& matrix);

    constexpr OxGeVector3d operator-() const { return {-x, -y, -z}; }
    constexpr OxGeVector3d& operator+=(const OxGeVector3d& v) { return *this = {x + v.x, y + v.y, z + v.z}; }
    constexpr OxGeVector3d& operator-=(const OxGeVector3d& v) { return *this = {x - v.x, y - v.y, z - v.z}; }
    constexpr OxGeVector3d& operator*=(double factor) { return *this = {x * factor, y * factor, z * factor}; }
    constexpr OxGeVector3d& operator/=(double divisor) { return *this = {x / divisor, y / divisor, z / divisor}; }

    friend constexpr OxGeVector3d operator+(OxGeVector3d a, const OxGeVector3d& b) { return a += b; }
    friend constexpr OxGeVector3d operator-(OxGeVector3d a, const OxGeVector3d& b) { return a -= b; }
    friend constexpr OxGeVector3d operator*(OxGeVector3d v, double factor) { return v *= factor; }
    friend constexpr OxGeVector3d operator*(double factor, OxGeVector3d v) { return v *= factor; }
    friend constexpr OxGeVector3d operator/(OxGeVector3d v, double divisor) { return v /= divisor; }
};

inline constexpr OxGeVector3d OxGeVector3d::kIdentity{0, 0, 0};
inline constexpr OxGeVector3d OxGeVector3d::kXAxis{1, 0, 0};
inline constexpr OxGeVector3d OxGeVector3d::kYAxis{0, 1, 0};
inline constexpr OxGeVector3d OxGeVector3d::kZAxis{0, 0, 1};
