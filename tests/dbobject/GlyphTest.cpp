// The shapes and sizes of glyphs, and the objects that show glyphs on the screen.
#include <numbers>

#include "dbobject/display/TransientGlyphs.h"
#include "dbobject/display/WideLines.h"
#include "geometry/OxGeCircArc3d.h"
#include "graphics/OxGiTransientManager.h"
#include "support/DrawingTest.h"

namespace {

const OxGePoint3d here(10, 0, 0);
const OxGeVector3d east = OxGeVector3d::kXAxis;

// Draws a glyph with 8 pixels per unit, so that a glyph of size 1 is 1 unit large. Returns what was drawn as text.
std::string drawn(const VyreGlyph& glyph, double pixelsPerUnit = 8) {
    // Each call gets a recorder of its own, so the text holds the primitives of this one glyph and
    // nothing from earlier drawing.
    OxGiRecorder sink;
    sink.view.pixelsPerUnit = pixelsPerUnit;
    glyph.drawWithTraits(&sink.viewportDraw());
    // The glyph must leave the true colour of the traits at its default, or its colour would carry
    // over to whatever is drawn next.
    EXPECT_EQ(sink.traits.trueColor(), OxGiTraits().trueColor());
    std::string text;
    for (const auto& entry : sink.primitives()) {
        text += entry.kind;
        for (const OxGePoint3d& p : entry.points) {
            char point[64];
            // The added 1e-9 turns rounding noise such as -1e-17 into a plain 1e-09, so that a
            // zero coordinate gives the same text whatever its sign. Four significant digits are
            // printed: 10.7071 becomes 10.71, while 0.7071 keeps all its digits.
            std::snprintf(point, sizeof point, " %.4g,%.4g", p.x + 1e-9, p.y + 1e-9);
            text += point;
        }
        // The radius is cut to five characters, not rounded: 0.750000 becomes 0.750.
        if (entry.kind == "circle") text += " r" + std::to_string(entry.numbers[0]).substr(0, 5);
        text += '\n';
    }
    return text;
}

// Returns the base class pointer, so that one table can hold glyphs of different classes. The
// argument types are deduced, so a bare {} can't be passed.
template <class Glyph, class... Argument>
std::unique_ptr<VyreGlyph> make(const Argument&... arguments) {
    return std::make_unique<Glyph>(arguments...);
}

class GlyphTest : public DrawingTest {};

}  // namespace

