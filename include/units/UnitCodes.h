#pragma once

#include <cstdint>

// The units that values and format records carry. The settings store them under codes of their own, see VyreFormatInfo.
enum VyreUnitCode : std::uint32_t {
    kUnitNone = 0,

    kMetre = 2,
    kKilometre = 20,
    kDecimetre = 23,
    kCentimetre = 24,
    kMillimetre = 25,
    kFoot = 30,
    kInch = 31,
    kYard = 33,
    kMile = 44,

    kRadian = 178,
    kDegree = 179,
    kGrad = 180,

    kSquareMetre = 55,
    kSquareFoot = 56,
    kAcre = 57,
    kHectare = 61,
    kSquareKilometre = 75,
    kSquareMile = 83,
    kSquareYard = 93,

    kCubicMetre = 96,
    kCubicFoot = 130,
    kCubicYard = 153,

    kMetrePerSecond = 185,
    kKilometrePerHour = 190,
    kFootPerSecond = 191,
    kMilePerHour = 196,

    kMetrePerSecondSquared = 202,
    kFootPerSecondSquared = 203,

    kCubicMetrePerSecond = 204,
    kCubicFootPerSecond = 208,

    kPascal = 13,
    kKilopascal = 240,
    kMegapascal = 241,
    kPoundPerSquareInch = 242,
    kBar = 261,

    kSecond = 300,
    kMinute = 301,
    kHour = 302,
    kDay = 303,
    kYear = 304,
};

// Which foot the imperial units rest on.
enum VyreUnitScheme : std::uint32_t {
    kStandardUnits = 0x20000000,  // 0.3048 m
    kSurveyUnits = 0x40000000     // 1200/3937 m
};
