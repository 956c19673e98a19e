/*
 * Checks how grades, percentages and stations are written as text and read back from it. Two
 * helpers build a grade or a station with fixed units and options, so that a test varies only what
 * it is about. Most tests run through a table of values and texts. Objects that read text start
 * with a value that differs from the expected one, and after a refused text the old value must
 * still be there.
 */
#include "Formats.h"
#include "Utils/ModuleText.h"
#include "units/VyreGrade.h"
#include "units/VyrePercent.h"
#include "units/VyreStation.h"

namespace {

VyreGrade grade(double slope, int form, int precision = 2) {
    // The units are the same on both sides, so no conversion enters the expected slopes.
    return VyreGrade(slope, precision, form, kMetre, kMetre, kStandardUnits, kStandardUnits);
}

VyreStation station(double value, int precision, int symbolDigits) {
    // With this interval no major intervals are counted, so 123.45 with two symbol digits is
    // simply split into 1+23.45.
    VyreStation made(value, precision, symbolDigits, -1e20, 0);
    made.setUseStationFormat(true);
    return made;
}

}  // namespace

TEST(Grade, ShowsAndReadsEachForm) {
    const char16_t* const texts[] = {u"0.02", u"2.00%", u"1:50.00", u"50.00:1", u"20.00‰"};
    // The loop index is both the grade form and the position of its text, so the texts must stay
    // in the order of the forms.
    for (int form = 0; form < 5; ++form) {
        EXPECT_EQ(grade(0.02, form).toString(), texts[form]);
        VyreGrade slope = grade(7, VyreGrade::Slope);
        // The object is in slope form, so the form has to be recognised from the percent sign, the
        // colon or the per mille sign in the text.
        slope = texts[form];
        EXPECT_DOUBLE_EQ(slope.getValue(), 0.02);
    }
    // The sign is written before the ratio, and is read there.
    EXPECT_EQ(grade(-0.02, VyreGrade::OneToN, 0).toString(), u"-1:50");
    VyreGrade typed = grade(0, VyreGrade::Slope);
    const std::pair<const char16_t*, double> cases[] = {
        {u"-1:50", -0.02}, {u"1:1", 1}, {u"2 %", 0.02}, {u"0.03d", 0.03}, {u"50:1", 0.02}};
    for (const auto& [text, slope] : cases) {
        EXPECT_EQ(typed.setValueFromText(text), 0);
        EXPECT_DOUBLE_EQ(typed.getValue(), slope);
    }
    CString message;
    // The form argument tells how to read a number without a mark: "2" is 2 percent, and "50" as
    // the n of 1:n is 1 / 50 = 0.02.
    EXPECT_DOUBLE_EQ(typed.parseText(u"2", VyreGrade::Percent, &message), 0.02);
    EXPECT_DOUBLE_EQ(typed.parseText(u"50", VyreGrade::OneToN, &message), 0.02);
    // A ratio with zero can't be inverted. The result is the limit 1e8 that stands for vertical,
    // with the sign of the text.
    EXPECT_DOUBLE_EQ(typed.parseText(u"-1:0.00", VyreGrade::OneToN, &message), -1e8);
    EXPECT_DOUBLE_EQ(typed.parseText(u"-0.00:1", VyreGrade::NToOne, &message), -1e8);
    // For parseText, empty text is zero without a message, whereas setValueFromText refuses it
    // below.
    EXPECT_EQ(typed.parseText(u"", VyreGrade::Percent, &message), 0);
    EXPECT_EQ(message, u"");
    typed.parseText(u"steep", VyreGrade::Percent, &message);
    EXPECT_EQ(message, vyreFormattedText(19525, CString(u"steep")));
    typed.setGradeFormat(VyreGrade::OneToN);
    // The value is still 0.02 from the last row of the table, because parseText returns its result
    // without storing it.
    for (const char16_t* refused : {u"1:steep", u":50", u"1:", u"", u"%", u"2%5", u"1‰5", u"0.d3"}) {
        EXPECT_EQ(typed.setValueFromText(refused), 3);
        EXPECT_DOUBLE_EQ(typed.getValue(), 0.02);
    }
}

