/*
 * Checks how angles, directions, latitudes and longitudes are turned into text, read from text and
 * kept within one turn. Small helpers build values with common defaults, and expectRead runs
 * tables of typed text through parseText. Formatting depends on the unit, form, precision,
 * rounding and style of the object, so the tests often set these and then compare toString.
 * Reading depends on the object too: the same digits can be decimal degrees for one angle and
 * degrees, minutes and seconds for another. A refused text must leave the stored value as it was.
 */
#include <cmath>
#include <numbers>

#include "Formats.h"
#include "Utils/ModuleText.h"
#include "units/VyreAngle.h"
#include "units/VyreDirection.h"
#include "units/VyreLatLong.h"

namespace {

constexpr double pi = std::numbers::pi;

// One text with the number and unit that parseText must report. Refused rows list them too,
// because the reader can report a part it understood, such as 45 degrees for "45)(d)".
struct Typed {
    const char16_t* text;
    double value;
    int unit = kDegree;
    std::uint32_t messageId = 0;  // 0: no failure
};

void expectRead(const VyreStringAngular& angle, std::initializer_list<Typed> cases) {
    for (const Typed& c : cases) {
        double number = 0;
        int unit = 0;
        CString message;
        const CString label = c.text;
        // parseText returns 3 for a refused text and 0 for an accepted one.
        EXPECT_EQ(angle.parseText(label, &number, &unit, &message), c.messageId ? 3 : 0)
            << testing::PrintToString(label);
        EXPECT_EQ(message, c.messageId ? vyreText(c.messageId) : CString()) << testing::PrintToString(label);
        EXPECT_NEAR(number, c.value, 1e-12) << testing::PrintToString(label);
        EXPECT_EQ(unit, c.unit) << testing::PrintToString(label);
    }
}

// The default value is 45 + 30 / 60 + 15.25 / 3600 degrees. The last argument turns off the
// reduction to one turn, so negative values keep their sign.
VyreAngle angleIn(int form, int precision = 6, double value = 45.504236111111112) {
    return VyreAngle(value, precision, kDegree, form, false);
}

// Takes a copy, so the output part of the caller's angle doesn't change.
CString partOf(VyreAngle angle, int part) {
    angle.setAngleOutputPart(part);
    return angle.toString();
}

// The text style comes before the direction style, as in the constructor. The final true reduces
// the value to one turn.
VyreDirection direction(double value, int textStyle, int style, int form = kDecimalForm, int precision = 2) {
    return VyreDirection(value, precision, kDegree, form, textStyle, style, true);
}

}  // namespace

TEST(Angle, IsShownInEachForm) {
    // In the forms with minutes and seconds, the precision counts their digits as well: 6 means
    // two for minutes, two for seconds and two decimals of a second.
    const std::pair<int, const char16_t*> forms[] = {
        {kDecimalForm, u"45.504236"}, {kDmsSymbols, u"45°30'15.25\""}, {kDmsSpacedSymbols, u"45° 30' 15.25\""},
        {kDmsDecimal, u"45.301525"},  {kDmsSpaces, u"45 30 15.25"},    {kDmsDashes, u"45-30-15.25"}};
    for (const auto& [form, text] : forms) EXPECT_EQ(angleIn(form).toString(), text);
    // The value is 59°59'59.9996", which rounds to 60 seconds at precision 4. The carry must go
    // through the minutes into the degrees.
    EXPECT_EQ(angleIn(kDmsSymbols, 4, -59.9999999).toString(), u"-60°00'00\"");
    EXPECT_EQ(angleIn(kDmsSymbols, 4, 1.0 / 0.0).toString(), u"INF");
    EXPECT_EQ(angleIn(kDecimalForm, 4, 0.0 / 0.0).toString(), u"NaN");

    // A decimal angle has no minutes to show, so this part gives question marks.
    EXPECT_EQ(partOf(angleIn(kDecimalForm), kMinutesOnly), u"???");
    EXPECT_EQ(partOf(angleIn(kDecimalForm), kDecimalSymbolOnly), u".");
    EXPECT_EQ(partOf(angleIn(kDmsDecimal), kDegreesOnly), u"45");
    EXPECT_EQ(partOf(angleIn(kDmsSymbols), kSecondsOnly), u"15.25\"");

    VyreAngle whole = angleIn(kDecimalForm, 2, -45);
    whole.setSuppressZeroFraction(true);
    EXPECT_EQ(whole.toString(), u"-45");
    whole.setSignFormat(kParentheses);
    EXPECT_EQ(whole.toString(), u"(45)");
    // Assigning a number replaces only the value and keeps the format. The fraction is dropped
    // only if it is zero as a whole, so 45.5 still gets both decimals.
    whole = 45.5;
    EXPECT_EQ(whole.toString(), u"45.50");
    // Assigning another angle replaces the settings too, so the suppression has to be turned on
    // again.
    whole = angleIn(kDmsDecimal, 4, 45);
    whole.setSuppressZeroFraction(true);
    EXPECT_EQ(whole.toString(), u"45");
    EXPECT_EQ(partOf(whole, kMinutesOnly), u"");
}

