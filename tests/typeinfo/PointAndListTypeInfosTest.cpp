/*
 * Checks how points, vectors, lists of numbers and file times are read from typed text, validated
 * and shown as text. The fixture adds a helper for point values to TypeInfoTest, whose millimetre
 * drawing and changeable settings decide the units and decimals of the results. A test first
 * changes the settings or the time zone, then passes values of fitting and unfitting kinds to the
 * type infos. A kind that a type info can't handle gives a failed read or validation, or an empty
 * text.
 */
#include "typeinfo/PointAndListTypeInfos.h"

#include "machine/Clock.h"
#include "machine/TestMachine.h"
#include "machine/Times.h"
#include "typeinfo/TypeInfoTest.h"

using A = VyreAttribute;

class PointAndListTypeInfosTest : public TypeInfoTest {
protected:
    static constexpr char16_t noTyping = VyreAttributeTypeInfo::noTyping;
    // Stores a 3D point for the 2D kinds as well, with z left at 0.
    static A point(A::Kind kind, double x, double y, double z = 0) {
        return valueOf<OxGePoint3d>(kind, OxGePoint3d(x, y, z));
    }
};

TEST_F(PointAndListTypeInfosTest, ReadAndShowCoordinates) {
    // The drawing is in millimetres, so a stored 1000 is shown as 1.00m. In the rows below, a
    // typed number without a unit is taken as millimetres, while -2.5ft becomes -2.5 * 304.8 =
    // -762.
    useFormat(kCoordinateSettings, kMetre, 2);
    const VyreAttributeTypeInfoPoint pointInfo;
    const VyreAttributeTypeInfoPoint2d flatInfo;
    const VyreAttributeTypeInfoVector vectorInfo;
    const struct {
        const VyreAttributeTypeInfo& info;
        CString typed;
        A expected;  // if the text is refused, the value that was there before
        // Empty if the text must be refused.
        CString shown;
    } cases[] = {
        {pointInfo, u"(1000,2000)", point(A::k2DPOINT, 1000, 2000), u"(1.00m,2.00m)"},
        {pointInfo, u"1000 2500.5x", point(A::k3DPOINT, 1000, 2500.5), u"(1.00m,2.50m,0.00m)"},
        {pointInfo, u"(1.00m,-2.5ft,3)", point(A::k3DPOINT, 1000, -762, 3), u"(1.00m,-0.76m,0.00m)"},
        {pointInfo, u"((1.00m,2.00m)", A(A::k2DPOINT), {}},
        {flatInfo, u" 1, 2, 3 ", point(A::k3DPOINT, 1, 2, 3), u"(0.00m,0.00m,0.00m)"},
        {pointInfo, u"1,2,3", A(A::k2DPOINT), {}},
        {pointInfo, u"1", A(A::k3DPOINT), {}},
        {pointInfo, u"x1,2", A(A::k3DPOINT), {}},
        {pointInfo, u"1,2", A(A::k2DVECTOR), {}},
        {vectorInfo, u"1000", point(A::k3DVECTOR, 1000, 0), u"(1.00m,0.00m,0.00m)"},
        {vectorInfo, u"", A(A::k2DVECTOR), {}},
    };
    for (const auto& [info, typed, expected, shown] : cases) {
        // Has the kind of the expected value but no coordinates yet, so a refused row can simply
        // expect such an untouched value.
        A value(expected.id());
        EXPECT_EQ(info.parseValue(typed, value, object, nullptr), !shown.IsEmpty()) << utf8Of(typed);
        EXPECT_TRUE(value == expected) << utf8Of(typed);
        EXPECT_EQ(shown.IsEmpty() ? shown : info.duplicate()->formatValueForObject(value, object), shown);
    }
    EXPECT_EQ(pointInfo.formatValueForObject(number(1), object), u"");

    CString message;
    EXPECT_TRUE(pointInfo.validateValue(A(A::k3DPOINT), object, &message, noTyping));
    EXPECT_TRUE(VyreAttributeTypeInfoPoint3d().validateValue(A(A::k3DPOINT), object, &message, noTyping));
    // Reading into a k3DPOINT worked above, but validation insists on the 2D kind. The id comes
    // from named(), which lets the message call the attribute 'Value'.
    EXPECT_FALSE(flatInfo.validateValue(A(named(A::k3DPOINT)), object, &message, noTyping));
    EXPECT_EQ(message, u"Error: attempting to validate non-'k2DPOINT' attribute type for attribute 'Value'");
}

