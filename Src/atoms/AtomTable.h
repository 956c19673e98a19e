#pragma once

#include <array>
#include <cstddef>
#include <utility>
#include <vector>

#include "atoms/VyreAtom.h"
#include "text/CString.h"

// Entries by a number that several may share. None is ever taken out. What `find` answers is good until the next `add`.
template <class Entry>
class NumberedEntries {
public:
    // Null when no entry with the number matches.
    template <class Matches>
    const Entry* find(std::uint32_t number, Matches&& matches) const {
        if (slots_.empty()) return nullptr;
        for (std::size_t i = placeOf(number); slots_[i].position; i = next(i)) {
            const Entry& entry = entries_[slots_[i].position - 1];
            if (slots_[i].number == number && matches(entry)) return &entry;
        }
        return nullptr;
    }
    void add(std::uint32_t number, Entry&& entry) {
        if (entries_.size() == slots_.size() / 2) grow();
        entries_.push_back(std::move(entry));
        put({number, static_cast<std::uint32_t>(entries_.size())});
    }
    const std::vector<Entry>& all() const { return entries_; }

private:
    struct Slot {
        std::uint32_t number = 0;
        std::uint32_t position = 0;  // from 1; 0 is a free slot
    };

    // Runs of numbers, which is what ids are, get places far from each other.
    std::size_t placeOf(std::uint32_t number) const { return number * 0x9E3779B9u >> shift_; }
    std::size_t next(std::size_t place) const { return (place + 1) & (slots_.size() - 1); }
    void put(Slot slot) {
        std::size_t i = placeOf(slot.number);
        while (slots_[i].position) i = next(i);
        slots_[i] = slot;
    }
    void grow() {
        --shift_;
        const std::vector<Slot> before = std::exchange(slots_, std::vector<Slot>(std::size_t{1} << (32 - shift_)));
        for (const Slot slot : before)
            if (slot.position) put(slot);
    }

    std::vector<Slot> slots_;  // a power of 2, at least 4096
    int shift_ = 32 - 11;
    std::vector<Entry> entries_;
};

// Names by atom and atoms by name, which are two things: an atom needn't be found by its names, and a name finds only
// the first atom that it was bound to.
//
// Nothing is ever taken out, so what was handed out stays.
class AtomTable {
public:
    struct Names {
        CString global, localized;
    };

    // A kind can't have more atoms made at run time: the number behind would be read as a part of the kind.
    static constexpr std::uint32_t kMostNumbers = 0xFFFFFF;

    explicit constexpr AtomTable(std::uint32_t mostNumbers = kMostNumbers) : mostNumbers_(mostNumbers) {}

    // Null for an atom without names. Like all answers here, good until the table changes; the texts stay.
    const Names* names(VyreAtom atom) const {
        return namesById_.find(atom.id(), [](const Names&) { return true; });
    }
    // False when the atom has names already; it keeps them.
    bool add(VyreAtom atom, const CString& globalName, const CString& localName);

    // The atom of a name; null for a name that isn't bound.
    const VyreAtom* find(const CString& name) const;
    // False when the name is bound already; it stays so.
    bool bind(const CString& name, VyreAtom atom);

    // A new atom for a name that isn't bound. Atom 0 when the kind's numbers are used up.
    VyreAtom create(const CString& name, VyreAtom kindTemplate);

    std::uint64_t memoryUsage() const;

private:
    struct Binding {
        CString name;
        VyreAtom atom;
    };

    const std::uint32_t mostNumbers_;
    std::array<std::uint32_t, 128> lastNumbers_{};  // by kind
    NumberedEntries<Names> namesById_;
    NumberedEntries<Binding> bindingsByHash_;
};
