/*
 * Pins down the behaviour of CString: sharing of buffers, limits of indexes, comparison, searching
 * and editing. Copies share a buffer until one of them is changed, so many tests keep a second
 * string and check that it stays as it was. Lengths and positions count UTF-16 code units. Methods
 * that take parts of a string limit bad positions to the text, while access to a single character
 * throws.
 */
#include "text/CString.h"

#include <gtest/gtest.h>

#include <cstring>
#include <map>

#include "support/PrintText.h"
#include "text/CException.h"

TEST(CString, CopiesShareOneBufferUntilOneChanges) {
    CString a(u"North");
    CString b = a;
    // Compares addresses, to show that the copy didn't duplicate the text. SetAt then has to give
    // `b` its own buffer before it writes.
    EXPECT_TRUE(a.GetString() == b.GetString());
    b.SetAt(0, u'n');
    EXPECT_EQ(a, u"North");
    EXPECT_EQ(b, u"north");
    EXPECT_EQ(a.GetAllocLength(), 5);
}

TEST(CString, IsEmptyInZeroFilledMemory) {
    // Memory filled with zeros must already be a valid empty string without a constructor call, so
    // an empty string has to be stored as zero bits.
    alignas(CString) char memory[sizeof(CString)] = {};
    static_assert(sizeof(CString) == 8);
    auto& text = reinterpret_cast<CString&>(memory);
    EXPECT_TRUE(text.IsEmpty());
    EXPECT_EQ(text.GetAllocLength(), 0);
    EXPECT_EQ(text.GetString()[0], 0);
    text += u"a";
    // No destructor runs for this string, so assigning an empty one is what releases the buffer.
    // The bytes must all be zero again afterwards.
    text = {};
    EXPECT_EQ(std::memcmp(memory, std::string(8, '\0').data(), 8), 0);
}

TEST(CString, KeepsNullsAndLoneSurrogates) {
    // Holds a null in the middle, a valid surrogate pair, and two high surrogates in a row (0xD800
    // and 0xDBFF) that form no pair. The length must come from the object and not from a search
    // for a null.
    const std::u16string odd = {u'a', 0, 0xD83D, 0xDE00, 0xD800, 0xDC00 - 1, u'z'};
    const CString text(odd);
    EXPECT_EQ(text.GetLength(), 7);
    EXPECT_EQ(std::u16string(text.View()), odd);
    EXPECT_EQ(std::u16string(text), odd);
}

TEST(CString, TreatsNullPointersAsEmptyStrings) {
    const char16_t* null = nullptr;
    CString text(null);
    text += null;
    text = null;
    EXPECT_TRUE(text == null);
    EXPECT_EQ(text.Compare(null), 0);
    // Null is treated like an empty text, which is found at the start.
    EXPECT_EQ(text.Find(null), 0);
    EXPECT_EQ(CString(nullptr), text);
}

TEST(CString, ChecksIndexes) {
    CString text(u"ab");
    EXPECT_EQ(text[1], u'b');
    // Reading at the length gives the closing null. Writing there is refused below, since the
    // string would lose its end.
    EXPECT_EQ(text[2], 0);
    EXPECT_THROW(text[3], CInvalidArgException);
    EXPECT_THROW(text.GetAt(-1), CInvalidArgException);
    EXPECT_THROW(text.SetAt(2, u'c'), CInvalidArgException);
}

TEST(CString, ReturnsAnUnsharedBufferAndCutsItAtTheFirstNull) {
    CString text(u"abc"), copy = text;
    // GetBuffer counts characters but memcpy counts bytes: four letters and the null take 10
    // bytes.
    std::memcpy(text.GetBuffer(10), u"wxyz", 10);
    text.ReleaseBuffer();
    EXPECT_EQ(text, u"wxyz");
    EXPECT_EQ(copy, u"abc");
    text.GetBuffer(3);
    // With a length given, the text is cut there and no null is searched for.
    text.ReleaseBuffer(2);
    EXPECT_EQ(text, u"wx");
}

