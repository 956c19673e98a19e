/*
 * Checks grip records from their callbacks to what they draw and edit. A grip object fills a host
 * record with callbacks according to its flags, and the host later works through that record, so
 * the tests mostly call the record or a static handler and look at the effect on the grip. Drawing
 * is checked as text from a recorder. The tests of multi-mode grips add handlers, choose one by
 * its mode number and let it move the end of a line in the drawing.
 */
#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbLine.h"
#include "editor/OxEdGripSession.h"
#include "editor/PopupMenus.h"
#include "grips/GripGlyph.h"
#include "grips/MultiModeGrip.h"
#include "grips/VyreDbGripData.h"
#include "support/DrawingTest.h"
#include "support/PrintText.h"

namespace {

using Grip = VyreDbGripData;

// Returns a string with a letter for each callback that is set in the record.
std::string callbacksOf(const OxDbGripData& record) {
    std::string text;
    // The order of this table fixes the order of the letters, so expected strings such as
    // "ghwvsDEitr" must follow it.
    const std::pair<bool, char> all[] = {
        {record.hotGrip != nullptr, 'g'},          {record.hover != nullptr, 'h'},
        {record.worldDraw != nullptr, 'w'},        {record.viewportDraw != nullptr, 'v'},
        {record.operationStatus != nullptr, 's'},  {record.hoverDimension != nullptr, 'D'},
        {record.hotGripDimension != nullptr, 'E'}, {record.inputPoint != nullptr, 'i'},
        {record.tooltip != nullptr, 't'},          {record.rightClick != nullptr, 'r'}};
    for (const auto& [isThere, letter] : all)
        if (isThere) text += letter;
    return text;
}

// A grip that offers a menu and notes which item was picked. The menu is held by reference and
// belongs to the test, so it must outlive the grip.
class MenuGrip : public VyreDbGripData {
public:
    explicit MenuGrip(PopupMenu& menu) : VyreDbGripData({1, 2, 0}, kRightClick | kToolTip, 0), menu_(menu) {}
    const char16_t* toolTip() override { return u"Here"; }
    void* rtClkMenu(OxDbObjectId, CString& name, void*&) override {
        name = u"Sign";
        return &menu_;
    }
    void rtClkMenuItem(std::uint32_t index) override { picked = index; }
    // Static, so that the test can still read it after the grip has been destroyed.
    static inline std::uint32_t picked = 0;

private:
    PopupMenu& menu_;
};

// Draws one glyph at (5, 5, 2) and returns the recorded calls as text. The view has 10 pixels per
// unit, so the default size of 10 makes the glyph reach 1 unit to each side, from 4 to 6.
std::string drawn(std::uint32_t kind, OxDb::GripDrawType type, const OxGePoint3d& camera = {0, 0, 1}, int size = 10) {
    OxGiRecorder sink;
    sink.view.pixelsPerUnit = 10;
    sink.view.camera = camera;
    const VyreDbGripData2 grip({5, 5, 2}, 0, 0);
    drawGripGlyph(const_cast<VyreDbGripData2&>(grip), kind, &sink.viewportDraw(), type, nullptr, size);
    return sink.toText();
}

int circlePoints(int gripSize) {
    OxArray<OxGePoint3d> points;
    buildGripGlyphCircle(points, gripSize, 1, {});
    return points.length();
}

}  // namespace

TEST(VyreDbGripData, InstallsTheCallbacksOfItsFlags) {
    // Each row has the flags, then the letters for a grip made with a point and for one made
    // without. The two differ in 0x20 and 0x40, whose dimension callbacks change places. Flag 0x4
    // sets both draw callbacks.
    for (const auto& [flags, byPoint, plain] : {std::tuple{0, "", ""},
                                                {0x1, "g", "g"},
                                                {0x4, "wv", "wv"},
                                                {0x20, "E", "D"},
                                                {0x40, "D", "E"},
                                                {0x77F, "ghwvsDEitr", "ghwvsDEitr"}}) {
        Grip point({1, 2, 3}, flags, 0x802), other(flags, 0x802);
        EXPECT_EQ(callbacksOf(point), byPoint) << flags;
        EXPECT_EQ(callbacksOf(other), plain) << flags;
        // A grip made with a point drops 0x800 from its bit flags, so 0x802 becomes 2; a grip
        // without one keeps it.
        EXPECT_EQ(point.gripData()->bitFlags, 2u);
        EXPECT_EQ(other.gripData()->bitFlags, 0x802u);
    }
    // 0x407 sets g, h, w, v and r. A second argument of 0 removes the named callback and leaves
    // the others, and 1 installs it. Once the right-click callback has been removed, the 0x800
    // given here is gone from the bit flags too.
    Grip grip(0x407, 0x800);
    grip.setCallbacks(Grip::kHover, 0);
    EXPECT_EQ(callbacksOf(grip), "gwvr");
    grip.setCallbacks(Grip::kRightClick, 0);
    EXPECT_EQ(grip.gripData()->bitFlags, 0u);
    grip.setCallbacks(Grip::kHoverDimension, 1);
    EXPECT_EQ(callbacksOf(grip), "gwvD");
    EXPECT_EQ(callbacksOf(*VyreDbGripData2(OxGePoint3d(), 0, 0).gripData()), "v");

    // The test doesn't delete this grip itself: it has only the record left, and disposing of that
    // must end the record's life.
    OxDbGripData* const record = (new Grip)->gripData();
    record->dispose(record);
    EXPECT_FALSE(OxDbGripData::alive().contains(record));
}

