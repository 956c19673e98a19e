/*
 * Keeps two texts in an implementation object and gives the database entity one pair of accessors
 * for them, which take a pointer to the wanted member. Both accessors assert that the entity is
 * open in the matching mode before they reach into the implementation.
 */
#include "dbobject/VyreDbRuntimeState.h"

#include "Utils/ModuleText.h"

VYRE_DEFINE_CLASS(VyreImpRuntimeState, VyreImpEnt, .creator = oxrxCreate<VyreImpRuntimeState>, .module = u"VyreLand130")
VYRE_DEFINE_CLASS(VyreDbRuntimeState, VyreDbEntity, .creator = oxrxCreate<VyreDbRuntimeState>,
                  .dxfName = u"VYRE_RUNTIMESTATE", .proxyFlags = VyreProxyFlags::entity, .module = vyreResourceModule)

Quarn::ErrorStatus VyreImpRuntimeState::dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) {
    const KivFilingScope scope(filer, this, VyreImpRuntimeState::desc());
    return VyreImpEnt::dwgInFieldsVersioned(filer, version);
}

void VyreImpRuntimeState::clearTexts() {
    value2.Empty();
    value1.Empty();
}

CString VyreDbRuntimeState::read(CString VyreImpRuntimeState::*text) const {
    assertReadEnabled();
    return impForRead()->*text;
}

void VyreDbRuntimeState::write(CString VyreImpRuntimeState::*text, const CString& value) {
    assertWriteEnabled();
    impForWrite()->*text = value;
}
