/*
 * Tests the way from a drawable to the recorders that keep its primitives. A driver draws into one
 * recorder for the whole world and, for drawables that need it, into one recorder for each
 * viewport. A recorded primitive keeps the traits and the model transform of its moment: toText
 * shows the points as they were passed, worldPoints shows them transformed. Listeners and
 * overrules are registered with shared objects, so the tests that add local ones and go on running
 * remove them again.
 */
#include <gtest/gtest.h>

#include <numbers>

#include "database/OxDbArc.h"
#include "database/OxDbBlockReference.h"
#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbDimension.h"
#include "database/OxDbLine.h"
#include "database/OxDbMText.h"
#include "database/OxDbPolyline.h"
#include "graphics/OxGiDrawableEvent.h"
#include "graphics/OxGiDrawableOverrule.h"
#include "graphics/OxGiDriver.h"

namespace {

// Calls two functions to draw itself. Without `onWorld`, it must be drawn for each viewport.
class Probe : public OxGiDrawable {
public:
    std::function<void(OxGiWorldDraw&)> onWorld;
    std::function<void(OxGiViewportDraw&)> onViewport;

protected:
    bool subWorldDraw(OxGiWorldDraw* draw) override {
        if (onWorld) onWorld(*draw);
        // True means that the world drawing was enough. False asks the caller for subViewportDraw
        // in each viewport, so a probe with both functions uses only the first.
        return bool(onWorld);
    }
    void subViewportDraw(OxGiViewportDraw* draw) override {
        if (onViewport) onViewport(*draw);
    }
};

const OxGePoint3d origin;

class Blocks : public testing::Test {
protected:
    // The members still exist while this body runs, so it can check that a test has closed
    // everything it opened in the drawing.
    ~Blocks() override { EXPECT_EQ(openObjectCount(&drawing), 0); }
    OxDbObjectId add(const CString& name) {
        OxDbObjectId block;
        auto* const record = new OxDbBlockTableRecord;
        record->setName(name);
        // The temporary closes the table as soon as the record is added. The new record itself
        // stays open until it is closed below.
        EXPECT_EQ(OpenedObject<OxDbSymbolTable>(drawing.blockTableId(), OxDb::kForWrite)->add(record, block),
                  Quarn::eOk);
        record->close();
        return block;
    }
    // Closes the entity after adding it, so callers can pass the result of new directly.
    static void append(OxDbObjectId block, OxDbEntity* entity) {
        OxDbObjectId id;
        EXPECT_EQ(OpenedObject<OxDbBlockTableRecord>(block, OxDb::kForWrite)->appendEntity(id, entity), Quarn::eOk);
        entity->close();
    }
    std::vector<OxGePoint3d> drawnPlaces() {
        OxGiDriver driver(&drawing);
        driver.regen();
        std::vector<OxGePoint3d> places;
        // The first world point of a primitive includes the transforms of all references around
        // it, so for a point entity it is the place where the point appears.
        for (const auto& entry : driver.world.primitives()) places.push_back(entry.worldPoints()[0]);
        return places;
    }

    OxDbDatabase drawing;
};

std::string drawn(OxGiDrawable& drawable) {
    OxGiRecorder sink;
    sink.worldDraw();
    EXPECT_TRUE(sink.drawForAllViewports(drawable));
    return sink.toText();
}

}  // namespace

// Modules may still be loaded when the host ends. Their static listeners are then destroyed after everything that the
// host has created later.
TEST(DrawableEvent, OutlivesItsListeners) {
    struct Listener : OxGiDrawableReactor {
        ~Listener() override {
            // Listens to its own notification: the flag becomes true only if the event object
            // still exists and still knows this listener. The destructor then ends the process at
            // once, and the exit code carries the answer out of it.
            OxGiDrawableEvent::instance()->reactors.notify([&](OxGiDrawableReactor& told) { isThere = &told == this; });
            OxGiDrawableEvent::instance()->removeReactor(this);
            std::_Exit(isThere ? 0 : 1);
        }
        bool isThere = false;
    };
    // This style starts the test program again for the child process and runs just this test
    // there, so the other tests haven't created the event object before the listener.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto endHost = [] {
        // Statics are destroyed in reverse order. The listener is constructed before this function
        // asks for the event object, so an ordinary static event object that is first created here
        // would be gone before the listener's destructor uses it.
        static Listener listener;
        OxGiDrawableEvent::instance()->addReactor(&listener);
        // Status 2 would show that the listener's destructor never ran, as that destructor ends
        // the process with 0 or 1.
        std::exit(2);
    };
    EXPECT_EXIT(endHost(), testing::ExitedWithCode(0), "");
}