TEST(Grade, HasWordsForFlatAndVertical) {
    EXPECT_EQ(grade(0, VyreGrade::OneToN).toString(), vyreText(20299));
    EXPECT_EQ(grade(1e8, VyreGrade::Percent).toString(), vyreText(20300));
    EXPECT_EQ(grade(1e8, VyreGrade::PerMille).toString(), vyreText(20300));
    VyreGrade flat = grade(1, VyreGrade::OneToN);
    flat = vyreText(20299);
    // The word for flat is read as 1e-8, the reciprocal of the vertical limit, and not as 0.
    EXPECT_DOUBLE_EQ(flat.getValue(), 1e-8);

    VyreGrade kept = grade(50, VyreGrade::OneToN, 0);
    // The value is now the n of 1:n itself. So 50 is shown as 1:50, and reading 1:60 stores 60
    // instead of 1 / 60.
    kept.setKeepRatioUninverted(true);
    EXPECT_EQ(kept.toString(), u"1:50");
    kept = u"1:60";
    EXPECT_EQ(kept.getValue(), 60);
}

TEST(Percent, ReadsPercentagesAndFractions) {
    // The form matters only for a number without a mark: "25" is 0.25 in percent form, and "0.25"
    // is 0.25 in decimal form. A mark in the text overrides the form, as in "0.25d" or "25%".
    const struct {
        const char16_t* text;
        std::uint32_t form;
        double value;
    } cases[] = {{u"25", kPercentForm, 0.25},   {u"25 %", kPercentForm, 0.25}, {u"0.25d", kPercentForm, 0.25},
                 {u"0.25", kDecimalForm, 0.25}, {u"25%", kDecimalForm, 0.25},  {u"25abc", kPercentForm, 0.25},
                 {u"250‰", kPercentForm, 0.25}};
    for (const auto& c : cases) {
        VyrePercent share(7, formatOf({c.form}));
        EXPECT_EQ(share.setValueFromText(c.text), 0);
        EXPECT_DOUBLE_EQ(share.getValue(), c.value);
    }
    VyrePercent share(-0.25, formatOf({kNoDecimals + 2}));
    EXPECT_EQ(share.toString(), u"-25.00%");
    EXPECT_EQ(share.setValueFromText(u"abc"), 3);
    EXPECT_EQ(share.getValue(), -0.25);
    CString message;
    share.parseText(u"abc", VyrePercent::Percent, &message);
    EXPECT_EQ(message, vyreText(19532));
    // Letters after the number were accepted above, but these leftovers are refused. That includes
    // the full-width digit in the fourth text, which must not be dropped silently.
    for (const char16_t* refused : {u"1,5%", u"12%/1", u"12 5", u"0５%", u"12)%"}) {
        EXPECT_EQ(share.setValueFromText(refused), 3);
        share.parseText(refused, VyrePercent::Percent, &message);
        EXPECT_EQ(message, vyreFormattedText(19525, CString(refused)));
    }
}

TEST(Station, ShowsItsSymbol) {
    // The digits are those between the station symbol and the decimal symbol, filled up with
    // zeros: 5 with three digits becomes 0+005. Whole values are shown without decimals even at
    // precision 2. With zero digits, or for infinity, there is no station symbol.
    const struct {
        double value;
        int precision, digits;
        const char16_t* text;
    } cases[] = {{123.45, 2, 2, u"1+23.45"}, {12.5, 2, 2, u"0+12.50"},     {5, 2, 2, u"0+05"},
                 {-50, 2, 2, u"-0+50"},      {123.456, 2, 3, u"0+123.46"}, {5, 0, 3, u"0+005"},
                 {120.5, 2, 2, u"1+20.50"},  {123.45, 2, 0, u"123.45"},    {1.0 / 0.0, 2, 2, u"INF"}};
    for (const auto& c : cases) EXPECT_EQ(station(c.value, c.precision, c.digits).toString(), c.text);

    VyreStation shown = station(-123.45, 2, 2);
    // This symbol follows the sign of the value, so a negative station has a minus between its
    // parts as well.
    shown.setStationSymbol(u"±");
    EXPECT_EQ(shown.toString(), u"-1-23.45");
    // The sign is repeated before each part that holds digits, even before the decimals alone.
    const std::pair<int, const char16_t*> parts[] = {
        {kLeftOfDecimalSymbol, u"-1-23"},   {kRightOfDecimalSymbol, u"-45"}, {kLeftOfStationSymbol, u"-1"},
        {kRightOfStationSymbol, u"-23.45"}, {kBetweenSymbols, u"-23"},       {kStationSymbolOnly, u"-"},
        {kDecimalSymbolOnly, u"."}};
    for (const auto& [part, text] : parts) {
        CString out;
        EXPECT_EQ(shown.formatOutputPart(out, part), text) << part;
    }
    CString none;
    // Without decimals the part is empty and gets no sign either.
    EXPECT_EQ(station(-5, 0, 2).formatOutputPart(none, kRightOfDecimalSymbol), u"");
    shown.setLeadingText(u"BL");
    int symbolAt = -1;
    EXPECT_EQ(shown.getDisplayText(true), u"BL -1-23.45");
    shown.getDisplayText(true, &symbolAt);
    // The position counts from the start of the whole text: "BL", the blank, the sign and the 1
    // come before the symbol.
    EXPECT_EQ(symbolAt, 5);
    shown.setUseStationFormat(false);
    EXPECT_EQ(shown.getLeftOfSymbol(), u"-123.45");
    EXPECT_EQ(shown.getRightOfSymbol(), u"");
    // The result 3 means refused: six symbol digits are too many.
    EXPECT_EQ(shown.setSymbolDigits(6), 3);
}

