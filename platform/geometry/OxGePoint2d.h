/*
 * Keeps places in the plane apart from vectors. Subtracting two points gives a vector, and only a
 * vector can be added to a point. The binary operators copy their left operand and leave the work
 * to the compound ones.
 */
#pragma once

#include "geometry/OxGeVector2d.h"

class OxGePoint2d {
public:
    double x = 0;
    double y = 0;

    static const OxGePoint2d kOrigin;

    constexpr OxGePoint2d() = default;
    constexpr OxGePoint2d(double x, double y) : x(x), y(y) {}

    constexpr OxGePoint2d& set(double newX, double newY) { return *this = {newX, newY}; }
    /* Every index except 0 gives y, without a range check. */
    constexpr double operator[](int index) const { return index == 0 ? x : y; }
    constexpr double& operator[](int index) { return index == 0 ? x : y; }

    double distanceTo(const OxGePoint2d& other) const { return (*this - other).length(); }
    bool isEqualTo(const OxGePoint2d& other, const OxGeTol& tol = OxGeContext::gTol) const {
        return distanceTo(other) <= tol.equalPoint();
    }
    /* Equality within a tolerance isn't transitive: a may equal b and b equal c, although a and c
       differ. */
    friend bool operator==(const OxGePoint2d& a, const OxGePoint2d& b) { return a.isEqualTo(b); }

    constexpr OxGePoint2d& operator+=(const OxGeVector2d& v) { return *this = {x + v.x, y + v.y}; }
    constexpr OxGePoint2d& operator-=(const OxGeVector2d& v) { return *this = {x - v.x, y - v.y}; }

    friend constexpr OxGePoint2d operator+(OxGePoint2d p, const OxGeVector2d& v) { return p += v; }
    friend constexpr OxGePoint2d operator-(OxGePoint2d p, const OxGeVector2d& v) { return p -= v; }
    friend constexpr OxGeVector2d operator-(const OxGePoint2d& a, const OxGePoint2d& b) {
        return {a.x - b.x, a.y - b.y};
    }
};

inline constexpr OxGePoint2d OxGePoint2d::kOrigin{0, 0};
