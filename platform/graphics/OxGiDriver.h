#pragma once

#include <map>

#include "graphics/OxGiRecorder.h"

// Draws drawables in the same steps as the host. `world` records what all viewports show, and `viewports` records what
// is drawn for a single viewport.
class OxGiDriver {
public:
    explicit OxGiDriver(OxDbDatabase* database = nullptr);

    // Returns the viewport with that number, and creates it if it is missing. A new viewport shows the world from
    // above.
    OxGiRecorder& viewport(std::int16_t number, OxDbObjectId objectId = {});

    // Draws a drawable: first for all viewports at once and, if that doesn't draw everything, for each viewport in the
    // order of their numbers. Notifies the reactors of `OxGiDrawableEvent` before and after.
    void regen(OxGiDrawable& drawable, std::uint32_t flags = 0);
    // Draw all entities of a block, or of the drawing's model space.
    void regen(OxDbObjectId block);
    void regen();

    OxGiRecorder world;
    std::map<std::int16_t, OxGiRecorder> viewports;

private:
    void drawInViewports(OxGiDrawable& drawable, const OxGeMatrix3d& transform, const OxGiTraits& traits);
};
