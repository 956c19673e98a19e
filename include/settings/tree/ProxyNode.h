#pragma once

#include <vector>

#include "filers/DwgRecord.h"
#include "settings/tree/TreeChildren.h"

// Access to the children of a settings node whose module isn't loaded. The host keeps such a node as a proxy, which
// only contains the data that were read from the drawing: the node's record.
//
// The record of every node begins with the same fields, among them the list of children. This class reads that list and
// can add children to it. The rest of the record is left unchanged.
class ProxyNode {
public:
    using Child = TreeChildren::Child;

    // The list of children is empty if the module of the object is loaded, or if the object was written by a later
    // release.
    explicit ProxyNode(OxDbObjectId id);

    // The children that the node owns. If a child's key isn't stored in the node's record, it is read from the child.
    // If the child's module isn't loaded either, the key is 0.
    const std::vector<Child>& children() const& { return children_; }
    std::vector<Child> children() && { return std::move(children_); }
    // Adds children to the node's record. Add many children at once, because each call writes the whole record again.
    // Returns false if the object can't have children.
    bool add(const std::vector<Child>& added);

private:
    OxDbObjectId id_;
    DwgRecord record_;
    std::size_t count_ = 0, end_ = 0;  // positions in the record where the list of children begins and ends
    std::vector<Child> children_;
};
