/*
 * Registers the view class with the host's runtime, under `OxRxObject`.
 */
#include "framework/KivView.h"

#include "runtime/HostRuntime.h"

OXRX_DEFINE_MEMBERS(KivView)

static const HostClasses classes{{u"KivView", u"OxRxObject"}};
