// The settings for a drawing as a whole: their names, type infos and defaults.

#include "settings/tree/SettingsCatalogue.h"

#include <numbers>

#include "attributes/Categories.h"
#include "attributes/GeneralAttributes.h"
#include "settings/base/SettingIds.h"
#include "settings/tree/SettingTypeInfos.h"
#include "text/Words.h"
#include "typeinfo/FormatEnumerations.h"
#include "units/FormatCodes.h"
#include "units/UnitTable.h"

using namespace SettingTypeInfos;
namespace Category = VyreCategory;

namespace {

using Part = VyreFormatPart;

// The third argument clears isStored. storedDrawingSettings() then leaves the setting out, so the
// root node gets no default for it, but a row in the tables below is still registered. As kNoUnit
// in a group, it also stops registerGroup() from making a unit setting, as for plain numbers.
constexpr SettingDefault kNotStored(0, 0, false), kNoUnit = kNotStored;
// setNumber() in RootSettingsDefaults.cpp writes only to numeric settings, so for a string or a
// point this zero isn't used. It differs from kNotStored, because the root node still stores the
// setting.
constexpr SettingDefault kEmpty = 0;        // for settings whose default is an empty string, no object, or the origin
// A setting with this default needs a case in Drawing::adapt(). Without one, the zero or an empty
// value would be stored.
constexpr SettingDefault kFromDrawing = 0;  // the real value is set in RootSettingsDefaults.cpp

// --- formats for each kind of value ---

struct Group {
    // Base of the ids in this group. Each setting's id is this value combined with a part, such as
    // kDistanceSettings | Part::Precision.
    VyreSettingsGroup id;
    // Middle of the setting's name: "Distance" gives SettingsDistanceUnit and
    // SettingsDistancePrecision.
    const char16_t* name;
    std::uint32_t category;
    // Two values are the defaults for imperial and metric drawings, in this order; one value
    // serves both. So {kFoot, kMetre} with precision 3 gives feet or metres, each with a precision
    // of 3. A unit of 0, as for grades, is a stored default and doesn't mean that the unit setting
    // is left out.
    SettingDefault unit, precision;
    struct {
        // Ids of the description texts. With 0, registration sets no description, as for the unit
        // of velocities.
        std::uint32_t unit, precision, rounding, sign;
    } description;
    // If false, the group gets no sign setting and no default for one. Times are the only such
    // group.
    bool hasSign = true;
};
// clang-format off
constexpr Group groups[] = {
    {kNumberSettings, u"Double", Category::Unitless, kNoUnit, 3, {0, 20571, 20572, 20573}},
    {kCoordinateSettings, u"Coordinate", Category::Coordinate, {kFoot, kMetre}, 4, {20537, 20534, 20535, 20536}},
    {kGridCoordinateSettings, u"GridCoordinate", Category::GridCoordinate, {kFoot, kMetre}, 4, {20537, 20534, 20535, 20536}},
    {kVelocitySettings, u"Velocity", Category::Speed, {kMilePerHour, kKilometrePerHour}, 0, {0, 20534, 20535, 20536}},
    {kAccelerationSettings, u"Acceleration", Category::Acceleration, {kFootPerSecondSquared, kMetrePerSecondSquared}, 3, {20523, 20520, 20521, 20522}},
    {kDistanceSettings, u"Distance", Category::Distance, {kFoot, kMetre}, 3, {20555, 20552, 20553, 20554}},
    {kElevationSettings, u"Elevation", Category::Elevation, {kFoot, kMetre}, 3, {20564, 20561, 20562, 20563}},
    {kAreaSettings, u"Area", Category::Area, {kSquareFoot, kSquareMetre}, 2, {20533, 20530, 20531, 20532}},
    {kVolumeSettings, u"Volume", Category::Volume, {kCubicYard, kCubicMetre}, 2, {20668, 20665, 20666, 20667}},
    {kAngleSettings, u"Angle", Category::Angle, kDegree, 4, {20529, 20526, 20527, 20528}},
    {kDirectionSettings, u"Direction", Category::Direction, kDegree, 6, {20551, 20548, 20549, 20550}},
    {kLatLongSettings, u"LatLong", Category::LatLong, kDegree, 6, {20629, 20626, 20627, 20628}},
    {kGradeSettings, u"Grade", Category::Grade, 0, 2, {20578, 20575, 20576, 20577}},
    {kSlopeSettings, u"Slope", Category::Slope, 0, 2, {20647, 20644, 20645, 20646}},
    {kGradeSlopeSettings, u"GradeSlope", Category::GradeSlope, 0, 2, {20583, 20580, 20581, 20582}},
    {kStationSettings, u"Station", Category::Station, {kFoot, kMetre}, 2, {20657, 20654, 20655, 20656}},
    {kDimensionSettings, u"Dimension", Category::Dimension, {kInch, kMillimetre}, 3, {20542, 20539, 20540, 20541}},
    {kTimeSettings, u"Time", Category::Time, kHour, 3, {21255, 21256, 21257, 0}, false},
    {kPressureSettings, u"Pressure", Category::Pressure, {kPoundPerSquareInch, kKilopascal}, 2, {0, 21256, 21257, 20541}},
};
// clang-format on

using Angular = VyreAttributeTypeInfoEnumAngularFormat;

// A member function of type infos that returns the choices for one part of a format, such as the position of a symbol.
using Choices = const VyreEnumMap* (VyreAttributeTypeInfo::*)() const;
// Returns the type info of a setting for a part of a format. The choices are those that the type info class `Class`
// offers for this part.
template <class Class, Choices choices>
TypeInfo choicesOfClass() {
    // Some type info classes can be made without arguments and others need one, so the constructor
    // is chosen at compile time. With a plain `if`, both branches would have to compile for each
    // class.
    const auto info = [] {
        if constexpr (std::is_default_constructible_v<Class>)
            return Class();
        else
            return Class(1);  // the argument doesn't change which formats the class offers
    }();
    // `info` ends with this function, so the new type info gets its own copy of the choices.
    return std::make_unique<VyreAttributeTypeInfoEnum>((info.*choices)()->clone());
}
// The getters belong to the base class, so one type of template parameter fits the type infos of
// numbers, angles and stations alike. The names tell what part of a format each getter offers in
// the `formats` table.
constexpr Choices numberForms = &VyreAttributeTypeInfo::getUnitFormatEnumMap,
                  directionFormats = &VyreAttributeTypeInfo::getAngleFormatEnumMap,
                  letterCases = &VyreAttributeTypeInfo::getFormatEnumMap2449,
                  measurementTypes = &VyreAttributeTypeInfo::getFormatEnumMap2785,
                  symbolPositions = &VyreAttributeTypeInfo::getFormatEnumMap2673,
                  zeroFractions = &VyreAttributeTypeInfo::getFormatEnumMap2705,
                  leadingZeros = &VyreAttributeTypeInfo::getFormatEnumMap2707;

// The limit is a template argument because the tables hold functions that are called without
// arguments. upTo<8> allows precisions from 0 to 8, and upTo<32> allows display widths from 0 to
// 32.
template <std::int32_t highest>
TypeInfo upTo() {
    auto info = std::make_unique<VyreAttributeTypeInfoInt>();
    info->setRange(0, highest, true, true);
    return info;
}
TypeInfo signs() {
    return std::make_unique<VyreAttributeTypeInfoEnum>(createFormatEnumMap2593({kMinusSign, kParentheses, kBothSigns}));
}
// Returns the type info of a setting for the unit of angles. Degrees have several formats, but radians and grads have
// only one. So if the user chooses radians or grads, the setting for the format must change too. The type info links
// the two settings.
TypeInfo angularUnits(std::uint32_t formatSetting) {
    auto info = std::make_unique<VyreAttributeTypeInfoEnum>(createUnitEnumMap({kRadian, kDegree, kGrad}, false));
    // There is one list per unit, in the order radian, degree, grad: only degrees leave the format
    // alone. A change to the order of the units above needs the same change here. keepUnit() in
    // RootSettingsDefaults.cpp applies the matching rule when it fills in a format: with a unit
    // other than kDegree, the format becomes decimal.
    info->setLinkedAttributeIds({{formatSetting}, {}, {formatSetting}}, {formatSetting});
    return info;
}
TypeInfo stationFormats() {
    const std::vector<std::uint32_t> ids = {
        kStationSettings | Part::DelimiterCharacter, kStationSettings | Part::DelimiterPosition,
        kStationSettings | Part::DropDecimalForWholeNumbers, kStationSettings | Part::DropLeadZeros,
        kStationSettings | Part::MinimumDisplayWidth};
    // The unnamed type info exists only until the end of this statement, so its choices must be
    // cloned within it.
    auto info = std::make_unique<VyreAttributeTypeInfoEnum>((VyreAttributeTypeInfoStation().*numberForms)()->clone());
    KivULongList all;
    for (const std::uint32_t id : ids) all.add_tail(id);
    // As in angularUnits(), there is one list per choice. The first choice is linked to all five
    // settings, the second only to leading zeros and the third to none. `all` must contain each id
    // in these lists; leading zeros are already among `ids`.
    info->setLinkedAttributeIds({ids, {kStationSettings | Part::DropLeadZeros}, {}}, all);
    return info;
}
TypeInfo stationSymbols() {
    // The default in `formats`, kStationPlus, must stay among these choices.
    return std::make_unique<VyreAttributeTypeInfoEnum>(
        createSignEnumMap({kStationPlus, kStationMinus, kStationPlusMinus, kStationUnderscore, kStationWithoutSymbol}));
}

// A row of the tables below, with the default value of the setting.
struct Setting {
    // Registration uses this part, while storedDrawingSettings() takes only its id, together with
    // `standard`. So one row keeps the names, the type info and the default in step.
    Row row;
    SettingDefault standard;
    // Id of the text that the palette shows instead of the setting's name, or 0.
    std::uint32_t label = 0;
};

// A format has several parts, such as the precision and the symbol for the decimal point. These settings are for parts
// that only some kinds of values have.
// clang-format off
constexpr Setting formats[] = {
    {{kNumberSettings | Part::DecimalCharacter, u"SettingsDoubleDecimalCharacter", 20358, choicesOfClass<VyreAttributeTypeInfoDouble, &VyreAttributeTypeInfo::getFormatEnumMap2657>, Category::General, 20570}, kDecimalPoint},
    {{kAngleSettings | Part::Format, u"SettingsAngleFormat", 20367, make<Angular>, Category::Angle, 20525}, kDecimalForm},
    {{kAngleSettings | Part::DropDecimalForWholeNumbers, u"SettingsAngleDropDecimalForWholeNumbers", 20363, choicesOfClass<Angular, zeroFractions>, Category::Angle, 20559}, kKeepZeroFraction},
    {{kAngleSettings | Part::DropLeadZeros, u"SettingsAngleDropLeadZeros", 20364, choicesOfClass<Angular, leadingZeros>, Category::Angle, 20560}, kKeepLeadingZeros, 20683},
    {{kDirectionSettings | Part::Format, u"SettingsDirectionFormat", 20367, make<Angular>, Category::Direction, 20546}, kDmsSpacedSymbols},
    {{kDirectionSettings | Part::Direction, u"SettingsDirectionDirection", 20359, choicesOfClass<Direction, directionFormats>, Category::Direction, 20545}, kLettersAround},
    {{kDirectionSettings | Part::Capitalization, u"SettingsDirectionCapitalization", 20356, choicesOfClass<Direction, letterCases>, Category::Direction, 20544}, caseUpper},
    {{kDirectionSettings | Part::MeasurementType, u"SettingsDirectionMeasurementType", 20409, choicesOfClass<Direction, measurementTypes>, Category::Direction, 20547}, kBearing},
    {{kDirectionSettings | Part::BearingQuadrant, u"SettingsDirectionBearingQuadrant", 20355, choices<0, 20465, 1, 20466, 2, 20467, 3, 20468>, Category::Direction, 20543}, 0},
    {{kDirectionSettings | Part::DropDecimalForWholeNumbers, u"SettingsDirectionDropDecimalForWholeNumbers", 20363, choicesOfClass<Direction, zeroFractions>, Category::Direction, 20559}, kKeepZeroFraction},
    {{kDirectionSettings | Part::DropLeadZeros, u"SettingsDirectionDropLeadZeros", 20364, choicesOfClass<Direction, leadingZeros>, Category::Direction, 20560}, kKeepLeadingZeros, 20683},
    {{kLatLongSettings | Part::Format, u"SettingsLatLongFormat", 20367, make<Angular>, Category::LatLong, 20625}, kDmsSpacedSymbols},
    {{kLatLongSettings | Part::Direction, u"SettingsLatLongDirection", 20359, choicesOfClass<LatLong, directionFormats>, Category::LatLong, 20624}, kLetterBefore},
    {{kLatLongSettings | Part::Capitalization, u"SettingsLatLongCapitalization", 20356, choicesOfClass<LatLong, letterCases>, Category::LatLong, 20623}, caseUpper},
    {{kLatLongSettings | Part::DropDecimalForWholeNumbers, u"SettingsLatLongDropDecimalForWholeNumbers", 20363, choicesOfClass<LatLong, zeroFractions>, Category::LatLong, 20559}, kKeepZeroFraction},
    {{kLatLongSettings | Part::DropLeadZeros, u"SettingsLatLongDropLeadZeros", 20364, choicesOfClass<LatLong, leadingZeros>, Category::LatLong, 20560}, kKeepLeadingZeros, 20683},
    {{kGradeSettings | Part::Format, u"SettingsGradeFormat", 20367, choicesOfClass<VyreAttributeTypeInfoGrade, numberForms>, Category::Grade, 20574}, kPercentForm},
    {{kSlopeSettings | Part::Format, u"SettingsSlopeFormat", 20367, choicesOfClass<VyreAttributeTypeInfoSlope, numberForms>, Category::Slope, 20643}, kRatioNToOne},
    {{kGradeSlopeSettings | Part::Format, u"SettingsGradeSlopeFormat", 20367, choicesOfClass<VyreAttributeTypeInfoGradeSlope, numberForms>, Category::GradeSlope, 20579}, kPercentForm},
    {{kStationSettings | Part::Format, u"SettingsStationFormat", 20367, stationFormats, Category::Station, 20652}, kStationForm},
    {{kStationSettings | Part::DelimiterCharacter, u"SettingsStationDelimiterCharacter", 20353, stationSymbols, Category::Station, 20648}, kStationPlus},
    {{kStationSettings | Part::DelimiterPosition, u"SettingsStationDelimiterPosition", 20354, choicesOfClass<Station, symbolPositions>, Category::Station, 20649}, kNoStationDigits + 2},
    {{kStationSettings | Part::DropDecimalForWholeNumbers, u"SettingsStationDropDecimalForWholeNumbers", 20363, choicesOfClass<Station, zeroFractions>, Category::Station, 20650}, kKeepZeroFraction},
    {{kStationSettings | Part::MinimumDisplayWidth, u"SettingsStationMinimumDisplayWidth", 20411, upTo<32>, Category::Station, 20653}, 0},
    {{kStationSettings | Part::DropLeadZeros, u"SettingsStationDropLeadRightZeros", 20426, choicesOfClass<Station, leadingZeros>, Category::Station, 20651}, kDropLeadingZeros, 20684},
};
// clang-format on

void registerGroup(const Group& group) {
    // Registers up to four settings: unit, precision, rounding and sign. Distances get all four,
    // plain numbers have no unit and times have no sign. This function must stay above
    // registerSetting(const Setting&): that declaration would hide the functions of
    // SettingTypeInfos from the calls below, whose first argument is a braced list without a type.
    const CString name = CString(u"Settings") + group.name;
    if (group.unit.isStored) {
        // These three groups have a format setting in `formats` that depends on the unit. Other
        // groups get a plain list of units.
        const bool isAngular =
            group.id == kAngleSettings || group.id == kDirectionSettings || group.id == kLatLongSettings;
        const std::uint32_t id = group.id | Part::Unit;
        // The unit of grid coordinates comes from the coordinate system. RootSettingsSources.cpp
        // has no function to write it, and ensureDefaultSettings() locks it, so users must not be
        // able to change it.
        const std::uint32_t flags = group.id == kGridCoordinateSettings ? kReadOnly : kPlain;
        // The name and the maker in the row are null, because this overload takes both as
        // arguments and doesn't look at those in the row. The overload with only a row would call
        // the null maker.
        registerSetting({id, nullptr, 20427, nullptr, group.category, group.description.unit, flags}, name + u"Unit",
                        isAngular ? angularUnits(group.id | Part::Format) : createUnitEnumTypeInfo(id));
    }
    // Values from 0 to 8 are allowed, so the precisions in `groups` must stay in this range. The
    // highest one there is 6.
    registerSetting({group.id | Part::Precision, nullptr, 20416, nullptr, group.category, group.description.precision},
                    name + u"Precision", upTo<8>());
    // The choices are those for plain numbers in every group, whatever the kind of value.
    registerSetting({group.id | Part::Rounding, nullptr, 20420, nullptr, group.category, group.description.rounding},
                    name + u"Rounding",
                    choicesOfClass<VyreAttributeTypeInfoDouble, &VyreAttributeTypeInfo::getRoundingEnumMap>());
    // storedDrawingSettings() makes the same test. The two must agree, or a default would be
    // stored for a setting that isn't registered.
    if (group.hasSign)
        registerSetting({group.id | Part::Sign, nullptr, 20425, nullptr, group.category, group.description.sign},
                        name + u"Sign", signs());
}

// --- other settings ---

// Returns the type info of an angle of up to one full turn in either direction.
TypeInfo turn() {
    auto info = std::make_unique<VyreAttributeTypeInfoAngle>();
    info->setRange(-2 * std::numbers::pi, 2 * std::numbers::pi, true, true);
    // Keeps the sign of the angle, so that -10 degrees don't become 350. readNorth() in
    // RootSettingsSources.cpp compares the stored angle with that of the geographic data and
    // depends on this.
    info->setNormalizeToCircle(false);
    return info;
}

// clang-format off
constexpr Setting settings[] = {
    {{kSettingsDrawingUnit, u"SettingsDrawingUnit", 20361, unitsOf<kSettingsDrawingUnit>, Category::General, 20557, kReadOnly}, kNotStored},
    {{kSettingsDrawingScale, u"SettingsDrawingScale", 20360, make<NonNegativeNonZeroDouble>, Category::General, 20556, kReadOnly | kFoundByName}, kNotStored},
    {{kSettingsSetQuarnUnitVars, u"SettingsSetQuarnUnitVars", 20423, make<BoolNoYes>, Category::General, 20640, kReadOnly}, 0},
    {{kSettingsScaleOnInsert, u"SettingsScaleOnInsert", 20422, make<BoolNoYes>, Category::General, 20639, kReadOnly}, kNotStored},
    {{kSettingsUseCommandDialog, u"SettingsUseCommandDialog", 20428, make<BoolNoYes>, Category::General, 20658}, 1},
    {{kSettingsUseFileDialog, u"SettingsUseFileDialog", 20430, make<BoolNoYes>, Category::General, 20660}, 1},
    {{kSettingsUseDeveloperUI, u"SettingsUseDeveloperUI", 20429, make<BoolNoYes>, Category::General, 20659, kFoundByName}, kNotStored},
    {{kSettingsSaveCmdChanges, u"SettingsSaveCmdChanges", 20421, make<BoolNoYes>, Category::General, 20638}, 0},
    {{kSettingsShowTooltips, u"SettingsShowTooltips", 20424, make<BoolNoYes>, Category::General, 20642}, 1},
    {{kSettingsPopUpEventViewer, u"SettingsPopUpEventViewer", 20415, make<BoolNoYes>, Category::General, 20637, kReadOnly}, 1},
    {{kSettingsIndpendentLayerOn, u"SettingsIndpendentLayerOn", 20369, make<BoolNoYes>, Category::General, 20585}, 0},
    {{kSettingsDrivingDirection, u"SettingsDrivingDirection", 20362, choices<0, 21024, 1, 20740>, Category::General, 20558, kReadOnly}, 0},
    {{kSettingsNewObjectTooltipState, u"SettingsNewObjectTooltipState", 20412, make<BoolOffOn>, Category::General, 20631}, 1},
    {{kSettingsPlottedTextDisplayType, u"SettingsPlottedTextDisplayType", 20414, make<BoolDecimalFractional>, Category::General, 20636}, 0},
    {{kSettingsLabelingPromptMethod, u"SettingsLabelingPromptMethod", 20370, choices<0, 21046, 1, 20475, 2, 20669>, Category::Labeling, 20514}, 1},
    {{kSettingsShowExpressionErrors, u"SettingsShowExpressionErrors", 20371, make<BoolNoYes>, Category::Labeling, 20641, kHidden}, 0},
    {{kSettingsKivDbSetupVarsDrawingUnit, u"SettingsKivDbSetupVarsDrawingUnit", 20352, make<EnumKivDbSetupVarsDrawingUnits>, Category::General, 20524, kReadOnly | kHidden}, kNotStored},
    {{kSettingsFootToMeterConversion, u"SettingsFootToMeterConversion", 20366, make<EnumFootToMeterConversion>, Category::General, 20569, kReadOnly}, kFromDrawing},
    {{kSettingsNameCounterNonRondal, u"SettingsNameCounterNonRondal", 20985, make<NonNegativeNonZeroInt>, Category::General, 0, kHidden}, 0},
    {{kSettingsProjectPath, u"SettingsProjectPath", 20419, make<String>, Category::General, 0}, kEmpty},
    {{kSettingsProjectName, u"SettingsProjectName", 20417, make<String>, Category::General, 0}, kEmpty},
    {{kSettingsODBCDriver, u"SettingsODBCDriver", 20413, make<Bool>, Category::General, 0}, 0},
    {{kSettingsDwgID, u"SettingsDwgID", 20365, make<String>, Category::General, 0}, kEmpty},
    {{kSettingsProjectObjects, u"SettingsProjectObjects", 20418, make<ObjectId>, Category::General, 0}, kEmpty},
    {{kSettingsProjectID, u"SettingsProjectID", 0, make<String>, Category::General, 0, kHidden}, kEmpty},
    {{kSettingsPromptFor3dPoint, u"SettingsPromptFor3dPoint", 20340, make<Bool>, Category::TransparentCommands, 20517}, 0},
    {{kSettingsYXOrder, u"SettingsYXOrder", 20343, make<Bool>, Category::TransparentCommands, 20518}, 0},
    {{kSettingsEastingNorthingOrder, u"SettingsEastingNorthingOrder", 20341, make<Bool>, Category::TransparentCommands, 20516}, 0},
    {{kSettingsLongLatOrder, u"SettingsLongLatOrder", 20342, make<Bool>, Category::TransparentCommands, 20519}, 0},
    {{kProjectPropsIsCheckedOut, u"ProjectPropsIsCheckedOut", 20237, make<Bool>, Category::General, 0}, kNotStored},
    {{kSettingsUnitChordLength, u"SettingsUnitChordLength", 21316, make<NonNegativeDouble>, Category::DegreeOfCurvature, 21318}, {100, 30}},
    {{kSettingsUnitArcLength, u"SettingsUnitArcLength", 21317, make<NonNegativeDouble>, Category::DegreeOfCurvature, 21319}, {100, 30}},
    {{0x010343F1, nullptr, 0, make<NonNegativeNonZeroInt>, Category::General, 0, kHidden}, 0},
    {{0x130343E7, nullptr, 0, make<Int64>, Category::General, 0, kHidden}, -1},
    {{0x130343E8, nullptr, 0, make<Int64>, Category::General, 0, kHidden}, -1},
    {{0x130343E9, nullptr, 0, make<Int64>, Category::General, 0, kHidden}, -1},
    {{0x040343F2, nullptr, 0, make<String>, Category::General, 0}, kNotStored},
    // The drawing's position on the earth.
    {{kSettingsCoordZone, u"SettingsCoordZone", 20243, make<String>, Category::CoordinateZone, 0, kReadOnly}, kNotStored},
    {{kSettingsCoordRefPtNum, u"SettingsCoordRefPtNum", 20241, make<NonNegativeInt>, Category::CoordinateZone, 0}, 0},
    {{kSettingsCoordGridRefPt, u"SettingsCoordGridRefPt", 20302, make<Point2d>, Category::CoordinateZone, 0}, kFromDrawing},
    {{kSettingsCoordLocalRefPt, u"SettingsCoordLocalRefPt", 20317, make<Point2d>, Category::CoordinateZone, 0}, kFromDrawing},
    {{kSettingsCoordToGridNPtNum, u"SettingsCoordToGridNPtNum", 20242, make<NonNegativeInt>, Category::CoordinateZone, 0}, 0},
    {{kSettingsCoordGridRotPt, u"SettingsCoordGridRotPt", 20303, make<Point2d>, Category::CoordinateZone, 0}, kEmpty},
    {{kSettingsCoordLocalRotPt, u"SettingsCoordLocalRotPt", 20318, make<Point2d>, Category::CoordinateZone, 0}, kEmpty},
    {{kSettingsCoordRotToGridN, u"SettingsCoordRotToGridN", 20304, turn, Category::CoordinateZone, 0}, kFromDrawing},
    {{kSettingsCoordGridAzimuth, u"SettingsCoordGridAzimuth", 20301, turn, Category::CoordinateZone, 0}, 0},
    {{kSettingsCoordSeaLevelElev, u"SettingsCoordSeaLevelElev", 20349, make<Elevation>, Category::CoordinateZone, 0}, kNotStored},
    {{kSettingsCoordDoSeaLevelCorr, u"SettingsCoordDoSeaLevelCorr", 20253, make<Bool>, Category::CoordinateZone, 0}, kNotStored},
    {{kSettingsCoordDoTransform, u"SettingsCoordDoTransform", 20252, make<Bool>, Category::CoordinateZone, 0}, kFromDrawing},
    {{kSettingsCoordScaleEstimationMth, u"SettingsCoordScaleEstimationMth", 20305, choices<1, 21116, 2, 21118, 3, 21016, 4, 21009>, Category::CoordinateZone, 0}, kFromDrawing},
    {{kSettingsCoordScaleFactor, u"SettingsCoordScaleFactor", 20306, make<NonNegativeNonZeroDouble>, Category::CoordinateZone, 0}, kNotStored},
    {{kSettingsCoordProjectionRadius, u"SettingsCoordProjectionRadius", 20339, make<NonNegativeDouble>, Category::CoordinateZone, 0, kReadOnly}, kFromDrawing},
    {{kSettingsCoordUseRotPt, u"SettingsCoordUseRotPt", 20450, make<Bool>, Category::CoordinateZone, 0}, 0},
};
// clang-format on

template <std::size_t size>
consteval bool haveUniqueIds(const Setting (&rows)[size]) {
    // Compares addresses first, so that a row isn't taken for its own duplicate. Each row is
    // compared with all others, but only while compiling.
    for (const Setting& one : rows)
        for (const Setting& other : rows)
            if (&one != &other && one.row.id == other.row.id) return false;
    return true;
}
// Each table is checked on its own. `formats` must also hold no unit, precision, rounding or sign,
// as registerGroup() registers these: an id that occurs twice would be registered twice and get
// two entries in storedDrawingSettings().
static_assert(haveUniqueIds(settings) && haveUniqueIds(formats));

// Makes the type info here, because the label must be set before the info is handed over. After
// the move, `info` is empty.
void registerSetting(const Setting& setting) {
    TypeInfo info = setting.row.make();
    info->setDisplayNameId(setting.label);
    // This calls the function in SettingTypeInfos, which is found through the namespace of Row,
    // and not this one again.
    registerSetting(setting.row, setting.row.name, std::move(info));
}

}  // namespace

