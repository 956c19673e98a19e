#pragma once

#include <concepts>

#include "dbobject/VyreDbEntity.h"

// An entity class together with its implementation's class:
//
//     class VyreDbRoadSign : public VyreDbBridgeImpl<VyreDbEntity, RoadSignImp> {
//
// `impForRead` and `impForWrite` then answer a RoadSignImp.
//
// A class may derive from such a one in the same way. Its implementation then derives from that of the base, and begins
// with what the base's constructor has set.
template <class Entity, class Implementation>
class VyreDbBridgeImpl : public Entity {
    // Whether the base's constructor takes a bool, and so can leave out an implementation that would be replaced at
    // once. One that takes a number means something else by it, such as a height.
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
