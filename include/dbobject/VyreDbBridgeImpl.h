#pragma once

#include <concepts>

#include "dbobject/VyreDbEntity.h"

// An entity class together with its implementation's class:
//
//     class VyreDbRoadSign : public VyreDbBridgeImpl<VyreDbEntity, RoadSignImp> {
//
// `impForRead` and `impForWrite` then answer a RoadSignImp.
//
// Other classes derive from such a one in the same way. Their implementation derives from its own, and begins with what
// its constructor has set.
template <class Entity, class Implementation>
class VyreDbBridgeImpl : public Entity {
    // Classes of the product leave out an implementation that would be replaced at once. The question is for a bool
    // alone: a class may well take a height.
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
