#pragma once

#include "machine/CFile.h"

// A text file in one of four encodings. After opening the file, the caller sets the public members.
//
// If `unicodeEscapes` is set, characters that the ANSI code page doesn't contain are written in the form "\U+00E9", and
// such escapes are converted back when they are read. If `crlf` is set, lines end with CR LF. If it isn't, lines end
// with LF, and a CR before it is part of the line.
class OxCStdioFile : public CStdioFile {
public:
    enum Encoding : std::int32_t { ansi = 1, utf8, utf16Little, utf16Big };

    using CStdioFile::CStdioFile;

    void WriteString(const char16_t* text) override;
    bool ReadString(CString& line) override;
    char16_t* ReadString(char16_t* buffer, std::uint32_t max) override;

    // If this isn't an `Encoding`, nothing is read or written.
    std::int32_t encoding = ansi;
    bool unicodeEscapes = false;
    bool crlf = false;

    // An optional buffer of the caller, in which `WriteString` collects its output. The caller must write the bytes
    // that remain in the buffer at the end.
    unsigned char* writeBuffer = nullptr;
    std::uint32_t writeBufferSize = 0;
    std::uint32_t writeBufferUsed = 0;

    // Read one character in that encoding. Return false at the end of the file. A character that is invalid is returned
    // as 0.
    bool readAnsiChar(char16_t& character);
    bool readUtf8Char(char16_t& character);
    bool readUtf16Char(char16_t& character);
    // Called after a "\" was read. If it begins an escape, reads the rest of the escape. Otherwise returns false and
    // leaves the file's position unchanged.
    bool readUnicodeEscape(char16_t& character);

private:
    bool readCharacter(char16_t& character);
    bool readByte(char16_t& character);
    // If `crlf` is set and a line feed follows a carriage return, returns only the line feed.
    template <class ReadNext>
    void joinLineEnd(char16_t& character, ReadNext&& read);
    int convert(char32_t character, char* bytes) const;

    char16_t lowSurrogate_ = 0;  // second half of the last character; returned next
};

// Converts an escape of seven characters, such as "\U+00E9". Returns false if the text doesn't begin with one.
bool parseUnicodeEscape(const char* text, char16_t& character);
