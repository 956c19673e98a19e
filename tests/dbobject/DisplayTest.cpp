// How entities are displayed: display representations, streams and traits, views, warnings.
#include <numbers>

#include "SampleEntity.h"
#include "database/OxDbDictionary.h"
#include "database/OxDbLayout.h"
#include "database/OxDbSymbolTable.h"
#include "dbobject/display/DrawingStreams.h"
#include "dbobject/display/ViewOrientation.h"
#include "dbobject/display/VyreDbDispRep.h"
#include "dbobject/display/VyreDbEntityWarningData.h"
#include "dbobject/display/VyreScaleInfo.h"
#include "dbobject/display/VyreSubEntityTraits.h"
#include "dbobject/display/WorldAsViewport.h"
#include "docmanagement/base/StovraSlots.h"
#include "editor/KivDocument.h"
#include "frame/base/VyreBaseServices.h"
#include "framework/KivDisplayRegistry.h"
#include "framework/KivView.h"
#include "graphics/OxGiDrawableOverrule.h"
#include "graphics/OxGiRecorder.h"
#include "graphics/OxGsView.h"
#include "graphics/OxPlPlotInfo.h"
#include "projects/base/VyreDataShortcutKey.h"
#include "settings/ViewportEditor.h"
#include "settings/tree/VyreDbTreeNode.h"
#include "units/VyreUnitConverter.h"

namespace {

// A pipe that draws a line of length 1.
class ShownPipe : public Pipe {
public:
    // Notes what holds while drawing is under way, because the cache is already switched off again
    // when the test gets control back.
    bool drawTo(KivStreamQuarn& stream) const override {
        readsCache = VyreDbTreeNode::m_bCanUseCache;
        contextFlag = stream.contextFlag();
        return !stream.drawLine({}, {1, 0, 0});
    }
    // These are static so that a test can read them without opening the entity.
    static inline bool readsCache = false;
    static inline int contextFlag = 0;
};

// An item that draws a line at a point. Items with the same `name` are treated as equal.
class Item : public KivGraphicsItem {
public:
    Item(double x, int name) : name_(name) { point = {x, 0, 0}; }
    bool isSameAs(const KivGraphicsItem& other) const override {
        // The cast requires that an entity has no graphics items of another class, which holds in
        // these tests.
        return name_ == static_cast<const Item&>(other).name_;
    }
    Quarn::ErrorStatus draw(KivStreamQuarn& stream, bool) override {
        // The name is also the length of the line in y direction, so the recorded text tells which
        // item was drawn. Name 2 at x = 3 gives (3, 0, 0) (3, 2, 0).
        return stream.drawLine(point, point + OxGeVector3d(0, name_, 0));
    }

private:
    const int name_;
};

class DisplayTest : public EntityTest {
protected:
    // Number 2 leads to a viewport of the drawing, whereas 99, which some tests set, leads to
    // none.
    DisplayTest() { sink.view.number = 2; }
    // Clears the recorder first, so the text holds the output of just this one drawing pass.
    std::string drawn() {
        sink.clear();
        sink.drawForViewport(*OpenedObject<OxDbEntity>(shown));
        return sink.toText();
    }

    OxGiRecorder sink;
    const OxDbObjectId shown = add(new ShownPipe);
};

constexpr char line[] = "polyline (0, 0, 0) (1, 0, 0)\n";

}  // namespace

// --- display representations ---

