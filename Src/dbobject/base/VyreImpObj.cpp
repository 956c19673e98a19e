#include "dbobject/base/VyreImpObj.h"

#include "dbobject/base/VersionedFiling.h"
#include "dbobject/base/VyreDbObject.h"

VYRE_DEFINE_CLASS(VyreImpObj, KivImpObj, .creator = oxrxCreate<VyreImpObj>, .module = u"VyrevBase130")

void VyreImpObj::assertWriteEnabled(std::uint32_t changeCode, bool autoUndo, bool recordModified) {
    if (VyreDbObject* object = VyreDbObject::cast(dbObject()))
        object->assertWriteEnabled(changeCode, autoUndo, recordModified);
    else
        KivImpObj::assertWriteEnabled(autoUndo, recordModified);
}

Quarn::ErrorStatus VyreImpObj::dwgInFields(OxDbDwgFiler* filer) {
    return vyreDwgIn(
        filer, this, desc(), database(), [&] { return KivImpObj::dwgInFields(filer); },
        [&](int version) { return dwgInFieldsVersioned(filer, version); });
}

Quarn::ErrorStatus VyreImpObj::dwgOutFields(OxDbDwgFiler* filer) const {
    return vyreDwgOut(
        filer, [&] { return KivImpObj::dwgOutFields(filer); },
        [&](int version) { return dwgOutFieldsVersioned(filer, version); });
}

Quarn::ErrorStatus VyreImpObj::dxfInFields(OxDbDxfFiler* filer) {
    return vyreDxfIn(
        filer, desc(), database(), [&] { return KivImpObj::dxfInFields(filer); },
        [&](int version) { return dxfInFieldsVersioned(filer, version); });
}

Quarn::ErrorStatus VyreImpObj::dxfOutFields(OxDbDxfFiler* filer) const {
    return vyreDxfOut(
        filer, desc(), [&] { return KivImpObj::dxfOutFields(filer); },
        [&](int version) { return dxfOutFieldsVersioned(filer, version); });
}

Quarn::ErrorStatus VyreImpObj::dwgInFieldsVersioned(OxDbDwgFiler* filer, int) {
    return filer->filerStatus();
}
Quarn::ErrorStatus VyreImpObj::dwgOutFieldsVersioned(OxDbDwgFiler* filer, int) const {
    return filer->filerStatus();
}
Quarn::ErrorStatus VyreImpObj::dxfInFieldsVersioned(OxDbDxfFiler* filer, int) {
    return filer->filerStatus();
}
Quarn::ErrorStatus VyreImpObj::dxfOutFieldsVersioned(OxDbDxfFiler* filer, int) const {
    return filer->filerStatus();
}
