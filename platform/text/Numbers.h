#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <string_view>

#include "text/TextView.h"

// Read numbers from text. White space before the number is skipped. The decimal separator is always ".", whatever the
// locale.
//
// `rest` is set to the text after the number. If there is no number, the result is 0 and `rest` is the whole text. A
// number outside the range of its type becomes the nearest limit of that type.

// Also reads hexadecimal numbers such as "0x10", but not words such as "inf" and "nan". `isTooLarge` is set to true if
// the number was outside the range of `double`, and to false otherwise.
double readDouble(TextView text, std::u16string_view* rest = nullptr, bool* isTooLarge = nullptr);

// With base 0, "0x" at the start means hexadecimal, "0" octal, and anything else decimal.
std::int64_t readInteger(TextView text, int base = 0, std::u16string_view* rest = nullptr);

// Reads a decimal number and ignores everything after it.
int toInt(TextView text);

// A variable in which `scan` stores a value, with its type.
class ScanOutput {
public:
    template <std::integral T>
    requires(!std::same_as<T, bool>) ScanOutput(T* integer) : target(integer), bytes(sizeof(T)) {}
    ScanOutput(double* real) : target(real), isDouble(true) {}

    void* target;
    std::size_t bytes = sizeof(double);
    bool isDouble = false;
};

int scanItems(std::u16string_view text, std::u16string_view format, std::initializer_list<ScanOutput> outputs);

// Reads values from text as `sscanf` does. Supports the conversions d i u x o, f e g and c. Returns the number of
// values stored. Variables after the first failure are left unchanged. To check that nothing follows a number, scan for
// "%d%c": the result is then exactly 1.
template <class... T>
int scan(TextView text, TextView format, T*... outputs) {
    return scanItems(text, format, {ScanOutput(outputs)...});
}
