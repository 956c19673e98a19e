#pragma once

#include "associative/OxDbAssoc.h"
#include "dbobject/base/TypedOpen.h"
#include "dbobject/base/VersionedFiling.h"
#include "frame/base/ClassRegistration.h"

// Base class of the product's associative classes, on top of the host's class `Base`. It files a class version like all
// other objects of the product (see VersionedFiling.h). Derived classes file their own fields in the four functions
// `…OwnFields`.
template <class Class, class Base>
class VersionedAssocObject : public VyreVersionedFrame<Class, Base> {
public:
    using VyreVersionedFrame<Class, Base>::VyreVersionedFrame;

    virtual Quarn::ErrorStatus dwgInOwnFields(OxDbDwgFiler* filer, int /*version*/) { return filer->filerStatus(); }
    virtual Quarn::ErrorStatus dwgOutOwnFields(OxDbDwgFiler* filer, int /*version*/) const {
        return filer->filerStatus();
    }
    virtual Quarn::ErrorStatus dxfInOwnFields(OxDbDxfFiler* filer, int /*version*/) { return filer->filerStatus(); }
    virtual Quarn::ErrorStatus dxfOutOwnFields(OxDbDxfFiler* filer, int /*version*/) const {
        return filer->filerStatus();
    }

    static Class* cast(OxRxObject* object) { return oxrxCast<Class>(object); }
    // Open an object of this class; see TypedOpen.h.
    static Quarn::ErrorStatus open(Class*& object, OxDbObjectId id, OxDb::OpenMode mode, bool openErased = false) {
        return vyreOpenTyped(object, id, mode, openErased, false);
    }
    static Quarn::ErrorStatus openInTransaction(Class*& object, OxDbObjectId id, OxDb::OpenMode mode,
                                                bool openErased = false) {
        return vyreOpenTyped(object, id, mode, openErased, true);
    }

private:
    friend class VyreVersionedFrame<Class, Base>;

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) { return dwgInOwnFields(filer, version); }
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const {
        return dwgOutOwnFields(filer, version);
    }
    Quarn::ErrorStatus dxfInFieldsVersioned(OxDbDxfFiler* filer, int version) { return dxfInOwnFields(filer, version); }
    Quarn::ErrorStatus dxfOutFieldsVersioned(OxDbDxfFiler* filer, int version) const {
        return dxfOutOwnFields(filer, version);
    }
};
