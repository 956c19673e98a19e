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

class VyreDbDictRecord : public VyreVersionedFiling<VyreDbDictRecord, KivDbDictRecord>,
                         public VyreTypedOpen<VyreDbDictRecord> {
    VYRE_DECLARE_CLASS(VyreDbDictRecord);
    using VyreVersionedFiling::VyreVersionedFiling;

    // Empty for anything but a text style.
    static CString getTextStyleName(OxDbObjectId textStyle);
};

class VyreDbVars : public VyreVersionedFiling<VyreDbVars, KivDbVars>, public VyreTypedOpen<VyreDbVars> {
    VYRE_DECLARE_CLASS(VyreDbVars);
    using VyreVersionedFiling::VyreVersionedFiling;
};

class VyreDict : public KivDict {
    VYRE_DECLARE_CLASS(VyreDict);
    using KivDict::KivDict;
};
