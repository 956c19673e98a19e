#pragma once

#include "machine/CFile.h"

// A text file in one of four encodings. Whoever opens it sets the members.
//
// In ANSI text, `unicodeEscapes` stands for characters that the page lacks: "\U+00E9". With `crlf` a line ends in CR
// LF; without it, what stands before the line feed belongs to the line.
class OxCStdioFile : public CStdioFile {
public:
    enum Encoding : std::int32_t { ansi = 1, utf8, utf16Little, utf16Big };

    using CStdioFile::CStdioFile;

    void WriteString(const char16_t* text) override;
    bool ReadString(CString& line) override;
    char16_t* ReadString(char16_t* buffer, std::uint32_t max) override;

    // Any other number reads and writes nothing.
    std::int32_t encoding = ansi;
    bool unicodeEscapes = false;
    bool crlf = false;

    // Optional, the caller's: what is written gathers here. What is left in the end is the caller's to write.
    unsigned char* writeBuffer = nullptr;
    std::uint32_t writeBufferSize = 0;
    std::uint32_t writeBufferUsed = 0;

    // One character, by encoding; false at the end of the file. One that can't be read is 0.
    bool readAnsiChar(char16_t& character);
    bool readUtf8Char(char16_t& character);
    bool readUtf16Char(char16_t& character);
    // Right behind a "\": takes the escape, or leaves everything as it was.
    bool readUnicodeEscape(char16_t& character);

private:
    bool readCharacter(char16_t& character);
    bool readByte(char16_t& character);
    // A line feed behind a carriage return takes its place.
    template <class ReadNext>
    void joinLineEnd(char16_t& character, ReadNext&& read);
    int convert(char32_t character, char* bytes) const;

    char16_t lowSurrogate_ = 0;  // the second half of what was read last
};

// "\U+00E9", seven characters.
bool parseUnicodeEscape(const char* text, char16_t& character);
