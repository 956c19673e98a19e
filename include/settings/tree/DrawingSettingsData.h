#pragma once

#include <unordered_map>

#include "runtime/OxDbObjectId.h"

class OxRxClass;
class VyreDatabaseDataVyreBase;

// Remembers the ids of a drawing's settings nodes. They are needed for every value that is shown, so searching the
// settings tree each time would be too slow.
struct DrawingSettingsData {
    explicit DrawingSettingsData(VyreDatabaseDataVyreBase&) {}

    // Returns the cached ids for a drawing, or null if the module keeps no data for the drawing.
    static DrawingSettingsData* of(OxDbDatabase* drawing);
    // Clears the cached ids. Must be called when the root of the settings tree, the root settings node or a class node
    // is replaced.
    static void forget(OxDbDatabase* drawing);

    // The root settings node, which contains the settings for the drawing as a whole. Before each use, check that the
    // node exists and isn't erased.
    OxDbObjectId root;
    // The ids of the class nodes, which store what all objects of a class share.
    std::unordered_map<const OxRxClass*, OxDbObjectId> classNodes;
};
