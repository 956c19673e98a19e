#pragma once

#include <map>

#include "Utils/NumberedEntries.h"
#include "atoms/VyreAtom.h"
#include "runtime/OxDbObjectId.h"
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

    // Null when there is none. Good until the next change.
    const Child* find(VyreAtom key) const {
        const Place* const place = places_.find(key.id());
        return place ? &*at(place->place) : nullptr;
    }
    // False when the key is taken. The child has an id.
    bool add(Child child) {
        if (places_.find(child.key.id())) return false;
        auto to = child.place ? at(child.place) : children_.cend();
        if (!child.place || (to != children_.end() && to->place == child.place && !to->id.isNull())) {
            const bool isLast = children_.empty() || !child.owned || children_.back().place < firstReferenced;
            const auto end = isLast ? children_.cend() : at(firstReferenced);
            const std::uint64_t last = end == children_.begin() ? 0 : end[-1].place;
            child.place = std::max(last, child.owned ? 0 : firstReferenced) + 1;
            to = end;
        }
        if (to != children_.end() && to->place == child.place)
            children_[to - children_.begin()] = child;
        else
            children_.insert(to, child);
        places_.add(child.key, child.place);
        return true;
    }
    void remove(VyreAtom key) {
        Place* const place = places_.find(key.id());
        if (!place) return;
        children_[at(place->place) - children_.begin()].id.setNull();
        places_.remove(place);
        taken_.clear();
        if (children_.size() > 2 * places_.size() + 8)
            std::erase_if(children_, [](const Child& child) { return child.id.isNull(); });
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
    // counts until a child leaves, or `erasures`, the number of them, has changed.
    int takenUpTo(const CString& beginning, std::uint64_t erasures) const {
        if (std::exchange(takenAt_, erasures) != erasures) taken_.clear();
        const auto found = taken_.find(beginning);
        return found == taken_.end() ? 0 : found->second;
    }
    void noteTakenUpTo(const CString& beginning, int number) const { taken_[beginning] = number; }

    std::uint32_t size() const { return static_cast<std::uint32_t>(places_.size()); }

    class Iterator {
    public:
        Iterator(const Child* at, const Child* end) : at_(at), end_(end) { skipGone(); }
        const Child& operator*() const { return *at_; }
        Iterator& operator++() {
            ++at_;
            skipGone();
            return *this;
        }
        bool operator==(const Iterator&) const = default;

    private:
        void skipGone() {
            while (at_ != end_ && at_->id.isNull()) ++at_;
        }
        const Child* at_;
        const Child* end_;
    };
    Iterator begin() const { return {children_.data(), children_.data() + children_.size()}; }
    Iterator end() const { return {children_.data() + children_.size(), children_.data() + children_.size()}; }

private:
    static constexpr std::uint64_t firstReferenced = std::uint64_t{1} << 63;

    struct Place {
        Place(VyreAtom key, std::uint64_t place) : key(key), place(place) {}
        std::uint32_t number() const { return key.id(); }
        VyreAtom key;
        std::uint64_t place;
    };

    std::vector<Child>::const_iterator at(std::uint64_t place) const {
        return std::ranges::lower_bound(children_, place, {}, &Child::place);
    }

    std::vector<Child> children_;  // by place; one that has gone leaves a hole with a null id
    NumberedEntries<Place> places_;
    mutable std::map<CString, int> taken_;
    mutable std::uint64_t takenAt_ = 0;
};
