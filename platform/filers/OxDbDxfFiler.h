#pragma once

#include "runtime/ErrorStatus.h"
#include "runtime/resbuf.h"

class OxDbDatabase;

// Reads or writes the fields of an object as groups, each with a code and a value. The groups exist only in memory;
// there are no DXF files.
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

    // If the next group has code 100 and this name, skips it and returns true. Otherwise, returns false.
    virtual bool atSubclassData(const char16_t* name) = 0;
    // Reads the next group. Text in `item` belongs to the filer. At the end, the code is 0 and the status is `eOk`.
    virtual Quarn::ErrorStatus readItem(resbuf& item) = 0;
    // Makes the next call of `readItem` return the same item again.
    virtual void pushBackItem() = 0;
};
