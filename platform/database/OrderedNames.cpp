#include "database/OrderedNames.h"

#include <algorithm>
#include <bit>

#include "runtime/MakeRoom.h"

namespace {

constexpr std::size_t kNone = ~std::size_t{};

// Names that differ only in their last character, such as numbered names, get neighbouring slots.
std::size_t hashOf(std::u16string_view name) {
    if (name.empty()) return 0;
    const std::size_t last = name.back();
    name.remove_suffix(1);
    return (std::hash<std::u16string_view>()(name) & ~std::size_t{7}) ^ (last & 7) ^ (last << 32);
}

// Eight consecutive ids get neighbouring slots, because callers often look up consecutive ids one after the other.
std::size_t hashOf(OxDbObjectId id) {
    std::size_t mixed = (id.value() >> 3) * 0x9E3779B97F4A7C15;
    mixed = (mixed ^ mixed >> 29) * 0xBF58476D1CE4E5B9;
    return ((mixed ^ mixed >> 32) & ~std::size_t{7}) | (id.value() & 7);
}

// Returns the slot to try next if a slot is taken. Skips all eight neighbours, which are usually taken too. Because the
// distance is odd, every slot is eventually tried.
std::size_t slotAfter(std::size_t slot, std::size_t mask) {
    return (slot + 9) & mask;
}

}  // namespace

template <class Matches>
std::size_t OrderedNames::Index::find(std::size_t hash, Matches&& matches) const {
    if (slots_.empty()) return kNone;
    const std::size_t mask = slots_.size() - 1;
    const auto shortHash = static_cast<std::uint32_t>(hash >> 32);
    for (std::size_t at = hash & mask; slots_[at].place; at = slotAfter(at, mask))
        if (slots_[at].hash == shortHash && matches(slots_[at].place - 1)) return slots_[at].place - 1;
    return kNone;
}

void OrderedNames::Index::add(std::size_t hash, std::size_t place) {
    const std::size_t mask = slots_.size() - 1;
    std::size_t at = hash & mask;
    while (slots_[at].place) at = slotAfter(at, mask);
    slots_[at] = {static_cast<std::uint32_t>(place + 1), static_cast<std::uint32_t>(hash >> 32)};
    ++used_;
}

void OrderedNames::Index::reset(std::size_t entries) {
    slots_.assign(std::bit_ceil(2 * entries + 4), {});
    used_ = 0;
}

const OrderedNames::Entry* OrderedNames::find(std::u16string_view name) const {
    const std::size_t place = names_.find(
        hashOf(name), [&](std::size_t place) { return !entries_[place].id.isNull() && entries_[place].name == name; });
    return place == kNone ? nullptr : &entries_[place];
}

const OrderedNames::Entry* OrderedNames::find(OxDbObjectId id) const {
    if (id.isNull()) return nullptr;
    const std::size_t place = ids_.find(hashOf(id), [&](std::size_t place) { return entries_[place].id == id; });
    return place == kNone ? nullptr : &entries_[place];
}

const OrderedNames::Entry* OrderedNames::after(std::uint64_t number) const {
    if (!isInOrder_) const_cast<OrderedNames*>(this)->rebuild(size_);  // doesn't change anything that callers can see
    auto next = std::upper_bound(entries_.begin() + first_, entries_.end(), number,
                                 [](std::uint64_t value, const Entry& entry) { return value < entry.number; });
    while (next != entries_.end() && next->id.isNull()) ++next;
    return next == entries_.end() ? nullptr : &*next;
}

void OrderedNames::put(const CString& name, OxDbObjectId id, std::uint64_t number) {
    // Reserve memory first, so that nothing has changed if there isn't enough.
    makeRoomFor(entries_);
    if (!names_.hasRoomFor(1) || !ids_.hasRoomFor(1)) rebuild(size_ + size_ / 2);
    if (const Entry* const present = find(name)) {
        if (present->id == id && (!number || number == present->number)) return;
        remove(name);
    }

    if (number && isInOrder_ && !entries_.empty() && number <= entries_.back().number) {
        const auto next = std::ranges::lower_bound(entries_, number, {}, &Entry::number);
        if (next->number == number && next->id.isNull()) {
            ++size_;
            *next = {name, id, number};
            const std::size_t place = next - entries_.begin();
            first_ = std::min(first_, place);
            return enter(place);
        }
        if (next->number == number)
            number = 0;  // another entry has this position now
        else
            isInOrder_ = false;
    }
    if (!number) number = nextNumber_;
    entries_.push_back({name, id, number});
    nextNumber_ = std::max(nextNumber_, number + 1);
    ++size_;
    enter(entries_.size() - 1);
}

void OrderedNames::remove(std::u16string_view name) {
    const Entry* const found = find(name);
    if (!found) return;
    Entry& entry = entries_[found - entries_.data()];
    entry.id.setNull();
    entry.name.Empty();
    --size_;
    while (first_ < entries_.size() && entries_[first_].id.isNull()) ++first_;
}

void OrderedNames::enter(std::size_t place) {
    names_.add(hashOf(entries_[place].name), place);
    ids_.add(hashOf(entries_[place].id), place);
}

void OrderedNames::reserve(std::size_t count) {
    makeRoomFor(entries_, count);
    if (!names_.hasRoomFor(count) || !ids_.hasRoomFor(count)) rebuild(size_ + count);
}

void OrderedNames::rebuild(std::size_t room) {
    Index names, ids;
    names.reset(room);
    ids.reset(room);
    std::erase_if(entries_, [](const Entry& entry) { return entry.id.isNull(); });
    if (!std::exchange(isInOrder_, true)) std::ranges::sort(entries_, {}, &Entry::number);
    first_ = 0;
    std::swap(names_, names);
    std::swap(ids_, ids);
    for (std::size_t place = 0; place < entries_.size(); ++place) enter(place);
}
