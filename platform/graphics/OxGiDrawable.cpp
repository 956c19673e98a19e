#include "graphics/OxGiDrawable.h"

#include "graphics/OxGiDrawableOverrule.h"
#include "graphics/OxGiSubEntityTraits.h"
#include "runtime/HostRuntime.h"

OXRX_DEFINE_MEMBERS(OxGiDrawable)
OXRX_DEFINE_MEMBERS(OxGiDrawableOverrule)
OXRX_DEFINE_MEMBERS(OxGiSubEntityTraits)

static const HostClasses classes{{u"OxGiDrawable", u"OxRxObject"},
                                 {u"OxGiDrawableOverrule", u"OxRxOverrule"},
                                 {u"OxGiSubEntityTraits", u"OxRxObject"}};

// Defines an operation of drawables and of overrules. The drawable calls the first overrule, each overrule calls the
// next one by default, and the last overrule calls the drawable's `sub…` function.
#define OXGI_OVERRULED(Result, operation, subOperation, Argument)                             \
    Result OxGiDrawable::operation(Argument* argument) {                                      \
        auto* first = nextOverrule<OxGiDrawableOverrule>(*this);                              \
        return first ? first->operation(this, argument) : subOperation(argument);             \
    }                                                                                         \
    Result OxGiDrawableOverrule::operation(OxGiDrawable* drawable, Argument* argument) {      \
        auto* next = nextOverrule<OxGiDrawableOverrule>(*drawable, this);                     \
        return next ? next->operation(drawable, argument) : drawable->subOperation(argument); \
    }

OXGI_OVERRULED(std::uint32_t, setAttributes, subSetAttributes, OxGiSubEntityTraits)
OXGI_OVERRULED(bool, worldDraw, subWorldDraw, OxGiWorldDraw)
OXGI_OVERRULED(void, viewportDraw, subViewportDraw, OxGiViewportDraw)
OXGI_OVERRULED(std::uint32_t, viewportDrawLogicalFlags, subViewportDrawLogicalFlags, OxGiViewportDraw)
