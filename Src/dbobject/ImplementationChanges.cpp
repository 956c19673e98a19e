#include "dbobject/ImplementationChanges.h"

#include "dbobject/base/VyreDbObject.h"
#include "frame/base/VyreDbChangeInformation.h"
#include "settings/tree/VyreDbTreeNode.h"

void recordImplementationChange(KivImpObj& implementation, std::uint32_t changeCode, bool autoUndo,
                                bool recordModified) {
    OxDbObject* const owner = implementation.dbObject();
    if (oxrxCast<VyreDbTreeNode>(owner) || oxrxCast<VyreDbObject>(owner))
        VyreDbChangeInformation::recordChange(owner, changeCode, autoUndo, recordModified);
    else
        implementation.assertWriteEnabled(autoUndo, recordModified);
}
