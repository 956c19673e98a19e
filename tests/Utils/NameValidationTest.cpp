#include "Utils/NameValidation.h"

#include <gtest/gtest.h>

#include "support/PrintText.h"

using Quarn::eInvalidInput;
using Quarn::eOk;

TEST(NameValidation, ReplacesInvalidCharactersButNotEscapeSequences) {
    const struct {
        const char16_t *name, *result;
    } cases[] = {
        {u"a<b>c", u"a_b_c"},        {u"a.b", u"a.b"}, {u"\\M+1A2B3|", u"\\M+1A2B3_"}, {u"\\m+1a2b3", u"\\m+1a2b3"},
        {u"\\M+1A2", u"_M+1A2"},  // an incomplete escape sequence
        {u"\\M+1A2BX", u"_M+1A2BX"}, {u"", u""},
    };
    for (const auto& c : cases) {
        CString name = c.name;
        EXPECT_EQ(replaceInvalidNameChars(name, getInvalidNameCharacters()), eOk);
        EXPECT_EQ(name, CString(c.result));
    }
    CString name = u"a|b.";
    replaceInvalidNameChars(name, nullptr);
    EXPECT_EQ(name, u"a|b.");
    replaceInvalidNameChars(name, u".b");
    EXPECT_EQ(name, u"a|_.");
}

TEST(NameValidation, LetsTheHostCheckNames) {
    EXPECT_EQ(getInvalidNameCharacters().size(), 13u);
    EXPECT_EQ(isValidNameCharacter(u'`'), eInvalidInput);
    EXPECT_EQ(isCharInString(u'.', u"."), eOk);
    EXPECT_EQ(validateObjectName(u"Pipe *"), eInvalidInput);
    EXPECT_EQ(validateObjectName(u"Pipe *", u"*"), eOk);
    EXPECT_EQ(validateObjectName(u"*", u"*"), eInvalidInput);  // the remaining name is empty
    EXPECT_EQ(validateObjectName(nullptr), eInvalidInput);
    EXPECT_TRUE(isValidObjectName(CString(u'a', 128)));
    for (const CString& bad : {CString(), CString(u'a', 129), CString(u"a|b")}) EXPECT_FALSE(isValidObjectName(bad));
}

TEST(NameValidation, ConvertsLayerModifiersToNamesAndBack) {
    std::uint32_t modifier = 7;
    CString name;
    EXPECT_EQ(getLayerModifierName(2, name), eOk);
    EXPECT_EQ(findLayerModifierByName(name.MakeUpper(), modifier), eOk);
    EXPECT_EQ(modifier, 2u);
    EXPECT_EQ(findLayerModifierByName(nullptr, modifier), eInvalidInput);
    EXPECT_EQ(getLayerModifierName(3, name), eInvalidInput);
}
