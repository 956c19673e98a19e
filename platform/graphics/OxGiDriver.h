#pragma once

#include <map>

#include "graphics/OxGiRecorder.h"

// Draws drawables as the host does, into a sink for what all viewports show and one for each viewport.
class OxGiDriver {
public:
    explicit OxGiDriver(OxDbDatabase* database = nullptr);

    // The viewport of a number; a new one looks down on the world.
    OxGiRecorder& viewport(std::int16_t number, OxDbObjectId objectId = {});

    // Between the notices of `OxGiDrawableEvent`: a world draw; when that isn't all, a draw for each viewport in the
    // order of their numbers.
    void regen(OxGiDrawable& drawable, std::uint32_t flags = 0);
    // All entities of a block, or of the drawing's model space.
    void regen(OxDbObjectId block);
    void regen();

    OxGiRecorder world;
    std::map<std::int16_t, OxGiRecorder> viewports;

private:
    void drawInViewports(OxGiDrawable& drawable, const OxGeMatrix3d& transform, const OxGiTraits& traits);
};
