/*
 * Tests what becomes of an entity that draws itself into a stream: primitives in the viewports of
 * a driver, or new host entities in a list when it is exploded. A class can be registered with the
 * names of display representations; those that the drawing has then take over the drawing, and
 * without any the entity draws itself. The list of an explosion holds plain pointers, and the
 * tests take ownership of the entities added to it. The registration and Plan's refusal outlive a
 * test, so the test that changes them restores them.
 */
#include <gtest/gtest.h>

#include <numbers>

#include "database/OxDb2dPolyline.h"
#include "database/OxDbArc.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbLine.h"
#include "database/OxDbPolyline.h"
#include "framework/KivDbDispRep.h"
#include "framework/KivDbEntity.h"
#include "framework/KivDisplayRegistry.h"
#include "framework/KivExplode.h"
#include "geometry/OxGeCircArc3d.h"
#include "graphics/OxGiDriver.h"
#include "runtime/HostRuntime.h"

namespace {

constexpr double half = std::numbers::pi;

// A piece of road: a line and a bend.
class Stretch : public KivDbEntity {
public:
    OXRX_DECLARE_MEMBERS(Stretch);
    bool drawTo(KivStreamQuarn& stream) const override {
        stream.properties().setColor(4);
        stream.drawLine({0, 0, 0}, {10, 0, 0});
        const OxGeVector3d down = -OxGeVector3d::kYAxis;
        // Angles are measured from the reference direction, so the bend starts below its centre at
        // (10, 0, 0), where the line ends, passes (11, 1, 0) and ends at (10, 2, 0).
        stream.drawCurve(OxGeCircArc3d({10, 1, 0}, OxGeVector3d::kZAxis, down, 1, 0, half));
        return true;
    }
};
OXRX_DEFINE_MEMBERS(Stretch)

// Changes the context flag while it draws, as the product's display representations do.
class Plan : public KivDbDispRep {
public:
    OXRX_DECLARE_MEMBERS(Plan);
    Quarn::ErrorStatus preDraw(KivStreamQuarn* context) override {
        log += "pre ";
        context->setContextFlag(1);
        // The flag is already changed when this refuses, so postDraw has to be called after a
        // refusal too, to set it back.
        return refusal;
    }
    void postDraw(KivStreamQuarn* context) override {
        log += "post ";
        context->setContextFlag(0);
    }
    // The record belongs to the drawing; static members let the test read the log and choose the
    // result without opening it.
    static inline std::string log;
    static inline Quarn::ErrorStatus refusal = Quarn::eOk;
};
OXRX_DEFINE_MEMBERS(Plan)

const HostClasses classes{{u"Stretch", u"KivDbEntity", oxrxCreate<Stretch>, u"STRETCH"},
                          {u"Plan", u"KivDbDispRep", oxrxCreate<Plan>, u"PLAN"}};

class Streams : public testing::Test {
protected:
    OxDbObjectId add(OxDbObject* object) {
        OxDbObjectId id;
        EXPECT_EQ(drawing.addOxDbObject(id, object), Quarn::eOk);
        object->close();
        return id;
    }
    OxDbDatabase drawing;
};

const char* const shown =
    "polyline (0, 0, 0) (10, 0, 0) color 4\n"
    "circularArc (10, 1, 0) 1 3.141593 along (0, -1, 0) color 4\n";

}  // namespace