TEST(Station, DerivedClassesCanFormatTheDigits) {
    struct Rounded : VyreStation {
        using VyreStation::VyreStation;
        // The station symbol must be put into the digits that this override returns, two places
        // from the right, and not into digits made from 123.45.
        CString& formatNumber(CString& out, double*) const override { return out = u"1250"; }
    };
    Rounded shown(123.45, 2, 2, 0, 0);
    shown.setUseStationFormat(true);
    EXPECT_EQ(shown.toString(), u"12+50");
}

TEST(Station, CountsMajorIntervals) {
    // The text shows the count of whole intervals and then the remainder: 133.45 is 6 x 20 +
    // 13.45, so 6+13.45. The number joins both, shifting the count by the digits of the remainder:
    // 6 x 100 + 13.45 = 613.45, but 6 x 10 + 3.45 = 63.45. An interval of 0 turns the counting
    // off.
    const struct {
        double value, interval, number;
        const char16_t* text;
    } cases[] = {{133.45, 20, 613.45, u"6+13.45"},
                 {123.45, 20, 63.45, u"6+03.45"},
                 {-123.45, 20, -63.45, u"-6+03.45"},
                 {123.45, 100, 123.45, u"1+023.45"},
                 // A remainder that is rounded up to 10 needs two digits.
                 {129.999, 20, 609.999, u"6+10"},
                 // A remainder that would be shown as a whole interval becomes one more interval.
                 {699.996, 100, 70, u"7+000"},
                 {-139.999, 20, -70, u"-7+00"},
                 {699.994, 100, 699.994, u"6+099.99"},
                 {123.45, 0, 123.45, u"1+23.45"}};
    for (const auto& c : cases) {
        VyreStation shown(c.value, 2, 2, c.interval, 1);
        // With padding, the remainder is as wide as the interval: 23.45 becomes 023.45 for an
        // interval of 100.
        shown.setNoIntervalPadding(false);
        EXPECT_DOUBLE_EQ(shown.getValue(), c.number);
        EXPECT_EQ(shown.toString(), c.text);
    }
}

