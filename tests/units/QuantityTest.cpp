/*
 * Checks how distances, areas, volumes, speeds, flows, times and similar quantities read typed
 * text, convert units and calculate. Tables of Typed rows go through expectRead, which calls
 * parseText and compares the status, message, number and unit. withSymbols gives a value other
 * decimal and grouping symbols first. Further checks assign text or use operators, where the
 * result has to be converted to the unit of an object. The types differ in what they accept, for
 * instance in a blank before the unit, so a row can't be moved to another type without thought.
 */
#include "Formats.h"
#include "Utils/ModuleText.h"
#include "attributes/VyreAttributeBucket.h"
#include "settings/base/SettingIds.h"
#include "units/VyreArea.h"
#include "units/VyreQuantity.h"
#include "units/VyreStringLinear.h"
#include "units/VyreTime.h"

namespace {

struct Typed {
    const char16_t* text;
    // A refused text has an expected number too: the part that was read before the parser gave up.
    double value;
    std::uint32_t unit;
    std::uint32_t messageId = 0;  // 0: no failure
};

// Works with each type whose parseText takes a text and pointers for number, unit and message.
// Status 3 is expected exactly when the row names a message, and the message must stay empty
// otherwise.
template <class Value>
void expectRead(const Value& value, std::initializer_list<Typed> cases) {
    for (const Typed& c : cases) {
        // No row expects -1, so a parser that leaves the number unset is noticed.
        double number = -1;
        std::uint32_t unit = 0;
        CString message;
        const int status = value.parseText(c.text, &number, &unit, &message);
        const CString label = c.text;
        EXPECT_EQ(status, c.messageId ? 3 : 0) << testing::PrintToString(label);
        EXPECT_EQ(message, c.messageId ? vyreFormattedText(c.messageId, label) : CString());
        EXPECT_DOUBLE_EQ(number, c.value) << testing::PrintToString(label);
        EXPECT_EQ(unit, c.unit) << testing::PrintToString(label);
    }
}

// The value is taken by copy, so the caller's object keeps its format. Codes without a unit leave
// the unit alone: metres are still metres after this.
template <class Value>
Value withSymbols(Value value, std::initializer_list<std::uint32_t> codes) {
    value.setFormat(formatOf(codes));
    return value;
}

constexpr std::initializer_list<std::uint32_t> commaAndGroups = {kDecimalComma, kGroupingPoint, kGroupsOfThree},
                                               groups = {kGroupsOfThree};

}  // namespace

TEST(Distance, ReadsNumbersWithUnitWords) {
    const VyreDistance metres(0, 2, kMetre, kStandardUnits);
    // The unit word must follow the digits directly, so "12in" is read but "12 in" is refused.
    // Upper and lower case are the same, and a number without a word gets the unit of the value. A
    // sign covers the fraction as well, even after a zero: -0 1/2 is -0.5. A fraction with
    // denominator 0 is left out, so 3 1/0 is 3.
    expectRead(metres, {{u"12in", 12, kInch},
                        {u"12I", 12, kInch},
                        {u"12\"", 12, kInch},
                        {u" 5M ", 5, kMetre},
                        {u"5mile", 5, kMile},
                        {u"250", 250, kMetre},
                        {u"1 1/2in", 1.5, kInch},
                        {u"-1 1/2", -1.5, kMetre},
                        {u"-0 1/2", -0.5, kMetre},
                        {u"3 1/0", 3, kMetre},
                        {u"2,5m", 2, kUnitNone, 19532},
                        {u"12 in", 12, kUnitNone, 19532},
                        {u"1e3m", 1000, kUnitNone, 19532},
                        {u"5xyz", 5, kUnitNone, 19532},
                        {u"", 0, kUnitNone, 19532},
                        {u"abc", 0, kUnitNone, 19532},
                        {u"1 1 /2", 1.5, kMetre},
                        // The whole number and the numerator must be numbers up to their last character.
                        {u"5'-3 1/2\"", 0, kUnitNone, 19532},
                        {u"5'3/4\"", 0, kUnitNone, 19532},
                        {u"1/2.5.3", 0.4, kUnitNone, 19532}});
    // The first comma is now the decimal symbol, while a second one ends the number and makes the
    // text invalid.
    expectRead(withSymbols(metres, {kDecimalComma}), {{u"2,5m", 2.5, kMetre}, {u"12,5,3", 12.5, kUnitNone, 19532}});
    // Grouping symbols are accepted only if the groups fit the value's pattern.
    expectRead(withSymbols(metres, groups), {{u"1,234.56ft", 1234.56, kFoot}, {u"-12,345,678", -12345678, kMetre}});
    // The point groups digits here, but "2.5m" has no group of three after it, so its point is
    // read as a decimal symbol. In "1,234,50m" the first comma already began the decimals, so the
    // second is refused.
    expectRead(withSymbols(metres, commaAndGroups),
               {{u"1.234,50m", 1234.5, kMetre}, {u"2.5m", 2.5, kMetre}, {u"1,234,50m", 1.234, kUnitNone, 19532}});

    // A second decimal symbol is refused, and the caller's unit is left unchanged.
    double number = 0;
    // The unit starts as yard, which occurs in neither text, so that a change would show.
    std::uint32_t unit = kYard;
    CString message;
    for (const char16_t* refused : {u"12.5.3", u"5'-3 1/2\""}) {
        EXPECT_EQ(metres.parseText(refused, &number, &unit, &message), 3);
        EXPECT_EQ(message, vyreFormattedText(19525, CString(refused)));
    }
    EXPECT_EQ(unit, std::uint32_t{kYard});
}

