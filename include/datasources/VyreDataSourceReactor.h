#pragma once

#include "database/OxDbDatabaseReactor.h"

class VyreDatabaseDataVyreBase;

// Follows the data sources of a drawing. Modules that define classes of data sources register this reactor for these
// classes, with `VyreBaseServices::addClassReactor`. It is deleted with the drawing's data.
class VyreDataSourceReactor : public OxDbDatabaseReactor {
public:
    explicit VyreDataSourceReactor(VyreDatabaseDataVyreBase& data);
    ~VyreDataSourceReactor() override;

    // Returns the reactor of the drawing, and creates it at the first call. Returns null if the drawing has no product
    // data.
    static VyreDataSourceReactor* getDataSourceReactor(OxDbDatabase* drawing);

private:
    OxDbDatabase* const drawing_;
};
