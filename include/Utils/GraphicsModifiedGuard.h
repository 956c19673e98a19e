#pragma once

#include "database/OxDbEntity.h"

// Changes of the entity while the scope lasts don't make the host draw it anew. Null is legal.
class VyreGraphicsModifiedGuard {
public:
    explicit VyreGraphicsModifiedGuard(OxDbEntity* entity)
        : entity_(entity), wasModified_(!entity || entity->isModifiedGraphics()) {}
    ~VyreGraphicsModifiedGuard() {
        if (entity_ && !wasModified_) entity_->recordGraphicsModified(false);
    }
    VyreGraphicsModifiedGuard(const VyreGraphicsModifiedGuard&) = delete;
    VyreGraphicsModifiedGuard& operator=(const VyreGraphicsModifiedGuard&) = delete;

private:
    OxDbEntity* const entity_;
    const bool wasModified_;
};

inline void assertWriteEnabledKeepGraphics(OxDbEntity* entity, bool autoUndo = true, bool recordModified = true) {
    const VyreGraphicsModifiedGuard guard(entity);
    entity->assertWriteEnabled(autoUndo, recordModified);
}