TEST(CString, IsComparedByCodeUnits) {
    EXPECT_LT(CString(u"Zebra"), CString(u"apple"));
    EXPECT_LT(CString(u"abcdefgh"), CString(u"abcdefgi"));
    EXPECT_GT(CString(u"abcdefgh1"), CString(u"abcdefgh"));
    // The third code unit decides, although the fourth would order the strings the other way
    // round. Comparing several units at once as one little-endian number would get this wrong.
    EXPECT_LT(CString(u"ab\u0100d"), CString(u"ab\u0201c"));
    EXPECT_LT(CString(u"\xD83D\xDE00"), CString(u"\uFB01"));  // compares code units, not code points
    EXPECT_EQ(CString(u"STRASSE Ä").CompareNoCase(u"strasse ä"), 0);
    // Each character is compared with one character, so "ß" never equals two letters.
    EXPECT_NE(CString(u"ß").CompareNoCase(u"ss"), 0);
    EXPECT_LT(CString(u"_a").CompareNoCase(u"A"), 0);  // "_" sorts between upper-case and lower-case letters
}

TEST(CString, FindsTextAndCharacters) {
    const CString path(u"C:\\Jobs\\Jobs\\a.dwg");
    EXPECT_EQ(path.Find(u"Jobs"), 3);
    EXPECT_EQ(path.Find(u"Jobs", 4), 8);
    EXPECT_EQ(path.Find(CString()), 0);
    EXPECT_EQ(path.Find(u"", 4), 4);
    // An empty text is found at any start within the string, but not beyond its end.
    EXPECT_EQ(path.Find(u"", 99), -1);
    EXPECT_EQ(path.Find(u'x'), -1);
    EXPECT_EQ(path.ReverseFind(u'\\'), 12);
    // Gives the first position in the string, not the first character of the set: ":" at 1 comes
    // before "." at 14.
    EXPECT_EQ(path.FindOneOf(u".:"), 1);
}

TEST(CString, LimitsPartsToItsLength) {
    const CString text(u"abcde");
    EXPECT_EQ(text.Left(2), u"ab");
    EXPECT_EQ(text.Left(-1), u"");
    EXPECT_EQ(text.Right(9), text);
    EXPECT_EQ(text.Mid(1, 3), u"bcd");
    // Start plus count exceeds the range of int, so the count must be limited without adding the
    // two first.
    EXPECT_EQ(text.Mid(4, 2147483647), u"e");
    // A negative start becomes 0 and the count stays 2. It is not shortened by the part before the
    // string.
    EXPECT_EQ(text.Mid(-3, 2), u"ab");
    EXPECT_EQ(text.Mid(7), u"");
}

TEST(CString, InsertsDeletesAndReplacesText) {
    CString text(u"abc");
    EXPECT_EQ(text.Insert(1, u"--"), 5);
    EXPECT_EQ(text.Insert(99, u'!'), 6);
    EXPECT_EQ(text, u"a--bc!");
    EXPECT_EQ(text.Delete(1, 2), 4);
    EXPECT_EQ(text.Delete(3, 99), 3);
    EXPECT_EQ(text.Replace(u"", u"x"), 0);
    EXPECT_EQ(text.Replace(u"b", u"bb"), 1);
    // "abbc" becomes "a" + "abbc" + "c". The new text must be read completely before the string is
    // changed.
    EXPECT_EQ(text.Replace(u"bb", text), 1);  // the new text is the string itself
    EXPECT_EQ(text, u"aabbcc");
    EXPECT_EQ(text.Remove(u'b'), 2);
    EXPECT_EQ(text.Replace(u"aacc", u""), 1);
    // A string that becomes empty gives up its buffer.
    EXPECT_EQ(text.GetAllocLength(), 0);

    text = u"12";
    // The string is appended to itself, so growing the buffer must not lose the source. Two
    // characters doubled three times make 16.
    for (int i = 0; i < 3; ++i) text += text;
    EXPECT_EQ(text, u"1212121212121212");
}

TEST(CString, TrimsWhiteSpaceAndOtherCharacters) {
    // The no-break space U+00A0 counts as white space, and the blank inside the text stays.
    EXPECT_EQ(CString(u" \t\u00A0a b\r\n").Trim(), u"a b");
    EXPECT_EQ(CString(u"{{id}}").Trim(u"{}"), u"id");
    EXPECT_EQ(CString(u"  ").Trim(), u"");
    EXPECT_EQ(CString(u"0.500").TrimRight(u'0'), u"0.5");
}

TEST(CString, ChangesCaseWithoutChangingItsLength) {
    const CString text(u"Größe \xD83D\xDE00 i");
    // "ß" stays as it is, because its upper-case form "SS" would be longer. The method changes the
    // string itself, so it is called on a copy.
    EXPECT_EQ(CString(text).MakeUpper(), u"GRÖßE \xD83D\xDE00 I");
    EXPECT_EQ(CString(u"ΑΒΓ X").MakeLower(), u"αβγ x");
    EXPECT_EQ(text, u"Größe \xD83D\xDE00 i");
}
