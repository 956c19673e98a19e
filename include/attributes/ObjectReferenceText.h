#pragma once

#include "runtime/OxDbObjectId.h"
#include "text/CString.h"

// One value of another object, as formulas and lists refer to it.
struct VyreObjectReference {
    OxDbObjectId object;
    CString text;
};

// "Main Road (Length)": the object's name and the text. Empty without an object, a text or a reference.
CString getObjectReferenceDisplayText(const VyreObjectReference* reference);
