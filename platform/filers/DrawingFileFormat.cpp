#include "filers/DrawingFileFormat.h"

#include <algorithm>
#include <cstring>

namespace drawing_file {

// Adler's two sums, of words in place of bytes: they notice every flipped bit and words that change places, in a
// fraction of the time that reading the records takes.
std::uint32_t checksumOf(std::span<const std::byte> bytes, std::uint32_t start) {
    constexpr std::uint32_t prime = 65521;
    constexpr std::size_t longest = 1 << 17;  // what the sums have room for
    std::uint64_t sum = start & 0xFFFF, sumOfSums = start >> 16;
    while (!bytes.empty()) {
        const auto piece = bytes.first(std::min(bytes.size(), longest));
        bytes = bytes.subspan(piece.size());
        std::size_t at = 0;
        std::uint32_t word = 0;
        for (; at + sizeof word <= piece.size(); at += sizeof word) {
            std::memcpy(&word, &piece[at], sizeof word);
            sumOfSums += sum += word;
        }
        if (at < piece.size()) {
            word = 0;
            std::memcpy(&word, &piece[at], piece.size() - at);
            sumOfSums += sum += word;
        }
        sum %= prime;
        sumOfSums %= prime;
    }
    return static_cast<std::uint32_t>(sumOfSums << 16 | sum);
}

std::uint32_t checksumOf(const Entry& entry, std::span<const std::byte> record) {
    const auto high = static_cast<std::uint32_t>(entry.handle >> 32);
    return checksumOf(record) ^ static_cast<std::uint32_t>(entry.handle) ^ high ^ std::rotl(entry.classNumber, 16);
}

}  // namespace drawing_file
