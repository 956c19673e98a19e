/*
 * Checks the dimensions that appear at a grip while it is hovered over or dragged, and the values
 * that can be typed into them. The first tests use the length and angle dimensions alone; the
 * later ones attach a set of dimensions to a grip, call the callbacks of its host record and
 * inspect the records that these append. A typed value goes through a value handler to its
 * dimension, which moves the grip as far as the constraint of the grip permits. Handlers are
 * shared between drags, so a dimension has to disconnect from its handler when it is destroyed.
 */
#include "grips/GripDimensions.h"

#include <numbers>

#include "database/OxDbLine.h"
#include "editor/OxEdGripSession.h"
#include "graphics/OxGiRecorder.h"
#include "grips/LineConstraints.h"
#include "grips/VyreGrip.h"
#include "runtime/HostRuntime.h"
#include "support/DrawingTest.h"

namespace {

using Point = OxGePoint3d;
using Vector = OxGeVector3d;
constexpr double pi = std::numbers::pi;

// Drags a grip by calling its functions directly, without a host program.
class GripDimensions : public DrawingTest {
protected:
    template <class Dimensions, class... Argument>
    Dimensions& drag(const Point& start, Argument&&... arguments) {
        // The assignment destroys the previous grip with its dimensions before the new dimensions
        // are connected to the same handlers. In the opposite order, the old dimensions could
        // disconnect the new ones.
        grip = std::make_unique<VyreGrip>(start, *OpenedObject<OxDbLine>(id));
        auto made = std::make_unique<Dimensions>(grip.get(), std::forward<Argument>(arguments)...);
        // The reference is taken before the pointer is moved into the grip. It is valid only as
        // long as the grip keeps these dimensions.
        Dimensions& dimensions = *made;
        grip->setDimensions(std::move(made));
        grip->beginDrag(false);
        show(grip->hostRecord()->hotGripDimension);
        return dimensions;
    }
    void show(OxDbGripData::Dimension callback, double scale = 0) {
        // The list is emptied first, so afterwards it contains only what this one call has
        // appended. Dimensions that exist already may append nothing, which leaves the list empty.
        records.removeAll();
        const OxDbDimRecords::Collecting collecting(kept);
        callback(grip->hostRecord(), id, scale, records);
    }
    // Returns three points for each dimension: the points where its two extension lines begin, and a point of its
    // dimension line.
    std::string shown() const {
        std::string text;
        for (const OxDbDimData* const record : records) {
            const auto& d = dynamic_cast<const OxDbAlignedDimension&>(*record->dimension);
            for (const Point& p : {d.xLine1Point(), d.xLine2Point(), d.dimLinePoint()})
                for (const double part : {p.x, p.y, p.z}) text += std::to_string(std::lround(part)) + ' ';
            // Replaces the space after the last number, so each dimension ends with a bar, as in
            // "0 -1 0 3 -1 0 0 -1 0|".
            text.back() = '|';
        }
        return text;
    }

