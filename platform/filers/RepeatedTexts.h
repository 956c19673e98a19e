#pragma once

#include <array>

#include "filers/DwgRecord.h"

// Strings that occur in many objects of a drawing, such as layer names and descriptions. While a file is read, equal
// strings share their memory.
class RepeatedTexts {
public:
    // The reference is valid until the next call.
    const CString& textOf(std::span<const std::byte> content) {
        CString& last = lastTexts_[placeOf(content)];
        if (!isDwgTextOf(last, content)) last = dwgTextOf(content);
        return last;
    }

private:
    static constexpr int placeBits = 6;

    // Calculates the index from the length, the beginning and the end of the text.
    static std::size_t placeOf(std::span<const std::byte> content) {
        std::uint64_t first = 0, last = 0;
        const std::size_t size = std::min(content.size(), sizeof first);
        if (size == sizeof first) {
            std::memcpy(&first, content.data(), sizeof first);
            std::memcpy(&last, content.data() + content.size() - sizeof last, sizeof last);
        }
        return ((first * 31 + last) * 31 + content.size()) * 0x9E3779B97F4A7C15u >> (64 - placeBits);
    }

    std::array<CString, 1 << placeBits> lastTexts_;
};
