#pragma once

#include "filers/DwgIdCollector.h"

// What an object refers to: the ids that it files, by kind and in its own order.
class VyreObjReferencesImp : public DwgIdCollector {
public:
    static VyreObjReferencesImp create(OxDbObjectId object);

    // `eWrongObjectType` for what is no object of a drawing, `eNotAllowedForThisProxy` for a proxy.
    Quarn::ErrorStatus fill(OxDbObjectId object);
    std::vector<OxDbObjectId> getHardOwnershipIds() const { return hardOwnershipIds; }
    std::vector<OxDbObjectId> getSoftOwnershipIds() const { return softOwnershipIds; }
};
