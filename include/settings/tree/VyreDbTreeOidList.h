#pragma once

#include <vector>

#include "runtime/OxDbObjectId.h"

// Ids of objects in the settings tree, in the order in which they were found.
class VyreDbTreeOidList : public std::vector<OxDbObjectId> {
public:
    using std::vector<OxDbObjectId>::vector;

    // Removes the given ids. The remaining ones keep their order.
    void removeIds(const VyreDbTreeOidList& ids);
};

// Decides which children are included when a node lists its children. This base class accepts all of them.
class VyreTreeoidFilter {
public:
    virtual ~VyreTreeoidFilter() = default;
    virtual bool accept(OxDbObjectId /*child*/) const { return true; }
};