    const OxDbObjectId id = add(new OxDbLine);
    OxDbDimRecords kept;
    OxArray<OxDbDimData*> records;
    const KivValueHandlerPtr x = std::make_shared<KivValueHandler>(), y = std::make_shared<KivValueHandler>(),
                             z = std::make_shared<KivValueHandler>();
    // Members are destroyed in reverse order. As the last one, the grip goes first, while the
    // handlers and the records that its dimensions may refer to still exist.
    std::unique_ptr<KivGrip> grip;
};

// A line whose end can be moved by typing coordinates. The grip at its start is red.
class Pole : public OxDbLine {
public:
    OXRX_DECLARE_MEMBERS(Pole);
    using OxDbLine::OxDbLine;

protected:
    Quarn::ErrorStatus subGetGripPoints(OxDbGripDataPtrArray& grips, double, int, const Vector&, int) const override {
        struct RedGrip : VyreGrip {
            using VyreGrip::VyreGrip;
            void drawGlyph(KivStreamQuarn& context, OxDb::GripDrawType type, double size) override {
                context.properties().setColor(1);
                VyreGrip::drawGlyph(context, type, size);
            }
        };
        grips.append((new RedGrip(startPoint(), *this))->hostRecord());
        auto* const end = new VyreGrip(endPoint(), *this);
        const auto handler = [] { return std::make_shared<KivValueHandler>(); };
        // The coordinates are measured from the start of the line, not from the origin of the
        // drawing. With a start at (1, 1), a typed X of 7 puts the end at x = 8.
        end->setDimensions(std::make_unique<Vyre_GripDimensionsPosition>(end, handler(), handler(), startPoint(),
                                                                         Vector::kXAxis, Vector::kYAxis, Vector::kZAxis,
                                                                         0.0, std::uint8_t{0}));
        grips.append(end->hostRecord());
        return Quarn::eOk;
    }
    Quarn::ErrorStatus subMoveGripPointsAt(const OxArray<void*>&, const Vector& offset, int) override {
        // The list of moved grips is ignored: whichever grip is dragged, the end point moves.
        return setEndPoint(endPoint() + offset);
    }
};
OXRX_DEFINE_MEMBERS(Pole)
const HostClasses classes{{u"Pole", u"OxDbLine", oxrxCreate<Pole>, u"POLE"}};

}  // namespace

TEST(VyreEditDimensionLength, KeepsItsLineOnTheChosenSide) {
    OxDbDimRecords kept;
    const OxDbDimRecords::Collecting collecting(kept);
    const auto lineOf = [](const KivEditDimension& dimension) {
        return dynamic_cast<const OxDbAlignedDimension&>(*dimension.record()->dimension).dimLinePoint();
    };
    // The side of the dimension line can be defined by a flag or by a direction. If the grip is dragged past the start
    // point, the line changes its side in the first case, and stays on its side in the second.
    VyreEditDimensionLength turning({0, 0, 0}, {10, 0, 0}, false, {}, 2, nullptr, {}, false),
        staying({0, 0, 0}, {10, 0, 0}, Vector(0, 1, 0), {}, 2, nullptr, {}, false);
    OxArray<OxDbDimData*> records;
    for (VyreEditDimensionLength* const each : {&turning, &staying}) {
        // The second call must not add another record, so the list has one for each of the two
        // dimensions at the end.
        each->appendDimData(records);
        each->appendDimData(records);
        EXPECT_EQ(lineOf(*each), Point(0, 2, 0));
        each->setMovingPoint({-4, 0, 0});
        EXPECT_EQ(each->measuredValue(), 4);
        // The moving point has gone from the positive to the negative side of the start. A typed 3
        // has to stay on the side of the grip and becomes -3, while the measured length remains
        // positive.
        EXPECT_EQ(each->signedValue({}, 3), -3);
    }
    EXPECT_EQ(records.length(), 2);
    EXPECT_EQ(lineOf(turning), Point(0, -2, 0));
    EXPECT_EQ(lineOf(staying), Point(0, 2, 0));
    // An offset parallel to the measured length would put the dimension line onto that length, so
    // the previous direction is kept.
    staying.setOffsetDirection({1, 0, 0});
    EXPECT_EQ(lineOf(staying), Point(0, 2, 0)) << "not along the dimension";
    // With a constraint direction the measured value gets a sign: the point at x = -4 lies against
    // the direction, which gives -4.
    staying.setConstraintDirection({2, 0, 0});
    staying.updateDimension();
    EXPECT_EQ(staying.measuredValue(), -4);
    Vector way;
    // The displacement has the length 3 - (-4) = 7 and points from the start towards the moving
    // point, here along -X.
    EXPECT_EQ(staying.displacementForValue(way, 3), Vector(-7, 0, 0));
    // Nothing of the old position may remain after a reset. The point now moves from x = -10 to x
    // = -3, which is 3 away from the start on the same side.
    staying.reset({0, 0, 0}, {-10, 0, 0}, Vector(0, 1, 0), {}, 2, nullptr, {}, false);
    EXPECT_EQ(staying.displacementForValue(way, staying.signedValue({}, 3)), Vector(7, 0, 0)) << "for another grip";
    // Both points coincide, so they define no direction. The constraint direction from above takes
    // over, and its length of 2 doesn't count: the result is 3, not 6.
    staying.reset({1, 1, 0}, {1, 1, 0}, Vector(1, 0, 0), {}, 2, nullptr, {}, false);
    EXPECT_EQ(staying.displacementForValue(way, 3), Vector(3, 0, 0)) << "along the constraint";
    staying.reset({0, 0, 0}, {0, 10, 0}, Vector(1, 0, 0), {}, 2, nullptr, {}, false);
    EXPECT_EQ(staying.displacementForValue(way, staying.signedValue({}, 3)), Vector(0, -7, 0))
        << "in another direction";

    // With neither a length nor a constraint, the direction has to be derived from the axes.
    VyreEditDimensionLength point({1, 1, 0}, {1, 1, 0}, false, {}, 0, nullptr, {}, false);
    EXPECT_EQ(point.displacementForValue(way, 1), Vector::kXAxis) << "Y crossed with Z";
}

