#pragma once

#include "dbobject/base/TypedOpen.h"
#include "dbobject/base/VersionedFiling.h"
#include "frame/base/ClassRegistration.h"
#include "framework/KivDict.h"

// The product's layer on the framework's dictionary records and drawing variables. None of these has data of its own;
// what derives from one files its fields in the four `…Versioned` operations.

class VyreImpDictRecord : public VyreVersionedFiling<VyreImpDictRecord, KivImpDictRecord> {
    VYRE_DECLARE_CLASS(VyreImpDictRecord);
};

class VyreDbDictRecord
    : public VyreTypedOpen<VyreDbDictRecord, VyreVersionedFiling<VyreDbDictRecord, KivDbDictRecord>> {
    VYRE_DECLARE_CLASS(VyreDbDictRecord);
    using VyreTypedOpen::VyreTypedOpen;

    // Empty for anything but a text style.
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
