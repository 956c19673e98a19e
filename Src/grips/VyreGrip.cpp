#include "grips/VyreGrip.h"

VYRE_DEFINE_CLASS(VyreGrip, KivGrip, .creator = oxrxCreate<VyreGrip>, .module = u"VyrevBase130")
VYRE_DEFINE_CLASS(VyreGripFixedGlyph, VyreGrip, .creator = oxrxCreate<VyreGripFixedGlyph>, .module = u"VyrevBase130")

void VyreGripFixedGlyph::drawGlyph(KivStreamQuarn& context, OxDb::GripDrawType type, double size) {
    const OxGeVector3d x = currentXAxis(), y = currentYAxis();
    setCurrentXAxis(OxGeVector3d::kXAxis);
    setCurrentYAxis(OxGeVector3d::kYAxis);
    VyreGrip::drawGlyph(context, type, size);
    setCurrentXAxis(x);
    setCurrentYAxis(y);
}