TEST(VyreEditDimensions, CanKeepTheSideOfTheirNormal) {
    VyreEditDimensionLength length;
    // The last argument is the normal from before the reset. A new normal on the opposite side is
    // reversed to agree with it, so -Z becomes Z.
    length.reset({}, {10, 0, 0}, false, -Vector::kZAxis, 0, nullptr, {}, false, length.normal());
    EXPECT_EQ(length.normal(), Vector::kZAxis);
    VyreEditDimensionAngle angle;
    angle.reset({9, 0, 0}, {0, 9, 0}, {-9, 0, 0}, {}, VyreEditDimensionAngle::kOutward, -Vector::kZAxis, 0, nullptr, {},
                false, angle.normal());
    EXPECT_EQ(angle.normal(), Vector::kZAxis);
}

TEST(VyreEditDimensions, CanBeReusedAfterTheEndOfADrag) {
    VyreEditDimensionLength length;
    VyreEditDimensionAngle angle;
    for (KivEditDimension* const dimension : std::initializer_list<KivEditDimension*>{&length, &angle}) {
        OxDbDimRecords kept;
        const OxDbDimRecords::Collecting collecting(kept);
        // Makes an allocation fail during the first attempt. The dimension must return null and
        // remain able to create its record in the second attempt.
        oxHeapFailAt(1);
        EXPECT_EQ(dimension->createDimData(), nullptr);
        EXPECT_NE(dimension->createDimData(), nullptr);
        // The records are gone now, but the dimension lives on. The next two calls must cope with
        // having no record, and appendDimData() must create a new one.
        kept.clear();
        dimension->setEditable(true);
        dimension->updateDimension();
        EXPECT_EQ(dimension->record(), nullptr);
        OxArray<OxDbDimData*> next;
        dimension->appendDimData(next);
        EXPECT_EQ(next.length(), 1);
    }
}

