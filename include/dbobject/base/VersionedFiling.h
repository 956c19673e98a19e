#pragma once

#include "database/OxDbObject.h"
#include "filers/OxDbDxfFiler.h"
#include "frame/base/ClassVersions.h"
#include "framework/KivFiling.h"

// Files a class of the product on top of one of the framework's: the base's record, the class version, the class's own
// fields. Readers take the versions of ClassVersions.h. Others become proxies, and the drawing's data notes what was
// met: the highest version of a file, older and newer objects, a recovering read.
//
// What derives from `Class` overrides the four `…Versioned` operations, and begins with those of its base. The four
// filing operations stay as they are. `version` is that of the product's release. Classes of other modules change at
// other times, so they file a version of their own in front of their fields, as VyreOwnFields.h does for entities.
//
// DXF serves lists of groups in memory alone; files are refused. A marker with the class's name stands before the
// version, which a bag leaves out.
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
    // Implementation objects leave the check to their database half.
    static constexpr bool isDatabaseHalf = std::is_base_of_v<OxDbObject, Base>;

    Class& self() { return static_cast<Class&>(*this); }
    const Class& self() const { return static_cast<const Class&>(*this); }
};

// The frame with the four operations to override, which file nothing yet. Only a class whose own operations come before
// them in the interface declares them itself.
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

// Notes the version in the data of the drawing, which may be null. 0, or `eMakeMeProxy` for a version that can't be
// read.
Quarn::ErrorStatus vyreAcceptVersion(OxDbDwgFiler* filer, OxDbDatabase* drawing, std::int16_t version);
// `eBadDxfSequence` with a message for a file, else 0.
Quarn::ErrorStatus vyreRefuseDxfFile(OxDbDxfFiler* filer);
// Takes the marker and the version, if there is one. Else `eBadDxfSequence`, or `eMakeMeProxy` for a newer version.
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
