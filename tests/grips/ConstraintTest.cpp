/*
 * Checks how grip constraints turn a cursor position into a permitted grip position, and what they
 * draw while dragging. `allowed` feeds a cursor position to a constraint and returns the resulting
 * point, while `drawn` records the constraint's graphics as text. The constraint keeps the input
 * point and reads the grip's current point, so tests that draw first call `allowed` and then store
 * its result with `setCurrentPoint`. The last tests also check the mouse cursor at the end of an
 * arc, the conversion of bitmaps to cursor pixels, and chains of curves.
 */
#include <gtest/gtest.h>

#include <numbers>

#include "graphics/OxGiRecorder.h"
#include "grips/CurveConstraints.h"
#include "grips/VyreGrip.h"
#include "machine/Bitmap.h"
#include "utilities/SubEntServicesStandIn.h"

namespace {

struct TestGrip : VyreGrip {
    explicit TestGrip(const OxGePoint3d& point) { setGripPoint(point); }
};

// Returns the point to which the constraint moves the grip if the cursor is at `input`, or nothing if the constraint
// fails.
std::optional<OxGePoint3d> allowed(KivGripConstraint& constraint, const OxGePoint3d& input) {
    constraint.setInputPoint(input);
    OxGePoint3d point(-1, -1, -1);
    const auto status = constraint.constrainPoint(point);
    // A failure must be `eInvalidInput` and must leave the output untouched. The start value (-1,
    // -1, -1) reveals whether the constraint wrote to it.
    EXPECT_TRUE(!status || (status == Quarn::eInvalidInput && point == OxGePoint3d(-1, -1, -1)));
    return status ? std::nullopt : std::optional(point);
}

std::string drawn(KivGripConstraint& constraint) {
    OxGiRecorder sink;
    KivStreamOxGi stream(&sink.viewportDraw(), nullptr);
    constraint.draw(stream);
    return sink.toText();
}

using Point = OxGePoint3d;
using Segment = VyreGripConstrainToLineSegment;
using Ray = VyreGripConstrainToLineRay;

}  // namespace

TEST(VyreGripConstrainToLine, FollowsTheCursorAlongTheLine) {
    // A zero direction acts like the x axis through the grip: y and z stay 5 and 0, and only x
    // follows the cursor.
    TestGrip grip({0, 5, 0});
    VyreGripConstrainToLine line(&grip, {0, 0, 0});
    EXPECT_EQ(allowed(line, {7, 3, 2}), Point(7, 5, 0));
    // If the constraint has a normal, it first projects the cursor's position onto the plane with this normal.
    VyreGripConstrainToLine planar(&grip, {1, 1, 0}, OxGeVector3d::kZAxis);
    EXPECT_EQ(allowed(planar, {2, 7, 9}), Point(2, 7, 0));
    // The cursor now reaches the plane z = 0 along (1, 1, 1) instead of along the normal, so (3,
    // 8, 1) becomes (2, 7, 0), which is already on the line.
    planar.setProjectionDirection({1, 1, 1});
    EXPECT_EQ(allowed(planar, {3, 8, 1}), Point(2, 7, 0));
    // For a zero normal, the constraint chooses a normal itself. If the cursor is on the line, the grip must then move
    // exactly to the cursor.
    for (const OxGeVector3d way : {OxGeVector3d(1, 1, 0), {0, -1, 0}, {0, 0, 3}}) {
        VyreGripConstrainToLine derived(&grip, way, OxGeVector3d());
        EXPECT_EQ(allowed(derived, grip.gripPoint() + way * 2), grip.gripPoint() + way * 2);
    }
    // The constraint reads the grip's point when it is asked, not when it is constructed. It fails
    // while the grip has no point and works as soon as one is set.
    VyreGrip without;
    VyreGripConstrainToLine late(&without, OxGeVector3d::kXAxis);
    EXPECT_EQ(allowed(late, {1, 1, 1}), std::nullopt);
    without.setGripPoint({0, 0, 0});
    EXPECT_EQ(allowed(late, {1, 1, 1}), Point(1, 0, 0));
}

