#include <algorithm>

#include "attributes/AllValues.h"
#include "database/OxDbAuditInfo.h"
#include "database/OxDbGeoData.h"
#include "datasources/base/VyreCoordSysService.h"
#include "settings/base/SettingIds.h"
#include "settings/tree/VyreDbRootSettingsNode.h"
#include "settings/tree/VyreSettingsNodeInitializer.h"
#include "text/Words.h"
#include "units/FormatCodes.h"
#include "units/UnitTable.h"

// What a drawing's settings are before anybody has changed them.

using Quarn::ErrorStatus;

namespace {

using Part = VyreFormatPart;

// The number that a setting has, also a switch or a choice. Without one it is 0, no text, no object, or the origin.
struct Default {
    constexpr Default(std::uint32_t id, double both = 0) : id(id), imperial(both), metric(both) {}
    constexpr Default(std::uint32_t id, double imperial, double metric) : id(id), imperial(imperial), metric(metric) {}

    std::uint32_t id;
    double imperial, metric;
};

// clang-format off
constexpr Default defaults[] = {
    {kSettingsUseCommandDialog, 1},
    {kSettingsUseFileDialog, 1},
    {kSettingsSaveCmdChanges, 0},
    {kSettingsShowTooltips, 1},
    {kSettingsPopUpEventViewer, 1},
    {kSettingsNewObjectTooltipState, 1},
    {kSettingsNameCounterNonRondal, 0},
    {0x010343F1, 0},
    {kSettingsPlottedTextDisplayType, 0},
    {kSettingsLabelingPromptMethod, 1},
    {kSettingsShowExpressionErrors, 0},
    {kSettingsSetQuarnUnitVars, 0},
    {kSettingsFootToMeterConversion},  // as the coordinate system has it
    {kSettingsDrivingDirection, 0},

    {kNumberSettings | Part::Precision, 3},
    {kNumberSettings | Part::Rounding, kRoundNearest},
    {kNumberSettings | Part::DecimalCharacter, kDecimalPoint},
    {kNumberSettings | Part::Sign, kMinusSign},

    {kCoordinateSettings | Part::Unit, kFoot, kMetre},
    {kCoordinateSettings | Part::Precision, 4},
    {kCoordinateSettings | Part::Rounding, kRoundNearest},
    {kCoordinateSettings | Part::Sign, kMinusSign},
    {kGridCoordinateSettings | Part::Unit, kFoot, kMetre},
    {kGridCoordinateSettings | Part::Precision, 4},
    {kGridCoordinateSettings | Part::Rounding, kRoundNearest},
    {kGridCoordinateSettings | Part::Sign, kMinusSign},
    {kVelocitySettings | Part::Unit, kMilePerHour, kKilometrePerHour},
    {kVelocitySettings | Part::Precision, 0},
    {kVelocitySettings | Part::Rounding, kRoundNearest},
    {kVelocitySettings | Part::Sign, kMinusSign},
    {kAccelerationSettings | Part::Unit, kFootPerSecondSquared, kMetrePerSecondSquared},
    {kAccelerationSettings | Part::Precision, 3},
    {kAccelerationSettings | Part::Rounding, kRoundNearest},
    {kAccelerationSettings | Part::Sign, kMinusSign},
    {kDistanceSettings | Part::Unit, kFoot, kMetre},
    {kDistanceSettings | Part::Precision, 3},
    {kDistanceSettings | Part::Rounding, kRoundNearest},
    {kDistanceSettings | Part::Sign, kMinusSign},
    {kElevationSettings | Part::Unit, kFoot, kMetre},
    {kElevationSettings | Part::Precision, 3},
    {kElevationSettings | Part::Rounding, kRoundNearest},
    {kElevationSettings | Part::Sign, kMinusSign},
    {kAreaSettings | Part::Unit, kSquareFoot, kSquareMetre},
    {kAreaSettings | Part::Precision, 2},
    {kAreaSettings | Part::Rounding, kRoundNearest},
    {kAreaSettings | Part::Sign, kMinusSign},
    {kVolumeSettings | Part::Unit, kCubicYard, kCubicMetre},
    {kVolumeSettings | Part::Precision, 2},
    {kVolumeSettings | Part::Rounding, kRoundNearest},
    {kVolumeSettings | Part::Sign, kMinusSign},

    {kAngleSettings | Part::Unit, kDegree},
    {kAngleSettings | Part::Format, kDecimalForm},
    {kAngleSettings | Part::Precision, 4},
    {kAngleSettings | Part::Rounding, kRoundNearest},
    {kAngleSettings | Part::Sign, kMinusSign},
    {kAngleSettings | Part::DropDecimalForWholeNumbers, kKeepZeroFraction},
    {kAngleSettings | Part::DropLeadZeros, kKeepLeadingZeros},
    {kDirectionSettings | Part::Unit, kDegree},
    {kDirectionSettings | Part::Format, kDmsSpacedSymbols},
    {kDirectionSettings | Part::Precision, 6},
    {kDirectionSettings | Part::Rounding, kRoundNearest},
    {kDirectionSettings | Part::Direction, kLettersAround},
    {kDirectionSettings | Part::Capitalization, caseUpper},
    {kDirectionSettings | Part::Sign, kMinusSign},
    {kDirectionSettings | Part::MeasurementType, kBearing},
    {kDirectionSettings | Part::BearingQuadrant, 0},
    {kDirectionSettings | Part::DropDecimalForWholeNumbers, kKeepZeroFraction},
    {kDirectionSettings | Part::DropLeadZeros, kKeepLeadingZeros},
    {kLatLongSettings | Part::Unit, kDegree},
    {kLatLongSettings | Part::Format, kDmsSpacedSymbols},
    {kLatLongSettings | Part::Precision, 6},
    {kLatLongSettings | Part::Rounding, kRoundNearest},
    {kLatLongSettings | Part::Direction, kLetterBefore},
    {kLatLongSettings | Part::Capitalization, caseUpper},
    {kLatLongSettings | Part::Sign, kMinusSign},
    {kLatLongSettings | Part::DropDecimalForWholeNumbers, kKeepZeroFraction},
    {kLatLongSettings | Part::DropLeadZeros, kKeepLeadingZeros},

    {kGradeSettings | Part::Unit, 0},
    {kGradeSettings | Part::Format, kPercentForm},
    {kGradeSettings | Part::Precision, 2},
    {kGradeSettings | Part::Rounding, kRoundNearest},
    {kGradeSettings | Part::Sign, kMinusSign},
    {kSlopeSettings | Part::Unit, 0},
    {kSlopeSettings | Part::Format, kRatioNToOne},
    {kSlopeSettings | Part::Precision, 2},
    {kSlopeSettings | Part::Rounding, kRoundNearest},
    {kSlopeSettings | Part::Sign, kMinusSign},
    {kGradeSlopeSettings | Part::Unit, 0},
    {kGradeSlopeSettings | Part::Format, kPercentForm},
    {kGradeSlopeSettings | Part::Precision, 2},
    {kGradeSlopeSettings | Part::Rounding, kRoundNearest},
    {kGradeSlopeSettings | Part::Sign, kMinusSign},
    {kStationSettings | Part::Unit, kFoot, kMetre},
    {kStationSettings | Part::Format, kStationForm},
    {kStationSettings | Part::Precision, 2},
    {kStationSettings | Part::Rounding, kRoundNearest},
    {kStationSettings | Part::Sign, kMinusSign},
    {kStationSettings | Part::DelimiterPosition, kNoStationDigits + 2},
    {kStationSettings | Part::DropDecimalForWholeNumbers, kKeepZeroFraction},
    {kStationSettings | Part::DropLeadZeros, kDropLeadingZeros},
    {kStationSettings | Part::MinimumDisplayWidth, 0},
    {kStationSettings | Part::DelimiterCharacter, kStationPlus},
    {kDimensionSettings | Part::Unit, kInch, kMillimetre},
    {kDimensionSettings | Part::Precision, 3},
    {kDimensionSettings | Part::Rounding, kRoundNearest},
    {kDimensionSettings | Part::Sign, kMinusSign},
    {kTimeSettings | Part::Unit, kHour},
    {kTimeSettings | Part::Precision, 3},
    {kTimeSettings | Part::Rounding, kRoundNearest},
    {kPressureSettings | Part::Unit, kPoundPerSquareInch, kKilopascal},
    {kPressureSettings | Part::Precision, 2},
    {kPressureSettings | Part::Rounding, kRoundNearest},
    {kPressureSettings | Part::Sign, kMinusSign},

    {kSettingsUnitChordLength, 100, 30},
    {kSettingsUnitArcLength, 100, 30},
    {kSettingsYXOrder, 0},
    {kSettingsEastingNorthingOrder, 0},
    {kSettingsLongLatOrder, 0},
    {kSettingsPromptFor3dPoint, 0},
    {kSettingsProjectPath},
    {kSettingsProjectName},
    {kSettingsODBCDriver, 0},
    {kSettingsDwgID},
    {kSettingsProjectID},
    {kSettingsProjectObjects},
    {0x130343E7, -1},
    {0x130343E8, -1},
    {0x130343E9, -1},

    // Those without a number here are as the drawing's geographic data have them.
    {kSettingsCoordRefPtNum, 0},
    {kSettingsCoordGridRefPt},
    {kSettingsCoordLocalRefPt},
    {kSettingsCoordToGridNPtNum, 0},
    {kSettingsCoordGridRotPt},
    {kSettingsCoordLocalRotPt},
    {kSettingsCoordRotToGridN},
    {kSettingsCoordGridAzimuth, 0},
    {kSettingsCoordDoTransform},
    {kSettingsCoordScaleEstimationMth},
    {kSettingsCoordProjectionRadius},
    {kSettingsCoordUseRotPt, 0},
    {kSettingsIndpendentLayerOn, 0},
};
// clang-format on

void setNumber(VyreAttribute& setting, double number) {
    if (setting.kind() == VyreAttribute::kDOUBLE)
        setting.setValue<double>(number);
    else if (setting.kind() == VyreAttribute::kINT64)
        setting.setValue<std::int64_t>(static_cast<std::int64_t>(number));
    else if (VyreAttribute::startsWithInt(setting.id()) && !setting.isObjectId())
        setting.setValue<std::int32_t>(static_cast<std::int32_t>(number));
}

// Kept in the node beside the geographic data, which these defaults must not change.
constexpr std::uint32_t besideGeoData[] = {kSettingsCoordGridRefPt, kSettingsCoordLocalRefPt, kSettingsCoordRotToGridN,
                                           kSettingsCoordScaleEstimationMth, kSettingsCoordProjectionRadius};

// What depends on the drawing.
class Drawing {
public:
    explicit Drawing(const VyreDbRootSettingsNode& node) : node_(node) {
        OxDbObjectId id;
        oxdbGetGeoDataObjId(node.database(), id);
        const SmartObject<OxDbGeoData> geo(id);
        if (!geo || geo->coordinateType() != 1) return;
        gridPoint_ = {geo->referencePoint().x, geo->referencePoint().y};
        localPoint_ = {geo->designPoint().x, geo->designPoint().y};
        north_ = geo->northDirection();
        hasSystem_ = !geo->coordinateSystem().IsEmpty();
        if (const std::int32_t method = geo->scaleEstimationMethod(); method >= 1 && method <= 4) method_ = method;
        radius_ = geo->coordinateProjectionRadius();
    }

