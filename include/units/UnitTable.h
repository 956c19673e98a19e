#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <iterator>
#include <string_view>

// Unit codes, as used by unit values, settings and format records. Lists of format codes use a different number for
// each unit: `VyreUnit::settingsCode`.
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

// The foot that the imperial units are based on.
enum VyreUnitScheme : std::uint32_t {
    kStandardUnits = 0x20000000,  // 0.3048 m
    kSurveyUnits = 0x40000000     // 1200/3937 m
};

// Everything about one unit. `vyreUnits` below has a row for each unit.
//
// To add a unit of an existing quantity, except time and angles:
//
//     1. Add the unit to `rows` in platform/units/KivUnit.cpp, with an unused number and its factor to the SI unit. If
//        the unit is based on the foot, add a second row for the survey foot.
//     2. Add two strings to resources/VyrevBase130.strings: the name that users see in lists, and the text that is
//        shown after numbers.
//     3. Choose a format code: a number from 2081 to 2373 that Src/atoms/BuiltInAtomTable.inc doesn't use yet. Add it
//        there, with a name such as `Um` for metres.
//     4. In this file, add a code to `VyreUnitCode` that no other unit has, and a row to `vyreUnits`.
//     5. For lengths, areas and volumes, the row also contains the text that is shown after numbers. For the other
//        quantities, add this text to their list of names in Src/units/VyreQuantity.cpp.
//     6. Add the unit to the lists from which users choose: Src/typeinfo/UnitChoices.h.
//     7. Add the unit to tests/units/RoundTripTest.cpp.
//
// To add a new quantity with units of its own, for example forces:
//
//     1. In platform/units/KivUnit.cpp, add a constant for the quantity next to `pressure`. If the quantity isn't a
//        product of those that `Dimension` contains, first add a member to `Dimension`, and to its operator *.
//     2. Add the units of the quantity, by steps 1 to 4 above.
//     3. Write the class for its values, next to VyrePressure: add a `Kind` and the class `VyreForce` to
//        VyreQuantity.h, and the names of the units and the definition of the `Kind` to Src/units/VyreQuantity.cpp.
//        Each name begins with a blank. If a name contains "/" or ".", set `hasCompoundWords`.
//     4. Add the units to tests/units/RoundTripTest.cpp. From here on, values can be formatted and read.
//     5. Choose the category under which users see the settings of the quantity. For a new one, add an atom and its
//        string (steps 2 and 3 above, but with any unused number), a constant in attributes/Categories.h, and a row in
//        Src/Utils/CategoryOrder.cpp. Without that row, the category isn't shown.
//     6. Add a group of settings: an id in settings/base/SettingIds.h, of which the next 17 numbers must be unused too,
//        and a row in `groups` in Src/settings/tree/SettingsCatalogue.cpp, with the default units.
//     7. Add the units to Src/typeinfo/UnitChoices.h: to `ofSettings`, for the unit setting of the group, and as a
//        list of their own, for values in text.
//     8. Add the quantity at the end of `VyreMeasured` (typeinfo/MeasuredTypeInfo.h) and of `quantities`
//        (Src/typeinfo/MeasuredTypeInfo.cpp). The row says in which units drawings store the values.
//     9. Add a type info class next to VyreAttributeTypeInfoPressure (typeinfo/QuantityTypeInfos.h), and examples to
//        tests/typeinfo/MeasuredTest.cpp.
//     10. Raise the object version (frame/base/ClassVersions.h), so that existing drawings get the new settings when
//         they are opened.
//
// Attributes can then use the type info: see attributes/VyreAttributeInitializer.h.
struct VyreUnit {
    enum Kind : std::uint8_t { Other, Length, MetricLength, Area, Volume };

    std::uint32_t code;
    std::uint32_t standard;  // number in the unit engine (KivUnit.h)
    std::uint32_t survey;    // the same for the survey scheme
    int settingsCode;        // format code, see VyreFormatInfo::settingsUnitToBuiltinUnit
    std::uint32_t choiceId;  // text id of its name in lists

    Kind kind = Other;
    // For lengths, areas and volumes: `textId` is the text shown after a number, `nameId` the name of a length. 0 if
    // there is none.
    std::uint32_t textId = 0;
    std::uint32_t nameId = 0;
    std::u16string_view words[5] = {};  // what users type, in lower case
    // For areas and volumes: the length that this is the square or cube of. Typed words are made from that length's
    // words.
    std::uint32_t side = 0;

    constexpr bool isLength() const { return kind == Length || kind == MetricLength; }
};

