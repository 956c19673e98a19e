#pragma once

#include <map>
#include <set>

#include "Utils/NumberedEntries.h"
#include "atoms/VyreAtom.h"
#include "runtime/OxDbObjectId.h"
#include "runtime/OxHeap.h"
#include "text/CString.h"

// The entries for the children of a node, found by key. They are sorted: first the children that the node owns, then
// those that it only refers to, each in the order in which they were added. Since drawings are saved in this order too,
// the order is the same after a drawing has been read.
//
// The position in this order is the child's `place`. Undo restores a child at its former place, so a place is never
// used for another child.
class TreeChildren {
public:
    struct Child {
        VyreAtom key = {};
        OxDbObjectId id = {};
        bool owned = true;
        std::uint64_t place = 0;  // 0 adds the child at the end
    };

    auto begin() const { return children_.begin(); }
    auto end() const { return children_.end(); }

    TreeChildren() = default;
    TreeChildren(const TreeChildren& other) {
        for (const Child& child : other) add(child);
    }
    TreeChildren(TreeChildren&&) = default;
    TreeChildren& operator=(TreeChildren&&) = default;

    // Returns null if there is no such child. The pointer is valid until the child is removed.
    const Child* find(VyreAtom key) const {
        const Place* const place = places_.find(key.id());
        return place ? &*place->child : nullptr;
    }
    // Returns false if the key is taken. The child's id must not be null.
    bool add(Child child) {
        if (places_.find(child.key.id())) return false;
        auto next = child.place ? children_.lower_bound(child) : children_.end();
        if (!child.place || (next != children_.end() && next->place == child.place)) {
            next = child.owned ? children_.lower_bound({.place = firstReferenced}) : children_.end();
            child.place = lastPlace_ + 1 + (child.owned ? 0 : firstReferenced);
        }
        lastPlace_ = std::max(lastPlace_, child.place & ~firstReferenced);
        const auto added = children_.insert(next, child);
        try {
            places_.add(child.key, added);
        } catch (...) {
            children_.erase(added);
            throw;
        }
        return true;
    }
    void remove(VyreAtom key) {
        Place* const place = places_.find(key.id());
        if (!place) return;
        children_.erase(place->child);
        places_.remove(place);
        taken_.clear();
    }
    // Changes the key of a child, which keeps its place. Returns false if the new key is taken or there is no child
    // with the old key.
    bool rekey(VyreAtom oldKey, VyreAtom newKey) {
        const Place* const former = places_.find(oldKey.id());
        if (!former || find(newKey)) return false;
        const auto child = former->child;
        Place& place = places_.add(newKey, child);  // the only step that can fail
        auto moved = children_.extract(child);
        moved.value().key = newKey;
        place.child = children_.insert(std::move(moved)).position;
        places_.remove(places_.find(oldKey.id()));
        taken_.clear();
        return true;
    }
    void clear() {
        if (!children_.empty() || !taken_.empty()) *this = {};
    }
    // Returns entries for the same children, but for a node that only refers to them and doesn't own them.
    TreeChildren asReferences() const {
        TreeChildren references;
        for (Child child : *this) {
            child.owned = false;
            child.place = 0;
            references.add(child);
        }
        return references;
    }

    // These three speed up the search for an unused name that ends in a number. `highestTakenNumber` returns the number
    // up to which all names with this beginning are known to be taken. The numbers are forgotten when a child is
    // removed or `clearTakenNumbers` is called.
    int highestTakenNumber(const CString& beginning) const {
        const auto found = taken_.find(beginning);
        return found == taken_.end() ? 0 : found->second;
    }
    void setHighestTakenNumber(const CString& beginning, int number) const { taken_[beginning] = number; }
    void clearTakenNumbers() const { taken_.clear(); }

    std::uint32_t size() const { return static_cast<std::uint32_t>(places_.size()); }

private:
    static constexpr std::uint64_t firstReferenced = std::uint64_t{1} << 63;

    struct ByPlace {
        bool operator()(const Child& a, const Child& b) const { return a.place < b.place; }
    };

    using Children = std::set<Child, ByPlace, OxHeapAllocator<Child>>;
    struct Place {
        Place(VyreAtom key, Children::const_iterator child) : key(key), child(child) {}
        std::uint32_t number() const { return key.id(); }
        VyreAtom key;
        Children::const_iterator child;
    };

    Children children_;
    std::uint64_t lastPlace_ = 0;
    NumberedEntries<Place> places_;
    mutable std::map<CString, int> taken_;
};