TEST_F(Streams, AnEntityIsDrawnByItsRepresentationsInEachViewport) {
    OxGiDriver driver(&drawing);
    const OxGiRecorder& view = driver.viewport(2);
    OxDbObject* const stretch = ObjectStore::objectOf(add(new Stretch));
    driver.regen(*stretch);
    // This entity is drawn separately for each viewport, so the recorder of the world stays empty.
    EXPECT_EQ(driver.world.toText(), "");
    EXPECT_EQ(view.toText(), shown) << "by itself";

    // Registering names isn't enough: the drawing has no record for either of them yet, so the
    // entity goes on drawing itself.
    kivRegisterDisplay(Stretch::desc(), {u"Plan", u"Missing"});
    driver.viewport(2).clear();
    driver.regen(*stretch);
    EXPECT_EQ(view.toText(), shown) << "still by itself: the drawing has no such representation";
    driver.viewport(2).clear();
    auto* plan = new Plan;
    // From here on, the drawing has one of the two representations. The missing one is passed
    // over, and the entity must still appear just once.
    ASSERT_EQ(KivDbDispRep::records(&drawing).add(u"Plan", plan), Quarn::eOk);
    plan->close();
    driver.regen(*stretch);
    EXPECT_EQ(view.toText(), shown);
    // The view isn't cleared before this regeneration, so the unchanged text shows that a refused
    // representation draws nothing, and that the entity doesn't step in for it.
    Plan::refusal = Quarn::eNotHandled;
    driver.regen(*stretch);
    Plan::refusal = Quarn::eOk;
    EXPECT_EQ(view.toText(), shown);
    // The second pair comes from the refused drawing: postDraw follows preDraw even then.
    EXPECT_EQ(Plan::log, "pre post pre post ");
    // The registration belongs to the class, not to this drawing, so it would still apply in later
    // tests.
    kivUnregisterDisplay(Stretch::desc());
    EXPECT_EQ(openObjectCount(&drawing), 0);
}

TEST_F(Streams, ExplodingAppendsHostEntitiesToTheList) {
    OxArray<void*> entities;
    OxDbLine present;
    // The list isn't empty at the start. Exploding has to leave this entity at index 0 and add its
    // own after it.
    entities.append(&present);
    const OpenedObject<Stretch> stretch(add(new Stretch));
    KivExplodeRequest request(entities);
    // Without a source there is nothing to explode. The length of 3 further down shows that this
    // attempt has added nothing.
    EXPECT_EQ(request.run(), Quarn::eNullEntityPointer);
    request.setSource(stretch.get());
    request.setTransform(OxGeMatrix3d().setToTranslation({0, 5, 0}));
    ASSERT_EQ(request.run(), Quarn::eOk);
    ASSERT_EQ(entities.length(), 3);
    // The pieces belong to no drawing, so the caller must delete them. Index 0 is skipped, as it
    // is a local object.
    const std::unique_ptr<OxDbLine> line(static_cast<OxDbLine*>(entities[1]));
    const std::unique_ptr<OxDbArc> arc(static_cast<OxDbArc*>(entities[2]));
    // The transform is already part of the coordinates: the line's end moves from (10, 0, 0) to
    // (10, 5, 0) and the centre of the bend from (10, 1, 0) to (10, 6, 0).
    EXPECT_EQ(line->endPoint(), OxGePoint3d(10, 5, 0));
    EXPECT_EQ(line->colorIndex(), 4);
    EXPECT_EQ(arc->center(), OxGePoint3d(10, 6, 0));
    OxGePoint3d start;
    arc->getStartPoint(start);
    EXPECT_TRUE(start.isEqualTo({10, 5, 0}));

    EXPECT_NE(KivExplodeContext::of(&drawing), nullptr);
    EXPECT_EQ(KivExplodeContext::of(nullptr), nullptr);
}

