/*
 * Checks the codes in texts, such as <[34541569(2098|2387)]>, that stand for the value of an
 * attribute and may list format codes in parentheses. A code is parsed into a field, which can be
 * written again with numbers, local names or global names, and resolveFieldText replaces codes by
 * the values of a bin. Further tests cover codes inside formatted text, codes from older drawings
 * and the numbers that files use for user-defined attributes. The fixture registers the names,
 * sets the default units and collects the messages of the command line, so a test can also check
 * what was reported.
 */
#include "attributes/fields/PropertyFieldText.h"

#include <numbers>

#include "attributes/GeneralAttributes.h"
#include "attributes/ObjectReferenceText.h"
#include "attributes/fields/FeatureLayerName.h"
#include "attributes/fields/VyreDbAttributeBucket.h"
#include "attributes/fields/VyrePropertyFieldFilter.h"
#include "editor/CommandLine.h"
#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "framework/KivSettings.h"
#include "machine/Machine.h"
#include "machine/Registry.h"
#include "references/VyreDbUsedPropertySetPathHost.h"
#include "typeinfo/AngleTypeInfos.h"
#include "typeinfo/DistanceTypeInfos.h"
#include "typeinfo/TypeInfoRegistry.h"
#include "typeinfo/TypeInfoTest.h"
#include "typeinfo/VyreAttributeTypeInfoUnimplemented.h"

using A = VyreAttribute;
using Field = VyrePropertyField;
using Names = VyrePropertyFieldLocalRLMap;

namespace {

// The codes below contain these ids as decimal numbers: length is 34541569, area 34541570, note
// 68096003 and bend 34541572.
constexpr std::uint32_t length = 0x020F1001, area = 0x020F1002, note = 0x040F1003, bend = 0x020F1004;
constexpr std::uint32_t metre = 2098, twoDecimals = 2387;
const CString guid = u"00112233445566778899aabbccddeeff";

// Names and type info are registered once for the suite, while units, property set paths and
// reports are set up for each test. length and bend get type info and so have units.
class PropertyFieldTest : public TypeInfoTest {
protected:
    // The user's settings are read only once, by the first test that needs them.
    static void SetUpTestSuite() {
        Machine::current()
            .registry.createKey(HKEY_CURRENT_USER, KivSettings::keyOf(u"VyrePropertyField"))
            .setNumber(u"DisplayIncorrectFormatWarning", 1);
        VyreAtom(length).registerName(u"test.length", u"Length", true);
        VyreAtom(area).registerName(u"test.area", u"Area", true);
        VyreAtom(note).registerName(u"test.note", u"Note", true);
        registerAttributeTypeInfo(length, std::make_unique<VyreAttributeTypeInfoDistance>());
        VyreAtom(bend).registerName(u"test.bend", u"Bend", true);
        registerAttributeTypeInfo(bend, std::make_unique<VyreAttributeTypeInfoAngle>());
    }
    PropertyFieldTest() {
        // These are the defaults for codes that name no unit or precision: metres and grads, both
        // with two decimals.
        useFormat(kDistanceSettings, kMetre, 2);
        useFormat(kAngleSettings, kGrad, 2);
        const SmartObject<VyreDbUsedPropertySetPathHost> paths(VyreDbUsedPropertySetPathHost::getHostId(&drawing, true),
                                                               OxDb::kForWrite);
        // The order matters: a path is stored in codes by its number, counted from 1, so
        // Roads:Owner is 3 in the tests below.
        for (const char16_t* path : {u"Roads:Name", u"Roads:Width", u"Roads:Owner"}) paths->insertPath(path);
        // The list is static and still holds what the test before reported. It is cleared last, so
        // messages from the setup above don't count either.
        reports.clear();
    }
    ~PropertyFieldTest() override { setCommandLineSink(formerSink_); }

    static Field parsed(const CString& code, std::uint32_t flags, const Names* names = nullptr) {
        Field field;
        field.parse(code, 0, code.GetLength(), flags, names);
        return field;
    }

