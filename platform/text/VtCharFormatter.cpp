/*
 * Encodes one character in two steps. It is first expanded to one or two UTF-16 code units, and
 * these are then converted to the requested encoding and copied only if all bytes fit.
 */
#include "text/VtCharFormatter.h"

#include <cstdio>
#include <cstring>
#include <string>

#include "text/Encodings.h"

namespace {

std::u16string unitsOf(char32_t character, bool crlf) {
    if (character == U'\n' && crlf) return u"\r\n";
    if (character < 0x10000) return {static_cast<char16_t>(character)};
    if (character > 0x10FFFF) return u"\uFFFD";
    // 0xD7C0 is 0xD800 less 0x10000 >> 10, so the offset needn't be subtracted first: U+1F600
    // gives 0xD7C0 + 0x7D = 0xD83D and 0xDC00 + 0x200 = 0xDE00.
    return {static_cast<char16_t>(0xD7C0 + (character >> 10)), static_cast<char16_t>(0xDC00 + (character & 0x3FF))};
}

int put(const std::string& bytes, char* destination, int size) {
    const int count = static_cast<int>(bytes.size());
    if (count > size) return 0;
    std::memcpy(destination, bytes.data(), bytes.size());
    return count;
}

}  // namespace

int VtCharFormatter::wcharToAnsiOrUtf8(char32_t character, char* destination, int size, bool ansi, bool escapes,
                                       bool crlf) {
    const std::u16string units = unitsOf(character, crlf);
    if (!ansi) return put(utf8Of(units), destination, size);
    if (escapes && units.size() == 1 && !isInAnsiPage(units[0])) {
        // Holds exactly seven characters and the terminating null. The test for a single unit
        // limits the number to four digits.
        char escape[8];
        std::snprintf(escape, sizeof escape, "\\U+%04X", static_cast<unsigned>(units[0]));
        return put(escape, destination, size);
    }
    return put(ansiOf(units), destination, size);
}

int VtCharFormatter::wcharToUtf16(char32_t character, char* destination, int size, bool littleEndian, bool crlf) {
    return put(utf16Of(unitsOf(character, crlf), littleEndian ? std::endian::little : std::endian::big), destination,
               size);
}