// Exploding also works for drawables that only draw through the host.
TEST_F(Streams, ExplodingADrawableKeepsItsShapes) {
    struct Shapes : OxGiDrawable {
        bool subWorldDraw(OxGiWorldDraw* draw) override {
            OxGiWorldGeometry& g = draw->geometry();
            const OxGePoint3d points[] = {{0, 0, 0}, {4, 0, 0}, {4, 3, 0}};
            g.pushModelTransform(OxGeMatrix3d().setToTranslation({1, 0, 0}));
            g.polyline(3, points);
            g.circle(points[0], 2, OxGeVector3d::kZAxis);
            // Three points, all at distance 1 from (0, 0, 0), so this is a half circle. After the
            // shift its centre is (1, 0, 0).
            g.circularArc({1, 0, 0}, {0, 1, 0}, {-1, 0, 0});
            g.text(points[1], OxGeVector3d::kZAxis, OxGeVector3d::kYAxis, 2, 1, 0, u"Road");
            g.popModelTransform();
            return true;
        }
    } shapes;
    OxArray<void*> entities;
    KivStreamObjExplode stream(nullptr, &entities);
    ASSERT_EQ(stream.drawDrawable(shapes), Quarn::eOk);
    std::string again;
    for (void* entity : entities) {
        const std::unique_ptr<OxDbEntity> piece(static_cast<OxDbEntity*>(entity));
        OxGiRecorder sink;
        // Draws each piece again by itself. The text shows points before any transform, so the
        // expected values are shifted by 1 only if the shift went into the entities.
        sink.drawForAllViewports(*piece);
        again += sink.toText();
    }
    EXPECT_EQ(again,
              "polyline (1, 0, 0) (5, 0, 0) (5, 3, 0)\ncircle (1, 0, 0) 2\n"
              "circularArc (1, 0, 0) 1 3.141593 along (1, 0, 0)\ntext (5, 0, 0) 2 1 0 \"Road\" along (0, 1, 0)\n");
}

TEST_F(Streams, ExplodingAppliesTheTransform) {
    struct Shapes : OxGiDrawable {
        bool subWorldDraw(OxGiWorldDraw* draw) override {
            OxDbPolyline triangle;
            for (const OxGePoint2d point : {OxGePoint2d(0, 0), {4, 0}, {4, 3}})
                triangle.addVertexAt(triangle.numVerts(), point);
            triangle.setClosed(true);
            draw->geometry().pushModelTransform(OxGeMatrix3d().setToScaling(2, 1, 1));
            draw->geometry().pline(triangle, 0, 0);
            // Set after the polyline has been drawn, so it applies to the circle alone and must be
            // passed on to the entity made from it.
            draw->subEntityTraits().setPlotStyleName(1, {});
            draw->geometry().circle({1, 0, 0}, 1, OxGeVector3d::kZAxis);
            draw->geometry().popModelTransform();
            return true;
        }
    } shapes;
    OxArray<void*> entities;
    KivStreamObjExplode stream(nullptr, &entities);
    ASSERT_EQ(stream.drawDrawable(shapes), Quarn::eOk);
    ASSERT_EQ(entities.length(), 2);
    const std::unique_ptr<OxDbEntity> first(static_cast<OxDbEntity*>(entities[0]));
    const std::unique_ptr<OxDbEntity> second(static_cast<OxDbEntity*>(entities[1]));
    const auto* const triangle = dynamic_cast<OxDbPolyline*>(first.get());
    ASSERT_TRUE(triangle);
    EXPECT_TRUE(triangle->isClosed());
    EXPECT_EQ(triangle->numVerts(), 3u);
    // The scaled circle is an ellipse, so it becomes a polyline.
    const auto* const ellipse = dynamic_cast<OxDb3dPolyline*>(second.get());
    ASSERT_TRUE(ellipse);
    EXPECT_EQ(ellipse->plotStyleNameType(), 1);
    OxArray<OxGePoint3d> points;
    // Scaling by 2 along x makes the circle reach from x = 0 to x = 4. The line at y = 0.01 avoids
    // the outermost points, where a vertex would belong to two segments, and still cuts nearly the
    // full width. The tolerance leaves room for the straight segments.
    ellipse->intersectWith(std::make_unique<OxDbLine>(OxGePoint3d(-9, 0.01, 0), OxGePoint3d(9, 0.01, 0)).get(),
                           OxDb::kAsTheyAre, points);
    ASSERT_EQ(points.length(), 2);
    EXPECT_NEAR(std::abs(points[0].x - points[1].x), 4, 0.01);
}
