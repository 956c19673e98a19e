#include "typeinfo/GradeTypeInfos.h"
#include "typeinfo/StationTypeInfos.h"
#include "typeinfo/TypedNumbers.h"
#include "typeinfo/UnitTypeInfoFactory.h"

class GradeTypeInfoTest : public TypedNumbersTest {
protected:
    void useForm(const VyreAttributeTypeInfo& info, VyreNumberForm form, int decimals) {
        useFormatOf(info, kUnitNone, decimals);
        settings.setInt(info.getSettingsGroupId() | VyreAttribute::kENUM | 3, form);
    }
};
class StationTypeInfoTest : public TypedNumbersTest {
protected:
    ~StationTypeInfoTest() override {
        setStationCheckHook(nullptr);
        setStationDerivationHook(nullptr);
    }
};

TEST_F(GradeTypeInfoTest, ShowsAndReadsPercentages) {
    const VyreAttributeTypeInfoPercent percent;
    useForm(percent, kPercentForm, 1);
    expectTyped(
        percent,
        {{u"25", 0.25, u"25.0%"}, {u"3%", 0.03, u"3.0%"}, {u"0.5d", 0.5, u"50.0%"}, {u"7.25", 0.0725, u"7.3%"}});
    expectRefused(percent, u"", text(19532));
    useForm(percent, kDecimalForm, 0);
    expectTyped(percent, {{u"0.25", 0.25, u"25%"}, {u"3%", 0.03, u"3%"}});
    expectValid(percent, {1e26 * 0.01});
    EXPECT_EQ(percent.formatValueForObject(number(1), OxDbObjectId()), u"");
}

TEST_F(GradeTypeInfoTest, ShowsAndReadsGradesAndSlopes) {
    const VyreAttributeTypeInfoGradeSlope any;
    useForm(any, kPercentForm, 1);
    expectTyped(any, {{u"2", 0.02, u"2.0%"}, {u"1:50", 0.02, u"2.0%"}, {u"-20‰", -0.02, u"-2.0%"}});
    expectRefused(any, u"steep", text(19525, u"steep"));
    useForm(any, kRatioOneToN, 0);
    expectTyped(any, {{u"50", 0.02, u"1:50"}, {u"2%", 0.02, u"1:50"}});
    EXPECT_EQ(reasonAgainst(any, number(1e8), true), text(19530));

    // A type info for grades works without an object, because it needs no settings. The general type info `any` needs
    // them.
    const VyreAttributeTypeInfoGrade grade(kWithinBounds);
    VyreAttribute value = number(0);
    EXPECT_TRUE(grade.parseValue(u"2%", value, OxDbObjectId(), nullptr));
    EXPECT_EQ(grade.formatValueForObject(value, OxDbObjectId()), u"2.000%");
    EXPECT_FALSE(any.parseValue(u"2%", value, OxDbObjectId(), nullptr));
    EXPECT_EQ(VyreAttributeTypeInfoSlope(0).getUnitFormatEnumMap()->getValues(nullptr).size(), 2u);
    settingsFinders().rootNode = nullptr;
    EXPECT_EQ(any.formatValue(value, {}, &drawing), u"");
    EXPECT_EQ(grade.formatValue(value, {}, &drawing), u"2.000%");
}

TEST_F(GradeTypeInfoTest, RatiosCanHaveAFixedNotation) {
    VyreAttributeTypeInfoRatio ratio(kAnyNumber);
    useForm(ratio, kDecimalForm, 2);
    expectTyped(ratio, {{u"0.5", 0.5, u"0.50"}, {u"1:4", 0.25, u"0.25"}});
    VyreAttribute value = number(0);
    EXPECT_FALSE(ratio.parseValue(u"2", value, OxDbObjectId(), nullptr));
    ratio.setFixedGradeFormat(kRatioOneToN);
    const auto copy = ratio.duplicate();
    EXPECT_TRUE(copy->parseValue(u"1:50", value, OxDbObjectId(), nullptr));
    EXPECT_EQ(value.getNumber(), 50);
    EXPECT_EQ(copy->formatValueForObject(value, OxDbObjectId()), u"1:50.000");
    expectTyped(ratio, {{u"25%", 4, u"1:4.000"}});
    ratio.setFixedGradeFormat(kPercentForm);
    expectTyped(ratio, {{u"1:4", 0.25, u"25.000%"}});
}

