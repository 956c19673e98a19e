#include "graphics/OxGiDrawable.h"

#include "runtime/HostRuntime.h"

OXRX_DEFINE_MEMBERS(OxGiDrawable)

static const HostClasses classes{{u"OxGiDrawable", u"OxRxObject"}};

std::uint32_t OxGiDrawable::setAttributes(OxGiSubEntityTraits* traits) {
    return subSetAttributes(traits);
}

bool OxGiDrawable::worldDraw(OxGiWorldDraw* draw) {
    return subWorldDraw(draw);
}

void OxGiDrawable::viewportDraw(OxGiViewportDraw* draw) {
    subViewportDraw(draw);
}

std::uint32_t OxGiDrawable::viewportDrawLogicalFlags(OxGiViewportDraw* draw) {
    return subViewportDrawLogicalFlags(draw);
}
