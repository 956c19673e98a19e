#pragma once

#include <cstdint>
#include <vector>

// Register the names and type infos of the settings. Called once, when the module starts.
void registerDrawingSettings();
void registerLandXmlSettings();

// The default value of a setting for each unit system. It is always a number, even if the setting is a switch or a
// choice.
struct SettingDefault {
    constexpr SettingDefault(double both) : imperial(both), metric(both) {}
    constexpr SettingDefault(double imperial, double metric, bool isStored = true)
        : imperial(imperial), metric(metric), isStored(isStored) {}

    double imperial, metric;
    bool isStored = true;  // if false, a drawing has the setting only after a value has been set
};

// The settings that are stored in every drawing. Settings that depend on others come after them.
struct StoredSetting {
    std::uint32_t id;
    SettingDefault standard;
};
const std::vector<StoredSetting>& storedDrawingSettings();
