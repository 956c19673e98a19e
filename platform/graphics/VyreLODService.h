#pragma once

#include "runtime/OxRxClass.h"

class OxGiDrawable;
class OxGiViewportDraw;

// What the level-of-detail service knows about a viewport.
struct VyreLODViewportInfo {
    std::uint8_t reserved[2] = {};
    bool use = false;  // whether the two flags below are valid
    bool viewportFlag = false;
    bool dontNotify = false;
};

// Chooses how much detail of complex drawables is shown, and stores the graphics that it has created for them. A
// product module can register a service in the system registry, under the type key of "VyreLODService".
class VyreLODService : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(VyreLODService);

    virtual void updateDrawable(OxGiDrawable* drawable) = 0;
    virtual void eraseDrawable(OxGiDrawable* drawable) = 0;
    // Returns whether it has set anything new in `info`.
    virtual bool fillViewportInfo(OxGiViewportDraw* draw, VyreLODViewportInfo& info) = 0;
    virtual void noteManagerDrawn(OxGiDrawable* manager, OxGiViewportDraw* draw) = 0;
    virtual void releaseManager(OxGiDrawable* manager) = 0;
    // The product calls this once for each drawing, when it creates its own data for the drawing.
    virtual bool isActive() const = 0;
};
