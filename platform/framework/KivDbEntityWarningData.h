#pragma once

#include <memory>

#include "geometry/OxGePoint3d.h"
#include "graphics/OxCmColor.h"
#include "runtime/OxRxClass.h"

class KivStreamQuarn;
class OxDbDatabase;
class OxDbEntity;
class OxGiViewport;

// What a warning says.
struct KivWarningMessage {
    CString title;
    CString text;
};

// How large a sign is: the same on every screen, or the same in the model.
struct KivGlyphSize {
    enum Unit { kPixels, kDrawingUnits };
    double value;
    Unit unit;
};

// Something wrong with an entity that people should see: a small sign at a point of it. The entity owns its warnings
// (`KivDbEntity::addWarning`); they aren't filed.
class KivDbEntityWarningData : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(KivDbEntityWarningData);

    const KivWarningMessage* message() const { return message_.get(); }
    void setMessage(std::unique_ptr<KivWarningMessage> message) { message_ = std::move(message); }

    // In the entity's own coordinates.
    OxGePoint3d location;
    // Selects the part of the entity that the warning is about; -1: none.
    std::int64_t marker = -1;
    std::uint32_t kind = 0;
    OxCmColor color;
    KivGlyphSize glyphSize{16, KivGlyphSize::kPixels};
    // Null for a warning of an entity that is in no drawing.
    OxDbDatabase* database = nullptr;

    // The size in drawing units, as the viewport shows them at the sign.
    double adjustedSize(const KivGlyphSize& size, const OxGiViewport& viewport) const;
    // A triangle with an exclamation mark, `scale` high, in plan about the origin of the stream's coordinates.
    virtual Quarn::ErrorStatus drawGlyph(KivStreamQuarn* stream, const OxDbEntity* entity, double scale) const;
    // Draws the sign at its place for the stream's viewport. `needsDrawing`: only for an entity of a drawing.
    virtual Quarn::ErrorStatus drawWarning(KivStreamQuarn* stream, bool needsDrawing) const;

private:
    std::unique_ptr<KivWarningMessage> message_;
};
