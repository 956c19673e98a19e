#include "units/VyreUnitConverter.h"

#include <algorithm>
#include <array>

#include "Utils/ModuleText.h"
#include "units/KivUnit.h"

namespace {

struct BuiltinUnits {
    std::uint32_t code;
    std::uint16_t standard;
    std::uint16_t survey;
};

// clang-format off
constexpr BuiltinUnits builtinUnits[] = {
    {kUnitNone, 0, 0},
    {kMetre, 2, 2},           {kKilometre, 20, 20},  {kDecimetre, 23, 23},
    {kCentimetre, 24, 24},    {kMillimetre, 25, 25},
    {kFoot, 30, 54},          {kInch, 31, 334},      {kYard, 33, 335},      {kMile, 44, 337},

    {kSquareMetre, 55, 55},   {kHectare, 61, 61},    {kSquareKilometre, 75, 75},
    {kSquareFoot, 56, 92},    {kAcre, 57, 339},      {kSquareMile, 340, 83}, {kSquareYard, 93, 338},

    {kCubicMetre, 96, 96},    {99, 99, 99},          {kCubicFoot, 130, 152}, {kCubicYard, 153, 341},

    {kRadian, 8, 8},          {kDegree, 179, 179},   {kGrad, 181, 181},

    {kMetrePerSecond, 265, 265},        {kKilometrePerHour, 324, 324},
    {kFootPerSecond, 285, 289},         {kMilePerHour, 330, 343},
    {kMetrePerSecondSquared, 293, 293}, {kFootPerSecondSquared, 292, 294},
    {kCubicMetrePerSecond, 268, 268},   {kCubicFootPerSecond, 286, 290},

    {kPascal, 13, 13},        {kKilopascal, 240, 240}, {kMegapascal, 241, 241},
    {kPoundPerSquareInch, 242, 242}, {kBar, 261, 261},

    // The survey scheme has no day and no year.
    {kSecond, 3, 3},          {kMinute, 167, 167},   {kHour, 168, 168},
    {kDay, 169, kDay},        {kYear, 173, kYear},
};
// clang-format on

// By unit code; a code without a unit stands for itself.
template <std::uint16_t BuiltinUnits::*scheme>
constexpr auto unitsByCode = [] {
    std::array<std::uint16_t, kYear + 1> units{};
    for (std::uint16_t code = 0; code < units.size(); ++code) units[code] = code;
    for (const BuiltinUnits& row : builtinUnits) units[row.code] = row.*scheme;
    return units;
}();

struct InsertionUnit {
    std::uint32_t code;
    int insunits;
};
constexpr InsertionUnit insertionUnits[] = {
    {kInch, 1},  {kFoot, 2},      {kMile, 3},  {kMillimetre, 4}, {kCentimetre, 5},
    {kMetre, 6}, {kKilometre, 7}, {kYard, 10}, {kDecimetre, 14},
};

}  // namespace

VyreUnitConverter::VyreUnitConverter(std::uint32_t fromCode, std::uint32_t scheme, std::uint32_t toCode)
    : VyreUnitConverter(fromCode, 1, scheme, toCode, 1) {}

VyreUnitConverter::VyreUnitConverter(std::uint32_t fromCode, int fromPower, std::uint32_t scheme, std::uint32_t toCode,
                                     int toPower)
    : VyreUnitConverter(toBuiltinUnit(fromCode, scheme), fromPower, toBuiltinUnit(toCode, scheme), toPower) {}

VyreUnitConverter::VyreUnitConverter(std::uint32_t fromBuiltin, int fromPower, std::uint32_t toBuiltin, int toPower)
    : from_(fromBuiltin), to_(toBuiltin), fromPower_(fromPower), toPower_(toPower) {}

VyreUnitConverter::VyreUnitConverter(std::uint32_t fromBuiltin, std::uint32_t toBuiltin)
    : VyreUnitConverter(fromBuiltin, 1, toBuiltin, 1) {}

int VyreUnitConverter::convertValue(double& value) const {
    KivQuantity quantity(value, KivUnit(from_), fromPower_);
    const int status = quantity.convertTo(KivUnit(to_, toPower_));
    if (status == kKivUnitDone) value = quantity.number();
    return status;
}

int VyreUnitConverter::convertValue(OxGePoint3d& point) const {
    convertValue(point.x);
    convertValue(point.y);
    return convertValue(point.z);
}

int VyreUnitConverter::convertValue(OxGePoint2d& point) const {
    convertValue(point.x);
    return convertValue(point.y);
}

int VyreUnitConverter::convertValue(std::vector<double>& values) const {
    for (double& value : values)
        if (const int status = convertValue(value)) return status;
    return kKivUnitDone;
}

int VyreUnitConverter::getConversionFactor(std::uint32_t fromBuiltin, std::uint32_t toBuiltin, double* factor) {
    return getConversionFactor(fromBuiltin, 1, toBuiltin, 1, factor);
}

int VyreUnitConverter::getConversionFactor(std::uint32_t fromBuiltin, int fromPower, std::uint32_t toBuiltin,
                                           int toPower, double* factor) {
    return KivUnit(fromBuiltin, fromPower).factorTo(KivUnit(toBuiltin, toPower), *factor);
}

int VyreUnitConverter::getConversionFactor(std::uint32_t fromCode, std::uint32_t scheme, std::uint32_t toCode,
                                           double* factor) {
    return getConversionFactor(fromCode, 1, scheme, toCode, 1, factor);
}

int VyreUnitConverter::getConversionFactor(std::uint32_t fromCode, int fromPower, std::uint32_t scheme,
                                           std::uint32_t toCode, int toPower, double* factor) {
    return getConversionFactor(toBuiltinUnit(fromCode, scheme), fromPower, toBuiltinUnit(toCode, scheme), toPower,
                               factor);
}

std::uint32_t VyreUnitConverter::toBuiltinUnit(std::uint32_t code, std::uint32_t scheme) {
    if (code > kYear) return code;
    if (scheme == kStandardUnits) return unitsByCode<&BuiltinUnits::standard>[code];
    if (scheme == kSurveyUnits) return unitsByCode<&BuiltinUnits::survey>[code];
    return code;
}

int VyreUnitConverter::toHostInsertionUnits(const std::uint32_t& code) {
    const auto* const row = std::ranges::find(insertionUnits, code, &InsertionUnit::code);
    return row == std::end(insertionUnits) ? 0 : row->insunits;
}

std::uint32_t VyreUnitConverter::drawingUnitToLinearUnitCode(int insunits) {
    const auto* const row = std::ranges::find(insertionUnits, insunits, &InsertionUnit::insunits);
    return row == std::end(insertionUnits) ? 0 : row->code;
}

CString VyreUnitConverter::getUnitKindName(int status) {
    constexpr std::uint32_t texts[] = {21108, 20726, 20993, 21109, 20485};
    return status < 1 || status > std::ssize(texts) ? CString() : vyreText(texts[status - 1]);
}
