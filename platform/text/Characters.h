#pragma once

#include <string_view>

// Case and classes of single UTF-16 code units, as Unicode defines them. Locales have no influence.
//
// Changing case never changes the length of a string: a code unit without an upper or lower case that is also a single
// code unit is left unchanged. That applies to "ß" and to surrogates.

char16_t upperOfNonAscii(char16_t character) noexcept;
char16_t lowerOfNonAscii(char16_t character) noexcept;

inline char16_t toUpper(char16_t c) noexcept {
    return c >= 0x80 ? upperOfNonAscii(c) : c >= u'a' && c <= u'z' ? char16_t(c - 32) : c;
}
inline char16_t toLower(char16_t c) noexcept {
    return c >= 0x80 ? lowerOfNonAscii(c) : c >= u'A' && c <= u'Z' ? char16_t(c + 32) : c;
}

bool isLetter(char16_t character) noexcept;
// Only 0 to 9.
constexpr bool isDigit(char16_t c) noexcept {
    return c >= u'0' && c <= u'9';
}
// Returns the value of a hexadecimal digit, or -1 for other characters.
constexpr int hexDigitValue(char16_t c) noexcept {
    if (isDigit(c)) return c - u'0';
    if (c >= u'a' && c <= u'f') return c - u'a' + 10;
    return c >= u'A' && c <= u'F' ? c - u'A' + 10 : -1;
}
inline bool isLetterOrDigit(char16_t c) noexcept {
    return isDigit(c) || isLetter(c);
}
constexpr bool isWhiteSpace(char16_t c) noexcept {
    if (c < 0x80) return c == u' ' || (c >= 0x09 && c <= 0x0D);
    return c == 0x85 || c == 0xA0 || c == 0x1680 || (c >= 0x2000 && c <= 0x200A) || c == 0x2028 || c == 0x2029 ||
           c == 0x202F || c == 0x205F || c == 0x3000;
}
// Also returns true for an empty string.
bool isAllDigits(std::u16string_view text) noexcept;
// Returns whether the text contains any numeric character of Unicode, such as digits of other scripts, "½" or "²".
bool containsNumerals(std::u16string_view text) noexcept;
