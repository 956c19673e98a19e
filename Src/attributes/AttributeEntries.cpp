/*
 * Keeps attribute entries in one array and finds them through the hash table `places_`, which
 * holds positions counted from 1, so that 0 marks a free place. Adding and removing must update
 * both together.
 */
#include "attributes/AttributeEntries.h"

#include <algorithm>
#include <bit>

AttributeEntries::Entry& AttributeEntries::operator[](std::uint32_t id) {
    if (Entry* const present = find(id)) return *present;
    // At most half of the places are taken, so a search always reaches a free one.
    if (entries_.size() == places_.size() / 2) grow();
    entries_.emplace_back(id);
    enter(static_cast<std::uint32_t>(entries_.size()));
    return entries_.back();
}

void AttributeEntries::enter(std::uint32_t position) {
    std::size_t place = placeOf(entries_[position - 1].attribute.id());
    while (places_[place]) place = next(place);
    places_[place] = position;
}

void AttributeEntries::grow() {
    places_ = std::vector<std::uint32_t>(std::max<std::size_t>(places_.size() * 2, 8));
    // For 8 places this is 29, which leaves 3 bits of a 32-bit number.
    shift_ = std::countl_zero(static_cast<std::uint32_t>(places_.size() - 1));
    for (std::uint32_t position = 1; position <= entries_.size(); ++position) enter(position);
}

std::size_t AttributeEntries::placeOfPosition(std::uint32_t position) const {
    std::size_t place = placeOf(entries_[position - 1].attribute.id());
    while (places_[place] != position) place = next(place);
    return place;
}

void AttributeEntries::remove(Entry* entry) {
    const auto position = static_cast<std::uint32_t>(entry - entries_.data() + 1);
    std::size_t free = placeOfPosition(position);
    // Must come before the swap, because the search compares ids at their old positions.
    places_[placeOfPosition(static_cast<std::uint32_t>(entries_.size()))] = position;
    if (entry != &entries_.back()) std::swap(*entry, entries_.back());
    entries_.pop_back();

    // Whoever stands behind the gap and could stand in it moves up, or it wouldn't be found any more.
    const std::size_t mask = places_.size() - 1;
    for (std::size_t place = next(free); places_[place]; place = next(place)) {
        const std::size_t home = placeOf(entries_[places_[place] - 1].attribute.id());
        // With 8 places and a gap at 7, an entry at 1 stays if its home is 0, but moves if its
        // home is 6.
        if (((place - home) & mask) < ((place - free) & mask)) continue;
        places_[free] = places_[place];
        free = place;
    }
    places_[free] = 0;
}