// The expected points follow from the place (10, 0) and size 1. The corners of the triangle lie at
// 0, 120 and 240 degrees on a circle of radius 1, so the second one is at 10 + cos 120° = 9.5 and
// sin 120° = 0.866. Closed outlines repeat their first point. A line glyph runs to its end and
// back, which gives three points even if it has no length.
TEST_F(GlyphTest, DrawsTheShapeOfEachGlyph) {
    const OxGePoint2d place(10, 0);
    const OxGeVector2d along(1, 0);
    // For arrows, the third argument chooses the shape and the fourth what lies at the place: 0
    // the middle, 1 the tip, 2 the tail end. A head is 2 units long and 1.2 wide, and a tail adds
    // 2 more units. So the arrow with a tail and 0 reaches from 8 to 12, and the block with 2 from
    // 10 to 14. An unknown shape, or a direction along the z axis, draws nothing.
    const struct {
        const char* name;
        std::unique_ptr<VyreGlyph> glyph;
        std::string picture;
    } cases[] = {
        {"triangle", make<VyreTriangleGlyph>(here, east), "pline 11,0 9.5,0.866 9.5,-0.866 11,0\n"},
        {"square", make<VyreSquareGlyph>(here, east),
         "pline 10.71,0.7071 9.293,0.7071 9.293,-0.7071 10.71,-0.7071 10.71,0.7071\n"},
        {"diamond", make<VyreDiamondGlyph>(here, east, 0.5), "pline 11,1e-09 10,0.5 9,1e-09 10,-0.5 11,1e-09\n"},
        {"cross", make<VyreXGlyph>(here, east), "pline 10.71,0.7071 9.293,-0.7071\npline 9.293,0.7071 10.71,-0.7071\n"},
        {"circle", make<VyreCircleGlyph>(here, east), "circle 10,1e-09 r0.750\n"},
        {"line", make<VyreLineGlyph>(here, OxGePoint3d(13, 4, 0)), "pline 10,1e-09 13,4 10,1e-09\n"},
        {"line without length", make<VyreLineGlyph>(here, east), "pline 10,1e-09 10,1e-09 10,1e-09\n"},
        {"arc", make<VyreArcGlyph>(here, OxGePoint3d(11, 1, 0), OxGePoint3d(12, 0, 0)),
         "circularArc 10,1e-09 11,1 12,1e-09\n"},
        {"open arrow", make<VyreArrowGlyph>(here, east, 0u, 1u), "pline 8,-0.6 10,1e-09 8,0.6\n"},
        {"with a tail", make<VyreArrowGlyph>(here, east, 1u, 0u), "pline 10,-0.6 12,1e-09 8,1e-09 12,1e-09 10,0.6\n"},
        {"closed", make<VyreArrowGlyph>(here, east, 2u, 2u), "pline 10,-0.6 12,1e-09 10,0.6 10,-0.6\n"},
        {"closed, with a tail", make<VyreArrowGlyph>(here, east, 3u, 2u),
         "pline 12,-0.6 14,1e-09 12,0.6 12,1e-09 10,1e-09 12,1e-09 12,-0.6\n"},
        {"block", make<VyreArrowGlyph>(here, east, 4u, 2u),
         "pline 12,-0.6 14,1e-09 12,0.6 12,0.3 10,0.3 10,-0.3 12,-0.3 12,-0.6\n"},
        {"unknown kind", make<VyreArrowGlyph>(here, east, 5u, 2u), ""},
        {"upwards", make<VyreArrowGlyph>(here, OxGeVector3d::kZAxis, 4u, 2u), ""},
        {"elevation point", make<VyreFeatureLineElevGlyph>(place, along), "circle 10,1e-09 r2.437\n"},
        {"bend", make<VyreFeatureLinePiGlyph>(place, along),
         "pline 13.25,1e-09 8.375,2.815 8.375,-2.815 13.25,1e-09\n"},
        {"grade", make<VyreFeatureLineGradeGlyph>(place, along, 1u), "pline 8,-0.6 10,1e-09 8,0.6 8,-0.6\n"},
    };
    // Applied to both texts, since the table itself writes zero as 1e-09 in most rows and as 0 in
    // others.
    const auto withoutRoundingError = [](std::string text) {
        // The loop ends because the replacement doesn't contain the text that is searched for.
        // "11,1e-09" becomes "11,0".
        for (std::size_t at; (at = text.find("1e-09")) != std::string::npos;) text.replace(at, 5, "0");
        return text;
    };
    for (const auto& [name, glyph, picture] : cases)
        EXPECT_EQ(withoutRoundingError(drawn(*glyph)), withoutRoundingError(picture)) << name;
}

TEST_F(GlyphTest, KeepsTheSizeOnTheScreenWhateverTheZoom) {
    VyreArrowGlyph arrow(here, east, ArrowShape::kBlock, ArrowShape::kTip);
    OxGiRecorder sink;
    const auto length = [&](double pixelsPerUnit) {
        // The zoom changes between calls on the same arrow, so a length that was remembered from
        // an earlier view would be wrong here.
        sink.view.pixelsPerUnit = pixelsPerUnit;
        return arrow.arrowLength(&sink.viewportDraw());
    };
    // The block arrow is 32 pixels long, and the length in units is 32 divided by the pixels per
    // unit: 32 / 10 = 3.2. With 0 pixels per unit there is no division by zero, and the result is
    // that of 1 pixel per unit.
    EXPECT_DOUBLE_EQ(length(1), 32);
    EXPECT_DOUBLE_EQ(length(10), 3.2);
    EXPECT_DOUBLE_EQ(length(0), 32) << "a viewport without a size";
    // The maximum is in drawing units and caps the result: 32 becomes 1.
    arrow.setMaximumLength(1);
    EXPECT_DOUBLE_EQ(length(1), 1);
    // Sizes of zero or less are ignored, so the size stays at its initial 1.
    for (const double size : {0.0, -1.0}) arrow.setSize(size);
    EXPECT_EQ(arrow.size(), 1);
}