TEST_F(DisplayTest, DrawsNothingInViewportsWithAnEditor) {
    kivRegisterDisplay(Pipe::desc(), {u"Plan"});
    // The registration outlives the test body, so a destructor withdraws it. This also works if an
    // ASSERT leaves the test early.
    struct Withdrawn {
        ~Withdrawn() { kivUnregisterDisplay(Pipe::desc()); }
    } const withdrawn;
    EXPECT_EQ(drawn(), line) << "the entity draws itself if the drawing has no representations";
    EXPECT_FALSE(ShownPipe::readsCache);

    auto* const plan = new VyreDbDispRep;
    ASSERT_EQ(KivDbDispRep::records(&drawing).add(u"Plan", plan), Quarn::eOk);
    // The record belongs to the drawing after `add`, but it is still open. It has to be closed
    // before drawing can open it.
    plan->close();
    EXPECT_EQ(drawn(), line);
    // The entity is now drawn through the representation, which switches the cache on for the time
    // of drawing and off afterwards.
    EXPECT_TRUE(ShownPipe::readsCache);
    EXPECT_FALSE(VyreDbTreeNode::m_bCanUseCache);
    EXPECT_EQ(ShownPipe::contextFlag, 0);
    // An entity that the filter accepts is drawn with context flag 1 instead of 0. The text of
    // this pass doesn't matter, and the filter is taken away again at once because it isn't tied
    // to this drawing.
    setDispRepEntityFilter([](OxDbEntity*) { return true; });
    drawn();
    setDispRepEntityFilter(nullptr);
    EXPECT_EQ(ShownPipe::contextFlag, 1);

    const OxDbObjectId viewport = SmartObject<OxDbSymbolTable>(drawing.viewportTableId())->records().begin()->id;
    // The view must carry the number of this record, as the number is how drawing gets from the
    // view to the viewport and its editor.
    sink.view.number = OpenedObject<OxDbViewportTableRecord>(viewport)->number();
    ASSERT_EQ(VyreViewportEditorManager::addEditorData(viewport, id), Quarn::eOk);
    EXPECT_EQ(drawn(), "");
    // No viewport has this number, so the editor has no effect and the entity appears again.
    sink.view.number = 99;
    EXPECT_EQ(drawn(), line);
    VyreViewportEditorManager::removeEditorData(viewport);

    const auto again = savedAndRead();
    VyreDbDispRep* read = nullptr;
    OxDbObjectId there;
    // Ids differ between drawings, so the representation is looked up by name in the copy. Opening
    // it there proves that its class has survived saving.
    ASSERT_EQ(KivDbDispRep::records(again.get()).idOf(u"Plan", there), Quarn::eOk);
    ASSERT_EQ(openDispRep(read, there, OxDb::kForRead), Quarn::eOk);
    read->close();
    // This id belongs to an entity. It must be refused instead of being cast to a representation.
    EXPECT_EQ(openDispRep(read, id, OxDb::kForRead), Quarn::eNotThatKindOfClass);
}

TEST_F(DisplayTest, LetsDerivedRepresentationsSkipViewports) {
    struct NotInViewports : VyreDbDispRep {
        // Suppresses drawing wherever the view can be traced to a viewport. The id is null for the
        // view number 99, so the second call below does draw.
        bool isViewportSuppressed(OxDbObjectId viewport, const OxDbEntity*) const override {
            return !viewport.isNull();
        }
    } representation;
    const OpenedObject<ShownPipe> pipe(shown);
    KivStreamOxGi stream(&sink.viewportDraw(), pipe.get());
    EXPECT_FALSE(representation.drawWorld(*pipe, &stream));
    sink.view.number = 99;
    EXPECT_TRUE(representation.drawWorld(*pipe, &stream));
}

// `postDraw` may be called although drawing didn't begin. In this case, it must not switch off the cache of settings,
// because another representation may still be drawing.
TEST_F(DisplayTest, SwitchesTheCacheOffOnlyIfItSwitchedItOn) {
    VyreDbDispRep outer, inner;
    EXPECT_EQ(outer.preDraw(nullptr), Quarn::eOk);
    inner.postDraw(nullptr);
    EXPECT_TRUE(VyreDbTreeNode::m_bCanUseCache);
    outer.postDraw(nullptr);
    EXPECT_FALSE(VyreDbTreeNode::m_bCanUseCache);
}

TEST_F(DisplayTest, HasANameForEachDisplayKind) {
    const char16_t* const names[] = {u"Plan", u"Profile", u"Section", u"Graph", u"Model", u"Layout"};
    CString text;
    for (int kind = 0; kind < 6; ++kind) {
        EXPECT_EQ(VyreDbDispRep::displayKindName(kind, text), Quarn::eOk);
        EXPECT_EQ(text, names[kind]);
    }
    // These are the nearest values outside the range 0 to 5. The text is set even though the call
    // fails, so the name of the last valid kind doesn't remain in it.
    for (const int kind : {-1, 6}) {
        EXPECT_EQ(VyreDbDispRep::displayKindName(kind, text), Quarn::eInvalidInput);
        EXPECT_EQ(text, u"*UNKNOWN*");
    }
}

