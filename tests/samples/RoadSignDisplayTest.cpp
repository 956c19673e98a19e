// How a sign is displayed in different views.
#include "RoadSignDisplay.h"

#include "SampleModule.h"
#include "VyreDbRoadSign.h"
#include "database/OxDbBlockReference.h"
#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbDictionary.h"
#include "database/OxDbLayout.h"
#include "database/OxDbSymbolTable.h"
#include "database/OxDbViewport.h"
#include "dbobject/display/ViewOrientation.h"
#include "dbobject/display/WorldAsViewport.h"
#include "framework/KivObjectLists.h"
#include "framework/KivStreams.h"
#include "graphics/OxGiDriver.h"
#include "graphics/OxGiRecorder.h"
#include "graphics/OxPlPlotInfo.h"
#include "graphics/VyreLODService.h"
#include "runtime/OxRxDictionary.h"
#include "settings/ViewportEditor.h"
#include "settings/ViewportScales.h"

namespace {

// Draws the last sign of the test drawing into a recorder and compares the recorded text, so a
// change in the order or format of the primitives fails these tests, too.
class RoadSignDisplayTest : public DrawingTest {
protected:
    // Runs before the first fixture is constructed, so the module is loaded when the drawing and
    // `id` are initialised.
    static void SetUpTestSuite() { loadRoadSigns(); }

    // The defaults describe a plan view in viewport 2 at one pixel per unit. A rotation of 0 means
    // that nothing is plotted.
    struct View {
        const char* name;
        std::int16_t viewport = 2;
        double pixelsPerUnit = 1;
        OxGePoint3d camera{0, 0, 1};
        int plotRotation = 0;
    };
    // Uses a new recorder for each picture, but the sign keeps its captions from one call to the
    // next. The plot scope has to live until the sign has been drawn.
    std::string drawn(const View& view) {
        OxGiRecorder sink;
        sink.view.number = view.viewport;
        sink.view.pixelsPerUnit = view.pixelsPerUnit;
        sink.view.camera = view.camera;
        sink.isPlotting = view.plotRotation != 0;
        const RunningPlotScope plot({.rotation = view.plotRotation});
        sink.drawForViewport(*OpenedObject<VyreDbRoadSign>(id));
        return sink.toText();
    }

    const OxDbObjectId id = kivObjectsOfClass(&drawing, VyreDbRoadSign::desc()).back();
};

}  // namespace

// The line and the arrow keep their size in pixels. At ten pixels per unit, the width 4 becomes
// 0.4 and the arrow's 4.8 by 16 becomes 0.48 by 1.6, whereas the text keeps its height of 0.25.
TEST_F(RoadSignDisplayTest, DrawsTheSignSuitablyForEachView) {
    // The points are in the sign's own coordinates. The numbers after them are bulges and widths.
    const std::string
        line = "pline (-1.75, 0, 0) (1.75, 0, 0) 0 4 4 0 4 4 color 2\n",
        arrow = "pline (4.8, -16, 0) (0, 0, 0) (-4.8, -16, 0) (4.8, -16, 0) 0 0 0 0 0 0 0 0 0 0 0 0 color 2\n",
        text = "text (310, 4, 0) 0.25 1 0 \"Caution: school\" along ";
    const std::pair<View, std::string> views[] = {
        {{"plan"}, line + arrow + text + "(1, 0, 0) color 2\n"},
        {{"plan, ten times as near", 2, 10},
         "pline (-1.75, 0, 0) (1.75, 0, 0) 0 0.4 0.4 0 0.4 0.4 color 2\n"
         "pline (0.48, -1.6, 0) (0, 0, 0) (-0.48, -1.6, 0) (0.48, -1.6, 0) 0 0 0 0 0 0 0 0 0 0 0 0 color 2\n" +
             text + "(1, 0, 0) color 2\n"},
        {{"from the side: the board", 2, 1, {0, -1, 1}},
         "polyline (-1.75, 0, 0) (1.75, 0, 0) color 2\n"
         "polyline (1.75, 0, 0) (1.75, 0.5, 0) color 2\n"
         "polyline (1.75, 0.5, 0) (-1.75, 0.5, 0) color 2\n"
         "polyline (-1.75, 0.5, 0) (-1.75, 0, 0) color 2\n"
         "text (0, 0.25, 0) 0.25 1 0 \"Caution: school\" along (1, 0, 0)\n"},
        {{"on a sheet that is plotted sideways", 2, 1, {0, 0, 1}, 1}, line + arrow + text + "(0, -1, 0) color 2\n"},
        {{"a second viewport", 3}, line + arrow + text + "(1, 0, 0) color 2\n"},
    };
    for (const auto& [view, picture] : views) EXPECT_EQ(drawn(view), picture) << view.name;

    const OpenedObject<VyreDbRoadSign> sign(id);
    // With false, the container is looked up and not created. Both must therefore remain from the
    // pictures drawn above for viewports 2 and 3, and they must not be shared.
    const auto* const first = sign->captions().getViewportContainer(2, false);
    const auto* const second = sign->captions().getViewportContainer(3, false);
    ASSERT_TRUE(first && second);
    EXPECT_NE(first, second);
}

