/*
 * Registers the drawing-object base class with the runtime and passes its write notifications to
 * the change recorder, together with the caller's change code and flags.
 */
#include "dbobject/base/VyreDbObject.h"

#include "Utils/ModuleText.h"
#include "frame/base/VyreDbChangeInformation.h"

VYRE_DEFINE_CLASS(VyreDbObject, KivDbObject, .creator = oxrxCreate<VyreDbObject>, .dxfName = u"VYRE_OBJECT",
                  .module = vyreResourceModule)
template class VyreVersionedFiling<VyreDbObject, KivDbObject>;

void VyreDbObject::assertWriteEnabled(std::uint32_t changeCode, bool autoUndo, bool recordModified) {
    VyreDbChangeInformation::recordChange(this, changeCode, autoUndo, recordModified);
}
