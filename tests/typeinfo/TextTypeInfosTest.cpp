/*
 * Checks the type infos for texts: which lengths and characters they accept, how they read and
 * show values, and which extra data their duplicates keep. The fixture adds a helper that builds
 * text values of a chosen kind. The tests pass these to validateValue and parseValue, which report
 * refusals through a message, and to the format functions, which take either an object or an
 * explicit format. Special types such as passwords, hatch patterns and attribute vectors show
 * something other than the stored value.
 */
#include "typeinfo/TextTypeInfos.h"

#include "typeinfo/TypeInfoTest.h"

using A = VyreAttribute;

class TextTypeInfosTest : public TypeInfoTest {
protected:
    static constexpr char16_t noTyping = VyreAttributeTypeInfo::noTyping;

    // Hides the function of the same name in TypeInfoTest.h. This one registers the id through
    // named() and can also build kinds other than kSTRING.
    static A text(const CString& value, std::uint32_t kind = A::kSTRING) {
        A attribute(named(kind));
        attribute.setString(value);
        return attribute;
    }
};

TEST_F(TextTypeInfosTest, CheckLengthsAndCharacters) {
    VyreAttributeTypeInfoString any, letters(kOnlyLetters), digits(kOnlyDigits), both(kOnlyLettersAndDigits);
    VyreAttributeTypeInfoString shortOne;
    // Both ends of the range are allowed: 2 and 3 characters pass, 1 and 4 are refused.
    shortOne.setLengthRange(2, 3);
    const VyreAttributeTypeInfoStationFormatted station;
    const VyreAttributeTypeInfoObjectNameString name;
    const CString noName = u"Value can't contain these characters: <>/\\\":;=|,*?`";
    const struct {
        const VyreAttributeTypeInfo& info;
        // The bad text breaks the one rule that the message names. The good text often lies on the
        // edge of what is allowed, such as 128 characters for a name.
        CString good, bad, message;
    } cases[] = {
        {any, u"", CString(u'a', 4097), u"Value must have 0 to 4096 characters."},
        {letters, u"Öl", u"a1", u"Use only letters."},
        {digits, u"42", u"42a", u"Use only digits."},
        {both, u"a1", u"a 1", u"Use only letters and digits."},
        {station, u"1+00", u"1 00", u"Blanks aren't allowed."},
        {shortOne, u"abc", u"a", u"Value must have 2 to 3 characters."},
        {name, CString(u'a', 128), u"a|b", noName},
        {name, u"a", u"", u"Value must have 1 to 128 characters."},
    };
    for (const auto& [info, good, bad, expected] : cases) {
        CString message;
        // The good text goes to a duplicate, which must have taken over the limits, such as the
        // range of shortOne. The bad text goes to the original.
        EXPECT_TRUE(info.duplicate()->validateValue(text(good), object, &message, noTyping)) << utf8Of(good);
        EXPECT_FALSE(info.validateValue(text(bad), object, &message, noTyping)) << utf8Of(bad);
        EXPECT_EQ(message, expected);
    }

    A value = text(u"old");
    CString message;
    // When a name is typed, a wrong length gets the same message as a forbidden character.
    // validateValue, in the table above, has a message of its own for the length.
    for (const CString& bad : {CString(), CString(u'a', 129), CString(u"a?")}) {
        EXPECT_FALSE(name.parseValue(bad, value, object, &message));
        EXPECT_EQ(message, noName);
    }
    EXPECT_FALSE(shortOne.parseValue(u"abcd", value, object, &message));
    // None of the four refused texts has replaced the old value.
    EXPECT_TRUE(value == text(u"old"));
    EXPECT_FALSE(any.validateValue(number(1), object, &message, noTyping));
    // The name in the message is empty because number() doesn't register one for its id.
    EXPECT_EQ(message, u"Error: attempting to validate non-'kSTRING' or non-'kATOM' attribute type for attribute ''");
}

