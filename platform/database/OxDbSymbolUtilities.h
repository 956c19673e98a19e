#pragma once

#include <cstddef>
#include <string_view>

#include "runtime/ErrorStatus.h"

namespace OxDbSymbolUtilities {

// Checks the names of symbol table records and dictionary entries.
class Services {
public:
    virtual ~Services() = default;
    // Returns `eInvalidInput` if the name is empty, longer than 255 characters, or contains a character that isn't
    // allowed. `allowVerticalBar` permits "|", which is part of the names that come from attached drawings.
    virtual Quarn::ErrorStatus validateSymbolName(const char16_t* name, bool allowVerticalBar) const;
};

// Returns the length of the escape sequence at the start of the text, or 0. Such a sequence stands for a character of
// another code page: "\M+" and five hexadecimal digits.
std::size_t escapeLength(std::u16string_view text);

const Services* servicesPtr106();

}  // namespace OxDbSymbolUtilities
