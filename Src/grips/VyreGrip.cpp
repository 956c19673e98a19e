#include "grips/VyreGrip.h"

#include "Utils/ModuleText.h"

VYRE_DEFINE_CLASS(VyreGrip, KivGrip, .creator = oxrxCreate<VyreGrip>, .module = vyreResourceModule)
VYRE_DEFINE_CLASS(VyreGripFixedGlyph, VyreGrip, .creator = oxrxCreate<VyreGripFixedGlyph>, .module = vyreResourceModule)

void VyreGripFixedGlyph::drawGlyph(KivStreamQuarn& context, OxDb::GripDrawType type, double size) {
    const OxGeVector3d x = currentXAxis(), y = currentYAxis();
    setCurrentXAxis(OxGeVector3d::kXAxis);
    setCurrentYAxis(OxGeVector3d::kYAxis);
    VyreGrip::drawGlyph(context, type, size);
    setCurrentXAxis(x);
    setCurrentYAxis(y);
}
