#pragma once

#include "dbobject/base/TypedOpen.h"
#include "dbobject/base/VersionedFiling.h"
#include "frame/base/ClassRegistration.h"
#include "framework/KivDbObject.h"

// The base class of the product's non-graphical objects. Derived classes write and read their fields in the four
// functions whose names end with "Versioned" (VersionedFiling.h).
class VyreDbObject : public VyreTypedOpen<VyreDbObject, VyreVersionedFiling<VyreDbObject, KivDbObject>> {
    VYRE_DECLARE_CLASS(VyreDbObject);

    using VyreTypedOpen::VyreTypedOpen;

    using KivDbObject::assertWriteEnabled;
    // Asserts write access. Also records `changeCode`, which says what has changed (VyreDbChangeInformation.h).
    void assertWriteEnabled(std::uint32_t changeCode, bool autoUndo, bool recordModified);
};

extern template class VyreVersionedFiling<VyreDbObject, KivDbObject>;
