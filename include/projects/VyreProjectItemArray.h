#pragma once

#include <algorithm>
#include <memory>
#include <vector>

// Owns its elements. Those that are taken out are deleted only after they have left, so that they may ask for the rest.
template <class T>
class VyreProjectItemArrayTempl {
public:
    VyreProjectItemArrayTempl() = default;
    VyreProjectItemArrayTempl(VyreProjectItemArrayTempl&&) = default;
    VyreProjectItemArrayTempl& operator=(VyreProjectItemArrayTempl&&) = default;
    ~VyreProjectItemArrayTempl() { DeleteAll(); }

    int GetSize() const { return static_cast<int>(items_.size()); }
    bool IsEmpty() const { return items_.empty(); }
    // So many find a place without memory.
    void Reserve(std::size_t count) { items_.reserve(count); }
    T* Add(std::unique_ptr<T> item) { return items_.emplace_back(std::move(item)).get(); }

    // The last one first.
    void DeleteAll() {
        while (!items_.empty()) {
            const std::unique_ptr<T> last = std::move(items_.back());
            items_.pop_back();
        }
    }
    // They follow those that are there.
    void MoveAllTo(VyreProjectItemArrayTempl& target) {
        for (auto& item : items_) target.items_.push_back(std::move(item));
        items_.clear();
    }
    // The caller owns it from now on; null when it isn't here.
    std::unique_ptr<T> RemoveOne(const T* item) {
        const auto found = std::ranges::find(items_, item, &std::unique_ptr<T>::get);
        if (found == items_.end()) return nullptr;
        std::unique_ptr<T> removed = std::move(*found);
        items_.erase(found);
        return removed;
    }

    // A copy of the pointers, for walks on which items may come and go.
    std::vector<T*> items() const {
        std::vector<T*> pointers;
        for (const auto& item : items_) pointers.push_back(item.get());
        return pointers;
    }
    auto begin() const { return items_.begin(); }
    auto end() const { return items_.end(); }

private:
    std::vector<std::unique_ptr<T>> items_;
};
