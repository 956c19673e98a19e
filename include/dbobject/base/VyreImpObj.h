#pragma once

#include "frame/base/ClassRegistration.h"
#include "framework/KivImpObj.h"

// The root of the product's implementation objects. Files itself in the same frame as VyreDbObject.
class VyreImpObj : public KivImpObj {
    VYRE_DECLARE_CLASS(VyreImpObj);

    static std::int16_t classVersion() { return vyreCurrentObjectVersion(); }
    static std::int16_t baseClassVersion() { return 100; }

    using KivImpObj::assertWriteEnabled;
    // By the database half's own form of the call.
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
