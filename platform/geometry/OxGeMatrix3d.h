#pragma once

#include "geometry/OxGePoint3d.h"

// Transforms one coordinate system to another. The first three columns are the axes, and the last column is the origin.
// The last row is always 0, 0, 0, 1. The default is the identity.
//
// The `set…` functions return the matrix itself, so that it can be used at once:
// `OxGeMatrix3d().setToTranslation(offset) * point`.
class OxGeMatrix3d {
public:
    double entry[4][4] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}};  // row, column

    static const OxGeMatrix3d kIdentity;

    // Convert between the object coordinate system of a normal and the world. The x axis of the object coordinate
    // system is the normal's `perpVector`.
    static OxGeMatrix3d planeToWorld(const OxGeVector3d& normal);
    static OxGeMatrix3d worldToPlane(const OxGeVector3d& normal);

    OxGeMatrix3d& setToIdentity() { return *this = OxGeMatrix3d(); }
    OxGeMatrix3d& setToTranslation(const OxGeVector3d& offset) { return setToIdentity().setTranslation(offset); }
    OxGeMatrix3d& setToScaling(double factor, const OxGePoint3d& centre = OxGePoint3d::kOrigin);
    OxGeMatrix3d& setToScaling(double x, double y, double z);
    OxGeMatrix3d& setToRotation(double angle, const OxGeVector3d& axis,
                                const OxGePoint3d& centre = OxGePoint3d::kOrigin);
    OxGeMatrix3d& setCoordSystem(const OxGePoint3d& origin, const OxGeVector3d& xAxis, const OxGeVector3d& yAxis,
                                 const OxGeVector3d& zAxis);
    void getCoordSystem(OxGePoint3d& origin, OxGeVector3d& xAxis, OxGeVector3d& yAxis, OxGeVector3d& zAxis) const;

    // Read or change only the origin column.
    OxGeVector3d translation() const { return column(3); }
    OxGeMatrix3d& setTranslation(const OxGeVector3d& offset) { return setColumn(3, offset); }

    OxGeMatrix3d& preMultBy(const OxGeMatrix3d& left) { return *this = left * *this; }
    OxGeMatrix3d& postMultBy(const OxGeMatrix3d& right) { return *this = *this * right; }

    // Returns the determinant. It is negative if the matrix mirrors.
    double det() const { return column(0).crossProduct(column(1)).dotProduct(column(2)); }
    // A matrix that flattens space has no inverse. `invert` then returns false and changes nothing, and `inverse`
    // returns a copy of the matrix.
    bool invert();
    OxGeMatrix3d inverse() const;

    // Compares all entries with the point tolerance.
    bool isEqualTo(const OxGeMatrix3d& other, const OxGeTol& tol = OxGeContext::gTol) const;
    friend bool operator==(const OxGeMatrix3d& a, const OxGeMatrix3d& b) { return a.isEqualTo(b); }

    // Returns whether the axes are perpendicular and equally long. `scale` then returns their length.
    bool isScaledOrtho(const OxGeTol& tol = OxGeContext::gTol) const;
    double scale() const { return column(0).length(); }
    // Returns the lengths of the axes. `z` is negative if the matrix mirrors.
    void scaleFactors(double& x, double& y, double& z) const;

    friend OxGeMatrix3d operator*(const OxGeMatrix3d& a, const OxGeMatrix3d& b);
    friend constexpr OxGeVector3d operator*(const OxGeMatrix3d& m, const OxGeVector3d& v) {
        const auto& e = m.entry;
        return {e[0][0] * v.x + e[0][1] * v.y + e[0][2] * v.z, e[1][0] * v.x + e[1][1] * v.y + e[1][2] * v.z,
                e[2][0] * v.x + e[2][1] * v.y + e[2][2] * v.z};
    }
    friend constexpr OxGePoint3d operator*(const OxGeMatrix3d& m, const OxGePoint3d& p) {
        return OxGePoint3d(m.entry[0][3], m.entry[1][3], m.entry[2][3]) + m * OxGeVector3d(p.x, p.y, p.z);
    }

private:
    OxGeVector3d column(int index) const { return {entry[0][index], entry[1][index], entry[2][index]}; }
    OxGeMatrix3d& setColumn(int index, const OxGeVector3d& v);
};

inline constexpr OxGeMatrix3d OxGeMatrix3d::kIdentity{};
