#pragma once

#include "frame/base/ClassRegistration.h"
#include "framework/KivDbEntityWarningData.h"

class KivDbEntity;

// The product's warnings: the sign stands at a point of the entity, faces the viewer and doesn't turn with the entity.
class VyreDbEntityWarningData : public KivDbEntityWarningData {
    VYRE_DECLARE_CLASS(VyreDbEntityWarningData);

    // A warning that the entity has taken over; null where it refuses. `size`: a length in inches as `defaultSize`
    // answers it; 0 for a sign that is as large on every screen.
    static VyreDbEntityWarningData* create(KivDbEntity* entity, const CString& title, const CString& text,
                                           const OxGePoint3d& location, double size, std::int64_t marker,
                                           std::uint32_t kind);
    // A twenty-fifth of the view's height, in inches. Without a KivView: of the view that was measured last.
    static double defaultSize(const OxRxObject* view);

    using KivDbEntityWarningData::drawGlyph;
    Quarn::ErrorStatus drawGlyph(KivStreamQuarn* stream, const OxDbEntity* entity) const {
        return drawGlyph(stream, entity, 1.0);
    }
    // `eInvalidInput`, and nothing is drawn, for anything but a product entity in a viewport.
    Quarn::ErrorStatus drawWarning(KivStreamQuarn* stream, bool needsDrawing) const override;
};
