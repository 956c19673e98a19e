#pragma once

#include "filers/OxDbDwgFiler.h"

// Open while an object reads its fields. Of nested scopes the innermost one whose reading fails names its class in the
// debug output: the quickest way to a damaged record.
class KivFilingScope {
public:
    KivFilingScope(const OxDbDwgFiler* filer, const OxRxObject* /*object*/, const OxRxClass* oxClass)
        : filer_(filer), class_(oxClass), outer_(innermost_) {
        innermost_ = this;
    }
    ~KivFilingScope() {
        innermost_ = outer_;
        if (filer_->filerStatus()) [[unlikely]]
            report();
    }
    KivFilingScope(const KivFilingScope&) = delete;
    KivFilingScope& operator=(const KivFilingScope&) = delete;

private:
    void report() const noexcept;

    const OxDbDwgFiler* const filer_;
    const OxRxClass* const class_;
    KivFilingScope* const outer_;
    bool isReported_ = false;  // by an inner scope
    static KivFilingScope* innermost_;
};

// Why product objects are not read from DXF files.
const CString& kivDxfRefusal();
