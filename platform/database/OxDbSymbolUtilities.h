#pragma once

#include <cstddef>
#include <string_view>

#include "runtime/ErrorStatus.h"

namespace OxDbSymbolUtilities {

// Checks names of table records and dictionary entries.
class Services {
public:
    virtual ~Services() = default;
    // 0, or `eInvalidInput` for an empty or overlong name and for one with a character that names can't have. With
    // `allowVerticalBar` the bar counts as good: it stands in the names of an attached drawing's records.
    virtual Quarn::ErrorStatus validateSymbolName(const char16_t* name, bool allowVerticalBar) const;
};

// The length of the escape that the text begins with, or 0: "\M+" and five hexadecimal digits stand for a character of
// another code page.
std::size_t escapeLength(std::u16string_view text);

const Services* servicesPtr106();

}  // namespace OxDbSymbolUtilities
