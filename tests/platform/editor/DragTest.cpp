/*
 * Drags the end grip of a line that has a constraint and dimensions, and checks what is drawn and
 * where the end lands. A moved or typed point goes through the constraint; the grip's current
 * point then feeds the edited dimension, which turns the next typed distance into a displacement.
 * A drop stores the result in the line, while a cancelled drag leaves the line as it was. The last
 * test picks commands from nested menus.
 */
#include <gtest/gtest.h>

#include "database/OxDbDatabase.h"
#include "database/OxDbLine.h"
#include "editor/KivGrip.h"
#include "editor/OxEdGripSession.h"
#include "editor/PopupMenus.h"
#include "runtime/HostRuntime.h"

namespace {

// Keeps the grip on the x axis, up to x = 20.
class AlongX : public KivGripConstraint {
public:
    using KivGripConstraint::KivGripConstraint;
    // Writes the allowed point for the raw input: (7, 3, 0) becomes (7, 0, 0) and (30, 0, 0)
    // becomes (20, 0, 0). An error refuses the input, and the grip stays at its last point.
    Quarn::ErrorStatus constrainPoint(OxGePoint3d& point) override {
        if (inputPoint().x < -50) return Quarn::eInvalidInput;
        point = {std::min(inputPoint().x, 20.0), 0, 0};
        return Quarn::eOk;
    }
    void draw(KivStreamQuarn& context) override {
        // The flag is true at the limit and shows up as color 1 in the recorded line. The exact
        // comparison works because the constraint stores 20 itself.
        Drawing(context, grip()->currentPoint().x == 20).line(grip()->gripPoint(), grip()->currentPoint());
    }
};

// Measures the distance from the origin.
class FromOrigin : public KivEditDimension {
public:
    using KivEditDimension::KivEditDimension;
    // A typed distance takes the side where the end is now: with the end at -3, a typed 5 means
    // -5.
    double signedValue(const OxGeVector3d&, double value) const override { return end_.x < 0 ? -value : value; }
    // The grip starts at x = 10, so a value of 4 gives a displacement of -6.
    OxGeVector3d& displacementForValue(OxGeVector3d& way, double value) const override {
        return way = {value - 10, 0, 0};
    }
    OxDbDimData* createDimData() override {
        setEditable(true);
        measuredValue_ = end_.x;
        return createRecord(std::make_unique<OxDbAlignedDimension>());
    }
    void setMovingPoint(const OxGePoint3d& point) override {
        end_ = point;
        measuredValue_ = (end_ - OxGePoint3d::kOrigin).length();
    }

private:
    OxGePoint3d end_{10, 0, 0};
};

class Dimensions : public KivGripDimensions {
public:
    using KivGripDimensions::KivGripDimensions;
    void appendStaticDimData(OxDbObjectId id, double scale, OxArray<OxDbDimData*>& records) override {
        setScale(scale);
        FromOrigin(id).appendDimData(records);
    }
    // The dimension is kept in shown_ because later updates and the handler need the same object.
    // The static dimension above is needed only while its records are made.
    void appendEditDimData(OxDbObjectId id, double, OxArray<OxDbDimData*>& records) override {
        shown_ = std::make_unique<FromOrigin>(id, handler_);
        shown_->appendDimData(records);
        handler_->editDimension = shown_.get();
    }
    void updateDimensions(OxDbObjectId, double, OxArray<OxDbDimData*>&) override {
        shown_->setMovingPoint(grip()->currentPoint());
    }
    void releaseDimensions() override { shown_.reset(); }

private:
    const std::shared_ptr<KivValueHandler> handler_ = std::make_shared<KivValueHandler>();
    std::unique_ptr<FromOrigin> shown_;
};

// A line with a grip at its end.
class Rod : public OxDbLine {
public:
    OXRX_DECLARE_MEMBERS(Rod);

protected:
    Quarn::ErrorStatus subGetGripPoints(OxDbGripDataPtrArray& grips, double, int, const OxGeVector3d&,
                                        int) const override {
        // The constraint and the dimensions are built with the grip's address and then handed over
        // to it, so the grip must exist first. The caller gets only the host record.
        auto* const grip = new KivGrip(endPoint(), *this);
        grip->setConstraint(std::make_unique<AlongX>(grip));
        grip->setDimensions(std::make_unique<Dimensions>(grip));
        grips.append(grip->hostRecord());
        return Quarn::eOk;
    }
    Quarn::ErrorStatus subMoveGripPointsAt(const OxArray<void*>&, const OxGeVector3d& offset, int) override {
        return setEndPoint(endPoint() + offset);
    }
};
OXRX_DEFINE_MEMBERS(Rod)
const HostClasses classes{{u"Rod", u"OxDbLine", oxrxCreate<Rod>, u"ROD"}};

class Drag : public testing::Test {
protected:
    Drag() {
        auto* rod = new Rod;
        rod->setEndPoint({10, 0, 0});
        EXPECT_EQ(drawing.addOxDbObject(id, rod), Quarn::eOk);
        rod->close();
        EXPECT_EQ(session.open(id), Quarn::eOk);
    }
    ~Drag() override {
        // Ends whatever the test left open, so that the checks below find leaked records and
        // objects, not those still in use.
        session.cancel();
        EXPECT_EQ(session.dimensions().length(), 0);
        EXPECT_EQ(OxDbDimRecords::unclaimed().size(), 0u);
        EXPECT_EQ(OxDbGripData::alive().size(), 0u);
        EXPECT_EQ(openObjectCount(&drawing), 0);
    }
    double end() const { return OpenedObject<Rod>(id)->endPoint().x; }