TEST(VyreGripConstrainToLine, DrawsLinesFromTheCursorToTheGrip) {
    TestGrip grip({0, 0, 0});
    VyreGripConstrainToLine line(&grip, {1, 0, 0}, OxGeVector3d::kZAxis);
    EXPECT_EQ(drawn(line), "") << "nothing has moved";
    // The three lines retrace the calculation backwards from the cursor: to its projection on the
    // plane, to the nearest point of the line, and to the place where the grip started.
    grip.setCurrentPoint(*allowed(line, {5, 2, 3}));
    EXPECT_EQ(drawn(line),
              "polyline (5, 2, 3) (5, 2, 0)\n"
              "polyline (5, 2, 0) (5, 0, 0)\n"
              "polyline (5, 0, 0) (0, 0, 0)\n");
}

TEST(BoundedLineConstraints, ReturnTheGripToItsStartBeyondTheEnds) {
    TestGrip grip({4, 0, 0});
    Segment segment(&grip, {0, 0, 0}, {10, 0, 0});
    // Both ends are equal here, yet x = 2.5 is accepted, so the constraint still has a direction
    // and a length to work with. A ray with a zero direction, in contrast, fails.
    Segment unit(&grip, {2, 0, 0}, {2, 0, 0});
    Segment noPlane(&grip, {0, 0, 0}, {10, 0, 0}, OxGeVector3d::kXAxis);
    Ray ray(&grip, {0, 0, 0}, {5, 0, 0}), nowhere(&grip, {0, 0, 0}, {0, 0, 0});
    const struct {
        KivGripConstraint& constraint;
        Point input;
        std::optional<Point> then;
    } cases[] = {{segment, {7, 3, 0}, Point(7, 0, 0)},  {segment, {-3, 1, 0}, Point(4, 0, 0)},
                 {segment, {12, 0, 0}, Point(4, 0, 0)}, {unit, {2.5, 9, 0}, Point(2.5, 0, 0)},
                 {noPlane, {7, 3, 5}, Point(7, 0, 0)},  {ray, {70, 3, 0}, Point(70, 0, 0)},
                 {ray, {-1, 0, 0}, Point(4, 0, 0)},     {nowhere, {1, 0, 0}, std::nullopt}};
    for (const auto& [constraint, input, then] : cases) EXPECT_EQ(allowed(constraint, input), then) << input.x;
    // Without snapping, a cursor beyond the end moves the grip to that end, 10, instead of back to
    // its start, 4.
    segment.snapsAtEnd = false;
    EXPECT_EQ(allowed(segment, {12, 0, 0}), Point(10, 0, 0));
}

TEST(VyreGripConstrainToCircle, KeepsTheRadiusAndTurnsTheGlyph) {
    TestGrip grip({5, 0, 0}), atCenter({0, 0, 0});
    VyreGripConstrainToCircle circle(&grip, {0, 0, 0}, {});
    // The radius is the grip's distance from the centre, 5. The cursor supplies just the
    // direction, so its distance 9 and its height 7 have no effect.
    EXPECT_EQ(allowed(circle, {0, 9, 7}), Point(0, 5, 0));
    grip.setCurrentPoint({0, 5, 0});
    OxGeVector3d x, y;
    EXPECT_EQ(circle.glyphOrientation(x, y), Quarn::eOk);
    EXPECT_EQ(x, OxGeVector3d::kYAxis);
    EXPECT_EQ(y, -OxGeVector3d::kXAxis);
    circle.showsSweep = true;
    EXPECT_EQ(drawn(circle).substr(0, 12), "circularArc ");
    // At the centre there is no radial direction from which the glyph's axes could be derived.
    grip.setCurrentPoint({0, 0, 0});
    EXPECT_EQ(circle.glyphOrientation(x, y), eInvalidAxis);

    // A grip at the centre gives no radius. With 2 as the last argument the grip moves to a
    // distance of 6, three times that value; without the argument it stays at the centre.
    VyreGripConstrainToCircle threefold(&atCenter, {0, 0, 0}, OxGeVector3d::kXAxis, {}, 2);
    EXPECT_EQ(allowed(threefold, {0, 1, 0}), Point(0, 6, 0));
    VyreGripConstrainToCircle point(&atCenter, {0, 0, 0}, {});
    EXPECT_EQ(allowed(point, {0, 1, 0}), Point(0, 0, 0));
}

