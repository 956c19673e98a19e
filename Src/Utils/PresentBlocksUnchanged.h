#pragma once

#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbEntity.h"
#include "database/OxDbIdMapping.h"
#include "database/OxDbObjectOverrule.h"

// While this object exists, copies from the drawing `source` add no entities to blocks that the target already has.
// Otherwise, each copy of an object that refers to such an entity would add the entity again. Entities of model space
// are copied as usual.
class PresentBlocksUnchanged final : public OxDbObjectOverrule {
public:
    explicit PresentBlocksUnchanged(const OxDbDatabase& source) : source_(source) {
        addOverrule(OxDbEntity::desc(), this);
    }
    ~PresentBlocksUnchanged() override { removeOverrule(OxDbEntity::desc(), this); }

    bool isApplicable(const OxRxObject* object) const override {
        const auto* const entity = oxrxCast<OxDbEntity>(object);
        return entity && entity->database() == &source_;
    }
    Quarn::ErrorStatus wblockClone(OxDbObject* entity, OxDbObjectId owner, OxDbObject*& clone, OxDbIdMapping& map,
                                   bool isPrimary) override {
        OxDbIdPair block{entity->ownerId(), {}};
        const bool isBlock = block.source.isKindOf(OxDbBlockTableRecord::desc());
        if (isBlock && block.source != source_.modelSpaceId() && map.compute(block) && !block.isCloned)
            return Quarn::eNotApplicable;
        return OxDbObjectOverrule::wblockClone(entity, owner, clone, map, isPrimary);
    }

private:
    const OxDbDatabase& source_;
};
