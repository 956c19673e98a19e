#pragma once

#include <type_traits>

// Operators for enumerations whose values are sets of bits. To use them for an enumeration, declare:
//
//     template <>
//     inline constexpr bool isFlagEnum<LaneFlags> = true;
template <class E>
inline constexpr bool isFlagEnum = false;

template <class E>
concept FlagEnum = std::is_enum_v<E> && isFlagEnum<E>;

// The second operand is a value of the same enumeration or a plain number.
template <class T, class E>
concept FlagOperand = std::is_same_v<T, E> || std::is_integral_v<T>;

template <FlagEnum E, FlagOperand<E> T>
constexpr E operator&(E a, T b) {
    return static_cast<E>(static_cast<std::underlying_type_t<E>>(a) & static_cast<std::underlying_type_t<E>>(b));
}
template <FlagEnum E, FlagOperand<E> T>
constexpr E operator|(E a, T b) {
    return static_cast<E>(static_cast<std::underlying_type_t<E>>(a) | static_cast<std::underlying_type_t<E>>(b));
}
template <FlagEnum E, FlagOperand<E> T>
constexpr E operator^(E a, T b) {
    return static_cast<E>(static_cast<std::underlying_type_t<E>>(a) ^ static_cast<std::underlying_type_t<E>>(b));
}
template <FlagEnum E>
constexpr E operator~(E a) {
    return static_cast<E>(~static_cast<std::underlying_type_t<E>>(a));
}
template <FlagEnum E, FlagOperand<E> T>
constexpr void operator&=(E& a, T b) {
    a = a & b;
}
template <FlagEnum E, FlagOperand<E> T>
constexpr void operator|=(E& a, T b) {
    a = a | b;
}
template <FlagEnum E, FlagOperand<E> T>
constexpr void operator^=(E& a, T b) {
    a = a ^ b;
}

// Increment and decrement the value. Unlike usual, the postfix operators return the new value too.
template <FlagEnum E>
constexpr E& operator++(E& a) {
    return a = static_cast<E>(static_cast<std::underlying_type_t<E>>(a) + 1);
}
template <FlagEnum E>
constexpr E& operator--(E& a) {
    return a = static_cast<E>(static_cast<std::underlying_type_t<E>>(a) - 1);
}
template <FlagEnum E>
constexpr E operator++(E& a, int) {
    return ++a;
}
template <FlagEnum E>
constexpr E operator--(E& a, int) {
    return --a;
}
