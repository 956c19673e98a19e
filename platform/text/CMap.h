#pragma once

#include <bit>
#include <cstdint>
#include <functional>
#include <utility>
#include <vector>

#include "text/CPtrList.h"

// Values by key, in no order that means anything.
//
// The pairs lie side by side. A few are searched one by one; more get an index, a table of their places that stays at
// most half full. A reference to a value holds until the next key comes or goes.
template <class Key, class KeyArgument = const Key&, class Value = Key, class ValueArgument = const Value&>
class CMap {
public:
    struct CPair {
        Key key;
        Value value;
    };

    explicit CMap(int /*blockSize*/ = 10) {}

    int GetCount() const { return static_cast<int>(pairs_.size()); }
    bool IsEmpty() const { return pairs_.empty(); }

    bool Lookup(KeyArgument key, Value& value) const {
        const std::size_t at = find(key);
        if (at == pairs_.size()) return false;
        value = pairs_[at].value;
        return true;
    }
    void SetAt(KeyArgument key, ValueArgument value) {
        Value copy = value;  // may lie in this map
        (*this)[key] = std::move(copy);
    }
    // Makes a default value for a new key, which may lie in this map.
    Value& operator[](KeyArgument key) {
        const std::size_t at = find(key);
        if (at == pairs_.size()) {
            pairs_.push_back({key, Value()});
            if (pairs_.size() > searchedOneByOne && pairs_.size() * 2 > index_.size())
                makeIndex();
            else if (!index_.empty())
                index_[slotOf(pairs_[at].key)] = static_cast<std::uint32_t>(pairs_.size());
        }
        return pairs_[at].value;
    }
    // False where the key is unknown.
    bool RemoveKey(KeyArgument key) {
        const std::size_t at = find(key), last = pairs_.size() - 1;
        if (at == pairs_.size()) return false;
        if (!index_.empty()) freeSlot(slotOf(key));
        if (at != last) {
            if (!index_.empty()) index_[slotOf(pairs_[last].key)] = static_cast<std::uint32_t>(at + 1);
            pairs_[at] = std::move(pairs_[last]);
        }
        pairs_.pop_back();
        return true;
    }
    void RemoveAll() {
        pairs_.clear();
        index_.clear();
    }
    void InitHashTable(int /*buckets*/) {}

    // Walks from the last pair to the first, so that the pair just handed out may be removed.
    POSITION GetStartPosition() const { return pairs_.size(); }
    void GetNextAssoc(POSITION& position, Key& key, Value& value) const {
        const CPair& pair = pairs_.at(--position);
        key = pair.key;
        value = pair.value;
    }
    auto begin() const { return pairs_.begin(); }
    auto end() const { return pairs_.end(); }

private:
    static constexpr std::size_t searchedOneByOne = 8;

    // The pair's place, or the count.
    std::size_t find(const Key& key) const {
        if (!index_.empty()) {
            const std::uint32_t place = index_[slotOf(key)];
            return place ? place - 1 : pairs_.size();
        }
        std::size_t at = 0;
        while (at < pairs_.size() && !(pairs_[at].key == key)) ++at;
        return at;
    }

    // An index slot holds a pair's place + 1, or 0. A key stands in the slot of its hash or in the next free one.
    std::size_t homeOf(const Key& key) const {
        const std::uint64_t spread = std::hash<Key>()(key) * 0x9E3779B97F4A7C15u;
        return (spread >> 32) & (index_.size() - 1);
    }
    std::size_t next(std::size_t slot) const { return (slot + 1) & (index_.size() - 1); }
    // The key's slot, or the free one that it would take.
    std::size_t slotOf(const Key& key) const {
        std::size_t slot = homeOf(key);
        while (index_[slot] && !(pairs_[index_[slot] - 1].key == key)) slot = next(slot);
        return slot;
    }
    // Moves later keys up, so that none stands behind a gap.
    void freeSlot(std::size_t slot) {
        for (std::size_t other = next(slot); index_[other]; other = next(other)) {
            const std::size_t home = homeOf(pairs_[index_[other] - 1].key), mask = index_.size() - 1;
            if (((other - home) & mask) < ((other - slot) & mask)) continue;
            index_[slot] = index_[other];
            slot = other;
        }
        index_[slot] = 0;
    }
    void makeIndex() {
        index_.assign(std::bit_ceil(pairs_.size() * 4), 0);
        for (std::size_t at = 0; at < pairs_.size(); ++at)
            index_[slotOf(pairs_[at].key)] = static_cast<std::uint32_t>(at + 1);
    }

    std::vector<CPair> pairs_;
    std::vector<std::uint32_t> index_;  // a power of two, or none
};
