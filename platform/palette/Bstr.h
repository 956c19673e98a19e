#pragma once

#include <cstddef>
#include <cstdint>

#include "text/TextView.h"

// A string that is passed between modules: UTF-16 characters with their length in bytes before them and a null
// character after them. A null pointer is valid and means the empty string. Copies are exact, even if the string
// contains null characters or has an odd number of bytes.
using BSTR = char16_t*;

// Returns null if `text` is null or if memory runs out.
BSTR SysAllocString(const char16_t* text);
// If the source is null, the caller must fill in the characters.
BSTR SysAllocStringLen(const char16_t* text, std::uint32_t length);
BSTR SysAllocStringByteLen(const char* bytes, std::uint32_t size);
std::uint32_t SysStringLen(const char16_t* text);
std::uint32_t SysStringByteLen(const char16_t* text);
void SysFreeString(BSTR text);

inline std::u16string_view viewOfBstr(const char16_t* text) {
    return {text ? text : u"", SysStringLen(text)};
}

// For tests. `livingBstrs` returns how many strings exist. `failBstrAt` makes the n-th allocation from now fail, or
// none if n is 0. It returns whether the failure that was set before is still to come.
int livingBstrs();
bool failBstrAt(int n);
