// If a value's text is read again, the result is the same number, to the decimals that are shown.
#include <cmath>
#include <functional>
#include <numbers>
#include <random>

#include "Formats.h"
#include "units/VyreAngle.h"
#include "units/VyreArea.h"
#include "units/VyreDirection.h"
#include "units/VyreGrade.h"
#include "units/VyreLatLong.h"
#include "units/VyrePercent.h"
#include "units/VyreQuantity.h"
#include "units/VyreStation.h"
#include "units/VyreTime.h"

namespace {

// Shows a value in `text`, reads it into another value, and returns that value's number. Text with a sign in
// parentheses may be refused, but the sign must not be ignored.
template <class Value>
double readBack(const Value& value, CString& text) {
    // The text is made with the value's own format, and `other` is a copy of the value, so text is
    // read under the same format that wrote it.
    text = value.toString();
    Value other = value;
    // The copy starts with the right answer. Overwriting it with an unlikely number makes a read
    // that reports success but stores nothing show up as a large difference.
    other.setValue(-1234567);
    const int status = other.setValueFromText(text);
    // A refused negative value in parentheses counts as a pass, because returning the original
    // number makes the later difference 0. If the text is accepted, the number that was read is
    // compared as usual, so -5 read back as 5 fails by 10.
    if (status && value.getValue() < 0 && value.getSignFormat() != kMinusSign && value.getSignFormat() != kBothSigns)
        return value.getValue();
    // EXPECT is needed here, since the ASSERT macros return without a value and do not compile in
    // a function that returns double.
    EXPECT_EQ(status, 0) << testing::PrintToString(text);
    return other.getValue();
}
// Overload resolution prefers this plain function to the template for a VyreStation, so stations
// are read through parseWithMarker. Every station text must be accepted here, also one with a
// negative number in parentheses.
double readBack(const VyreStation& station, CString& text) {
    text = station.toString();
    VyreStation other = station;
    other.setValue(-1234567);
    EXPECT_EQ(other.parseWithMarker(text, u" ", nullptr), 0) << testing::PrintToString(text);
    return other.getValue();
}

// Decimal symbols with and without digit grouping.
const std::vector<std::vector<std::uint32_t>> symbols = {{kDecimalPoint, kNoGrouping},
                                                         {kDecimalComma, kNoGrouping},
                                                         {kDecimalPoint, kGroupingComma, kGroupsOfThree},
                                                         {kDecimalComma, kGroupingPoint, kGroupsOfThree},
                                                         {kDecimalComma, kGroupingBlank, kGroupsOfTwo},
                                                         {kDecimalPoint, kGroupingComma, kGroupsOfFour}};

// Returns a list of format codes for each unit.
std::vector<std::vector<std::uint32_t>> unitForms(std::initializer_list<VyreUnitCode> units) {
    std::vector<std::vector<std::uint32_t>> forms;
    for (const VyreUnitCode unit : units) forms.push_back({inUnit(unit)});
    return forms;
}

double itself(double value, const VyreFormatInfo&) {
    return value;
}

struct RoundTrip {
    // The formats to test. Each one is a list of format codes.
    std::vector<std::vector<std::uint32_t>> forms;
    // The greatest size of the test numbers, in the unit that `run` expects. numbersTo also uses
    // it as the base of its powers, so it must be greater than 1 to spread them.
    double largest;
    // Makes a value from the number, shows it in `text` and returns the number read back, in the
    // same unit as the input. check prints `text` when the numbers differ too much.
    std::function<double(double value, const VyreFormatInfo& format, CString& text)> run;
    // Converts a value to the number that its text shows. The numbers of the original value and of the value that is
    // read back may differ by at most half of the last decimal.
    std::function<double(double value, const VyreFormatInfo& format)> shown = itself;
    // The size of a full turn, for values that start again at 0 after it.
    double turn = 0;
    // Returns the value of the last digit that is shown.
    std::function<double(int precision)> step = [](int precision) { return std::pow(10, -precision); };
};

// The fixed numbers lie close to places where rounding changes a digit or carries. As degrees,
// 59.99999 / 3600 is 59.99999 seconds, which rounds to 60.00 and has to carry into one minute.
// 0.0049999 is just under half of 0.01, so two decimals round it down to zero.
std::vector<double> numbersTo(double largest) {
    std::vector<double> numbers = {0,       1,         2.9999999,      0.5, 59.999, 59.99999 / 3600, 45.99999,
                                   1 / 3.0, 0.0049999, 29.9999999 / 60};
    // The fixed seed gives the same numbers on each call, so a failure can be repeated. Exponents
    // from -1 to 1 spread the sizes evenly by magnitude: for a largest of 1e6 they run from 1e-6
    // to 1e6.
    std::mt19937 random(7);
    for (int i = 0; i < 12; ++i)
        numbers.push_back(std::pow(largest, std::uniform_real_distribution(-1.0, 1.0)(random)));
    std::erase_if(numbers, [&](double number) { return number > largest; });
    // Adds the negative of each number. The index starts from the old size and counts down, so the
    // new entries are not visited, and it stays valid when push_back moves the storage. The 0 also
    // gives a negative zero, which must read back as zero.
    for (std::size_t i = numbers.size(); i-- > 0;) numbers.push_back(-numbers[i]);
    return numbers;
}

// Tries each form with 6 symbol sets, 4 sign formats, 2 zero settings and 4 precisions, which
// makes 192 formats per form. The first number that fails ends this call only; the test then goes
// on with its next check.
void check(const RoundTrip& trip) {
    for (const auto& form : trip.forms)
        for (const auto& codes : symbols)
            for (const std::uint32_t sign : {kMinusSign, kBothSigns, kLeftParenthesis, kRightParenthesis})
                for (const std::uint32_t zeros : {kDropTrailingZeros, kKeepTrailingZeros})
                    for (const int precision : {0, 2, 3, 6}) {
                        KivULongList list;
                        // The form's codes go in first, then the symbols, then sign, zeros and
                        // decimals. The number of decimals is coded as an offset from kNoDecimals,
                        // so a precision of 3 becomes kNoDecimals + 3.
                        for (const auto& part : {form, codes, {sign, zeros, std::uint32_t{kNoDecimals} + precision}})
                            for (const std::uint32_t code : part) list.add_tail(code);
                        const VyreFormatInfo format(list);
                        for (const double value : numbersTo(trip.largest)) {
                            CString text;
                            const double back = trip.run(value, format, text);
                            double difference = std::abs(trip.shown(value, format) - trip.shown(back, format));
                            // Numbers on both sides of the start of a turn are close together.
                            // With a turn of 360, 359.999 and 0 differ by 359.999 at first, which
                            // becomes 0.001 here.
                            if (trip.turn > 0) difference = std::min(difference, std::abs(trip.turn - difference));
                            // Rounding may move a number by half of the last digit, such as 0.005
                            // for two decimals. The slightly larger factor lets exact ties pass,
                            // and the last term allows for the limits of a double: at 1e9 it is
                            // 1e-5, more than half of the sixth decimal.
                            ASSERT_LE(difference, trip.step(precision) * 0.5000001 + std::abs(value) * 1e-14)
                                << value << " shows as " << testing::PrintToString(text) << " and reads as " << back;
                        }
                    }
}

// For classes that are made from a value, a format and a unit scheme. The class cannot be deduced,
// so the caller has to name it.
template <class Value>
auto withScheme() {
    return [](double value, const VyreFormatInfo& format, CString& text) {
        return readBack(Value(value, format, kStandardUnits), text);
    };
}

}  // namespace

