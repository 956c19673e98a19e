#pragma once

class OxDbObject;

// What higher components of the host do at fixed points of an object's life. Each fills its own entries when it starts.
struct ObjectHooks {
    // Told of a modified or erased object before the drawing's reactors hear of it, in this order.
    enum { Associative, Framework };
    struct Follower {
        void (*modified)(OxDbObject&) = nullptr;
        void (*erased)(OxDbObject&, bool erasing) = nullptr;
    };
    Follower followers[2];

    // Whether the layer of an entity forbids opening it for write. The layer itself may be open at that moment.
    bool (*isOnLockedLayer)(const OxDbObject&) = nullptr;
};

ObjectHooks& objectHooks();
