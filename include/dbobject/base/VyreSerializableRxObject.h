#pragma once

#include "frame/base/ClassRegistration.h"

class OxDbDwgFiler;

// An object that isn't stored in a drawing by itself, but inside the record of a database object: an attribute table or
// an expression, for example. The record also contains the name of the object's class, so that reading can create the
// object.
class VyreSerializableRxObject : public OxRxObject {
    VYRE_DECLARE_CLASS(VyreSerializableRxObject);

    // `version` is the class version of the record that contains the object.
    virtual Quarn::ErrorStatus dwgIn(OxDbDwgFiler* filer, const int& version) = 0;
    virtual Quarn::ErrorStatus dwgOut(OxDbDwgFiler* filer, const int& version) const = 0;
};
