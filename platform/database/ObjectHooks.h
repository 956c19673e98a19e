#pragma once

#include <cstdint>

class OxDbObject;

// What higher components of the host do at fixed points of an object's life. Each fills its own entries when it starts.
struct ObjectHooks {
    // Told of a modified or erased object before the drawing's reactors hear of it, in this order. The last place is
    // for a module, which empties it before it is unloaded.
    enum { Associative, Framework, Module };
    struct Follower {
        void (*modified)(OxDbObject&) = nullptr;
        void (*erased)(OxDbObject&, bool erasing) = nullptr;
        // It has come into the drawing, or is about to leave it: undo and redo do both. An object that is handed over
        // or trades ids leaves the one place and comes to the other; it may be erased. Leaving needs no memory. Not
        // told while a file is read.
        void (*appended)(OxDbObject&, bool appending) = nullptr;
        // Undo, redo or an abort has given it data from before a change without a record (UndoLog::noteUnrecorded):
        // they know nothing of those with a higher number than `keptAfter`.
        void (*outdated)(OxDbObject&, std::uint32_t keptAfter) = nullptr;
    };
    Follower followers[3];
};

ObjectHooks& objectHooks();
