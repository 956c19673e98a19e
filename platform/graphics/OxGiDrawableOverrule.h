#pragma once

#include "graphics/OxGiDrawable.h"
#include "runtime/OxRxOverrule.h"

// Changes how the drawables of a class are drawn. The functions of this base class call the next overrule that applies
// to the drawable, and after the last overrule the drawable's own function. They never call the same overrule again, so
// an override can safely call them.
class OxGiDrawableOverrule : public OxRxOverrule {
public:
    OXRX_DECLARE_MEMBERS(OxGiDrawableOverrule);

    virtual std::uint32_t setAttributes(OxGiDrawable* drawable, OxGiSubEntityTraits* traits);
    virtual bool worldDraw(OxGiDrawable* drawable, OxGiWorldDraw* draw);
    virtual void viewportDraw(OxGiDrawable* drawable, OxGiViewportDraw* draw);
    virtual std::uint32_t viewportDrawLogicalFlags(OxGiDrawable* drawable, OxGiViewportDraw* draw);
};
