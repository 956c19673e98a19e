/*
 * Checks the registry of model types, the dispatch by pairs of types, the filing and measuring of
 * entities, and the constraints that shape arcs. The tests work on GmLine, which stores real
 * points, and on Arc, whose geometry is fixed except for its bulge. Filed objects pass through a
 * DwgRecord, which a recorder fills and a player reads back. The types and their dispatch rows are
 * static, so a test that changes them has to undo this before its own objects go out of scope.
 */
#include <dlfcn.h>
#include <gtest/gtest.h>

#include <numbers>

#include "GmLine.h"
#include "database/OxDbDatabase.h"
#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"
#include "grips/FreeArcSolver.h"
#include "grips/GmConstraints.h"

namespace {

class Arc : public VyreGmArcSeg {
public:
    // The bulge doesn't influence the other values, which describe a quarter of a circle from (10,
    // 0) to (0, 10). Only quarterBulge matches them; other bulges serve to reach special cases,
    // such as 0 for a full circle.
    explicit Arc(double bulge) : bulge_(bulge) {}
    std::uint32_t typeId() const override { return type.id(); }
    const VyreGmDispatchRow& dispatchRow() const override { return type.dispatchRow; }
    Quarn::ErrorStatus readFields(OxDbDwgFiler*, std::int16_t) override { return Quarn::eOk; }
    Quarn::ErrorStatus writeFields(OxDbDwgFiler*, std::int16_t) const override { return Quarn::eOk; }
    OxGePoint2d center() const override { return {0, 0}; }
    double radius() const override { return 10; }
    OxGePoint2d startPoint() const override { return {10, 0}; }
    OxGePoint2d endPoint() const override { return {0, 10}; }
    double bulge() const override { return bulge_; }
    bool isFullCircle() const override { return bulge_ == 0; }

private:
    const double bulge_;
};

// A bulge is the tangent of a quarter of the swept angle. For 90 degrees that is tan(22.5°), about
// 0.414.
const double quarterBulge = std::tan(std::numbers::pi / 8);

}  // namespace

TEST(GmTypes, AreRegisteredWhileTheirModuleIsLoaded) {
    const VyreGmType* const arc = findGmType(6);
    ASSERT_NE(arc, nullptr);
    EXPECT_STREQ(arc->name(), "VyreGmArcSeg");
    EXPECT_STREQ(arc->parent()->parent()->name(), "VyreGmConicCurve");
    EXPECT_EQ(findGmType(7), nullptr);
    {
        // The constructor registers the type and the destructor removes it, so number 7 can be
        // found only inside this block.
        const VyreGmType spiral("Spiral", &VyreGmCurve::type, 7);
        EXPECT_EQ(findGmType(7), &spiral);
    }
    EXPECT_EQ(findGmType(7), nullptr);
    EXPECT_EQ(findGmType(0), &gmTypeRoot());
}

TEST(GmTypes, FindTheOperationForAPairOfTypes) {
    struct Meets : VyreGmMultiMethod {
        bool test(const VyreGmEntity& a, const VyreGmEntity& b) override {
            // The operation accepts only the line as the first operand. This shows below whether
            // the dispatcher has put the operands into the right order.
            return a.typeId() == VyreGmLineSeg::type.id() && b.typeId() == VyreGmArcSeg::type.id();
        }
        void apply(VyreGmEntity& a, VyreGmEntity& b) override { applied = test(a, b); }
        bool applied = false;
    } meets;
    GmLine line;
    Arc arc(1);
    EXPECT_FALSE(dispatchTest(line, arc));
    // Each type has its own row, so a pair needs an entry in both rows to be found from either
    // side. The flag in the arc's entry asks for swapped operands: without the swap, test() would
    // get the arc first and return false.
    VyreGmLineSeg::type.dispatchRow.set(VyreGmArcSeg::type.id(), {&meets, false});
    VyreGmArcSeg::type.dispatchRow.set(VyreGmLineSeg::type.id(), {&meets, true});
    EXPECT_TRUE(dispatchTest(line, arc));
    EXPECT_TRUE(dispatchTest(arc, line));
    dispatchApply(arc, line);
    EXPECT_TRUE(meets.applied);
    EXPECT_FALSE(dispatchTest(line, line));
    // A null name gives the handle of the program itself, which contains the operation. Entries
    // whose code lies in that module must disappear with it.
    VyreGmArcSeg::type.dispatchRow.removeAllOf(UnloadingModule(dlopen(nullptr, RTLD_NOW)));
    EXPECT_FALSE(dispatchTest(arc, line)) << "its module was unloaded";
    void* const other = dlopen("libm.so.6", RTLD_NOW);
    // This time the operation still lies in the program, but an address in the maths library is
    // given as the place of registration. Unloading that library must remove the entry too.
    VyreGmArcSeg::type.dispatchRow.set(VyreGmLineSeg::type.id(), {&meets, true}, dlsym(other, "cos"));
    VyreGmArcSeg::type.dispatchRow.removeAllOf(UnloadingModule(other));
    EXPECT_FALSE(dispatchTest(arc, line)) << "the module that registered it was unloaded";
    // The row outlives the test, while `meets` is a local object. A remaining entry would point to
    // a destroyed operation.
    VyreGmLineSeg::type.dispatchRow = {};
}

