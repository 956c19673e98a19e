#pragma once

#include "dbobject/base/VersionedFiling.h"
#include "frame/base/ClassRegistration.h"
#include "framework/KivImpObj.h"

// The base class of the product's implementation objects: the part of an object that contains its data, while the host
// only knows the database object that owns it.
class VyreImpObj : public VyreVersionedFiling<VyreImpObj, KivImpObj> {
    VYRE_DECLARE_CLASS(VyreImpObj);

    using KivImpObj::assertWriteEnabled;
    // Calls `assertWriteEnabled` of the database object.
    void assertWriteEnabled(std::uint32_t changeCode, bool autoUndo, bool recordModified);
};

extern template class VyreVersionedFiling<VyreImpObj, KivImpObj>;