TEST(Driver, DrawsOncePerViewportBetweenTheNotifications) {
    struct Listener : OxGiDrawableReactor {
        void beginRegen(OxGiDrawable*, std::uint32_t flags) override { log += "begin" + std::to_string(flags); }
        void endRegen(OxGiDrawable*, std::uint32_t) override { log += " end"; }
        std::string log;
    } listener;
    OxGiDrawableEvent::instance()->addReactor(&listener);
    OxGiDriver driver;
    // Asking for a viewport creates it. They are requested in the order 3, 2 but must be drawn in
    // the order of their numbers, as the log shows.
    driver.viewport(3);
    driver.viewport(2).view.pixelsPerUnit = 4;
    Probe probe;
    probe.onViewport = [&](OxGiViewportDraw& draw) {
        // Viewport 2 is drawn first and sets colour 1, so this also checks that the traits start
        // afresh for viewport 3.
        EXPECT_EQ(draw.subEntityTraits().color(), 256);
        draw.subEntityTraits().setColor(1);
        OxGePoint2d pixels;
        draw.viewport().getNumPixelsInUnitSquare(origin, pixels);
        listener.log += " " + std::to_string(draw.viewport().viewportId()) + ":" + std::to_string(int(pixels.x));
    };
    driver.regen(probe, 7);
    // The listener is a local object, but the event object goes on after this test and would keep
    // a pointer to it.
    OxGiDrawableEvent::instance()->removeReactor(&listener);
    EXPECT_EQ(listener.log, "begin7 2:4 3:1 end");
}

TEST(Recorder, KeepsTransformsTraitsAndAborts) {
    OxGiRecorder sink;
    OxGiWorldGeometry& geometry = sink.worldDraw().geometry();
    // These are the transforms of a warning glyph.
    geometry.pushModelTransform(OxGeMatrix3d().setToTranslation({10, 0, 0}));
    geometry.pushModelTransform(OxGeMatrix3d().setToRotation(std::numbers::pi / 2, OxGeVector3d::kZAxis));
    geometry.pushModelTransform(OxGeMatrix3d().setToScaling(2));
    const OxGePoint3d points[] = {origin, {1, 0, 0}};
    // The primitive functions return true to ask for an abort. The second one, the circle, does so
    // here; outside a drawable the request doesn't carry over to the next call.
    sink.abortAt(2);
    EXPECT_FALSE(geometry.polyline(2, points));
    EXPECT_TRUE(geometry.circle(origin, 0.1234567, OxGeVector3d::kZAxis));
    EXPECT_FALSE(geometry.worldLine(points));
    for (int i = 0; i < 3; ++i) EXPECT_TRUE(geometry.popModelTransform());
    // Three transforms were pushed, so a fourth pop has nothing to remove and reports that.
    EXPECT_FALSE(geometry.popModelTransform());
    EXPECT_EQ(geometry.getModelToWorldTransform(), OxGeMatrix3d::kIdentity);
    EXPECT_FALSE(sink.polylineEye(2, points)) << "no view";
    EXPECT_EQ(sink.toText(),
              "polyline (0, 0, 0) (1, 0, 0)\ncircle (0, 0, 0) 0.123457\nworldLine (0, 0, 0) (1, 0, 0)\n");
    // The transform pushed last is applied first: (1, 0, 0) is scaled to (2, 0, 0), turned to (0,
    // 2, 0) and shifted to (10, 2, 0).
    EXPECT_TRUE(sink.primitives()[0].worldPoints()[1].isEqualTo({10, 2, 0}));
    // worldLine takes world coordinates, so the pushed transforms don't apply to it.
    EXPECT_EQ(sink.primitives()[2].worldPoints()[1], points[1]);
}

