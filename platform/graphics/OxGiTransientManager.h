#pragma once

#include <vector>

#include "graphics/OxGiDriver.h"

namespace OxGi {

enum TransientDrawingMode { kDirectShortTerm = 2 };

}  // namespace OxGi

// Shows drawables, such as previews or marks of running commands, on top of the drawing. They aren't part of it.
//
// The manager doesn't own the drawables. A drawable must be removed before it is deleted. The functions ignore
// drawables that haven't been added.
class OxGiTransientManager {
public:
    // Numbers of viewports. An empty list means all viewports, in all functions of this class.
    using Viewports = std::vector<std::int16_t>;

    // Doesn't draw yet, because drawables may add themselves in their constructor.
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

    // Updates are drawn with this driver. If it is null, nothing is drawn. The manager doesn't own it.
    OxGiDriver* screen = nullptr;

private:
    std::vector<Transient> transients_;
};

// Returns null if a test has hidden transient graphics.
OxGiTransientManager* oxgiGetTransientManager();
void hideTransientGraphics(bool hidden);
