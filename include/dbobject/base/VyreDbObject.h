#pragma once

#include "dbobject/base/TypedOpen.h"
#include "dbobject/base/VersionedFiling.h"
#include "frame/base/ClassRegistration.h"
#include "framework/KivDbObject.h"

// The base class of the product's non-graphical objects. Derived classes file their own fields in the four `…Versioned`
// functions (VersionedFiling.h).
class VyreDbObject : public VyreTypedOpen<VyreDbObject, VyreVersionedFiling<VyreDbObject, KivDbObject>> {
    VYRE_DECLARE_CLASS(VyreDbObject);

    using VyreTypedOpen::VyreTypedOpen;

    using KivDbObject::assertWriteEnabled;
    // Also records the kind of change (VyreDbChangeInformation).
    void assertWriteEnabled(std::uint32_t changeCode, bool autoUndo, bool recordModified);
};

extern template class VyreVersionedFiling<VyreDbObject, KivDbObject>;
