#pragma once

#include "dbobject/base/TypedOpen.h"
#include "dbobject/base/VersionedFiling.h"
#include "frame/base/ClassRegistration.h"
#include "framework/KivDbObject.h"

// The root of the product's non-graphical objects. What derives from it files its own fields in the four `…Versioned`
// operations.
class VyreDbObject : public VyreVersionedFiling<VyreDbObject, KivDbObject> {
    VYRE_DECLARE_CLASS(VyreDbObject);

    using VyreVersionedFiling::VyreVersionedFiling;

    static VyreDbObject* cast(OxRxObject* object) { return oxrxCast<VyreDbObject>(object); }
    // See TypedOpen.h.
    static Quarn::ErrorStatus openObject(VyreDbObject*& object, OxDbObjectId id, OxDb::OpenMode mode,
                                         bool openErased = false) {
        return vyreOpenTyped(object, id, mode, openErased, false);
    }
    static Quarn::ErrorStatus openObjectInTransaction(VyreDbObject*& object, OxDbObjectId id, OxDb::OpenMode mode,
                                                      bool openErased = false) {
        return vyreOpenTyped(object, id, mode, openErased, true);
    }

    using KivDbObject::assertWriteEnabled;
    // Also tells the host what kind of change it is (VyreDbChangeInformation).
    void assertWriteEnabled(std::uint32_t changeCode, bool autoUndo, bool recordModified);
};

extern template class VyreVersionedFiling<VyreDbObject, KivDbObject>;
