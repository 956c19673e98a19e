#pragma once

#include <map>
#include <set>

#include "Utils/NumberedEntries.h"
#include "atoms/VyreAtom.h"
#include "runtime/OxDbObjectId.h"
#include "runtime/OxHeap.h"
#include "text/CString.h"

// The children of a node in the settings tree, found by key. The node owns some of them, and only refers to the others.
//
// The children that the node owns come first, then the others, each in the order in which they were added. Drawings are
// saved in this order, so it is the same after a drawing has been read.
//
// Each child has a number, `place`, which determines the order. If undo restores a removed child, the child gets its
// former number again. So a number is never given to another child.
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

    // Returns null if no child has this key. The pointer is valid until the child is removed.
    const Child* find(VyreAtom key) const {
        const Place* const place = places_.find(key.id());
        return place ? &*place->child : nullptr;
    }
    // Returns false if another child already has this key. The id of the new child must not be null.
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
    // Changes the key of a child, which keeps its position among the children. Returns false if another child has the
    // new key, or if no child has the old key.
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
    // Returns a copy of this list for another node. That node then refers to the same children, but doesn't own them.
    TreeChildren asReferences() const {
        TreeChildren references;
        for (Child child : *this) {
            child.owned = false;
            child.place = 0;
            references.add(child);
        }
        return references;
    }

    // These functions speed up the search for an unused name that ends in a number, such as "Road 12". If the names
    // "Road 1" to "Road 11" are known to be in use, `highestTakenNumber(u"Road ")` returns 11. It returns 0 if nothing
    // is known. The known numbers are cleared when a child is removed, and by `clearTakenNumbers`.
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
