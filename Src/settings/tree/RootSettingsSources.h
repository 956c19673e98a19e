#pragma once

#include "attributes/VyreAttribute.h"

class OxDbDatabase;
class VyreDbRootSettingsNode;

// A root setting whose value lives outside the node.
struct OutsideSetting {
    std::uint32_t id;
    // False when there is nothing to read: the stored value counts then.
    bool (*read)(const VyreDbRootSettingsNode& node, VyreAttribute& value);
    // False when it can't be written there: it is stored in the node then. Null: always.
    bool (*write)(VyreDbRootSettingsNode& node, const VyreAttribute& value);
    // Written values are kept in the node too.
    bool isStored = false;
    // Every drawing has it.
    bool isAlwaysThere = false;
};
// Null for a setting of the node's own.
const OutsideSetting* findOutsideSetting(std::uint32_t id);

// The geographic data follow the scale factor that the drawing's root settings node has stored.
void syncGeoDataScaleFromSettings(OxDbDatabase* drawing);
