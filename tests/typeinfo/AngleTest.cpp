/*
 * Checks how angles, rotations, directions, latitudes and longitudes are shown as text and read
 * back. The values are radians, whatever unit the text uses. Format settings are written into
 * `settings` and stay there until the end of a test, so later steps build on earlier ones and
 * their order matters. An entry passed to `expectTyped` holds the typed text, the value it gives
 * and the text shown for this value.
 */
#include <numbers>

#include "typeinfo/AngleTypeInfos.h"
#include "typeinfo/TypedNumbers.h"
#include "units/VyreLatLong.h"

constexpr double pi = std::numbers::pi;

class AngleTypeInfoTest : public TypedNumbersTest {
protected:
    void useAngles(const VyreAttributeTypeInfo& info, VyreNumberForm form, int decimals, std::uint32_t unit = kDegree) {
        useFormatOf(info, unit, decimals);
        // The form is a separate enumeration setting. Its id is built from the group that the type
        // info itself reports.
        settings.setInt(info.getSettingsGroupId() | VyreAttribute::kENUM | 3, form);
    }
};

TEST_F(AngleTypeInfoTest, ShowsAndReadsAngles) {
    VyreAttributeTypeInfoAngle angle;
    useAngles(angle, kDecimalForm, 1);
    // Results are brought into the range of one circle, so -90 becomes 270 degrees. A unit in the
    // text wins over the unit setting: 100g are 90 degrees.
    expectTyped(angle, {{u"30", pi / 6, u"30.0(d)"}, {u"-90", 1.5 * pi, u"270.0(d)"}, {u"100g", pi / 2, u"90.0(d)"}});
    expectRefused(angle, u"north", text(19532));
    angle.setNormalizeToCircle(false);
    expectTyped(angle, {{u"-90", -pi / 2, u"-90.0(d)"}});
    useAngles(angle, kDecimalForm, 2);
    // 0.485 is halfway between two texts and must be shown as the larger one, although binary
    // numbers can't hold it exactly.
    expectTyped(angle, {{u"0.485", 0.485 * pi / 180, u"0.49(d)"}});
    useAngles(angle, kDmsSymbols, 4);
    // In this form the digits after the point are minutes and seconds: 30.3015 is 30 + 30/60 +
    // 15/3600 = 30.504167 degrees.
    expectTyped(angle, {{u"30.3015", 30.50416666666667 * pi / 180, u"30°30'15\""}});

    VyreAttributeTypeInfoConvergenceAngle convergence;
    useAngles(convergence, kDecimalForm, 2, kRadian);
    // A convergence angle keeps its sign and isn't turned by a full circle.
    expectTyped(convergence, {{u"-1.5", -1.5, u"-1.50(r)"}});
}

TEST_F(AngleTypeInfoTest, DerivedClassesCanOverrideTheConversion) {
    struct Deflection : VyreAttributeTypeInfoAngle {
        VyreUnitConversion convertUnits(VyreAttribute& value, const VyreFormatInfo& format,
                                        OxDbDatabase* of) const override {
            // Showing a value must go through this override: 180 - 30 = 150 degrees.
            value.setValue<double>(pi - value.getNumber());
            return VyreAttributeTypeInfoAngle::convertUnits(value, format, of);
        }
    } const deflection;
    useAngles(deflection, kDecimalForm, 0);
    EXPECT_EQ(deflection.formatValueForObject(number(pi / 6), object), u"150(d)");
}

TEST_F(AngleTypeInfoTest, RotationsFollowTheDrawingsDirection) {
    const VyreAttributeTypeInfoRotation rotation;
    useAngles(rotation, kDecimalForm, 0);
    expectTyped(rotation, {{u"90", pi / 2, u"90(d)"}});
    drawing.setAngdir(1);
    // Angles now run clockwise, so a typed 90 is stored as 360 - 90 = 270 degrees. The same step
    // backwards shows a full circle as 0.
    expectTyped(rotation, {{u"90", 1.5 * pi, u"90(d)"}});
    EXPECT_EQ(rotation.formatValueForObject(number(2 * pi), object), u"0(d)");
    EXPECT_EQ(rotation.formatValueForObject(number(pi / 2), object), u"270(d)");
}

