#pragma once

#include "runtime/OxRxClass.h"

class OxGiDrawable;
class OxGiViewportDraw;

// What the level-of-detail service says of a viewport.
struct VyreLODViewportInfo {
    std::uint8_t reserved[2] = {};
    bool use = false;  // the two below count
    bool viewportFlag = false;
    bool dontNotify = false;
};

// Chooses how much of heavy drawables is shown, and keeps the graphics that it has made for them. A product module may
// register one in the system registry, under the type key of "VyreLODService".
class VyreLODService : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(VyreLODService);

    virtual void updateDrawable(OxGiDrawable* drawable) = 0;
    virtual void eraseDrawable(OxGiDrawable* drawable) = 0;
    // Whether it has filled in something new.
    virtual bool fillViewportInfo(OxGiViewportDraw* draw, VyreLODViewportInfo& info) = 0;
    virtual void noteManagerDrawn(OxGiDrawable* manager, OxGiViewportDraw* draw) = 0;
    virtual void releaseManager(OxGiDrawable* manager) = 0;
    // Asked when the data of a drawing are made.
    virtual bool isActive() const = 0;
};
