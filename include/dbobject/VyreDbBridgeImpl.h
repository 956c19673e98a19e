#pragma once

#include <concepts>

#include "dbobject/VyreDbEntity.h"

// Connects an entity class with the class of its implementation, which is the object that contains the entity's data:
//
//     class VyreDbRoadSign : public VyreDbBridgeImpl<VyreDbEntity, RoadSignImp> {
//
// The functions `impForRead` and `impForWrite` of VyreDbRoadSign then return a RoadSignImp.
//
// Another class can derive from VyreDbRoadSign in the same way. Its implementation must derive from RoadSignImp. A new
// implementation starts with the values that the constructor of VyreDbRoadSign has set.
template <class Entity, class Implementation>
class VyreDbBridgeImpl : public Entity {
    // Used to find out whether the constructor of `Entity` has a bool parameter, which tells it not to create an object
    // for the entity's data. Flag converts only to bool, because a numeric parameter means something else, such as a
    // height.
    struct Flag {
        template <std::same_as<bool> T>
        operator T() const;
    };
    static constexpr bool canLeaveOut = std::constructible_from<Entity, Flag>;
    using EntityImplementation = std::remove_cvref_t<decltype(*std::declval<Entity&>().impForRead())>;
    static_assert(std::derived_from<Implementation, EntityImplementation>);

public:
    explicit VyreDbBridgeImpl(bool noImplementation = false) requires canLeaveOut : Entity(true) {
        if (!noImplementation) this->attach(new Implementation);
    }
    VyreDbBridgeImpl() requires(!canLeaveOut) {
        auto made = std::make_unique<Implementation>();
        made->copyFrom(Entity::impForRead());
        this->attach(made.release());
    }

    const Implementation* impForRead() const { return static_cast<const Implementation*>(Entity::impForRead()); }
    Implementation* impForWrite() { return static_cast<Implementation*>(Entity::impForWrite()); }
};