TEST(Angle, PadsDegrees) {
    // Degrees are padded to two digits for kind 1 and to three for kind 2. Grads get three digits
    // here, and radians aren't padded.
    const struct {
        int unit, kind;
        const char16_t* text;
    } cases[] = {{kDegree, 1, u"05"}, {kDegree, 2, u"005"}, {kGrad, 0, u"005"}, {kRadian, 0, u"5"}};
    for (const auto& c : cases) {
        VyreAngle angle(5, 0, c.unit, kDecimalForm, false);
        angle.setDirectionKind(c.kind);
        angle.setSuppressLeadingZeros(false);
        EXPECT_EQ(angle.toString(), c.text);
    }
}

TEST(Angle, ReadsNumbersWordsAndDms) {
    // A plain decimal number is in decimal degrees, unless a suffix says otherwise: "45.3015dm" is
    // 45°30'15". Fractions work too, and 3/0 counts as 0 instead of failing. Minutes from 60 on,
    // repeated symbols, and decimals in any part but the last are refused.
    expectRead(angleIn(kDecimalForm), {{u"45.5", 45.5},
                                       {u"100g", 100, kGrad},
                                       {u"1.5 Radians", 1.5, kRadian},
                                       {u"45.3015dm", 45 + 30 / 60.0 + 15 / 3600.0},
                                       {u"45 1/2", 45.5},
                                       {u"-45 1/2deg", -45.5},
                                       {u"3/0", 0},
                                       {u"45°30'15\"", 45 + 30 / 60.0 + 15 / 3600.0},
                                       {u"45 30 5.5", 45 + 30 / 60.0 + 5.5 / 3600.0},
                                       {u"45-30", 45.5},
                                       {u"45 030 015", 45 + 30 / 60.0 + 15 / 3600.0},
                                       {u"-30'", -0.5},
                                       {u"", 0, kDegree, 19532},
                                       {u"abc", 0, kRadian, 19532},
                                       {u"45xyz", 0, kRadian, 19532},
                                       {u"45/", 0, kDegree, 19532},
                                       {u"45)", 0, kRadian, 19532},
                                       {u"45)(d)", 45, kDegree, 19532},
                                       {u"45.30)(dm)", 45.3, kDegree, 19532},
                                       {u"45 1/2dm", 45.5},
                                       {u"+-8\"", 0, kRadian, 19532},
                                       {u"45°75'", 0, kRadian, 19532},
                                       {u"45°30°", 0, kRadian, 19532},
                                       {u"45.5°30'", 0, kRadian, 19532},
                                       {u"45 30.5", 0, kRadian, 19532},
                                       {u"45.30.15", 45.3, kDegree, 19532},
                                       {u"1.234.5", 1.234, kDegree, 19532}});
    // Here the digits after the decimal symbol are minutes and seconds, filled up with zeros on
    // the right: "45.5" is 45°50', not 45°30'. So "45.6" means 60 minutes and "45.3075" means 75
    // seconds, and each has its own message.
    expectRead(angleIn(kDmsSymbols), {{u"45.5", 45 + 50 / 60.0},
                                      {u"45.30155", 45 + 30 / 60.0 + 15.5 / 3600},
                                      {u"-0.3000", -0.5},
                                      {u".", 0, kDegree, 19532},
                                      {u"45.30.15", 45.3, kDegree, 19532},
                                      {u"45.6", 0, kDegree, 20698},
                                      {u"45.3075", 0, kDegree, 20699}});
    VyreAngle comma = angleIn(kDecimalForm);
    comma.setFormat(formatOf({kDecimalComma, kGroupingPoint, kGroupsOfThree}));
    expectRead(comma, {{u"45,5", 45.5}, {u"1.234,5", 1234.5}});
    comma.setAngleFormat(kDmsSymbols);
    // The same rule with a comma: 30 minutes, then the lone 1 is filled up to 10 seconds.
    expectRead(comma, {{u"45,301", 45 + 30 / 60.0 + 10 / 3600.0}});
    // A minus sign can be typed, whatever sign format the angle has.
    comma.setSignFormat(kParentheses);
    // The sign must survive although the degrees are zero.
    expectRead(comma, {{u"-0,30", -0.5}});
}