TEST(VyreEditDimensionAngle, AcceptsAnglesBeyondAFullTurn) {
    VyreEditDimensionAngle angle({5, 0, 0}, {0, 5, 0}, {-5, 0, 0}, {}, 0, {}, 0, nullptr, {}, false);
    // Full turns are taken off and the sign is kept: 7 becomes about 0.717, and -7 becomes about
    // -0.717.
    EXPECT_NEAR(angle.signedValue({}, 7), 7 - 2 * pi, 1e-12);
    EXPECT_NEAR(angle.signedValue({}, -7), 2 * pi - 7, 1e-12);
    Vector way;
    // The angle starts at (5, 0), so a quarter turn ends at (0, 5). The end is now at (-5, 0) and
    // has to move by (5, 5).
    EXPECT_EQ(angle.displacementForValue(way, pi / 2), Vector(5, 5, 0));
    angle.setSense(false);
    EXPECT_EQ(angle.signedValue({}, 1), -1);
    // In the reversed sense the quarter turn ends at (0, -5) instead.
    EXPECT_EQ(angle.displacementForValue(way, angle.signedValue({}, pi / 2)), Vector(5, -5, 0));
    angle.setEnteredValue(3);
    // An entry of 0 is ignored, and the earlier 3 remains.
    angle.setEnteredValue(0);
    EXPECT_EQ(angle.enteredValue(), 3);

    EXPECT_EQ(angle.checkLimits(1), KivEditDimension::kNoLimit);
    angle.setLowerLimit(1);
    angle.setUpperLimit(2);
    // Both limits belong to the permitted range. The result is 0 inside it, 2 below the lower
    // limit and 3 above the upper one.
    for (const auto& [value, check] : {std::pair{0.9, 2}, {1.0, 0}, {2.0, 0}, {2.1, 3}})
        EXPECT_EQ(angle.checkLimits(value), check);

    OxDbDimRecords kept;
    const OxDbDimRecords::Collecting collecting(kept);
    const auto& shown = dynamic_cast<const OxDb3PointAngularDimension&>(*angle.createDimData()->dimension);
    // Three points in one line define no circle, so the centre that is already shown stays.
    angle.setPoints({5, 0, 0}, {6, 0, 0}, {9, 0, 0});
    EXPECT_EQ(shown.centerPoint(), Point(0, 0, 0)) << "no arc goes through these";
    // These points lie on a circle of radius 5 around (2, 0), and the existing record has to
    // follow them.
    angle.setPoints({7, 0, 0}, {2, 5, 0}, {-3, 0, 0});
    EXPECT_EQ(shown.centerPoint(), Point(2, 0, 0));
    // The extension line begins 1 closer to the centre than the arc, at x = 7 - 1. With
    // kFromCenter below, the distance counts from the centre at x = 2 instead.
    angle.setPlacement(VyreEditDimensionAngle::kInward, 1);
    angle.updateDimension();
    EXPECT_EQ(shown.xLine1Point(), Point(6, 0, 0));
    angle.setPlacement(VyreEditDimensionAngle::kFromCenter, 1);
    angle.updateDimension();
    EXPECT_EQ(shown.xLine1Point(), Point(3.025, 0, 0));

    struct ArcLength : VyreEditDimensionAngle {
        ArcLength() : VyreEditDimensionAngle({5, 0, 0}, {0, 5, 0}, {-5, 0, 0}, {}, 0, {}, 0, nullptr, {}, false) {
            isArcLength_ = true;
        }
    } length;
    // A typed arc length is divided by the radius to get the angle: 10 / 5 = 2. The text still
    // shows the length of the present half circle, 5 * pi = 15.71.
    length.setEnteredValue(10);
    EXPECT_EQ(length.measureFromEntry(), 2);
    EXPECT_EQ(length.createDimData()->dimension->dimensionText(), u"15.71");
}

TEST(VyreEditDimensionAngle, PutsATypedAngleOnTheSideOfTheGripAfterAReset) {
    VyreEditDimensionAngle clockwise, fromBelow, reversed;
    // The three dimensions reach the reset in different states: with a reversed sense, with a
    // normal that points down, and with a new normal that must be turned to a reference. All of
    // them have to give the same result.
    clockwise.setSense(false);
    fromBelow.setNormal(-Vector::kZAxis);
    for (const auto& [angle, normal, reference] : {std::tuple{&clockwise, Vector::kZAxis, Vector()},
                                                   {&fromBelow, Vector(), Vector()},
                                                   {&reversed, -Vector::kZAxis, Vector::kZAxis}}) {
        angle->reset({5, 0, 0}, {0, 5, 0}, {-4, 3, 0}, {}, VyreEditDimensionAngle::kOutward, normal, 0, nullptr, {},
                     false, reference);
        for (const bool isPlaneTested : {false, true}) {
            angle->setPlaneTest(isPlaneTested);
            Vector way;
            // The grip moves from (-4, 3) to the quarter turn at (0, 5). An angle on the wrong
            // side would end at (0, -5), with a displacement of (4, -8).
            EXPECT_EQ(angle->displacementForValue(way, angle->signedValue({}, pi / 2)), Vector(4, 2, 0));
        }
    }
}

