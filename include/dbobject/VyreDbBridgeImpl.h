#pragma once

#include "dbobject/VyreDbEntity.h"

// An entity class together with its implementation's class:
//
//     class VyreDbRoadSign : public VyreDbBridgeImpl<VyreDbEntity, RoadSignImp> {
//
// `impForRead` and `impForWrite` then answer a RoadSignImp.
template <class Entity, class Implementation>
class VyreDbBridgeImpl : public Entity {
public:
    explicit VyreDbBridgeImpl(bool noImplementation = false) : Entity(true) {
        if (noImplementation) return;
        this->attach(new Implementation);
    }

    const Implementation* impForRead() const { return static_cast<const Implementation*>(Entity::impForRead()); }
    Implementation* impForWrite() { return static_cast<Implementation*>(Entity::impForWrite()); }
};