TEST_F(DisplayTest, DrawsRepeatedItemsOnlyOnce) {
    // Duplicates are removed from the entity while it is drawn, so it must be open for write.
    const OpenedObject<ShownPipe> pipe(shown, OxDb::kForWrite);
    VyreDbDispRep representation;
    KivStreamOxGi stream(&sink.viewportDraw(), pipe.get());
    const auto draw = [&](int begin, int end) {
        sink.clear();
        return representation.findDuplicateGraphics(&stream, nullptr, nullptr, nullptr, begin, end, false);
    };
    // The range isn't checked if there are no items at all. With five items, a range that ends at
    // 6 is refused.
    EXPECT_EQ(draw(0, 5), Quarn::eOk) << "without items";
    // Items 0 to 3 lie at x = 3. Item 4 has a name that occurs there too, but it lies at x = 4 and
    // is therefore no duplicate.
    for (const int name : {1, 1, 2, 1}) pipe->addGraphicsItem(std::make_unique<Item>(3, name));
    pipe->addGraphicsItem(std::make_unique<Item>(4, 1));
    // The end is exclusive and there are 5 items. The ranges are empty, end too late, start too
    // early, and start behind the last item. A refused range must not remove anything.
    for (const auto& [begin, end] : {std::pair{1, 1}, {0, 6}, {-1, 2}, {5, 6}})
        EXPECT_EQ(draw(begin, end), Quarn::eInvalidInput);
    EXPECT_EQ(pipe->graphicsItemCount(), 5);
    // The range holds the items (x 3, name 1), (3, 2), (3, 1) and (4, 1). The third of them
    // repeats the first, so three lines are drawn and one item is deleted.
    EXPECT_EQ(draw(1, 5), Quarn::eOk);
    EXPECT_EQ(sink.toText(),
              "polyline (3, 0, 0) (3, 1, 0)\npolyline (3, 0, 0) (3, 2, 0)\npolyline (4, 0, 0) (4, 1, 0)\n");
    EXPECT_EQ(pipe->graphicsItemCount(), 4) << "the first item is outside the range";
    // Drawing everything also compares item 0 with the rest. It equals the item behind it, so 3 of
    // the 4 items remain.
    EXPECT_EQ(representation.drawGraphics(&stream, nullptr, nullptr, nullptr, false), Quarn::eOk);
    EXPECT_EQ(pipe->graphicsItemCount(), 3);
}

TEST_F(DisplayTest, ShowsTheClassAndTheSourceDrawingInAPlaceholder) {
    const OpenedObject<ShownPipe> pipe(shown, OxDb::kForWrite);
    VyreDataShortcutKey source;
    // Backslashes and braces are control characters in formatted text, so the path must be escaped
    // before it is shown.
    source.sourceDrawing = u"C:\\Plans\\{1}.dwg";
    pipe->setDataReferenceFlags(true, false, false);
    pipe->setDataShortcutKey(source, false);
    KivStreamOxGi stream(&sink.viewportDraw(), pipe.get());
    EXPECT_EQ(drawPlaceholderText(&stream), Quarn::eOk);
    const auto text = sink.primitives().at(0);
    EXPECT_EQ(text.kind, "text");
    EXPECT_EQ(text.numbers[0], 1000);
    // Without the doubling of C++ literals, the text must contain Plans\\\{1\}: two backslashes
    // for the one in the path, and one before each brace.
    EXPECT_NE(text.text.Find(u"Pipe C:\\\\Plans\\\\\\{1\\}.dwg"), -1) << utf8Of(text.text);
}

