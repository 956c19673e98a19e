/*
 * Computes the CRC-32C checksums that are stored when a drawing is written and compared when it is
 * read. A processor instruction does the work where it exists, and a table otherwise. Both ways
 * must give equal sums, or a file from one machine would seem damaged on another.
 */
#include "drawings/DrawingFileFormat.h"

#include <array>
#include <cstring>

namespace drawing_file {

namespace {

// The polynomial of CRC-32C. This checksum detects all errors within 32 consecutive bits. Of other errors, it misses
// about one in four billion.
constexpr std::uint32_t polynomial = 0x82F63B78;

// Holds the effect of eight bit steps on each byte. For example, seven steps shift 0x80 down to 1,
// and the eighth turns it into the polynomial itself.
constexpr auto byteTable = [] {
    std::array<std::uint32_t, 256> table{};
    for (std::uint32_t byte = 0; byte < table.size(); ++byte) {
        std::uint32_t sum = byte;
        for (int bit = 0; bit < 8; ++bit) sum = sum >> 1 ^ (sum & 1 ? polynomial : 0);
        table[byte] = sum;
    }
    return table;
}();

std::uint32_t addByTable(std::uint32_t sum, std::span<const std::byte> bytes) {
    for (const std::byte byte : bytes) sum = sum >> 8 ^ byteTable[(sum ^ std::to_integer<std::uint32_t>(byte)) & 0xFF];
    return sum;
}

#ifdef __x86_64__
[[gnu::target("sse4.2")]] std::uint32_t addByMachine(std::uint32_t sum, std::span<const std::byte> bytes) {
    std::uint64_t wide = sum, word;
    for (; bytes.size() >= sizeof word; bytes = bytes.subspan(sizeof word)) {
        std::memcpy(&word, bytes.data(), sizeof word);
        wide = __builtin_ia32_crc32di(wide, word);
    }
    sum = static_cast<std::uint32_t>(wide);
    for (const std::byte byte : bytes) sum = __builtin_ia32_crc32qi(sum, std::to_integer<std::uint8_t>(byte));
    return sum;
}
const bool hasInstruction = __builtin_cpu_supports("sse4.2");
#else
constexpr auto addByMachine = addByTable;
constexpr bool hasInstruction = false;
#endif

}  // namespace

std::uint32_t checksumOf(std::span<const std::byte> bytes, std::uint32_t start) {
    // Inverting `start` undoes the last inversion of the preceding call, so chained calls give the
    // checksum of the joined bytes.
    return ~(hasInstruction ? addByMachine(~start, bytes) : addByTable(~start, bytes));
}

std::uint32_t checksumOf(const Entry& entry, std::span<const std::byte> record) {
    // Widening the class number leaves no padding between the values. `start` isn't covered here,
    // but by the checksum of the section.
    const std::uint64_t covered[] = {entry.handle, entry.classNumber};
    return checksumOf(record, checksumOf(std::as_bytes(std::span(covered))));
}

}  // namespace drawing_file
