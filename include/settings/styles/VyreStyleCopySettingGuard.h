#pragma once

#include <optional>

#include "geometry/OxArray.h"
#include "runtime/OxDbObjectId.h"
#include "text/CString.h"

// Protects one setting of a drawing (`keptSetting` in StyleCopy.cpp) while styles and settings are copied into the
// drawing. This setting must keep its value even if the copy replaces the root settings node. `begin` remembers the
// value before the copy, and `restore` sets it again afterwards.
class VyreStyleCopySettingGuard {
public:
    void begin(const OxArray<OxDbObjectId>& ids, OxDbDatabase* target);
    void restore(OxDbDatabase* target) const;

private:
    bool isNeeded_ = false;
    std::optional<CString> value_;  // no value if the target didn't have the setting
};
