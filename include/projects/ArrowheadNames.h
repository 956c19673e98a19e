#pragma once

#include "runtime/OxDbObjectId.h"
#include "text/CString.h"

class OxDbArrowheadOwner;

// Arrowheads of objects that are copied from other drawings.

// Returns the name under which the working drawing has the same arrowhead. This removes the name of the attached
// drawing, as in "Site|Dot", and adds the "_" of built-in arrowheads. If the working drawing has no such arrowhead, the
// name is empty.
CString& getArrowheadName(CString& name, OxDbObjectId arrowhead);
void setArrowheadByName(OxDbArrowheadOwner& object, OxDbObjectId arrowhead);
