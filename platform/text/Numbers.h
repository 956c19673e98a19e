#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <string_view>

#include "text/TextView.h"

// Reading numbers from text. White space in front is skipped, "." is the only decimal point, and no locale has a say.
//
// `rest` gets what stands behind the number, or the whole text where there is none; the answer is 0 then. A number
// outside its type takes the type's limit.

// Also "0x10". Words such as "inf" and "nan" are no numbers. `isTooLarge` tells the limit from a number that is it.
double readDouble(TextView text, std::u16string_view* rest = nullptr, bool* isTooLarge = nullptr);

// Base 0: "0x" in front is hexadecimal, "0" octal, anything else decimal.
std::int64_t readInteger(TextView text, int base = 0, std::u16string_view* rest = nullptr);

// Decimal, up to the first other character.
int toInt(TextView text);

// Where `scan` stores an item: a pointer with its type.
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

// The scanf language with d i u x o, f e g and c. Answers how many items were stored; outputs behind the first failure
// stay untouched. "%d%c" answers exactly 1 where nothing follows the number.
template <class... T>
int scan(TextView text, TextView format, T*... outputs) {
    return scanItems(text, format, {ScanOutput(outputs)...});
}
