#pragma once

#include <memory>
#include <set>
#include <utility>

#include "database/OpenMode.h"

class IVyreAttributeBin;
class VyreAttribute;

// Which objects hear of changes to which attributes of one object.
//
// They are in order, so that thousands may watch the same attribute; none of them does twice. Most objects have none:
// then it is one null pointer.
class AttributeWatchers {
public:
    using Watcher = std::pair<std::uint32_t, OxDbObjectId>;

    void add(std::uint32_t id, OxDbObjectId watcher);
    void remove(std::uint32_t id, OxDbObjectId watcher);
    void clear() { watchers_.reset(); }
    // Opens those of the attribute, one after the other, and calls their bins; others are passed over. Without a new
    // value they get the one that `bin`, the watched object's, has now.
    void tell(const IVyreAttributeBin& bin, OxDbObjectId object, const VyreAttribute& oldValue,
              const VyreAttribute& newValue, OxDb::OpenMode mode) const;

    // In order.
    const std::set<Watcher>& all() const;

private:
    std::unique_ptr<std::set<Watcher>> watchers_;
};
