#pragma once

#include <optional>

#include "assoc/ScriptTexts.h"
#include "assoc/VyreDbScriptStringPool.h"
#include "dbobject/base/RecordFields.h"

class VyreRondalScriptParam;

// The texts of script parameters while they are filed: as they are, or by their numbers in the drawing's string pool
// for the versions that had one. The pool is opened once, so one object serves all parameters of a map.
class ScriptParamTexts {
public:
    ScriptParamTexts(OxDbDwgFiler* filer, int version);

    void file(FieldWriter& record, VyreScriptText use, const CString& text) const;
    void file(FieldReader& record, VyreScriptText use, CString& text) const;

private:
    const bool byNumber_;
    std::optional<SmartObject<VyreDbScriptStringPool>> pool_;
};

// How a parameter is filed, in all of its versions.
class ScriptParamRecord {
public:
    template <class Fields>
    static Quarn::ErrorStatus file(VyreRecordFields<Fields>& record, VyreRondalScriptParam& param,
                                   const ScriptParamTexts& texts);
};