    static inline std::vector<CString> reports;
    const std::uint32_t userWidth = VyreAtom::findOrCreate(guid + u"Width", A::kDOUBLE).id(),
                        userDepth = VyreAtom::findOrCreate(guid + u"Depth (m)", A::kDOUBLE).id();

private:
    // This initialiser runs before the body of the constructor, so the sink is already in place
    // there. The former sink is kept for the destructor, because the sink is shared by the whole
    // process.
    const CommandLineSink formerSink_ = setCommandLineSink([](const CString& text) { reports.push_back(text); });
};

// Returns the numbers 1 to 3 in turn, and then starts again.
struct RoundCounter : VyreAttributeBucket {
    bool getAttribute(VyreAttribute& value, const VyreAttributeTableKey& = vyreDefaultAttributeKey) const override {
        // The key is ignored, so the code of any attribute yields the counter. next is 0, 1, 2, 3
        // in turn, which gives 1, 2, 3 and 1 again.
        value.setString(CString(static_cast<char16_t>(u'1' + next++ % 3)));
        return true;
    }
    mutable int next = 0;
};

// A bin with a property set.
struct OwnedRoad : VyreAttributeBucket {
    bool getPropertySetValue(const CString& name, VyreAttribute& value) const override {
        // The id has to be that of a text before setString is called, because setString refuses
        // other kinds. The value is set for any name, and the result alone tells whether the
        // property exists.
        value.changeAttrIdTo(A::kSTRING);
        value.setString(u"Smith");
        return name == u"Roads:Owner";
    }
};

}  // namespace

TEST_F(PropertyFieldTest, CodesAreWrittenAndReadInEachForm) {
    constexpr std::uint32_t named = Field::kNames | Field::kOwnDisplayMode;
    const KivULongList format = {metre, twoDecimals};
    // All forms must lead back to the same id and formats: 2098 is Um or hexadecimal 832, and 2387
    // is P2 or 953. A user-defined attribute is written with its GUID and name even where numbers
    // are asked for, because its id can differ from one process to the next.
    for (const auto& [id, flags, code] :
         {std::tuple{length, std::uint32_t{Field::kNumbers}, CString(u"<[34541569(2098|2387)]>")},
          {length, named | Field::kLocalNames, u"<[Length(Um|P2)]>"},
          {length, named | Field::kGlobalNames, u"<[test.length(Um|P2)]>"},
          {length, named | Field::kHexadecimal, u"<[020f1001(00000832|00000953)]>"},
          {length, named | Field::kDecimal, u"<[34541569(2098|2387)]>"},
          {userWidth, std::uint32_t{Field::kNumbers}, u"<[" + guid + u"Width(2098|2387)]>"},
          {userDepth, std::uint32_t{Field::kNumbers}, u"<[" + guid + u"Depth (m)(2098|2387)]>"}}) {
        EXPECT_EQ(Field::makeFieldCode(id, format, flags), code);
        const Field read = parsed(code, flags);
        EXPECT_TRUE(read.isValid() && !read.needsRewrite()) << utf8Of(code);
        EXPECT_EQ(read.id(), id) << utf8Of(code);
        EXPECT_TRUE(read.formatCodes() == format) << utf8Of(code);
    }
    // Without formats the code ends in (m), which belongs to the name and must not be read as a
    // list of formats.
    EXPECT_EQ(parsed(Field::makeFieldCode(userDepth, {}, Field::kNumbers), Field::kNumbers).id(), userDepth);
    const CString whole = u"<[34541569(2098|2387|2609|2657|2803|2817)]>";
    CString code;
    EXPECT_EQ(VyreFormatInfo::makeFieldCodeForObject(code, length, object, false), whole);
    EXPECT_EQ(VyreFormatInfo::makeFieldCodeForDrawing(code, length, &drawing, false), whole);
    // Without a drawing the result is empty; the code left in the variable by the line before must
    // not remain.
    EXPECT_EQ(VyreFormatInfo::makeFieldCodeForDrawing(code, length, nullptr, false), u"");
}

