#pragma once

#include <algorithm>
#include <memory>
#include <vector>

// A list that owns its elements. An element is removed from the list before it is deleted, so its destructor can use
// the rest of the list.
template <class T>
class VyreProjectItemArrayTempl {
public:
    VyreProjectItemArrayTempl() = default;
    VyreProjectItemArrayTempl(VyreProjectItemArrayTempl&&) = default;
    VyreProjectItemArrayTempl& operator=(VyreProjectItemArrayTempl&&) = default;
    ~VyreProjectItemArrayTempl() { DeleteAll(); }

    int GetSize() const { return static_cast<int>(items_.size()); }
    bool IsEmpty() const { return items_.empty(); }
    // Up to this number of elements, `Add` and `MoveAllTo` need no memory.
    void Reserve(std::size_t count) { items_.reserve(count); }
    T* Add(std::unique_ptr<T> item) { return items_.emplace_back(std::move(item)).get(); }

    // Deletes the last element first.
    void DeleteAll() {
        while (!items_.empty()) {
            const std::unique_ptr<T> last = std::move(items_.back());
            items_.pop_back();
        }
    }
    // Appends all elements to another list.
    void MoveAllTo(VyreProjectItemArrayTempl& target) {
        for (auto& item : items_) target.items_.push_back(std::move(item));
        items_.clear();
    }
    // Removes an element, which the caller then owns. Returns null if the list doesn't contain it.
    std::unique_ptr<T> RemoveOne(const T* item) {
        const auto found = std::ranges::find(items_, item, &std::unique_ptr<T>::get);
        if (found == items_.end()) return nullptr;
        std::unique_ptr<T> removed = std::move(*found);
        items_.erase(found);
        return removed;
    }

    // Returns a copy of the pointers, for loops in which elements may be added or removed.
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
