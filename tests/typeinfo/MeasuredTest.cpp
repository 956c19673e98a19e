/*
 * Checks how the type infos of numeric attributes read typed text, show stored numbers, validate
 * them against a range and convert between units. A test usually sets the unit of the drawing and
 * the format settings first, because both decide how a text such as "5" is read and shown, and
 * then passes tables of typed text, stored number and shown text to expectTyped. Refusals are
 * compared with the complete message, so a wrong reason fails as well as a wrong verdict. The last
 * test takes a distance the whole way: typed, validated, stored on an object, saved with the
 * drawing, read and shown again.
 */
#include <limits>

#include "attributes/AttributeExpr.h"
#include "attributes/fields/VyreDbAttributeBucket.h"
#include "dbobject/VyreDbEntity.h"
#include "typeinfo/DistanceTypeInfos.h"
#include "typeinfo/QuantityTypeInfos.h"
#include "typeinfo/TypeInfoRegistry.h"
#include "typeinfo/TypedNumbers.h"
#include "units/KivUnit.h"

using A = VyreAttribute;

namespace {

class DoubleTypeInfoTest : public TypedNumbersTest {};
class MeasuredTypeInfoTest : public TypedNumbersTest {};
class PlotHeightTest : public DrawingTest {};  // has the real settings of new drawings

// An expression whose result is already known.
struct Result : A::Expr {
    explicit Result(double value) : value(value) {}
    Result* clone() const override { return new Result(*this); }
    // Assigning another expression changes nothing, so the known result survives.
    Expr& operator=(const Expr&) override { return *this; }
    bool evaluate(IVyreAttributeBin*, const VyreAttributeTableKey&) override { return true; }
    // The result is available without a call of evaluate first.
    bool getValue(double& result) const override {
        result = value;
        return true;
    }
    void invalidate() override {}
    void getError(Error&) const override {}
    double value;
};
// The attribute has the type kEXPRESSION instead of kDOUBLE, so a type info meets an expression
// where it otherwise gets a plain number.
VyreAttribute resultOf(double value) {
    return valueOf<A::Expr*>(A::kEXPRESSION, new Result(value));
}

// Runs one check on a temporary object of each listed class, in the order of the list. A class can
// be listed only if it can be constructed from a range mode. The objects are temporaries, so the
// check has to take them by value, const reference or rvalue reference.
template <class... Infos>
struct Each {
    template <class Check>
    static void of(Check check) {
        (check(Infos(kWithinBounds)), ...);
    }
};
using Quantities =
    Each<VyreAttributeTypeInfoArea, VyreAttributeTypeInfoVolume, VyreAttributeTypeInfoVelocity,
         VyreAttributeTypeInfoRunoffVelocity, VyreAttributeTypeInfoAcceleration, VyreAttributeTypeInfoFlow,
         VyreAttributeTypeInfoPressure, VyreAttributeTypeInfoRainfallIntensity, VyreAttributeTypeInfoDistance,
         VyreAttributeTypeInfoDimension, VyreAttributeTypeInfoCoordinate, VyreAttributeTypeInfoElevation>;

}  // namespace

// --- plain numbers ---

TEST_F(DoubleTypeInfoTest, ShowsAndReadsNumbers) {
    VyreAttributeTypeInfoDouble info;
    useFormatOf(info, kUnitNone, 2);
    // Reading keeps the full number and only showing rounds it: 12.345 is stored as typed but
    // shown as 12.35. A leading space and an exponent are accepted, and empty text counts as 0.
    expectTyped(info, {{u"12.345", 12.345, u"12.35"}, {u" -3e2", -300, u"-300.00"}, {u"", 0, u"0.00"}});
    // Unlike a leading space, a trailing one is refused, and so are a thousands separator and a
    // unit.
    for (const CString bad : {u"12 ", u"1,200", u"5m"}) expectRefused(info, bad, text(19525, bad));
    expectRefused(info, u"abc", text(19525, u"abc"));

    settings.setInt(kNumberSettings | VyreFormatPart::Sign, kParentheses);
    EXPECT_EQ(info.formatValueForObject(number(-3), object), u"(3.00)");
    // Full precision overrides the two decimals set above, so -3.0625 keeps its four decimals,
    // while the parentheses for negative numbers still apply.
    info.setFullPrecision(true);
    EXPECT_EQ(info.formatValueForObject(number(-3.0625), object), u"(3.0625)");
    // With a null object id the result is empty text, even for an ordinary number.
    EXPECT_EQ(info.formatValueForObject(number(1), OxDbObjectId()), u"");
}