TEST_F(PropertyFieldTest, BadCodesAreInvalidOrRepaired) {
    struct Case {
        CString code;
        std::uint32_t flags;
        bool isValid;
        std::uint32_t id;
    };
    constexpr std::uint32_t globalNames = Field::kNames | Field::kOwnDisplayMode | Field::kGlobalNames;
    // A list of formats that is cut short makes the code invalid, though the id may have been read
    // by then. An unknown format such as 99999 doesn't. 5000000000 is more than 32 bits can hold.
    // Entity Length is a name known without registration here: it is found with no flags and, in
    // any case of letters, with global names, but not with local names alone.
    for (const auto& [code, flags, isValid, id] : {Case{u"<[]>", 0, false, 0},
                                                   {u"<[(2098)]>", 0, false, 0},
                                                   {u"<[34541570)(]>", 0, false, 0},
                                                   {u"<[34541570(2098|)]>", 0, false, area},
                                                   {u"<[34541570(99999)]>", 0, true, area},
                                                   {u"<[34541570(P2)]>", 0, true, area},
                                                   {u"<[34541570x]>", 0, false, 0},
                                                   {u"<[5000000000]>", 0, false, 0},
                                                   {u"<[test.area]>", 0, true, area},
                                                   {u"<[Entity Length]>", 0, true, 0x0200D100},
                                                   {u"<[entity length]>", globalNames, true, 0x0200D100},
                                                   {u"<[Entity Length]>", Field::kNames, false, 0}}) {
        const Field field = parsed(code, flags);
        EXPECT_EQ(field.isValid(), isValid) << utf8Of(code);
        EXPECT_EQ(field.id(), id) << utf8Of(code);
        // Valid codes that aren't in the form asked for must be rewritten, such as P2, which
        // becomes 2387. The one with 99999 is valid but stays as it is.
        EXPECT_EQ(field.needsRewrite() && isValid, isValid && code.Find(u"99999") < 0) << utf8Of(code);
    }
    EXPECT_FALSE(parsed(u"<[123456789]>", Field::kUnverified).isValid());

    // The name of an attribute may be registered after its code has been read.
    constexpr std::uint32_t registeredLater = 0x020F1005;
    // The field is parsed once, before the name exists. It is valid afterwards, so validity is
    // looked up when it is asked for and not fixed by parsing.
    const Field field = parsed(u"<[34541573(2387)]>", Field::kNumbers);
    VyreAtom(registeredLater).registerName(u"test.later", u"Later", true);
    EXPECT_TRUE(field.isValid() && field.id() == registeredLater);
}

TEST_F(PropertyFieldTest, CanReadBackTheNumbersOfBuiltInAttributes) {
    constexpr std::uint32_t shown = Field::kNames | Field::kOwnDisplayMode;
    for (const std::uint32_t flags : {+Field::kNumbers, shown | Field::kHexadecimal, shown | Field::kDecimal})
        for (const std::uint32_t id : {kGeneralColor, kGeneralName, kGeneralDescription}) {
            // The code has no formats here, so these ids must be recognised from the bare number
            // in all three forms.
            const CString code = Field::makeFieldCode(id, KivULongList(), flags);
            const Field read = parsed(code, flags);
            EXPECT_TRUE(read.isValid()) << utf8Of(code);
            EXPECT_EQ(read.id(), id);
        }
    // The name of the second attribute belongs to the first one, so the code is invalid.
    constexpr std::uint32_t otherLength = 0x010F1001;
    VyreAtom(otherLength).registerName(u"test.length", u"Length", false);
    EXPECT_FALSE(parsed(u"<[17764353]>", Field::kNumbers).isValid());
}

TEST_F(PropertyFieldTest, ReportsDontInterpretPercentSigns) {
    // The code holds placeholders of both printf and FormatMessage. If a report used it as a
    // format string, they would be replaced or read arguments that don't exist.
    parsed(u"<[%s%1!s!%n]>", 0);
    parsed(u"<[34541570(P2)]>", 0);
    parsed(u"<[34541569]>", 0);
    EXPECT_EQ(reports,
              (std::vector<CString>{
                  u"The property code <[%s%1!s!%n]> isn't valid.\n",
                  u"The property code <[34541570(P2)]> was repaired: <[34541570(2387)]>.\n",
                  u"Property 34541569 has no unit in <[Length]> (<[test.length]>): it gets that of the settings.\n",
              }));
}

TEST_F(PropertyFieldTest, GivesEachIdAUniqueNameWithinAText) {
    // Without their GUIDs this attribute and userWidth are both called Width, so a shown text has
    // to tell them apart. The third name ends in parentheses, which must stay separate from the
    // formats after it.
    const std::uint32_t otherWidth = VyreAtom::findOrCreate(u"ffeeddccbbaa99887766554433221100Width", A::kDOUBLE).id(),
                        inMetres = VyreAtom::findOrCreate(u"0123456789abcdef0123456789abcdefWidth(m)", A::kDOUBLE).id();
    const CString numbers = Field::makeFieldCode(userWidth, KivULongList(), 0) +
                            Field::makeFieldCode(otherWidth, KivULongList(), 0) +
                            Field::makeFieldCode(inMetres, {twoDecimals, metre}, 0);
    Names names;
    const CString shown = convertFieldCodes(numbers, 0, Field::kNames, &names);
    EXPECT_EQ(shown, u"<[Width_1]><[Width]><[Width(m)(P2|Um)]>");
    // The same map is needed for the way back, because Width_1 is a name that exists in this text
    // alone.
    EXPECT_EQ(convertFieldCodes(shown, Field::kNames, 0, &names), numbers);
    // The text is doubled, yet each id is returned once, and not in the order of the text.
    EXPECT_TRUE(collectFieldIds(numbers + numbers, 0, nullptr) == (KivULongList{inMetres, otherWidth, userWidth}));
}

