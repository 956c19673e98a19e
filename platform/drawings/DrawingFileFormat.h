#pragma once

#include <bit>
#include <cstddef>
#include <cstdint>
#include <span>

// A drawing file consists of a head, sections and an end mark. All numbers are little-endian.
//
//     info       next handle and drawing header, as a record; if there are two such sections, the last one is used
//     classes    number of classes, then the fields of each class, as a record
//     objects    number of objects, then an entry for each object, then the records of all objects
//     end        marks a complete file; it has no content, and its size is the number of objects
//
// The objects can be divided into several sections, so that saving doesn't need memory for the whole drawing at once.
// If a section contains objects of new classes, these classes are in a section before it. Class numbers apply to the
// whole file.
//
// Checksums cover all data. The checksum of a section covers its info, classes or entries, and each entry has a
// checksum for the record of its object. A damaged record doesn't affect others, because each record is found by its
// own entry.
namespace drawing_file {

static_assert(std::endian::native == std::endian::little, "numbers are filed as they stand in memory");

struct Head {
    char magic[12] = {'Q', 'D', 'R', 'A', 'W', 'I', 'N', 'G', '\r', '\n', 0x1A, '\n'};
    std::uint32_t format = 3;  // 2: checksums are CRC-32C; 3: blocks contain the file name of an attached drawing
};

// The highest handle that is accepted from a file. New handles continue after it and must never overflow.
constexpr std::uint64_t highestHandle = std::uint64_t{1} << 62;

enum class SectionName : std::uint32_t { info = 1, classes = 2, objects = 3, end = 4 };

struct Section {
    SectionName name;
    std::uint32_t checksum;
    std::uint64_t size;
};

struct Entry {
    std::uint64_t handle;
    // Where the record begins, counted from the end of all entries. It ends where the next record begins.
    std::uint64_t start;
    std::uint32_t classNumber;  // index of the class in the file, from 0
    std::uint32_t checksum;     // covers the record, the handle and the class number

    // Added to the class number if the record was already damaged when it was saved. The object then remains a proxy.
    static constexpr std::uint32_t damagedMark = 0x80000000;
};
static_assert(sizeof(Head) == 16 && sizeof(Section) == 16 && sizeof(Entry) == 24);

// `start` is the checksum of the preceding bytes.
std::uint32_t checksumOf(std::span<const std::byte> bytes, std::uint32_t start = 0);
std::uint32_t checksumOf(const Entry& entry, std::span<const std::byte> record);

}  // namespace drawing_file