TEST_F(DoubleTypeInfoTest, ShowsASpecialTextForInfinityInMultilineText) {
    const VyreAttributeTypeInfoDouble info;
    const VyreFormatInfo format(kUnitNone, 1, u".");
    const VyreAttribute infinity = number(std::numeric_limits<double>::infinity());
    // The text for infinity comes from a setting that is looked up through this finder. Without
    // the finder the result is empty.
    settingsFinders().classNode = nullptr;
    EXPECT_EQ(info.formatValueText(infinity, format, &drawing), u"");
    // Only the class VyreDbEntity gets a settings node, so the text appears only if the lookup
    // asks for that class.
    settingsFinders().classNode = [](OxDbDatabase* of, const OxRxClass* oxClass, bool) {
        return oxClass == VyreDbEntity::desc() ? of->layerZero() : OxDbObjectId();
    };
    settings.setString(0x18001046, u"{none}");
    EXPECT_EQ(info.formatValueText(infinity, format, &drawing), u"{none}");
    // The special text is for infinity only; a finite number still follows the format.
    EXPECT_EQ(info.formatValueText(number(1), format, &drawing), u"1.0");
}

TEST_F(DoubleTypeInfoTest, ChecksTheRangeMode) {
    // Each row has a number next to the limit on either side. Zero separates similar modes:
    // kNotNegative accepts it, kPositive refuses it.
    const struct {
        std::uint32_t mode;
        double passes, fails;
        std::uint32_t reason;
    } rules[] = {
        {kNotZero, -1, 0, 19516}, {kNotNegative, 0, -1, 19514}, {kNotPositive, 0, 1, 19515},
        {kPositive, 1, 0, 19517}, {kNegative, -1, 0, 19513},
    };
    for (const auto& [mode, passes, fails, reason] : rules) {
        const VyreAttributeTypeInfoDouble info(mode);
        expectValid(info, {passes});
        EXPECT_EQ(reasonAgainst(info, number(fails)), text(reason, name));
    }
    const double infinity = std::numeric_limits<double>::infinity();
    VyreAttributeTypeInfoDouble info;
    // Without a mode, even -1e30 passes, although a new info reports -1E+24 as its lower limit.
    // Infinity is still refused.
    expectValid(info, {0, -1e30, 1e24});
    EXPECT_EQ(reasonAgainst(info, number(infinity)), text(19518, name));
    EXPECT_EQ(reasonAgainst(info, resultOf(1)),
              CString(u"Error: attempting to validate non-'kDOUBLE' attribute type for attribute '") +
                  resultOf(1).getAttrNameText(true) + u"'");

    // The reason depends on which limits belong to the range, so each of the four combinations has
    // its own message.
    const struct {
        bool from, to;
        std::uint32_t reason;
    } bounds[] = {{true, true, 19509}, {true, false, 19510}, {false, true, 19511}, {false, false, 19512}};
    for (const auto& [from, to, reason] : bounds) {
        info.setRange(-5, 5, from, to);
        // The last argument says whether the number should be accepted. If -5 belongs to the
        // range, no message is expected; otherwise the message names the number and both limits.
        EXPECT_EQ(reasonAgainst(info, number(-5), from), from ? CString() : text(reason, name, u"-5", u"-5", u"5"));
        EXPECT_EQ(reasonAgainst(info, number(5), to), to ? CString() : text(reason, name, u"5", u"-5", u"5"));
        // 6 is outside in each row. Without it the message for two included limits would not be
        // tested, since -5 and 5 are both accepted there.
        EXPECT_EQ(reasonAgainst(info, number(6)), text(reason, name, u"6", u"-5", u"5"));
    }
    // The range is still the one from the last row, -5 to 5 without its limits. Infinity passes
    // all the same once it is allowed.
    info.setInfinityAllowed(true);
    expectValid(info, {infinity});
}

