/*
 * Registers three stream classes with the runtime; the first is given no creator or number.
 */
#include "dbobject/display/DrawingStreams.h"

VYRE_DEFINE_CLASS(VyreStreamQuarn, KivStreamQuarn)
VYRE_DEFINE_CLASS(VyreStreamOxGi, KivStreamOxGi, .creator = oxrxCreate<VyreStreamOxGi>, .number = 1)
VYRE_DEFINE_CLASS(VyreStreamExport, KivStreamObjExplode, .creator = oxrxCreate<VyreStreamExport>, .number = 80)