TEST_F(TextTypeInfosTest, ReadAndShowTextsAndAtoms) {
    const VyreAttributeTypeInfoString info;
    VyreFormatInfo upper;
    upper.setCaseCode(caseUpper);
    for (const std::uint32_t kind : {A::kSTRING, A::kMTEXTWITHPROPERTIES, A::kATOM}) {
        A value(kind);
        EXPECT_TRUE(info.parseValue(u"Quite new", value, object, nullptr));
        // The settings of the object leave the case as typed, while the explicit format below
        // turns it into capitals.
        EXPECT_EQ(info.formatValueForObject(value, object), u"Quite new");
        EXPECT_EQ(info.formatValue(value, upper, &drawing), u"QUITE NEW");
    }
    A real = number(1);
    EXPECT_FALSE(info.parseValue(u"a", real, object, nullptr));
    EXPECT_EQ(info.formatValueForObject(real, object), u"");
    EXPECT_EQ(info.getFormatSettings(object).get_first(), 2449u);

    const A braces = text(u"{a}", A::kMTEXTWITHPROPERTIES);
    // Braces group text in multiline text, so a plain text info puts a backslash before them. The
    // info for multiline text passes them through as formatting.
    EXPECT_EQ(info.formatValueText(braces, VyreFormatInfo(), &drawing), u"\\{a\\}");
    EXPECT_EQ(VyreAttributeTypeInfoMTextString().formatValueText(braces, VyreFormatInfo(), &drawing), u"{a}");
    // The path has single backslashes. Each is doubled and each brace gets one, so the backslash
    // before {1} turns into three in a row.
    const A path = text(u"C:\\ProgramData\\{1}.xml");
    for (const CString& shown :
         {VyreAttributeTypeInfoFileName().formatValueText(path, VyreFormatInfo(), &drawing),
          VyreAttributeTypeInfoDesignStandardFile().formatValueText(path, VyreFormatInfo(), &drawing)})
        EXPECT_EQ(shown, u"C:\\\\ProgramData\\\\\\{1\\}.xml");
}

TEST_F(TextTypeInfosTest, ShowPasswordsHatchPatternsAndVectorsInSpecialForms) {
    const VyreAttributeTypeInfoPasswordString password;
    // Ten asterisks are shown whatever the length, so an empty password looks like any other. The
    // drawing may be null here.
    for (const CString& secret : {CString(), CString(u"secret")}) {
        EXPECT_EQ(password.formatValueForObject(text(secret), object), u"**********");
        EXPECT_EQ(password.formatValue(text(secret), VyreFormatInfo(), nullptr), u"**********");
    }

    VyreAttributeTypeInfoHatchPattern hatch;
    CString stored;
    // The second triple is written first and in reverse order, as 3;2;1, then the first triple
    // with eight decimals. The name comes last, so a semicolon inside it, as in EARTH;2, can still
    // be told from the separators.
    hatch.formatPatternText({u"EARTH;2", {1, 0.5, 0}, {1, 2, 3}}, stored);
    EXPECT_EQ(stored, u"3;2;1;1.00000000;0.50000000;0.00000000;EARTH;2");
    EXPECT_EQ(hatch.formatValueForObject(text(stored), object), u"EARTH;2");
    // A text that isn't in the stored form is shown unchanged.
    EXPECT_EQ(hatch.formatValueForObject(text(u"ANSI31"), object), u"ANSI31");
    A value = text(u"");
    // Typing is refused even for a name that can be shown.
    EXPECT_FALSE(hatch.parseValue(u"ANSI31", value, object, nullptr));

    const VyreAttributeTypeInfoAttributeVector vector;
    // The attribute holds a pointer to its vector, which is filled in place. The elements may be
    // of different kinds and are each shown in their own way, joined by a comma and a blank.
    A several(A::kATTRIBUTEVECTOR);
    *several.value<std::vector<A>*>() = {text(u"a"), valueOf<std::int32_t>(A::kINT, 5), text(u"c")};
    EXPECT_EQ(vector.formatValueForObject(several, object), u"a, 5, c");
    EXPECT_EQ(vector.formatValue(several, VyreFormatInfo(), &drawing), u"a, 5, c");
    // Validation refuses even a vector of the right kind.
    EXPECT_FALSE(vector.validateValue(several, object, nullptr, noTyping));
}

TEST_F(TextTypeInfosTest, StoreTheDataOfTheirEditors) {
    VyreAttributeTypeInfoNameTemplateString info;
    info.setTemplateWord(7);
    EXPECT_EQ(dynamic_cast<VyreAttributeTypeInfoNameTemplateString&>(*info.duplicate()).templateWord(), 7u);
    // Only duplicate() keeps the template word. A copy made with the constructor starts at 0
    // again.
    EXPECT_EQ(VyreAttributeTypeInfoNameTemplateString(info).templateWord(), 0u);

    VyreAttributeTypeInfoMTextString multiline;
    EXPECT_EQ(multiline.getTextProperty3(), 256);
    multiline.setTextProperty12(3);
    EXPECT_EQ(dynamic_cast<VyreAttributeTypeInfoMTextString&>(*multiline.duplicate()).getTextProperty12(), 3);
}

TEST_F(TextTypeInfosTest, NewStylesHaveADefaultName) {
    constexpr std::uint32_t id = A::kSTRING | 0x1060;
    EXPECT_EQ(VyreAtom(id).name(false), CString(u"GeneralNewDefaultName"));
    const VyreAttributeTypeInfo* const info = A::lookupTypeInfo(id, nullptr);
    // Stops the test if there is no type info, because the next lines dereference the pointer.
    ASSERT_TRUE(info);
    EXPECT_EQ(info->getDescription(), u"Name that a new style gets");
    EXPECT_TRUE(info->isHidden() && info->isReadOnly(id, object));
    A name(id);
    EXPECT_FALSE(info->validateValue(name, object, nullptr, noTyping));
}