TEST(RoundTrip, Quantities) {
    check({unitForms({kFoot, kMetre, kMile, kKilometre, kInch, kYard, kMillimetre, kCentimetre, kDecimetre}), 1e9,
           withScheme<VyreDistance>()});
    check({unitForms({kSquareFoot, kSquareMetre, kSquareYard, kAcre, kHectare, kSquareKilometre}), 1e9,
           withScheme<VyreArea>()});
    check({unitForms({kCubicFoot, kCubicMetre, kCubicYard}), 1e9, withScheme<VyreVolume>()});
    check({unitForms({kCubicMetrePerSecond, kCubicFootPerSecond}), 1e6, withScheme<VyreFlow>()});
    check({unitForms({kMetrePerSecond, kKilometrePerHour, kFootPerSecond, kMilePerHour}), 1e6,
           withScheme<VyreVelocity>()});
    check({unitForms({kMetrePerSecondSquared, kFootPerSecondSquared}), 1e6, withScheme<VyreAcceleration>()});
    check({unitForms({kPoundPerSquareInch, kBar, kPascal, kKilopascal, kMegapascal}), 1e9, withScheme<VyrePressure>()});
    // VyreTime is made without a unit scheme, so withScheme does not fit it.
    check({unitForms({kSecond, kMinute, kHour, kDay, kYear}), 1e6,
           [](double value, const VyreFormatInfo& format, CString& text) {
               return readBack(VyreTime(value, format), text);
           }});
}

