#pragma once

#include <cstddef>
#include <cstdint>

#include "text/TextView.h"

// A text that crosses module borders: UTF-16 characters with their length in bytes before them and a null character
// behind. Null is legal and reads as the empty text. Copies are exact, null characters and odd byte counts included.
using BSTR = char16_t*;

// Null for null, and when the heap has nothing left.
BSTR SysAllocString(const char16_t* text);
// Null text: the characters are left to the caller.
BSTR SysAllocStringLen(const char16_t* text, std::uint32_t length);
BSTR SysAllocStringByteLen(const char* bytes, std::uint32_t size);
std::uint32_t SysStringLen(const char16_t* text);
std::uint32_t SysStringByteLen(const char16_t* text);
void SysFreeString(BSTR text);

inline std::u16string_view viewOfBstr(const char16_t* text) {
    return {text ? text : u"", SysStringLen(text)};
}

// For tests: how many are alive, and the n-th allocation from now that fails (0: none). Answers whether the one that
// was to fail is still to come.
int livingBstrs();
bool failBstrAt(int n);
