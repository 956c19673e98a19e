/*
 * Provides the arithmetic of vectors in the plane. Lengths, unit vectors and comparisons come from
 * the base class, which calculates them from the `dotProduct`, subtraction and division defined
 * here. The binary operators work on a copy of the vector and call the compound ones.
 */
#pragma once

#include "geometry/OxGeVectorRules.h"

// The base class casts itself to its template argument, so the argument must be this class.
class OxGeVector2d : public OxGeVectorRules<OxGeVector2d> {
public:
    double x = 0;
    double y = 0;

    static const OxGeVector2d kIdentity;  // the zero vector
    static const OxGeVector2d kXAxis;
    static const OxGeVector2d kYAxis;

    constexpr OxGeVector2d() = default;
    constexpr OxGeVector2d(double x, double y) : x(x), y(y) {}

    constexpr OxGeVector2d& set(double newX, double newY) { return *this = {newX, newY}; }
    constexpr double operator[](int index) const { return index == 0 ? x : y; }
    constexpr double& operator[](int index) { return index == 0 ? x : y; }

    constexpr double dotProduct(const OxGeVector2d& other) const { return x * other.x + y * other.y; }
    // Positive if `other` points to the left of this vector.
    constexpr double crossProduct(const OxGeVector2d& other) const { return x * other.y - y * other.x; }

    // Returns an angle between 0 and π.
    double angleTo(const OxGeVector2d& other) const {
        // `atan2` needs no unit vectors and stays exact near 0 and π, where an arc cosine would
        // lose digits. The absolute value drops the side: from (1, 0), both (0, 1) and (0, -1) are
        // at π/2.
        return std::atan2(std::abs(crossProduct(other)), dotProduct(other));
    }
    // Returns this vector, turned by 90° to the left.
    constexpr OxGeVector2d perpVector() const { return {0 - y, x}; }

    constexpr OxGeVector2d operator-() const { return {-x, -y}; }
    // Both coordinates are calculated before the assignment, so `v` may be this vector itself.
    constexpr OxGeVector2d& operator+=(const OxGeVector2d& v) { return *this = {x + v.x, y + v.y}; }
    constexpr OxGeVector2d& operator-=(const OxGeVector2d& v) { return *this = {x - v.x, y - v.y}; }
    constexpr OxGeVector2d& operator*=(double factor) { return *this = {x * factor, y * factor}; }
    // The divisor isn't checked here. `normal` compares the length with the tolerance before it
    // divides.
    constexpr OxGeVector2d& operator/=(double divisor) { return *this = {x / divisor, y / divisor}; }

    friend constexpr OxGeVector2d operator+(OxGeVector2d a, const OxGeVector2d& b) { return a += b; }
    friend constexpr OxGeVector2d operator-(OxGeVector2d a, const OxGeVector2d& b) { return a -= b; }
    friend constexpr OxGeVector2d operator*(OxGeVector2d v, double factor) { return v *= factor; }
    friend constexpr OxGeVector2d operator*(double factor, OxGeVector2d v) { return v *= factor; }
    friend constexpr OxGeVector2d operator/(OxGeVector2d v, double divisor) { return v /= divisor; }
};

inline constexpr OxGeVector2d OxGeVector2d::kIdentity{0, 0};
inline constexpr OxGeVector2d OxGeVector2d::kXAxis{1, 0};
inline constexpr OxGeVector2d OxGeVector2d::kYAxis{0, 1};
