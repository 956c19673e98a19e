#pragma once

#include "database/OpenMode.h"
#include "runtime/OxRxOverrule.h"

class OxDbIdMapping;

// Changes how objects of a class are opened, closed, erased and copied. Each default passes on to the next applicable
// overrule, and at the end to the object's own operation.
class OxDbObjectOverrule : public OxRxOverrule {
public:
    OXRX_DECLARE_MEMBERS(OxDbObjectOverrule);

    virtual Quarn::ErrorStatus open(OxDbObject* object, OxDb::OpenMode mode);
    virtual Quarn::ErrorStatus close(OxDbObject* object);
    virtual Quarn::ErrorStatus erase(OxDbObject* object, bool erasing);
    // Within a drawing, and to another one. 2 leaves this object out, while its neighbours are cloned.
    virtual Quarn::ErrorStatus deepClone(OxDbObject* object, OxDbObjectId owner, OxDbObject*& clone, OxDbIdMapping& map,
                                         bool isPrimary);
    virtual Quarn::ErrorStatus wblockClone(OxDbObject* object, OxDbObjectId owner, OxDbObject*& clone,
                                           OxDbIdMapping& map, bool isPrimary);
};