TEST_F(DoubleTypeInfoTest, HasARange) {
    VyreAttributeTypeInfoDouble info;
    CString from, to;
    info.formatRange(from, to, 2);
    EXPECT_EQ(from + u" " + to, u"-1.00E+24 1.00E+24");
    // Limits beyond 1e24 are cut: -1e30 and 1e30 come back as -1e24 and 1e24.
    info.setRange(-1e30, 1e30, true, false);
    // The start values differ from the expected ones, so the test fails if the call doesn't write
    // its results: minimum has to change from kINT to kDOUBLE, and both flags have to flip.
    VyreAttribute minimum(A::kINT), maximum;
    bool fromInclusive = false, toInclusive = true;
    EXPECT_TRUE(info.getRangeAsAttributes(minimum, maximum, &fromInclusive, &toInclusive));
    EXPECT_EQ(minimum.id(), A::kDOUBLE);
    EXPECT_EQ(minimum.getNumber(), -1e24);
    EXPECT_EQ(maximum.getNumber(), 1e24);
    EXPECT_TRUE(fromInclusive && !toInclusive);
    // The flags are passed in swapped order, so this range excludes 0 and includes 100.
    EXPECT_TRUE(info.setRangeFromAttributes(number(0), number(100), &toInclusive, &fromInclusive));
    // A limit that isn't a double is refused and the earlier range stays, as the message below
    // with 0 and 100 shows.
    EXPECT_FALSE(info.setRangeFromAttributes(A(A::kINT), number(9), &toInclusive, &fromInclusive));
    CString message;
    info.getRangeErrorMessage(message, 2);
    EXPECT_EQ(message, text(21050, u"0.00E+00", u"100.00"));
}

TEST_F(DoubleTypeInfoTest, RequiresACertainSign) {
    // Gets the message that the info itself makes for its range, so the checks below needn't
    // repeat the limits of each class.
    const auto range = [&](const VyreAttributeTypeInfoDouble& info) {
        CString message;
        info.getRangeErrorMessage(message, 6);
        return message;
    };
    // This is about 2.2e-16, the distance from 1 to the next double. Much smaller positive doubles
    // exist, such as the 1e-300 used below.
    const double smallest = std::numeric_limits<double>::epsilon();
    VyreAttributeTypeInfoNonNegativeDouble nonNegative;
    VyreAttributeTypeInfoNonNegativeNonZeroDouble positive;
    VyreAttributeTypeInfoNonPositiveDouble nonPositive;
    VyreAttributeTypeInfoNonPositiveNonZeroDouble negative;
    VyreAttributeTypeInfoNonZeroDouble nonZero;
    expectValid(nonNegative, {0, 1e24});
    expectValid(positive, {smallest});
    expectValid(nonPositive, {0, -1});
    expectValid(negative, {-smallest});
    expectValid(nonZero, {-1, 5});
    // Each 6 is the number of decimals for the number after it: the value -1, then the limits 0
    // and 1e24.
    EXPECT_EQ(reasonAgainst(nonNegative, number(-1)), text(20454, 6, -1.0, name, 6, 0.0, 6, 1e24));
    EXPECT_EQ(reasonAgainst(positive, number(0)), range(positive));
    // Zero has no tolerance: even 1e-300 counts as positive.
    EXPECT_EQ(reasonAgainst(nonPositive, number(1e-300)), range(nonPositive));
    EXPECT_EQ(reasonAgainst(negative, number(0)), range(negative));
    EXPECT_EQ(reasonAgainst(nonZero, number(0)), text(19535));

    // An expression with a valid result is accepted, but the message warns that it isn't a plain number.
    EXPECT_EQ(reasonAgainst(nonZero, resultOf(1), true), text(19520, resultOf(1).getAttrNameText(true)));

    // Both classes get the same call through their base class but treat it differently: the
    // positive one keeps the limit 1e30, the non-negative one cuts it to 1e24. The casts give both
    // pointers one type, which the list needs.
    for (VyreAttributeTypeInfoDouble* info : {static_cast<VyreAttributeTypeInfoDouble*>(&positive),
                                              static_cast<VyreAttributeTypeInfoDouble*>(&nonNegative)}) {
        info->setRange(0, 1e30, true, true);
        double from, to;
        bool fromInclusive, toInclusive;
        info->getRange(from, to, fromInclusive, toInclusive);
        EXPECT_EQ(to, info == &positive ? 1e30 : 1e24);
    }
    // The range was just set to include 0, but this class still refuses it.
    EXPECT_EQ(reasonAgainst(positive, number(0)), range(positive));
    nonNegative.setRange(2, 10, false, false);
    EXPECT_EQ(reasonAgainst(nonNegative, number(2)), text(20457, 6, 2.0, name, 6, 2.0, 6, 10.0));
}

