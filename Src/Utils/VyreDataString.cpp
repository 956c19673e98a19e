/*
 * Finds records by their code or by `second`, and adds records that aren't there yet. A search
 * returns the position of the first match, or -1 with `found` unchanged.
 */
#include "Utils/VyreDataString.h"

#include <algorithm>

template <class Value>
static std::int64_t findBy(const VyreDataStringArray& array, Value VyreDataString::*field, const Value& value,
                           VyreDataString& found) {
    const auto record = std::ranges::find(array, value, field);
    if (record == array.end()) return -1;
    found = *record;
    return record - array.begin();
}

std::int64_t VyreDataStringArray::find(std::uint32_t code, VyreDataString& found) const {
    return findBy(*this, &VyreDataString::code, code, found);
}

std::int64_t VyreDataStringArray::find(const CString& second, VyreDataString& found) const {
    return findBy(*this, &VyreDataString::second, second, found);
}

void VyreDataStringArray::addIfAbsent(const VyreDataString& record) {
    // `first` identifies a record only if `second` is empty. If both are empty, the record is
    // added without a search.
    const auto field = record.second.IsEmpty() ? &VyreDataString::first : &VyreDataString::second;
    const bool hasText = !(record.*field).IsEmpty();
    if (!hasText || std::ranges::find(*this, record.*field, field) == end()) Add(record);
}
