#pragma once

#include <cstdint>

#include "text/CArray.h"
#include "text/CString.h"

struct VyreDataString {
    std::uint32_t code = 0;
    KivRmCString first;
    KivRmCString second;
};

// A list of records, each with a code and two strings. The search functions respect upper and lower case. They copy the
// first matching record to `found` and return its index, or return -1.
class VyreDataStringArray : public CArray<VyreDataString, VyreDataString> {
public:
    std::int64_t find(std::uint32_t code, VyreDataString& found) const;
    // Searches for the second string of the records.
    std::int64_t find(const CString& second, VyreDataString& found) const;
    // Adds the record unless the list has a record with the same second string. If the second string is empty, the
    // first strings are compared instead. If both are empty, the record is always added.
    void addIfAbsent(const VyreDataString& record);
};
