#pragma once

#include <optional>

#include "geometry/OxArray.h"
#include "runtime/OxDbObjectId.h"
#include "text/CString.h"

// A drawing keeps one of its root settings when another drawing's root settings node is copied over its own.
class VyreStyleCopySettingGuard {
public:
    void begin(const OxArray<OxDbObjectId>& ids, OxDbDatabase* target);
    void restore(OxDbDatabase* target) const;

private:
    bool isNeeded_ = false;
    std::optional<CString> value_;  // none: the target had no such setting
};
