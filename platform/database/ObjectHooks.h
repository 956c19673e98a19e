#pragma once

#include <cstdint>

class OxDbObject;

// Functions by which higher components of the host are notified of changes to objects. Each component sets its
// functions when it starts.
struct ObjectHooks {
    // The followers: components that are notified before the drawing's reactors, in this order. `Module` is for a
    // product module, which must clear its functions before it is unloaded.
    enum { Associative, Framework, Module };
    struct Follower {
        void (*modified)(OxDbObject&) = nullptr;
        void (*erased)(OxDbObject&, bool erasing) = nullptr;
        // The object was added to the drawing, or is about to be removed. Undo and redo also cause this. If an object
        // is replaced or swaps its id with another one, it is first removed and then added in its new place. The object
        // may be erased. Removing an object must work without memory: exceptions are ignored. Not called while a file
        // is read.
        void (*appended)(OxDbObject&, bool appending) = nullptr;
        // Undo, redo or an aborted transaction has restored old data of the object. Changes that aren't recorded for
        // undo (see `UndoLog::noteUnrecorded`) are missing in this data if their number is higher than `keptAfter`.
        void (*outdated)(OxDbObject&, std::uint32_t keptAfter) = nullptr;
        // Undo, redo or an aborted transaction has changed the object. Called when all objects have been restored.
        void (*restored)(OxDbObject&) = nullptr;
    };
    Follower followers[3];
};

ObjectHooks& objectHooks();
