#pragma once

#include "geometry/OxArray.h"
#include "runtime/OxRxClass.h"

class OxDbObject;

// Describes to the host how an object that is open for write is being changed. The host owns the items in an object's
// list and deletes them after the object has been closed.
class OxDbChangeInformation : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(OxDbChangeInformation);
};

// Does the same as `assertWriteEnabled`, and returns the object's list. If the object isn't writable or is in no
// drawing, returns null instead of throwing.
OxArray<OxDbChangeInformation*>* oxdbAssertWriteEnabledExtended(OxDbObject* object, bool autoUndo, bool recordModified);

// `changes` is set to null if the list hasn't been requested since the object was opened. `modified` is set to true if
// the object has been modified.
void oxdbGetOxDbChangeInformationArray(const OxDbObject* object, const OxArray<OxDbChangeInformation*>*& changes,
                                       bool& modified);
