#pragma once

#include <initializer_list>

#include "settings/base/SettingIds.h"
#include "units/UnitTable.h"

// The units from which users can choose, in the order in which they are listed.
namespace UnitChoices {

using Codes = std::initializer_list<std::uint32_t>;
using VyreFormatPart::Unit;

// The units for a value that is shown in text, such as a label.
inline constexpr Codes lengths = {kMile, kKilometre, kMetre, kYard, kFoot, kInch, kCentimetre, kDecimetre};
inline constexpr Codes dimensions = {kInch,      kMillimetre, kFoot,       kMetre,    kMile,
                                     kKilometre, kYard,       kCentimetre, kDecimetre};
inline constexpr Codes stations = {kFoot, kMetre, kYard, kMile, kKilometre, kInch, kCentimetre, kDecimetre};
inline constexpr Codes coordinates = {kMile, kKilometre, kMetre, kYard, kFoot, kInch};
inline constexpr Codes listedDistances = {kMile, kKilometre, kMetre, kYard, kFoot};
inline constexpr Codes areas = {kAcre, kHectare, kSquareYard, kSquareFoot, kSquareMetre, kSquareKilometre, kSquareMile};
inline constexpr Codes volumes = {kCubicMetre, kCubicFoot, kCubicYard};
inline constexpr Codes velocities = {kKilometrePerHour, kMilePerHour, kMetrePerSecond, kFootPerSecond};
inline constexpr Codes flows = {
    kCubicMetrePerSecond, kCubicFootPerSecond, kMile, kKilometre, kMetre, kYard, kFoot, kInch};
inline constexpr Codes pressures = {kPoundPerSquareInch, kBar, kPascal, kKilopascal, kMegapascal};

// The units for the unit settings of a drawing. Each row contains one or more settings and the units that users can
// choose for them.
// clang-format off
inline constexpr struct {
    Codes settings;
    Codes units;
} ofSettings[] = {
    {{kCoordinateSettings | Unit, kDistanceSettings | Unit, kElevationSettings | Unit, kStationSettings | Unit,
      kDimensionSettings | Unit},
     {kInch, kMillimetre, kFoot, kMetre, kYard, kMile, kKilometre, kCentimetre, kDecimetre}},
    {{kGridCoordinateSettings | Unit}, {kFoot, kMetre}},
    {{kAreaSettings | Unit}, {kSquareFoot, kSquareMetre, kSquareYard, kAcre, kHectare, kSquareKilometre, kSquareMile}},
    {{kVolumeSettings | Unit}, {kCubicFoot, kCubicMetre, kCubicYard}},
    {{kAngleSettings | Unit, kDirectionSettings | Unit, kLatLongSettings | Unit}, {kDegree, kRadian, kGrad}},
    {{kGradeSlopeSettings | Unit, kSlopeSettings | Unit, kPercentSettings | Unit, kGradeSettings | Unit}, {kUnitNone}},
    {{kVelocitySettings | Unit}, {kKilometrePerHour, kMilePerHour, kMetrePerSecond, kFootPerSecond}},
    {{kAccelerationSettings | Unit}, {kFootPerSecondSquared, kMetrePerSecondSquared}},
    {{kSettingsDrawingUnit}, {kFoot, kMetre, kMillimetre, kCentimetre, kDecimetre, kInch}},
    {{0x0D0343C3}, {kInch, kMillimetre}},
    {{kFlowSettings | Unit}, {kCubicFootPerSecond, kCubicMetrePerSecond}},
    {{0x0D0345C0}, {kInch, kFoot, kYard, kMile}},
    {{0x0D034600}, {kMillimetre, kMetre, kKilometre, kCentimetre, kDecimetre}},
    {{kTimeSettings | Unit}, {kSecond, kMinute, kHour, kDay, kYear}},
    {{kPressureSettings | Unit}, {kPoundPerSquareInch, kBar, kPascal, kKilopascal, kMegapascal}},
};
// clang-format on

}  // namespace UnitChoices
