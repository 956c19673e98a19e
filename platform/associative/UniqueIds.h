#pragma once

#include <algorithm>
#include <unordered_set>
#include <vector>

#include "runtime/OxDbObjectId.h"

// Ids in the order in which they were added, each of them once. Short lists are searched directly, and long ones with a
// hash table.
class UniqueIds {
public:
    bool contains(OxDbObjectId id) const {
        return table_.empty() ? std::ranges::find(ids_, id) != ids_.end() : table_.contains(id);
    }
    // Ignores the null id.
    void add(OxDbObjectId id) {
        if (id.isNull() || contains(id)) return;
        ids_.push_back(id);
        try {
            if (!table_.empty())
                table_.insert(id);
            else if (ids_.size() > few)
                table_.insert(ids_.begin(), ids_.end());
        } catch (const std::bad_alloc&) {
            table_.clear();  // the table only makes searches faster
        }
    }
    void remove(OxDbObjectId id) {
        std::erase(ids_, id);
        table_.erase(id);
    }
    void clear() {
        ids_.clear();
        table_.clear();
    }

    std::size_t size() const { return ids_.size(); }
    auto begin() const { return ids_.begin(); }
    auto end() const { return ids_.end(); }

private:
    static constexpr std::size_t few = 16;

    std::vector<OxDbObjectId> ids_;
    std::unordered_set<OxDbObjectId> table_;
};
