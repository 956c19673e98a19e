#pragma once

#include "attributes/VyreAttribute.h"

class OxDbDatabase;
class OxDbGeoData;
class VyreDbRootSettingsNode;

// A root setting whose value is stored outside the node, for example in the drawing's geographic data.
struct OutsideSetting {
    std::uint32_t id;
    // Reads the value that is stored outside the node. Returns false if there is none. In this case, the value that the
    // node itself stores is used.
    bool (*read)(const VyreDbRootSettingsNode& node, VyreAttribute& value);
    // Stores a value outside the node. If this function returns false or is null, the value is stored in the node
    // instead.
    bool (*write)(VyreDbRootSettingsNode& node, const VyreAttribute& value);
    // If true, the node also stores a copy of each value that `write` has stored.
    bool isStored = false;
    // If true, every drawing has this setting.
    bool isAlwaysThere = false;
};
// Returns null if the setting is stored only in the node.
const OutsideSetting* findOutsideSetting(std::uint32_t id);

// Converts the design point between the drawing's unit of length and that of its geographic data. Returns false if the
// two units are the same, or if one of them is unknown.
bool convertDesignPoint(const VyreDbRootSettingsNode& node, const OxDbGeoData& geo, OxGePoint3d& point, bool toGeoData);

// Copies the scale factor from the root settings node to the drawing's geographic data.
void syncGeoDataScaleFromSettings(OxDbDatabase* drawing);
