#pragma once

#include "text/CArray.h"
#include "text/CString.h"

// The resource manager's list of strings. It holds, for example, the classes that a property set applies to.
class KivRmStringList {
public:
    // Appends a string. The flag has no effect; callers always pass true.
    void add(const CString& text, bool = true) { texts_.Add(text); }
    int count() const { return texts_.GetSize(); }
    const CString& at(int index) const { return texts_[index]; }

private:
    CArray<CString> texts_;
};
