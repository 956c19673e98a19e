#pragma once

#include "database/OxDbObjectOverrule.h"
#include "frame/base/ClassRegistration.h"

// Keeps the host's NCOPY command, which copies what lies in blocks and attached drawings, from copying objects of the
// product: they would come without the rest of their drawing.
class VyreOverruleBlockCloning final : public OxDbObjectOverrule {
    VYRE_DECLARE_CLASS(VyreOverruleBlockCloning);

    bool isApplicable(const OxRxObject* object) const override;
    Quarn::ErrorStatus wblockClone(OxDbObject* object, OxDbObjectId owner, OxDbObject*& clone, OxDbIdMapping& map,
                                   bool isPrimary) override;
};

class VyreWblockCleanup;
// The reactor holds one at most.
void installBlockCloningOverrule(VyreWblockCleanup& reactor);
void removeBlockCloningOverrule(VyreWblockCleanup& reactor);
