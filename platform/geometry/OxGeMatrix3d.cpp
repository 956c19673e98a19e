/*
 * Builds, multiplies, inverts and inspects affine matrices by treating them as three axis vectors
 * and an origin. Scalings, rotations and coordinate systems all go through `setCoordSystem` to
 * `setColumn`, which writes only the upper three rows. So the last row keeps the 0, 0, 0, 1 that
 * multiplication and inversion take for granted.
 */
#include "geometry/OxGeMatrix3d.h"

#include <algorithm>

OxGeMatrix3d& OxGeMatrix3d::setColumn(int index, const OxGeVector3d& v) {
    for (int row = 0; row < 3; ++row) entry[row][index] = v[row];
    return *this;
}

OxGeMatrix3d& OxGeMatrix3d::setCoordSystem(const OxGePoint3d& origin, const OxGeVector3d& xAxis,
                                           const OxGeVector3d& yAxis, const OxGeVector3d& zAxis) {
    return setColumn(0, xAxis).setColumn(1, yAxis).setColumn(2, zAxis).setColumn(3, origin - OxGePoint3d::kOrigin);
}

void OxGeMatrix3d::getCoordSystem(OxGePoint3d& origin, OxGeVector3d& xAxis, OxGeVector3d& yAxis,
                                  OxGeVector3d& zAxis) const {
    origin = OxGePoint3d::kOrigin + column(3);
    xAxis = column(0);
    yAxis = column(1);
    zAxis = column(2);
}

OxGeMatrix3d OxGeMatrix3d::planeToWorld(const OxGeVector3d& normal) {
    if (normal.isZeroLength()) return kIdentity;
    // `perpVector` keeps the length, so make the normal a unit vector first. Taking y as z × x
    // gives a right-handed system: the normal (0, 0, 5) leads to x = (1, 0, 0) and y = (0, 1, 0).
    const OxGeVector3d z = normal.normal();
    const OxGeVector3d x = z.perpVector();
    return OxGeMatrix3d().setCoordSystem(OxGePoint3d::kOrigin, x, z.crossProduct(x), z);
}

OxGeMatrix3d OxGeMatrix3d::worldToPlane(const OxGeVector3d& normal) {
    OxGeMatrix3d matrix = planeToWorld(normal);
    // The axes are unit vectors at right angles, so the inverse is the transposed matrix.
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < row; ++column) std::swap(matrix.entry[row][column], matrix.entry[column][row]);
    return matrix;
}

OxGeMatrix3d& OxGeMatrix3d::setToScaling(double factor, const OxGePoint3d& centre) {
    // The inner call resets the translation, so it must come first. The offset keeps the centre in
    // place: for factor 3 and centre (2, 0, 0) it is -4 along x, and 2 * 3 - 4 is 2 again.
    return setToScaling(factor, factor, factor).setTranslation((centre - OxGePoint3d::kOrigin) * (1 - factor));
}

OxGeMatrix3d& OxGeMatrix3d::setToScaling(double x, double y, double z) {
    return setCoordSystem(OxGePoint3d::kOrigin, {x, 0, 0}, {0, y, 0}, {0, 0, z});
}

OxGeMatrix3d& OxGeMatrix3d::setToRotation(double angle, const OxGeVector3d& axis, const OxGePoint3d& centre) {
    const auto turned = [&](OxGeVector3d v) { return v.rotateBy(angle, axis); };
    // The new origin is the place to which the rotation about the centre takes the old one.
    return setCoordSystem(centre + turned(OxGePoint3d::kOrigin - centre), turned(OxGeVector3d::kXAxis),
                          turned(OxGeVector3d::kYAxis), turned(OxGeVector3d::kZAxis));
}

OxGeMatrix3d operator*(const OxGeMatrix3d& a, const OxGeMatrix3d& b) {
    OxGeMatrix3d product;
    // `b` acts first. `a * b.column(3)` multiplies a vector, which leaves out the translation of
    // `a`, so that is added separately.
    for (int index = 0; index < 3; ++index) product.setColumn(index, a * b.column(index));
    return product.setTranslation(a * b.column(3) + a.column(3));
}

bool OxGeMatrix3d::invert() {
    // Copy the columns, because the loop below overwrites them.
    const OxGeVector3d x = column(0), y = column(1), z = column(2), offset = column(3);
    const double volume = det();
    // Compare the volume with that of a box whose sides have the same lengths. So even a matrix with a tiny scale has
    // an inverse.
    if (!(std::abs(volume) > x.length() * y.length() * z.length() * OxGeContext::gTol.equalPoint())) return false;

    const OxGeVector3d rows[] = {y.crossProduct(z) / volume, z.crossProduct(x) / volume, x.crossProduct(y) / volume};
    for (int row = 0; row < 3; ++row) {
        for (int index = 0; index < 3; ++index) entry[row][index] = rows[row][index];
        entry[row][3] = 0 - rows[row].dotProduct(offset);
    }
    return true;
}

OxGeMatrix3d OxGeMatrix3d::inverse() const {
    OxGeMatrix3d result = *this;
    result.invert();
    return result;
}

bool OxGeMatrix3d::isEqualTo(const OxGeMatrix3d& other, const OxGeTol& tol) const {
    return std::equal(&entry[0][0], &entry[0][0] + 16, &other.entry[0][0],
                      [&](double a, double b) { return std::abs(a - b) <= tol.equalPoint(); });
}

bool OxGeMatrix3d::isScaledOrtho(const OxGeTol& tol) const {
    const OxGeVector3d x = column(0), y = column(1), z = column(2);
    // The slack grows with the scale, so a large uniform scale isn't rejected for its rounding
    // errors.
    const double slack = tol.equalVector() * x.length();
    return x.isPerpendicularTo(y, tol) && y.isPerpendicularTo(z, tol) && z.isPerpendicularTo(x, tol) &&
           std::abs(x.length() - y.length()) <= slack && std::abs(x.length() - z.length()) <= slack;
}

void OxGeMatrix3d::scaleFactors(double& x, double& y, double& z) const {
    x = column(0).length();
    y = column(1).length();
    z = column(2).length();
    // The sign always goes to z, whichever axis is mirrored: scaling by -2, 3, 4 is reported as 2,
    // 3, -4.
    if (det() < 0) z = -z;
}