TEST(Angle, IsReducedToOneTurnInItsOwnUnit) {
    VyreAngle angle(-30, 2, kDegree, kDecimalForm, true);
    EXPECT_EQ(angle.getValue(), 330);
    // Adding a full turn to such a tiny negative number gives exactly 360 in a double, which has
    // to become 0.
    EXPECT_EQ((angle = -1e-20).getValue(), 0);
    // The text is converted to the unit of the angle: 100 grads are 90 degrees.
    EXPECT_EQ((angle = u"100g").getValue(), 90);
    EXPECT_EQ(angle.setValueFromText(u"abc"), 3);
    EXPECT_EQ(angle.getValue(), 90);
    // The difference is -10, which is again reduced to one turn.
    EXPECT_EQ((90 - VyreAngle(100, 2, kDegree, kDecimalForm, true)).getValue(), 350);
    // The added angle is converted from radians to 270 degrees first. The sum is a full turn,
    // which must come out near 0 and not just below 360.
    angle += VyreAngle(1.5 * pi, 2, kRadian, kDecimalForm, false);
    EXPECT_NEAR(angle.getValue(), 0, 1e-12);

    VyreAngle corner(0, 2, kDegree, kDecimalForm, false);
    // The first point is the corner, and the other two lie a quarter turn apart as seen from it.
    // The last argument chooses the sign. The result can stay negative because this angle isn't
    // reduced to one turn.
    corner.setFromThreePoints({0, 0, 0}, {0, 10, 0}, {10, 0, 0}, true);
    EXPECT_DOUBLE_EQ(corner.getValue(), 90);
    corner.setFromThreePoints({0, 0, 0}, {0, 10, 0}, {10, 0, 0}, false);
    EXPECT_DOUBLE_EQ(corner.getValue(), -90);
    // Changes the unit and converts the value with it.
    corner.setValueInUnit(kRadian);
    EXPECT_DOUBLE_EQ(corner.getValue(), -pi / 2);
    // For the unit number 7, this function converts as if from radians, while convertAngle returns
    // the number unchanged.
    EXPECT_DOUBLE_EQ(corner.convertAngleUnits(1, 7, kDegree), 180 / pi);
    EXPECT_EQ(corner.convertAngle(1, 7, kDegree), 1);
    EXPECT_EQ(corner.convertAngle(200, kGrad, kRadian), pi);
}

TEST(Angle, DerivedClassesCanNormalizeDifferently) {
    struct Deflection : VyreAngle {
        using VyreAngle::VyreAngle;
        // Gives the turn nearest to zero: 330 is closer to 360 than to 0, so the result is -30. It
        // calls getValue, so getValue itself can't rely on this function without endless
        // recursion.
        double getNormalizedValue() const override { return std::remainder(getValue(), getFullCircle()); }
    };
    Deflection left(0, 2, kDegree, kDecimalForm, true);
    // Set after construction, because a virtual call made while the base class is being
    // constructed wouldn't reach the override.
    left.setValue(330);
    EXPECT_EQ(left.getValue(), -30);
}

