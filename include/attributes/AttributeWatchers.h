#pragma once

#include <set>
#include <utility>

#include "database/OpenMode.h"

class IVyreAttributeBin;
class VyreAttribute;

// Which objects hear of changes to which attributes of one object.
//
// They are in order, so that thousands may watch the same attribute; none of them does twice.
class AttributeWatchers {
public:
    using Watcher = std::pair<std::uint32_t, OxDbObjectId>;

    void add(std::uint32_t id, OxDbObjectId watcher) { watchers_.emplace(id, watcher); }
    void remove(std::uint32_t id, OxDbObjectId watcher) { watchers_.erase({id, watcher}); }
    // Opens those of the attribute, one after the other, and calls their bins; others are passed over. Without a new
    // value they get the one that `bin`, the watched object's, has now.
    void tell(const IVyreAttributeBin& bin, OxDbObjectId object, const VyreAttribute& oldValue,
              const VyreAttribute& newValue, OxDb::OpenMode mode) const;

    bool empty() const { return watchers_.empty(); }
    std::size_t size() const { return watchers_.size(); }
    auto begin() const { return watchers_.begin(); }
    auto end() const { return watchers_.end(); }

private:
    std::set<Watcher> watchers_;
};
