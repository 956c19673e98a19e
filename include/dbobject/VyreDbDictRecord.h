#pragma once

#include "dbobject/base/TypedOpen.h"
#include "dbobject/base/VersionedFiling.h"
#include "frame/base/ClassRegistration.h"
#include "framework/KivDict.h"

// Base classes for records in a drawing's dictionaries, and for objects that contain variables of a drawing. They have
// no data. Derived classes write and read their fields in the four functions whose names end with "Versioned"
// (base/VersionedFiling.h).

class VyreImpDictRecord : public VyreVersionedFiling<VyreImpDictRecord, KivImpDictRecord> {
    VYRE_DECLARE_CLASS(VyreImpDictRecord);
};

class VyreDbDictRecord
    : public VyreTypedOpen<VyreDbDictRecord, VyreVersionedFiling<VyreDbDictRecord, KivDbDictRecord>> {
    VYRE_DECLARE_CLASS(VyreDbDictRecord);
    using VyreTypedOpen::VyreTypedOpen;

    // Returns an empty string if the object isn't a text style.
    static CString getTextStyleName(OxDbObjectId textStyle);
};

class VyreDbVars : public VyreTypedOpen<VyreDbVars, VyreVersionedFiling<VyreDbVars, KivDbVars>> {
    VYRE_DECLARE_CLASS(VyreDbVars);
    using VyreTypedOpen::VyreTypedOpen;
};

class VyreDict : public KivDict {
    VYRE_DECLARE_CLASS(VyreDict);
    using KivDict::KivDict;
};