TEST(RoundTrip, GradesAndPercents) {
    // The value is a slope, but the rounding is done on the number in the format's own grade form.
    // Both slopes are converted to that form first, so that the allowed half digit applies to what
    // the text shows.
    const auto shown = [](double value, const VyreFormatInfo& format) {
        const VyreGrade grade(value, format, kStandardUnits, kStandardUnits);
        return grade.convertGrade(VyreGrade::Slope, grade.getGradeFormat(), value);
    };
    check({{{kRatioOneToN}, {kRatioNToOne}, {kPercentForm}, {kDecimalForm}, {kPerMilleForm}},
           1e3,
           [](double value, const VyreFormatInfo& format, CString& text) {
               return readBack(VyreGrade(value, format, kStandardUnits, kStandardUnits), text);
           },
           shown});
    // Percents are compared at a hundred times their value. 0.123456 with two decimals shows as
    // 12.35 and reads as 0.1235, a difference of 0.0044 after scaling, which is within 0.005.
    check({{{kPercentForm}, {kDecimalForm}},
           1e3,
           [](double value, const VyreFormatInfo& format, CString& text) {
               return readBack(VyrePercent(value, format), text);
           },
           [](double value, auto&) { return value * 100; }});
}

TEST(RoundTrip, Stations) {
    // A plain number, each station symbol with different numbers of digits, and interval notation.
    const std::vector<std::vector<std::uint32_t>> forms = {
        {inUnit(kMetre), kDecimalForm},
        {inUnit(kMetre), kStationForm, kNoStationDigits + 2, kStationPlus},
        {inUnit(kFoot), kStationForm, kNoStationDigits + 3, kStationMinus},
        {inUnit(kMetre), kStationForm, kNoStationDigits + 3, kStationPlusMinus},
        {inUnit(kMetre), kStationForm, kNoStationDigits + 2, kStationUnderscore},
        {inUnit(kMetre), kStationForm, kNoStationDigits + 2, kStationBlank, kNoStationWidth + 4},
        {inUnit(kMetre), kStationForm, kNoStationDigits + 1, kStationSlash},
        {inUnit(kMetre), kStationForm, kNoStationDigits + 5, kStationC},
        {inUnit(kMetre), kStationForm, kNoStationDigits + 2, kStationK},
        {inUnit(kMetre), kStationIntervalForm, kNoStationDigits + 2, kDropLeadingZeros}};
    // The station's own number is the reference here, not the value it was made from. Adding only
    // the change between getValue and the number read back to `value` lets check compare exactly
    // that change.
    check({forms, 1e6, [](double value, const VyreFormatInfo& format, CString& text) {
               const VyreStation station(value, format, kStandardUnits, 0, 20);
               return value + readBack(station, text) - station.getValue();
           }});
}

