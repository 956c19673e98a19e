#pragma once

#include <map>
#include <unordered_map>

#include "atoms/VyreAtom.h"
#include "runtime/OxDbObjectId.h"

// The children of a node by their keys, in the order in which they came: first those that the node owns, then those
// that it only refers to. So a walk is the same before and after a drawing is saved.
//
// Each has a place, which undo puts it back to.
class TreeChildren {
public:
    struct Child {
        VyreAtom key = {};
        OxDbObjectId id = {};
        bool owned = true;
        std::uint64_t place = 0;  // 0: at the end
    };

    // Null when there is none.
    const Child* find(VyreAtom key) const {
        const auto found = places_.find(key);
        return found == places_.end() ? nullptr : &children_.find(found->second)->second;
    }
    // False when the key is taken.
    bool add(Child child) {
        if (places_.contains(child.key)) return false;
        if (!child.place || children_.contains(child.place)) child.place = nextPlace(child.owned);
        places_.emplace(child.key, child.place);
        children_.emplace(child.place, child);
        return true;
    }
    void remove(VyreAtom key) {
        const auto found = places_.find(key);
        if (found == places_.end()) return;
        children_.erase(found->second);
        places_.erase(found);
    }
    void clear() { *this = {}; }

    std::uint32_t size() const { return static_cast<std::uint32_t>(children_.size()); }

    class Iterator {
    public:
        explicit Iterator(std::map<std::uint64_t, Child>::const_iterator at) : at_(at) {}
        const Child& operator*() const { return at_->second; }
        Iterator& operator++() {
            ++at_;
            return *this;
        }
        bool operator==(const Iterator&) const = default;

    private:
        std::map<std::uint64_t, Child>::const_iterator at_;
    };
    Iterator begin() const { return Iterator(children_.begin()); }
    Iterator end() const { return Iterator(children_.end()); }

private:
    static constexpr std::uint64_t firstReferenced = std::uint64_t{1} << 63;

    std::uint64_t nextPlace(bool owned) const {
        const auto end = owned ? children_.lower_bound(firstReferenced) : children_.end();
        const std::uint64_t last = end == children_.begin() ? 0 : std::prev(end)->first;
        return std::max(last, owned ? 0 : firstReferenced) + 1;
    }

    std::map<std::uint64_t, Child> children_;
    std::unordered_map<VyreAtom, std::uint64_t> places_;
};