// --- quantities ---

TEST_F(MeasuredTypeInfoTest, ShowsAndReadsQuantitiesInTheObjectsUnit) {
    // Sets both units anew for each row, so a row doesn't depend on the one before. Numbers are
    // stored in a unit that follows from the drawing, while text without a unit is read in the
    // unit of the format.
    const auto row = [&](const VyreAttributeTypeInfoDouble& info, std::uint32_t drawingUnit, std::uint32_t unit,
                         int decimals, std::initializer_list<TypedNumber> rows) {
        useDrawingUnit(drawingUnit);
        useFormatOf(info, unit, decimals);
        expectTyped(info, rows);
    };
    const auto within = kWithinBounds;
    // In a drawing in metres with a format in millimetres, "5" means 5mm and is stored as 0.005.
    // "2m" names its own unit, is stored as 2 and shown as 2000mm.
    row(VyreAttributeTypeInfoDistance(), kMetre, kMillimetre, 0, {{u"5", 0.005, u"5mm"}, {u"2m", 2, u"2000mm"}});
    row(VyreAttributeTypeInfoElevation(), kFoot, kFoot, 2, {{u"5", 5, u"5.00'"}, {u"12in", 1, u"1.00'"}});
    row(VyreAttributeTypeInfoArea(), kMetre, kHectare, 2,
        {{u"2.5", 25000, u"2.50hectares"}, {u"100sq.m", 100, u"0.01hectares"}});
    // A cubic metre is 1e9 cubic millimetres, so 1.1 is stored as 1.1e9.
    row(VyreAttributeTypeInfoVolume(), kMillimetre, kCubicMetre, 1, {{u"1.1", 1.1e9, u"1.1cu.m"}});
    // In a metric drawing, velocities are stored in km/h, not in metres per second: 10 m/s is
    // stored as 36. The drawing in feet below stores ft/s unchanged.
    row(VyreAttributeTypeInfoVelocity(within), kMetre, kMetrePerSecond, 1,
        {{u"10", 36, u"10.0 m/s"}, {u"72 km/h", 72, u"20.0 m/s"}});
    row(VyreAttributeTypeInfoRunoffVelocity(within), kFoot, kFootPerSecond, 1, {{u"3", 3, u"3.0 ft/s"}});
    row(VyreAttributeTypeInfoAcceleration(within), kMillimetre, kMetrePerSecondSquared, 1,
        {{u"9.8", 9.8, u"9.8 mps2"}});
    // The drawing unit matters here: in feet, accelerations are stored in feet per second squared,
    // so 0.3048 becomes 1. The row above, in millimetres, stores metres per second squared.
    row(VyreAttributeTypeInfoAcceleration(within), kFoot, kMetrePerSecondSquared, 2, {{u"0.3048", 1, u"0.30 mps2"}});
    // Pressures are stored in kPa here, so 2 bar is stored as 200.
    row(VyreAttributeTypeInfoPressure(within), kMetre, kBar, 1, {{u"2", 200, u"2.0 bar"}, {u"50 kPa", 50, u"0.5 bar"}});
    // Metric rainfall is stored in centimetres but typed and shown in millimetres: "10" is stored
    // as 1, and one inch as 2.54. A drawing in feet stores inches.
    row(VyreAttributeTypeInfoRainfallIntensity(within), kMetre, kUnitNone, 0,
        {{u"10", 1, u"10mm"}, {u"1in", 2.54, u"25mm"}});
    row(VyreAttributeTypeInfoRainfallIntensity(within), kFoot, kUnitNone, 1, {{u"2", 2, u"2.0\""}});
    // Times are stored in hours, so 90 minutes are 1.5.
    row(VyreAttributeTypeInfoTime(within), kMetre, kMinute, 0, {{u"90", 1.5, u"90 min"}, {u"1 hr", 1, u"60 min"}});
    // Numbers halfway between two shown numbers are rounded up: 57.5cm is shown as 58cm. The conversion to centimetres
    // may give slightly less than 57.5, but this must not change the result.
    row(VyreAttributeTypeInfoDistance(), kMetre, kCentimetre, 0, {{u"0.575m", 0.575, u"58cm"}});
    // These rows also lie exactly halfway: 12.7mm is 0.5 inches, 14.85cu.ft is 0.55cu.yd, 0.018
    // km/h is 0.005 m/s, 1.45 kPa is 0.0145 bar and 81 seconds are 1.35 minutes.
    row(VyreAttributeTypeInfoDistance(), kMillimetre, kInch, 0, {{u"12.7mm", 12.7, u"1\""}});
    row(VyreAttributeTypeInfoVolume(), kFoot, kCubicYard, 1, {{u"14.85cu.ft", 14.85, u"0.6cu.yd"}});
    row(VyreAttributeTypeInfoVelocity(within), kMetre, kMetrePerSecond, 2, {{u"0.018 km/h", 0.018, u"0.01 m/s"}});
    row(VyreAttributeTypeInfoPressure(within), kMetre, kBar, 3, {{u"1.45 kPa", 1.45, u"0.015 bar"}});
    row(VyreAttributeTypeInfoTime(within), kMetre, kMinute, 1, {{u"81 sec", 81 / 3600.0, u"1.4 min"}});
    // Flows are shown with the decimals from the settings for plain numbers. Users can't choose their unit.
    useFormat(kNumberSettings, kUnitNone, 1);
    // The 4 decimals given here have no effect, because the 1 from the number settings applies.
    row(VyreAttributeTypeInfoFlow(within), kMetre, kUnitNone, 4,
        {{u"2.5", 2.5, u"2.5 cms"}, {u"2.5 cms", 2.5, u"2.5 cms"}});
    // A drawing in millimetres stores flows in thousandths of a cubic metre per second, so 2.5
    // becomes 2500.
    row(VyreAttributeTypeInfoFlow(within), kMillimetre, kUnitNone, 4, {{u"2.5", 2500, u"2.5 cms"}});
    row(VyreAttributeTypeInfoFlow(within), kFoot, kUnitNone, 4, {{u"2.5", 2.5, u"2.5 cfs"}});
}

