#pragma once

#include "frame/base/ClassRegistration.h"
#include "framework/KivDbObject.h"

// The root of the product's non-graphical objects.
//
// A class derived from it files its own fields in the four `…Versioned` operations, which get the version of the
// record, and never overrides the four filing operations: these are the frame that reads and checks the version
// (VersionedFiling.h).
class VyreDbObject : public KivDbObject {
    VYRE_DECLARE_CLASS(VyreDbObject);

    VyreDbObject() = default;
    explicit VyreDbObject(bool flag) : KivDbObject(flag) {}
    VyreDbObject(std::int64_t first, std::int64_t second, std::int64_t third) : KivDbObject(first, second, third) {}

    static std::int16_t classVersion() { return vyreCurrentObjectVersion(); }
    static std::int16_t baseClassVersion() { return 100; }
    static VyreDbObject* cast(OxRxObject* object) { return oxrxCast<VyreDbObject>(object); }

    using KivDbObject::assertWriteEnabled;
    // Also tells the host what kind of change it is (VyreDbChangeInformation).
    void assertWriteEnabled(std::uint32_t changeCode, bool autoUndo, bool recordModified);

    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override;
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const override;
    Quarn::ErrorStatus dxfInFields(OxDbDxfFiler* filer) override;
    Quarn::ErrorStatus dxfOutFields(OxDbDxfFiler* filer) const override;

    virtual Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version);
    virtual Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const;
    virtual Quarn::ErrorStatus dxfInFieldsVersioned(OxDbDxfFiler* filer, int version);
    virtual Quarn::ErrorStatus dxfOutFieldsVersioned(OxDbDxfFiler* filer, int version) const;
};