TEST(GmModel, IsFiledByTypeId) {
    OxDbDatabase drawing;
    const VyreGmType lane("Lane", &VyreGmLineSeg::type, 40,
                          [](int) -> std::unique_ptr<VyreGmEntity> { return std::make_unique<GmLine>(); });
    struct Lane : GmLine {
        using GmLine::GmLine;
        // The number that is written comes from here, and on reading it leads to the creator of
        // "Lane", which makes a plain GmLine.
        std::uint32_t typeId() const override { return 40; }
    };
    const auto readBack = [&](const VyreGmEntity& object, std::unique_ptr<VyreGmEntity>& read) {
        DwgRecord record;
        DwgRecorder out(record, OxDbDwgFiler::kFileFiler, &drawing);
        EXPECT_EQ(writeGmObject(&object, &out, 1214), Quarn::eOk);
        DwgPlayer in(record, OxDbDwgFiler::kFileFiler, &drawing);
        return readGmObject(read, &in, 1214);
    };
    std::unique_ptr<VyreGmEntity> read;
    EXPECT_EQ(readBack(Lane({1, 2}, {3, 4}), read), Quarn::eOk);
    ASSERT_NE(read, nullptr);
    EXPECT_EQ(dynamic_cast<GmLine&>(*read).endPoint(), OxGePoint2d(3, 4));
    // `read` still holds the line from the previous call, so the null pointer below also proves
    // that the old object is dropped when nothing can be created.
    EXPECT_EQ(readBack(Arc(1), read), Quarn::eOk);
    EXPECT_EQ(read, nullptr) << "the type has no creator";
}

TEST(GmModel, MeasuresLinesAndArcs) {
    const GmLine line({0, 0}, {10, 0});
    OxGePoint3d closest;
    // The line ends at x = 10, but it is treated as unbounded: the foot of the perpendicular at x
    // = 12 is not cut back to the end point.
    EXPECT_TRUE(line.closestPointOnLine({12, 5}, closest));
    EXPECT_EQ(closest, OxGePoint3d(12, 0, 0));
    EXPECT_TRUE(line.closestPointAlongDirection({-2, 5}, closest));
    EXPECT_EQ(closest, OxGePoint3d(-2, 0, 0));
    // The tangents at both ends meet at radius * tan(sweep / 2), here 10 * tan(45°) = 10. For the
    // half circles below they are parallel, and the result is 0.
    EXPECT_NEAR(Arc(quarterBulge).tangentLength(), 10, 1e-9);
    EXPECT_NEAR(Arc(quarterBulge).circularArc2d().radius(), 10, 1e-9);
    EXPECT_EQ(Arc(1).tangentLength(), 0);
    EXPECT_EQ(Arc(-1).tangentLength(), 0);
    EXPECT_TRUE(Arc(0).circularArc2d().isClosed());
}