TEST_F(PropertyFieldTest, StoresPropertiesOfSetsByTheNumberOfTheirPath) {
    // The number after PS: is that of a path, and 2450 is the format that names write as CU. Three
    // paths were inserted, so PS:4 below is invalid.
    const Field field = parsed(u"<[PS:3(2450)]>", 0);
    EXPECT_TRUE(field.isValid() && field.isPropertySet());
    EXPECT_EQ(field.name(), u"Roads:Owner");
    EXPECT_EQ(field.makeFieldCode(Field::kNames, Field::kNames, nullptr), u"<[PS:Roads:Owner(CU)]>");
    EXPECT_EQ(parsed(u"<[PS:Roads:Owner(CU)]>", Field::kNames).id(), 3u);
    EXPECT_FALSE(parsed(u"<[PS:4]>", 0).isValid());
    CString code;
    // The new code is written to the variable and the const field stays as it is. The format is
    // kept, and 12 is accepted although there is no such path in this drawing.
    EXPECT_TRUE(field.setPropertySetIndex(12, code));
    EXPECT_EQ(code, u"<[PS:12(2450)]>");
    EXPECT_FALSE(parsed(u"<[34541570]>", 0).setPropertySetIndex(12, code));
}

TEST_F(PropertyFieldTest, ReplacesCodesByTheValuesOfABin) {
    VyreAttributeBucket road(&drawing);
    road.setDouble(length, 12345);
    // The value contains the code of its own attribute. Values must not be searched for codes
    // again, or this one would never come to an end.
    road.setString(note, u"{%s} <[68096003]>");
    road.setDouble(bend, std::numbers::pi / 8);
    for (const auto& [text, shown, replaced] :
         {std::tuple{u"plain", u"plain", u"plain"},
          {u"<[34541569(2098|2387)]> = <[34541569(2103|2385)]>", u"12.35 = 12345", u"12.35 = 12345"},
          {u"<[34541569]>", u"12.35", u"12.35"},
          {u"<[34541569(2388)]>", u"12.345", u"12.345"},
          {u"<[34541569(2473)]>", u"12.35", u"12.35"},  // lengths have no minutes
          {u"<[34541572]>", u"25.00", u"25.00"},
          {u"<[34541572(2473)]>", u"22-30", u"22-30"},  // minutes of degrees, not of grads
          {u"<[ <[68096003]>", u"<[ {%s} <[68096003]>", u"<[ {%s} <[68096003]>"},
          {u"a <[34541570]> b <[nothing]>", u"a <[34541570]> b <[nothing]>", u"a ??? b <nothing>"}})
        for (const bool replace : {false, true}) {
            CString resolved = text;
            VyreAttributeBin::resolveFieldText(road, resolved, {.replaceUnresolved = replace});
            EXPECT_EQ(resolved, CString(replace ? replaced : shown));
        }
    // The settings of older drawings can contain grads together with a format that only degrees have.
    settings.setInt(kAngleSettings | VyreFormatPart::Format, 2473);
    CString grads = u"<[34541572(2387)]>";
    // The unit stays grads, so the 25 grads are written as 25-00 and not converted to 22-30 as
    // above.
    EXPECT_EQ(VyreAttributeBin::resolveFieldText(road, grads, {}), CString(u"25-00"));
    CString owner = u"<[PS:3]>";
    EXPECT_EQ(VyreAttributeBin::resolveFieldText(OwnedRoad(), owner, {}), CString(u"Smith"));
    // The braces of the value are escaped, so they show as characters and don't open a group,
    // while the colour change in the surrounding text keeps its backslash.
    CString mtext = u"\\C1;<[68096003]>";
    EXPECT_EQ(VyreAttributeBin::resolveFieldText(road, mtext, {.isMText = true}),
              CString(u"\\C1;\\{%s\\} <[68096003]>"));
}

