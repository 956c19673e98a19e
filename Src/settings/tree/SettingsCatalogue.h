#pragma once

#include <cstdint>
#include <vector>

// Register the names and type infos of all settings. Called once, when the module starts.
void registerDrawingSettings();
void registerLandXmlSettings();

// The default value of a setting in imperial and in metric drawings. It is always a number, even for switches and
// choices.
struct SettingDefault {
    constexpr SettingDefault(double both) : imperial(both), metric(both) {}
    constexpr SettingDefault(double imperial, double metric, bool isStored = true)
        : imperial(imperial), metric(metric), isStored(isStored) {}

    double imperial, metric;
    bool isStored = true;  // if false, a drawing has the setting only after a value has been set
};

// A setting that is stored in every drawing, and its default value.
struct StoredSetting {
    std::uint32_t id;
    SettingDefault standard;
};
// Returns all settings that are stored in every drawing. If the default value of a setting depends on another setting,
// the other one comes first.
const std::vector<StoredSetting>& storedDrawingSettings();