    void adapt(VyreAttribute& setting) const {
        switch (setting.id()) {
            case kSettingsFootToMeterConversion:
                return setNumber(setting, getCoordSysUnitClass(node_.getString(kSettingsCoordZone)));
            case kSettingsCoordGridRefPt:
                return setting.setValue<OxGePoint2d>(gridPoint_);
            case kSettingsCoordLocalRefPt:
                return setting.setValue<OxGePoint2d>(localPoint_);
            case kSettingsCoordRotToGridN:
                return setNumber(setting, north_);
            case kSettingsCoordDoTransform:
                return setNumber(setting, hasSystem_);
            case kSettingsCoordScaleEstimationMth:
                return setNumber(setting, method_);
            case kSettingsCoordProjectionRadius:
                return setNumber(setting, radius_);
            // Only degrees have minutes; a unit that the user chose stays.
            case kDirectionSettings | Part::Format:
                return keepUnit(setting, kDirectionSettings | Part::Unit);
            case kLatLongSettings | Part::Format:
                return keepUnit(setting, kLatLongSettings | Part::Unit);
            default:
                return;
        }
    }

private:
    void keepUnit(VyreAttribute& format, std::uint32_t unit) const {
        if (node_.getInt(unit) != kDegree) setNumber(format, kDecimalForm);
    }

