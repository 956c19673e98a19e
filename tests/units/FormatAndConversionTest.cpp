/*
 * Checks how format codes turn into the fields of a VyreFormatInfo, how a format is filed, and how
 * unit codes and values are converted. The FormatInfo tests build formats with formatOf and read
 * the fields back through the getters. The UnitConverter tests call static functions that report a
 * status and change the value in place. The DrawingUnits tests share a drawing and settings that
 * they change step by step, so the order of their statements matters.
 */
#include "Formats.h"
#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"
#include "frame/base/VyreBaseServices.h"
#include "framework/KivSetupVars.h"
#include "machine/Locale.h"
#include "machine/TestMachine.h"
#include "support/SettingsTest.h"
#include "units/KivVarsScope.h"

TEST(FormatInfo, FindsTheFieldOfEachCode) {
    // The codes need no special order across fields, but of the two unit codes the later one
    // counts, so the unit ends as 0. The precision is an offset: kNoDecimals + 3 means three
    // decimals. The 99 disturbs none of the fields checked below.
    const VyreFormatInfo format = formatOf({kNoDecimals + 3, kRoundUp, kBothSigns, kDecimalComma, kGroupingBlank,
                                            kGroupsOfThree, kDropTrailingZeros, inUnit(kMetre), inUnit(kUnitNone), 99,
                                            kNoStationDigits + 2, kNoStationWidth + 2});
    EXPECT_EQ(format.getPrecision(), 3);
    EXPECT_EQ(format.getRounding(), kRoundUp);
    EXPECT_EQ(format.getSignFormat(), kBothSigns);
    EXPECT_EQ(format.getDecimalSymbol(), u",");
    EXPECT_EQ(format.getDigitGroupingSymbol(), u" ");
    EXPECT_EQ(format.getDigitGrouping(), u"3;0");
    EXPECT_EQ(format.getZeroSuppression(), kDropTrailingZeros);
    EXPECT_EQ(format.getUnit(), 0);
    EXPECT_EQ(format.getStationIndexCode(), 2);
    EXPECT_EQ(format.getStationFormatIndex(), 2);
    EXPECT_EQ(formatOf({kNoDecimals + 13}).getPrecision(), 13);
    // Without a precision code the result is -1, which keeps "not given" apart from zero decimals.
    EXPECT_EQ(formatOf({}).getPrecision(), -1);
}

TEST(FormatInfo, StoresSymbolsTogetherWithTheirCodes) {
    VyreFormatInfo format;
    format.setSymbolCode(kFreeStationSymbol, u"~");
    EXPECT_EQ(format.getSymbol(), u"~");
    // The bare code brings no text with it, so the "~" stored before is cleared.
    format.applyCode(kFreeStationSymbol);
    EXPECT_EQ(format.getSymbol(), u"");
    format.setSymbol(u"K");
    EXPECT_EQ(format.getSymbolCode(), kStationK);
    EXPECT_EQ(VyreFormatInfo::decimalSymbolToCode(u""), kCustomDecimalSymbol);
    EXPECT_EQ(VyreFormatInfo::builtinUnitToSettingsUnit(0), inUnit(kUnitNone));
    for (const int code : {inUnit(kFoot), inUnit(kSquareMile), inUnit(kYear), inUnit(kMegapascal)})
        EXPECT_EQ(VyreFormatInfo::builtinUnitToSettingsUnit(VyreFormatInfo::settingsUnitToBuiltinUnit(code)), code);
    // The loop stops before kFreeStationSymbol because that code has no text of its own to look
    // up. It relies on the station symbol codes being consecutive.
    for (int code = kStationPlus; code < kFreeStationSymbol; ++code)
        EXPECT_EQ(VyreFormatInfo::symbolToCode(VyreFormatInfo::symbolCodeToText(code)), code);
}