TEST_F(MeasuredTypeInfoTest, RefusesInvalidTextAndUnitsOfOtherQuantities) {
    const VyreAttributeTypeInfoDistance distance;
    useFormatOf(distance, kMetre, 2);
    // A space before the unit is refused for distances, though velocities accept "72 km/h". Empty
    // text is refused too, whereas a plain number reads it as 0.
    expectRefused(distance, u"5 m", text(19532));
    expectRefused(distance, u"", text(19532));
    expectRefused(distance, u"1.2.3", text(19525, u"1.2.3"));
    expectRefused(VyreAttributeTypeInfoElevation(), u".", text(19532));
    const VyreAttributeTypeInfoPressure pressure(kWithinBounds);
    useFormatOf(pressure, kMetre, 0);  // not a unit of pressure
    // The text has no unit, so it would be read in metres, and the message names the kind of unit
    // that doesn't fit. Showing a number with this format gives empty text.
    expectRefused(pressure, u"5", VyreUnitConverter::getUnitKindName(kKivUnitOtherKind));
    EXPECT_EQ(pressure.formatValueForObject(number(5), object), u"");
    VyreAttribute value = number(5);
    EXPECT_EQ(pressure.convertUnitsForObject(value, object), VyreUnitConversion::Failed);
    // A failed conversion leaves the number as it was.
    EXPECT_EQ(value.getNumber(), 5);
    CString message;
    // Without an object the text is refused, but no message is given.
    EXPECT_FALSE(distance.parseValue(u"5", value, OxDbObjectId(), &message));
    EXPECT_EQ(message, u"");
}

