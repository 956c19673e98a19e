#pragma once

#include "runtime/OxDbObjectId.h"
#include "text/CString.h"

// Refers to one value of another object, as used in formulas and lists.
struct VyreObjectReference {
    OxDbObjectId object;
    CString text;
};

// Returns the object's name followed by the text, such as "Main Road (Length)". Returns an empty string if the
// reference, its object or its text is missing.
CString getObjectReferenceDisplayText(const VyreObjectReference* reference);
