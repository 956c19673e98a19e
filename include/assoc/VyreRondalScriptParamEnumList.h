#pragma once

#include <vector>

#include "runtime/ErrorStatus.h"
#include "text/CString.h"

class OxDbDwgFiler;

// The named numbers that a script parameter offers to choose from, in their order.
//
// Nothing keeps names or numbers from coming twice; questions about one take the first.
class VyreRondalScriptParamEnumList {
public:
    struct Entry {
        CString name, displayText;
        std::int32_t value = 0;
        bool operator==(const Entry&) const = default;
    };

    void add(const CString& name, const CString& displayText, std::int32_t value);
    int count() const { return static_cast<int>(entries_.size()); }
    const std::vector<Entry>& entries() const { return entries_; }

    // False, and the arguments stay, where there is no such entry.
    bool getEntryAt(int position, CString& name, CString& displayText, std::int32_t& value) const;
    bool getEntryByValue(std::int32_t value, CString& name, CString& displayText) const;
    bool setTextsByValue(std::int32_t value, const CString& name, const CString& displayText);

    // Reading appends.
    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer, int version);
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer, int version) const;

    bool operator==(const VyreRondalScriptParamEnumList&) const = default;

private:
    std::vector<Entry> entries_;
};

using VyreParameterEnum = VyreRondalScriptParamEnumList;
using VyreParameterEntryTable = VyreRondalScriptParamEnumList;

inline bool getParameterEntry(const VyreParameterEntryTable& table, int index, CString& name, CString& displayText,
                              std::int32_t& id) {
    return table.getEntryAt(index, name, displayText, id);
}