TEST(VyreDbGripData, IsNotifiedOfThePickedMenuItem) {
    PopupMenu menu;
    auto grip = std::make_unique<MenuGrip>(menu);
    KivGrip foreign;
    void* shown = nullptr;
    CString name;
    OxDbGripData::ItemChosen chosen = nullptr;
    // Passes the records to the handler as the hot grips. Both results are reset first, so a value
    // left from an earlier call can't satisfy a check.
    const auto rightClick = [&](std::initializer_list<OxDbGripData*> records) {
        OxArray<OxDbGripData*> hot;
        for (OxDbGripData* const record : records) hot.append(record);
        shown = nullptr;
        chosen = nullptr;
        EXPECT_EQ(Grip::rightClickHandler(hot, {}, name, shown, chosen), Quarn::eOk);
    };
    rightClick({});
    EXPECT_EQ(shown, nullptr);
    rightClick({foreign.hostRecord()});
    EXPECT_EQ(chosen, nullptr) << "not a grip of ours";
    rightClick({*grip});
    EXPECT_EQ(shown, &menu);
    EXPECT_EQ(name, u"Sign");
    // The callback gets just an index, so the grip to notify is remembered from the right click.
    // It is forgotten after one pick, which is why 5 has no effect, and also when the grip is
    // destroyed before the pick.
    chosen(4);
    EXPECT_EQ(MenuGrip::picked, 4u);
    chosen(5);
    EXPECT_EQ(MenuGrip::picked, 4u) << "the menu is closed";
    rightClick({*grip});
    grip.reset();
    chosen(6);
    EXPECT_EQ(MenuGrip::picked, 4u) << "the grip is gone";
}

