#pragma once

#include <concepts>
#include <cstring>
#include <string_view>
#include <type_traits>

// Any type that converts to a view of UTF-16 text. A null pointer means an empty string.
template <class T>
concept WideText = std::convertible_to<const T&, std::u16string_view> && !std::is_null_pointer_v<T>;

template <WideText T>
constexpr std::u16string_view viewOf(const T& text) {
    if constexpr (std::is_pointer_v<T>)
        if (!text) return {};
    return text;
}

// The usual parameter type for text that a function only reads. It accepts every kind of UTF-16 string, including null
// pointers, and copies nothing.
class TextView : public std::u16string_view {
public:
    constexpr TextView() = default;
    constexpr TextView(std::nullptr_t) {}
    template <WideText T>
    constexpr TextView(const T& text) : std::u16string_view(viewOf(text)) {}
};

inline bool sameText(std::u16string_view a, std::u16string_view b) noexcept {
    return a.size() == b.size() && (a.empty() || std::memcmp(a.data(), b.data(), a.size() * sizeof(char16_t)) == 0);
}
// Compares the values of the UTF-16 code units. Returns a number below 0, 0, or a number above 0.
int compareText(std::u16string_view a, std::u16string_view b) noexcept;
// Does the same after converting each code unit to lower case.
int compareTextNoCase(std::u16string_view a, std::u16string_view b) noexcept;
