#pragma once

#include <string>
#include <string_view>

#include "text/CString.h"

// Bytes to text and back. Damaged input gives U+FFFD, never an exception.

CString textOfUtf8(std::string_view bytes);
std::string utf8Of(std::u16string_view text);
