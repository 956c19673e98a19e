#pragma once

#include "text/CString.h"
#include "text/Characters.h"  // isAllDigits

inline bool isNotEmpty(const CString& text) {
    return !text.IsEmpty();
}
// Returns false if `text` is empty, even if `other` is empty too.
inline bool equalsIgnoringCase(const CString& text, TextView other) {
    return !text.IsEmpty() && text.CompareNoCase(other) == 0;
}