TEST(Direction, IsShownInEachStyle) {
    // A bearing is measured from north or south, whichever is nearer: 135 is 180 - 135 = 45 east
    // of south. Directions that round to a main direction are shown by its letter alone, as
    // 359.99999 is only 0.036 seconds away from north.
    const std::pair<double, const char16_t*> bearings[] = {
        {45.5, u"N45 30 00E"}, {135, u"S45 00 00E"}, {225, u"S45 00 00W"}, {315, u"N45 00 00W"}, {90, u"E"},
        {180, u"S"},           {89.999999999, u"E"}, {360, u"N"},          {359.99999, u"N"}};
    for (const auto& [value, text] : bearings)
        EXPECT_EQ(direction(value, VyreDirection::ShortNames, kBearing, kDmsSpaces, 4).toString(), text);
    VyreDirection east = direction(90, VyreDirection::SpacedLongNames, kBearing);
    east.setShowCardinalAngle(true);
    EXPECT_EQ(east.toString(), u"NORTH 90.00 EAST");
    // 100 degrees lie 180 - 100 = 80 east of south. The sum keeps the style of the direction.
    EXPECT_EQ((east + 10).toString(), u"SOUTH 80.00 EAST");
    // A direction just west of north is shown as north if the difference is too small to be shown.
    const double hair = 360 - 1e-9;
    VyreDirection north = direction(hair, VyreDirection::ShortNames, kBearing, kDmsSymbols, 4);
    north.setShowCardinalAngle(true);
    EXPECT_EQ(north.toString(), u"N0°00'00\"E");
    EXPECT_EQ(direction(hair, 1, kNorthAzimuth, kDmsSymbols, 4).toString(), u"0°00'00\"");
    // A south azimuth is half a turn further on, so this value lies just below 360 and is shown as
    // 0.
    EXPECT_EQ(direction(180 - 1e-9, 1, kSouthAzimuth).toString(), u"0.00");
    EXPECT_EQ(direction(359.99, 1, kNorthAzimuth).toString(), u"359.99");
    // A full turn is 6.283185 radians. At two decimals 6.28 stays below it, but at four decimals
    // 6.28318 becomes 6.2832, which is past it and is shown as 0.
    EXPECT_EQ(VyreDirection(6.28, 2, kRadian, kDecimalForm, 1, kNorthAzimuth, true).toString(), u"6.28");
    EXPECT_EQ(VyreDirection(6.28318, 4, kRadian, kDecimalForm, 1, kNorthAzimuth, true).toString(), u"0.0000");
    EXPECT_EQ(VyreDirection(2 * pi - 1e-10, 2, kRadian, kDecimalForm, 1, kBearing, true).toString(), u"N");
    // Without the reduction to one turn, 360 stays 360, and a negative bearing below is shown as a
    // plain number.
    EXPECT_EQ(VyreDirection(hair, 0, kDegree, kDecimalForm, 1, kNorthAzimuth, false).toString(), u"360");
    EXPECT_EQ(direction(45.5, 1, kNorthAzimuth).toString(), u"45.50");
    EXPECT_EQ(direction(45.5, 1, kSouthAzimuth).toString(), u"225.50");
    EXPECT_EQ(VyreDirection(-10, 0, kDegree, kDecimalForm, 1, kBearing, false).toString(), u"-10");
    east.setFromTwoPoints({0, 0, 0}, {0, -5, 0});
    EXPECT_EQ(east.getValue(), 180);
}

TEST(Direction, BearingsAreRoundedWithinTheirQuadrant) {
    // The angle within the quadrant is rounded, not the azimuth: 90.4 is 89.6 east of south, so
    // rounding up gives S90E and truncating gives S89E. In the last row, truncating must not turn
    // a tiny deviation from 90 into 89.
    const struct {
        double value;
        const char16_t *nearest, *up, *truncated;
    } cases[] = {
        {0.4, u"N0E", u"N1E", u"N0E"},          {89.6, u"N90E", u"N90E", u"N89E"},  {90.4, u"S90E", u"S90E", u"S89E"},
        {180.4, u"S0W", u"S1W", u"S0W"},        {270.4, u"N90W", u"N90W", u"N89W"}, {359.01, u"N1W", u"N1W", u"N0W"},
        {90 - 1e-9, u"N90E", u"N90E", u"N90E"},
    };
    for (const auto& c : cases)
        for (auto [code, text] : {std::pair{kRoundNearest, c.nearest}, {kRoundUp, c.up}, {kRoundTruncate, c.truncated}})
            for (const int form : {kDecimalForm, kDmsSpaces}) {
                VyreDirection bearing = direction(c.value, VyreDirection::ShortNames, kBearing, form, 0);
                // Without this, 0 and 90 would be shown as a bare letter and the rounded number
                // couldn't be compared.
                bearing.setShowCardinalAngle(true);
                bearing.setRounding(code);
                EXPECT_EQ(bearing.toString(), text) << c.value << " by " << code;
            }
    // The rounding error of a calculation isn't rounded up.
    for (auto [value, style, form, text] : {std::tuple{1 / 3600.0, kBearing, kDmsSymbols, u"N0°00'01\"E"},
                                            {359.01, kBearing, kDecimalForm, u"N0.9900W"},
                                            {180.4, kSouthAzimuth, kDecimalForm, u"0.4000"}}) {
        // In a double, 360 - 359.01 is slightly more than 0.99 and 180.4 - 180 slightly more than
        // 0.4. Strict rounding up would give 0.9901 and 0.4001.
        VyreDirection shown = direction(value, VyreDirection::ShortNames, style, form, 4);
        shown.setRounding(kRoundUp);
        EXPECT_EQ(shown.toString(), text);
    }
}

