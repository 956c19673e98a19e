#pragma once

#include <vector>

#include "filers/DwgRecord.h"
#include "settings/tree/TreeChildren.h"

// What hangs below a node whose module is missing.
//
// Its record begins like that of every node, so its children and their keys are known, and it can get more. All
// else in it stays as it was read.
class MissingNode {
public:
    using Child = TreeChildren::Child;

    // Other objects have no children, and neither have nodes of later releases.
    explicit MissingNode(OxDbObjectId id);

    // Those that it owns. A key of 0: the child's module is missing too, and nobody has told it.
    const std::vector<Child>& children() const& { return children_; }
    std::vector<Child> children() && { return std::move(children_); }
    // Many cost little more than one. False where the object can't have any.
    bool add(const std::vector<Child>& added);

private:
    OxDbObjectId id_;
    DwgRecord record_;
    std::size_t count_ = 0, end_ = 0;  // where that of the children stands, and where they end
    std::vector<Child> children_;
};
