#pragma once

#include "database/OpenMode.h"
#include "runtime/OxRxOverrule.h"

// Changes how objects of a class are opened, closed and erased. Each default passes on to the next applicable overrule,
// and at the end to the object's own operation.
class OxDbObjectOverrule : public OxRxOverrule {
public:
    OXRX_DECLARE_MEMBERS(OxDbObjectOverrule);

    virtual Quarn::ErrorStatus open(OxDbObject* object, OxDb::OpenMode mode);
    virtual Quarn::ErrorStatus close(OxDbObject* object);
    virtual Quarn::ErrorStatus erase(OxDbObject* object, bool erasing);
};