TEST_F(RoadSignDisplayTest, ShowsTheTextDuringDragsAndInExports) {
    const OpenedObject<VyreDbRoadSign> sign(id);
    OxDbEntity* copy = nullptr;
    ASSERT_EQ(sign->getTransformedCopy(OxGeMatrix3d(), copy), Quarn::eOk);
    // The copy belongs to the caller and isn't in a drawing, so it is deleted here.
    const std::unique_ptr<OxDbEntity> dragged(copy);
    OxGiRecorder sink;
    sink.view.number = 2;
    sink.drawForViewport(*dragged);
    EXPECT_EQ(sink.toText(), drawn({"plan"}));

    // Without this, the text from the previous picture would satisfy the search below.
    sink.clear();
    // An export calls viewportDraw() directly, with an adapter around the object for world
    // drawing.
    VyreMsGiViewportDraw exported(sink.worldDraw());
    sign->viewportDraw(&exported);
    EXPECT_NE(sink.toText().find("Caution: school"), std::string::npos);
}

TEST_F(RoadSignDisplayTest, ShowsBracesInTheTextOfTheBoard) {
    // The temporary closes the sign at the end of the statement, before drawn() opens it for
    // reading. Each brace is expected with a backslash before it.
    OpenedObject<VyreDbRoadSign>(id, OxDb::kForWrite)->setString(kSignText, u"Exit {A}");
    EXPECT_NE(drawn({"from the side", 2, 1, {0, -1, 1}}).find(R"("Exit \{A\}")"), std::string::npos);
}

// An attached drawing has viewports and layouts of its own, but they don't matter here.
TEST_F(RoadSignDisplayTest, FollowsTheViewportsOfTheDrawingToWhichASignIsAttached) {
    OxDbObjectId block, window, viewportId;
    // The drawing is attached to itself, so the same sign can be found in both databases and must
    // behave alike in both.
    ASSERT_EQ(drawing.saveAs(u"C:\\site.dwg"), Quarn::eOk);
    ASSERT_EQ(drawing.attachXref(u"C:\\site.dwg", u"Site", block), Quarn::eOk);
    OxDbDatabase* const attached = OpenedObject<OxDbBlockTableRecord>(block)->xrefDatabase();
    ASSERT_EQ(findViewportRecordByNumber(&drawing, 2, window), Quarn::eOk);
    auto* const viewport = new OxDbViewport;
    // A metre has 1000 mm and is shown by 0.25 mm of paper, so the factor expected below is 1000 /
    // 0.25 = 4000.
    viewport->setCustomScale(0.25);
    ASSERT_EQ(
        OpenedObject<OxDbBlockTableRecord>(drawing.paperSpaceId(), OxDb::kForWrite)->appendEntity(viewportId, viewport),
        Quarn::eOk);
    viewport->close();
    OxDbObjectId layout;
    ASSERT_EQ(
        OpenedObject<OxDbDictionary>(drawing.layoutDictionaryId())->getAt(oxdbLayoutManager()->currentLayout, layout),
        Quarn::eOk);
    OpenedObject<OxDbLayout>(layout, OxDb::kForWrite)->setPlotRotation(1);

    for (OxDbDatabase* const owner : {&drawing, attached}) {
        SCOPED_TRACE(owner == attached ? "attached" : "the drawing's own");
        const OpenedObject<VyreDbRoadSign> sign(in(*owner, id));
        OxGiRecorder sink;
        sink.view.number = 2;
        // While the editor's data is registered for the viewport, the sign draws nothing there. It
        // is removed before the other checks.
        ASSERT_EQ(VyreViewportEditorManager::addEditorData(window, id), Quarn::eOk);
        sink.drawForViewport(*sign);
        EXPECT_EQ(sink.toText(), "") << "an editor uses this viewport";
        VyreViewportEditorManager::removeEditorData(window);

        // Switches to the layout, whose viewport has the scale set above. The mode is restored
        // below, so that the second pass starts like the first.
        drawing.setTilemode(false);
        sink.view.objectId = viewportId;
        const KivStreamOxGi stream(&sink.viewportDraw(), sign.get());
        double scale = 0;
        EXPECT_EQ(getDrawingScaleFactor(scale, owner, &stream), Quarn::eOk);
        EXPECT_EQ(scale, 4000) << "a quarter of a millimetre of paper shows a metre";
        drawing.setTilemode(true);

        // The stream was made from this recorder, so it sees the change although it already
        // exists.
        sink.isPlotting = true;
        OxGeVector3d view, up, x;
        getViewVectors(&stream, view, up, x);
        EXPECT_EQ(up, OxGeVector3d::kXAxis) << "the layout is plotted sideways";
    }

    // A caption in the attached drawing has a container for a viewport of the other drawing. It
    // must disappear when that viewport is erased.
    const OpenedObject<VyreDbRoadSign> sign(in(*attached, id));
    OxGiRecorder sink;
    sink.view.number = 2;
    sink.drawForViewport(*sign);
    EXPECT_TRUE(sign->captions().getViewportContainer(2, false));
    OpenedObject<OxDbViewportTableRecord>(window, OxDb::kForWrite)->erase();
    EXPECT_FALSE(sign->captions().getViewportContainer(2, false));
}

