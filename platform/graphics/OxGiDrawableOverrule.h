#pragma once

#include "graphics/OxGiDrawable.h"
#include "runtime/OxRxOverrule.h"

// Changes how drawables of a class are drawn. Each default passes on to the next applicable overrule, and at the end to
// the drawable's own operation; it never comes back to this one.
class OxGiDrawableOverrule : public OxRxOverrule {
public:
    OXRX_DECLARE_MEMBERS(OxGiDrawableOverrule);

    virtual std::uint32_t setAttributes(OxGiDrawable* drawable, OxGiSubEntityTraits* traits);
    virtual bool worldDraw(OxGiDrawable* drawable, OxGiWorldDraw* draw);
    virtual void viewportDraw(OxGiDrawable* drawable, OxGiViewportDraw* draw);
    virtual std::uint32_t viewportDrawLogicalFlags(OxGiDrawable* drawable, OxGiViewportDraw* draw);
};
