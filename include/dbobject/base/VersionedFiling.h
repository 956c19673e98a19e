#pragma once

#include "database/OxDbObject.h"
#include "filers/OxDbDxfFiler.h"
#include "frame/base/ClassVersions.h"
#include "framework/KivFiling.h"

// Writes and reads the records of a product class, `Class`, that derives from a framework class, `Base`. A record
// consists of the record of `Base`, the class version, and the fields of `Class`.
//
// Objects with a version that ClassVersions.h lists can be read. All others become proxies. When a drawing file is
// read, the highest version is stored with the drawing (VyreDatabaseDataVyreBase), and also whether the file contained
// older or newer objects.
//
// Classes derived from `Class` don't override the four filing functions below. They override the four functions whose
// names end with "Versioned", and first call those of their base class. The argument `version` is the version of the
// product's release. Classes of other modules have other releases, so they file a version of their own before their
// fields, as VyreOwnFields.h does for entities.
//
// DXF is only supported for lists of groups in memory; DXF files are refused. In a list, the name of the class stands
// before the version. If the list was written by a filer of the type `kBagFiler`, the version is missing.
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
    // Whether `Base` is a database object. Only database objects check access. An object that only contains the data of
    // a database object relies on the check of that database object.
    static constexpr bool isDatabaseHalf = std::is_base_of_v<OxDbObject, Base>;

    Class& self() { return static_cast<Class&>(*this); }
    const Class& self() const { return static_cast<const Class&>(*this); }
};

// The usual base class for objects that file a class version. It adds the four functions whose names end with
// "Versioned". They file nothing until a derived class overrides them. A class that must declare these functions itself
// derives from VyreVersionedFrame instead, for example because they must come after other functions in its vtable.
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

// Checks the version of an object that is being read, and records the version for `drawing`, which may be null. Returns
// `eMakeMeProxy` if this release can't read the version.
Quarn::ErrorStatus vyreAcceptVersion(OxDbDwgFiler* filer, OxDbDatabase* drawing, std::int16_t version);
// Refuses to read DXF files: if the filer reads a file, sets an error message and returns `eBadDxfSequence`.
Quarn::ErrorStatus vyreRefuseDxfFile(OxDbDxfFiler* filer);
// Reads the name of the class from a list of DXF groups, and also the version if the list contains one. Returns
// `eBadDxfSequence` if the name of `oxClass` is missing, and `eMakeMeProxy` if the version is newer than this release.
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