    const VyreDbRootSettingsNode& node_;
    OxGePoint2d gridPoint_, localPoint_;
    double north_ = 0, radius_ = 6367400;
    bool hasSystem_ = false;
    std::int32_t method_ = 1;
};

}  // namespace

ErrorStatus VyreDbRootSettingsNode::ensureDefaultSettings(DefaultsFor reason, OxDbAuditInfo* audit) {
    const AllValues all;
    const bool isImperial = isImperialDrawingUnit(), mayFix = !audit || audit->fixErrors();
    const Drawing drawing(*this);
    int missing = 0, fixed = 0;
    for (const Default& row : defaults) {
        VyreAttribute setting(row.id);
        const bool isBeside = std::ranges::find(besideGeoData, row.id) != std::end(besideGeoData);
        if (!(isBeside ? getOwn(setting) : getAttribute(setting))) {
            setting.changeAttrIdTo(row.id);
            setNumber(setting, isImperial ? row.imperial : row.metric);
            // Older drawings have always shown angles so.
            if (reason == DefaultsFor::Upgrade && setting.value<std::int32_t>() == kKeepLeadingZeros)
                setNumber(setting, kDropLeadingZeros);
            drawing.adapt(setting);
            ++missing;
            if (mayFix) fixed += isBeside ? setOwn(setting) : setAttribute(setting);
        }
        // The grid's unit follows the coordinate system, not what is set in the nodes below.
        if (row.id == (kGridCoordinateSettings | Part::Unit) && !getEntryFlag(row.id)) {
            ++missing;
            if (mayFix) setEntryFlag(row.id, true), ++fixed;
        }
    }

    ErrorStatus status = Quarn::eOk;
    if (audit && missing) {
        audit->errorsFound(missing);
        if (fixed) audit->errorsFixed(fixed);
        status = !mayFix            ? Quarn::eLeftErrorsUnfixed
                 : fixed == missing ? Quarn::eFixedAllErrors
                                    : Quarn::eUnrecoverableErrors;
    }
    VyreSettingsNodeInitializer::runFor(this);
    return status;
}

ErrorStatus VyreDbRootSettingsNode::audit(OxDbAuditInfo* info) {
    const ErrorStatus status = VyreDbSettingsNode::audit(info);
    return status == Quarn::eUnrecoverableErrors ? status : ensureDefaultSettings(DefaultsFor::Audit, info);
}