TEST_F(GripDimensions, MeasureThePositionInSixOrders) {
    // The expected dimensions of a grip at (3, 4, 5), in the format of `shown`. They measure the path from the origin
    // to the grip along one axis after the other. There is a string for each order of the axes. Each dimension line is
    // one unit away from the length that it measures.
    const char* const walks[] = {
        "0 -1 0 3 -1 0 0 -1 0|4 0 0 4 4 0 4 0 0|4 4 0 4 4 5 4 4 0|",
        "0 5 0 3 5 0 0 5 0|-1 0 0 -1 4 0 -1 0 0|3 5 0 3 5 5 3 5 0|",
        "0 -1 0 3 -1 0 0 -1 0|4 0 5 4 4 5 4 0 5|3 -1 0 3 -1 5 3 -1 0|",
        "0 -1 5 3 -1 5 0 -1 5|4 0 5 4 4 5 4 0 5|0 -1 0 0 -1 5 0 -1 0|",
        "0 5 5 3 5 5 0 5 5|-1 0 0 -1 4 0 -1 0 0|-1 4 0 -1 4 5 -1 4 0|",
        "0 5 5 3 5 5 0 5 5|-1 0 5 -1 4 5 -1 0 5|-1 0 0 -1 0 5 -1 0 0|",
    };
    using Position = Vyre_GripDimensionsPosition;
    // The orders 0 to 5 walk along XYZ, YXZ, XZY, ZXY, YZX and ZYX, but the dimensions are listed
    // as X, Y, Z in each case. In order 3, for example, Z comes first, so X is measured at the
    // height z = 5 and Y at x = 3, with its dimension line at x = 4.
    for (int order = 0; order < 6; ++order) {
        drag<Position>({3, 4, 5}, x, y, z, Point(), Vector::kXAxis, Vector::kYAxis, Vector::kZAxis, Vector::kZAxis, 1.0,
                       order);
        EXPECT_EQ(shown(), walks[order]) << order;
        EXPECT_EQ(records[0]->flags, OxDbDimData::kEditable | OxDbDimData::kHasFocus | OxDbDimData::kGripState);
        show(grip->hostRecord()->hotGripDimension);
        EXPECT_EQ(records.length(), 0) << "they exist already";
    }
    // An order outside of 0 to 5 gives the same walk as order 0.
    drag<Position>({3, 4, 5}, x, y, z, Point(), Vector::kXAxis, Vector::kYAxis, Vector::kZAxis, Vector::kZAxis, 1.0, 7);
    EXPECT_EQ(shown(), walks[0]);
    // Only the typed coordinate changes; X and Y keep the values of the grip.
    EXPECT_EQ(z->valueTyped(9), Quarn::eOk);
    EXPECT_EQ(grip->currentPoint(), Point(3, 4, 9));

    // A grip that moves in a plane has dimensions only for X and Y. While the cursor hovers over the grip, the
    // dimension lines are twice as far away from the measured lengths as during a drag.
    drag<Position>({3, 4, 5}, x, y, Point(), Vector::kXAxis, Vector::kYAxis, Vector::kZAxis, 1.0, std::uint8_t{0});
    EXPECT_EQ(shown(), "0 -1 0 3 -1 0 0 -1 0|4 0 0 4 4 0 4 0 0|");
    grip->dragTo({-3, 4, 0});
    // The dimension line of Y changes sides with the grip. It lies at x = -4, so it remains
    // outside of the walk.
    EXPECT_EQ(shown(), "0 -1 0 -3 -1 0 0 -1 0|-4 0 0 -4 4 0 -4 0 0|");
    show(grip->hostRecord()->hoverDimension);
    EXPECT_EQ(shown(), "0 -2 0 3 -2 0 0 -2 0|5 0 0 5 4 0 5 0 0|");
    OxGiRecorder sink;
    KivStreamOxGi stream(&sink.viewportDraw(), nullptr);
    // While dragging, the walk itself is drawn to the current point, with one segment for each
    // axis.
    grip->drawDrag(stream);
    EXPECT_EQ(sink.toText(), "polyline (0, 0, 0) (-3, 0, 0)\npolyline (-3, 0, 0) (-3, 4, 0)\n");
}

