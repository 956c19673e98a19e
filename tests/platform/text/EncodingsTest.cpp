/*
 * Checks the conversions between UTF-16 text and UTF-8, UTF-16 bytes or the current ANSI page, and
 * the writer of single characters. Damaged input is never refused but replaced with U+FFFD, or
 * with "?" where the page lacks a character. The ANSI page is a setting of the whole process, so a
 * test that changes it must restore page 1252, which the other tests rely on.
 */
#include "text/Encodings.h"

#include <gtest/gtest.h>

#include "support/PrintText.h"
#include "text/VtCharFormatter.h"

using namespace std::string_literals;

namespace {

// Restores page 1252 at the end of the scope.
struct WithAnsiPage {
    explicit WithAnsiPage(int number) { EXPECT_TRUE(setAnsiPage(number)); }
    ~WithAnsiPage() { setAnsiPage(1252); }
};

// Calls a writer with a buffer of 8 bytes and returns as many bytes as it reports. The types of
// the flags are deduced from both the function and the arguments, so they must match exactly.
template <class... T>
std::string formatted(int (*write)(char32_t, char*, int, T...), char32_t character, T... flags) {
    char bytes[8];
    return std::string(bytes, write(character, bytes, 8, flags...));
}

}  // namespace

TEST(Encodings, Utf16KeepsEveryCodeUnit) {
    const std::u16string odd = {u'a', 0, 0xD83D, 0xDE00, 0xDC00};
    for (const auto order : {std::endian::little, std::endian::big})
        EXPECT_EQ(textOfUtf16(utf16Of(odd, order), order), odd);
    EXPECT_EQ(utf16Of(u"a", std::endian::big), std::string("\0a", 2));
    // The third byte is half a code unit and becomes U+FFFD.
    EXPECT_EQ(textOfUtf16(std::string_view("a\0b", 3)), u"a\uFFFD");
}

TEST(Encodings, Utf8ReplacesDamagedInput) {
    EXPECT_EQ(textOfUtf8(std::string_view("a\0\xC3\xA9\xF0\x9F\x98\x80", 8)), std::u16string(u"a\0é\xD83D\xDE00", 5));
    // The byte C3 needs a second byte, but "(" can't be one, so only C3 is replaced and "(" is
    // kept. The two bytes of the unfinished character at the end give a single U+FFFD.
    EXPECT_EQ(textOfUtf8("a\xC3(\xE2\x82"), u"a\uFFFD(\uFFFD");
    EXPECT_EQ(utf8Of(u"é\xD800z"), "é\uFFFDz");
}

// The size is checked before any byte is read, so the view can refer to memory that doesn't exist.
TEST(Encodings, RefuseInputTooLongForAString) {
    const std::string_view large("", std::size_t(3) << 30);
    EXPECT_THROW(textOfUtf8(large), std::bad_alloc);
    EXPECT_THROW(textOfUtf16(large), std::bad_alloc);
    EXPECT_THROW(textOfAnsi(large), std::bad_alloc);
}

TEST(Encodings, ConvertAnsiPage1252) {
    // Page 1252 has no character for the byte 81, which becomes the control character of the same
    // number.
    EXPECT_EQ(textOfAnsi("\x80 \xE9\x81"), u"€ é\u0081");
    // The surrogate pair is one character and gives one "?", so there are two with the one for
    // "Ω".
    EXPECT_EQ(ansiOf(u"€ é Ω\xD83D\xDE00."), "\x80 \xE9 ??.");
    EXPECT_EQ(ansiOf(u"Ａ"), "?");  // not replaced with a similar character
    EXPECT_FALSE(isAnsiLeadByte(0x83));
    // An unknown page is refused and the current one stays.
    EXPECT_FALSE(setAnsiPage(7));
    EXPECT_EQ(ansiPage(), 1252);
}

TEST(Encodings, ConvertTwoByteAnsiPages) {
    const WithAnsiPage japanese(932);
    EXPECT_TRUE(isAnsiLeadByte(0x83));
    EXPECT_FALSE(isAnsiLeadByte(0xB1));
    EXPECT_EQ(ansiOf(u"カ\\é"), "\x83\x4A\\?");
    EXPECT_EQ(textOfAnsi("\x83\x4A\xB6\\\x1A"), u"カｶ\\\x1A");
    // "!" can't be the second byte of a character, so only the lead byte before it is replaced. A
    // lead byte at the end of the input is replaced too.
    EXPECT_EQ(textOfAnsi("\x83!\x83"), u"\uFFFD!\uFFFD");
    for (const int number : {936, 949, 950}) {
        // Needs no cleanup of its own, since `japanese` restores page 1252 at the end of the test.
        EXPECT_TRUE(setAnsiPage(number));
        EXPECT_EQ(textOfAnsi(ansiOf(u"中a")), u"中a") << number;
        EXPECT_TRUE(isAnsiLeadByte(0xB0));
    }
}

TEST(VtCharFormatter, WritesAtMostEightBytes) {
    const auto ansi = [](char32_t c, bool escapes) {
        return formatted(&VtCharFormatter::wcharToAnsiOrUtf8, c, true, escapes, true);
    };
    EXPECT_EQ(ansi(U'é', true), "\xE9");
    // The escape takes 7 bytes, so it fits into the buffer of 8.
    EXPECT_EQ(ansi(U'Ω', true), "\\U+03A9");
    EXPECT_EQ(ansi(U'Ω', false), "?");
    EXPECT_EQ(ansi(0xD83D, true), "\\U+D83D");
    EXPECT_EQ(ansi(U'\n', true), "\r\n");
    EXPECT_EQ(formatted(&VtCharFormatter::wcharToAnsiOrUtf8, U'😀', false, true, false), "😀");
    // The first flag selects little-endian order. The suffix keeps the null bytes in the expected
    // string.
    EXPECT_EQ(formatted(&VtCharFormatter::wcharToUtf16, U'😀', true, false), "\x3D\xD8\x00\xDE"s);
    EXPECT_EQ(formatted(&VtCharFormatter::wcharToUtf16, U'\n', false, true), "\0\r\0\n"s);
    char two[2];
    // Neither the page nor two bytes have room for "Ω" or its escape. The result is 0 and not a
    // part of the escape.
    EXPECT_EQ(VtCharFormatter::wcharToAnsiOrUtf8(U'Ω', two, 2, true, true, false), 0);
}
