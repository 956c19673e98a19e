#pragma once

#include "database/OxDbDatabaseReactor.h"

class VyreDatabaseDataVyreBase;

// Follows the data sources of a drawing. Modules that know them register it for their classes
// (VyreBaseServices::addClassReactor); it goes with the drawing.
class VyreDataSourceReactor : public OxDbDatabaseReactor {
public:
    explicit VyreDataSourceReactor(VyreDatabaseDataVyreBase& data);
    ~VyreDataSourceReactor() override;

    // The drawing's own, made at the first request; null for a drawing without data.
    static VyreDataSourceReactor* getDataSourceReactor(OxDbDatabase* drawing);

private:
    OxDbDatabase* const drawing_;
};