TEST_F(GripDimensions, KeepTheValueTypedIntoEachOfThem) {
    for (int order = 0; order < 6; ++order) {
        std::pair<KivValueHandler*, double> typed[] = {{x.get(), 7}, {y.get(), 8}, {z.get(), 9}};
        // next_permutation() stops after the last arrangement in sorted order. Only a sorted start
        // makes it visit all six orders of typing.
        std::ranges::sort(typed);
        do {
            drag<Vyre_GripDimensionsPosition>({3, 4, 5}, x, y, z, Point(), Vector::kXAxis, Vector::kYAxis,
                                              Vector::kZAxis, Vector::kZAxis, 1.0, order);
            // Moves all coordinates away from the typed ones. A value that gets lost while another
            // is typed would show up as 1, 2 or 3 in the result.
            grip->dragTo({1, 2, 3});
            for (const auto& [handler, value] : typed) EXPECT_EQ(handler->valueTyped(value), Quarn::eOk);
            EXPECT_EQ(grip->currentPoint(), Point(7, 8, 9)) << order;
        } while (std::ranges::next_permutation(typed).found);
    }
}

TEST_F(GripDimensions, AcceptSeveralValuesInOneDrag) {
    const OxDbObjectId pole = add(new Pole({1, 1, 0}, {4, 5, 0}));
    const auto end = [&] { return OpenedObject<Pole>(pole)->endPoint(); };
    undoMark(&drawing);
    OxGiRecorder sink;
    OxEdGripSession session(sink);
    ASSERT_EQ(session.open(pole), Quarn::eOk);
    EXPECT_EQ(sink.toText(),
              "polygon (-4, -4, 0) (6, -4, 0) (6, 6, 0) (-4, 6, 0) color 1\n"
              "polygon (-1, 0, 0) (9, 0, 0) (9, 10, 0) (-1, 10, 0)\n");
    session.pick(1);
    // The cursor is far from the expected result, so both coordinates of the end must come from
    // the typed values.
    session.moveTo({20, 30, 0});
    EXPECT_EQ(session.type(7), Quarn::eOk);
    session.nextDimension();
    EXPECT_EQ(session.type(9), Quarn::eOk);
    // The second value for the same dimension replaces the first. Measured from the start at (1,
    // 1), 7 and 8 give the end (8, 9).
    EXPECT_EQ(session.type(8), Quarn::eOk);
    EXPECT_EQ(session.drop(), Quarn::eOk);
    EXPECT_EQ(end(), Point(8, 9, 0));
    undoMark(&drawing);
    // A single undo has to take back both coordinates, since they belong to one drag.
    undo(&drawing);
    EXPECT_EQ(end(), Point(4, 5, 0));
}