TEST_F(StationTypeInfoTest, ShowsAndReadsStations) {
    VyreAttributeTypeInfoStation station;
    useDrawingUnit(kMetre);
    useFormatOf(station, kMetre, 2);
    settings.setInt(kStationSettings | VyreFormatPart::Format, kStationForm);
    settings.setInt(kStationSettings | VyreFormatPart::DelimiterPosition, kNoStationDigits + 2);
    settings.setInt(kStationSettings | VyreFormatPart::DelimiterCharacter, kStationPlus);
    expectTyped(station, {{u"1+23.45", 123.45, u"1+23.45"}, {u"BL 200", 200, u"2+00.00"}});
    VyreAttribute value = number(0);
    CString message;
    EXPECT_FALSE(station.parseValue(u"5 m", value, object, &message));
    EXPECT_NE(message, u"");
    EXPECT_EQ(station.formatStation(number(123.45), object, false), u"1+23.45m");
    station.setStationParameter(20);
    EXPECT_EQ(station.formatStation(number(133.45), object, true), u"6+13.45m");
    settings.setInt(kStationSettings | VyreFormatPart::Format, kStationIntervalForm);
    expectTyped(station,
                {{u"6+13.45", 133.45, u"6+13.45"}, {u"-6+03.45", -123.45, u"-6+03.45"}, {u"50", 50, u"2+10.00"}});
    expectTyped(static_cast<const VyreAttributeTypeInfoStation&>(*station.duplicate()),
                {{u"6+13.45", 133.45, u"6+13.45"}});
    settings.setInt(kStationSettings | VyreFormatPart::DelimiterCharacter, kStationPlusMinus);
    expectTyped(station, {{u"-6+13.45", -133.45, u"-6-13.45"}});
}

TEST_F(StationTypeInfoTest, UsesTheStationEquationsOfItsAlignment) {
    VyreAttributeTypeInfoDerivedStation station;
    useFormatOf(station, kMillimetre, 0);
    setStationDerivationHook([](const OxDbObjectId&, double station, double& derived) {
        derived = station + 1000;
        return station > 0;
    });
    setStationCheckHook([](const OxDbObjectId&, double& station, std::uint64_t&, const OxDbObjectId&, std::uintptr_t,
                           const OxDbObjectId&) { return station < 100; });
    EXPECT_EQ(station.formatValueForObject(number(5), object), u"5mm");
    expectValid(station, {500});
    station.setEquationSource(object);
    const auto copy = station.duplicate();
    EXPECT_EQ(copy->formatValueForObject(number(5), object), u"1005mm");
    EXPECT_EQ(copy->formatValueForObject(number(-5), object), u"-5mm");
    expectValid(station, {50});
    EXPECT_EQ(reasonAgainst(station, number(500)), u"");
}

TEST(UnitTypeInfoFactory, CreatesTheRightClassForEachCode) {
    const std::pair<std::uint32_t, std::u16string_view> classes[] = {
        {0, u"Double"},    {5, u"Double"},   {7, u"Station"},     {10, u"GradeSlope"}, {12, u"Double"},
        {13, u"Latitude"}, {15, u"Angle"},   {19, u"Coordinate"}, {22, u"Elevation"},  {23, u"Double"},
        {24, u"Volume"},   {26, u"Azimuth"}, {27, u"Double"},
    };
    for (const auto& [code, name] : classes)
        EXPECT_EQ(CString(createDoubleTypeInfo(code)->isA()->name()), CString(u"VyreAttributeTypeInfo") + CString(name))
            << code;
    EXPECT_EQ(createDoubleTypeInfo(99)->getRangeMode(), kAnyNumber);
}
