#pragma once

#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbEntity.h"
#include "database/OxDbIdMapping.h"
#include "database/OxDbObjectOverrule.h"

// Copied objects may refer to other entities of their drawing. This file keeps these entities out of the copy.
// Otherwise, each copy would add them to the target again.

// Leaves out everything in model space and paper space: the host copies nothing whose owner is mapped to null.
inline void leaveOutModelAndPaperSpace(const OxDbDatabase& source, OxDbIdMapping& map) {
    for (const OxDbObjectId space : {source.modelSpaceId(), source.paperSpaceId()})
        map.assign({space, {}, false, true});
}

// While this object exists, copies from the drawing `source` add no entities to blocks that the target already has.
// Entities of model space are copied as usual.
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
