#pragma once

#include <bit>
#include <cstdint>

#include "atoms/VyreAtom.h"

// Identifies one entry of an attribute whose value is a table. The default key stands for the attribute itself.
//
// A key for a string or an atom only contains a pointer to that string or atom, which must exist as long as the key.
class VyreAttributeTableKey {
public:
    enum Kind : std::uint8_t { kNone = 0, kInt = 1, kDouble = 2, kText = 5, kAtom = 6, kInt64 = 10 };

    constexpr VyreAttributeTableKey() = default;
    explicit constexpr VyreAttributeTableKey(std::int32_t value)
        : value_(static_cast<std::uint32_t>(value)), kind_(kInt) {}
    explicit constexpr VyreAttributeTableKey(std::int64_t value)
        : value_(static_cast<std::uint64_t>(value)), kind_(kInt64) {}
    explicit constexpr VyreAttributeTableKey(double value)
        : value_(std::bit_cast<std::uint64_t>(value)), kind_(kDouble) {}
    explicit VyreAttributeTableKey(const char16_t* text) : value_(std::bit_cast<std::uint64_t>(text)), kind_(kText) {}
    explicit VyreAttributeTableKey(const VyreAtom* atom) : value_(std::bit_cast<std::uint64_t>(atom)), kind_(kAtom) {}

    constexpr Kind kind() const { return kind_; }
    constexpr bool isTableKey() const { return kind_ != kNone; }
    constexpr bool isInt64() const { return kind_ == kInt64; }

    // These functions interpret the stored value as their type without checking the kind of the key.
    constexpr std::int32_t asInt() const { return static_cast<std::int32_t>(value_); }
    constexpr double asDouble() const { return std::bit_cast<double>(value_); }
    const char16_t* asText() const { return std::bit_cast<const char16_t*>(value_); }
    // Returns whether this is a 64-bit key. `value` is always set.
    constexpr bool getInt64(std::int64_t& value) const {
        value = static_cast<std::int64_t>(value_);
        return isInt64();
    }
    // Returns false and leaves `atom` unchanged if the key has another kind or its pointer is null.
    bool getAtom(VyreAtom& atom) const {
        const auto* const pointer = std::bit_cast<const VyreAtom*>(value_);
        if (kind_ != kAtom || !pointer) return false;
        atom = *pointer;
        return true;
    }

    // A 32-bit key can equal a 64-bit one. Strings and atoms are compared by address, not by content.
    friend constexpr bool operator==(const VyreAttributeTableKey& a, const VyreAttributeTableKey& b) {
        const bool integers = (a.kind_ == kInt && b.kind_ == kInt64) || (a.kind_ == kInt64 && b.kind_ == kInt);
        if (a.kind_ != b.kind_ && !integers) return false;
        const bool sameValue = a.kind_ == kDouble && b.kind_ == kDouble ? a.asDouble() == b.asDouble()
                               : a.kind_ == kInt && b.kind_ == kInt     ? a.asInt() == b.asInt()
                                                                        : a.value_ == b.value_;
        return sameValue && a.word1 == b.word1 && a.word2 == b.word2 && a.word3 == b.word3 && a.word4 == b.word4 &&
               a.flags == b.flags;
    }

private:
    std::uint64_t value_ = 0;

public:
    // These fields belong to the modules that build keys. This module only compares them.
    std::uint64_t word1 = 0;
    std::uint32_t word2 = 0;
    std::uint64_t word3 = 0;
    std::uint64_t word4 = 0;
    std::uint8_t flags = 0;

private:
    Kind kind_ = kNone;
};

inline constexpr VyreAttributeTableKey vyreDefaultAttributeKey;
