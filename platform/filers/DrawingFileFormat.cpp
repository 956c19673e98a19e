#include "filers/DrawingFileFormat.h"

#include <zlib.h>

namespace drawing_file {

// Notices every flipped bit, and costs a fraction of a cyclic code on records as short as these.
std::uint32_t checksumOf(std::span<const std::byte> bytes, std::uint32_t start) {
    if (bytes.empty()) return start;  // zlib starts anew when it gets a null pointer
    return static_cast<std::uint32_t>(adler32_z(start, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size()));
}

std::uint32_t checksumOf(const Entry& entry, std::span<const std::byte> record) {
    const auto high = static_cast<std::uint32_t>(entry.handle >> 32);
    return checksumOf(record) ^ static_cast<std::uint32_t>(entry.handle) ^ high ^ std::rotl(entry.classNumber, 16);
}

}  // namespace drawing_file
