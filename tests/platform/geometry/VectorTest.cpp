/*
 * Tests points, vectors and matrices in the plane and in space. Comparisons with == allow a small
 * tolerance, so most results are compared directly, while the layout and the sign of zeros are
 * checked separately. Matrices are multiplied with the point on the right, so in a product the
 * rightmost matrix is applied first. The perpendicular vector tested first also gives the x axis
 * of the object coordinates tested near the end, so the two must stay in step.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <cstring>
#include <numbers>

#include "geometry/OxGeMatrix2d.h"
#include "geometry/OxGeMatrix3d.h"

using std::numbers::pi;

// There is room for the coordinates alone: no padding and no virtual functions. The byte
// comparison below relies on this.
static_assert(sizeof(OxGePoint2d) == 16 && sizeof(OxGeVector3d) == 24);
static_assert(std::is_trivially_copyable_v<OxGeVector3d> && std::is_trivially_copyable_v<OxGeMatrix3d>);
// Static initializers of other libraries use these constants, so they must be set at compile time.
static_assert(OxGeVector3d::kZAxis.z == 1 && OxGePoint3d::kOrigin.x == 0 && OxGeMatrix3d::kIdentity.entry[3][3] == 1);

// The result has the length of the given vector, not length 1: (5, 0, 0.5) gives a vector along y
// with the length hypot(5, 0.5). Vectors along the z axis have no direction in plan, so they get
// one along x instead.
TEST(OxGeVector, PerpVectorIsTheSameInPlanAndForNormals) {
    const struct {
        OxGeVector3d vector, perp;
    } cases[] = {
        {{3, 4, 0}, {-4, 3, 0}},
        {{0, 0, 1}, {1, 0, 0}},
        {{0, 0, -1}, {-1, 0, 0}},
        {{0, 0, 0}, {0, 0, 0}},
        {{5, 0, 0.5}, {0, std::hypot(5, 0.5), 0}},
        {{0.02, 0, 1}, {0, std::hypot(0.02, 1), 0}},  // too far from the z axis to count as parallel to it
    };
    for (const auto& [vector, perp] : cases) EXPECT_EQ(vector.perpVector(), perp) << vector.x << ' ' << vector.y;

    // Stored values are compared byte by byte, so there must be no negative zeros.
    const OxGeVector3d x = OxGeVector3d::kZAxis.perpVector();
    EXPECT_EQ(std::memcmp(&x, &OxGeVector3d::kXAxis, sizeof x), 0);
    EXPECT_EQ(OxGeVector2d(3, 4).perpVector(), OxGeVector2d(-4, 3));
}

TEST(OxGeVector, ComparesWithinTheTolerance) {
    const OxGeVector3d x = OxGeVector3d::kXAxis, none;
    EXPECT_EQ(OxGePoint3d(1, 1, 1), OxGePoint3d(1, 1, 1 + 1e-11));
    EXPECT_NE(OxGePoint3d(1, 1, 1), OxGePoint3d(1, 1, 1 + 1e-9));
    EXPECT_TRUE(OxGePoint2d(1, 1).isEqualTo({1, 1.1}, OxGeTol(0.2)));

    EXPECT_TRUE(x.isParallelTo(x * -5));
    EXPECT_FALSE(x.isCodirectionalTo(x * -5));
    EXPECT_TRUE(x.isPerpendicularTo({0, 1e6, 3}));
    // A zero vector has no direction, so each of these questions is answered with false. Its
    // normal is the zero vector again, not a division by zero.
    EXPECT_FALSE(x.isParallelTo(none) || x.isPerpendicularTo(none) || none.isCodirectionalTo(none));
    EXPECT_EQ(none.normal(), none);
    EXPECT_EQ(OxGeVector3d(0, 3, 4).normal(), OxGeVector3d(0, 0.6, 0.8));
}

TEST(OxGeVector, MeasuresAndTurnsByTheRightHandRule) {
    const OxGeVector3d x = OxGeVector3d::kXAxis, y = OxGeVector3d::kYAxis, z = OxGeVector3d::kZAxis;
    EXPECT_DOUBLE_EQ(x.angleTo(-y), pi / 2);
    // Without a reference vector the angle is the smaller one. With it, the angle is measured
    // counterclockwise around that vector, so the same pair gives 270° around z and 90° around -z.
    EXPECT_DOUBLE_EQ(x.angleTo(-y, z), 3 * pi / 2);
    EXPECT_DOUBLE_EQ(x.angleTo(-y, -z), pi / 2);
    EXPECT_DOUBLE_EQ(OxGeVector2d(1, 0).angleTo({-1, 1}), 3 * pi / 4);
    EXPECT_EQ(OxGeVector3d(x).rotateBy(pi / 2, z * 7), y);
    // A zero axis leaves the vector as it is.
    EXPECT_EQ(OxGeVector3d(x).rotateBy(pi / 2, {}), x);
    // Relative to the centre (1, 0, 0) the point is at (1, 0, 5) and turns to (0, 1, 5).
    EXPECT_EQ(OxGePoint3d(2, 0, 5).rotateBy(pi / 2, z, {1, 0, 0}), OxGePoint3d(1, 1, 5));
}

TEST(OxGeMatrix3d, CombinesAndInverts) {
    const OxGeMatrix3d outer = OxGeMatrix3d().setToRotation(pi / 2, OxGeVector3d::kZAxis, {1, 0, 0});
    const OxGeMatrix3d inner = OxGeMatrix3d().setToScaling(2, {0, 1, 0});
    const OxGePoint3d p(3, 4, 5);
    // The scaling keeps (0, 1, 0) in place: y = 1 + 2 * (4 - 1) = 7.
    EXPECT_EQ(inner * p, OxGePoint3d(6, 7, 10));
    EXPECT_EQ(outer * inner * p, outer * (inner * p));
    EXPECT_EQ((outer * inner).inverse() * (outer * inner), OxGeMatrix3d::kIdentity);
    // The translation part doesn't apply to vectors, though the rotation centre isn't the origin.
    EXPECT_EQ(outer * OxGeVector3d::kXAxis, OxGeVector3d::kYAxis);
    EXPECT_EQ(OxGeMatrix3d(outer).setTranslation({}) * OxGePoint3d(1, 0, 0), OxGePoint3d(0, 1, 0));

    OxGeMatrix3d flat = OxGeMatrix3d().setToScaling(1, 1, 0).setTranslation({1, 2, 3});
    const OxGeMatrix3d before = flat;
    EXPECT_FALSE(flat.invert());
    EXPECT_EQ(flat, before);
    // The determinant is only 1e-15, yet the matrix can be inverted. Comparing the determinant
    // with a fixed tolerance would wrongly refuse it.
    EXPECT_TRUE(OxGeMatrix3d().setToScaling(1e-5).invert());
}

TEST(OxGeMatrix3d, ReturnsItsScale) {
    const OxGeMatrix3d turned = OxGeMatrix3d().setToRotation(1, {1, 2, 3});
    EXPECT_TRUE((turned * OxGeMatrix3d().setToScaling(3)).isScaledOrtho());
    EXPECT_NEAR((turned * OxGeMatrix3d().setToScaling(3)).scale(), 3, 1e-12);

    const OxGeMatrix3d mirrored = turned * OxGeMatrix3d().setToScaling(2, 3, -4);
    EXPECT_FALSE(mirrored.isScaledOrtho());
    EXPECT_LT(mirrored.det(), 0);
    double x, y, z;
    // The columns give the lengths 2, 3 and 4 but not which axis is mirrored, so a negative
    // determinant is reported as a negative z factor.
    mirrored.scaleFactors(x, y, z);
    EXPECT_EQ(OxGeVector3d(x, y, z), OxGeVector3d(2, 3, -4));
}

TEST(OxGeMatrix3d, ObjectCoordinatesFollowTheNormal) {
    for (const OxGeVector3d& normal : {OxGeVector3d(0, 0, 1), {0, 0, -2}, {1, 2, 3}, {0.001, 0, 1}}) {
        const OxGeMatrix3d toWorld = OxGeMatrix3d::planeToWorld(normal);
        EXPECT_EQ(toWorld * OxGeVector3d::kZAxis, normal.normal());
        EXPECT_EQ(toWorld * OxGeVector3d::kXAxis, normal.normal().perpVector());
        EXPECT_EQ(toWorld * OxGeMatrix3d::worldToPlane(normal), OxGeMatrix3d::kIdentity);
        // A determinant of 1 means a rotation without mirroring or scaling, even for the normal
        // (0, 0, -2).
        EXPECT_NEAR(toWorld.det(), 1, 1e-12);
    }
}

TEST(OxGeMatrix2d, MapsPoints) {
    OxGeMatrix2d turn, shift;
    // A quarter turn to the left; the entries that aren't set keep their identity values.
    turn.entry[0][0] = turn.entry[1][1] = 0;
    turn.entry[0][1] = -1;
    turn.entry[1][0] = 1;
    shift.entry[0][2] = 5;
    // Turning (1, 0) gives (0, 1), and shifting that gives (5, 1). In the other order it is
    // shifted to (6, 0) first and then turned to (0, 6).
    EXPECT_EQ(shift * turn * OxGePoint2d(1, 0), OxGePoint2d(5, 1));
    EXPECT_EQ(turn * shift * OxGePoint2d(1, 0), OxGePoint2d(0, 6));
}
