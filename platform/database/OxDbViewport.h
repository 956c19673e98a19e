#pragma once

#include "database/OxDbEntity.h"

// A window in a layout that shows model space.
class OxDbViewport : public OxDbEntity {
public:
    OXRX_DECLARE_MEMBERS(OxDbViewport);

    OXDB_FIELD(std::int16_t, number, setNumber, 0);        // 0 if the viewport isn't shown
    OXDB_FIELD(double, customScale, setCustomScale, 1.0);  // may be 0
    OXDB_FIELD(std::int32_t, standardScale, setStandardScale,
               1);  // 0: fit to window, 1: custom scale, 2 to 34: standard scales
    OXDB_FILED_FIELDS;
};
