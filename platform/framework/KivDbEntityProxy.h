#pragma once

#include "framework/KivDbEntity.h"

// Represents an entity of the host in code that accepts only entities of the framework. Used while grips are edited.
class KivDbEntityProxy : public KivDbEntity {
public:
    OXRX_DECLARE_MEMBERS(KivDbEntityProxy);

    OxDbObjectId entityId() const { return entity_; }
    void setEntityId(OxDbObjectId entity) { entity_ = entity; }

private:
    OxDbObjectId entity_;
};