TEST(Recorder, NestedDrawablesDontChangeOuterTraits) {
    Probe child, outer;
    child.onWorld = [](OxGiWorldDraw& draw) {
        draw.subEntityTraits().setColor(3);
        draw.geometry().circle(origin, 1, OxGeVector3d::kZAxis);
    };
    Probe perViewport;
    perViewport.onViewport = [](OxGiViewportDraw& draw) { draw.geometry().circle(origin, 2, OxGeVector3d::kZAxis); };
    const auto draw = [&](OxGiGeometry& geometry) {
        geometry.pushModelTransform(OxGeMatrix3d().setToTranslation({5, 0, 0}));
        geometry.draw(&child);
        geometry.draw(&perViewport);
        geometry.popModelTransform();
        geometry.circle(origin, 3, OxGeVector3d::kZAxis);
    };
    // Without onWorld, the whole drawable is drawn for the viewport, so the child's world
    // primitives are recorded there as well. The circles after the child have no colour, because
    // its colour 3 ends with it.
    outer.onViewport = [&](OxGiViewportDraw& d) { draw(d.geometry()); };
    OxGiDriver driver;
    const OxGiRecorder& view = driver.viewport(2);
    driver.regen(outer);
    EXPECT_EQ(view.toText(), "circle (0, 0, 0) 1 color 3\ncircle (0, 0, 0) 2\ncircle (0, 0, 0) 3\n");

    driver.viewport(2).clear();
    // Now the outer drawable is drawn once for the world. The nested drawable that needs a
    // viewport is put off until the viewports are drawn, and it must then still get the transform
    // that was pushed around it, although this has long been popped.
    outer.onWorld = [&](OxGiWorldDraw& d) { draw(d.geometry()); };
    driver.regen(outer);
    EXPECT_EQ(driver.world.toText(), "circle (0, 0, 0) 1 color 3\ncircle (0, 0, 0) 3\n");
    EXPECT_EQ(view.toText(), "circle (0, 0, 0) 2\n");
    EXPECT_EQ(view.primitives()[0].worldPoints()[0], OxGePoint3d(5, 0, 0));
}

TEST(Recorder, AbortAppliesUntilTheOutermostDrawableIsFinished) {
    Probe child, outer;
    std::string log;
    const auto note = [&](bool isAborted) { log += isAborted ? '!' : '.'; };
    child.onWorld = [&](OxGiWorldDraw& draw) {
        for (int i = 0; i < 2; ++i) note(draw.geometry().circle(origin, 1, OxGeVector3d::kZAxis));
    };
    outer.onWorld = [&](OxGiWorldDraw& draw) {
        note(draw.geometry().draw(&child));
        note(draw.geometry().circle(origin, 2, OxGeVector3d::kZAxis));
    };
    OxGiRecorder sink;
    sink.worldDraw();
    sink.abortAt(2);
    sink.drawForAllViewports(outer);
    sink.drawForAllViewports(outer);
    // In the first run, the child's second circle asks for an abort, and so do the return from the
    // child and the next circle: ".!!!". In the second run nothing is aborted, as the request
    // ended with the outermost drawable and counts once.
    EXPECT_EQ(log, ".!!!....");
}

TEST(View, EyeCoordinatesHaveTheirOriginAtTheTarget) {
    OxGiView view;
    view.target = {1, 2, 3};
    view.camera = {11, 2, 3};
    view.up = OxGeVector3d::kZAxis;
    // The point is (1, 1, 2) away from the target. Eye z points to the camera, along world x, eye
    // y is up, along world z, and eye x is world y, which gives (1, 2, 1).
    EXPECT_TRUE((view.getWorldToEyeTransform() * OxGePoint3d(2, 3, 5)).isEqualTo({1, 2, 1}));
    EXPECT_EQ(view.viewDir(), OxGeVector3d::kXAxis);
}

TEST(Overrules, OfDrawablesCallTheNextOneAndThenTheDrawable) {
    struct Coloring : OxGiDrawableOverrule {
        explicit Coloring(std::uint16_t color) : color(color) {}
        bool isApplicable(const OxRxObject*) const override { return true; }
        bool worldDraw(OxGiDrawable* drawable, OxGiWorldDraw* draw) override {
            draw->subEntityTraits().setColor(color);
            draw->geometry().circle(origin, 9, OxGeVector3d::kZAxis);
            // The base implementation passes the call on to the next overrule, and after the last
            // one to the drawable. Without this call, the chain would end here.
            return OxGiDrawableOverrule::worldDraw(drawable, draw);
        }
        const std::uint16_t color;
    } first(1), second(2);
    OxRxOverrule::addOverrule(OxDbLine::desc(), &first);
    // This overrule is added for a base class, so it comes after the one for the line's own class.
    // Its colour is set last, and the line itself is drawn with it.
    OxRxOverrule::addOverrule(OxGiDrawable::desc(), &second);
    OxDbLine line(origin, OxGePoint3d(1, 0, 0));
    EXPECT_EQ(drawn(line),
              "circle (0, 0, 0) 9 color 1\ncircle (0, 0, 0) 9 color 2\n"
              "polyline (0, 0, 0) (1, 0, 0) color 2\n");
    // The overrules are local objects, so they mustn't stay registered when the test ends.
    OxRxOverrule::removeOverrule(OxDbLine::desc(), &first);
    OxRxOverrule::removeOverrule(OxGiDrawable::desc(), &second);
}