TEST_F(GripDimensions, RefuseValuesThatTheConstraintForbids) {
    drag<Vyre_GripDimensionsPosition>({3, 4, 0}, x, y, Point(), Vector::kXAxis, Vector::kYAxis, Vector::kZAxis, 1.0,
                                      std::uint8_t{0});
    grip->setConstraint(std::make_unique<VyreGripConstrainToLine>(grip.get(), Vector::kXAxis));
    // The line of the constraint runs through the grip at y = 4, so the drag to y = 9 only changes
    // X.
    grip->dragTo({5, 9, 0});
    EXPECT_EQ(y->valueTyped(6), Quarn::eInvalidInput) << "across the line";
    EXPECT_EQ(grip->currentPoint(), Point(5, 4, 0));
    EXPECT_EQ(x->valueTyped(6), Quarn::eOk);
    EXPECT_EQ(grip->currentPoint(), Point(6, 4, 0));
    // A refused value doesn't move the grip. This must also be true if the grip isn't on the segment to which it is
    // constrained.
    grip->setConstraint(std::make_unique<VyreGripConstrainToLineSegment>(grip.get(), Point(0, 0, 0), Point(9, 0, 0)));
    // The segment ends at x = 9. The refused value must not pull the grip down to the segment at y
    // = 0 either.
    EXPECT_EQ(x->valueTyped(20), Quarn::eInvalidInput);
    EXPECT_EQ(grip->currentPoint(), Point(6, 4, 0));
    // A dimension is destroyed at the end of the drag, or together with its grip. After that, its value handler must
    // not refer to it any more.
    grip->endDrag();
    // Ending the drag puts the grip back to the point where it started.
    EXPECT_EQ(grip->currentPoint(), Point(3, 4, 0));
    EXPECT_EQ(x->editDimension, nullptr);
    EXPECT_EQ(x->valueTyped(7), Quarn::eInvalidInput);
    // Showing the dimensions again connects the handler again, which allows the destruction of the
    // grip to be checked separately.
    show(grip->hostRecord()->hotGripDimension);
    EXPECT_NE(x->editDimension, nullptr);
    grip.reset();
    EXPECT_EQ(x->editDimension, nullptr);
}

