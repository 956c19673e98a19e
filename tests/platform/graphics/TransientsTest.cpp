/*
 * Tests drawables that are shown on top of the drawing without being part of it. A Mark registers
 * itself with the shared manager when it is constructed and leaves it when it is destroyed; in
 * between, updateTransient draws it on the current screen. Reading the screen also clears it, so
 * each check sees only what was drawn since the last one.
 */
#include <gtest/gtest.h>

#include "graphics/OxGiDrawable.h"
#include "graphics/OxGiTransientManager.h"

namespace {

// Adds itself to the transient manager in its constructor.
class Mark : public OxGiDrawable {
public:
    Mark() { oxgiGetTransientManager()->addTransient(this, OxGi::kDirectShortTerm, 1, {}); }
    ~Mark() override { oxgiGetTransientManager()->eraseTransient(this, {}); }

protected:
    bool subWorldDraw(OxGiWorldDraw*) override { return false; }
    void subViewportDraw(OxGiViewportDraw* draw) override {
        // The radius is the viewport's number, so the text shows where it was drawn.
        draw->geometry().circle({}, draw->viewport().viewportId(), OxGeVector3d::kZAxis);
    }
};

struct Screen {
    Screen() {
        oxgiGetTransientManager()->screen = &driver;
        for (const std::int16_t number : {2, 3}) driver.viewport(number);
    }
    // The manager outlives this object, so its pointer must be reset before the driver is
    // destroyed.
    ~Screen() { oxgiGetTransientManager()->screen = nullptr; }
    std::string drawn() {
        std::string text;
        for (auto& [number, sink] : driver.viewports) {
            text += sink.toText();
            sink.clear();
        }
        return text;
    }
    OxGiDriver driver;
};

}  // namespace

TEST(Transients, AreDrawnAtEachUpdateInTheRequestedViewports) {
    Screen screen;
    OxGiTransientManager& manager = *oxgiGetTransientManager();
    {
        Mark mark;
        EXPECT_EQ(screen.drawn(), "") << "not yet";
        // An empty list of viewports stands for all of them.
        manager.updateTransient(&mark, {});
        EXPECT_EQ(screen.drawn(), "circle (0, 0, 0) 2\ncircle (0, 0, 0) 3\n");
        manager.updateTransient(&mark, {3});
        EXPECT_EQ(screen.drawn(), "circle (0, 0, 0) 3\n");
        EXPECT_FALSE(manager.addTransient(&mark, OxGi::kDirectShortTerm, 1, {})) << "already added";
        EXPECT_EQ(manager.transients().size(), 1u);
    }
    // The mark's destructor has removed it.
    EXPECT_TRUE(manager.transients().empty());
    OxGiDrawable unknown;
    // Updating a drawable that was never added draws nothing.
    manager.updateTransient(&unknown, {});
    EXPECT_EQ(screen.drawn(), "");
}