TEST(GripGlyph, HasTheSameSizeOnTheScreenAtAnyZoom) {
    const std::string square = "polygon (4, 4, 2) (4, 6, 2) (6, 6, 2) (6, 4, 2)";
    EXPECT_EQ(drawn(7, OxDb::kHotGrip), square + "\n");
    // A warm grip gets an outline in addition to the filled shape. The outline repeats its first
    // point to close itself.
    EXPECT_EQ(drawn(1, OxDb::kWarmGrip),
              square + "\npolyline (4, 4, 2) (4, 6, 2) (6, 6, 2) (6, 4, 2) (4, 4, 2) color 251\n");
    const std::string cross = "polyline (4, 4, 2) (6, 6, 2) color 250\npolyline (4, 6, 2) (6, 4, 2) color 250\n";
    EXPECT_EQ(drawn(0x80000000 | 2, OxDb::kHotGrip), "polygon (5, 4, 2) (4, 5, 2) (5, 6, 2) (6, 5, 2)\n" + cross);
    // With the block bit set as well, the cross is drawn without a filled shape below it.
    EXPECT_EQ(drawn(GripGlyph::kCross | GripGlyph::kBlock, OxDb::kHotGrip), cross);
    EXPECT_EQ(drawn(8, OxDb::kHotGrip), "") << "no block was passed";
    // A size of 0 draws nothing.
    EXPECT_EQ(drawn(6, OxDb::kHotGrip, {0, 0, 1}, 0), "");
    // If the view looks at the XY plane from the side, the glyph faces the viewer.
    EXPECT_EQ(drawn(7, OxDb::kHotGrip, {0, -1, 0}).substr(0, 10), "polygonEye");
    // A camera tilted by 45 degrees still gets the glyph in the XY plane; just the view from the
    // side switches to the other call.
    EXPECT_EQ(drawn(7, OxDb::kHotGrip, {0, -1, 1}).substr(0, 8), "polygon ");
    // The number of segments grows with the size, but sizes 1 and 3 both give 8, and 100,000 gives
    // 128. The array has one point more than there are segments.
    for (const auto& [size, segments] : {std::pair{1, 8}, {3, 8}, {255, 71}, {256, 72}, {100'000, 128}})
        EXPECT_EQ(circlePoints(size), segments + 1) << size;
}

class GripsOfLines : public DrawingTest {};

TEST_F(GripsOfLines, ShowTheirStateByABlock) {
    // Model space serves as the block because a drawing already has that record.
    const OxDbObjectId block = drawing.modelSpaceId();
    VyreTwoStateGripData grip(OxGePoint3d(), 0, 0);
    grip.stateBlocks[0] = block;
    const auto drawnIn = [&](int state) {
        OxGiRecorder sink;
        sink.database = &drawing;
        grip.displayState = state;
        drawTwoStateGripGlyph(*grip.gripData(), 2, &sink.viewportDraw(), {}, OxDb::kHotGrip, nullptr, 5);
        std::string kinds;
        for (const auto& entry : sink.entries) kinds += std::string(entry.kind) + ' ';
        return kinds;
    };
    // State 0 draws the glyph alone. State 1 uses stateBlocks[0], so states count from 1 and the
    // array from 0. State 2 has no block and gets two crossing lines instead.
    EXPECT_EQ(drawnIn(0), "polygon ");
    EXPECT_EQ(drawnIn(1).substr(0, 13), "polygon draw ");
    EXPECT_EQ(drawnIn(2), "polygon polyline polyline ") << "no block for it";
}

namespace {

// A handler that moves the end point of the grip's owner. Both instances in the test report mode
// 3, so they can be told apart by their text but not by that number.
class Stretch : public VyreGripModeHandler {
public:
    explicit Stretch(const char16_t* name) : record_{.mode = 3, .displayText = name} {}
    OxDb::GripOpStatus hotGrip(OxDbObjectId, VyreDbMultiModesGripCol&, int) override { return OxDb::kGripOpDone; }
    // The offset is added to the current end point, so successive calls add up. The line is open
    // for writing just during this call.
    Quarn::ErrorStatus applyDrag(const OxGeVector3d& offset, VyreDbMultiModesGripCol& grip) override {
        const OpenedObject<OxDbLine> line(grip.ownerId(), OxDb::kForWrite);
        return line->setEndPoint(line->endPoint() + offset);
    }
    void activate(VyreDbMultiModesGripCol&) override { ++activated; }
    const OxDbGripMode* modeRecord(std::uint32_t) override { return &record_; }
    static inline int activated = 0;

private:
    const OxDbGripMode record_;
};

}  // namespace

TEST_F(GripsOfLines, LeaveEditingToTheHandlerOfTheirMode) {
    const OxDbObjectId id = add(new OxDbLine({0, 0, 0}, {10, 0, 0}));
    // The temporary that opens the line ends with this statement, so the line is not still open
    // when applyDrag opens it for writing.
    VyreDbMultiModesGripCol grip({10, 0, 0}, *OpenedObject<OxDbLine>(id));
    const VyreMultiModesGripPE protocol;
    OxArray<OxDbGripMode> modes;
    std::uint32_t current = 0;
    // Without handlers, the query succeeds with an empty list, and the hot grip is left to the
    // host.
    EXPECT_TRUE(grip.getGripModes(nullptr, modes, current));
    EXPECT_EQ(modes.length(), 0);
    EXPECT_EQ(grip.hotGrip(id, 0), OxDb::kGripOpNotTaken);
    EXPECT_FALSE(grip.addModeHandler(nullptr));
    for (const char16_t* const name : {u"Stretch", u"Turn"}) grip.addModeHandler(std::make_unique<Stretch>(name));

    EXPECT_TRUE(protocol.getGripModes(nullptr, grip.hostRecord(), modes, current));
    ASSERT_EQ(modes.length(), 2);
    EXPECT_EQ(modes[1].displayText, u"Turn");
    // The mode in the list is 100 plus the handler's index, not the 3 from its own record: the
    // second handler gets 101.
    EXPECT_EQ(modes[1].mode, 101u);
    // With two handlers, 100 and 101 exist. A refused number leaves the current mode alone, so it
    // is still 101 after 99 and 102.
    for (const auto& [mode, isThere] : {std::pair{101u, true}, {99u, false}, {102u, false}})
        EXPECT_EQ(grip.setMode(mode), isThere);
    EXPECT_EQ(protocol.mode(nullptr, grip.hostRecord()), 101u);
    EXPECT_EQ(grip.hotGrip(id, 0), OxDb::kGripOpDone);
    EXPECT_EQ(grip.applyDrag({1, 1, 0}), Quarn::eOk);
    EXPECT_EQ(OpenedObject<OxDbLine>(id)->endPoint(), OxGePoint3d(11, 1, 0));

    KivGrip other;
    // For a grip that isn't of the multi-mode class, the protocol answers with defaults instead of
    // failing.
    EXPECT_EQ(protocol.mode(nullptr, other.hostRecord()), 100u);
    EXPECT_EQ(protocol.modeEx(nullptr, other.hostRecord()).mode, 1u);
    EXPECT_EQ(VyreDbMultiModesGripCol().currentModeHandler(), nullptr);
}
