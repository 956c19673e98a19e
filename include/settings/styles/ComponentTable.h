#pragma once

#include <algorithm>
#include <memory>
#include <span>
#include <utility>
#include <vector>

#include "filers/OxDbDwgFiler.h"
#include "runtime/OxHeap.h"

// The components of a style. A component says how one part of an object is drawn, such as its border. For each of the
// four kinds of views, such as plan or profile, a style has a separate set of components. Each component in a set has a
// different key.
//
// The table owns the components. It never moves them in memory, so pointers to them remain valid. Drawings of older
// releases contain only the first two sets.
template <class Component>
class ComponentTable {
public:
    static constexpr std::uint32_t setCount = 4;

    struct Entry {
        std::uint32_t set;
        std::int32_t key;
        std::unique_ptr<Component> component;
    };

    // Returns the components for one kind of view, sorted by key. Returns an empty list if there is no set with this
    // number.
    std::span<const Entry> set(std::uint32_t set) const {
        return std::ranges::equal_range(entries_, set, {}, &Entry::set);
    }
    // Returns null if the set for this kind of view has no component with this key.
    Component* find(std::int32_t key, std::uint32_t set) const {
        const auto at = placeOf(key, set);
        return isAt(at, key, set) ? at->component.get() : nullptr;
    }
    // Returns false if the set for this kind of view already has a component with this key, or if there is no such set.
    // The new component is then deleted.
    bool add(std::int32_t key, std::uint32_t set, std::unique_ptr<Component> component) {
        const auto at = placeOf(key, set);
        if (set >= setCount || isAt(at, key, set)) return false;
        entries_.insert(at, Entry{set, key, std::move(component)});
        return true;
    }
    std::unique_ptr<Component> take(std::int32_t key, std::uint32_t set) {
        const auto at = placeOf(key, set);
        if (!isAt(at, key, set)) return nullptr;
        auto component = std::move(entries_[at - entries_.begin()].component);
        entries_.erase(at);
        return component;
    }
    // Changes the key of a component. If another component has the new key, removes and returns that component.
    // Otherwise, returns null.
    std::unique_ptr<Component> rekey(std::int32_t oldKey, std::int32_t newKey, std::uint32_t set) {
        if (oldKey == newKey || !find(oldKey, set)) return nullptr;
        auto former = take(newKey, set);
        add(newKey, set, take(oldKey, set));
        return former;
    }
    bool isEmpty() const { return entries_.empty(); }
    void clear() { entries_.clear(); }

    template <class Call>
    void forEach(Call&& call) const {
        for (const Entry& entry : entries_) call(*entry.component);
    }

    static std::uint32_t filedSets(int version) { return version < withFourSets ? 2 : setCount; }

    Quarn::ErrorStatus dwgOut(OxDbDwgFiler* filer, int version) const {
        for (std::uint32_t i = 0; i < filedSets(version); ++i) {
            const auto filed = set(i);
            if (const auto status = filer->writeUInt32(static_cast<std::uint32_t>(filed.size()))) return status;
            for (const Entry& entry : filed) {
                if (const auto status = filer->writeInt32(entry.key)) return status;
                if (const auto status = entry.component->dwgOut(filer)) return status;
            }
        }
        return Quarn::eOk;
    }
    // Reads the components of all sets. Calls `made` for each new component, so that the caller can set its owner and
    // its drawing.
    template <class Made>
    Quarn::ErrorStatus dwgIn(OxDbDwgFiler* filer, int version, Made&& made) {
        for (std::uint32_t i = 0; i < filedSets(version); ++i) {
            std::uint32_t count = 0;
            if (const auto status = filer->readUInt32(count)) return status;
            for (; count; --count) {
                std::int32_t key = 0;
                auto component = std::make_unique<Component>();
                if (const auto status = filer->readInt32(key)) return status;
                if (const auto status = component->dwgIn(filer)) return status;
                made(*component);
                add(key, i, std::move(component));
            }
        }
        return Quarn::eOk;
    }

private:
    static constexpr int withFourSets = 628;

    using Entries = std::vector<Entry, OxHeapAllocator<Entry>>;

    auto placeOf(std::int32_t key, std::uint32_t set) const {
        return std::ranges::lower_bound(entries_, std::pair(set, key), {},
                                        [](const Entry& entry) { return std::pair(entry.set, entry.key); });
    }
    bool isAt(typename Entries::const_iterator at, std::int32_t key, std::uint32_t set) const {
        return at != entries_.end() && at->set == set && at->key == key;
    }

    Entries entries_;  // sorted by set and key
};