// Goes through the same three tables as storedDrawingSettings(), but takes every row, also those
// marked kNotStored. A new row therefore needs no other code to be registered.
void registerDrawingSettings() {
    for (const Group& group : groups) registerGroup(group);
    for (const Setting& each : formats) registerSetting(each);
    for (const Setting& each : settings) registerSetting(each);
}

const std::vector<StoredSetting>& storedDrawingSettings() {
    // Built on the first call and kept until the program ends, so callers may hold the reference.
    // C++ makes sure that only one thread builds it.
    static const auto all = [] {
        std::vector<StoredSetting> stored;
        const auto add = [&](std::uint32_t id, const SettingDefault& standard) {
            // Leaves out settings such as the unit of plain numbers, or kSettingsDrawingUnit,
            // which RootSettingsSources.cpp reads from the set-up variables.
            if (standard.isStored) stored.push_back({id, standard});
        };
        // Groups must come before `formats`. ensureDefaultSettings() goes through the list in
        // order, and for a direction it looks at the unit to choose the format. If a node has
        // neither, the unit must already be stored as kDegree at that point, or the format could
        // become decimal.
        for (const Group& group : groups) {
            add(group.id | Part::Unit, group.unit);
            add(group.id | Part::Precision, group.precision);
            // Rounding and sign have no column in `groups`, because they start out the same in
            // each group. Distances thus add four entries: foot or metre, precision 3, round to
            // nearest and minus sign.
            add(group.id | Part::Rounding, kRoundNearest);
            if (group.hasSign) add(group.id | Part::Sign, kMinusSign);
        }
        for (const Setting& each : formats) add(each.row.id, each.standard);
        // kSettingsUnitChordLength has {100, 30}, so ensureDefaultSettings() stores 100 in an
        // imperial drawing and 30 in a metric one.
        for (const Setting& each : settings) add(each.row.id, each.standard);
        return stored;
    }();
    return all;
}
