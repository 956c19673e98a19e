/*
 * Keeps a list of drawables that are shown temporarily, each with the viewports it is meant for,
 * and draws them on request into the recorders of `screen`. Adding only registers a drawable;
 * `updateTransient` draws it. In the lists of viewports, an empty one stands for all of them.
 */
#include "graphics/OxGiTransientManager.h"

#include <algorithm>

static auto findIn(auto& transients, const OxGiDrawable* drawable) {
    return std::ranges::find(transients, drawable, &OxGiTransientManager::Transient::drawable);
}

bool OxGiTransientManager::addTransient(OxGiDrawable* drawable, OxGi::TransientDrawingMode mode, int subDrawingMode,
                                        const Viewports& viewports) {
    // A drawable can be registered once; a second call changes neither its mode nor its viewports.
    if (!drawable || findIn(transients_, drawable) != transients_.end()) return false;
    transients_.push_back({drawable, mode, subDrawingMode, viewports});
    return true;
}

void OxGiTransientManager::updateTransient(OxGiDrawable* drawable, const Viewports& viewports) {
    const auto found = findIn(transients_, drawable);
    if (found == transients_.end() || !screen) return;
    const auto isIn = [](const Viewports& list, std::int16_t number) {
        return list.empty() || std::ranges::find(list, number) != list.end();
    };
    // A copy, because `found` becomes invalid if the drawable erases itself while it is drawn.
    const Viewports shownIn = found->viewports;
    // Otherwise traits left by the previous drawable would apply to this one.
    screen->world.traits = {};
    // Called just to clear the viewport flag of the recorder.
    screen->world.worldDraw();
    if (screen->world.drawForAllViewports(*drawable)) return;
    for (auto& [number, sink] : screen->viewports) {
        // If it is shown in 2 and 3 and the update is for 3 and 4, only 3 is drawn.
        if (!isIn(shownIn, number) || !isIn(viewports, number)) continue;
        sink.traits = {};
        sink.drawForViewport(*drawable);
    }
}

bool OxGiTransientManager::eraseTransient(OxGiDrawable* drawable, const Viewports& viewports) {
    const auto found = findIn(transients_, drawable);
    if (found == transients_.end()) return false;
    if (!viewports.empty())
        std::erase_if(found->viewports,
                      [&](std::int16_t n) { return std::ranges::find(viewports, n) != viewports.end(); });
    // An empty list would mean all viewports, so the drawable must be removed.
    if (viewports.empty() || found->viewports.empty()) transients_.erase(found);
    return true;
}

static bool isHidden = false;

OxGiTransientManager* oxgiGetTransientManager() {
    // Never deleted: if the host ends while modules are still loaded, they remove their drawables later.
    static auto* const only = new OxGiTransientManager;
    // While hidden, callers get null, but the manager keeps its drawables.
    return isHidden ? nullptr : only;
}

void hideTransientGraphics(bool hidden) {
    isHidden = hidden;
}