TEST(Distance, ReadsTheUnitTextsOfADerivedClass) {
    struct LinearFeet : VyreDistance {
        using VyreDistance::VyreDistance;
        CString getUnitText(std::uint32_t unit) const override {
            // The blank belongs to the unit text, which is why "12 LF" is accepted although "12
            // in" isn't. The built-in word for feet must still work beside the overridden one.
            return unit == kFoot ? CString(u" LF") : VyreDistance::getUnitText(unit);
        }
    };
    expectRead(LinearFeet(0, 2, kMetre, kStandardUnits), {{u"12 LF", 12, kFoot}, {u"12ft", 12, kFoot}});
}

TEST(Distance, ConvertsTypedTextToItsOwnUnit) {
    VyreDistance length(7, 2, kMetre, kStandardUnits);
    // The number is converted before it is stored: 10 x 0.3048 = 3.048.
    length = u"10ft";
    EXPECT_DOUBLE_EQ(length.getValue(), 3.048);
    // Because of the unknown unit, 12 inches never become 12 metres.
    for (const char16_t* refused : {u"12 in", u"12xyz", u"", u"abc", u"12.5.3", u"12/", u"5 / 2", u"x/2m"}) {
        EXPECT_EQ(length.setValueFromText(refused), 3);
        EXPECT_DOUBLE_EQ(length.getValue(), 3.048);
    }
    length.setFromPoints({0, 0, 0}, {3, 4, 12});
    // The distance between the points is the root of 9 + 16 + 144, which is 13.
    EXPECT_EQ(length.getValue(), 13);

    VyreDistance feet(3, 2, kFoot, kStandardUnits);
    // The sum is in the unit of the left operand: 3 ft + 3.2808 ft.
    EXPECT_NEAR((feet + VyreDistance(1, 2, kMetre, kStandardUnits)).getValue(), 6.2808, 1e-4);
    feet += VyreDistance(12, 2, kInch, kStandardUnits);
    // A plain number counts in the object's own unit. So the steps are 3 + 1 + 1 = 5 feet, the
    // first 1 being the 12 inches.
    feet += 1;
    EXPECT_DOUBLE_EQ(feet.getValue(), 5);
    EXPECT_EQ((feet / VyreDistance(0, 2, kMetre, kStandardUnits)).getValue(), 0);
    // Infinity is shown without the unit, although the format has one.
    EXPECT_EQ(VyreDistance(1.0 / 0.0, formatOf({inUnit(kMetre)}), kStandardUnits).toString(), u"INF");
}

