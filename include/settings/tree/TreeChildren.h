#pragma once

#include <map>
#include <set>

#include "Utils/NumberedEntries.h"
#include "atoms/VyreAtom.h"
#include "runtime/OxDbObjectId.h"
#include "runtime/OxHeap.h"
#include "text/CString.h"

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

    auto begin() const { return children_.begin(); }
    auto end() const { return children_.end(); }

    // Null when there is none. Good until that child goes.
    const Child* find(VyreAtom key) const {
        const Place* const place = places_.find(key.id());
        return place ? &*children_.find({.place = place->place}) : nullptr;
    }
    // False when the key is taken. The child has an id.
    bool add(Child child) {
        if (places_.find(child.key.id())) return false;
        if (!child.place || children_.contains(child)) {
            const auto end = child.owned ? children_.lower_bound({.place = firstReferenced}) : children_.end();
            const std::uint64_t last = end == children_.begin() ? 0 : std::prev(end)->place;
            child.place = std::max(last, child.owned ? 0 : firstReferenced) + 1;
        }
        const auto added = children_.insert(children_.end(), child);
        try {
            places_.add(child.key, child.place);
        } catch (...) {
            children_.erase(added);
            throw;
        }
        return true;
    }
    void remove(VyreAtom key) {
        Place* const place = places_.find(key.id());
        if (!place) return;
        children_.erase({.place = place->place});
        places_.remove(place);
        taken_.clear();
    }
    void clear() {
        if (!children_.empty() || !taken_.empty()) *this = {};
    }
    // The same children for a node that doesn't own them.
    TreeChildren asReferences() const {
        TreeChildren references;
        for (Child child : *this) {
            child.owned = false;
            child.place = 0;
            references.add(child);
        }
        return references;
    }

    // For names that end in a number: up to which one the names with that beginning are all taken. What was noted
    // counts until a child leaves or `forgetTaken` is called.
    int takenUpTo(const CString& beginning) const {
        const auto found = taken_.find(beginning);
        return found == taken_.end() ? 0 : found->second;
    }
    void noteTakenUpTo(const CString& beginning, int number) const { taken_[beginning] = number; }
    void forgetTaken() const { taken_.clear(); }

    std::uint32_t size() const { return static_cast<std::uint32_t>(places_.size()); }

private:
    static constexpr std::uint64_t firstReferenced = std::uint64_t{1} << 63;

    struct Place {
        Place(VyreAtom key, std::uint64_t place) : key(key), place(place) {}
        std::uint32_t number() const { return key.id(); }
        VyreAtom key;
        std::uint64_t place;
    };

    struct ByPlace {
        bool operator()(const Child& a, const Child& b) const { return a.place < b.place; }
    };

    std::set<Child, ByPlace, OxHeapAllocator<Child>> children_;
    NumberedEntries<Place> places_;
    mutable std::map<CString, int> taken_;
};
