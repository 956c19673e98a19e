#pragma once

#include "runtime/OxDbObjectId.h"
#include "text/CString.h"

class OxDbArrowheadOwner;

// Arrowheads that objects take over from other drawings.

// The name under which the working drawing has the same arrowhead: without the attached drawing's name, and with the
// "_" of built-in ones. Empty when it has none.
CString& getArrowheadName(CString& name, OxDbObjectId arrowhead);
void setArrowheadByName(OxDbArrowheadOwner& object, OxDbObjectId arrowhead);
