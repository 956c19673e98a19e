#pragma once

#include "geometry/OxArray.h"
#include "runtime/OxRxClass.h"

class OxDbObject;

// Tells the host what kind of change an object open for write goes through. The host owns what is in an object's list
// and frees it at the end of closing.
class OxDbChangeInformation : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(OxDbChangeInformation);
};

// Like `assertWriteEnabled`, but null in place of an exception when the object isn't writable or in no drawing.
OxArray<OxDbChangeInformation*>* oxdbAssertWriteEnabledExtended(OxDbObject* object, bool autoUndo, bool recordModified);

// Null when nobody asked for a list in this open. `modified`: the object was modified.
void oxdbGetOxDbChangeInformationArray(const OxDbObject* object, const OxArray<OxDbChangeInformation*>*& changes,
                                       bool& modified);
