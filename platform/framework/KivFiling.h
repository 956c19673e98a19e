#pragma once

#include "filers/OxDbDwgFiler.h"

// Put a scope around code that reads an object's fields. If reading fails, the innermost scope writes the name of its
// class to the debug output. This is the quickest way to find a damaged record.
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
    bool isReported_ = false;  // an inner scope has written the name of its class
    static KivFilingScope* innermost_;
};

// Returns the message that says why the product's objects can't be read from DXF files.
const CString& kivDxfRefusal();