TEST_F(MeasuredTypeInfoTest, OmitsTheUnitOfSomeQuantitiesWithoutAnObject) {
    const VyreFormatInfo metres(kMetre, 1, u"."), speed(kKilometrePerHour, 1, u"."), square(kSquareMetre, 1, u".");
    useDrawingUnit(kMetre);
    // Given only a drawing, distances, areas and times are shown without a unit, while velocities
    // keep theirs.
    EXPECT_EQ(VyreAttributeTypeInfoDistance().formatValue(number(5), metres, &drawing), u"5.0");
    EXPECT_EQ(VyreAttributeTypeInfoArea().formatValue(number(5), square, &drawing), u"5.0");
    EXPECT_EQ(VyreAttributeTypeInfoVelocity(0).formatValue(number(5), speed, &drawing), u"5.0 km/h");
    EXPECT_EQ(VyreAttributeTypeInfoTime(0).formatValue(number(2), {kMinute, 0, u"."}, &drawing), u"120");
    const VyreAttributeTypeInfoRainfallIntensity rainfall(0);
    // The format decides the decimals: the one fetched for an object gives none, the one for a
    // null id gives three. The stored 1 is a centimetre, hence 10.
    EXPECT_EQ(rainfall.formatValue(number(1), rainfall.getFormatInfo(object), &drawing), u"10") << "as in labels";
    EXPECT_EQ(rainfall.formatValue(number(1), rainfall.getFormatInfo(OxDbObjectId()), &drawing), u"10.000");
    // Even with a complete format and a drawing, a distance can't be shown without this finder.
    settingsFinders().rootNode = nullptr;
    EXPECT_EQ(VyreAttributeTypeInfoDistance().formatValue(number(5), metres, &drawing), u"");
}

TEST_F(MeasuredTypeInfoTest, ConvertsTheResultOfAnExpression) {
    const VyreAttributeTypeInfoDistance info;
    useFormatOf(info, kMetre, 1);
    // No drawing unit is set in this test, so it relies on the fixture starting in millimetres:
    // 1500 becomes 1.5m.
    EXPECT_EQ(info.formatValueForObject(resultOf(1500), object), u"1.5m");
}

TEST_F(MeasuredTypeInfoTest, DerivedClassesCanOverrideTheConversion) {
    struct Diameter : VyreAttributeTypeInfoDistance {
        VyreUnitConversion convertUnits(VyreAttribute& value, const VyreFormatInfo& format,
                                        OxDbDatabase* of) const override {
            // Doubles the number before the base class converts it: 1500 becomes 3000 and is shown
            // as 3.0m. If formatting didn't go through this override, the text would be 1.5m.
            value.setValue<double>(2 * value.getNumber());
            return VyreAttributeTypeInfoDistance::convertUnits(value, format, of);
        }
    } const diameter;
    useFormatOf(diameter, kMetre, 1);
    EXPECT_EQ(diameter.formatValueForObject(number(1500), object), u"3.0m");
}