TEST_F(PropertyFieldTest, StopsTryingNewNamesWhenTheCounterStartsAgain) {
    int asked = 0;
    // For Road the names 1 and 2 are taken and 3 is free, which makes three questions. For Way all
    // three are taken; the counter then returns to 1 and the search must stop after three more,
    // six in all. The limit of 100 ends the test if it doesn't stop.
    const auto isTaken = [&](const CString& name) { return ++asked < 100 && name != u"Road 3"; };
    EXPECT_EQ(resolveNameTemplate(RoundCounter(), u"Road <[68096003]>", isTaken), u"Road 3");
    EXPECT_EQ(resolveNameTemplate(RoundCounter(), u"Way <[68096003]>", isTaken), u"Way 1") << "all names are taken";
    EXPECT_EQ(asked, 6);
}

TEST_F(PropertyFieldTest, LimitsTheLengthOfTextWithValues) {
    VyreAttributeBucket road(&drawing);
    road.setString(note, CString(u'x', 1'000'000));
    CString text;
    // With each value replaced, the text would have a thousand million characters. Codes are
    // replaced from the end, so their positions in front stay valid, and once the limit is reached
    // the first ones remain as codes.
    for (int i = 0; i < 1000; ++i) text += u"a<[68096003]>";
    VyreAttributeBin::resolveFieldText(road, text, {});
    EXPECT_LT(text.GetLength(), 12'000'000);
    EXPECT_EQ(text.Left(26), u"a<[68096003]>a<[68096003]>") << "the first codes are not replaced";
    EXPECT_EQ(text.Right(3), u"xxx");

    // Only values are limited in length. Converting codes to another form must not leave any of them out.
    const std::uint32_t wordy = VyreAtom::findOrCreate(guid + CString(u'x', 6'000'000), A::kSTRING).id();
    CString numbers;
    numbers.Format(u"<[%u]><[%u]><[%u]>", wordy, wordy, wordy);
    const CString names = convertFieldCodes(numbers, Field::kNumbers, Field::kNames, nullptr);
    // Each code takes the name and four brackets, so the three together have 18,000,012
    // characters, more than the limit for values allows.
    EXPECT_EQ(names.GetLength(), 3 * 6'000'004);
}

TEST_F(PropertyFieldTest, MovesFormattingOutOfCodes) {
    // In the second row the font starts before the name, so it moves in front of the code; the
    // colour change inside the name moves behind it, with the closing brace. The bar in the font
    // isn't a separator of formats. In the last row \U+004e is the letter N, so the name is Note
    // and the text can stay.
    for (const auto& [edited, cleaned, id] :
         {std::tuple{u"x <[Length(Um)]> y", u"x <[Length(Um)]> y", length},
          {u"x <[{\\fArial|b0;Len\\C1;gth}(Um)]> y", u"x {\\fArial|b0;<[Length(Um)]>\\C1;} y", length},
          {u"<[\\LNote\\l]>", u"\\L<[Note]>\\l", note},
          {u"<[\\U+004eote]>", u"<[\\U+004eote]>", note}}) {
        CString text = edited;
        const auto fields = parseMTextFieldCodes(text, nullptr);
        ASSERT_EQ(fields.size(), 1u);
        EXPECT_EQ(text, cleaned);
        EXPECT_EQ(fields[0].id(), id);
        // The positions must refer to the cleaned text, because parsing changes it in place.
        EXPECT_EQ(text.Mid(fields[0].start(), fields[0].end() - fields[0].start()), fields[0].text());
    }
    // \P becomes a line break and \U+0041 the letter A. A code with wrong or too few digits is
    // kept as it is.
    EXPECT_EQ(Field::decodeFieldText(u"a\\Pb\\U+0041\\U+00zz\\U+41"), u"a\nbA\\U+00zz\\U+41");
}

TEST_F(PropertyFieldTest, FindsNamesWithBracesAndBackslashesInMultilineText) {
    // In formatted text \P would be a line break and braces would form a group. In these names
    // they are ordinary characters, so they have to survive the way to the shown form and back
    // without being moved out of the code.
    for (const CString& name : {guid + u"Pipe\\Pump", guid + u"{A}"}) {
        const std::uint32_t id = VyreAtom::findOrCreate(name, A::kDOUBLE).id();
        const CString stored = u"<[" + name + u"]>";
        EXPECT_EQ(parsed(stored, Field::kNumbers | Field::kMText).id(), id);
        Names names;
        const CString shown = convertFieldCodes(stored, Field::kNumbers | Field::kMText, Field::kNames, &names);
        CString edited = shown;
        EXPECT_EQ(parseMTextFieldCodes(edited, &names).at(0).id(), id);
        EXPECT_EQ(edited, shown);
        EXPECT_EQ(reports, std::vector<CString>());
    }
}

