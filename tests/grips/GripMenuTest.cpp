/*
 * Checks shape numbers kept beside grip points, a context menu for hot grips and a guard that
 * turns hover highlighting off. The shape test lets a session ask a line for its grips and reads
 * the recorded drawing. The menu test puts the user's pick into a shared menu object before it
 * calls track(). The guard test compares the codes a view has received.
 */
#include "database/OxDbDatabase.h"
#include "database/OxDbLine.h"
#include "editor/OxEdGripSession.h"
#include "framework/KivView.h"
#include "grips/CustomGlyphSet.h"
#include "grips/HotGripMenu.h"
#include "machine/Machine.h"
#include "resources/KivResMgr.h"
#include "runtime/HostRuntime.h"
#include "support/DrawingTest.h"

namespace {

// A line that passes plain grip points to the host. The grips at its end also have shape numbers, one of which is
// unknown.
class Marked : public OxDbLine {
public:
    OXRX_DECLARE_MEMBERS(Marked);
    static inline VyreGripSet grips;

protected:
    using OxDbLine::subGetGripPoints;
    // The set is static so that the test can query it after the session has called this method.
    // Without the clear, a second call would add the same three grips again.
    Quarn::ErrorStatus subGetGripPoints(OxArray<OxGePoint3d>& points) const override {
        grips.clear();
        grips.addGrip(startPoint(), 1, 10);
        grips.addGrip(endPoint(), 2, 20, 7);  // an unknown shape
        grips.addGrip(endPoint(), 3, 30, VyreGripSet::kTriangle);
        return grips.buildGripPoints(points);
    }
};
OXRX_DEFINE_MEMBERS(Marked)

class GripShapes : public DrawingTest {};

}  // namespace

TEST_F(GripShapes, AreDrawnForTheFirstPoints) {
    newOxRxClass(u"Marked", u"OxDbLine");
    oxrxBuildClassHierarchy();
    auto* const line = new Marked;
    line->setEndPoint({10, 0, 0});
    const OxDbObjectId id = add(line);
    OxGiRecorder sink;
    sink.view.pixelsPerUnit = 5;
    OxEdGripSession session(sink);
    ASSERT_EQ(session.open(id), Quarn::eOk);
    EXPECT_EQ(session.count(), 3);
    EXPECT_EQ(sink.entries[0].points.size(), 3u) << "the triangle moves up";
    EXPECT_EQ(sink.entries[1].points.size(), 4u);
    std::uint32_t first = 0, second = 0;
    // Tags are looked up by the position after the reordering: index 2 has the first tag 1, which
    // was added with the start point. Index 9 is past the three grips and still gives that grip's
    // second tag, 10.
    Marked::grips.getGripTags(2, first, second);
    EXPECT_EQ(first, 1u);
    Marked::grips.getGripTags(9, first, second);
    EXPECT_EQ(second, 10u);
    EXPECT_EQ(VyreGripSet::circleGlyph().points.length(), 16);
}

TEST(VyreHotGripContextMenu, ReturnsThePickedCommand) {
    const ModuleHandle host = Machine::current().modules.host().handle;
    const CString module = u"VyrevBase130";
    KivResMgr::setText(module, 60001, u"Flip");
    KivResMgr::setText(module, 60002, u"Turn");
    const ModuleHandle resources = Machine::current().modules.add({.path = u"C:\\VyrevBase130.dll"});
    static constexpr VyreMenuItem more[] = {{.textId = 60002, .command = 2}, {}};
    static constexpr VyreMenuItem items[] = {{.textId = 60001, .command = 1},
                                             {.textId = VyreMenuItem::separator},
                                             {.textId = 60009, .command = 9},  // has no text
                                             {.textId = 60002, .submenu = more},
                                             {}};
    PopupMenus& menus = popupMenus();
    const VyreHotGripContextMenu menu(resources, items);
    EXPECT_EQ(menu.track(), 0u);
    menus.pickedText = u"Turn";
    EXPECT_EQ(menu.track(), 2u);
    menus.pickedText = {};
    // A pick of the item that has no text yields 0, not its command.
    menus.pickedCommand = 9;
    EXPECT_EQ(menu.track(), 0u);
    EXPECT_EQ(menus.windows.size(), 1u) << "for all menus";
    EXPECT_EQ(menus.owners.back(), menus.windows.begin()->first);
    menus.hasCursor = false;
    // While hasCursor is false, track() returns 0 even for a valid pick; the same pick returns 1
    // afterwards.
    menus.pickedCommand = 1;
    EXPECT_EQ(menu.track(), 0u);
    menus.hasCursor = true;
    EXPECT_EQ(menu.track(), 1u);
    EXPECT_EQ(VyreHotGripContextMenu(host, nullptr).track(), 0u);
    menus.pickedCommand = 0;
}

TEST(VyreDisableHoverHighlight, TurnsHighlightingOffDuringItsLifetime) {
    using Codes = std::vector<std::uint32_t>;
    OxGsView view;
    const KivView framework({}, nullptr, &view);
    const OxRxObject other;
    { const VyreDisableHoverHighlight off(&view); }
    { const VyreDisableHoverHighlight off(&framework); }
    { const VyreDisableHoverHighlight off(&other); }
    // The view got one pair of codes directly and one through the framework view. The guard on an
    // unrelated object added none.
    EXPECT_EQ(view.highlightController().codes, (Codes{0x80000001, 0x80000002, 0x80000001, 0x80000002}));
}
