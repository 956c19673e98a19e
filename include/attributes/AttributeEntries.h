#pragma once

#include <algorithm>
#include <cstddef>
#include <utility>
#include <vector>

#include "attributes/VyreAttribute.h"

// The entries of a bucket: side by side for quick walks, and found by id through a table of their positions.
//
// Their order has no meaning: the last one takes the place of one that is removed. Pointers are good until the next
// change.
class AttributeEntries {
public:
    struct Entry {
        explicit Entry(std::uint32_t id) : attribute(id) {}
        VyreAttribute attribute;  // always with its id
        bool hasValue = false;    // else only the flag
        bool flag = false;
    };

    const Entry* find(std::uint32_t id) const {
        if (places_.empty()) return nullptr;
        for (std::size_t place = placeOf(id); places_[place]; place = next(place))
            if (const Entry& entry = entries_[places_[place] - 1]; entry.attribute.id() == id) return &entry;
        return nullptr;
    }
    Entry* find(std::uint32_t id) { return const_cast<Entry*>(std::as_const(*this).find(id)); }
    // Made when there is none.
    Entry& operator[](std::uint32_t id);
    void remove(Entry* entry);
    template <class Unwanted>
    void removeWhere(Unwanted&& unwanted) {
        for (std::size_t i = entries_.size(); i-- > 0;)
            if (unwanted(entries_[i])) remove(&entries_[i]);
    }

    // In the order of ids, until `visit` answers false. So the same entries always give the same record, whatever has
    // come and gone.
    template <class Visitor>
    void forEachById(Visitor&& visit) const {
        const auto before = [](const Entry& a, const Entry& b) { return a.attribute.id() < b.attribute.id(); };
        if (std::is_sorted(entries_.begin(), entries_.end(), before)) {
            static_cast<void>(std::all_of(entries_.begin(), entries_.end(), visit));
            return;
        }
        std::vector<const Entry*> sorted;
        for (const Entry& entry : entries_) sorted.push_back(&entry);
        std::sort(sorted.begin(), sorted.end(), [&](const Entry* a, const Entry* b) { return before(*a, *b); });
        static_cast<void>(std::all_of(sorted.begin(), sorted.end(), [&](const Entry* entry) { return visit(*entry); }));
    }

    std::size_t size() const { return entries_.size(); }
    auto begin() const { return entries_.begin(); }
    auto end() const { return entries_.end(); }
    auto begin() { return entries_.begin(); }
    auto end() { return entries_.end(); }

private:
    // Neighbouring ids get places far from each other.
    std::size_t placeOf(std::uint32_t id) const { return id * 0x9E3779B9u >> shift_; }
    std::size_t next(std::size_t place) const { return (place + 1) & (places_.size() - 1); }
    std::size_t placeOfPosition(std::uint32_t position) const;
    void enter(std::uint32_t position);
    void grow();

    std::vector<Entry> entries_;
    // Positions from 1; 0 is free. A power of 2, at least half of it free.
    std::vector<std::uint32_t> places_;
    int shift_ = 0;
};
