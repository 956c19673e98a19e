#pragma once

#include <vector>

#include "runtime/OxDbObjectId.h"

// Ids by name, in the order of entering: what dictionaries and symbol tables hold.
//
// Names and ids are both found without a search. Each entry has a number that only rises, so that a walk goes on at the
// right place while entries come and go, and undo puts an entry back where it was.
class OrderedNames {
public:
    struct Entry {
        CString name;
        OxDbObjectId id;
        std::uint64_t number = 0;
    };

    std::size_t size() const { return size_; }
    // Null when there is none. Good until the next change or call of `after`.
    const Entry* find(std::u16string_view name) const;
    const Entry* find(OxDbObjectId id) const;
    // The next entry in order; the first one is after 0.
    const Entry* after(std::uint64_t number) const;

    // Enters an id in place of the one under the name. Number 0: where that id is already, else at the end.
    void put(const CString& name, OxDbObjectId id, std::uint64_t number = 0);
    // Room for so many more.
    void reserve(std::size_t count);
    void remove(std::u16string_view name);

private:
    // Open addressing from a hash to places in `entries_`. Places aren't taken out: an entry that has changed or gone
    // just doesn't match any more, until the next rebuilding.
    class Index {
    public:
        template <class Matches>
        std::size_t find(std::size_t hash, Matches&& matches) const;
        void add(std::size_t hash, std::size_t place);
        bool hasRoomFor(std::size_t entries) const { return 2 * (used_ + entries) <= slots_.size(); }
        void reset(std::size_t entries);

    private:
        struct Slot {
            std::uint32_t place = 0;  // + 1; 0 is free
            std::uint32_t hash = 0;   // spares most looks at entries that don't match
        };
        std::vector<Slot> slots_;
        std::size_t used_ = 0;
    };

    void enter(std::size_t place);
    void rebuild(std::size_t room);

    // By number; a removed one stays as a hole with a null id. An entry that undo puts back where no hole is left goes
    // to the end, and all are sorted when somebody next asks for their order.
    std::vector<Entry> entries_;
    bool isInOrder_ = true;
    std::size_t first_ = 0;  // only holes are before it
    Index names_, ids_;
    std::size_t size_ = 0;
    std::uint64_t nextNumber_ = 1;
};
