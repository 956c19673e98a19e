#pragma once

#include "editor/KivGrip.h"
#include "frame/base/ClassRegistration.h"

// A grip for any entity. Give the grip a constraint and dimensions (see KivGrip.h). When the grip is dragged, the host
// calls the entity's function `subMoveGripPointsAt`, which the entity's class must override. The function receives the
// grips as `void*`. Convert such a pointer to `OxRxObject*` first, and then to the class of the grip:
//
//     const auto* const grip = oxrxCast<VyreGrip>(static_cast<OxRxObject*>(grips[0]));
//
// The user can undo earlier changes during a drag. So the part of the entity that the grip should move may no longer
// exist when the function is called.
class VyreGrip : public KivGrip {
    VYRE_DECLARE_CLASS(VyreGrip);
    using KivGrip::KivGrip;
};

// A grip whose glyph always has the same orientation, even if a constraint turns the grip.
class VyreGripFixedGlyph : public VyreGrip {
    VYRE_DECLARE_CLASS(VyreGripFixedGlyph);
    using VyreGrip::VyreGrip;

    void drawGlyph(KivStreamQuarn& context, OxDb::GripDrawType type, double size) override;
};
