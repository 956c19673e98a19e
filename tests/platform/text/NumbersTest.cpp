/*
 * Checks how numbers are read from UTF-16 text, and how strings are compared by locale. The
 * readers return the value and can also hand back the unread rest of the text, so most cases check
 * both. Values out of range become the nearest limit, and text without a number gives zero. The
 * last two tests change the locale of the process or of the test machine: number texts must not
 * follow the former, while the order of strings must follow the latter.
 */
#include "text/Numbers.h"

#include <gtest/gtest.h>

#include <clocale>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <limits>
#include <string>

#include "machine/Locale.h"
#include "machine/TestMachine.h"
#include "support/PrintText.h"
#include "text/CString.h"

namespace {

constexpr double largest = std::numeric_limits<double>::max();

}  // namespace

TEST(Numbers, AreReadAsDoubles) {
    struct Case {
        const char16_t* text;
        double value;
        const char16_t* rest;
    };
    // Reading stops at the first character that can't continue the number: "3e" has no exponent
    // digits, so the e is left over, and "0x" gives the zero and leaves the x. If there is no
    // number at all, the rest is the whole text with its leading blank, as for " .". A null text
    // acts like an empty one.
    for (const Case& c : std::initializer_list<Case>{
             {u"12.5ft", 12.5, u"ft"},
             {u" \t-.5e1 x", -5, u" x"},
             {u"+1.", 1, u""},
             {u"3e", 3, u"e"},
             {u"1,5", 1, u",5"},
             {u"0x10", 16, u""},
             {u"-0xFg", -15, u"g"},
             {u"0x", 0, u"x"},
             {u" .", 0, u" ."},
             {u"nan", 0, u"nan"},
             {u"-inf", 0, u"-inf"},
             {u"--1", 0, u"--1"},
             {u"", 0, u""},
             {nullptr, 0, u""},
             {u"-1e999", -largest, u""},
             {u"1e-999", 0, u""},
             {u"0.1e-99999999999999999999", 0, u""},
             {u"0.100000000000000005551115123125782702118158340454101562500000000000000001", 0.1, u""},
         }) {
        std::u16string_view rest;
        EXPECT_EQ(readDouble(c.text, &rest), c.value) << testing::PrintToString(c.text);
        EXPECT_EQ(rest, c.rest);
    }
}

TEST(Numbers, AreReadAsIntegers) {
    // The question mark shows that the rest is set even when the text is empty.
    std::u16string_view rest = u"?";
    EXPECT_EQ(readInteger(u"", 0, &rest), 0);
    EXPECT_EQ(rest, u"");
    EXPECT_EQ(readInteger(u" -0x1Fz", 0, &rest), -31);
    EXPECT_EQ(rest, u"z");
    // Base 0 takes the base from the prefix. The leading 0 means octal, so 017 gives 15 and the 9
    // is left over.
    EXPECT_EQ(readInteger(u"0179", 0, &rest), 15);
    EXPECT_EQ(rest, u"9");
    EXPECT_EQ(readInteger(u"-99999999999999999999"), std::numeric_limits<std::int64_t>::min());
    EXPECT_EQ(readInteger(u"-9223372036854775808"), std::numeric_limits<std::int64_t>::min());
    EXPECT_EQ(readInteger(u"-x", 0, &rest), 0);
    EXPECT_EQ(rest, u"-x");

    // This reader is always decimal: as octal, -012 would be -10.
    EXPECT_EQ(toInt(u"-012ab"), -12);
    EXPECT_EQ(toInt(u"ab"), 0);
    EXPECT_EQ(toInt(u"99999999999"), 2147483647);
}

