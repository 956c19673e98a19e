#pragma once

#include <bit>
#include <cstddef>
#include <cstdint>
#include <span>

// A drawing file: head, sections, end mark. All numbers are little-endian.
//
//     info       next handle and drawing header, as a record; where it comes twice, the last one counts
//     classes    their number, then the fields of each, as a record
//     objects    their number, an entry for each, then the records of all
//     end        the mark of a whole file; its size is the number of objects, and it has no content
//
// Objects come in as many sections as it takes, so that saving needs no memory for the whole drawing. The classes that
// turn up in one stand in a section before it; they are numbered through the file.
//
// Everything is covered by a checksum: infos, classes and entries by that of their section, each object's record by the
// one in its entry. A damaged record spoils nothing else, since its neighbours are found by their own entries.
namespace drawing_file {

static_assert(std::endian::native == std::endian::little, "numbers are filed as they stand in memory");

struct Head {
    char magic[12] = {'Q', 'D', 'R', 'A', 'W', 'I', 'N', 'G', '\r', '\n', 0x1A, '\n'};
    std::uint32_t format = 3;  // since 2: CRC-32C as checksums; since 3: blocks name the file of an attached drawing
};

// Counting on from a filed handle must never wrap around.
constexpr std::uint64_t highestHandle = std::uint64_t{1} << 62;

enum class SectionName : std::uint32_t { info = 1, classes = 2, objects = 3, end = 4 };

struct Section {
    SectionName name;
    std::uint32_t checksum;
    std::uint64_t size;
};

struct Entry {
    std::uint64_t handle;
    std::uint64_t start;        // of its record, behind the entries; the next one begins at its end
    std::uint32_t classNumber;  // from 0
    std::uint32_t checksum;     // of the record; handle and class number are covered, too

    // The record was damaged when it was saved: it stays a proxy.
    static constexpr std::uint32_t damagedMark = 0x80000000;
};
static_assert(sizeof(Head) == 16 && sizeof(Section) == 16 && sizeof(Entry) == 24);

// `start`: the checksum of what stands before.
std::uint32_t checksumOf(std::span<const std::byte> bytes, std::uint32_t start = 0);
std::uint32_t checksumOf(const Entry& entry, std::span<const std::byte> record);

}  // namespace drawing_file