TEST_F(MeasuredTypeInfoTest, CopiesKeepTheSettingsOfTheirClass) {
    Quantities::of([](VyreAttributeTypeInfoDouble&& info) {
        // Changed before copying, because only some classes hand this setting on: copies of
        // dimensions and elevations stay locked, copies of the other classes are editable again.
        info.setEditable(false);
        const auto copy = info.duplicate();
        // Compares the real class, so a copy made as a mere base class object would fail.
        EXPECT_EQ(typeid(*copy), typeid(info));
        EXPECT_TRUE(static_cast<VyreAttributeTypeInfoDouble&>(*copy).isUnitAware());
        const bool keeps = dynamic_cast<VyreAttributeTypeInfoDimension*>(&info) ||
                           dynamic_cast<VyreAttributeTypeInfoElevation*>(&info);
        EXPECT_EQ(copy->isEditable(), !keeps) << typeid(info).name();
        EXPECT_FALSE(info.getUnitEnumMap()->getValues(nullptr).empty());
    });
    VyreAttributeTypeInfoXYCoordinatePair pair(1, 0);
    pair.setThirdFormat(3);
    EXPECT_EQ(static_cast<VyreAttributeTypeInfoXYCoordinatePair&>(*pair.duplicate()).getThirdFormat(), 3u);
    // The pair reports the class of a coordinate as its own, so isA can't tell the two apart.
    EXPECT_EQ(pair.isA(), VyreAttributeTypeInfoCoordinate::desc());
    EXPECT_FALSE(pair.isKindOf(VyreAttributeTypeInfoDistance::desc()));
}

TEST_F(MeasuredTypeInfoTest, AllowsPointsWithoutAnElevation) {
    const VyreAttributeTypeInfoElevationPoint info(kWithinBounds);
    useFormatOf(info, kMillimetre, 1);
    // -1e20 means that there is no elevation. Empty text is read as this number, and the number is
    // shown as empty text.
    expectTyped(info, {{u"", -1e20, u""}, {u"5", 5, u"5.0mm"}});
    expectValid(info, {-1e20});
    VyreAttribute none = number(-1e20);
    // The marker must not be scaled like a length, or it would no longer be recognised. The call
    // reports that there is nothing to convert.
    EXPECT_EQ(info.convertUnitsForObject(none, object), VyreUnitConversion::NothingToConvert);
    EXPECT_EQ(info.formatValue(none, {}, &drawing), u"");
}

TEST_F(MeasuredTypeInfoTest, RoundsPlotHeightsToTheDigitsThatAreShown) {
    VyreAttributeTypeInfoPlotHeight info(kNotZero);
    useDrawingUnit(kMetre);
    // The rounded height is what gets stored: 1.23456 is cut to 1.23mm, which is 0.00123 in
    // metres.
    expectTyped(info, {{u"1.23456", 0.00123, u"1.23mm"}, {u"1in", 0.0254, u"25.40mm"}});
    // The limits are 10000mm either way, so 10 passes in metres, while 10.0001 is 10000.10mm and
    // is refused.
    expectValid(info, {10, -10});
    EXPECT_EQ(reasonAgainst(info, number(10.0001)), text(19509, name, u"10000.10mm", u"-10000.00mm", u"10000.00mm"));
    // For positive heights the lower limit is 0.01mm, the smallest height that two decimals can
    // show.
    EXPECT_EQ(reasonAgainst(VyreAttributeTypeInfoPlotHeight(kPositive), number(0)),
              text(19509, name, u"0.00mm", u"0.01mm", u"10000.00mm"));
    useDrawingUnit(kFoot);
    // In a drawing in feet, heights are typed and shown in inches: 1.5 inches are 0.125 feet.
    expectTyped(info, {{u"1.5", 0.125, u"1.5000\""}});
    // 32.8 feet are 9997.44mm, just within the limit of 10000mm.
    expectValid(info, {32.8});
    settings.setBool(kSettingsPlottedTextDisplayType, true);
    expectTyped(info, {{u"1 1/2", 0.125, u"1 1/2\""}});
    info.setRange(0, 5, true, true);
    EXPECT_EQ(reasonAgainst(info, number(6)).IsEmpty(), false);
    // The range is still checked when the settings can't be found: 3 lies within 0 to 5 and 6 does
    // not.
    settingsFinders().rootNode = nullptr;
    EXPECT_TRUE(info.validateValue(number(3), OxDbObjectId(), nullptr, info.noTyping));
    EXPECT_FALSE(info.validateValue(number(6), OxDbObjectId(), nullptr, info.noTyping));
    EXPECT_FALSE(static_cast<VyreAttributeTypeInfoDouble&>(*info.duplicate()).isUnitAware());
}

