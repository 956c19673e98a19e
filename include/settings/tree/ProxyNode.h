#pragma once

#include <vector>

#include "filers/DwgRecord.h"
#include "settings/tree/TreeChildren.h"

// Access to the children of a node whose module isn't loaded. Such a node exists only as a proxy, with its record.
//
// The record begins with the same fields as that of every other node, so its children can be read and new ones added.
// The rest of the record is left unchanged.
class ProxyNode {
public:
    using Child = TreeChildren::Child;

    // Objects that aren't nodes, and nodes written by a later release, have no children here.
    explicit ProxyNode(OxDbObjectId id);

    // The children that the node owns. A child's key is 0 if its own module isn't loaded either and its key isn't
    // known.
    const std::vector<Child>& children() const& { return children_; }
    std::vector<Child> children() && { return std::move(children_); }
    // Adds entries to the record. Add many at once, because each call writes the whole record again. Returns false if
    // the object can't have children.
    bool add(const std::vector<Child>& added);

private:
    OxDbObjectId id_;
    DwgRecord record_;
    std::size_t count_ = 0, end_ = 0;  // offset of the number of children, and of the end of the list
    std::vector<Child> children_;
};
