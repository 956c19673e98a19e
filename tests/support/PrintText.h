#pragma once

#include <ostream>

#include "text/CString.h"
#include "text/Encodings.h"

// Include it where texts are compared, so that a failure shows them.
inline void PrintTo(const CString& text, std::ostream* out) {
    *out << '"' << utf8Of(text) << '"';
}
