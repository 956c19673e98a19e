#pragma once

#include <algorithm>
#include <bit>
#include <cstddef>
#include <cstdint>
#include <utility>
#include <vector>

#include "runtime/OxHeap.h"

// A list of entries that are found by a number. The entries are stored in one array, so it is fast to visit all of
// them. Up to 8 entries are searched one by one; if there are more, a hash table of their positions is used.
//
// Each entry must have a function `number()`. Several entries may have the same number. The order of the entries has no
// meaning unless `sort` was called, because the last entry is moved to the place of a removed one. Pointers to entries
// are valid until the next change of the list.
template <class Entry>
class NumberedEntries {
public:
    // Returns the first entry with the number for which `matches` returns true, or null.
    template <class Matches>
    const Entry* find(std::uint32_t number, Matches&& matches) const {
        if (places_.empty()) {
            for (const Entry& entry : entries_)
                if (entry.number() == number && matches(entry)) return &entry;
            return nullptr;
        }
        for (std::size_t place = placeOf(number); places_[place]; place = next(place))
            if (const Entry& entry = entries_[places_[place] - 1]; entry.number() == number && matches(entry))
                return &entry;
        return nullptr;
    }
    const Entry* find(std::uint32_t number) const {
        return find(number, [](const Entry&) { return true; });
    }
    Entry* find(std::uint32_t number) { return const_cast<Entry*>(std::as_const(*this).find(number)); }

    // Reserves memory for at most 8 entries, because the count may come from a damaged file.
    void reserve(std::size_t count) { entries_.reserve(std::min(count, maxUnindexed)); }
    template <class... Arguments>
    Entry& add(Arguments&&... arguments) {
        if (entries_.empty()) entries_.reserve(maxUnindexed / 2);
        if (entries_.size() == std::max(places_.size() / 2, maxUnindexed))
            rebuild(std::max(places_.size() * 2, maxUnindexed * 4));
        entries_.emplace_back(std::forward<Arguments>(arguments)...);
        if (!places_.empty()) enter(static_cast<std::uint32_t>(entries_.size()));
        sorted_ = sorted_ && (entries_.size() == 1 || entries_.end()[-2].number() <= entries_.back().number());
        return entries_.back();
    }
    void remove(Entry* entry) {
        const auto position = static_cast<std::uint32_t>(entry - entries_.data() + 1);
        if (!places_.empty()) freePlaceOf(position);
        if (position < entries_.size()) {
            if (!places_.empty()) places_[placeOfPosition(static_cast<std::uint32_t>(entries_.size()))] = position;
            std::swap(*entry, entries_.back());
            sorted_ = false;
        }
        entries_.pop_back();
    }
    template <class Unwanted>
    void removeWhere(Unwanted&& unwanted) {
        for (std::size_t i = entries_.size(); i-- > 0;)
            if (unwanted(entries_[i])) remove(&entries_[i]);
    }

    // Sorts the entries by number.
    void sort() {
        if (std::exchange(sorted_, true)) return;
        std::ranges::sort(entries_, {}, &Entry::number);
        if (!places_.empty()) rebuild(places_.size());
    }

    std::size_t size() const { return entries_.size(); }
    auto begin() const { return entries_.begin(); }
    auto end() const { return entries_.end(); }
    auto begin() { return entries_.begin(); }
    auto end() { return entries_.end(); }

private:
    static constexpr std::size_t maxUnindexed = 8;

    // Spreads consecutive numbers, because most ids are consecutive.
    std::size_t placeOf(std::uint32_t number) const { return number * 0x9E3779B9u >> shift_; }
    std::size_t next(std::size_t place) const { return (place + 1) & (places_.size() - 1); }
    std::size_t placeOfPosition(std::uint32_t position) const {
        std::size_t place = placeOf(entries_[position - 1].number());
        while (places_[place] != position) place = next(place);
        return place;
    }
    void enter(std::uint32_t position) {
        std::size_t place = placeOf(entries_[position - 1].number());
        while (places_[place]) place = next(place);
        places_[place] = position;
    }
    // Removes a position from the hash table, which leaves a free place. A search stops at the first free place, so a
    // later position is moved to it if a search would no longer find that position.
    void freePlaceOf(std::uint32_t position) {
        std::size_t free = placeOfPosition(position);
        const std::size_t mask = places_.size() - 1;
        for (std::size_t place = next(free); places_[place]; place = next(place)) {
            const std::size_t home = placeOf(entries_[places_[place] - 1].number());
            if (((place - home) & mask) < ((place - free) & mask)) continue;
            places_[free] = places_[place];
            free = place;
        }
        places_[free] = 0;
    }
    void rebuild(std::size_t size) {
        entries_.reserve(size / 2);  // reserve memory first, so that the table is still valid if this throws
        places_.assign(size, 0);
        shift_ = std::countl_zero(static_cast<std::uint32_t>(places_.size() - 1));
        for (std::uint32_t position = 1; position <= entries_.size(); ++position) enter(position);
    }

    std::vector<Entry, OxHeapAllocator<Entry>> entries_;
    // The hash table. It contains positions in `entries_`, starting with 1. A free place is 0. Its size is a power of
    // 2, and at least half of the places are free.
    std::vector<std::uint32_t> places_;
    int shift_ = 0;
    bool sorted_ = true;
};
