#include "assoc/VyreRondalScriptParamEnumList.h"

#include <algorithm>

#include "assoc/ScriptTexts.h"
#include "framework/KivFiling.h"

void VyreRondalScriptParamEnumList::add(const CString& name, const CString& displayText, std::int32_t value) {
    entries_.push_back({vyreInternScriptParameterName(name), vyreInternScriptSecondaryName(displayText), value});
}

bool VyreRondalScriptParamEnumList::getEntryAt(int position, CString& name, CString& displayText,
                                               std::int32_t& value) const {
    if (position < 0 || position >= count()) return false;
    const Entry& entry = entries_[position];
    name = entry.name;
    displayText = entry.displayText;
    value = entry.value;
    return true;
}

bool VyreRondalScriptParamEnumList::getEntryByValue(std::int32_t value, CString& name, CString& displayText) const {
    const auto found = std::ranges::find(entries_, value, &Entry::value);
    if (found == entries_.end()) return false;
    name = found->name;
    displayText = found->displayText;
    return true;
}

bool VyreRondalScriptParamEnumList::setTextsByValue(std::int32_t value, const CString& name,
                                                    const CString& displayText) {
    const auto found = std::ranges::find(entries_, value, &Entry::value);
    if (found == entries_.end()) return false;
    found->name = name;
    found->displayText = displayText;
    return true;
}

Quarn::ErrorStatus VyreRondalScriptParamEnumList::dwgInFields(OxDbDwgFiler* filer, int) {
    std::uint32_t count = 0;
    for (filer->readUInt32(count); count && !filer->filerStatus(); --count) {
        Entry entry;
        filer->readText(entry.name);
        filer->readText(entry.displayText);
        if (!filer->readInt32(entry.value)) add(entry.name, entry.displayText, entry.value);
    }
    return filer->filerStatus();
}

Quarn::ErrorStatus VyreRondalScriptParamEnumList::dwgOutFields(OxDbDwgFiler* filer, int) const {
    filer->writeUInt32(static_cast<std::uint32_t>(entries_.size()));
    for (const auto& [name, displayText, value] : entries_) {
        filer->writeText(name);
        filer->writeText(displayText);
        filer->writeInt32(value);
    }
    return filer->filerStatus();
}
