#pragma once

#include <vector>

#include "runtime/OxDbObjectId.h"

// Ids by name, in the order in which they were added. Dictionaries and symbol tables store their entries here.
//
// Both names and ids are found by hashing. Each entry has a number, and a new entry gets a higher number than all
// others. With these numbers, a loop continues at the right entry after entries were added or removed, and undo
// restores an entry to its former position.
class OrderedNames {
public:
    struct Entry {
        CString name;
        OxDbObjectId id;
        std::uint64_t number = 0;
    };

    std::size_t size() const { return size_; }
    // Return null if there is no such entry. The pointer is valid until the next change or call of `after`.
    const Entry* find(std::u16string_view name) const;
    const Entry* find(OxDbObjectId id) const;
    // Returns the entry that follows the given number, or null at the end. The first entry follows 0.
    const Entry* after(std::uint64_t number) const;

    // Adds an id under a name, and replaces the name's present id. If `number` is 0, the entry keeps its position if
    // its id is the same, and otherwise goes to the end.
    void put(const CString& name, OxDbObjectId id, std::uint64_t number = 0);
    // Reserves memory for additional entries.
    void reserve(std::size_t count);
    void remove(std::u16string_view name);

private:
    // A hash table with open addressing. It leads from a hash to indexes of `entries_`. Slots are never cleared: after
    // an entry has been changed or removed, its old slot simply doesn't match any more. Old slots disappear when the
    // table is rebuilt.
    class Index {
    public:
        template <class Matches>
        std::size_t find(std::size_t hash, Matches&& matches) const;
        void add(std::size_t hash, std::size_t place);
        bool hasRoomFor(std::size_t entries) const { return 2 * (used_ + entries) <= slots_.size(); }
        void reset(std::size_t entries);

    private:
        struct Slot {
            std::uint32_t place = 0;  // index + 1, or 0 if the slot is free
            std::uint32_t hash = 0;   // compared first, which avoids most accesses to `entries_`
        };
        std::vector<Slot> slots_;
        std::size_t used_ = 0;
    };

    void enter(std::size_t place);
    void rebuild(std::size_t room);

    // Entries sorted by number. A removed entry remains as a hole with a null id. If undo restores an entry whose hole
    // no longer exists, the entry is appended, and the list is sorted the next time that its order matters.
    std::vector<Entry> entries_;
    bool isInOrder_ = true;
    std::size_t first_ = 0;  // all entries before this index are holes
    Index names_, ids_;
    std::size_t size_ = 0;
    std::uint64_t nextNumber_ = 1;
};
