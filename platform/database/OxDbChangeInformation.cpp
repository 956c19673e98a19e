/*
 * Gives the host a list for each open object where it can describe changes. The list is part of
 * the object's open record, and `changesAsked` connects the two functions: the first sets it, and
 * the second returns the list only if it is set.
 */
#include "database/OxDbChangeInformation.h"

#include "database/ObjectAccess.h"
#include "runtime/HostRuntime.h"

OXRX_DEFINE_MEMBERS(OxDbChangeInformation)

static const HostClasses classes{{u"OxDbChangeInformation", u"OxRxObject"}};

OxArray<OxDbChangeInformation*>* oxdbAssertWriteEnabledExtended(OxDbObject* object, bool autoUndo,
                                                                bool recordModified) {
    if (!object || object->objectId().isNull() || !object->isWriteEnabled()) return nullptr;
    object->assertWriteEnabled(autoUndo, recordModified);
    OpenRecord& opened = ObjectAccess::opened(*object);
    opened.changesAsked = true;
    return &opened.changes;
}

void oxdbGetOxDbChangeInformationArray(const OxDbObject* object, const OxArray<OxDbChangeInformation*>*& changes,
                                       bool& modified) {
    const OpenRecord* opened = object ? ObjectAccess::openedOrNull(*object) : nullptr;
    // A requested list is returned even if it is still empty.
    changes = opened && opened->changesAsked ? &opened->changes : nullptr;
    modified = object && object->isModified();
}
