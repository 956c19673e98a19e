#pragma once

#include "framework/KivDbEntity.h"

// Stands for an entity of the host where only entities of the framework will do: while grips are edited.
class KivDbEntityProxy : public KivDbEntity {
public:
    OXRX_DECLARE_MEMBERS(KivDbEntityProxy);

    OxDbObjectId entityId() const { return entity_; }
    void setEntityId(OxDbObjectId entity) { entity_ = entity; }

private:
    OxDbObjectId entity_;
};