TEST_F(GlyphTest, ChoosesTheColourByTheState) {
    // A direction without length is replaced by the y axis.
    VyreSquareGlyph glyph(here, {});
    EXPECT_EQ(glyph.direction(), OxGeVector3d::kYAxis);
    const std::uint16_t colors[] = {7, 1, 9, 0};
    // States 0 to 2 give the colour indexes 7, 1 and 9, and state 3 gives 0. The glyph is still in
    // state 3 when its entity colour is read after the loop.
    for (std::uint32_t state = 0; state < 4; ++state) {
        glyph.setColorState(state);
        EXPECT_EQ(glyph.color(), colors[state]);
    }
    EXPECT_EQ(glyph.entityColor(), OxCmEntityColor(0, 0, 0));
    glyph.setLineWeight(30);
    OxGiRecorder sink;
    // Two pixels per unit make a pixel half a unit large. Line weight 30 counts as 2 pixels, so
    // the line is 2 * 0.5 = 1 unit wide.
    sink.view.pixelsPerUnit = 2;
    glyph.drawWithTraits(&sink.viewportDraw());
    const auto line = sink.primitives().front();
    EXPECT_EQ(line.traits.lineWeight(), 30);
    EXPECT_EQ(line.traits.lineTypeId(), drawing.continuousLinetype());
    EXPECT_EQ(line.numbers[1], 1) << "line weight 30 at half a unit per pixel";
    glyph.hide();
    // A hidden glyph can still be asked to draw, but it gives no primitives.
    EXPECT_EQ(drawn(glyph), "");
}

TEST_F(GlyphTest, CanTransformGlyphs) {
    const OxGeMatrix3d quarter = OxGeMatrix3d().setToRotation(std::numbers::pi / 2, OxGeVector3d::kZAxis);
    VyreSquareGlyph square(here, east);
    VyreArrowGlyph arrow(here, east, 0, 0);
    // Both glyphs are used through their common base class, so the same checks run on each
    // override of transformBy.
    for (VyrePointGlyph* const glyph : std::initializer_list<VyrePointGlyph*>{&square, &arrow}) {
        // A mirroring matrix is refused and must leave the position alone. That is checked before
        // the rotation, which then takes (10, 0, 0) to (0, 10, 0).
        EXPECT_EQ(glyph->transformBy(OxGeMatrix3d().setToScaling(-1, 1, 1)), Quarn::eNotApplicable);
        EXPECT_EQ(glyph->position(), here);
        EXPECT_EQ(glyph->transformBy(quarter), Quarn::eOk);
        EXPECT_EQ(glyph->position(), OxGePoint3d(0, 10, 0));
    }
    // The square moves with the rotation but keeps its direction, while the arrow also turns from
    // x to y.
    EXPECT_EQ(square.direction(), east);
    EXPECT_EQ(arrow.direction(), OxGeVector3d::kYAxis);
}

TEST_F(GlyphTest, DrawsLinesAsWideAsTheirLineWeight) {
    OxGiRecorder sink;
    sink.traits.setLineWeight(30);
    OxGiViewportDraw* const draw = &sink.viewportDraw();
    // Without a viewport, one unit per pixel is assumed.
    EXPECT_EQ(vyreUnitsPerPixel(nullptr, here), 1);
    const OxGePoint3d points[] = {{0, 0, 0}, {5, 0, 0}};
    // The last argument is the number of units per pixel. Line weight 30 counts as 2 pixels, so a
    // value of 2 gives the width 4, and 0.5 gives 1 for the circle and the arcs. A value of 0
    // doesn't make the line vanish: its width is 1.
    drawWidePolyline(draw, 2, points, 0);
    drawWidePolyline(draw, 2, points, 2);
    vyreDrawWideCircle(draw, {0, 0}, 5, 0.5);
    const OxGeCircArc2d none({0, 0}, 5, 1, 1, {1, 0}, false), clockwise({0, 0}, 5, 0, 1, {1, 0}, true);
    vyreDrawWideArc(draw, &none, 0.5);
    vyreDrawWideArc(draw, &clockwise, 0.5);
    // The first arc lies in the xy plane. The second is a circle whose normal is the x axis, so it
    // stands upright and adds no primitive.
    const OxGeCircArc3d curve({}, OxGeVector3d::kZAxis, east, 5, 0, 1), standing({}, east, 5);
    vyreDrawWideArcFromCurve(draw, &curve, 0.5);
    vyreDrawWideArcFromCurve(draw, &standing, 0.5);
    const auto lines = sink.primitives();
    std::vector<double> widths, bulges;
    for (const auto& line : lines) {
        bulges.push_back(line.numbers[0]);
        widths.push_back(line.numbers[1]);
    }
    EXPECT_EQ(widths, (std::vector<double>{1, 4, 1, 1, 1, 1}));
    ASSERT_EQ(bulges.size(), 6u);
    // A bulge is the tangent of a quarter of the arc's angle. Both arcs span 1 radian, which gives
    // tan(0.25) = 0.2553, negative for the clockwise one.
    EXPECT_NEAR(bulges[4], -std::tan(0.25), 1e-12);
    EXPECT_NEAR(bulges[5], std::tan(0.25), 1e-12);
}

