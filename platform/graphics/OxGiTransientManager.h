#pragma once

#include <vector>

#include "graphics/OxGiDriver.h"

namespace OxGi {

enum TransientDrawingMode { kDirectShortTerm = 2 };

}  // namespace OxGi

// Shows drawables over a drawing that aren't part of it: previews, and marks of running commands.
//
// It owns nothing. Whoever adds a drawable takes it out before it dies. One that isn't there is ignored.
class OxGiTransientManager {
public:
    // Numbers of viewports; an empty list means all of them, here and below.
    using Viewports = std::vector<std::int16_t>;

    // Draws nothing yet: drawables may add themselves while they are being made.
    bool addTransient(OxGiDrawable* drawable, OxGi::TransientDrawingMode mode, int subDrawingMode,
                      const Viewports& viewports);
    void updateTransient(OxGiDrawable* drawable, const Viewports& viewports);
    bool eraseTransient(OxGiDrawable* drawable, const Viewports& viewports);

    struct Transient {
        OxGiDrawable* drawable;
        OxGi::TransientDrawingMode mode;
        int subDrawingMode;
        Viewports viewports;
    };
    const std::vector<Transient>& transients() const { return transients_; }

    // Where updates are drawn; nowhere without one. It isn't owned.
    OxGiDriver* screen = nullptr;

private:
    std::vector<Transient> transients_;
};

// Null where the host shows no transients, which tests make happen.
OxGiTransientManager* oxgiGetTransientManager();
void hideTransientGraphics(bool hidden);
