#pragma once

#include "database/OxDbEntity.h"

// A window of a layout onto model space.
class OxDbViewport : public OxDbEntity {
public:
    OXRX_DECLARE_MEMBERS(OxDbViewport);

    OXDB_FIELD(std::int16_t, number, setNumber, 0);        // 0: not shown
    OXDB_FIELD(double, customScale, setCustomScale, 1.0);  // may be 0
    OXDB_FIELD(std::int32_t, standardScale, setStandardScale,
               1);  // 0 fits the window, 1 is the custom scale, then up to 34
    OXDB_FILED_FIELDS;
};
