#include "frame/base/VyreDbChangeInformation.h"

#include <memory>

VYRE_DEFINE_CLASS(VyreDbChangeInformation, OxDbChangeInformation, .creator = oxrxCreate<VyreDbChangeInformation>,
                  .module = u"VyrevBase130")

void VyreDbChangeInformation::recordChange(OxDbObject* object, const std::uint32_t& code, bool autoUndo,
                                           bool recordModified) {
    recordChangeInformation(object, new VyreDbChangeInformation(code), autoUndo, recordModified);
}

void recordChangeInformation(OxDbObject* object, OxDbChangeInformation* change, bool autoUndo, bool recordModified) {
    std::unique_ptr<OxDbChangeInformation> owned(change);
    auto* changes = oxdbAssertWriteEnabledExtended(object, autoUndo, recordModified);
    if (changes && change) changes->append(owned.release());
}