    OxDbDatabase drawing;
    OxDbObjectId id;
    OxGiRecorder sink;
    // Declared last, so it is destroyed before the sink and the drawing that it works with.
    OxEdGripSession session{sink};
};

}  // namespace

TEST_F(Drag, FollowsTheConstraintAndTypedValues) {
    session.hover(0);
    ASSERT_EQ(session.dimensions().length(), 1);
    EXPECT_EQ(session.type(3), Quarn::eInvalidInput) << "nothing is dragged";
    session.pick(0);
    EXPECT_EQ(session.hover(0), u"");
    EXPECT_EQ(session.dimensions().length(), 1) << "the dimensions of the drag";
    sink.clear();
    session.moveTo({30, 0, 0});
    EXPECT_EQ(sink.primitives()[0].toText(), "polyline (10, 0, 0) (20, 0, 0) color 1") << "at the limit";
    session.moveTo({-3, 0, 0});
    EXPECT_EQ(session.type(5), Quarn::eOk);
    session.cancel();
    EXPECT_EQ(end(), 10);

    session.open(id);
    session.pick(0);
    sink.clear();
    EXPECT_TRUE(session.moveTo({7, 3, 0}));
    EXPECT_EQ(sink.primitives()[0].toText(), "polyline (10, 0, 0) (7, 0, 0)");
    EXPECT_EQ(session.type(4), Quarn::eOk);
    sink.clear();
    EXPECT_FALSE(session.moveTo({-60, 0, 0})) << "it stays where it was";
    // The constraint would turn 30 into 20. A typed value that can't be met exactly is refused and
    // draws nothing, so the end stays at the 4 typed before.
    EXPECT_EQ(session.type(30), Quarn::eInvalidInput) << "the constraint ends at 20";
    EXPECT_EQ(session.type(70), Quarn::eInvalidInput);
    EXPECT_EQ(sink.toText(), "");
    EXPECT_EQ(session.drop(), Quarn::eOk);
    EXPECT_EQ(end(), 4);
}

TEST_F(Drag, MenusReturnTheCommandThatATestPicks) {
    PopupMenus& menus = popupMenus();
    PopupMenu menu;
    menu.items.push_back({.command = 7, .text = u"Flip"});
    menu.items.push_back({.flags = PopupMenu::kPopup, .text = u"More", .submenu = menus.make()});
    menu.items[1].submenu->items.push_back({.command = 9, .text = u"Turn"});
    // Without a picked text no command comes back. With one, submenus are searched too, which is
    // how Turn gives 9.
    EXPECT_EQ(menus.track(menu, PopupMenus::kReturnCommand, 0, 0, 0), 0u);
    menus.pickedText = u"Turn";
    EXPECT_EQ(menus.track(menu, PopupMenus::kReturnCommand, 0, 0, 0), 9u);
    // menus refers to an object outside this test, so the picked text must not stay behind for
    // later users.
    menus = {};
}
