#pragma once

#include <memory>

#include "geometry/OxGePoint3d.h"
#include "graphics/OxCmColor.h"
#include "runtime/OxRxClass.h"

class KivStreamQuarn;
class OxDbDatabase;
class OxDbEntity;
class OxGiViewport;

// The text of a warning.
struct KivWarningMessage {
    CString title;
    CString text;
};

// Size of a warning sign: either in pixels, so that it doesn't depend on the zoom, or in drawing units.
struct KivGlyphSize {
    enum Unit { kPixels, kDrawingUnits };
    double value;
    Unit unit;
};

// A warning about a problem with an entity, shown as a small sign at a point of the entity. The entity owns its
// warnings (`KivDbEntity::addWarning`). They aren't filed.
class KivDbEntityWarningData : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(KivDbEntityWarningData);

    const KivWarningMessage* message() const { return message_.get(); }
    void setMessage(std::unique_ptr<KivWarningMessage> message) { message_ = std::move(message); }

    // In the entity's own coordinates.
    OxGePoint3d location;
    // The selection marker of the part that the warning is about, or -1.
    std::int64_t marker = -1;
    std::uint32_t kind = 0;
    OxCmColor color;
    KivGlyphSize glyphSize{16, KivGlyphSize::kPixels};
    // Null if the entity is in no drawing.
    OxDbDatabase* database = nullptr;

    // Returns the size in drawing units. Pixels are converted for the zoom of the viewport at the sign.
    double adjustedSize(const KivGlyphSize& size, const OxGiViewport& viewport) const;
    // Draws a triangle with an exclamation mark. It is `scale` high, and centred on the origin of the stream's current
    // coordinate system.
    virtual Quarn::ErrorStatus drawGlyph(KivStreamQuarn* stream, const OxDbEntity* entity, double scale) const;
    // Draws the sign at its location, in the stream's viewport. If `needsDrawing` is set, this fails for an entity that
    // is in no drawing.
    virtual Quarn::ErrorStatus drawWarning(KivStreamQuarn* stream, bool needsDrawing) const;

private:
    std::unique_ptr<KivWarningMessage> message_;
};
