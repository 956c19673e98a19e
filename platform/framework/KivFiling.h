#pragma once

#include "filers/OxDbDwgFiler.h"

// Open while an object reads its fields. The innermost scope names the class whose record is being read, which is the
// quickest way to a damaged one.
class KivFilingScope {
public:
    KivFilingScope(const OxDbDwgFiler* filer, const OxRxObject* object, const OxRxClass* oxClass)
        : filer(filer), object(object), oxClass(oxClass), outer_(innermost_) {
        innermost_ = this;
    }
    ~KivFilingScope() {
        if (!failed_ && filer->filerStatus()) failed_ = oxClass;
        innermost_ = outer_;
    }
    KivFilingScope(const KivFilingScope&) = delete;
    KivFilingScope& operator=(const KivFilingScope&) = delete;

    static const KivFilingScope* innermost() { return innermost_; }
    // The innermost class whose reading failed since the last question.
    static const OxRxClass* takeFailedClass();

    const OxDbDwgFiler* const filer;
    const OxRxObject* const object;
    const OxRxClass* const oxClass;

private:
    const KivFilingScope* const outer_;
    static const KivFilingScope* innermost_;
    static const OxRxClass* failed_;
};

// All texts of the product go through this pair. A failed read leaves the text unchanged.
inline Quarn::ErrorStatus kivWriteText(OxDbDwgFiler* filer, const CString& text) {
    return filer->writeText(text);
}
inline Quarn::ErrorStatus kivReadText(OxDbDwgFiler* filer, CString& text) {
    return filer->readText(text);
}

// Why product objects are not read from DXF files.
const CString& kivDxfRefusal();
