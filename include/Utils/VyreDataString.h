#pragma once

#include <cstdint>

#include "text/CArray.h"
#include "text/CString.h"

struct VyreDataString {
    std::uint32_t code = 0;
    KivRmCString first;
    KivRmCString second;
};

// Codes with their texts. Searches compare exactly, answer the index or -1, and copy what they find.
class VyreDataStringArray : public CArray<VyreDataString, VyreDataString> {
public:
    std::int64_t find(std::uint32_t code, VyreDataString& found) const;
    // By the second text.
    std::int64_t find(const CString& second, VyreDataString& found) const;
    // Unless there is one with the same second text or, for a record without one, the same first text. A record
    // without any text is always added.
    void addIfAbsent(const VyreDataString& record);
};