// The host notifies an entity before it is drawn, but not if the entity is in a block.
TEST_F(RoadSignDisplayTest, NotifiesTheServiceWhenASignInABlockHasChanged) {
    // Enters itself in the system registry for as long as it exists and records which drawables it
    // is notified of. The destructor must remove the entry, which would otherwise point to a
    // destroyed local object.
    struct Service : VyreLODService {
        Service() { oxrxSysRegistry()->atPut(oxrxTypeKey(u"VyreLODService"), this); }
        ~Service() override { oxrxSysRegistry()->remove(oxrxTypeKey(u"VyreLODService")); }
        void updateDrawable(OxGiDrawable* drawable) override { updated.push_back(drawable); }
        void eraseDrawable(OxGiDrawable*) override {}
        bool fillViewportInfo(OxGiViewportDraw*, VyreLODViewportInfo& info) override { return info.use = true; }
        void noteManagerDrawn(OxGiDrawable*, OxGiViewportDraw*) override {}
        void releaseManager(OxGiDrawable*) override {}
        bool isActive() const override { return true; }
        std::vector<OxGiDrawable*> updated;
    } service;
    OxDbObjectId block, inBlock;
    ASSERT_EQ(addNewRecord<OxDbBlockTableRecord>(drawing.blockTableId(), u"Gate", block), Quarn::eOk);
    auto* const sign = new VyreDbRoadSign(u"In", RoadSignKind::Warning, {});
    ASSERT_EQ(OpenedObject<OxDbBlockTableRecord>(block, OxDb::kForWrite)->appendEntity(inBlock, sign), Quarn::eOk);
    // The sign now belongs to the block. The pointer is used again below to reach its captions.
    sign->close();
    OxGiDriver driver(&drawing);
    driver.viewport(2);
    // Regenerates a new reference to the block and returns the notifications of this pass alone,
    // because the list is cleared first.
    const auto updated = [&] {
        service.updated.clear();
        OxDbBlockReference gate({}, block);
        driver.regen(gate);
        return service.updated;
    };
    // The first pass may notify the service of new captions. Its result is ignored, so that the
    // next one can show that an unchanged sign causes no notification.
    updated();
    EXPECT_TRUE(updated().empty()) << "nothing has changed";
    // Separates the change of the text from the creation of the sign, so that undo() takes back
    // the text alone.
    undoMark(&drawing);
    OpenedObject<VyreDbRoadSign>(inBlock, OxDb::kForWrite)->setString(kSignText, u"Out");
    OxGiDrawable* const shown = sign->captions().getViewportContainer(2, false);
    // The child comes before its container for viewport 2. The same two pointers are expected
    // after the undo, so the objects must be updated and not replaced.
    const std::vector<OxGiDrawable*> caption{sign->captions().getChild(0, false, false, false, false), shown};
    EXPECT_EQ(updated(), caption);
    ASSERT_TRUE(undo(&drawing));
    EXPECT_EQ(updated(), caption);

    driver.viewport(2).view.up = OxGeVector3d::kXAxis;
    EXPECT_TRUE(std::ranges::count(updated(), shown)) << "the viewport shows the text in another direction";
}