TEST_F(PropertyFieldTest, UpdatesCodesFromOlderDrawings) {
    constexpr std::uint32_t runTimeId = 0x82777777;
    // The number 2188867447 in the codes below is this id. The drawing now knows that it stands
    // for userWidth.
    VyreDatabaseDataVyreBase::addIdRemapFor(&drawing, runTimeId, userWidth);
    const CString width = u"<[" + guid + u"Width]>";
    struct Case {
        int version;
        CString text, upgraded;
    };
    // The change from 34111488 to 36208640 applies up to version 353 and not from 354 on. Global
    // names become numbers, numbers of user-defined attributes become GUID and name, and formats
    // are kept. An empty code can't be read and stays.
    for (const auto& [version, text, upgraded] : {Case{354, u"<[34111488]>", u"<[34111488]>"},
                                                  {353, u"<[34111488]>", u"<[36208640]>"},
                                                  {353, u"<[test.area(2387)]> <[]>", u"<[34541570(2387)]> <[]>"},
                                                  {353, u"<[34111488(2387)]>", u"<[36208640(2387)]>"},
                                                  {353, u"<[2188867447]>", width},
                                                  {353, u"<[2188867447(2387)]>", u"<[" + guid + u"Width(2387)]>"},
                                                  {1214, u"<[34541569]>", u"<[34541569]>"}}) {
        CString read = text;
        // The result must be true exactly when the text was changed.
        EXPECT_EQ(Field::upgradeFieldCodes(version, &drawing, object, note, read, true, false), text != upgraded);
        EXPECT_EQ(read, upgraded) << version;
    }
}

// Records of missing modules are saved with the numbers that were read, and refer to user-defined attributes by these
// numbers. So the file must keep using them.
TEST_F(PropertyFieldTest, FilesKeepTheirNumbersForUserDefinedAttributes) {
    constexpr std::uint32_t label = A::kMTEXTWITHPROPERTIES | 0xF1004;
    const std::uint32_t userHeight = VyreAtom::findOrCreate(guid + u"Height", A::kDOUBLE).id();
    // The id that the width has here was the id of the height in the process that wrote the file.
    const std::uint32_t heightInFile = userWidth;
    // From here on the same number has two meanings: in this process it is the width, in the file
    // the height. Mixing them up would swap the two values without any error.
    VyreDatabaseDataVyreBase::addIdRemapFor(&drawing, heightInFile, userHeight);
    const auto codeOf = [](std::uint32_t id) {
        CString code;
        code.Format(u"<[%u]>", id);
        return code;
    };

    VyreAttributeBucket road(&drawing);
    road.setDouble(userHeight, 1), road.setDouble(userWidth, 2);
    road.setString(label, codeOf(userWidth));
    DwgRecord record;
    // The second round shows that saving doesn't alter the mapping: the same numbers must be
    // written again.
    for (int again = 0; again < 2; ++again) {
        record.clear();
        DwgRecorder writer(record, OxDbDwgFiler::kFileFiler, &drawing);
        ASSERT_EQ(road.dwgOut(&writer, 1214), Quarn::eOk);
        const auto fields = record.values();
        // The number occurs once, for the height. The width must therefore be filed with another
        // one, although this is its own id in the process.
        EXPECT_EQ(std::ranges::count(fields, DwgValue(heightInFile)), 1);
        EXPECT_EQ(std::ranges::count(fields, DwgValue(userHeight)), 0);
    }

    // In the next process, such a record is read before the one with the attribute's name.
    OxDbDatabase next;
    CString old = codeOf(heightInFile);
    const auto idOfOld = [&] { return parseFieldCodes(old, Field::kNumbers, {&next})[0].id(); };
    // The new database has no mapping yet, so the code can neither be upgraded nor be resolved to
    // an id. It must not be taken for the width, whose id it is in this process.
    EXPECT_FALSE(Field::upgradeFieldCodes(1214, &next, {}, label, old, true, false));
    EXPECT_EQ(idOfOld(), 0u);
    DwgPlayer reader(record, OxDbDwgFiler::kFileFiler, &next);
    VyreAttributeBucket read(&next);
    ASSERT_EQ(read.dwgIn(&reader, 1214), Quarn::eOk);
    EXPECT_TRUE(read.getDouble(userHeight) == 1 && read.getDouble(userWidth) == 2);
    // Reading the bucket has brought in the mapping, so the unchanged text now leads to the
    // height.
    EXPECT_EQ(idOfOld(), userHeight);
    EXPECT_EQ(read.getString(label), u"<[" + guid + u"Width]>");
    EXPECT_TRUE(Field::upgradeFieldCodes(1214, &next, {}, label, old, true, false));
    EXPECT_EQ(old, u"<[" + guid + u"Height]>");
}