TEST(Direction, ReadsBearingsAndAzimuths) {
    expectRead(direction(0, 1, kNorthAzimuth), {{u"N45E", 45},
                                                {u"n 45 e", 45},
                                                {u"S45E", 135},
                                                {u"S45W", 225},
                                                {u"North 45 West", 315},
                                                {u"N", 0},
                                                {u"east", 90},
                                                {u"45", 45},
                                                {u"N45dE", 45},
                                                {u"45 degree", 45},
                                                {u"N45E(g)", 45, kGrad},
                                                {u"x45", 0, kDegree, 20725}});
    // A plain number is measured from south, so 30 becomes 210. A bearing names its own starting
    // direction and isn't shifted.
    expectRead(direction(0, 1, kSouthAzimuth), {{u"30", 210}, {u"N45E", 45}});
    VyreDirection kept = direction(7, 1, kBearing);
    EXPECT_EQ(kept.setValueFromText(u""), 3);
    EXPECT_EQ(kept.getValue(), 7);
}

TEST(LatLong, ShowsItsHemisphere) {
    // The layout decides where the hemisphere goes: as a letter, a word or a sign, or nowhere. A
    // letter belongs to the part it touches, so it comes with the left part in layout 1 and with
    // the right part in layout 3.
    const struct {
        int layout, part;
        const char16_t* text;
    } cases[] = {{1, kWholeText, u"S45.00"},         {4, kWholeText, u"-45.00"},
                 {7, kWholeText, u"45.00 SOUTH"},    {9, kWholeText, u"45.00"},
                 {1, kLeftOfDecimalSymbol, u"S45"},  {1, kRightOfDecimalSymbol, u"00"},
                 {3, kRightOfDecimalSymbol, u"00S"}, {3, kDecimalSymbolOnly, u"."}};
    for (const auto& c : cases) {
        // The value is passed in radians, although the angle is shown in degrees.
        VyreLatLong latitude(-pi / 4, VyreLatLong::Latitude, c.layout, 2, kDegree, kDecimalForm);
        latitude.setAngleOutputPart(c.part);
        EXPECT_EQ(latitude.toString(), c.text);
    }
    // Zero counts as east.
    EXPECT_EQ(VyreLatLong(0, VyreLatLong::Longitude, formatOf({kLetterBeforeSpaced, kNoDecimals + 2})).toString(),
              u"E 0.00");
}

TEST(LatLong, AcceptsTheHemisphereAnywhereInTheText) {
    const VyreLatLong latitude(0, VyreLatLong::Latitude, 4, 2, kDegree, kDecimalForm);
    const VyreLatLong longitude(0, VyreLatLong::Longitude, 4, 2, kDegree, kDecimalForm);
    // Letters within unit words or longer names don't stand for a hemisphere.
    expectRead(latitude, {{u"45.5 s", -45.5},
                          {u"South 45.5", -45.5},
                          {u"-45N", -45},
                          {u"-45S", -45},
                          {u"45 degrees", 45},
                          {u"45 degrees S", -45},
                          {u"45dN", 45},
                          {u"45N30", 45.5},
                          {u"45NN30", 45.5},
                          {u"45 30S", -45.5},
                          {u"45 East", 0, kRadian, 19532},
                          {u"S", 0, kDegree, 19532}});
    expectRead(longitude, {{u"10.5 West", -10.5}, {u"10.5 degrees east", 10.5}});
    expectRead(VyreLatLong(0, VyreLatLong::Latitude, 4, 2, kDegree, kDmsSymbols), {{u"45.3015N", 45 + 30.25 / 60}});

    VyreLatLong stored(1, VyreLatLong::Latitude, 4, 2, kDegree, kDecimalForm);
    stored = u"90 S";
    // parseText reports degrees above, but the stored value is in radians.
    EXPECT_DOUBLE_EQ(stored.getValue(), -pi / 2);
    EXPECT_EQ(stored.setValueFromText(u"nowhere"), 3);
    // The refused text has left -pi / 2 in place, so half of it is -pi / 4.
    EXPECT_DOUBLE_EQ((stored / 2).getValue(), -pi / 4);
    // A long string must be refused quickly.
    EXPECT_EQ(stored.setValueFromText(CString(u'S', 200000)), 3);
}