// Typed words are looked up in this order.
// clang-format off
inline constexpr VyreUnit vyreUnits[] = {
    {kUnitNone, 0, 0, 2081, 20930},

    // After a number, inches and feet are shown by the last of their words, which is a symbol.
    {kInch, 31, 334, 2101, 20946, VyreUnit::Length, 0, 20723, {u"inches", u"inch", u"in", u"i", u"\""}},
    {kFoot, 30, 54, 2097, 20931, VyreUnit::Length, 0, 20715, {u"feet", u"foot", u"ft", u"f", u"'"}},
    {kYard, 33, 335, 2102, 20979, VyreUnit::Length, 21177, 0, {u"yards", u"yard", u"yd", u"y"}},
    {kMile, 44, 337, 2099, 20965, VyreUnit::Length, 21111, 0, {u"miles", u"mile"}},
    {kMillimetre, 25, 25, 2103, 20969, VyreUnit::MetricLength, 20751, 20751,
     {u"millimeters", u"millimetres", u"millimeter", u"millimetre", u"mm"}},
    {kCentimetre, 24, 24, 2104, 20913, VyreUnit::MetricLength, 20471, 20471,
     {u"centimeters", u"centimetres", u"centimeter", u"centimetre", u"cm"}},
    {kDecimetre, 23, 23, 2105, 20928, VyreUnit::MetricLength, 20687, 20687,
     {u"decimeters", u"decimetres", u"decimeter", u"decimetre", u"dm"}},
    {kMetre, 2, 2, 2098, 20960, VyreUnit::MetricLength, 20749, 20749,
     {u"meters", u"metres", u"meter", u"metre", u"m"}},
    {kKilometre, 20, 20, 2100, 20950, VyreUnit::MetricLength, 20727, 20727,
     {u"kilometers", u"kilometres", u"kilometer", u"kilometre", u"km"}},

    {kSquareMetre, 55, 55, 2194, 20976, VyreUnit::Area, 21035, 0, {}, kMetre},
    {kSquareFoot, 56, 92, 2193, 20974, VyreUnit::Area, 21033, 0, {}, kFoot},
    {kAcre, 57, 339, 2196, 20907, VyreUnit::Area, 19539, 0, {u"acre", u"ac"}},
    {kHectare, 61, 61, 2197, 20945, VyreUnit::Area, 20720, 0, {u"hectare", u"ha"}},
    {kSquareKilometre, 75, 75, 2198, 20975, VyreUnit::Area, 21034, 0, {}, kKilometre},
    {kSquareYard, 93, 338, 2195, 20978, VyreUnit::Area, 21036, 0, {}, kYard},
    {kSquareMile, 340, 83, 2199, 20977, VyreUnit::Area, 0, 0, {}, kMile},

    {kCubicMetre, 96, 96, 2242, 20926, VyreUnit::Volume, 20483, 0, {}, kMetre},
    {kCubicFoot, 130, 152, 2241, 20924, VyreUnit::Volume, 20481, 0, {}, kFoot},
    {kCubicYard, 153, 341, 2243, 20927, VyreUnit::Volume, 20484, 0, {}, kYard},

    {kRadian, 8, 8, 2146, 20973},
    {kDegree, 179, 179, 2145, 20929},
    {kGrad, 181, 181, 2147, 20944},

    {kMetrePerSecond, 265, 265, 2289, 20963},
    {kKilometrePerHour, 324, 324, 2294, 20951},
    {kFootPerSecond, 285, 289, 2295, 20934},
    {kMilePerHour, 330, 343, 2300, 20966},
    {kMetrePerSecondSquared, 293, 293, 2321, 20964},
    {kFootPerSecondSquared, 292, 294, 2322, 20935},
    {kCubicMetrePerSecond, 268, 268, 2337, 20922},
    {kCubicFootPerSecond, 286, 290, 2341, 20917},

    {kPascal, 13, 13, 2371, 21297},
    {kKilopascal, 240, 240, 2372, 21298},
    {kMegapascal, 241, 241, 2373, 21299},
    {kPoundPerSquareInch, 242, 242, 2369, 21295},
    {kBar, 261, 261, 2370, 21296},

    // The survey scheme has no day and no year.
    {kSecond, 3, 3, 2272, 21219},
    {kMinute, 167, 167, 2273, 21220},
    {kHour, 168, 168, 2274, 21221},
    {kDay, 169, kDay, 2275, 21253},
    {kYear, 173, kYear, 2276, 21254},
};
// clang-format on

// The row of each unit code in the table, counted from 1, or 0 if the code has none.
inline constexpr auto vyreUnitRows = [] {
    std::array<std::uint8_t, std::ranges::max(vyreUnits, {}, &VyreUnit::code).code + 1> rows{};
    for (std::size_t row = 0; row < std::size(vyreUnits); ++row) rows[vyreUnits[row].code] = row + 1;
    return rows;
}();

// Returns null if the code has no row.
constexpr const VyreUnit* findUnit(std::uint32_t code) {
    const std::size_t row = code < vyreUnitRows.size() ? vyreUnitRows[code] : 0;
    return row ? &vyreUnits[row - 1] : nullptr;
}
