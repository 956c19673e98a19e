#pragma once

#include <unordered_map>

#include "runtime/OxDbObjectId.h"

class OxRxClass;
class VyreDatabaseDataVyreBase;

// Cached ids of a drawing's settings nodes. They are needed for every value that is shown, so searching the tree each
// time would be too slow. The cache is part of the data that is kept for each drawing.
struct DrawingSettingsData {
    explicit DrawingSettingsData(VyreDatabaseDataVyreBase&) {}

    // Returns null if the drawing has no such data.
    static DrawingSettingsData* of(OxDbDatabase* drawing);
    // Clears the cache. Must be called when the tree's root, the root settings node or a class node is replaced.
    static void forget(OxDbDatabase* drawing);

    // The root settings node. Check that it exists and isn't erased before using it.
    OxDbObjectId root;
    // The class nodes by class.
    std::unordered_map<const OxRxClass*, OxDbObjectId> classNodes;
};
