#pragma once

#include <optional>

#include "geometry/OxArray.h"
#include "runtime/OxDbObjectId.h"
#include "text/CString.h"

// If the root settings node of a drawing is replaced by a copy from another drawing, one setting must keep its value.
// `begin` remembers this value before the copy, and `restore` sets it again afterwards.
class VyreStyleCopySettingGuard {
public:
    void begin(const OxArray<OxDbObjectId>& ids, OxDbDatabase* target);
    void restore(OxDbDatabase* target) const;

private:
    bool isNeeded_ = false;
    std::optional<CString> value_;  // no value if the target didn't have the setting
};
