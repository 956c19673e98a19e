#pragma once

#include "dbobject/base/TypedOpen.h"
#include "dbobject/base/VersionedFiling.h"
#include "frame/base/ClassRegistration.h"
#include "framework/KivDbObject.h"

// The root of the product's non-graphical objects. What derives from it files its own fields in the four `…Versioned`
// operations.
class VyreDbObject : public VyreTypedOpen<VyreDbObject, VyreVersionedFiling<VyreDbObject, KivDbObject>> {
    VYRE_DECLARE_CLASS(VyreDbObject);

    using VyreTypedOpen::VyreTypedOpen;

    using KivDbObject::assertWriteEnabled;
    // Also tells the host what kind of change it is (VyreDbChangeInformation).
    void assertWriteEnabled(std::uint32_t changeCode, bool autoUndo, bool recordModified);
};

extern template class VyreVersionedFiling<VyreDbObject, KivDbObject>;
