#include "assoc/ScriptTexts.h"

#include <unordered_set>

const CString& vyreInternScriptText(VyreScriptText use, const CString& text) {
    static std::unordered_set<CString> texts[4];
    return *texts[static_cast<int>(use)].insert(text).first;
}