TEST(GmConstraints, ShapeArcsBetweenPoints) {
    OxGePoint2d start(10, 0), end(0, 10);
    double bulge = 0;
    // The point (7.07, 7.07) lies at a distance of 10 from the origin, in the middle of the
    // quarter circle.
    const double half = std::sqrt(50);
    EXPECT_TRUE(VyrePGPassPtConstraint({half, half}).arcBulge(start, end, bulge));
    EXPECT_NEAR(bulge, quarterBulge, 1e-9);
    EXPECT_FALSE(VyrePGPassPtConstraint({5, 5}).arcBulge(start, end, bulge)) << "in one line";
    EXPECT_TRUE(VyrePGRadiusConstraint(10, true).arcBulge(start, end, bulge));
    EXPECT_NEAR(bulge, -quarterBulge, 1e-9);
    // The chord is 14.14 long, so no circle with a radius below 7.07 can reach both points.
    EXPECT_FALSE(VyrePGRadiusConstraint(1, true).arcBulge(start, end, bulge)) << "too small";

    OxDbDatabase drawing;
    DwgRecord record;
    DwgRecorder out(record, OxDbDwgFiler::kFileFiler, &drawing);
    VyrePGRadiusConstraint(7, true).dwgOutFields(&out);
    DwgPlayer in(record, OxDbDwgFiler::kFileFiler, &drawing);
    VyrePGRadiusConstraint read;
    read.dwgInFields(&in);
    double radius = 0;
    bool isClockwise = false;
    EXPECT_TRUE(read.clone()->constraintKind() == VyreGmConstraint::kRadius && read.getRadius(radius, isClockwise));
    EXPECT_EQ(radius, 7);
    EXPECT_TRUE(isClockwise);
    // Copying from a constraint of another class must leave the old radius and direction as they
    // were.
    read.copyFrom(VyrePGPassPtConstraint({1, 1}));
    EXPECT_TRUE(read.getRadius(radius, isClockwise) && radius == 7) << "another class";
}

// The arc must round the corner between two lines: it is tangent to both lines and passes through a given point.
TEST(FreeArc, JoinsTwoLinesThroughAPoint) {
    GmLine east({0, 0}, {100, 0}), north({100, 0}, {100, 100}), south({100, 0}, {100, -100}), parallel({0, 9}, {50, 9});
    const double offset = 20 - 20 / std::sqrt(2);  // from the lines to the middle of an arc of radius 20
    for (const auto& [outgoing, side] : {std::pair{&north, 1}, {&south, -1}}) {
        // The centre is 20 away from both lines, at (80, 20) for the line to the north. The arc
        // therefore touches the lines at (80, 0) and (100, 20). The line to the south gives the
        // mirror image, with a negative bulge.
        VyreGmFreeArcPassPtConstraint constraint(east, *outgoing, {100 - offset, side * offset});
        OxGePoint2d start, end;
        double bulge = 0;
        ASSERT_TRUE(constraint.arcBulge(start, end, bulge)) << side;
        EXPECT_TRUE(start.isEqualTo({80, 0}, OxGeTol(1e-6)));
        EXPECT_TRUE(end.isEqualTo({100, side * 20.0}, OxGeTol(1e-6)));
        EXPECT_NEAR(bulge, side * quarterBulge, 1e-7);
    }
    // Whatever the solver opens it must close again, or the counters would not add up to 0.
    EXPECT_EQ(east.opened + north.opened + south.opened, 0);

    VyreCircularArc arc;
    const OxGePoint2d point(50, 5), farAway(-200, 300);
    EXPECT_FALSE(solveFreeArc(&east, &parallel, &point, arc));
    EXPECT_FALSE(solveFreeArc(&east, nullptr, &point, arc));
    // An arc around this corner through the point would need a radius of about 1024 and would
    // touch the first line at x = -924, but that line begins at 0.
    EXPECT_FALSE(solveFreeArc(&east, &north, &farAway, arc)) << "before the start of the first line";
    auto gone = std::make_unique<GmLine>(OxGePoint2d(0, 0), OxGePoint2d(1, 0));
    const VyreGmFreeArcPassPtConstraint orphan(*gone, north, {90, 5});
    // The constraint outlives one of its lines. It has to notice this and fail instead of using
    // the destroyed object.
    gone.reset();
    OxGePoint2d start, end;
    double bulge = 0;
    EXPECT_FALSE(orphan.arcBulge(start, end, bulge));
}
