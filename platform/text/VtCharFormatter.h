#pragma once

// The host's character formatter: one character to the bytes of a text file.
//
// Both operations answer the bytes written, 0 where they don't fit; 8 always do. With `crlf` a line feed becomes CR LF.
// A character may be a whole code point or one UTF-16 unit.
class VtCharFormatter {
public:
    // With `escapes`, a character that the ANSI page lacks becomes \U+XXXX, which `OxCStdioFile` reads back. That form
    // holds one unit: pass surrogates one by one.
    static int wcharToAnsiOrUtf8(char32_t character, char* destination, int size, bool ansi, bool escapes, bool crlf);
    static int wcharToUtf16(char32_t character, char* destination, int size, bool littleEndian, bool crlf);
};
