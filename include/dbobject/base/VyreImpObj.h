#pragma once

#include "dbobject/base/VersionedFiling.h"
#include "frame/base/ClassRegistration.h"
#include "framework/KivImpObj.h"

// The base class of the product's implementation objects. Many objects in a drawing consist of two parts: a database
// object, which the host opens and files, and an implementation object, which contains the data and belongs to the
// database object.
class VyreImpObj : public VyreVersionedFiling<VyreImpObj, KivImpObj> {
    VYRE_DECLARE_CLASS(VyreImpObj);

    using KivImpObj::assertWriteEnabled;
    // Asserts write access to the database object that owns this implementation object. If the database object records
    // its changes, `changeCode` says what has changed (VyreDbChangeInformation.h).
    void assertWriteEnabled(std::uint32_t changeCode, bool autoUndo, bool recordModified);
};

extern template class VyreVersionedFiling<VyreImpObj, KivImpObj>;