TEST(FormatInfo, UsesTheNumberFormatOfTheMachine) {
    TestMachine machine;
    machine->locale.setName("de-DE");
    // A removed item gives an empty grouping, and a list separator that is too long is replaced by
    // a comma. German uses a semicolon there, so the comma can't come from the locale.
    machine->locale.replaceItem(LocaleItem::DigitGrouping, std::nullopt);
    machine->locale.replaceItem(LocaleItem::ListSeparator, CString(u"too long"));
    const auto format = VyreLocaleNumberFormat::ofMachine();
    EXPECT_EQ(format.decimalSymbol, u",");
    EXPECT_EQ(format.groupingSymbol, u".");
    EXPECT_EQ(format.grouping, u"");
    EXPECT_EQ(format.listSeparator, u",");
}

TEST(FormatInfo, FilesUnitPrecisionAndDecimalSymbol) {
    DwgRecord record;
    DwgRecorder recorder(record);
    EXPECT_EQ(VyreFormatInfo(kFoot, 4, u",").dwgOutFields(&recorder), Quarn::eOk);
    // The target starts with other values to show what filing leaves alone: the decimal symbol's
    // text becomes a comma, while its code and the rounding keep what was set here.
    VyreFormatInfo format = formatOf({kDecimalPoint, kRoundUp});
    DwgPlayer player(record);
    EXPECT_EQ(format.dwgInFields(&player), Quarn::eOk);
    EXPECT_EQ(format.getUnit(), int{kFoot});
    EXPECT_EQ(format.getPrecision(), 4);
    EXPECT_EQ(format.getDecimalSymbol(), u",");
    EXPECT_EQ(format.getDecimalSymbolCode(), kDecimalPoint);
    EXPECT_EQ(format.getRounding(), kRoundUp);
}

TEST(UnitConverter, MapsCodesByScheme) {
    // Each row holds a code, a scheme and the expected built-in unit. The scheme can decide the
    // result: 30 becomes 54 for survey units but stays 30 for standard units or scheme 0. An
    // unknown code such as 999 is passed through.
    const std::uint32_t cases[][3] = {{30, kSurveyUnits, 54},
                                      {30, kStandardUnits, 30},
                                      {303, kSurveyUnits, 303},
                                      {178, kStandardUnits, 8},
                                      {83, kStandardUnits, 340},
                                      {999, kStandardUnits, 999},
                                      {30, 0, 30},
                                      {191, kSurveyUnits, 289},
                                      {0, kSurveyUnits, 0}};
    for (const auto& [code, scheme, builtin] : cases)
        EXPECT_EQ(VyreUnitConverter::toBuiltinUnit(code, scheme), builtin);
}

TEST(UnitConverter, ConvertsLengthsAndAreas) {
    double value = 1;
    EXPECT_EQ(VyreUnitConverter::convertSettingsUnits(kFoot, kStandardUnits, kMetre, value), 0);
    EXPECT_DOUBLE_EQ(value, 0.3048);
    value = 43560;
    // The powers let a length unit stand for an area: 43560 square feet are one acre. Without
    // them, foot to acre is refused with 1 and the value is left as it was.
    EXPECT_EQ(VyreUnitConverter::convertUnitPowers(kFoot, 2, kStandardUnits, kAcre, 1, value), 0);
    EXPECT_EQ(value, 1);
    EXPECT_EQ(VyreUnitConverter::convertSettingsUnits(kFoot, kStandardUnits, kAcre, value), 1);
    EXPECT_EQ(value, 1);
    // Each row holds the typed number, its unit, the expected number and the unit to convert to.
    // The elements are copied because the conversion overwrites the number. EXPECT_EQ allows no
    // rounding error, so 7.1 cm must give the same double as the literal 0.071.
    for (auto [typed, unit, kept, own] : {std::tuple{7.1, kCentimetre, 0.071, kMetre},
                                          {2.1, kInch, 0.05334, kMetre},
                                          {3.3, kFoot, 1.00584, kMetre},
                                          {1 / 3.0, kYard, 1.0, kFoot},
                                          {53 / 3.0, kYard, 53.0, kFoot},
                                          {31 / 12.0, kFoot, 31.0, kInch}}) {
        EXPECT_EQ(VyreUnitConverter::convertTypedNumber(unit, kStandardUnits, own, typed), 0);
        EXPECT_EQ(typed, kept) << "the conversion must be exact";
    }
    OxGePoint3d point(1, 2, 3);
    EXPECT_EQ(VyreUnitConverter::convertSettingsUnits(kMetre, kStandardUnits, kMillimetre, point), 0);
    EXPECT_EQ(point, OxGePoint3d(1000, 2000, 3000));
    double factor = 7;
    EXPECT_EQ(VyreUnitConverter::getConversionFactor(kInch, kMillimetre, &factor), 0);
    EXPECT_DOUBLE_EQ(factor, 25.4);

    EXPECT_EQ(VyreUnitConverter::toHostInsertionUnits(kYard), 10);
    EXPECT_EQ(VyreUnitConverter::toHostInsertionUnits(kRadian), 0);
    EXPECT_FALSE(VyreUnitConverter::isSupportedLinearUnit(kKilometre));
    EXPECT_TRUE(VyreUnitConverter::isSupportedLinearUnit(kInch));
    EXPECT_TRUE(VyreUnitConverter::isImperialUnit(kUnitNone));
    EXPECT_FALSE(VyreUnitConverter::getUnitKindName(1).IsEmpty());
    EXPECT_TRUE(VyreUnitConverter::getUnitKindName(6).IsEmpty());
}

