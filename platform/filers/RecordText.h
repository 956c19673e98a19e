#pragma once

#include <charconv>
#include <string>
#include <string_view>

// Functions that write records as text and read them back. Values are separated by a single blank, and all characters
// are ASCII.
//
// The `take…` functions remove a value from the start of a line. They return false if the line doesn't begin with such
// a value.

void appendHex(std::string& line, unsigned value, int digits);
bool takeHex(std::string_view& line, std::size_t digits, unsigned& value);

// Writes text in quotes. Quotes and backslashes get a backslash in front. Characters that aren't printable ASCII are
// written as \uXXXX, including null characters and lone surrogates.
void appendQuoted(std::string& line, std::u16string_view text);
bool takeQuoted(std::string_view& line, std::u16string& text);

// Writes the number with the fewest digits from which it can be read back exactly.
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

// Removes the first line from the text, including its line break. Returns false at the end of the text.
bool takeLine(std::string_view& text, std::string_view& line);
