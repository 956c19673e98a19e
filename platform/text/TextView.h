#pragma once

#include <concepts>
#include <cstring>
#include <string_view>
#include <type_traits>

// Anything that can be looked at as UTF-16 text. A null pointer counts as the empty text.
template <class T>
concept WideText = std::convertible_to<const T&, std::u16string_view> && !std::is_null_pointer_v<T>;

template <WideText T>
constexpr std::u16string_view viewOf(const T& text) {
    if constexpr (std::is_pointer_v<T>)
        if (!text) return {};
    return text;
}

// How texts are passed to be read: takes any wide text, null pointers too, and copies nothing.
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
// Unit by unit, unsigned: below 0, 0 or above 0.
int compareText(std::u16string_view a, std::u16string_view b) noexcept;
// The same after the one-to-one lower-case mapping of each unit.
int compareTextNoCase(std::u16string_view a, std::u16string_view b) noexcept;
