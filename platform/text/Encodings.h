#pragma once

#include <bit>
#include <string>
#include <string_view>

#include "text/CString.h"

// Convert between bytes and text. Damaged input becomes U+FFFD and never causes an exception. A byte-order mark is
// treated as part of the text.

CString textOfUtf8(std::string_view bytes);
std::string utf8Of(std::u16string_view text);

// Converting to UTF-16 and back changes nothing, not even unpaired surrogates.
CString textOfUtf16(std::string_view bytes, std::endian order = std::endian::little);
std::string utf16Of(std::u16string_view text, std::endian order = std::endian::little);

// The ANSI code page of the whole process. It is 1252 until it is set. A character that the page lacks becomes "?".
int ansiPage();
// Returns false and changes nothing if the page is unknown. Pages 932, 936, 949 and 950 also have two-byte characters.
bool setAnsiPage(int number);
// Returns whether the byte is the first of a two-byte character.
bool isAnsiLeadByte(unsigned char byte);
CString textOfAnsi(std::string_view bytes);
std::string ansiOf(std::u16string_view text);
bool isInAnsiPage(char16_t character);
