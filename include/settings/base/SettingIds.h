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

// Those of the drawing as a whole, with their names.
// clang-format off
#define VYRE_DRAWING_SETTINGS(entry) \
    entry(0x0D0343C1, SettingsDrawingUnit) \
    entry(0x020343C2, SettingsDrawingScale) \
    entry(0x030343CB, SettingsSetQuarnUnitVars) \
    entry(0x030343CC, SettingsScaleOnInsert) \
    entry(0x030343C7, SettingsUseCommandDialog) \
    entry(0x030343C8, SettingsUseFileDialog) \
    entry(0x030343C9, SettingsUseDeveloperUI) \
    entry(0x030343CD, SettingsSaveCmdChanges) \
    entry(0x030343CF, SettingsShowTooltips) \
    entry(0x030343D0, SettingsPopUpEventViewer) \
    entry(0x030343D1, SettingsIndpendentLayerOn) \
    entry(0x0D0343D7, SettingsDrivingDirection) \
    entry(0x030343D2, SettingsNewObjectTooltipState) \
    entry(0x030343C4, SettingsPlottedTextDisplayType) \
    entry(0x0D0343D3, SettingsLabelingPromptMethod) \
    entry(0x030343D4, SettingsShowExpressionErrors) \
    entry(0x0D0343D5, SettingsKivDbSetupVarsDrawingUnit) \
    entry(0x0D0343D6, SettingsFootToMeterConversion) \
    entry(0x010343F0, SettingsNameCounterNonRondal) \
    entry(0x040343E0, SettingsProjectPath) \
    entry(0x040343E1, SettingsProjectName) \
    entry(0x030343E2, SettingsODBCDriver) \
    entry(0x040343E3, SettingsDwgID) \
    entry(0x0F0343E4, SettingsProjectObjects) \
    entry(0x040343E6, SettingsProjectID) \
    entry(0x03034441, SettingsPromptFor3dPoint) \
    entry(0x03034442, SettingsYXOrder) \
    entry(0x03034443, SettingsEastingNorthingOrder) \
    entry(0x03034444, SettingsLongLatOrder) \
    entry(0x02034801, SettingsUnitChordLength) \
    entry(0x02034802, SettingsUnitArcLength) \
    entry(0x04034481, SettingsCoordZone) \
    entry(0x01034482, SettingsCoordRefPtNum) \
    entry(0x06034483, SettingsCoordGridRefPt) \
    entry(0x06034484, SettingsCoordLocalRefPt) \
    entry(0x01034485, SettingsCoordToGridNPtNum) \
    entry(0x06034486, SettingsCoordGridRotPt) \
    entry(0x06034487, SettingsCoordLocalRotPt) \
    entry(0x02034488, SettingsCoordRotToGridN) \
    entry(0x02034489, SettingsCoordGridAzimuth) \
    entry(0x0203448A, SettingsCoordSeaLevelElev) \
    entry(0x0303448B, SettingsCoordDoSeaLevelCorr) \
    entry(0x0303448C, SettingsCoordDoTransform) \
    entry(0x0D03448D, SettingsCoordScaleEstimationMth) \
    entry(0x0203448E, SettingsCoordScaleFactor) \
    entry(0x0203448F, SettingsCoordProjectionRadius) \
    entry(0x03034490, SettingsCoordUseRotPt)
// clang-format on
enum VyreDrawingSetting : std::uint32_t {
#define VYRE_DRAWING_SETTING(id, name) k##name = id,
    VYRE_DRAWING_SETTINGS(VYRE_DRAWING_SETTING)
#undef VYRE_DRAWING_SETTING
        kSettingsLandXMLExportCode = 0x0D044004,
    kSettingsLandXMLExportDesc = 0x0D044005,
    kSettingsLandXMLExportUnits = 0x0D0440A5
};
