#pragma once

#include "editor/KivGrip.h"
#include "frame/base/ClassRegistration.h"

// A grip for any entity. Give the grip a constraint and dimensions (see KivGrip.h), and override the entity's
// `subMoveGripPointsAt`, which is called when the grip is dragged. It receives the grip as an `OxRxObject*`, whatever
// the grip's class is:
//
//     const auto* const grip = oxrxCast<VyreGrip>(static_cast<OxRxObject*>(grips[0]));
//
// The user can undo during a drag. After that, the part of the entity that the grip belongs to may no longer exist.
class VyreGrip : public KivGrip {
    VYRE_DECLARE_CLASS(VyreGrip);
    using KivGrip::KivGrip;
};

// A grip whose glyph keeps its orientation when the grip turns.
class VyreGripFixedGlyph : public VyreGrip {
    VYRE_DECLARE_CLASS(VyreGripFixedGlyph);
    using VyreGrip::VyreGrip;

    void drawGlyph(KivStreamQuarn& context, OxDb::GripDrawType type, double size) override;
};
