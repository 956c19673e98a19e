#pragma once

#include "filers/DwgIdCollector.h"

// The objects that an object refers to. They are listed separately for each kind of pointer, in the order in which the
// object files their ids.
class VyreObjReferencesImp : public DwgIdCollector {
public:
    static VyreObjReferencesImp create(OxDbObjectId object);

    // Fails with `eWrongObjectType` if the id isn't that of a database object, and with `eNotAllowedForThisProxy` if it
    // is that of a proxy.
    Quarn::ErrorStatus fill(OxDbObjectId object);
    std::vector<OxDbObjectId> getHardOwnershipIds() const { return hardOwnershipIds; }
    std::vector<OxDbObjectId> getSoftOwnershipIds() const { return softOwnershipIds; }
};
