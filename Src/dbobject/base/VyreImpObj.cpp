/*
 * Passes write requests on to the owning object if that is a VyreDbObject, which takes the change
 * code; for another owner, the base class's call drops the code.
 */
#include "dbobject/base/VyreImpObj.h"

#include "Utils/ModuleText.h"
#include "dbobject/base/VyreDbObject.h"

VYRE_DEFINE_CLASS(VyreImpObj, KivImpObj, .creator = oxrxCreate<VyreImpObj>, .module = vyreResourceModule)
template class VyreVersionedFiling<VyreImpObj, KivImpObj>;

void VyreImpObj::assertWriteEnabled(std::uint32_t changeCode, bool autoUndo, bool recordModified) {
    if (VyreDbObject* object = VyreDbObject::cast(dbObject()))
        object->assertWriteEnabled(changeCode, autoUndo, recordModified);
    else
        KivImpObj::assertWriteEnabled(autoUndo, recordModified);
}
