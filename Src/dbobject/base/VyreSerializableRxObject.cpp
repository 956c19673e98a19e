/*
 * Registers the class with the runtime without giving a creator function.
 */
#include "dbobject/base/VyreSerializableRxObject.h"

VYRE_DEFINE_CLASS(VyreSerializableRxObject, OxRxObject)
