#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

#include "text/TextView.h"

class CString;

// An argument for a format string. It records the type that the caller passed, so a wrong format string can't cause an
// invalid memory access.
//
// The variadic functions create these objects from their arguments. Strings aren't copied, so a FormatArgument must not
// be kept after the call.
class FormatArgument {
public:
    enum class Kind { Integer, Double, WideText, NarrowText, Character, Pointer, NullText };

    template <class T>
    requires std::integral<T> || std::is_enum_v<T> FormatArgument(T value)
        : kind(std::same_as<T, char16_t> ? Kind::Character : Kind::Integer) {
        if constexpr (std::is_enum_v<T>)
            *this = FormatArgument(static_cast<std::underlying_type_t<T>>(value));
        else
            integer = static_cast<std::int64_t>(value), bytes = sizeof(T), isSigned = std::is_signed_v<T>;
    }
    FormatArgument(double value) : kind(Kind::Double), real(value) {}
    FormatArgument(const char16_t* text) : kind(text ? Kind::WideText : Kind::NullText) {
        if (text) wide = text;
    }
    template <WideText T>
    requires std::is_class_v<T> FormatArgument(const T& text) : kind(Kind::WideText), wide(viewOf(text)) {}
    FormatArgument(const char* utf8) : kind(utf8 ? Kind::NarrowText : Kind::NullText) {
        if (utf8) narrow = utf8;
    }
    FormatArgument(const std::string& utf8) : kind(Kind::NarrowText), narrow(utf8) {}
    FormatArgument(const void* pointer) : kind(Kind::Pointer), integer(reinterpret_cast<std::intptr_t>(pointer)) {}
    FormatArgument(std::nullptr_t) : kind(Kind::NullText) {}

    Kind kind;
    std::int64_t integer = 0;  // sign-extended; also stores a character or an address
    std::uint8_t bytes = 8;    // size of the integer's original type
    bool isSigned = true;
    double real = 0;
    std::u16string_view wide;
    std::string_view narrow;
};

// Formats as `printf` does: `%` flags width .precision size conversion. Never throws because of a wrong format string:
// a conversion is copied unchanged if it is unknown, has no argument, or doesn't fit its argument.
CString formatText(std::u16string_view format, std::span<const FormatArgument> arguments);

// Formats by numbered inserts such as %1!s! and %2!d!. They are for messages whose word order differs between
// languages. Inserted strings aren't searched for further inserts.
CString formatInserts(std::u16string_view format, std::span<const FormatArgument> arguments);
