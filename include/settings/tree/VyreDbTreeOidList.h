#pragma once

#include <vector>

#include "runtime/OxDbObjectId.h"

// Objects of the settings tree, in the order in which a walk met them.
class VyreDbTreeOidList : public std::vector<OxDbObjectId> {
public:
    using std::vector<OxDbObjectId>::vector;

    // The others keep their order.
    void removeIds(const VyreDbTreeOidList& ids);
};

// Says which children a caller wants: without a rule of its own, all.
class VyreTreeoidFilter {
public:
    virtual ~VyreTreeoidFilter() = default;
    virtual bool accept(OxDbObjectId /*child*/) const { return true; }
};
