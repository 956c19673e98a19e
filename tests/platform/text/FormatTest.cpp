/*
 * Checks the text that CString builds from printf-like patterns and from numbered inserts. Two
 * small helpers run a UTF-16 pattern with arguments of differing types and return UTF-8, so that
 * results compare with ordinary string literals. The tests go from integers through doubles and
 * strings to conversions that can't be carried out, and one uses the C library's snprintf as the
 * reference for random doubles. Many arguments deliberately differ in width or type from what the
 * pattern names.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <cstdio>
#include <random>
#include <string>

#include "machine/Desktop.h"
#include "machine/TestMachine.h"
#include "text/CString.h"
#include "text/Encodings.h"

namespace {

template <class... T>
std::string format(const char16_t* pattern, const T&... arguments) {
    CString text;
    text.Format(pattern, arguments...);
    return utf8Of(text);
}
template <class... T>
std::string message(const char16_t* pattern, const T&... arguments) {
    CString text;
    text.FormatMessage(pattern, arguments...);
    return utf8Of(text);
}

// A scoped enum has no implicit conversion to an integer, so it shows that the formatter itself
// takes the underlying value.
enum class Colour : std::uint16_t { Red = 7 };

}  // namespace

TEST(Format, WritesIntegers) {
    EXPECT_EQ(format(u"%d %i %u %ld", -1, true, -1, Colour::Red), "-1 1 4294967295 7");
    // Each star takes an argument of its own: 4 is the width and 0xA the value, which gives 000A.
    // The h cuts -1 to 16 bits.
    EXPECT_EQ(format(u"%08.8lX|%04.4hx|%0*X|%02X", 0xABC, -1, 4, 0xA, 5), "00000ABC|ffff|000A|05");
    EXPECT_EQ(format(u"%I64d %Iu %Ix %lld", INT64_MIN, 1ull << 40, -1, -5),
              "-9223372036854775808 1099511627776 "
              "ffffffffffffffff -5");
    // Without a 64-bit prefix only the low 32 bits count, so 2^32 + 3 is written as 3.
    EXPECT_EQ(format(u"%d", (1ll << 32) + 3), "3");
    EXPECT_EQ(format(u"[%5d|%-5d|%+d|% d|%05d|%.3d|%#x|%o]", 42, 42, 42, 42, -42, 7, 255, 8),
              "[   42|42   |+42| 42|-0042|007|0xff|10]");
    // Precision 0 would write nothing for zero, but # makes octal keep one digit.
    EXPECT_EQ(format(u"%#o %#o %#x %#.0o", 0, 8, 0, 0), "0 010 0 0");
    EXPECT_EQ(format(format(u"%%0%dd", 3) == "%03d" ? u"%03d" : u"", 7), "007");
}

TEST(Format, WritesDoubles) {
    EXPECT_EQ(format(u"%f %lf %0.2f %3.2f %.0lf %.*lf", 1.5, 0.1, 2.675, 1.0, 2.5, 3, 1e-3),
              "1.500000 0.100000 2.67 1.00 2 0.001");
    EXPECT_EQ(format(u"%.*E|%e|%g|%G|%#g", 2, 0.0, 12345.678, 1e-5, 1e300, 2.0),
              "0.00E+00|1.234568e+04|1e-05|1E+300|2.00000");
    EXPECT_EQ(format(u"%.17f", 0.1), "0.10000000000000001");
    EXPECT_EQ(format(u"%.8f %.3f %08.2f", 123456789.123456789, -0.0004, -1.5), "123456789.12345679 -0.000 -0001.50");
    EXPECT_EQ(format(u"%.0f", 1.7976931348623157e308).size(), 309u);
}

TEST(Format, RoundsTheExactValueOfADouble) {
    std::mt19937_64 random(3);
    // The fixed seed makes a failure repeatable.
    for (int i = 0; i < 20000; ++i) {
        // The values range from 1e-40 to 1e20, and include ties such as 0.125.
        const auto digits = static_cast<double>(random() >> 11);
        const double value =
            i % 2 ? std::ldexp(digits, -static_cast<int>(random() % 190)) : static_cast<double>(random() % 100000) / 64;
        const int precision = static_cast<int>(random() % 20);
        char expected[400];
        std::snprintf(expected, sizeof expected, "%.*f", precision, value);
        ASSERT_EQ(format(u"%.*f", precision, value), expected);
    }
}

TEST(Format, WritesStrings) {
    const CString name(u"Ä%s");
    const char16_t* null = nullptr;
    EXPECT_EQ(format(u"%s %s %s %hs %S", name, std::u16string(u"b"), u"c", "é", "f"), "Ä%s b c é f");
    EXPECT_EQ(format(u"[%5s|%-3s|%.1s|%s|%c%%]", u"ab", u"a", u"xyz", null, u'q'), "[   ab|a  |x|(null)|q%]");
    EXPECT_EQ(format(u"%p", reinterpret_cast<void*>(0xAB12)), "000000000000AB12");
}

TEST(Format, CopiesInvalidConversionsUnchanged) {
    TestMachine machine;
    int written = 5;
    EXPECT_EQ(format(u"%d %s", 1), "1 %s");
    // The conversion without an argument has added one entry to the debug output.
    EXPECT_EQ(machine->desktop.debugOutput.size(), 1u);
    // In C, %n would store through the pointer. Here the variable must keep its value.
    EXPECT_EQ(format(u"%n%d", &written, 5), "%n%d");
    EXPECT_EQ(written, 5);
    EXPECT_EQ(format(u"%s %d %f", 5, u"x", 1), "%s %d %f");
    EXPECT_EQ(format(u"100% %d %", 7), "100% 7 %");
    EXPECT_EQ(format(u"%99999999999d", 7).size(), 1000u);
    // Width and precision are both limited to 1000: one digit, the point and 1000 decimals make
    // 1002 characters.
    EXPECT_EQ(format(u"%*.*f", 1 << 30, 1 << 30, 1.0).size(), 1002u);
}

TEST(FormatMessage, WritesInsertsInAnyOrder) {
    // Inserted text isn't searched for further inserts, so the %2!s! inside the first argument
    // survives.
    EXPECT_EQ(message(u"%2!s!%1!s! %1", u"a%2!s!", u"b"), "ba%2!s! a%2!s!");
    // The argument's own type decides here: -1 stays -1 under u, whereas Format writes 4294967295.
    EXPECT_EQ(message(u"%1!d! %2!u! %3!s! %4!d!", 1ll << 40, -1, 12u, 2.5), "1099511627776 -1 12 2.5");
    EXPECT_EQ(message(u"%1!04d! %1!08lX! %2!x! %3!.2f!", 171, -1, 0.125), "0171 000000AB ffffffff 0.12");
    EXPECT_EQ(message(u"{\\fTahoma|b0|i0|c0|p34;%1!s!}", u"x"), "{\\fTahoma|b0|i0|c0|p34;x}");
    EXPECT_EQ(message(u"%10 %2!s! 5% %% %0", 1), "%10 %2!s! 5% % %0");
    EXPECT_EQ(message(u"Stop %1! Now!", u"A"), "Stop A! Now!");
}
