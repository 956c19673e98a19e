/*
 * Checks the conversion of case by numeric code, the splitting of text into tokens, and the
 * classes of single UTF-16 units. These are plain functions without shared state, so the cases are
 * independent.
 */
#include "text/Words.h"

#include <gtest/gtest.h>

#include "support/PrintText.h"
#include "text/Characters.h"

TEST(Words, ConvertCaseByCode) {
    const CString text(u"(nORTH 12TH street ß");
    EXPECT_EQ(convertCase(text, 2450), u"(NORTH 12TH STREET ß");
    EXPECT_EQ(convertCase(text, 2451), u"(north 12th street ß");
    // A word may begin with a digit, so 12TH becomes 12th and not 12Th, while an opening
    // parenthesis doesn't count as the first letter.
    EXPECT_EQ(convertCase(text, 2452), u"(North 12th Street ß");
    for (const std::uint32_t code : {0u, 2449u, 7u}) EXPECT_EQ(convertCase(text, code), text);
    EXPECT_EQ(convertCase(CString(), 2452), u"");
}

TEST(Words, TokensAreNeverEmpty) {
    using Tokens = std::vector<std::u16string_view>;
    EXPECT_EQ(tokensOf(u"(1.5, -2, 0)", u" (),"), (Tokens{u"1.5", u"-2", u"0"}));
    EXPECT_EQ(tokensOf(u" ,, ", u" ,"), Tokens());
    // Without separators the whole text is one token.
    EXPECT_EQ(tokensOf(u"a b", u""), (Tokens{u"a b"}));
}

TEST(Characters, HaveTheirUnicodeClasses) {
    EXPECT_TRUE(isLetter(u'Ä') && isLetter(u'z') && isLetter(u'中'));
    EXPECT_FALSE(isLetter(u'@') || isLetter(u'1') || isLetter(0xD83D));
    EXPECT_TRUE(isLetterOrDigit(u'1'));
    EXPECT_FALSE(isLetterOrDigit(u'\u0663'));  // a digit in another script
    EXPECT_TRUE(isWhiteSpace(u'\t') && isWhiteSpace(u'\u3000'));
    // An empty text passes, so callers that need a number must test for emptiness themselves.
    EXPECT_TRUE(isAllDigits(u"") && isAllDigits(u"019"));
    EXPECT_FALSE(isAllDigits(u"-1"));
    EXPECT_EQ(toUpper(u'ÿ'), u'Ÿ');
    EXPECT_EQ(toLower(u'Σ'), u'σ');
}