TEST(VyreGripConstrainToCircleSegment, ShowsACursorAtTheEndsOfItsArc) {
    SubEntServicesStandIn services;
    // This flag is static and outlives the test, so it is switched off again below.
    KivGripConstraint::isConstraintCursorOn = true;
    TestGrip grip({0, 5, 0});
    {
        VyreGripConstrainToCircleSegment arc(&grip, {5, 0, 0}, {0, 5, 0}, {-5, 0, 0});
        grip.setCurrentPoint(*allowed(arc, {-9, -1, 0}));
        EXPECT_EQ(grip.currentPoint(), Point(-5, 0, 0));
        EXPECT_NE(drawn(arc).find("color 1"), std::string::npos);
        EXPECT_NE(services.cursor, nullptr);
        grip.setCurrentPoint(*allowed(arc, {1, 9, 0}));
        drawn(arc);
        EXPECT_EQ(services.cursor, nullptr);
        // Sets the cursor once more, so that the check after the block shows that the destructor
        // removes it.
        arc.setCursor();
    }
    EXPECT_EQ(services.cursor, nullptr);
    KivGripConstraint::isConstraintCursorOn = false;
    // Three points on one line define no arc. The grip then keeps its distance of 5 from the
    // origin.
    VyreGripConstrainToCircleSegment straight(&grip, {0, 0, 0}, {1, 0, 0}, {2, 0, 0});
    EXPECT_EQ(allowed(straight, {9, 0, 0}), Point(5, 0, 0));
}

TEST(ConstraintCursor, IsTransparentOnlyWhereTheBitmapIsMagenta) {
    // The 16-bit pixels are read with the low byte first. Magenta gets alpha 0, and the other
    // pixel gets alpha FF.
    EXPECT_EQ(cursorPixels({2, 1, 16, {0x1F, 0xF8, 0xE0, 0x07}}), (std::vector<std::uint32_t>{0xFF00FF, 0xFF00FE00}));
    EXPECT_EQ(cursorPixels({1, 1, 24, {1, 2, 3}}), (std::vector<std::uint32_t>{0xFF030201}));
}

TEST(VyreGripConstrainToCompositeCurve, CanBeExtendedStraightBeyondItsEnds) {
    TestGrip grip({5, 0, 0});
    const auto chain = [&](bool atStart, bool atEnd) {
        VyreGripConstrainToCompositeCurve::Curves curves;
        // The curves are inserted in reverse. Their keys determine the order of the chain, so its
        // open end is at (10, 10, 0).
        curves[2] = std::make_unique<OxGeLineSeg3d>(Point(10, 0, 0), Point(10, 10, 0));
        curves[1] = std::make_unique<OxGeLineSeg3d>(Point(0, 0, 0), Point(10, 0, 0));
        return VyreGripConstrainToCompositeCurve(&grip, std::move(curves), {}, atStart, atEnd);
    };
    auto open = chain(false, true), closed = chain(false, false);
    EXPECT_EQ(allowed(closed, {7, 1, 4}), Point(7, 0, 0));
    EXPECT_EQ(allowed(closed, {11, 13, 0}), Point(10, 10, 0));
    EXPECT_EQ(allowed(open, {11, 13, 0}), Point(10, 13, 0));
    EXPECT_EQ(allowed(open, {-3, 0, 0}), Point(0, 0, 0));
    grip.setCurrentPoint({10, 4, 0});
    OxGeVector3d x, y;
    EXPECT_EQ(open.glyphOrientation(x, y), Quarn::eOk);
    // Compares just the direction, because the length of x may depend on the curve. The glyph
    // below must still reach 5 units to each side of (10, 4, 0).
    EXPECT_TRUE(x.isCodirectionalTo(OxGeVector3d::kYAxis));
    grip.setCurrentXAxis(x);
    grip.setCurrentYAxis(y);
    OxGiRecorder sink;
    KivStreamOxGi stream(&sink.viewportDraw(), nullptr);
    grip.drawGlyph(stream, OxDb::kHotGrip, 5);
    EXPECT_EQ(sink.toText(), "polygon (15, -1, 0) (15, 9, 0) (5, 9, 0) (5, -1, 0)\n") << "the same size on each curve";
    VyreGripConstrainToCompositeCurve empty(&grip, {}, {}, true, true);
    EXPECT_EQ(allowed(empty, {1, 1, 0}), std::nullopt);
}
