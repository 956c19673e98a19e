#pragma once

#include <optional>

#include "assoc/ScriptTexts.h"
#include "assoc/VyreDbScriptStringPool.h"
#include "dbobject/base/RecordFields.h"

class VyreRondalScriptParam;

// Files the strings of script parameters. Class versions 809 to 816 file the string's number in the drawing's string
// pool (VyreDbScriptStringPool); all others file the string itself. The pool is opened only once, so use one object for
// all parameters of a map.
class ScriptParamTexts {
public:
    ScriptParamTexts(OxDbDwgFiler* filer, int version);

    void file(FieldWriter& record, VyreScriptText use, const CString& text) const;
    void file(FieldReader& record, VyreScriptText use, CString& text) const;

private:
    const bool byNumber_;
    std::optional<SmartObject<VyreDbScriptStringPool>> pool_;
};

// Reads and writes the record of a script parameter, in all class versions.
class ScriptParamRecord {
public:
    template <class Fields>
    static Quarn::ErrorStatus file(VyreRecordFields<Fields>& record, VyreRondalScriptParam& param,
                                   const ScriptParamTexts& texts);
};
