#pragma once

#include <ostream>

#include "text/CString.h"
#include "text/Encodings.h"

// Include this header if a test compares strings, so that a failure prints them.
inline void PrintTo(const CString& text, std::ostream* out) {
    *out << '"' << utf8Of(text) << '"';
}
