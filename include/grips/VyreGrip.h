#pragma once

#include "editor/KivGrip.h"
#include "frame/base/ClassRegistration.h"

// The framework's grip for any entity of the host. Give it a constraint and dimensions (KivGrip.h), and the entity's
// class moves by `subMoveGripPointsAt`. That gets the dragged grip as an `OxRxObject*`, whatever its class:
//
//     const auto* const grip = oxrxCast<VyreGrip>(static_cast<OxRxObject*>(grips[0]));
//
// Users may undo during a drag, so the part of the entity that the grip stood for may be gone.
class VyreGrip : public KivGrip {
    VYRE_DECLARE_CLASS(VyreGrip);
    using KivGrip::KivGrip;
};

// Its glyph doesn't turn with the grip.
class VyreGripFixedGlyph : public VyreGrip {
    VYRE_DECLARE_CLASS(VyreGripFixedGlyph);
    using VyreGrip::VyreGrip;

    void drawGlyph(KivStreamQuarn& context, OxDb::GripDrawType type, double size) override;
};
