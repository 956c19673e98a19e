#pragma once

#include <cstdint>

// Ids of the drawing settings. Each setting is an attribute of the drawing's settings nodes
// (settings/base/DrawingSettings.h).
//
// Each kind of value, such as distances, has a group of settings for its format: the unit, the precision and so on. The
// id of such a setting combines the group and the part of the format:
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
    kGeneralSettings = 0x34380,  // formats of strings, choices and objects
    kNumberSettings = 0x34400,
    kPercentSettings = 0x344C0,
    kFlowSettings = 0x34500,
    kDimensionSettings = 0x34540,
    kGradeSettings = 0x34580,
    kTimeSettings = 0x346C0,
    kPressureSettings = 0x347C0
};

// The parts of a format, such as the unit. The first byte of each constant below is the kind of value that the setting
// has, such as an integer (VyreAttribute.h).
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
    DecimalCharacter = 0x0D00000D,  // stored, but not used: the decimal symbol is always a point
    DelimiterCharacter = 0x0D00000E,
    MeasurementType = 0x0D00000F,
    BearingQuadrant = 0x0D000010,
    DropLeadZeros = 0x0D000011
};

constexpr std::uint32_t operator|(VyreSettingsGroup group, VyreFormatPart part) {
    return std::uint32_t{group} | static_cast<std::uint32_t>(part);
}

// Settings of a drawing that aren't part of a format. To add one:
//
//     1. Add its id here. The first byte is the kind of its value (VyreAttribute.h), the rest an unused number.
//     2. Add strings for its name and its description to resources/VyrevBase130.strings.
//     3. Add a row to the table `settings` in SettingsCatalogue.cpp. It contains the ids of these strings, the type
//        info that says how users see and change the value, and the default.
//     4. If the default is `kNotStored`, also add the id to `VyreDbRootSettingsNode::getAttrIds`. Stored settings are
//        listed automatically.
//     5. Raise the object version (frame/base/ClassVersions.h). Existing drawings then get the default when they are
//        opened.
enum VyreDrawingSetting : std::uint32_t {
    kSettingsDrawingUnit = 0x0D0343C1,
    kSettingsDrawingScale = 0x020343C2,
    kSettingsSetQuarnUnitVars = 0x030343CB,
    kSettingsScaleOnInsert = 0x030343CC,
    kSettingsUseCommandDialog = 0x030343C7,
    kSettingsUseFileDialog = 0x030343C8,
    kSettingsUseDeveloperUI = 0x030343C9,
    kSettingsSaveCmdChanges = 0x030343CD,
    kSettingsShowTooltips = 0x030343CF,
    kSettingsPopUpEventViewer = 0x030343D0,
    kSettingsIndpendentLayerOn = 0x030343D1,
    kSettingsDrivingDirection = 0x0D0343D7,
    kSettingsNewObjectTooltipState = 0x030343D2,
    kSettingsPlottedTextDisplayType = 0x030343C4,
    kSettingsLabelingPromptMethod = 0x0D0343D3,
    kSettingsShowExpressionErrors = 0x030343D4,
    kSettingsKivDbSetupVarsDrawingUnit = 0x0D0343D5,
    kSettingsFootToMeterConversion = 0x0D0343D6,
    kSettingsNameCounterNonRondal = 0x010343F0,
    kSettingsProjectPath = 0x040343E0,
    kSettingsProjectName = 0x040343E1,
    kSettingsODBCDriver = 0x030343E2,
    kSettingsDwgID = 0x040343E3,
    kSettingsProjectObjects = 0x0F0343E4,
    kSettingsProjectID = 0x040343E6,
    kSettingsPromptFor3dPoint = 0x03034441,
    kSettingsYXOrder = 0x03034442,
    kSettingsEastingNorthingOrder = 0x03034443,
    kSettingsLongLatOrder = 0x03034444,
    kSettingsUnitChordLength = 0x02034801,
    kSettingsUnitArcLength = 0x02034802,
    kSettingsCoordZone = 0x04034481,
    kSettingsCoordRefPtNum = 0x01034482,
    kSettingsCoordGridRefPt = 0x06034483,
    kSettingsCoordLocalRefPt = 0x06034484,
    kSettingsCoordToGridNPtNum = 0x01034485,
    kSettingsCoordGridRotPt = 0x06034486,
    kSettingsCoordLocalRotPt = 0x06034487,
    kSettingsCoordRotToGridN = 0x02034488,
    kSettingsCoordGridAzimuth = 0x02034489,
    kSettingsCoordSeaLevelElev = 0x0203448A,
    kSettingsCoordDoSeaLevelCorr = 0x0303448B,
    kSettingsCoordDoTransform = 0x0303448C,
    kSettingsCoordScaleEstimationMth = 0x0D03448D,
    kSettingsCoordScaleFactor = 0x0203448E,
    kSettingsCoordProjectionRadius = 0x0203448F,
    kSettingsCoordUseRotPt = 0x03034490,
    kSettingsLandXMLExportCode = 0x0D044004,
    kSettingsLandXMLExportDesc = 0x0D044005,
    kSettingsLandXMLExportUnits = 0x0D0440A5
};