TEST(Area, AcceptsManyWaysToTypeAUnit) {
    const VyreArea acres(0, formatOf({inUnit(kAcre)}), kStandardUnits);
    // Areas are more lenient than distances: a blank, points or a hyphen may stand before or
    // within the unit. A unit alone gives 0 in that unit, and empty text gives 0 acres. But
    // leftover digits are refused, including those of other scripts, because skipping one would
    // change the size unnoticed. So "1 234" fails after the 1, and "ft 2" isn't "ft2".
    expectRead(acres, {{u"12ACRES", 12, kAcre},
                       {u"12 hectares", 12, kHectare},
                       {u"100sq.m", 100, kSquareMetre},
                       {u"1 1/2ft2", 1.5, kSquareFoot},
                       {u"5xyz", 5, kUnitNone, 19532},
                       {u"abc", 0, kUnitNone, 19532},
                       {u"sq.ft", 0, kSquareFoot},
                       {u"", 0, kAcre},
                       {u"-", 0, kUnitNone, 19532},
                       {u"1e3hectares", 1000, kHectare},
                       {u"2.5 m2", 2.5, kSquareMetre},
                       {u" 2.5 m² ", 2.5, kSquareMetre},
                       {u"m2", 0, kSquareMetre},
                       // Points and blanks within a word are ignored, and raised digits count as digits.
                       {u"2ha", 2, kHectare},
                       {u"2-hectares", 2, kHectare},
                       {u"3 ac.", 3, kAcre},
                       {u"43560ft²", 43560, kSquareFoot},
                       {u"43560 Sq. Ft.", 43560, kSquareFoot},
                       {u"5 square feet", 5, kSquareFoot},
                       {u"43560 SF", 43560, kSquareFoot},
                       {u"5 sq metres", 5, kSquareMetre},
                       {u"5 sq yds", 5, kSquareYard},
                       {u"2 square miles", 2, kSquareMile},
                       {u"5 s", 5, kUnitNone, 19532},
                       {u"5 in2", 5, kUnitNone, 19532},
                       {u"5 ft 2", 5, kUnitNone, 19532},
                       {u"5m", 5, kUnitNone, 19532},
                       // No digit is ignored.
                       {u"1,234.50", 1, kUnitNone, 19532},
                       {u"1 234", 1, kUnitNone, 19532},
                       {u"5½ ac", 5, kUnitNone, 19532},
                       {u"１２ ac", 0, kUnitNone, 19532},
                       {u"٣٤", 0, kUnitNone, 19532},
                       {u"𞥑", 0, kUnitNone, 19532},
                       {u"12.5.3", 12.5, kUnitNone, 19532},
                       {u"1/2 3acres", 0.5, kUnitNone, 19532},
                       {u"(5.00)acres", 0, kUnitNone, 19532},
                       {u"5.00)acres", 5, kUnitNone, 19532}});
    // The same text was refused above; the grouping makes the comma part of the number.
    expectRead(withSymbols(acres, groups), {{u"1,234.50", 1234.5, kAcre}});
    // The unit must be a volume: "10 cy" is read as cubic yards, but "10 cm" is refused.
    expectRead(VyreVolume(0, 2, kCubicMetre, kStandardUnits), {{u"5yd3", 5, kCubicYard},
                                                               {u"10ft³", 10, kCubicFoot},
                                                               {u"10 cu ft", 10, kCubicFoot},
                                                               {u"10 cy", 10, kCubicYard},
                                                               {u"10 cm", 10, kUnitNone, 20984},
                                                               {u"+", 0, kUnitNone, 20984},
                                                               {u"(5)", 0, kUnitNone, 20984}});

    struct Translated : VyreArea {
        using VyreArea::VyreArea;
        // The same word is returned for each unit, and the text is then read in the value's own
        // unit, hectares.
        CString getUnitText(std::uint32_t) const override { return u" Hektar"; }
    };
    expectRead(Translated(0, formatOf({inUnit(kHectare)}), kStandardUnits), {{u"5 hektar", 5, kHectare}});

    VyreArea squareFeet(0, formatOf({inUnit(kSquareFoot)}), kStandardUnits);
    squareFeet = u"2acres";
    // Two acres are 2 x 43560 square feet, and a square mile is 5280 x 5280.
    EXPECT_DOUBLE_EQ(squareFeet.getValue(), 87120);
    squareFeet = u"1 sq mile";
    EXPECT_DOUBLE_EQ(squareFeet.getValue(), 27878400);
    VyreArea hectare(1, formatOf({inUnit(kHectare)}), kStandardUnits);
    const VyreArea acre(1, formatOf({inUnit(kAcre)}), kStandardUnits);
    // An acre is about 0.4047 hectares, and the sum stays in the left operand's unit.
    EXPECT_NEAR((hectare + acre).getValue(), 1.4047, 1e-4);
    hectare += acre;
    EXPECT_NEAR(hectare.getValue(), 1.4047, 1e-4);
    hectare += 1;
    EXPECT_NEAR(hectare.getValue(), 2.4047, 1e-4);

    VyreAttributeBucket settings;
    // Without settings there is neither a unit nor a fixed number of decimals.
    EXPECT_EQ(VyreStringArea(7, settings).toString(), u"7");
    // The drawing unit is foot, so the value counts as square feet, and the area settings ask for
    // acres with two decimals: 43560 square feet give 1.00.
    const std::pair<std::uint32_t, int> values[] = {{kAreaSettings | VyreFormatPart::Precision, 2},
                                                    {kSettingsDrawingUnit, kFoot},
                                                    {kSettingsFootToMeterConversion, kStandardUnits},
                                                    {kAreaSettings | VyreFormatPart::Unit, kAcre}};
    for (const auto& [id, value] : values) ASSERT_EQ(settings.setInt(id, value), Quarn::eOk);
    EXPECT_EQ(VyreStringArea(43560, settings).toString(), u"1.00acres");
}

