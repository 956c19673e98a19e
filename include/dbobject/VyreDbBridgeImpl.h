#pragma once

#include "dbobject/VyreDbEntity.h"

// An entity class together with its implementation's class:
//
//     class VyreDbRoadSign : public VyreDbBridgeImpl<VyreDbEntity, RoadSignImp> {
//
// `impForRead` and `impForWrite` then answer a RoadSignImp.
//
// An entity class that others derive from in this way takes `noImplementation`, too, and hands it on. Its constructor
// can't set attributes then: the deriving class does so.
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
