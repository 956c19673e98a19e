#pragma once

#include "runtime/ErrorStatus.h"

namespace OxDbSymbolUtilities {

// Checks names of table records and dictionary entries.
class Services {
public:
    virtual ~Services() = default;
    // 0, or 3 for an empty or overlong name and for one with a character that names can't have. With `allowVerticalBar`
    // the bar counts as good: it stands in the names of an attached drawing's records.
    virtual Quarn::ErrorStatus validateSymbolName(const char16_t* name, bool allowVerticalBar) const;
};

// Null where a test takes it away.
const Services* servicesPtr106();
void setServices(const Services* services);

}  // namespace OxDbSymbolUtilities
