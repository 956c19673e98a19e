/*
 * Registers the viewport class and files its number, custom scale and standard scale.
 */
#include "database/OxDbViewport.h"

#include "runtime/HostRuntime.h"

OXRX_DEFINE_MEMBERS(OxDbViewport)

static const HostClasses classes{{u"OxDbViewport", u"OxDbEntity", oxrxCreate<OxDbViewport>}};

OXDB_DEFINE_FILING(OxDbViewport, OxDbEntity, record(number_), record(customScale_), record(standardScale_))
