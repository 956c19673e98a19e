#pragma once

#include <cstdint>
#include <vector>

// Once, when the module starts: from then on the settings have names and type infos.
void registerDrawingSettings();
void registerLandXmlSettings();

// What a setting is before anybody has changed it: a number, also for a switch or a choice.
struct SettingDefault {
    constexpr SettingDefault(double both) : imperial(both), metric(both) {}
    constexpr SettingDefault(double imperial, double metric, bool isStored = true)
        : imperial(imperial), metric(metric), isStored(isStored) {}

    double imperial, metric;
    bool isStored = true;  // else a drawing has the setting only once somebody gives it a value
};

// The settings that every drawing has, those before others that depend on them.
struct StoredSetting {
    std::uint32_t id;
    SettingDefault standard;
};
const std::vector<StoredSetting>& storedDrawingSettings();
