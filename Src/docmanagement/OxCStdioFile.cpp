#include "docmanagement/OxCStdioFile.h"

#include "text/Characters.h"
#include "text/Encodings.h"
#include "text/VtCharFormatter.h"

// --- reading ---

template <class ReadNext>
void OxCStdioFile::joinLineEnd(char16_t& unit, ReadNext&& read) {
    if (!crlf || unit != u'\r') return;
    const std::uint64_t position = GetPosition();
    if (char16_t next; read(next) && next == u'\n')
        unit = next;
    else
        Seek(position, begin);
}

bool parseUnicodeEscape(const char* text, char16_t& character) {
    if (text[0] != '\\' || (text[1] | 0x20) != 'u' || text[2] != '+') return false;
    int number = 0;
    for (int i = 3; i < 7; ++i) {
        const int digit = hexDigitValue(static_cast<unsigned char>(text[i]));
        if (digit < 0) return false;
        number = number * 16 + digit;
    }
    character = static_cast<char16_t>(number);
    return true;
}

bool OxCStdioFile::readUnicodeEscape(char16_t& character) {
    const std::uint64_t position = GetPosition();
    char text[7] = {'\\'};
    if (Read(text + 1, 6) == 6 && parseUnicodeEscape(text, character)) return true;
    Seek(position, begin);
    return false;
}

bool OxCStdioFile::readAnsiChar(char16_t& character) {
    char bytes[2];
    if (Read(bytes, 1) == 0) return false;
    const auto lead = static_cast<unsigned char>(bytes[0]);
    if (lead < 0x80) {
        character = lead;
        joinLineEnd(character, [&](char16_t& next) { return readByte(next); });
        if (character == u'\\' && unicodeEscapes) readUnicodeEscape(character);
        return true;
    }
    const int size = isAnsiLeadByte(lead) ? 2 : 1;
    if (size == 2 && Read(bytes + 1, 1) == 0) return false;
    const CString text = textOfAnsi({bytes, static_cast<std::size_t>(size)});
    character = text.GetLength() == 1 ? text[0] : u'\0';
    return true;
}

bool OxCStdioFile::readUtf8Char(char16_t& character) {
    char bytes[4];
    if (Read(bytes, 1) == 0) return false;
    const auto lead = static_cast<unsigned char>(bytes[0]);
    if (lead < 0x80) {
        character = lead;
        joinLineEnd(character, [&](char16_t& next) { return readByte(next); });
        return true;
    }
    const std::uint32_t size = lead >= 0xF0 ? 4 : lead >= 0xE0 ? 3 : lead >= 0xC0 ? 2 : 1;
    const std::uint32_t read = 1 + (size > 1 ? Read(bytes + 1, size - 1) : 0);
    const CString text = textOfUtf8({bytes, read});
    const bool isPair = text.GetLength() == 2 && text[0] >= 0xD800 && text[0] < 0xDC00;
    character = text.GetLength() == 1 || isPair ? text[0] : u'\0';
    if (isPair) lowSurrogate_ = text[1];
    return true;
}

bool OxCStdioFile::readUtf16Char(char16_t& character) {
    const auto readUnit = [&](char16_t& unit) {
        unsigned char bytes[2];
        if (Read(bytes, 2) < 2) return false;
        const int low = encoding == utf16Big;
        unit = static_cast<char16_t>(bytes[low] | bytes[1 - low] << 8);
        return true;
    };
    if (!readUnit(character)) return false;
    joinLineEnd(character, readUnit);
    return true;
}

bool OxCStdioFile::readByte(char16_t& character) {
    unsigned char byte;
    if (Read(&byte, 1) == 0) return false;
    character = byte;
    return true;
}

bool OxCStdioFile::readCharacter(char16_t& character) {
    if (lowSurrogate_) {
        character = std::exchange(lowSurrogate_, u'\0');
        return true;
    }
    switch (encoding) {
        case ansi:
            return readAnsiChar(character);
        case utf8:
            return readUtf8Char(character);
        case utf16Little:
        case utf16Big:
            return readUtf16Char(character);
        default:
            return false;
    }
}

bool OxCStdioFile::ReadString(CString& line) {
    line.Empty();
    for (char16_t character; readCharacter(character); line += character)
        if (character == u'\n') return true;
    return !line.IsEmpty();
}

char16_t* OxCStdioFile::ReadString(char16_t* buffer, std::uint32_t max) {
    if (max == 0) return nullptr;
    std::uint32_t count = 0;
    while (count + 1 < max && readCharacter(buffer[count]))
        if (buffer[count++] == u'\n') break;
    buffer[count] = 0;
    return count ? buffer : nullptr;
}

// --- writing ---

int OxCStdioFile::convert(char32_t character, char* bytes) const {
    switch (encoding) {
        case ansi:
        case utf8:
            return VtCharFormatter::wcharToAnsiOrUtf8(character, bytes, 8, encoding == ansi, unicodeEscapes, crlf);
        case utf16Little:
        case utf16Big:
            return VtCharFormatter::wcharToUtf16(character, bytes, 8, encoding == utf16Little, crlf);
        default:
            return 0;
    }
}

void OxCStdioFile::WriteString(const char16_t* text) {
    constexpr std::uint32_t most = 8;  // maximum number of bytes for a character
    const bool isBuffered = writeBuffer && writeBufferSize >= most;
    const auto empty = [&] {
        if (writeBufferUsed) Write(writeBuffer, writeBufferUsed);
        writeBufferUsed = 0;
    };
    if (writeBuffer && !isBuffered) empty();

    for (; *text; ++text) {
        char32_t character = *text;
        // In UTF-8, the two halves of a surrogate pair are written as one character. In the other encodings, each half
        // is written separately.
        if (encoding == utf8 && (text[0] & 0xFC00) == 0xD800 && (text[1] & 0xFC00) == 0xDC00)
            character = 0x10000 + ((text[0] & 0x3FF) << 10) + (text[1] & 0x3FF), ++text;
        char bytes[most];
        const std::uint32_t count = convert(character, bytes);
        if (!isBuffered) {
            if (count) Write(bytes, count);
            continue;
        }
        if (writeBufferSize - writeBufferUsed < most) empty();
        std::copy_n(bytes, count, writeBuffer + writeBufferUsed);
        writeBufferUsed += count;
        if (writeBufferSize - writeBufferUsed <= most) empty();
    }
}