TEST_F(DisplayTest, UsesASeparateSettingWhilePublishing) {
    const VyreDbDispRep representation;
    VyreDbDispRep::publishes = false;
    EXPECT_TRUE(representation.isDwfPublishActive(nullptr));
    {
        // The publishing command isn't the innermost one here, so it must be found among all
        // running commands and not just at the top.
        const RunningCommandScope publishing(u"3dDwfPublish"), inside(u"REGEN");
        EXPECT_FALSE(representation.isDwfPublishActive(nullptr));
    }
    // The setting is shared by all representations, so it must not stay false for the tests that
    // follow.
    VyreDbDispRep::publishes = true;
}

// --- traits and streams ---

TEST_F(DisplayTest, CopiesTraitsToOtherDrawsAndStreams) {
    OxGiTraits source, target;
    source.setColor(3);
    source.setLineWeight(25);
    source.setSelectionMarker(7);
    source.setPlotStyleName(2, drawing.layerZero());
    VyreSubEntityTraits kept;
    kept.copyTraitsFrom(source);
    kept.applyTraitsTo(target);
    OxDbObjectId style;
    EXPECT_EQ(target.trueColor(), source.trueColor());
    EXPECT_EQ(target.lineWeight(), 25);
    // The marker 7 of the source is left behind, because it identifies a part of the source and
    // not its appearance.
    EXPECT_EQ(target.selectionMarker(), OxGi::kNoMarker);
    EXPECT_EQ(target.getPlotStyleNameId(style), 2);
    EXPECT_EQ(style, drawing.layerZero());
    kept.setDrawFlags(6);
    kept.setSectionable(true);
    EXPECT_EQ(getTraitsFlags(kept), std::pair(6u, 1u));

    OxArray<void*> entities;
    VyreStreamExport exported(nullptr, &entities);
    // The traits travel in both directions: colour 3 goes out to the stream, and colour 5, set
    // there, comes back.
    kept.applyToStream(exported);
    EXPECT_EQ(exported.properties().color(), 3);
    exported.properties().setColor(5);
    kept.setFromStream(exported);
    EXPECT_EQ(kept.color(), 5);
    EXPECT_FALSE(exported.canDrawSolids());
    VyreStreamOxGi through(&sink.viewportDraw(), nullptr);
    EXPECT_EQ(through.hostDraw(), &sink.viewportDraw());
}

TEST_F(DisplayTest, CanWrapAWorldDrawAsAViewportDraw) {
    VyreMsGiViewportDraw draw(sink.worldDraw());
    EXPECT_EQ(draw.deviation(0, {}), 0.5);
    EXPECT_EQ(draw.numberOfIsolines(), 16u);
    const OxGePoint3d corners[] = {{0, 0, 0}, {2, 0, 0}, {2, 1, 0}};
    OxGiViewportGeometry& geometry = draw.geometry();
    // The recorder writes points in model coordinates, so the shift by 10 shows only in what is
    // passed in world coordinates.
    geometry.pushModelTransform(OxGeMatrix3d().setToTranslation({10, 0, 0}));
    geometry.polygon(3, corners);
    // A polygon without corners leaves no entry, and neither does the polyline in eye coordinates
    // below.
    geometry.polygon(0, corners);
    geometry.polypoint(1, corners, nullptr, nullptr);
    geometry.worldLine(corners);
    geometry.polylineEye(3, corners);
    geometry.popModelTransform();
    // The polygon gives an open polyline and a second one that closes it from (2, 1, 0) to (0, 0,
    // 0). The point becomes a line of length 0. The world line from x = 0 to 2 is recorded from
    // -10 to -8, as the shift by 10 has to be undone.
    EXPECT_EQ(sink.toText(),
              "polyline (0, 0, 0) (2, 0, 0) (2, 1, 0)\npolyline (2, 1, 0) (0, 0, 0)\n"
              "polyline (0, 0, 0) (0, 0, 0)\npolyline (-10, 0, 0) (-8, 0, 0)\n");
    EXPECT_EQ(sink.primitives()[3].worldPoints()[0], OxGePoint3d());
    EXPECT_EQ(sink.getModelToWorldTransform(), OxGeMatrix3d());

    sink.clear();
    struct : OxGiDrawableOverrule {
        bool isApplicable(const OxRxObject*) const override { return true; }
    } overrule;
    // The temporary keeps the entity open until the end of the statement, so the pointer from
    // `get` is valid during the call.
    EXPECT_TRUE(drawViewportGraphicsInWorldDraw(overrule, OpenedObject<OxDbEntity>(shown).get(), sink.worldDraw()));
    EXPECT_EQ(sink.toText(), line);
}

