#pragma once

#include "frame/base/ClassRegistration.h"

class OxDbDwgFiler;

// An object that a database object files inside its own record, such as an attribute table or an expression. When the
// record is read, the object is created by the name of its class.
class VyreSerializableRxObject : public OxRxObject {
    VYRE_DECLARE_CLASS(VyreSerializableRxObject);

    // `version` is the class version of the record that contains the object.
    virtual Quarn::ErrorStatus dwgIn(OxDbDwgFiler* filer, const int& version) = 0;
    virtual Quarn::ErrorStatus dwgOut(OxDbDwgFiler* filer, const int& version) const = 0;
};
