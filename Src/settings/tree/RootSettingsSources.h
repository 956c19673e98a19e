#pragma once

#include "attributes/VyreAttribute.h"

class OxDbDatabase;
class OxDbGeoData;
class VyreDbRootSettingsNode;

// A root setting whose value is stored outside the node, for example in the drawing's geographic data.
struct OutsideSetting {
    std::uint32_t id;
    // Reads the setting from the place outside the node. Returns false if there is no value. In this case, the value
    // stored in the node is used.
    bool (*read)(const VyreDbRootSettingsNode& node, VyreAttribute& value);
    // Writes the setting to the place outside the node. Returns false if this isn't possible. In this case, or if
    // `write` is null, the value is stored in the node.
    bool (*write)(VyreDbRootSettingsNode& node, const VyreAttribute& value);
    // If true, written values are stored in the node as well.
    bool isStored = false;
    // If true, every drawing has this setting.
    bool isAlwaysThere = false;
};
// Returns null if the setting is stored in the node.
const OutsideSetting* findOutsideSetting(std::uint32_t id);

// Converts the design point between the unit of the drawing and the unit of its geographic data. Returns false if the
// units are the same, or if one is unknown.
bool convertDesignPoint(const VyreDbRootSettingsNode& node, const OxDbGeoData& geo, OxGePoint3d& point, bool toGeoData);

// Sets the scale factor of the drawing's geographic data to the one stored in the root settings node.
void syncGeoDataScaleFromSettings(OxDbDatabase* drawing);
