#include "runtime/OxRxEvent.h"

OXRX_DEFINE_MEMBERS(OxRxEvent)
OXRX_DEFINE_MEMBERS(OxRxEventReactor)
