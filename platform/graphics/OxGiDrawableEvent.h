#pragma once

#include "graphics/OxGiDrawable.h"
#include "runtime/ReactorList.h"

// Is notified when the host begins and ends to draw a drawable again. There are no extra notifications for drawables
// that are nested in it.
class OxGiDrawableReactor {
public:
    virtual ~OxGiDrawableReactor() = default;
    // `flags` is 0 for a standard regeneration.
    virtual void beginRegen(OxGiDrawable*, std::uint32_t /*flags*/) {}
    virtual void endRegen(OxGiDrawable*, std::uint32_t /*flags*/) {}
};

class OxGiDrawableEvent {
public:
    static OxGiDrawableEvent* instance();

    void addReactor(OxGiDrawableReactor* reactor) { reactors.add(reactor); }
    void removeReactor(OxGiDrawableReactor* reactor) { reactors.remove(reactor); }

    ReactorList<OxGiDrawableReactor> reactors;
};
