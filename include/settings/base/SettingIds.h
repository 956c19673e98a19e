#pragma once

#include <cstdint>

// The settings of a drawing, by id: attributes of its settings nodes (settings/base/DrawingSettings.h).
//
// How values of one kind are shown stands in a group of settings. A group and a part of the format make a setting's id:
//
//     readObjectSetting(node, kDistanceSettings | VyreFormatPart::Precision)
enum VyreSettingsGroup : std::uint32_t {
    kCoordinateSettings = 0x34040,
    kGridCoordinateSettings = 0x34060,
    kDistanceSettings = 0x34080,
    kElevationSettings = 0x340C0,
    kAreaSettings = 0x34100,
    kVolumeSettings = 0x34140,
    kAngleSettings = 0x34180,
    kDirectionSettings = 0x341C0,
    kLatLongSettings = 0x34200,
    kGradeSlopeSettings = 0x34240,
    kSlopeSettings = 0x34280,
    kStationSettings = 0x342C0,
    kVelocitySettings = 0x34300,
    kAccelerationSettings = 0x34340,
    kGeneralSettings = 0x34380,  // of texts, choices and objects
    kNumberSettings = 0x34400,
    kFlowSettings = 0x34500,
    kDimensionSettings = 0x34540,
    kGradeSettings = 0x34580,
    kTimeSettings = 0x346C0,
    kPressureSettings = 0x347C0
};

// Their kinds of value included.
enum class VyreFormatPart : std::uint32_t {
    Unit = 0x0D000000,
    Precision = 0x01000001,
    Rounding = 0x0D000002,
    Format = 0x0D000003,
    Direction = 0x0D000004,
    Capitalization = 0x0D000005,
    Sign = 0x0D000006,
    DelimiterPosition = 0x0D000009,
    DropDecimalForWholeNumbers = 0x0D00000A,
    MinimumDisplayWidth = 0x0100000B,
    DecimalCharacter = 0x0D00000D,
    DelimiterCharacter = 0x0D00000E,
    MeasurementType = 0x0D00000F,
    BearingQuadrant = 0x0D000010,
    DropLeadZeros = 0x0D000011
};

constexpr std::uint32_t operator|(VyreSettingsGroup group, VyreFormatPart part) {
    return std::uint32_t{group} | static_cast<std::uint32_t>(part);
}

// Those of the drawing as a whole.
enum VyreDrawingSetting : std::uint32_t {
    kSettingsDrawingUnit = 0x0D0343C1,
    kSettingsDrawingScale = 0x020343C2,
    kSettingsScaleOnInsert = 0x030343CC,
    kSettingsShowTooltips = 0x030343CF,
    kSettingsPopUpEventViewer = 0x030343D0,
    kSettingsFootToMeterConversion = 0x0D0343D6
};