TEST_F(AngleTypeInfoTest, ShowsAndReadsDirections) {
    const VyreAttributeTypeInfoDirection direction;
    useAngles(direction, kDecimalForm, 0);
    settings.setInt(kDirectionSettings | VyreFormatPart::Direction, kLettersAround);
    settings.setInt(kDirectionSettings | VyreFormatPart::MeasurementType, kBearing);
    // Directions count clockwise from north here: S45W is 180 + 45 = 225 degrees.
    expectTyped(direction, {{u"N45E", pi / 4, u"N45E(d)"}, {u"S45W", 1.25 * pi, u"S45W(d)"}});
    expectRefused(direction, u"", text(19532));
    settings.setInt(kDirectionSettings | VyreFormatPart::Capitalization, caseLower);
    EXPECT_EQ(direction.formatValueForObject(number(pi / 4), object), u"n45e(d)");

    VyreAttributeTypeInfoAzimuth azimuth;
    // An azimuth has no use for the bearing setting that is still active, and is shown as a plain
    // angle.
    expectTyped(azimuth, {{u"45", pi / 4, u"45(d)"}});
    settings.setInt(kDirectionSettings | VyreFormatPart::MeasurementType, 0);  // neither bearing nor azimuth
    expectTyped(azimuth, {{u"45", pi / 4, u"45(d)"}});
    settings.setInt(kDirectionSettings | VyreFormatPart::MeasurementType, kSouthAzimuth);
    // Counted from the south, a value differs by 180 degrees: 225 - 180 = 45, and 30 + 180 = 210.
    expectTyped(azimuth, {{u"225", pi / 4, u"225(d)"}, {u"30", 210 * pi / 180, u"30(d)"}});
    // This value is a tiny bit less than 180 degrees, so its south azimuth is slightly below zero.
    // Bringing that into the circle must not show 360.
    EXPECT_EQ(azimuth.formatValueForObject(number(std::nextafter(pi, 0)), object), u"0(d)") << "a rounding error";
    azimuth.setNormalizeToCircle(false);
    expectTyped(azimuth, {{u"-135", pi / 4, u"-135(d)"}});
    settings.setInt(kDirectionSettings | VyreFormatPart::MeasurementType, kNorthAzimuth);
    expectValid(azimuth, {0, 2 * pi});
    // 7 radians are 401.07 degrees. The message gives the value and both limits in degrees.
    EXPECT_EQ(reasonAgainst(azimuth, number(7)), text(19509, name, u"401.07045659", u"0.00000000", u"360.00000000"));
    EXPECT_EQ(reasonAgainst(azimuth, VyreAttribute(VyreAttribute::kINT)).Left(6), u"Error:");
}

TEST_F(AngleTypeInfoTest, ShowsAndReadsLatitudesAndLongitudes) {
    const VyreAttributeTypeInfoLatitude latitude;
    const VyreAttributeTypeInfoLongitude longitude;
    useAngles(latitude, kDecimalForm, 2);
    settings.setInt(kLatLongSettings | VyreFormatPart::Direction, kLetterBefore);
    expectTyped(latitude, {{u"S45", -pi / 4, u"S45.00(d)"}, {u"30 N", pi / 6, u"N30.00(d)"}});
    expectTyped(longitude, {{u"W90", -pi / 2, u"W90.00(d)"}});
    // 100 degrees are possible for a longitude but too much for a latitude.
    const VyreAttribute hundred = number(100 * pi / 180);
    EXPECT_EQ(reasonAgainst(longitude, hundred, true), u"");
    EXPECT_NE(reasonAgainst(latitude, hundred), u"");
    // The conversion changes its argument, so it gets a copy.
    VyreAttribute converted = hundred;
    EXPECT_EQ(longitude.convertUnitsForObject(converted, object), VyreUnitConversion::Done);
    EXPECT_NEAR(converted.getNumber(), 100, 1e-12);
}

TEST_F(AngleTypeInfoTest, WritesDegreesForMultilineText) {
    VyreFormatInfo format(kDegree, 4, u".");
    format.setFormatCode(kDmsSymbols);
    // The degree sign is written as the code \U+00B0 with four digits, so the following 00 are the
    // minutes.
    EXPECT_EQ(VyreAttributeTypeInfoAngle().formatValueText(number(pi / 6), format, &drawing), u"30\\U+00B000'00\"");
}

TEST_F(AngleTypeInfoTest, CopiesAreNoLongerUnitAware) {
    const VyreAttributeTypeInfoDirection direction;
    EXPECT_TRUE(direction.isUnitAware());
    const auto copy = direction.duplicate();
    // The copy loses only this ability; its list of angle formats is still available.
    EXPECT_FALSE(static_cast<VyreAttributeTypeInfoDouble&>(*copy).isUnitAware());
    EXPECT_EQ(copy->getAngleFormatEnumMap()->getValues(nullptr).size(), 4u);
    EXPECT_EQ(VyreAttributeTypeInfoLatLong(VyreLatLong::Longitude).isA(), VyreAttributeTypeInfoDouble::desc());

    std::uint32_t unit = 0, form = 0;
    getAngleUnitAndFormat(2, unit, form);
    EXPECT_EQ(unit, kGrad);
    EXPECT_EQ(form, kDecimalForm);
}
