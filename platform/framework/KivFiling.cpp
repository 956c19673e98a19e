/*
 * Writes the debug message for a filing scope whose filer has failed.
 */
#include "framework/KivFiling.h"

#include "database/GuardedCall.h"
#include "machine/Desktop.h"

KivFilingScope* KivFilingScope::innermost_ = nullptr;

void KivFilingScope::report() const noexcept {
    // Comes before the return, so that the mark travels outwards: with three nested scopes, only
    // the innermost writes.
    if (outer_) outer_->isReported_ = true;
    if (isReported_) return;
    quietly([&] {
        writeDebugOutput(CString(class_->name()) + u" can't be read: " + quarnErrorStatusText(filer_->filerStatus()));
    });
}

const CString& kivDxfRefusal() {
    static const CString text = u"Objects of this class cannot be read from a DXF file.";
    return text;
}
