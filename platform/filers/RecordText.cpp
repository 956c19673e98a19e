/*
 * Turns hexadecimal values and quoted strings into parts of an ASCII line and parses them back.
 * Each reader cuts what it has consumed from the front of the caller's view, so the readers must
 * be called in the order in which the values were written.
 */
#include "filers/RecordText.h"

#include <algorithm>

// The highest digit comes first: 0x2F with 4 digits gives "002F".
void appendHex(std::string& line, unsigned value, int digits) {
    while (digits--) line += "0123456789ABCDEF"[value >> 4 * digits & 15];
}

void appendQuoted(std::string& line, std::u16string_view text) {
    line += " \"";
    for (const char16_t c : text)
        if (c == u'"' || c == u'\\')
            (line += '\\') += static_cast<char>(c);
        else if (c >= 0x20 && c < 0x7F)
            line += static_cast<char>(c);
        else
            appendHex(line += "\\u", c, 4);
    line += '"';
}

bool takeHex(std::string_view& line, std::size_t digits, unsigned& value) {
    if (line.size() < digits) return false;
    const char* const end = line.data() + digits;
    // `from_chars` stops at the first character that isn't a hexadecimal digit, so "00G1" fails.
    const bool whole = std::from_chars(line.data(), end, value, 16).ptr == end;
    line.remove_prefix(digits);
    return whole;
}

bool takeQuoted(std::string_view& line, std::u16string& text) {
    if (!line.starts_with(" \"")) return false;
    line.remove_prefix(2);
    while (!line.empty()) {
        unsigned c = static_cast<unsigned char>(line.front());
        line.remove_prefix(1);
        if (c == '"') return true;
        if (c == '\\') {
            if (line.empty()) return false;
            c = static_cast<unsigned char>(line.front());
            line.remove_prefix(1);
            if (c == 'u' && !takeHex(line, 4, c)) return false;
        }
        text += static_cast<char16_t>(c);
    }
    return false;
}

bool takeLine(std::string_view& text, std::string_view& line) {
    if (text.empty()) return false;
    // Without a line break, `find` returns npos and the whole rest is the line. `min` then keeps
    // the removal within the text.
    line = text.substr(0, text.find('\n'));
    text.remove_prefix(std::min(text.size(), line.size() + 1));
    return true;
}
