#pragma once

#include <functional>
#include <unordered_map>
#include <utility>
#include <vector>

#include "text/CPtrList.h"

// Values by key, in no particular order. A reference to a value remains valid until a key is added or removed.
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
        const auto found = places_.find(key);
        if (found == places_.end()) return false;
        value = pairs_[found->second].value;
        return true;
    }
    void SetAt(KeyArgument key, ValueArgument value) {
        Value copy = value;  // `value` may be in this map
        (*this)[key] = std::move(copy);
    }
    // Returns the value of a key. Adds the key with a default value if it is missing. `key` may refer to a key in this
    // map.
    Value& operator[](KeyArgument key) {
        if (const auto found = places_.find(key); found != places_.end()) return pairs_[found->second].value;
        pairs_.push_back({key, Value()});
        try {
            places_.emplace(pairs_.back().key, pairs_.size() - 1);
        } catch (...) {
            pairs_.pop_back();
            throw;
        }
        return pairs_.back().value;
    }
    // Returns false if the key is unknown.
    bool RemoveKey(KeyArgument key) {
        const auto found = places_.find(key);
        if (found == places_.end()) return false;
        const std::size_t at = found->second;
        places_.erase(found);
        if (at + 1 != pairs_.size()) {
            pairs_[at] = std::move(pairs_.back());
            places_.find(pairs_[at].key)->second = at;
        }
        pairs_.pop_back();
        return true;
    }
    void RemoveAll() {
        pairs_.clear();
        places_.clear();
    }

    // Iterate from the last pair to the first, so that the caller may remove the pair that was returned last.
    POSITION GetStartPosition() const { return pairs_.size(); }
    void GetNextAssoc(POSITION& position, Key& key, Value& value) const {
        const CPair& pair = pairs_.at(--position);
        key = pair.key;
        value = pair.value;
    }

    auto begin() const { return pairs_.begin(); }
    auto end() const { return pairs_.end(); }

private:
    std::vector<CPair> pairs_;
    std::unordered_map<Key, std::size_t> places_;  // index in `pairs_` by key
};