// --- transient glyphs ---

namespace {

// Connects a simulated screen to the global transient manager for the duration of one test. The
// destructor expects that the test has removed its transients, and it disconnects the screen
// before that member is destroyed.
class TransientGlyphTest : public GlyphTest {
protected:
    TransientGlyphTest() { oxgiGetTransientManager()->screen = &screen; }
    ~TransientGlyphTest() override {
        EXPECT_TRUE(oxgiGetTransientManager()->transients().empty());
        oxgiGetTransientManager()->screen = nullptr;
    }

    // Returns how many glyphs have been drawn since the last call.
    std::size_t drawnNow() {
        // Clearing the recorder makes each call count from zero. A circle glyph is drawn as one
        // primitive, so for Dot objects the number of primitives is the number of glyphs drawn.
        const std::size_t count = sink.primitives().size();
        sink.clear();
        return count;
    }

    // Counts how many objects of this class exist.
    struct Dot : VyreCircleGlyph {
        Dot() : VyreCircleGlyph(here, east) { ++alive; }
        ~Dot() override { --alive; }
        // Shared by the tests, so a Dot that leaks in one of them also makes the counts wrong in
        // the next.
        static inline int alive = 0;
    };

    OxGiDriver screen;
    // Refers into the screen, which must therefore be declared first.
    OxGiRecorder& sink = screen.viewport(2);
};

std::string visible(const VyreTransientGlyphList& list) {
    std::string text;
    for (std::uint32_t i = 0; i < list.count(); ++i) text += list.glyphAt(i)->isVisible() ? '1' : '0';
    return text;
}

}  // namespace

TEST_F(TransientGlyphTest, DrawsAGlyphWhenItIsShownOrUpdated) {
    {
        // The wrapper owns the glyph and deletes it at the end of this block. Creating it draws
        // nothing yet.
        VyreTransientGlyph mark(new Dot);
        EXPECT_EQ(drawnNow(), 0u);
        mark.update();
        EXPECT_EQ(drawnNow(), 1u);
        mark.hide();
        EXPECT_EQ(drawnNow(), 0u);
        mark.show();
        EXPECT_EQ(drawnNow(), 1u);
        mark.setLine({1, 2, 3}, {4, 6, 3});
        EXPECT_EQ(mark.position(), here) << "only line glyphs can be set by two points";
    }
    EXPECT_EQ(Dot::alive, 0);

    // The second wrapper has no glyph. Its setters and show() do nothing, and its getters return
    // defaults such as the origin and size 0.
    VyreTransientGlyph line(new VyreLineGlyph(here, east)), none;
    line.setLine({1, 2, 3}, {4, 6, 3});
    EXPECT_EQ(line.position(), OxGePoint3d(1, 2, 3));
    // From (1, 2, 3) to (4, 6, 3) is the vector (3, 4, 0). Its length is 5 and its unit direction
    // (0.6, 0.8, 0).
    EXPECT_EQ(line.direction(), OxGeVector3d(0.6, 0.8, 0));
    EXPECT_EQ(static_cast<VyreLineGlyph*>(line.glyph())->length(), 5);
    line.setBaseColor(OxCmEntityColor(1, 2, 3));
    EXPECT_EQ(line.entityColor(), OxCmEntityColor(1, 2, 3));
    none.setPosition(here);
    none.show();
    EXPECT_EQ(none.position(), OxGePoint3d());
    EXPECT_EQ(none.size(), 0);
    EXPECT_EQ(none.lineWeight(), OxDb::kLineWeightDefault);
    EXPECT_EQ(none.entityColor(), OxCmEntityColor(0, 0, 0));
}

TEST_F(TransientGlyphTest, WorksWithoutTransientGraphics) {
    // Stays on until the wrapper is destroyed, so the glyph must be deleted even though it could
    // not be shown.
    hideTransientGraphics(true);
    {
        VyreTransientGlyph mark(new Dot);
        mark.show();
    }
    hideTransientGraphics(false);
    EXPECT_EQ(Dot::alive, 0);
}

