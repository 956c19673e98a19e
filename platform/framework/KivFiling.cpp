#include "framework/KivFiling.h"

#include <utility>

const KivFilingScope* KivFilingScope::innermost_ = nullptr;
const OxRxClass* KivFilingScope::failed_ = nullptr;

const OxRxClass* KivFilingScope::takeFailedClass() {
    return std::exchange(failed_, nullptr);
}

const CString& kivDxfRefusal() {
    static const CString text = u"Objects of this class cannot be read from a DXF file.";
    return text;
}
