#pragma once

#include "frame/base/ClassRegistration.h"
#include "framework/KivDbEntityWarningData.h"

class KivDbEntity;

// A warning about an entity. It is shown as a sign at a point of the entity. The sign always faces the viewer, even if
// the entity is rotated.
class VyreDbEntityWarningData : public KivDbEntityWarningData {
    VYRE_DECLARE_CLASS(VyreDbEntityWarningData);

    // Creates a warning and adds it to the entity. Returns null if the entity refuses it. `size` is a length in inches,
    // such as `defaultSize` returns. If it is 0, the sign has the same size on screen whatever the zoom.
    static VyreDbEntityWarningData* create(KivDbEntity* entity, const CString& title, const CString& text,
                                           const OxGePoint3d& location, double size, std::int64_t marker,
                                           std::uint32_t kind);
    // Returns a suitable size for warning signs, in inches: a twenty-fifth of the view's height. If `view` isn't a
    // KivView, uses the height of the view from the last call.
    static double defaultSize(const OxRxObject* view);

    using KivDbEntityWarningData::drawGlyph;
    Quarn::ErrorStatus drawGlyph(KivStreamQuarn* stream, const OxDbEntity* entity) const {
        return drawGlyph(stream, entity, 1.0);
    }
    // Fails with `eInvalidInput`, and draws nothing, unless the stream draws a product entity in a viewport.
    Quarn::ErrorStatus drawWarning(KivStreamQuarn* stream, bool needsDrawing) const override;
};
