#pragma once

#include "database/OxDbEntity.h"

// Prevents the host from redrawing an entity because of changes that are made while the guard exists. At the end, the
// guard removes the entity's "graphics modified" mark if it wasn't set before. After `dismiss`, the mark is kept. The
// entity may be null.
class VyreGraphicsModifiedGuard {
public:
    explicit VyreGraphicsModifiedGuard(OxDbEntity* entity)
        : entity_(entity), wasModified_(!entity || entity->isModifiedGraphics()) {}
    ~VyreGraphicsModifiedGuard() {
        if (entity_ && !wasModified_) entity_->recordGraphicsModified(false);
    }
    void dismiss() { entity_ = nullptr; }
    VyreGraphicsModifiedGuard(const VyreGraphicsModifiedGuard&) = delete;
    VyreGraphicsModifiedGuard& operator=(const VyreGraphicsModifiedGuard&) = delete;

private:
    OxDbEntity* entity_;
    const bool wasModified_;
};

inline void assertWriteEnabledKeepGraphics(OxDbEntity* entity, bool autoUndo = true, bool recordModified = true) {
    const VyreGraphicsModifiedGuard guard(entity);
    entity->assertWriteEnabled(autoUndo, recordModified);
}