TEST_F(PointAndListTypeInfosTest, ShowListsInLabels) {
    OxArray<double> numbers;
    numbers.append(0);
    // Pi / 2, which is shown as 90.0 in degrees and as 1.6 when it is a length with one decimal.
    numbers.append(1.5707963267948966);
    A list(A::kDOUBLEARRAY);
    list.setDoubleArray(numbers);

    VyreFormatInfo degrees(kDegree, 1, u".");
    degrees.setDirectionStyle(kNorthAzimuth);
    degrees.setFormatCode(kDecimalForm);
    const VyreFormatInfo metres(kMillimetre, 1, u".");
    // The \P between the numbers is the paragraph break of multiline text, so a label shows them
    // on separate lines.
    EXPECT_EQ(VyreAttributeTypeInfoArray(2).formatValue(list, degrees, &drawing), u"0.0\\P90.0");
    EXPECT_EQ(VyreAttributeTypeInfoArray(1).formatValue(list, metres, &drawing), u"0.0\\P1.6");
    // The text is empty for a default format, for a type info without a list kind, for another
    // kind of value, and when only an object is given instead of a format.
    EXPECT_EQ(VyreAttributeTypeInfoArray(1).formatValue(list, VyreFormatInfo(), &drawing), u"");
    EXPECT_EQ(VyreAttributeTypeInfoArray().formatValue(list, metres, &drawing), u"");
    EXPECT_EQ(VyreAttributeTypeInfoArray(1).formatValue(A(A::kULONGLIST), metres, &drawing), u"");
    EXPECT_EQ(VyreAttributeTypeInfoArray(1).formatValueForObject(list, object), u"");
    EXPECT_FALSE(VyreAttributeTypeInfoArray().validateValue(number(1), object, nullptr, noTyping));

    // Other modules can change the kind of a list after it was created, here to directions.
    settings.setInt(kDirectionSettings | VyreFormatPart::Sign, kParentheses);
    VyreAttributeTypeInfoArray directions;
    EXPECT_TRUE(directions.getFormatSettings(object).empty());
    directions.setListKind(VyreAttributeTypeInfoArray::kDirections);
    EXPECT_EQ(directions.getUnitEnumMap()->getValues(nullptr).get_count(), 3u);
    EXPECT_TRUE(directions.getFormatSettings(object).found(kParentheses));
    // Directions don't offer the sign as a component, although the sign setting is among the
    // settings found above.
    EXPECT_FALSE(directions.getFormatComponentEnumMap()->getValues(nullptr).found(kSignComponent));
}

TEST_F(PointAndListTypeInfosTest, ShowFileTimesInLocalTime) {
    const TestMachine machine;
    Machine::current().clock.setZone(u"Asia/Tokyo");
    const VyreAttributeTypeInfoFileTime info;
    const auto secondsSince1970 = [](std::int64_t seconds) {
        // A FILETIME counts ticks of 100 ns since 1601, which is 11644473600 seconds before 1970.
        // One second has 10000000 ticks.
        return valueOf<FILETIME>(A::kFILETIME, FILETIME::ofTicks((seconds + 11644473600) * 10000000));
    };
    const A time = secondsSince1970(1675130167);  // 01:56:07 UTC
    // Tokyo is nine hours ahead of UTC, so 01:56:07 is shown as 10:56:07.
    const CString shown = info.formatValueForObject(time, object);
    EXPECT_EQ(shown, u"1/31/2023 10:56:07 AM");
    A typed(A::kFILETIME), other(A::kINT64);
    // The round trip is exact because the time has no fraction of a second, which the shown text
    // would lose.
    EXPECT_TRUE(info.parseValue(shown, typed, object, nullptr));
    EXPECT_TRUE(typed == time);
    EXPECT_TRUE(info.parseValue(u"1/1/1950", typed, object, nullptr));
    EXPECT_FALSE(info.parseValue(u"soon", typed, object, nullptr));
    EXPECT_FALSE(info.parseValue(shown, other, object, nullptr));

    // A time before 1970 can be read but is shown as empty text. A value that was never set is
    // shown as the start of 1970, which is 9:00 in Tokyo.
    EXPECT_EQ(info.formatValueForObject(typed, object), u"");
    EXPECT_EQ(info.formatValueForObject(A(A::kFILETIME), object), u"1/1/1970 9:00:00 AM");
}
