#pragma once

#include <array>

#include "filers/DwgRecord.h"

// The texts that a drawing repeats from object to object: layers, descriptions, who made what. Its readers share one
// text for all of them, in place of a copy for each.
class RepeatedTexts {
public:
    // Good until the next call.
    const CString& textOf(std::span<const std::byte> content) {
        CString& last = lastTexts_[placeOf(content)];
        if (!isDwgTextOf(last, content)) last = dwgTextOf(content);
        return last;
    }

private:
    static constexpr int placeBits = 6;

    // By length, beginning and end.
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
