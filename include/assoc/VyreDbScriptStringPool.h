#pragma once

#include <unordered_map>
#include <vector>

#include "assoc/ScriptTexts.h"
#include "dbobject/base/VyreDbObject.h"

// The texts of a drawing's script parameters as the filing versions 809 to 816 kept them: once for each drawing, by
// number. It is read and kept; nothing enters new texts.
//
// It stands under "SCRIPT_STRING_POOL" among the drawing's named objects; `VyreDatabaseDataVyreBase` finds it.
class VyreDbScriptStringPool : public VyreDbObject {
    VYRE_DECLARE_CLASS(VyreDbScriptStringPool);

    // Empty, or -1, for what it doesn't hold.
    CString textAt(VyreScriptText use, std::int32_t index) const;
    std::int32_t indexOf(VyreScriptText use, const CString& text) const;

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;
    // The texts have no DXF form.
    Quarn::ErrorStatus dxfInFieldsVersioned(OxDbDxfFiler*, int) override { return Quarn::eNotImplementedYet; }
    Quarn::ErrorStatus dxfOutFieldsVersioned(OxDbDxfFiler*, int) const override { return Quarn::eNotImplementedYet; }

private:
    struct Texts {
        std::vector<CString> byIndex;
        std::unordered_map<CString, std::int32_t> indexes;  // of equal texts the first
    };
    Texts texts_[4];
};
