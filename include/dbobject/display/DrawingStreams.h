#pragma once

#include "frame/base/ClassRegistration.h"
#include "framework/KivStreams.h"

// The drawing streams that the product's modules derive theirs from. What they answer is what their bases do, but for
// what is said here.

class VyreStreamQuarn : public KivStreamQuarn {
    VYRE_DECLARE_CLASS(VyreStreamQuarn);
    using KivStreamQuarn::KivStreamQuarn;
};

// Draws through the host.
class VyreStreamOxGi : public KivStreamOxGi {
    VYRE_DECLARE_CLASS(VyreStreamOxGi);
    using KivStreamOxGi::KivStreamOxGi;
};

// Collects host entities for other programs: they get solids as faces, and entities whole.
class VyreStreamExport : public KivStreamObjExplode {
    VYRE_DECLARE_CLASS(VyreStreamExport);
    using KivStreamObjExplode::KivStreamObjExplode;

    Quarn::ErrorStatus drawDrawable(OxGiDrawable& drawable) override { return KivStreamQuarn::drawDrawable(drawable); }
    bool canDrawSolids() const override { return false; }
};
