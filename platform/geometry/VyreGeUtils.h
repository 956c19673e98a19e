#pragma once

#include <cmath>

#include "geometry/OxGePoint2d.h"
#include "geometry/OxGePoint3d.h"

// The comparisons of numbers and points that the whole product uses, and small helpers for angles.
//
// Differences are absolute, never relative. Numbers that differ by exactly the tolerance are equal. Equal infinities
// are equal. NaN is neither equal to, less than nor greater than anything.
class VyreGeUtils {
public:
    // Accepts a number or an `OxGeTol`, whose point tolerance is used.
    struct Tolerance {
        constexpr Tolerance(double value) : value(value) {}
        constexpr Tolerance(const OxGeTol& tol) : value(tol.equalPoint()) {}
        double value;
    };

    static bool fuzzyEqual(double a, double b, Tolerance tolerance) {
        return a == b || std::abs(a - b) <= tolerance.value;
    }
    static bool fuzzyEq(double a, double b, Tolerance tolerance) { return fuzzyEqual(a, b, tolerance); }
    static bool fuzzyLessThan(double a, double b, Tolerance tolerance) { return a < b && !fuzzyEqual(a, b, tolerance); }
    static bool fuzzyGreaterThan(double a, double b, Tolerance tolerance) { return fuzzyLessThan(b, a, tolerance); }
    static bool fuzzyLessThanEq(double a, double b, Tolerance tolerance) {
        return a < b || fuzzyEqual(a, b, tolerance);
    }
    static bool fuzzyGreaterThanEq(double a, double b, Tolerance tolerance) { return fuzzyLessThanEq(b, a, tolerance); }

    static bool fuzzyEqual(const OxGePoint2d& a, const OxGePoint2d& b, Tolerance t) { return isShort(a - b, t); }
    static bool fuzzyEqual(const OxGePoint3d& a, const OxGePoint3d& b, Tolerance t) { return isShort(a - b, t); }
    static bool fuzzyEqual(const OxGeVector2d& a, const OxGeVector2d& b, Tolerance t) { return isShort(a - b, t); }
    static bool fuzzyEqual(const OxGeVector3d& a, const OxGeVector3d& b, Tolerance t) { return isShort(a - b, t); }

    // Returns the same direction as an angle that is at least 0 and less than 2π.
    static double checkAngle(double angle);
    // Returns 0 if the path from a through b to c turns clockwise, and 1 if it turns counter-clockwise or is straight.
    static int threePointDirection(const OxGePoint2d& a, const OxGePoint2d& b, const OxGePoint2d& c);

private:
    template <class Vector>
    static bool isShort(const Vector& difference, Tolerance tolerance) {
        return difference.length() <= tolerance.value;
    }
};
