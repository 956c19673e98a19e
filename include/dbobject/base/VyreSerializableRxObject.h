#pragma once

#include "frame/base/ClassRegistration.h"

class OxDbDwgFiler;

// An object that a database object files inside its own record: attribute tables, expressions. It is made again by the
// name of its class.
class VyreSerializableRxObject : public OxRxObject {
    VYRE_DECLARE_CLASS(VyreSerializableRxObject);

    // `version` is the class version of the record that holds it.
    virtual Quarn::ErrorStatus dwgIn(OxDbDwgFiler* filer, const int& version) = 0;
    virtual Quarn::ErrorStatus dwgOut(OxDbDwgFiler* filer, const int& version) const = 0;
};