// --- views ---

TEST_F(DisplayTest, FindsTheUpDirectionOnScreenAndOnSheets) {
    const KivStreamOxGi stream(&sink.viewportDraw(), OpenedObject<OxDbEntity>(shown).get());
    OxGeVector3d view, up, x;
    const auto look = [&] { getViewVectors(&stream, view, up, x); };
    sink.view.camera = {0, 0, 5};
    look();
    EXPECT_EQ(up, OxGeVector3d::kYAxis);
    EXPECT_EQ(x, OxGeVector3d::kXAxis);
    sink.isPlotting = true;
    // The flag of the recorder doesn't count here, only a plot that is really running.
    EXPECT_FALSE(isPlotting());
    {
        const RunningPlotScope plot({.rotation = 1});
        EXPECT_TRUE(isPlotting());
        look();
        // Rotation 1 is a quarter turn, so up moves from y to x. The screen's x axis is up × view,
        // here x × z = -y.
        EXPECT_EQ(up, OxGeVector3d::kXAxis);
        EXPECT_EQ(x, -OxGeVector3d::kYAxis);
    }
    // Without a running plot the rotation comes from a layout, and that is still 0.
    look();
    EXPECT_EQ(up, OxGeVector3d::kYAxis);
    {
        const OpenedObject<OxDbDictionary> layouts(drawing.layoutDictionaryId());
        OpenedObject<OxDbLayout>(layouts->defaultId(), OxDb::kForWrite)->setPlotRotation(1);
        oxdbLayoutManager()->currentLayout = u"none of these";
        look();
        EXPECT_EQ(up, OxGeVector3d::kXAxis) << "uses the rotation of the first layout";
        // Both the layout name and the rotation are reset, since the checks below expect a view
        // that isn't turned.
        oxdbLayoutManager()->currentLayout = u"Model";
        OpenedObject<OxDbLayout>(layouts->defaultId(), OxDb::kForWrite)->setPlotRotation(0);
    }
    sink.view.camera = {0, -5, 0};
    sink.view.up = OxGeVector3d::kZAxis;
    look();
    EXPECT_EQ(view, -OxGeVector3d::kYAxis);
    EXPECT_EQ(x, OxGeVector3d::kXAxis);
    getViewVectors(&drawing, view, up, x);
    EXPECT_EQ(view, OxGeVector3d::kZAxis) << "default view, because no user interface provides one";
    VyreMsGiViewportDraw world(sink.worldDraw());
    // The camera still looks along y with z as up. A wrapped world draw has no view of its own, so
    // the result must be the axes of a plan view.
    getViewVectors(std::make_unique<KivStreamOxGi>(&world, nullptr).get(), view, up, x);
    EXPECT_EQ(up, OxGeVector3d::kYAxis);
    EXPECT_EQ(x, OxGeVector3d::kXAxis);
}

TEST_F(DisplayTest, ConvertsScalesToUnitsOfTheFramework) {
    const VyreScaleInfo scale(kFoot, kMetre, &drawing);
    EXPECT_EQ(scale.fromUnit, static_cast<std::int32_t>(VyreUnitConverter::toBuiltinUnit(kFoot, kStandardUnits)));
    EXPECT_EQ(scale.drawing, &drawing);
    EXPECT_EQ(VyreScaleInfo(0.5).scale, 0.5);
}

// --- warnings ---