TEST(Numbers, AreScannedAndCounted) {
    int n = -7;
    char16_t next = 0;
    // The added %c tests for leftovers: a result of 1 means that the number fills the whole text,
    // and 2 that something follows it.
    EXPECT_EQ(scan(u"42", u"%d%c", &n, &next), 1);
    EXPECT_EQ(scan(u"42x", u"%d%c", &n, &next), 2);
    EXPECT_EQ(next, u'x');
    // Empty input counts as 0 conversions, where the C function returns EOF, and n keeps its
    // earlier 42.
    EXPECT_EQ(scan(u"", u"%d%c", &n, &next), 0);
    EXPECT_EQ(n, 42);
    EXPECT_EQ(scan(u"99999999999", u"%ld", &n), 1);
    EXPECT_EQ(n, 2147483647);

    double real = 0;
    EXPECT_EQ(scan(u" 1.5e2", u"%lg%c", &real, &next), 1);
    EXPECT_EQ(real, 150);
    EXPECT_EQ(scan(u"1.5", u"%d", &real), 0);  // the variable has the wrong type
    EXPECT_EQ(real, 150);

    std::uint32_t code = 0;
    EXPECT_EQ(scan(u"QUARN-7101:409", u"QUARN-%x:%d", &code, &n), 2);
    EXPECT_EQ(code, 0x7101u);
    EXPECT_EQ(n, 409);
    // The sign is accepted and the value wraps to 2^32 - 1.
    EXPECT_EQ(scan(u"-1", u"%u", &code), 1);
    EXPECT_EQ(code, 4294967295u);

    std::uint16_t parts[2] = {};
    // The width of 4 divides the eight digits into 0123 and abcd.
    EXPECT_EQ(scan(u"0123abcd", u"%4hx%4hx", &parts[0], &parts[1]), 2);
    EXPECT_EQ(parts[1], 0xABCD);
    std::int64_t wide = 0;
    EXPECT_EQ(scan(u"1099511627776", u"%I64d", &wide), 1);
    EXPECT_EQ(wide, 1ll << 40);
}

TEST(Numbers, IgnoreTheProcessLocale) {
    const std::string folder = testing::TempDir() + "comma-locale";
    std::filesystem::create_directories(folder);
    // The result is ignored because a failure shows up later: setlocale then changes nothing and
    // snprintf still writes a point.
    [[maybe_unused]] const int made = std::system(("localedef -i de_DE -f UTF-8 '" + folder + "/comma'").c_str());
    // This must come before setlocale, which searches this folder for the locale.
    setenv("LOCPATH", folder.c_str(), 1);
    setlocale(LC_ALL, "comma");
    char written[8];
    std::snprintf(written, sizeof written, "%.1f", 1.5);
    CString text;
    text.Format(u"%.2f", 1234.5);
    const double read = readDouble(u"1.5");
    // The locale and the environment are restored before any check, so that neither a skip nor a
    // failure affects later tests.
    setlocale(LC_ALL, "C");
    unsetenv("LOCPATH");
    std::filesystem::remove_all(folder);

    if (std::string_view(written) != "1,5") GTEST_SKIP() << "this machine has no locale with a comma";
    EXPECT_EQ(text, u"1234.50");
    EXPECT_EQ(read, 1.5);
}

TEST(Collate, FollowsTheMachinesLocale) {
    const CString text(u"résumé");
    EXPECT_EQ(text.Collate(u"résumé"), 0);
    EXPECT_EQ(text.Collate(u"Résumé"), -1);
    EXPECT_EQ(text.CollateNoCase(u"RÉSUMÉ"), 0);
    EXPECT_EQ(text.CollateNoCase(u"resume"), 1);
    // By code units, Z would come before a.
    EXPECT_EQ(CString(u"apple").Collate(u"Zebra"), -1);
    EXPECT_EQ(CString(u"a").Collate(nullptr), 1);
    EXPECT_EQ(CString(u"Ö").Collate(u"Z"), -1);
    TestMachine machine;
    // Swedish sorts Ö after Z, so the same comparison changes its sign.
    machine->locale.setName("sv-SE");
    EXPECT_EQ(CString(u"Ö").Collate(u"Z"), 1);

    // CollateNoCase ignores only case, even if the locale ignores more when it sorts.
    const struct {
        const char* locale;
        const char16_t *a, *b;
        // Width, kana type and hyphens must still count as differences. Both forms of the Greek
        // small sigma match the capital, and a letter with a combining accent matches the composed
        // one.
        bool same;
    } names[] = {{"ja-JP", u"工区１", u"工区1", false}, {"ja-JP", u"か", u"カ", false},
                 {"th-TH", u"Road-3", u"Road3", false}, {"tr-TR", u"pipes", u"PIPES", true},
                 {"el-GR", u"ΚΟΜΒΟΣ", u"κομβος", true}, {"fr-FR", u"e\u0301", u"É", true}};
    for (const auto& [locale, a, b, same] : names) {
        machine->locale.setName(locale);
        EXPECT_EQ(CString(a).CollateNoCase(b) == 0, same) << locale << " " << utf8Of(CString(a));
    }
}