TEST_F(PropertyFieldTest, UpdatesTheCodesInABucketWhenItIsReadFromAFile) {
    constexpr std::uint32_t label = A::kMTEXTWITHPROPERTIES | 0xF1004;
    auto* const bucket = new VyreDbAttributeBucket;
    // Both attributes get the same code, but only the label has the kind that may contain codes.
    for (const std::uint32_t id : {label, note}) bucket->bucket().setString(id, u"<[test.area]>");
    const OxDbObjectId id = add(bucket);
    const auto again = savedAndRead();
    const SmartObject<VyreDbAttributeBucket> read(in(*again, id));
    EXPECT_EQ(read->bucket().getString(label), CString(u"<[34541570]>"));
    EXPECT_EQ(read->bucket().getString(note), CString(u"<[test.area]>")) << "this attribute can't contain codes";
}

TEST_F(PropertyFieldTest, CollectsTheValuesForCodesAsASet) {
    VyreAttributeSet values = {valueOf<double>(length, 1), valueOf<double>(area, 2)};
    VyrePropertyFieldFilter bucket(values);
    VyreAttributeSet again;
    bucket.getAttributes(again);
    EXPECT_EQ(again, values);
    values.erase(values.begin());
    // The new set replaces the old one. If it were merged, there would still be two attributes.
    bucket.setAttributes(values);
    EXPECT_EQ(bucket.numAttributes(), 1u);
}

TEST_F(PropertyFieldTest, ComposesSymbolNames) {
    // The star in the affix is replaced by the third text, so -* and Main give Road-Main, and the
    // percent sign is copied as it is. Placement 0 adds no affix. In the last row the star stands
    // for itself and is then removed, and the blank left at the end goes too.
    for (const auto& [placement, affix, star, removed, expected] :
         {std::tuple{0, u"-*", u"Main", u"", u"Road"},
          {kAffixAfter, u"-*%s", u"Main", u"", u"Road-Main%s"},
          {kAffixBefore, u"*-", u"Main", u"", u"Main-Road"},
          {kAffixAfter, u" *", u"*", u"*", u"Road"}}) {
        CString name = u"Road";
        // The name is input and output at once, so it must be read before the result is written.
        EXPECT_EQ(composeSymbolName(name, name, placement, affix, star, removed), Quarn::eOk);
        EXPECT_EQ(name, expected);
    }
    CString name;
    // An empty name is refused although the affix would make it Main, and so is a result with a
    // character that symbol names can't contain.
    EXPECT_EQ(composeSymbolName(name, u"", kAffixAfter, u"*", u"Main", u""), Quarn::eInvalidInput);
    EXPECT_EQ(composeSymbolName(name, u"A", kAffixAfter, u"*", u"<", u""), Quarn::eInvalidInput);
}

TEST_F(PropertyFieldTest, ShowsReferencesWithTheNameOfTheirObject) {
    // The name holds a placeholder of FormatMessage, which must appear unchanged in front of the
    // reference's text.
    settings.setAtom(0x0A001003, VyreAtom::findOrCreate(u"Main %1!s!", {}));
    const VyreObjectReference reference = {object, u"Length"}, noText = {object, u""}, noObject = {{}, u"Length"};
    EXPECT_EQ(getObjectReferenceDisplayText(&reference), u"Main %1!s! (Length)");
    // A reference needs both an object and a text; if either is missing, or the pointer is null,
    // nothing is shown.
    for (const auto* const empty : {&noText, &noObject, static_cast<const VyreObjectReference*>(nullptr)})
        EXPECT_EQ(getObjectReferenceDisplayText(empty), u"");
}
