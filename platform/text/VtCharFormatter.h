#pragma once

// The host's character formatter: converts a character to the bytes of a text file.
//
// Both functions return the number of bytes written, or 0 if `size` is too small; 8 bytes are always enough. With
// `crlf`, a line feed becomes CR LF. A character is a whole code point or a single UTF-16 code unit.
class VtCharFormatter {
public:
    // With `escapes`, a character that the ANSI code page lacks is written as \U+XXXX, which `OxCStdioFile` can read.
    // This form has room for one code unit, so pass the two surrogates of a pair one after the other.
    static int wcharToAnsiOrUtf8(char32_t character, char* destination, int size, bool ansi, bool escapes, bool crlf);
    static int wcharToUtf16(char32_t character, char* destination, int size, bool littleEndian, bool crlf);
};
