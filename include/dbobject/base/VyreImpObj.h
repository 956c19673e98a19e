#pragma once

#include "dbobject/base/VersionedFiling.h"
#include "frame/base/ClassRegistration.h"
#include "framework/KivImpObj.h"

// The root of the product's implementation objects.
class VyreImpObj : public VyreVersionedFiling<VyreImpObj, KivImpObj> {
    VYRE_DECLARE_CLASS(VyreImpObj);

    using KivImpObj::assertWriteEnabled;
    // By the database half's own form of the call.
    void assertWriteEnabled(std::uint32_t changeCode, bool autoUndo, bool recordModified);
};

extern template class VyreVersionedFiling<VyreImpObj, KivImpObj>;
