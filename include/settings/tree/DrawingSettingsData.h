#pragma once

#include <unordered_map>

#include "runtime/OxDbObjectId.h"

class OxRxClass;
class VyreDatabaseDataVyreBase;

// The way to a drawing's settings, which every value that is shown takes; kept with the drawing's data.
struct DrawingSettingsData {
    explicit DrawingSettingsData(VyreDatabaseDataVyreBase&) {}

    // Null for a drawing without data.
    static DrawingSettingsData* of(OxDbDatabase* drawing);
    // The tree's root, its entry for the root settings node, or one for a class node is another one from now on.
    static void forget(OxDbDatabase* drawing);

    // The root settings node. It counts while it is there and not erased.
    OxDbObjectId root;
    // Class nodes by their classes.
    std::unordered_map<const OxRxClass*, OxDbObjectId> classNodes;
};
