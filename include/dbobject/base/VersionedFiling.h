#pragma once

#include "database/OxDbObject.h"
#include "filers/OxDbDxfFiler.h"
#include "frame/base/ClassVersions.h"
#include "framework/KivFiling.h"

// Files the record of a product class that derives from a class of the framework (`Base`). The record consists of the
// record of `Base`, the class version, and the fields of `Class`.
//
// Readers accept the versions that ClassVersions.h lists. Objects of other versions become proxies. The drawing's data
// (VyreDatabaseDataVyreBase) note the highest version that was read from the file, and whether there were older or
// newer objects.
//
// Classes derived from `Class` don't override the four filing functions below. They override the four `…Versioned`
// functions instead, and first call those of their base class. `version` is the version of the product's release.
// Classes of other modules have other releases, so they file a version of their own before their fields, as
// VyreOwnFields.h does for entities.
//
// DXF is only supported for lists of groups in memory; DXF files are refused. A marker with the name of the class
// stands before the version. The version itself is missing if the list was written by a bag filer.
template <class Class, class Base>
class VyreVersionedFrame : public Base {
public:
    using Base::Base;

    static std::int16_t classVersion() { return vyreCurrentObjectVersion(); }
    static std::int16_t baseClassVersion() { return 100; }

    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override;
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const override;
    Quarn::ErrorStatus dxfInFields(OxDbDxfFiler* filer) override;
    Quarn::ErrorStatus dxfOutFields(OxDbDxfFiler* filer) const override;

private:
    // Implementation objects don't check the access themselves: the database object that owns them does.
    static constexpr bool isDatabaseHalf = std::is_base_of_v<OxDbObject, Base>;

    Class& self() { return static_cast<Class&>(*this); }
    const Class& self() const { return static_cast<const Class&>(*this); }
};

// Also declares the four `…Versioned` functions that derived classes override. Here, they file nothing. A class uses
// VyreVersionedFrame directly only if it must declare them itself, because its interface has other virtual functions
// before them.
template <class Class, class Base>
class VyreVersionedFiling : public VyreVersionedFrame<Class, Base> {
public:
    using VyreVersionedFrame<Class, Base>::VyreVersionedFrame;

    virtual Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int /*version*/) {
        return filer->filerStatus();
    }
    virtual Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int /*version*/) const {
        return filer->filerStatus();
    }
    virtual Quarn::ErrorStatus dxfInFieldsVersioned(OxDbDxfFiler* filer, int /*version*/) {
        return filer->filerStatus();
    }
    virtual Quarn::ErrorStatus dxfOutFieldsVersioned(OxDbDxfFiler* filer, int /*version*/) const {
        return filer->filerStatus();
    }
};

// Notes the version in the data of the drawing, which may be null. Returns `eMakeMeProxy` if this release can't read
// the version.
Quarn::ErrorStatus vyreAcceptVersion(OxDbDwgFiler* filer, OxDbDatabase* drawing, std::int16_t version);
// Returns `eBadDxfSequence`, and gives the filer an error message, if the filer reads a file.
Quarn::ErrorStatus vyreRefuseDxfFile(OxDbDxfFiler* filer);
// Reads the marker and, if there is one, the version. Returns `eBadDxfSequence` if the marker is missing, and
// `eMakeMeProxy` if the version is newer than this release.
Quarn::ErrorStatus vyreAcceptDxfVersion(OxDbDxfFiler* filer, const OxRxClass* oxClass, OxDbDatabase* drawing,
                                        int& version);
Quarn::ErrorStatus vyreWriteDxfVersion(OxDbDxfFiler* filer, const OxRxClass* oxClass);

template <class Class, class Base>
Quarn::ErrorStatus VyreVersionedFrame<Class, Base>::dwgInFields(OxDbDwgFiler* filer) {
    if constexpr (isDatabaseHalf) this->assertWriteEnabled(true, true);
    const KivFilingScope scope(filer, this, Class::desc());
    if (const auto status = Base::dwgInFields(filer)) return status;
    std::int16_t version = 0;
    if (const auto status = filer->readInt16(version)) return status;
    if (const auto status = vyreAcceptVersion(filer, this->database(), version)) return status;
    if (const auto status = self().dwgInFieldsVersioned(filer, version)) return status;
    return filer->filerStatus();
}

template <class Class, class Base>
Quarn::ErrorStatus VyreVersionedFrame<Class, Base>::dwgOutFields(OxDbDwgFiler* filer) const {
    if constexpr (isDatabaseHalf) this->assertReadEnabled();
    if (const auto status = Base::dwgOutFields(filer)) return status;
    if (const auto status = filer->writeInt16(vyreCurrentObjectVersion())) return status;
    if (const auto status = self().dwgOutFieldsVersioned(filer, vyreCurrentObjectVersion())) return status;
    return filer->filerStatus();
}

template <class Class, class Base>
Quarn::ErrorStatus VyreVersionedFrame<Class, Base>::dxfInFields(OxDbDxfFiler* filer) {
    if constexpr (isDatabaseHalf) this->assertWriteEnabled(true, true);
    if (const auto status = vyreRefuseDxfFile(filer)) return status;
    if (const auto status = Base::dxfInFields(filer)) return status;
    int version = vyreCurrentObjectVersion();
    if (const auto status = vyreAcceptDxfVersion(filer, Class::desc(), this->database(), version)) return status;
    if (const auto status = self().dxfInFieldsVersioned(filer, version)) return status;
    return filer->filerStatus();
}

template <class Class, class Base>
Quarn::ErrorStatus VyreVersionedFrame<Class, Base>::dxfOutFields(OxDbDxfFiler* filer) const {
    if constexpr (isDatabaseHalf) this->assertReadEnabled();
    if (filer->filerType() == OxDbDxfFiler::kFileFiler) return Quarn::eNotImplementedYet;
    if (const auto status = Base::dxfOutFields(filer)) return status;
    if (const auto status = vyreWriteDxfVersion(filer, Class::desc())) return status;
    if (const auto status = self().dxfOutFieldsVersioned(filer, vyreCurrentObjectVersion())) return status;
    return filer->filerStatus();
}
