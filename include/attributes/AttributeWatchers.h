#pragma once

#include <memory>
#include <set>
#include <utility>

#include "database/OpenMode.h"

class IVyreAttributeBin;
class VyreAttribute;

// The objects that are notified when attributes of one particular object change.
//
// Each entry is the id of an attribute and the object that watches it. No entry occurs twice. The entries are sorted,
// so that thousands of objects can watch the same attribute. Most objects aren't watched at all, so an empty list only
// takes the space of a pointer.
class AttributeWatchers {
public:
    using Watcher = std::pair<std::uint32_t, OxDbObjectId>;

    void add(std::uint32_t id, OxDbObjectId watcher);
    void remove(std::uint32_t id, OxDbObjectId watcher);
    void clear() { watchers_.reset(); }
    // Opens each object that watches the changed attribute, and calls `attributeChanged` of its bin. Objects that can't
    // be opened or have no bin are skipped. `bin` belongs to the watched object. If `newValue` is empty, the watchers
    // get the value that `bin` has now.
    void tell(const IVyreAttributeBin& bin, OxDbObjectId object, const VyreAttribute& oldValue,
              const VyreAttribute& newValue, OxDb::OpenMode mode) const;

    // Returns the entries in ascending order.
    const std::set<Watcher>& all() const;

private:
    std::unique_ptr<std::set<Watcher>> watchers_;
};
