#pragma once

#include <optional>

#include "geometry/OxArray.h"
#include "runtime/OxDbObjectId.h"
#include "text/CString.h"

// Keeps one root setting of the target drawing when the root settings node of another drawing is copied over the
// target's. Call `begin` before the copy and `restore` after it.
class VyreStyleCopySettingGuard {
public:
    void begin(const OxArray<OxDbObjectId>& ids, OxDbDatabase* target);
    void restore(OxDbDatabase* target) const;

private:
    bool isNeeded_ = false;
    std::optional<CString> value_;  // no value if the target didn't have the setting
};