// The other drawing is in millimetres, the working drawing in metres.
TEST_F(PlotHeightTest, IsShownInTheUnitOfItsDrawing) {
    OxDbDatabase other;
    other.setInsunits(4);
    const VyreAttributeTypeInfoPlotHeight info(kPositive);
    // The settings come from the other drawing, and so must the unit: 2.5 is already in
    // millimetres there. Read in the metres of the working drawing, it would be shown as 2500.00.
    const VyreFormatInfo format = info.getFormatInfo(getAmbientSettingsNodeId(&other));
    EXPECT_EQ(info.formatValue(number(2.5), format, &other), u"2.50");
}

// Stores a typed distance in a drawing, saves the drawing and reads it again. The drawing must then contain and show
// the same distance.
TEST_F(MeasuredTypeInfoTest, SavesATypedDistanceAndShowsItAgain) {
    constexpr std::uint32_t width = A::kDOUBLE | 0x2345;
    // Has to come before the lookup below, which finds the type info by this id. The registry
    // takes over the object.
    registerAttributeTypeInfo(width, std::make_unique<VyreAttributeTypeInfoDistance>());
    useDrawingUnit(kMetre);
    const OxDbObjectId road = add(new VyreDbAttributeBucket);
    const VyreAttributeTypeInfo& info = *A::getTypeInfo(width, &drawing);
    VyreAttribute value = valueOf<double>(width, 1.234567);
    {
        const SmartObject<VyreDbAttributeBucket> open(road, OxDb::kForWrite);
        // Tells the bucket which object it belongs to. This is repeated for the object that is
        // read from the saved drawing.
        open->setBinObjectId(road);
        // Unit and precision are stored on the road itself, so formatting for the road uses them:
        // 1.234567 metres become 1234.6mm.
        open->bucket().setInt(kDistanceSettings | VyreFormatPart::Unit, kMillimetre);
        open->bucket().setInt(kDistanceSettings | VyreFormatPart::Precision, 1);
        open->bucket().setAttribute(value);
    }
    CString shown, message;
    EXPECT_EQ(value.formatValue(shown, road), u"1234.6mm");
    EXPECT_FALSE(info.parseValue(u"5 m", value, road, &message));
    EXPECT_EQ(message, text(19532));
    // Parsing has to come first, since it puts the 5 metres into the value that is then validated.
    // The test stops here on failure, as there would be no typed distance to save.
    ASSERT_TRUE(info.parseValue(u"5m", value, road, &message) &&
                info.validateValue(value, road, &message, info.noTyping));
    SmartObject<VyreDbAttributeBucket>(road, OxDb::kForWrite)->bucket().setAttribute(value);

    const auto again = savedAndRead();
    const OxDbObjectId readRoad = in(*again, road);
    SmartObject<VyreDbAttributeBucket>(readRoad, OxDb::kForWrite)->setBinObjectId(readRoad);
    VyreAttribute read(width);
    EXPECT_TRUE(SmartObject<VyreDbAttributeBucket>(readRoad)->bucket().getAttribute(read));
    // Shows that the settings were saved with the number: 5 is the typed distance, not the first
    // value of 1.234567, and it still appears in millimetres with one decimal.
    EXPECT_EQ(read.formatValue(shown, readRoad), u"5000.0mm");
}