TEST_F(DisplayTest, TurnsWarningSignsTowardsTheViewer) {
    VyreDbEntityWarningData* warning = nullptr;
    {
        const OpenedObject<ShownPipe> pipe(shown, OxDb::kForWrite);
        // Size 0 selects the default of 16 pixels, and 3 is the selection marker. The sign is
        // drawn together with the pipe from now on.
        warning = VyreDbEntityWarningData::create(pipe.get(), u"Pipe", u"Too steep", {5, 0, 0}, 0, 3, 1);
        ASSERT_NE(warning, nullptr);
    }
    EXPECT_EQ(warning->glyphSize.value, 16);
    const struct {
        OxGePoint3d camera;
        double turn;  // rotation of the block that contains the entity
    } views[] = {{{0, 0, 1}, 0}, {{0, 0, 1}, 1}, {{0, -1, 1}, 0}, {{0, -1, 1}, 0.5}};
    // The sign is seen from above and at a slant, each time with and without a turned block. It
    // must face the viewer in all four cases, while its place follows the block.
    for (const auto& [camera, turn] : views) {
        sink.view.camera = camera;
        sink.view.pixelsPerUnit = 8;
        sink.pushModelTransform(OxGeMatrix3d().setToRotation(turn, OxGeVector3d::kZAxis));
        drawn();
        sink.popModelTransform();
        const auto strokes = sink.primitives();
        // The first stroke is the pipe's own line and the other five form the sign, which starts
        // with its base.
        ASSERT_EQ(strokes.size(), 6u);
        const OxGiRecorder::Entry& base = strokes[1];
        // The marker may be recorded with the primitive or set through the traits. Either is good
        // enough.
        EXPECT_EQ(base.marker == 3 || base.traits.selectionMarker() == 3, true);
        const OxGeMatrix3d toEye = sink.view.getWorldToEyeTransform();
        // Lengths and directions are compared in eye coordinates, where x runs across the screen.
        // At 8 pixels per unit, 16 pixels are 2 units.
        const OxGePoint3d left = toEye * base.worldPoints()[0], right = toEye * base.worldPoints()[1];
        EXPECT_EQ(right - left, OxGeVector3d(2, 0, 0)) << "16 pixels across the screen";
        const OxGePoint3d place = OxGePoint3d(5, 0, 0).rotateBy(turn, OxGeVector3d::kZAxis);
        // The base is 2 units wide and its left end lies 1 unit left of the place and 1 below it,
        // so the sign is centred over the place horizontally.
        EXPECT_EQ(left + OxGeVector3d(1, 1, 0), toEye * place);
    }
    KivStreamOxGi nobody(&sink.viewportDraw(), nullptr);
    EXPECT_EQ(warning->drawWarning(&nobody, false), Quarn::eInvalidInput);
    OxArray<void*> pieces;
    EXPECT_EQ(OpenedObject<OxDbEntity>(shown)->explode(pieces), Quarn::eOk);
    EXPECT_EQ(pieces.length(), 1) << "warnings aren't exploded";
    // Exploding creates new objects that aren't in a drawing, so the caller has to delete them.
    for (void* const piece : pieces) delete static_cast<OxDbEntity*>(piece);
}

TEST_F(DisplayTest, CanGiveWarningSignsASizeInTheModel) {
    // This holds only as long as no view has provided a size, because the size is remembered.
    EXPECT_EQ(VyreDbEntityWarningData::defaultSize(nullptr), 0);
    OxGsView graphics;
    graphics.upperRight = {500, 100};
    const KivView view({}, &drawing, &graphics);
    const double inches = VyreDbEntityWarningData::defaultSize(&view);
    EXPECT_NEAR(inches, 4 / 0.0254, 1e-9) << "four metres";
    // Null now gives the size that the view has provided, where it gave 0 before.
    EXPECT_EQ(VyreDbEntityWarningData::defaultSize(nullptr), inches);
    const OpenedObject<ShownPipe> pipe(shown, OxDb::kForWrite);
    const auto* const warning = VyreDbEntityWarningData::create(pipe.get(), u"", u"", {}, inches, 0, 0);
    OxGiView screen;
    screen.pixelsPerUnit = 8;
    // A size in the model doesn't depend on the zoom. About 157.48 inches come back as 4 units and
    // aren't divided by the 8 pixels per unit.
    EXPECT_NEAR(warning->adjustedSize(warning->glyphSize, screen), 4, 1e-9);
    // An erased entity doesn't accept warnings, so the caller gets null and must be prepared for
    // it.
    pipe->erase();
    EXPECT_EQ(VyreDbEntityWarningData::create(pipe.get(), u"", u"", {}, 0, 0, 0), nullptr);
}
