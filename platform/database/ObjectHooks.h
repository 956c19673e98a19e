#pragma once

#include <cstddef>
#include <vector>

#include "runtime/OxDbObjectId.h"

class OxDbObject;

// How many changes of a drawing can be taken back and brought back.
struct UndoCounts {
    std::size_t done = 0, undone = 0;
};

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
        // Undo, an abort or, with `redone`, redo has given these objects of a drawing former data again. Told without
        // objects when a new change has dropped what could be brought back.
        void (*replayed)(OxDbDatabase&, const std::vector<OxDbObjectId>&, UndoCounts left, bool redone) = nullptr;
    };
    Follower followers[3];
};

ObjectHooks& objectHooks();
