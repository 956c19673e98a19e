#pragma once

#include <unordered_map>
#include <vector>

#include "assoc/ScriptTexts.h"
#include "dbobject/base/VyreDbObject.h"

// The strings of a drawing's script parameters, each with a number. Class versions 809 to 816 of the parameters file
// these numbers instead of the strings. The pool is read and written back, but new strings are never added.
//
// It is stored under "SCRIPT_STRING_POOL" in the drawing's named objects dictionary. `getScriptStringPoolId` of
// VyreDatabaseDataVyreBase finds it there.
class VyreDbScriptStringPool : public VyreDbObject {
    VYRE_DECLARE_CLASS(VyreDbScriptStringPool);

    // Return an empty string or -1 if the pool doesn't contain the number or the string.
    CString textAt(VyreScriptText use, std::int32_t index) const;
    std::int32_t indexOf(VyreScriptText use, const CString& text) const;

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;
    // The pool isn't filed in DXF.
    Quarn::ErrorStatus dxfInFieldsVersioned(OxDbDxfFiler*, int) override { return Quarn::eNotImplementedYet; }
    Quarn::ErrorStatus dxfOutFieldsVersioned(OxDbDxfFiler*, int) const override { return Quarn::eNotImplementedYet; }

private:
    struct Texts {
        std::vector<CString> byIndex;
        std::unordered_map<CString, std::int32_t> indexes;  // the first number of each string
    };
    Texts texts_[4];
};