TEST(Station, ReadsTheTextThatItShows) {
    // Digits on both sides of the symbol are joined, so 12+3 is 123. Parentheses make the value
    // negative, even a closing one alone. A fraction is added to the number before it: 1K23.5 1/4
    // is 123.5 + 0.25.
    const struct {
        const char16_t* symbol;
        const char16_t* text;
        double value;
        const char16_t* leading = u"";
    } cases[] = {{u"+", u"1+23.45", 123.45},
                 {u"+", u"-0+50", -50},
                 {u"+", u"(0+50)", -50},
                 {u"+", u"0+50)", -50},
                 {u"+", u"1+50(m)", 150},
                 {u"+", u"BL 1+23.45", 123.45, u"BL"},
                 {u" ", u"1 23.45", 123.45},
                 {u" ", u"BL 1 23.45", 123.45, u"BL"},
                 {u" ", u"12 1/2", 12.5},
                 {u" ", u"1 23 1/2", 123.5},
                 {u"/", u"1/23.45", 123.45},
                 {u"K", u"1K23.45", 123.45},
                 {u"K", u"1K23.5 1/4", 123.75},
                 {u"-", u"-1-23.45", -123.45},
                 // A number is leading text only if a station with a symbol follows.
                 {u"+", u"2 1+23.45", 123.45, u"2"},
                 {u"+", u"12 1/2", 12.5},
                 {u"+", u"10 + 50", 1050},
                 {u"+", u"BL 10 + 50", 1050, u"BL"},
                 {u"+", u"BL2 50", 50, u"BL2"},
                 // A sign isn't leading text either.
                 {u"+", u"- 50", -50},
                 {u"+", u"- 1+23.45", -123.45},
                 {u"+", u"( 1+23.45 )", -123.45},
                 {u"+", u"-1-23.45", -123.45},
                 {u"+", u"1-23.45", 123.45},
                 {u"+", u"1_000+50", 100050},
                 {u"+", u"BL-1 1+23.45", 123.45, u"BL-1"},
                 {u"±", u"1+12 1/2", 112.5},
                 // Station symbols are ignored, however many digits follow them.
                 {u"+", u"1+234.5", 1234.5},
                 {u"+", u"12+3", 123},
                 {u"+", u"5-", 5}};
    for (const auto& c : cases) {
        VyreStation typed = station(7, 2, 2);
        // The symbol must be set before parsing because it changes what the text means: with a
        // blank as symbol, "1 23.45" is 123.45, yet "12 1/2" is still 12.5.
        typed.setStationSymbol(c.symbol);
        CString message;
        EXPECT_EQ(typed.parseWithMarker(c.text, u" ", &message), 0);
        EXPECT_DOUBLE_EQ(typed.getValue(), c.value);
        EXPECT_EQ(typed.getLeadingText(), c.leading);
    }
    VyreStation typed = station(7, 2, 2);
    CString message;
    EXPECT_EQ(typed.parseWithMarker(u"here", u" ", &message), 3);
    EXPECT_EQ(message, vyreText(19532));
    // Refused here are a sign after the symbol, a second symbol, decimals before the symbol, and
    // fractions that aren't set apart by a blank.
    for (const char16_t* refused : {u"1+-5", u"1+2+3", u"1.234+56", u".5+1", u"100-1/2", u"1+23/45"}) {
        EXPECT_EQ(typed.parseWithMarker(refused, u" ", &message), 3);
        EXPECT_EQ(message, vyreFormattedText(19525, CString(refused)));
    }
    // If "/" is the station symbol, it doesn't begin a fraction.
    typed.setStationSymbol(u"/");
    typed.setDecimalSymbol(u",");
    for (const char16_t* refused : {u"1.234/56,70", u"1/2/3"})
        EXPECT_EQ(typed.parseWithMarker(refused, u" ", &message), 3) << testing::PrintToString(CString(refused));
    typed.setStationSymbol(u".");
    for (const char16_t* refused : {u"1.-5", u"1.23.45"})
        EXPECT_EQ(typed.parseWithMarker(refused, u" ", &message), 3) << testing::PrintToString(CString(refused));
    typed = station(7, 2, 2);
    for (const char16_t* refused : {u"1+23xyz", u"1 200", u"12m 50", u"10+50 3", u"1+-5", u"1+2+3"}) {
        // The assignment gives no status, so a refusal shows only in the unchanged 7.
        typed = refused;
        EXPECT_EQ(typed.getValue(), 7);
    }

    // Blanks that group digits, although a blank also separates the leading text.
    VyreStation plain(
        1234567.5,
        formatOf({inUnit(kMetre), kDecimalForm, kNoDecimals + 2, kGroupingBlank, kGroupsOfThree, kStationUnderscore}),
        kStandardUnits, 0, 0);
    EXPECT_EQ(plain.toString(), u"1 234 567.50m");
    for (const double value : {1234567.5, -1234567.5, 1234.0}) {
        plain.setValue(value);
        // The copy takes over the format, which the reading needs to accept blanks between groups.
        // The value is then cleared so that it can come only from the text.
        typed = plain;
        typed.setValue(0);
        typed = plain.toString();
        EXPECT_EQ(typed.getValue(), value);
    }
}
