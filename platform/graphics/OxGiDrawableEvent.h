#pragma once

#include "graphics/OxGiDrawable.h"
#include "runtime/ReactorList.h"

// Hears when the host begins and ends to draw a drawable anew. Drawables within it are not reported by themselves.
class OxGiDrawableReactor {
public:
    virtual ~OxGiDrawableReactor() = default;
    // Flags 0: a standard regeneration.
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
