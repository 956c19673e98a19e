#pragma once

#include <bit>
#include <string>
#include <string_view>

#include "text/CString.h"

// Bytes to text and back. Damaged input gives U+FFFD, never an exception. A byte-order mark stays in the text.

CString textOfUtf8(std::string_view bytes);
std::string utf8Of(std::u16string_view text);

// UTF-16 keeps every unit, lone surrogates too.
CString textOfUtf16(std::string_view bytes, std::endian order = std::endian::little);
std::string utf16Of(std::u16string_view text, std::endian order = std::endian::little);

// The ANSI page: one for the whole process, 1252 until set. A character that it lacks becomes "?".
int ansiPage();
// False, and no change, for an unknown page. 932, 936, 949 and 950 have characters of two bytes.
bool setAnsiPage(int number);
// Whether the byte begins a character of two bytes.
bool isAnsiLeadByte(unsigned char byte);
CString textOfAnsi(std::string_view bytes);
std::string ansiOf(std::u16string_view text);
bool isInAnsiPage(char16_t character);
