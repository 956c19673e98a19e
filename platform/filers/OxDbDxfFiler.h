#pragma once

#include "runtime/ErrorStatus.h"
#include "runtime/resbuf.h"

class OxDbDatabase;

// Carries an object's fields as groups of code and value. Only lists of groups in memory exist; there are no DXF files.
class OxDbDxfFiler {
public:
    enum Type { kFileFiler = 0, kOtherFiler = 1, kBagFiler = 3 };

    virtual ~OxDbDxfFiler() = default;

    virtual Type filerType() const = 0;
    virtual Quarn::ErrorStatus filerStatus() const = 0;
    virtual OxDbDatabase* database() const { return nullptr; }
    virtual void setError(Quarn::ErrorStatus status, const CString& text) = 0;

    virtual Quarn::ErrorStatus writeItem(int code, std::int64_t value) = 0;
    virtual Quarn::ErrorStatus writeItem(int code, double value) = 0;
    virtual Quarn::ErrorStatus writeItem(int code, const char16_t* text) = 0;
    Quarn::ErrorStatus writeItem(int code, int value) { return writeItem(code, std::int64_t{value}); }

    // True when the next group is 100 with that name, which is then taken. Else nothing is taken.
    virtual bool atSubclassData(const char16_t* name) = 0;
    // The text of `item` belongs to the filer. At the end: code 0 and no error.
    virtual Quarn::ErrorStatus readItem(resbuf& item) = 0;
    // The item just read comes again.
    virtual void pushBackItem() = 0;
};
