#pragma once

#include "database/OpenMode.h"
#include "runtime/OxRxOverrule.h"

class OxDbIdMapping;

// Changes how objects of a class are opened, closed, erased and copied. By default, each function calls the next
// overrule for the object, and the last one calls the function of the object itself.
class OxDbObjectOverrule : public OxRxOverrule {
public:
    OXRX_DECLARE_MEMBERS(OxDbObjectOverrule);

    virtual Quarn::ErrorStatus open(OxDbObject* object, OxDb::OpenMode mode);
    virtual Quarn::ErrorStatus close(OxDbObject* object);
    virtual Quarn::ErrorStatus erase(OxDbObject* object, bool erasing);
    // `deepClone` copies within a drawing, `wblockClone` to another drawing. To leave the object out of the copy,
    // return `eNotApplicable`.
    virtual Quarn::ErrorStatus deepClone(OxDbObject* object, OxDbObjectId owner, OxDbObject*& clone, OxDbIdMapping& map,
                                         bool isPrimary);
    virtual Quarn::ErrorStatus wblockClone(OxDbObject* object, OxDbObjectId owner, OxDbObject*& clone,
                                           OxDbIdMapping& map, bool isPrimary);
};
