#pragma once

#include "frame/base/ClassRegistration.h"
#include "framework/KivStreams.h"

// The streams (framework/KivStreams.h) that the product's modules derive their own streams from. They behave like their
// base classes, except for what is said here.

class VyreStreamQuarn : public KivStreamQuarn {
    VYRE_DECLARE_CLASS(VyreStreamQuarn);
    using KivStreamQuarn::KivStreamQuarn;
};

// Draws through the host.
class VyreStreamOxGi : public KivStreamOxGi {
    VYRE_DECLARE_CLASS(VyreStreamOxGi);
    using KivStreamOxGi::KivStreamOxGi;
};

// Collects host entities for other programs. Solids are collected as faces, and entities aren't broken up.
class VyreStreamExport : public KivStreamObjExplode {
    VYRE_DECLARE_CLASS(VyreStreamExport);
    using KivStreamObjExplode::KivStreamObjExplode;

    Quarn::ErrorStatus drawDrawable(OxGiDrawable& drawable) override { return KivStreamQuarn::drawDrawable(drawable); }
    bool canDrawSolids() const override { return false; }
};
