#pragma once

#include "text/CString.h"
#include "text/Characters.h"  // isAllDigits

inline bool isNotEmpty(const CString& text) {
    return !text.IsEmpty();
}
// False for the empty text.
inline bool equalsIgnoringCase(const CString& text, TextView other) {
    return !text.IsEmpty() && text.CompareNoCase(other) == 0;
}
