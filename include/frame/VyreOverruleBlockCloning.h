#pragma once

#include "database/OxDbObjectOverrule.h"
#include "frame/base/ClassRegistration.h"

// Prevents the host's command NCOPY from copying objects of the product. That command copies objects out of blocks and
// attached drawings, so the copies would lack the settings and styles that they need.
class VyreOverruleBlockCloning final : public OxDbObjectOverrule {
    VYRE_DECLARE_CLASS(VyreOverruleBlockCloning);

    bool isApplicable(const OxRxObject* object) const override;
    Quarn::ErrorStatus wblockClone(OxDbObject* object, OxDbObjectId owner, OxDbObject*& clone, OxDbIdMapping& map,
                                   bool isPrimary) override;
};

class VyreWblockCleanup;
// Install and remove the overrule for all product classes. The reactor holds at most one overrule.
void installBlockCloningOverrule(VyreWblockCleanup& reactor);
void removeBlockCloningOverrule(VyreWblockCleanup& reactor);