TEST(Quantity, ReadsItsOwnUnitNames) {
    const VyreVelocity velocity(0, 2, kMetrePerSecond, kStandardUnits);
    // A second decimal symbol after the number is no error for a velocity: "1.5." is 1.5, whereas
    // the flow below refuses the same text. A unit that isn't known is still refused.
    expectRead(velocity, {{u" 3.5ft/s ", 3.5, kFootPerSecond},
                          {u"3 MPS", 3, kMetrePerSecond},
                          {u"1/2", 0.5, kMetrePerSecond},
                          {u"1.5.", 1.5, kMetrePerSecond},
                          {u"/2", 0, kUnitNone, 19532},
                          {u"10ab/cd", 10, kUnitNone, 19532}});
    expectRead(withSymbols(velocity, {kDecimalComma}), {{u"1,5,3", 1.5, kMetrePerSecond}});
    expectRead(VyreFlow(0, 2, kCubicMetrePerSecond, kStandardUnits),
               {{u"2.5", 2.5, kCubicMetrePerSecond}, {u"5cfs", 5, kCubicFootPerSecond}, {u"1.5.", 1.5, 0, 19532}});
    // This unit needs the blank before it: "3 mps2" is read, "3mps2" is not.
    expectRead(VyreAcceleration(0, 2, kFootPerSecondSquared, kStandardUnits),
               {{u"3 mps2", 3, kMetrePerSecondSquared}, {u"3mps2", 3, kUnitNone, 19532}});
    expectRead(VyrePressure(0, 2, kBar, kStandardUnits), {{u"3kPa", 3, kKilopascal}, {u"3", 3, kBar}});

    VyreVelocity speed(1, 2, kMetrePerSecond, kStandardUnits);
    // 3.6 kilometres per hour are 1 metre per second, so the sum is 2.
    EXPECT_DOUBLE_EQ((speed + VyreVelocity(3.6, 2, kKilometrePerHour, kStandardUnits)).getValue(), 2);
    EXPECT_EQ(speed.setValueFromText(u"5 knots"), 3);
    EXPECT_EQ(speed.getValue(), 1);
    speed.setFromPoints({0, 0, 0}, {3, 4, 12}, 2);
    // The distance of 13 is divided by the time of 2.
    EXPECT_EQ(speed.getValue(), 6.5);
    EXPECT_EQ(VyreFlow::getUnitName(kMetre), VyreFlow::getUnitName(kCubicMetrePerSecond));
    speed.setDefaultFormat(1);
    // The default format sets the plain length unit metre, even for a velocity.
    EXPECT_EQ(speed.getUnit(), std::uint32_t{kMetre});
    // A flow whose unit is metre is in cubic metres per second.
    VyreFlow flow(1, 2, kMetre, kStandardUnits);
    // In the same way, foot means cubic feet per second for a flow, and one cubic foot is 0.3048
    // cubed, or 0.028316846592 cubic metres.
    EXPECT_DOUBLE_EQ((flow + VyreFlow(1, 2, kFoot, kStandardUnits)).getValue(), 1 + 0.028316846592);
    EXPECT_DOUBLE_EQ((flow = u"5 cfs").getValue(), 5 * 0.028316846592);
}

TEST(Time, ConvertsBetweenItsUnits) {
    // A row holds the value, the units to convert from and to, and the result. A year has 365.2425
    // days, which makes 31556952 seconds. 299 is no time unit, so the value comes back unchanged.
    const double cases[][4] = {{1, kYear, kDay, 365.2425},  {1, kYear, kSecond, 31556952},
                               {90, kSecond, kMinute, 1.5}, {36, kHour, kDay, 1.5},
                               {5, kHour, 299, 5},          {5, 299, kHour, 5}};
    for (const auto& [value, from, to, result] : cases) {
        // The old text shows that the message is cleared. Only an unknown source unit leaves a
        // message; an unknown target does not.
        CString message = u"old";
        EXPECT_DOUBLE_EQ(VyreTime::convertTime(value, from, to, &message), result);
        EXPECT_EQ(message, from == 299 ? vyreText(20726) : CString());
    }
    VyreTime time(u"2hr", 2, kMinute);
    EXPECT_DOUBLE_EQ(time.getValue(), 120);
    time += VyreTime(1, 2, kHour);
    // The hour is added as 60 minutes to the 120 read from the text.
    EXPECT_DOUBLE_EQ(time.getValue(), 180);
    EXPECT_EQ(time.setValueFromText(u"5 moons"), 3);
    const VyreTime sum = VyreTime(30, 1, kMinute) + VyreTime(1, 2, kHour);
    // Unlike the distances, this sum isn't in the left operand's unit: 30 minutes and 1 hour give
    // 1.5 hours.
    EXPECT_EQ(sum.getUnit(), std::uint32_t{kHour});
    EXPECT_EQ(sum.toString(), u"1.5");
    expectRead(withSymbols(time, groups), {{u"1,234.5 sec", 1234.5, kSecond}});
}
