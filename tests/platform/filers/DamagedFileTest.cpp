/*
 * Writes a drawing with many kinds of objects, damages the file in 3000 ways and reads it both
 * strictly and with recovery. Four of five rounds also correct the checksums; otherwise these
 * would catch the damage and the code behind them would hardly be tested. Reading may fail, but it
 * must close its objects and must not allocate far more than the size of the file. The limits at
 * the end make sure that enough rounds got past the first checks.
 */
#include <gtest/gtest.h>

#include <fstream>
#include <random>

#include "database/OxDbAuditInfo.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbObject.h"
#include "drawings/DrawingFile.h"
#include "drawings/DrawingFileFormat.h"
#include "machine/Files.h"
#include "machine/Paths.h"
#include "machine/TestMachine.h"
#include "runtime/OxRxDictionary.h"
#include "support/Allocations.h"

using namespace drawing_file;

namespace {

// Global because the allocation hook captures nothing. It is set back to 0 in each round.
std::size_t largestAllocation = 0;

// Adds an object of every class that the host can create.
void fill(OxDbDatabase& drawing) {
    for (const auto& [name, entry] : oxrxClassDictionary()->newIterator()) {
        const auto* known = dynamic_cast<const OxRxClass*>(entry);
        if (!known || !known->isDerivedFrom(OxDbObject::desc())) continue;
        auto* object = dynamic_cast<OxDbObject*>(known->create());
        if (!object) continue;
        OxDbObjectId id;
        ASSERT_EQ(drawing.addOxDbObject(id, object), 0u);
        object->setOwnerId(drawing.namedObjectsDictionaryId());
        ResbufChain data;
        object->setXData(data.add(1001, u"Test").add(1070, 5).get());
        object->close();
    }
}

// Corrects the checksums, as an attacker would do.
void repair(std::string& file) {
    const auto bytes = std::as_writable_bytes(std::span(file));
    // Walks from section to section by the stored sizes, which may be damaged themselves. Where a
    // header or its content no longer fits, the walk ends and the rest stays uncorrected.
    for (std::size_t at = sizeof(Head); at + sizeof(Section) <= bytes.size();) {
        Section section;
        std::memcpy(&section, &bytes[at], sizeof section);
        const auto content = bytes.subspan(at + sizeof section);
        if (section.size > content.size()) return;
        auto covered = content.first(section.size);
        if (section.name == SectionName::objects && covered.size() >= 8) {
            std::uint64_t count;
            std::memcpy(&count, covered.data(), sizeof count);
            if (count > covered.size() / sizeof(Entry)) return;
            const auto records = covered.subspan(sizeof count + count * sizeof(Entry));
            // Each record has a checksum in its entry, so the checksum of this section covers only
            // the count and the entries.
            covered = covered.first(covered.size() - records.size());
            for (std::uint64_t i = 0; i < count; ++i) {
                // A record ends where the next one starts. The last one has no next entry and ends
                // with the records.
                Entry entry, next{0, records.size(), 0, 0};
                std::byte* const place = &covered[sizeof count + i * sizeof entry];
                std::memcpy(&entry, place, sizeof entry);
                if (i + 1 < count) std::memcpy(&next, place + sizeof entry, sizeof entry);
                // Starts that are out of order give no range to sum up, so such an entry keeps its
                // old checksum.
                if (entry.start > next.start || next.start > records.size()) continue;
                entry.checksum = checksumOf(entry, records.subspan(entry.start, next.start - entry.start));
                std::memcpy(place, &entry, sizeof entry);
            }
        }
        if (section.name == SectionName::end) return;
        // Has to come after the entries are corrected, since they are part of the covered bytes.
        section.checksum = checksumOf(covered);
        std::memcpy(&bytes[at], &section, sizeof section);
        at += sizeof section + section.size;
    }
}

TEST(DamagedFile, CausesAFailureOrProxies) {
    const TestMachine machine;
    constexpr char16_t path[] = u"C:\\drawing.dwg", again[] = u"C:\\again.dwg";
    {
        OxDbDatabase drawing(true);
        fill(drawing);
        ASSERT_EQ(writeDrawingFile(drawing, path), 0u);
    }
    const std::string whole = *readWholeFile(path);
    const std::string machinePath = toMachinePath(path);

    // The fixed seed repeats the same damage in each run, so the round number in a message is
    // enough to find a case again.
    std::mt19937 random(1);
    const auto below = [&](std::size_t limit) { return random() % limit; };
    const std::uint32_t hugeCounts[] = {0xFFFFFFFF, 0x7FFFFFFF, 0x10000000, 0x00FFFFFF};
    int opened = 0, recovered = 0;
    for (int round = 0; round < 3000; ++round) {
        std::string file = whole;
        const int kind = round % 5;
        const bool isPlainFlip = kind == 0;
        // Both kinds flip one bit, but kind 0 keeps the old checksums, so the strict reader must
        // refuse it.
        if (kind == 0 || kind == 1) file[below(file.size())] ^= 1 << below(8);
        if (kind == 2) file.resize(below(file.size()));
        // Puts a huge number at a random place, where it may hit a count. Subtracting 4 keeps the
        // write inside the file.
        if (kind == 3) std::memcpy(&file[below(file.size() - 4)], &hugeCounts[below(4)], 4);
        if (kind == 4)
            for (int i = 0; i < 20; ++i) file[below(file.size())] = static_cast<char>(random());
        if (!isPlainFlip) repair(file);
        std::remove(machinePath.c_str());  // overwriting the file would wait for the disk
        std::ofstream(machinePath, std::ios::binary) << file;

        largestAllocation = 0;
        onAllocation = [](std::size_t size) { largestAllocation = std::max(largestAllocation, size); };
        OxDbDatabase strict(false), lenient(false);
        const auto status = readDrawingFile(strict, path, false);
        opened += status == 0;
        EXPECT_TRUE(!isPlainFlip || status == 74 || status == 9005) << round;  // 9005: damaged format number
        EXPECT_EQ(openObjectCount(&strict), 0) << round;
        const auto recovery = readDrawingFile(lenient, path, true);
        EXPECT_EQ(openObjectCount(&lenient), 0) << round;
        // Memory has to follow the size of the file and not a damaged count such as 0xFFFFFFFF.
        EXPECT_LE(largestAllocation, 20 * whole.size()) << round;
        // The result isn't used. The call only has to return for each object, whatever the damage
        // left in it.
        for (std::size_t i = 0; i < lenient.objects().size(); ++i) lenient.objects().idAt(i).isEffectivelyErased();
        if (recovery) continue;
        ++recovered;
        // At most 60 rounds go on to save: 0, 50, 100 and so on, which are all of kind 0.
        if (round % 50) continue;  // saving waits for the disk
        // After a recovered drawing has been saved, it can be read without errors.
        OxDbDatabase second(false);
        EXPECT_EQ(writeDrawingFile(lenient, again), 0u) << round;
        EXPECT_EQ(readDrawingFile(second, again, false), 0u) << round;
    }
    // Kind 0 must not open strictly, so these have to come from the other 2400 rounds.
    EXPECT_GT(opened, 300);
    EXPECT_GT(recovered, 2000);
}

}  // namespace
