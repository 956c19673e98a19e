/*
 * Checks decimal arithmetic that starts from doubles but rounds as a reader of the printed digits
 * would expect, and the splitting of angles into degrees, minutes and seconds that builds on such
 * rounding. Numbers are rounded, combined and turned into text or back into doubles, and a
 * negative status marks a result that can't be represented. Tables hold the chosen edge cases.
 * Random tests with fixed seeds compare the two ways to round and check that finite doubles
 * survive the round trip.
 */
#include "units/DecimalNumber.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>
#include <random>

#include "units/AngleSplit.h"

namespace {
// Each UTF-16 unit is narrowed to a char, which suits only ASCII such as the digits, points and
// bars used here.
std::string show(const CString& text) {
    return {text.View().begin(), text.View().end()};
}
std::string rounded(double value, int decimals, int code = kRoundNearest) {
    // The text is asked for with the same number of decimals, so it can add zeros but has nothing
    // left to round.
    return show(DecimalNumber(value).round(decimals, code).text(decimals));
}
}  // namespace

TEST(DecimalNumber, RoundsByTheVisibleDigits) {
    // The double 2.675 lies slightly below its printed value, so exact rounding gives 2.67. Here
    // the printed digits decide, which gives 2.68. The last digits of a long number count as
    // calculation error: 3.0000000000000004 isn't rounded up to 3.01, and 2.9999999999999996 isn't
    // truncated to 2.
    const struct {
        double value;
        int decimals;
        const char *nearest, *up, *truncated;
    } cases[] = {
        {2.675, 2, "2.68", "2.68", "2.67"},
        {1.005, 2, "1.01", "1.01", "1.00"},
        {0.5, 0, "1", "1", "0"},
        {20, 2, "20.00", "20.00", "20.00"},
        {0, 3, "0.000", "0.000", "0.000"},
        {999.999, 2, "1000.00", "1000.00", "999.99"},
        {3.0000000000000004, 2, "3.00", "3.00", "3.00"},  // rounding error of a calculation
        {2.9999999999999996, 0, "3", "3", "3"},
        {28.499999999999996, 0, "29", "29", "28"},  // 0.285 * 100
        {123456789.12345684, 7, "123456789.1234568", "123456789.1234568", "123456789.1234568"},
        {0.001, 2, "0.00", "0.01", "0.00"},
        {5e-324, 8, "0.00000000", "0.00000001", "0.00000000"},
        {-2.675, 2, "2.68", "2.68", "2.67"},  // the text never has a sign
        {1e24, 8, "1000000000000000000000000.00000000", "1000000000000000000000000.00000000",
         "1000000000000000000000000.00000000"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(rounded(c.value, c.decimals), c.nearest);
        EXPECT_EQ(rounded(c.value, c.decimals, kRoundUp), c.up);
        EXPECT_EQ(rounded(c.value, c.decimals, kRoundTruncate), c.truncated);
        EXPECT_EQ(rounded(c.value, c.decimals, 2435), c.nearest) << "unknown codes mean kRoundNearest";
    }
    EXPECT_EQ(rounded(0.1, 25), "0.1" + std::string(24, '0'));
    // Text with fewer decimals than the number has is rounded to nearest, even without a call to
    // round.
    EXPECT_EQ(show(DecimalNumber(2.675).text(2)), "2.68");
    // The value keeps the sign that the text leaves out.
    EXPECT_EQ(DecimalNumber(-2.675).round(2).value(), -2.68);
    // A negative number that rounds to zero must not become negative zero.
    EXPECT_FALSE(std::signbit(DecimalNumber(-0.001).round(2).value()));
}

TEST(DecimalNumber, RoundsTheSameWithBothConstructors) {
    std::mt19937_64 random(3);
    for (int i = 0; i < 100'000; ++i) {
        // Test whole numbers, halves and tenths of the last decimal, and numbers that differ from these only in their
        // last digits.
        const int decimals = static_cast<int>(random() % 12);
        // Division by 20 gives steps of a twentieth of the last decimal. With 2 decimals, 50
        // becomes 2.5 / 100 = 0.025, which is a tie.
        const double near = static_cast<double>(random() % 2'000'000) / 20 / std::pow(10, decimals);
        // This moves the value by up to 16 steps of 2^-52 relative to its size, in either
        // direction.
        const double value = near * (1 + (static_cast<double>(random() % 33) - 16) * 0x1p-52);
        for (int code : {kRoundNearest, kRoundUp, kRoundTruncate})
            ASSERT_EQ(DecimalNumber(value, decimals, code).text(decimals),
                      DecimalNumber(value).round(decimals, code).text(decimals))
                << value << " at " << decimals << " by " << code;
    }
    EXPECT_LT(DecimalNumber(std::nan(""), 2, kRoundNearest).status(), 0);
}

TEST(DecimalNumber, RepresentsEveryFiniteDouble) {
    std::mt19937_64 random(7);
    for (int i = 0; i < 20'000; ++i) {
        // Random bits reach all exponents, including those of subnormal numbers. NaN and infinity
        // also occur and are skipped.
        const double value = std::bit_cast<double>(random());
        if (!std::isfinite(value)) continue;
        const DecimalNumber number(value);
        ASSERT_EQ(number.status(), 0);
        ASSERT_EQ(number.value(), value);
    }
    const double largest = std::numeric_limits<double>::max();
    EXPECT_EQ(DecimalNumber(largest).value(), largest);
    // The largest double has 309 digits before the point, followed by the point and 25 decimals.
    EXPECT_EQ(DecimalNumber(largest).text(25).GetLength(), 309 + 1 + 25);

    for (double bad : {std::nan(""), HUGE_VAL, -HUGE_VAL}) {
        // The error status must survive further calls, so a caller may check it once at the end.
        EXPECT_LT(DecimalNumber(bad).round(2).status(), 0);
        EXPECT_TRUE(DecimalNumber(bad).text(2).IsEmpty());
    }
    EXPECT_LT((DecimalNumber(largest) * DecimalNumber(10)).status(), 0);
    EXPECT_LT((DecimalNumber(1) / DecimalNumber(0)).status(), 0);
}

TEST(DecimalNumber, CalculatesExactly) {
    const DecimalNumber one(1), hundred(100), thousand(1000), three(3);
    EXPECT_EQ((one / hundred).value(), 0.01);
    // Trailing zeros of the quotient are dropped: 0.001 has scale 3.
    EXPECT_EQ((one / thousand).scale(), 3);
    EXPECT_EQ((DecimalNumber(0.07) * hundred).value(), 7);
    EXPECT_EQ((DecimalNumber(-1.1) * DecimalNumber(1.1)).value(), -1.21);

    const DecimalNumber third = one / three;
    EXPECT_EQ(third.scale(), 37);
    // The exact product is 37 nines after the point. The nearest double is 1.
    EXPECT_EQ((third * three).value(), 1);
    // The factors have 37 and 34 digits. The product keeps only its first 37.
    EXPECT_EQ(show((third * (DecimalNumber(2) / three)).text(25)), "0.2222222222222222222222222");
    EXPECT_EQ((third / (DecimalNumber(2) / three)).value(), 0.5);
    EXPECT_EQ((one / DecimalNumber(99999999999999.99)).value(), 1 / 99999999999999.99);

    for (auto [value, scale] : {std::pair{20.0, 0}, {0.25, 2}, {12.5, 1}, {1e-7, 7}})
        EXPECT_EQ(DecimalNumber(value).scale(), scale) << value;
}

TEST(SplitAngle, RoundsTheLastPartAndCarries) {
    // The double isn't exactly 15 seconds, but the tiny difference must not make kRoundUp go to
    // 16.
    const double angle = 45.504166666666667;  // 45° 30' 15"
    const struct {
        double degrees;
        // The precision chooses the last part and its step. Rounding up takes 15 seconds to 20
        // with precision 3 and to 30 with precision 17, and precision 15 takes 30 minutes to 45.
        int precision, code;
        const char* parts;
    } cases[] = {
        {angle, 0, kRoundNearest, "46|||"},
        {angle, 1, kRoundNearest, "45|30||"},
        {angle, 2, kRoundTruncate, "45|30||"},
        {angle, 3, kRoundUp, "45|30|20|"},
        {angle, 4, kRoundNearest, "45|30|15|"},
        {angle, 4, kRoundUp, "45|30|15|"},
        {angle, 4, kRoundTruncate, "45|30|15|"},
        {angle, 6, kRoundNearest, "45|30|15|.00"},
        {angle, 13, kRoundNearest, "45|30||"},
        {angle, 15, kRoundUp, "45|45||"},
        {angle, 17, kRoundUp, "45|30|30|"},
        {angle, 20, kRoundTruncate, "45|30|15|"},
        {0.5, 21, kRoundNearest, "0|30|00|.00000000000000000"},
        {59.99999, 2, kRoundNearest, "60|00||"},
        {29.99999, 4, kRoundNearest, "30|00|00|"},
        {359.9999999, 4, kRoundNearest, "360|00|00|"},
        {7.0025, 5, kRoundNearest, "7|00|09|.0"},
        {1e-300, 25, kRoundUp, "0|00|00|.000000000000000000000"},
        {1e20, 5, kRoundNearest, "100000000000000000000|00|00|.0"},
        {9e15, 25, kRoundNearest, "9000000000000000|00|00|.000000000000000000000"},
        {std::nan(""), 4, kRoundNearest, "|||"},
    };
    // A rounded part that reaches 60 must carry: 59.99999 degrees are 59 degrees and 59.9994
    // minutes, which round to 60 minutes and so give 60|00.
    for (const auto& c : cases) {
        const AngleSplit s = splitAngle(c.degrees, c.precision, c.code);
        // The bars keep empty parts visible, so a part that is left out differs from one that is
        // 00.
        EXPECT_EQ(show(s.degrees + u"|" + s.minutes + u"|" + s.seconds + u"|" + s.fraction), c.parts)
            << c.degrees << " at " << c.precision;
    }
}
