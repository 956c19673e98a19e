#pragma once

#include <cmath>

#include "geometry/OxGeContext.h"

// Functions that vectors in the plane and in space have in common. Directions are compared by their unit vectors. A
// vector of zero length has no direction, so it is neither parallel nor perpendicular to anything.
template <class Vector>
class OxGeVectorRules {
public:
    constexpr double lengthSqrd() const { return self().dotProduct(self()); }
    double length() const { return std::sqrt(lengthSqrd()); }

    bool isZeroLength(const OxGeTol& tol = OxGeContext::gTol) const { return length() <= tol.equalVector(); }
    bool isEqualTo(const Vector& other, const OxGeTol& tol = OxGeContext::gTol) const {
        return (self() - other).isZeroLength(tol);
    }
    friend bool operator==(const Vector& a, const Vector& b) { return a.isEqualTo(b); }

    // Returns the unit vector. A vector of zero length is returned unchanged.
    Vector normal(const OxGeTol& tol = OxGeContext::gTol) const {
        const double size = length();
        return size <= tol.equalVector() ? self() : self() / size;
    }
    Vector& normalize(const OxGeTol& tol = OxGeContext::gTol) { return self() = normal(tol); }

    bool isCodirectionalTo(const Vector& other, const OxGeTol& tol = OxGeContext::gTol) const {
        return !isZeroLength(tol) && !other.isZeroLength(tol) && normal(tol).isEqualTo(other.normal(tol), tol);
    }
    bool isParallelTo(const Vector& other, const OxGeTol& tol = OxGeContext::gTol) const {
        return isCodirectionalTo(other, tol) || isCodirectionalTo(-other, tol);
    }
    bool isPerpendicularTo(const Vector& other, const OxGeTol& tol = OxGeContext::gTol) const {
        const double limit = tol.equalVector(), size = length(), otherSize = other.length();
        return size > limit && otherSize > limit && std::abs(self().dotProduct(other)) <= limit * size * otherSize;
    }

private:
    constexpr const Vector& self() const { return static_cast<const Vector&>(*this); }
    constexpr Vector& self() { return static_cast<Vector&>(*this); }
};
