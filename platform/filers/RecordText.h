#pragma once

#include <charconv>
#include <string>
#include <string_view>

// How records are written as text: values are separated by one blank, and everything is ASCII.
//
// `take…` takes a value off the front of a line and answers whether it was there.

void appendHex(std::string& line, unsigned value, int digits);
bool takeHex(std::string_view& line, std::size_t digits, unsigned& value);

// In quotes; \" \\ and \uXXXX for what isn't plain ASCII, null characters and lone surrogates included.
void appendQuoted(std::string& line, std::u16string_view text);
bool takeQuoted(std::string_view& line, std::u16string& text);

// The shortest digits that read back as the same number.
template <class Number>
void appendNumber(std::string& line, Number number) {
    char digits[40];
    (line += ' ').append(digits, std::to_chars(digits, std::end(digits), number).ptr);
}
template <class Number>
bool takeNumber(std::string_view& line, Number& number) {
    if (!line.starts_with(' ')) return false;
    const auto [end, error] = std::from_chars(line.data() + 1, line.data() + line.size(), number);
    line.remove_prefix(end - line.data());
    return error == std::errc();
}

// Takes a line with its end off a text; false at the end of the text.
bool takeLine(std::string_view& text, std::string_view& line);
