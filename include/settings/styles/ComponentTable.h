#pragma once

#include <array>
#include <map>
#include <memory>

#include "filers/OxDbDwgFiler.h"

// The components of a style: a map by key for each of the four kinds of views.
//
// The table owns them. Records of older drawings hold only the first two maps.
template <class Component>
class ComponentTable {
public:
    using Set = std::map<std::int32_t, std::unique_ptr<Component>>;
    static constexpr std::uint32_t setCount = 4;

    // Null for another kind of view.
    const Set* set(std::uint32_t set) const { return set < setCount ? &sets_[set] : nullptr; }
    Component* find(std::int32_t key, std::uint32_t set) const {
        if (set >= setCount) return nullptr;
        const auto found = sets_[set].find(key);
        return found == sets_[set].end() ? nullptr : found->second.get();
    }
    bool add(std::int32_t key, std::uint32_t set, const Component& component) {
        return set < setCount && sets_[set].try_emplace(key, std::make_unique<Component>(component)).second;
    }
    std::unique_ptr<Component> take(std::int32_t key, std::uint32_t set) {
        if (set >= setCount) return nullptr;
        const auto entry = sets_[set].extract(key);
        return entry ? std::move(entry.mapped()) : nullptr;
    }
    // The component that stood under the new key.
    std::unique_ptr<Component> rekey(std::int32_t oldKey, std::int32_t newKey, std::uint32_t set) {
        if (oldKey == newKey || !find(oldKey, set)) return nullptr;
        return std::exchange(sets_[set][newKey], take(oldKey, set));
    }
    bool isEmpty() const {
        for (const Set& set : sets_)
            if (!set.empty()) return false;
        return true;
    }
    void clear() { sets_ = {}; }

    template <class Call>
    void forEach(Call&& call) const {
        for (const Set& set : sets_)
            for (const auto& [key, component] : set) call(*component);
    }

    static std::uint32_t filedSets(int version) { return version < withFourSets ? 2 : setCount; }

    Quarn::ErrorStatus dwgOut(OxDbDwgFiler* filer, int version) const {
        for (std::uint32_t i = 0; i < filedSets(version); ++i) {
            if (const auto status = filer->writeUInt32(static_cast<std::uint32_t>(sets_[i].size()))) return status;
            for (const auto& [key, component] : sets_[i]) {
                if (const auto status = filer->writeInt32(key)) return status;
                if (const auto status = component->dwgOut(filer)) return status;
            }
        }
        return Quarn::eOk;
    }
    // `made` tells each of its place.
    template <class Made>
    Quarn::ErrorStatus dwgIn(OxDbDwgFiler* filer, int version, Made&& made) {
        for (std::uint32_t i = 0; i < filedSets(version); ++i) {
            std::uint32_t count = 0;
            if (const auto status = filer->readUInt32(count)) return status;
            for (; count; --count) {
                std::int32_t key = 0;
                Component component;
                if (const auto status = filer->readInt32(key)) return status;
                if (const auto status = component.dwgIn(filer)) return status;
                made(component);
                add(key, i, component);
            }
        }
        return Quarn::eOk;
    }

private:
    static constexpr int withFourSets = 628;

    std::array<Set, setCount> sets_;
};
