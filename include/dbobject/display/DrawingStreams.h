#pragma once

#include "frame/base/ClassRegistration.h"
#include "framework/KivStreams.h"

// Entities draw themselves into a stream (framework/KivStreams.h). Product modules derive their streams from the
// classes below. Unless a comment says otherwise, each class behaves like its base class.

class VyreStreamQuarn : public KivStreamQuarn {
    VYRE_DECLARE_CLASS(VyreStreamQuarn);
    using KivStreamQuarn::KivStreamQuarn;
};

// Passes all graphics to the host.
class VyreStreamOxGi : public KivStreamOxGi {
    VYRE_DECLARE_CLASS(VyreStreamOxGi);
    using KivStreamOxGi::KivStreamOxGi;
};

// Converts graphics to entities of the host, for use by other programs. Solids become faces. Entities that are drawn as
// a whole are copied and not exploded.
class VyreStreamExport : public KivStreamObjExplode {
    VYRE_DECLARE_CLASS(VyreStreamExport);
    using KivStreamObjExplode::KivStreamObjExplode;

    Quarn::ErrorStatus drawDrawable(OxGiDrawable& drawable) override { return KivStreamQuarn::drawDrawable(drawable); }
    bool canDrawSolids() const override { return false; }
};
