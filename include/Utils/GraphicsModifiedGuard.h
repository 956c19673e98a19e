#pragma once

#include "database/OxDbEntity.h"

// Changes of the entity while the scope lasts don't make the host draw it anew, unless the guard is dismissed. Null is
// legal.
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