TEST_F(TransientGlyphTest, CanOutliveTheDrawing) {
    const auto other = std::make_unique<VyreTransientGlyph>(new Dot);
    // The new document becomes the current one, so the next glyph belongs to it, while the first
    // glyph was made before it existed.
    OxDbDatabase* const gone = host().newDocument();
    VyreTransientGlyph mark(new Dot);
    EXPECT_EQ(mark.getDatabase(), gone);
    host().closeDocument(gone);
    // The drawing of this glyph is closed by now, and the glyph is still drawn once.
    mark.update();
    EXPECT_EQ(drawnNow(), 1u);
}

TEST_F(TransientGlyphTest, CanShowAndHidePartsOfAList) {
    VyreTransientGlyphList list;
    for (int i = 0; i < 5; ++i) list.add(new Dot);
    // The steps build on each other. The last argument of showAt and hideAt tells whether the
    // other glyphs get the opposite state: showAt(4, true) turns "01100" into "00001". With false,
    // the others keep their state. A range that ends past the list is cut, as in hideRange(3, 9,
    // false) on five glyphs.
    const struct {
        void (*change)(VyreTransientGlyphList&);
        std::string then;
    } steps[] = {{[](auto& l) { l.hideAll(); }, "00000"},
                 {[](auto& l) { l.showRange(1, 2, false); }, "01100"},
                 {[](auto& l) { l.showAt(4, true); }, "00001"},
                 {[](auto& l) { l.hideAt(0, true); }, "01111"},
                 {[](auto& l) { l.hideRange(3, 9, false); }, "01100"},
                 {[](auto& l) { l.showAll(); }, "11111"}};
    for (const auto& [change, then] : steps) {
        change(list);
        EXPECT_EQ(visible(list), then);
        // After a change, each visible glyph is drawn once, including those whose state didn't
        // change.
        EXPECT_EQ(drawnNow(), static_cast<std::size_t>(std::ranges::count(then, '1')));
    }
    list.setSizeRange(1, 2, 3);
    // Zero is no valid size and is ignored, so glyph 2 keeps the 3 from the range and glyph 3 its
    // initial 1.
    list.setSizeAll(0);
    list.transformAll(OxGeMatrix3d().setToTranslation(east));
    EXPECT_EQ(list.glyphAt(2)->size(), 3);
    EXPECT_EQ(list.glyphAt(3)->size(), 1);
    EXPECT_EQ(static_cast<Dot*>(list.glyphAt(0))->position(), here + east);
    // Changing sizes and positions draws nothing until the next update.
    EXPECT_EQ(drawnNow(), 0u);
}

TEST_F(TransientGlyphTest, StoresEachGlyphOnlyOnceInAList) {
    {
        VyreTransientGlyphList list;
        Dot* const first = new Dot;
        Dot* const second = new Dot;
        // The second attempt to add the first glyph is ignored, as is the null pointer below. With
        // the insertion at index 1, that makes three glyphs: first, a new one, second.
        for (Dot* const glyph : {first, second, first}) list.add(glyph);
        list.add(nullptr);
        list.insertAt(1, new Dot);
        EXPECT_EQ(list.count(), 3u);

        EXPECT_EQ(list.first(), first);
        list.update();
        EXPECT_EQ(list.next(), list.glyphAt(1)) << "drawing doesn't move the cursor of the list";

        // Lives on the stack, so the list must not delete it when it is asked to remove or replace
        // it.
        Dot stranger;
        list.remove(&stranger);
        EXPECT_EQ(list.replaceGlyph(&stranger, second), 0u);
        // The last valid index is 2, so nothing is removed.
        list.removeAt(3);
        EXPECT_EQ(list.count(), 3u);
        EXPECT_EQ(list.replaceGlyphAt(0, first), 1u) << "the glyph already is in the list";
        EXPECT_EQ(list.glyphAt(0), first);
        // Deletes the glyph that was at index 0, so the pointer named first must not be used from
        // here on. Replacing by null then removes the new glyph as well, which leaves two.
        EXPECT_EQ(list.replaceGlyphAt(0, new Dot), 1u);
        EXPECT_EQ(list.replaceGlyphAt(0, nullptr), 1u);
        EXPECT_EQ(list.replaceGlyphAt(7, nullptr), 0u);
        EXPECT_EQ(list.count(), 2u);
        EXPECT_EQ(Dot::alive, 3) << "including the glyph that was never in the list";
        list.removeAt(0);
        EXPECT_EQ(list.glyphAt(0), second);
    }
    EXPECT_EQ(Dot::alive, 0);
}