class DrawingUnits : public SettingsTest {};

TEST_F(DrawingUnits, ComeFromTheSettings) {
    // The factor counts millimetres for metric units and inches for feet. The size is divided by
    // it: 50 / 1000 = 0.05 for metres and 3 / 12 = 0.25 for feet.
    const struct {
        int unit;
        double factor, size;
    } cases[] = {{kMetre, 1000, 0.05}, {kFoot, 12, 0.25}, {kMillimetre, 1, 50}};
    settings.setInt(kSettingsFootToMeterConversion, kStandardUnits);
    for (const auto& c : cases) {
        settings.setInt(kSettingsDrawingUnit, c.unit);
        EXPECT_EQ(VyreUnitConverter::getDrawingLinearUnit(&drawing, true), static_cast<std::uint32_t>(c.unit));
        EXPECT_DOUBLE_EQ(VyreUnitConverter::getDrawingUnitFactor(&drawing, true), c.factor);
        // The size is 50 mm or 3 inches.
        EXPECT_DOUBLE_EQ(VyreUnitConverter::getDrawingUnitValue(50, 3, &drawing, true), c.size);
    }
    settings.removeAll();
    EXPECT_EQ(VyreUnitConverter::getDrawingUnits(nullptr, true), (std::pair<std::uint32_t, std::uint32_t>(0, 0)));
    EXPECT_EQ(VyreUnitConverter::getDrawingUnitFactor(nullptr, true), 12);
}

TEST_F(DrawingUnits, ComeFromSetupVariablesIfThereAreNoSettings) {
    // Without a root node no settings are found, so the unit has to come from the set-up variables
    // or a default.
    settingsFinders().rootNode = nullptr;
    drawing.setInsunits(2);
    const auto unit = [&] { return VyreUnitConverter::getDrawingLinearUnit(&drawing, true); };
    getVyreBaseServices()->setDrawingVarsFallback(false);
    // With the fallback off, the insertion units of the drawing are ignored and metre is the
    // default.
    EXPECT_EQ(unit(), kMetre);
    EXPECT_EQ(KivVarsScope(&drawing, OxDb::kForRead).status(), Quarn::eNullObjectPointer);
    getVyreBaseServices()->setDrawingVarsFallback(true);

    // Creating the set-up variables changes the drawing's variables, which must be restored.
    EXPECT_EQ(unit(), kFoot);
    EXPECT_EQ(drawing.lunits(), 4);
    EXPECT_EQ(drawing.luprec(), 2);
    EXPECT_EQ(drawing.angbase(), 0);
    // The temporary scope ends with this statement, before the unit is read again. The yard is
    // stored without an error, but the drawing's linear unit then reads as metre.
    EXPECT_EQ(KivVarsScope(&drawing, OxDb::kForWrite)->setLinearUnit(kYard), Quarn::eOk);
    EXPECT_EQ(unit(), kMetre);
    EXPECT_EQ(VyreUnitConverter::getDrawingUnitScheme(&drawing, true), kStandardUnits);
}
