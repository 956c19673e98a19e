#pragma once

#include <vector>

#include "runtime/ErrorStatus.h"
#include "text/CString.h"

class OxDbDwgFiler;

// The values that users can choose for a script parameter: a list of named numbers.
//
// The list may contain the same name or number several times. Look-ups find the first entry.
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

    // Return false if there is no such entry. The arguments are then left unchanged.
    bool getEntryAt(int position, CString& name, CString& displayText, std::int32_t& value) const;
    bool getEntryByValue(std::int32_t value, CString& name, CString& displayText) const;
    bool setTextsByValue(std::int32_t value, const CString& name, const CString& displayText);

    // Reading appends to the list.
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