namespace {

// The last digit of degrees, minutes and seconds is worth 1 degree, 1 minute, 10 seconds or a hundredth of a second.
double dmsStep(int precision) {
    // The result is in degrees, like the numbers that check compares. Precision 3 gives 10 / 3600,
    // so a value may be off by 5 seconds. Any precision not named here gets the step of 6, so a
    // new one in check needs its own case.
    return precision == 0 ? 1 : precision == 2 ? 1 / 60.0 : precision == 3 ? 10 / 3600.0 : 0.01 / 3600;
}

const std::vector<std::vector<std::uint32_t>> dmsForms = {{inUnit(kDegree), kDmsSymbols},
                                                          {inUnit(kDegree), kDmsSpacedSymbols},
                                                          {inUnit(kDegree), kDmsDecimal},
                                                          {inUnit(kDegree), kDmsSpaces},
                                                          {inUnit(kDegree), kDmsDashes, kKeepLeadingZeros}};

// Pairs each form with each option and puts the option's codes after those of the form. The 5
// dmsForms with 6 styles give 30 lists.
std::vector<std::vector<std::uint32_t>> with(std::vector<std::vector<std::uint32_t>> forms,
                                             std::initializer_list<std::vector<std::uint32_t>> options) {
    std::vector<std::vector<std::uint32_t>> all;
    for (const auto& form : forms)
        for (const auto& option : options) {
            all.push_back(form);
            all.back().insert(all.back().end(), option.begin(), option.end());
        }
    return all;
}

}  // namespace

TEST(RoundTrip, Angles) {
    const auto run = [](double value, const VyreFormatInfo& format, CString& text) {
        return readBack(VyreAngle(value, format, false), text);
    };
    check(
        {{{inUnit(kDegree)}, {inUnit(kRadian)}, {inUnit(kGrad)}, {inUnit(kGrad), kKeepLeadingZeros, kDropZeroFraction}},
         1e5,
         run});
    // The members are filled by position, so the defaults for `shown` and `turn` are written out
    // to reach `step`. With a turn of 0, whole turns count: 400 degrees that came back as 40 would
    // fail.
    check({dmsForms, 720, run, itself, 0, dmsStep});
}

TEST(RoundTrip, Directions) {
    const auto run = [](double value, const VyreFormatInfo& format, CString& text) {
        return readBack(VyreDirection(value, format, true), text);
    };
    const std::initializer_list<std::vector<std::uint32_t>> styles = {
        {kBearing},      {kBearing, kNamesAround}, {kBearing, kLettersAroundSpaced}, {kBearing, kNamesAroundSpaced},
        {kNorthAzimuth}, {kSouthAzimuth}};
    // A direction may come back as another number for the same heading, such as 350 for -10. Both
    // are brought into one turn before they are compared, and `turn` then covers pairs that lie on
    // both sides of its start.
    const auto inTurn = [](double value, const VyreFormatInfo& format) {
        return VyreStringAngular::normalizeAngle(value, format.getUnit());
    };
    check({with(unitForms({kDegree}), styles), 360, run, inTurn, 360});
    // The turn has to be given in the unit of the format, so grads use 400 where degrees use 360.
    check({with(unitForms({kGrad}), styles), 400, run, inTurn, 400});
    check({with(dmsForms, styles), 360, run, inTurn, 360, dmsStep});
}

TEST(RoundTrip, LatitudesAndLongitudes) {
    for (const int kind : {VyreLatLong::Latitude, VyreLatLong::Longitude}) {
        // The test numbers are degrees and VyreLatLong takes radians, so the value is converted on
        // the way in and back on the way out. This keeps the limit and the steps in degrees.
        // `kind` is captured by reference, which holds because check runs within the same pass of
        // the loop.
        const auto run = [&](double value, const VyreFormatInfo& format, CString& text) {
            constexpr double degree = std::numbers::pi / 180;
            return readBack(VyreLatLong(value * degree, kind, format), text) / degree;
        };
        const std::initializer_list<std::vector<std::uint32_t>> layouts = {
            {kLetterBefore},       {kNameBefore},       {kLetterAfter},       {kNameAfter},      {kSignOnly},
            {kLetterBeforeSpaced}, {kNameBeforeSpaced}, {kLetterAfterSpaced}, {kNameAfterSpaced}};
        check({with(unitForms({kDegree}), layouts), 180, run});
        check({with(dmsForms, layouts), 180, run, itself, 0, dmsStep});
    }
}