TEST(HostEntities, DrawThemselves) {
    constexpr double quarter = std::numbers::pi / 2;
    OxDbLine line(origin, OxGePoint3d(3, 4, 0));
    line.setColorIndex(5);
    EXPECT_EQ(drawn(line), "polyline (0, 0, 0) (3, 4, 0) color 5\n");
    OxDbCircle circle(OxGePoint3d(1, 1, 0), OxGeVector3d::kZAxis, 2);
    EXPECT_EQ(drawn(circle), "circle (1, 1, 0) 2\n");
    OxDbArc arc(origin, OxGeVector3d::kZAxis, 2, 0, quarter);
    // Compares the text up to the covered angle only.
    EXPECT_EQ(drawn(arc).substr(0, 32), "circularArc (0, 0, 0) 2 1.570796");
    OxDbPolyline polyline;
    // A bulge of 1 is a half circle, since tan(180° / 4) = 1. The first vertex is repeated at the
    // end of the output because the polyline is closed.
    polyline.addVertexAt(0, {0, 0}, 1);
    polyline.addVertexAt(1, {2, 0});
    polyline.setClosed(true);
    EXPECT_EQ(drawn(polyline), "pline (0, 0, 0) (2, 0, 0) (0, 0, 0) 1 0 0 0 0 0 1 0 0\n");
    OxDbMText text;
    text.setContents(u"Road");
    text.setRotation(quarter);
    EXPECT_EQ(drawn(text), "text (0, 0, 0) 1 1 0 \"Road\" along (0, 1, 0)\n");
    OxDbAlignedDimension dimension;
    dimension.setXLine2Point({4, 0, 0});
    // Just the distance of this point from the measured line matters: the dimension line runs at y
    // = 2 from x = 0 to x = 4, with the text in its middle.
    dimension.setDimLinePoint({1, 2, 0});
    EXPECT_EQ(drawn(dimension),
              "polyline (0, 0, 0) (0, 2, 0) (4, 2, 0) (4, 0, 0)\n"
              "text (2, 2, 0) 1 1 0 \"4.0000\" along (1, 0, 0)\n");
}

TEST_F(Blocks, AreDrawnWhereTheirReferencesAre) {
    const OxDbObjectId block = add(u"Tree");
    append(block, new OxDbPoint(OxGePoint3d(1, 0, 0)));
    append(block, new OxDbBlockReference(OxGePoint3d(0, 1, 0), block));  // the block contains itself
    append(drawing.modelSpaceId(), new OxDbBlockReference(OxGePoint3d(10, 0, 0), block));
    // The point is drawn at 10 + 1 = 11, and once more through the reference inside the block, one
    // further in y. There the recursion has to stop, or it would never end.
    EXPECT_EQ(drawnPlaces(), (std::vector<OxGePoint3d>{{11, 0, 0}, {11, 1, 0}}));
}

TEST_F(Blocks, CanBeNestedToAnyDepth) {
    OxDbObjectId outer = drawing.modelSpaceId();
    for (int i = 0; i < 20'000; ++i) {
        CString name;
        name.Format(u"Block %d", i);
        const OxDbObjectId block = add(name);
        append(block, new OxDbPoint(OxGePoint3d(0, 0, 0)));
        // Puts a reference to the new block into the previous one and makes the new block the
        // place for the next, so the blocks form a chain below the model space.
        append(std::exchange(outer, block), new OxDbBlockReference(OxGePoint3d(1, 0, 0), block));
    }
    const std::vector<OxGePoint3d> places = drawnPlaces();
    ASSERT_GE(places.size(), 100u);  // the depth is limited, to protect the stack
    // Each reference moves its contents by 1, so the point in "Block 0" is at x = 1 and the one in
    // "Block 99" at x = 100.
    EXPECT_EQ(places[99], OxGePoint3d(100, 0, 0));
}
