/*
 * Loads the localized unit words into a list and searches it in order, so the first of two equal
 * words wins.
 */
#include "units/UnitWordTable.h"

#include "Utils/ModuleText.h"

UnitWordTable::UnitWordTable(std::span<const UnitWords> words, TextView before) {
    for (const UnitWords& row : words)
        for (std::uint32_t id = row.firstTextId; id <= row.lastTextId; ++id)
            entries_.push_back({row.unit, CString(before) + vyreText(id)});
}

std::uint32_t UnitWordTable::find(std::u16string_view word) const {
    for (const Entry& entry : entries_)
        if (entry.text.CompareNoCase(word) == 0) return entry.unit;
    return 0;
}

std::uint32_t UnitWordTable::findWithBlank(std::u16string_view word) const {
    if (const std::uint32_t unit = find(word)) return unit;
    // Trimming first gives "m" and "  m" the same second lookup, " m".
    return find(u' ' + CString(word).Trim());
}
