#include "database/OxDbAnnotativeObjectPE.h"

#include "runtime/HostRuntime.h"

OXRX_DEFINE_MEMBERS(OxDbAnnotativeObjectPE)

static const HostClasses classes{{u"OxDbAnnotativeObjectPE", u"OxRxObject"}};
