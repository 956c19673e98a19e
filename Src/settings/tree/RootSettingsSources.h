#pragma once

#include "attributes/VyreAttribute.h"

class OxDbDatabase;
class OxDbGeoData;
class VyreDbRootSettingsNode;

// A setting of the drawing whose value is stored outside the settings tree, for example in the drawing's geographic
// data.
struct OutsideSetting {
    std::uint32_t id;
    // Reads the value that is stored outside the tree. Returns false if there is none. In this case, the value that the
    // root settings node stores is used.
    bool (*read)(const VyreDbRootSettingsNode& node, VyreAttribute& value);
    // Stores a value outside the tree. If this function returns false or is null, the root settings node stores the
    // value instead.
    bool (*write)(VyreDbRootSettingsNode& node, const VyreAttribute& value);
    // If true, the root settings node also stores a copy of each value that `write` has stored.
    bool isStored = false;
    // If true, every drawing has this setting.
    bool isAlwaysThere = false;
};
// Returns how the setting is read and written outside the settings tree, or null if it is stored only in the tree.
const OutsideSetting* findOutsideSetting(std::uint32_t id);

// Converts the design point (the point in the drawing whose position on the earth is known) between the drawing's unit
// of length and that of its geographic data. Returns false if the two units are the same, or if one of them is unknown.
bool convertDesignPoint(const VyreDbRootSettingsNode& node, const OxDbGeoData& geo, OxGePoint3d& point, bool toGeoData);

// Copies the scale factor from the root settings node to the drawing's geographic data.
void syncGeoDataScaleFromSettings(OxDbDatabase* drawing);