TEST_F(GripDimensions, FollowAGripAroundTheCentreOfAnArc) {
    using Angle = VyreGripDimensionsAngle;
    const auto dimension = [&]() -> const OxDb3PointAngularDimension& {
        return dynamic_cast<const OxDb3PointAngularDimension&>(*records[0]->dimension);
    };
    const double half = 5 / std::sqrt(2);
    // The arc has the radius 5 around the origin and begins at (5, 0). The grip at (0, 5) is its
    // end, so the angle starts as a quarter turn.
    Angle& fixed = drag<Angle>({0, 5, 0}, x, Point(5, 0, 0), Point(half, half, 0), Point(), Vector::kZAxis, 0, 1.0,
                               std::uint16_t{0}, std::uint16_t{Angle::kEditable});
    fixed.setSweepAngle(1);  // ignored, because the centre is fixed
    EXPECT_EQ(records[0]->flags, OxDbDimData::kEditable | OxDbDimData::kGripState);
    EXPECT_EQ(dimension().xLine1Point(), Point(4, 0, 0)) << "inside of the arc";
    EXPECT_NEAR(dimension().measurement(), pi / 2, 1e-9);
    grip->dragTo({-5, 0, 0});
    EXPECT_NEAR(dimension().measurement(), pi, 1e-9);
    EXPECT_EQ(x->valueTyped(2), Quarn::eOk);
    EXPECT_EQ(grip->currentPoint(), Point(5 * std::cos(2), 5 * std::sin(2), 0));
    EXPECT_EQ(x->valueTyped(0.5), Quarn::eOk);
    // The arc point lies at pi / 4, about 0.785. An end before it must still give the short angle
    // of 0.5, not the way round the other side.
    EXPECT_NEAR(dimension().measurement(), 0.5, 1e-9) << "before the arc point";
    // If there is no room for the dimension inside the arc, it is placed outside.
    grip->endDrag();
    for (const auto callback : {grip->hostRecord()->hoverDimension, grip->hostRecord()->hotGripDimension}) {
        // The larger scale leaves no room inside the radius of 5. The dimension moves from 4 to 6
        // units from the centre, and the angle is back at its value from before the drag.
        show(callback, 20);
        EXPECT_EQ(dimension().xLine1Point(), Point(6, 0, 0));
        EXPECT_NEAR(dimension().measurement(), pi / 2, 1e-9);
    }

    // This arc is the mirror image and runs clockwise. Its angles must be positive all the same,
    // both before and after the arc point.
    drag<Angle>({0, -5, 0}, x, Point(5, 0, 0), Point(half, -half, 0), Point(), Vector::kZAxis, 0, 1.0, std::uint16_t{0},
                std::uint16_t{0});
    for (const double angle : {0.5, 2.0}) {
        grip->dragTo({5 * std::cos(angle), -5 * std::sin(angle), 0});
        EXPECT_NEAR(dimension().measurement(), angle, 1e-9) << "clockwise";
    }

    // The normal points away from the viewer, so the dimensions reverse it. A typed angle is therefore still measured
    // counter-clockwise for the viewer.
    drag<Angle>({0, 5, 0}, x, Point(5, 0, 0), Point(half, half, 0), Point(), -Vector::kZAxis, 0, 1.0, std::uint16_t{0},
                std::uint16_t{Angle::kEditable})
        .setPlaneTest(true);
    show(grip->hostRecord()->hotGripDimension);
    EXPECT_EQ(x->valueTyped(2), Quarn::eOk);
    // Measured clockwise, the same value would put the grip at the opposite y, -5 * sin(2).
    EXPECT_EQ(grip->currentPoint(), Point(5 * std::cos(2), 5 * std::sin(2), 0));

    Angle& free = drag<Angle>({0, 5, 0}, nullptr, Point(5, 0, 0), Point(half, half, 0), Point(0, 5, 0), Point(),
                              Vector::kZAxis, 0, 0.0, std::uint16_t{0}, std::uint16_t{0});
    const auto sweepsTo = [&](const Point& end, const Point& center) {
        // The grip goes to the origin, which is not on the arc. The expected end can therefore
        // only come from the sweep angle or the points that were set before.
        grip->dragTo({0, 0, 0});
        EXPECT_EQ(dimension().xLine2Point(), end) << end.x << ' ' << end.y;
        EXPECT_EQ(dimension().centerPoint(), center);
    };
    free.setSweepAngle(pi);
    sweepsTo({-5, 0, 0}, {0, 0, 0});
    // The points lie in one line. The end is taken over, but the centre stays where it was.
    free.setCurrentPoints({5, 0, 0}, {6, 0, 0}, {9, 0, 0});
    sweepsTo({9, 0, 0}, {0, 0, 0});
    free.setCurrentPoints({7, 0, 0}, {2, 5, 0}, {-3, 0, 0});
    sweepsTo({-3, 0, 0}, {2, 0, 0});
    // Here the centre is given, so the points needn't define a circle. The start gives the radius
    // 7 - 2 = 5, and the end at x = 9 is brought back to that radius, to x = 7.
    free.setCurrentPoints({7, 0, 0}, {8, 0, 0}, {9, 0, 0}, {2, 0, 0});
    sweepsTo({7, 0, 0}, {2, 0, 0});
    show(grip->hostRecord()->hotGripDimension);
    show(grip->hostRecord()->hotGripDimension);
    // Unlike the position dimensions, the angle appends its record at each call, even if it exists
    // already.
    EXPECT_EQ(records.length(), 1) << "the same record each time";
}

TEST_F(GripDimensions, MayShowNothing) {
    drag<VyreGripDimensionsNone>({0, 0, 0});
    // A grip without visible dimensions must still be draggable.
    grip->dragTo({1, 0, 0});
    EXPECT_EQ(records.length(), 0);
    for (const char16_t* const name :
         {u"VyreGripDimensionsNone", u"VyreGripDimensionsAngle", u"Vyre_GripDimensionsPosition"})
        EXPECT_EQ(CString(oxrxFindOxRxClass(name)->myParent()->name()), u"KivGripDimensions");
}
