#pragma once

#include <vector>

#include "attributes/VyreAttribute.h"
#include "geometry/OxArray.h"
#include "runtime/OxDbObjectId.h"

// Protects the settings that describe a drawing itself, such as its project, while styles and settings are copied into
// the drawing. StyleCopy.cpp lists these settings. They must keep their values even if the copy replaces the root
// settings node. `begin` remembers the values before the copy, and `restore` sets them again afterwards. If the drawing
// had no settings, `restore` sets them to their defaults.
class VyreStyleCopySettingGuard {
public:
    void begin(const OxArray<OxDbObjectId>& ids, OxDbDatabase* target);
    void restore(OxDbDatabase* target) const;

private:
    bool isNeeded_ = false;
    std::vector<VyreAttribute> values_;
};
