#include "dbobject/base/VyreDbObject.h"

#include "dbobject/base/VersionedFiling.h"
#include "frame/base/VyreDbChangeInformation.h"

VYRE_DEFINE_CLASS(VyreDbObject, KivDbObject, .creator = oxrxCreate<VyreDbObject>, .dxfName = u"VYRE_OBJECT",
                  .module = u"VyrevBase130")

void VyreDbObject::assertWriteEnabled(std::uint32_t changeCode, bool autoUndo, bool recordModified) {
    VyreDbChangeInformation::recordChange(this, changeCode, autoUndo, recordModified);
}

Quarn::ErrorStatus VyreDbObject::dwgInFields(OxDbDwgFiler* filer) {
    assertWriteEnabled();
    return vyreDwgIn(
        filer, this, desc(), database(), [&] { return KivDbObject::dwgInFields(filer); },
        [&](int version) { return dwgInFieldsVersioned(filer, version); });
}

Quarn::ErrorStatus VyreDbObject::dwgOutFields(OxDbDwgFiler* filer) const {
    assertReadEnabled();
    return vyreDwgOut(
        filer, [&] { return KivDbObject::dwgOutFields(filer); },
        [&](int version) { return dwgOutFieldsVersioned(filer, version); });
}

Quarn::ErrorStatus VyreDbObject::dxfInFields(OxDbDxfFiler* filer) {
    assertWriteEnabled();
    return vyreDxfIn(
        filer, desc(), database(), [&] { return KivDbObject::dxfInFields(filer); },
        [&](int version) { return dxfInFieldsVersioned(filer, version); });
}

Quarn::ErrorStatus VyreDbObject::dxfOutFields(OxDbDxfFiler* filer) const {
    assertReadEnabled();
    return vyreDxfOut(
        filer, desc(), [&] { return KivDbObject::dxfOutFields(filer); },
        [&](int version) { return dxfOutFieldsVersioned(filer, version); });
}

Quarn::ErrorStatus VyreDbObject::dwgInFieldsVersioned(OxDbDwgFiler* filer, int) {
    return filer->filerStatus();
}
Quarn::ErrorStatus VyreDbObject::dwgOutFieldsVersioned(OxDbDwgFiler* filer, int) const {
    return filer->filerStatus();
}
Quarn::ErrorStatus VyreDbObject::dxfInFieldsVersioned(OxDbDxfFiler* filer, int) {
    return filer->filerStatus();
}
Quarn::ErrorStatus VyreDbObject::dxfOutFieldsVersioned(OxDbDxfFiler* filer, int) const {
    return filer->filerStatus();
}
