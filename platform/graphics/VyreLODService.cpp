/*
 * Defines the service's runtime class data and lists the class with its base.
 */
#include "graphics/VyreLODService.h"

#include "runtime/HostRuntime.h"

OXRX_DEFINE_MEMBERS(VyreLODService)

static const HostClasses classes{{u"VyreLODService", u"OxRxObject"}};
