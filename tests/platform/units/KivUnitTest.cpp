/*
 * Checks the conversion of quantities between numbered units, including units raised to a power. A
 * quantity holds a number with its unit, and converting it changes the number only if the returned
 * status is kKivUnitDone. A unit can also give the bare factor to another unit, under the same
 * rule. Display texts are looked up by the same numbers.
 */
#include "units/KivUnit.h"

#include <gtest/gtest.h>

#include <limits>

// Infinite input is converted without an error; overflow is reported only when a finite number
// becomes too large.
constexpr double infinity = std::numeric_limits<double>::infinity();

TEST(KivUnit, ConvertsUnitsOfTheSameQuantity) {
    const struct {
        double number;
        std::uint32_t from;
        int fromPower;
        std::uint32_t to;
        int toPower;
        // Units 30 and 54 differ only from the sixth decimal of this factor, so mixing them up
        // would hardly be noticed without exact cases.
        double expected;
    } cases[] = {
        {43560, 30, 2, 57, 1, 1},  // square feet to acres
        {1, 2, 1, 30, 1, 3.280839895013123},
        {1, 2, 1, 54, 1, 3.2808333333333333},
        {1, 30, 1, 31, 1, 12},
        {1, 153, 1, 30, 3, 27},  // a cubic yard in cubic feet
        {5280, 54, 1, 337, 1, 1},
        {640, 339, 1, 83, 1, 1},  // survey acres to survey square miles
        {180, 179, 1, 181, 1, 200},
        {90, 324, 1, 265, 1, 25},
        {1.5, 169, 1, 168, 1, 36},
        {1, 261, 1, 242, 1, 14.503773773020923},
        {1, 286, 1, 268, 1, 0.028316846592},
        {5, 12345, 1, 12345, 1, 5},  // the unit is the same, so it needn't be known
        {infinity, 2, 1, 30, 1, infinity},
    };
    for (const auto& c : cases) {
        // Powers make areas and volumes from lengths: unit 30 with power 3 is a cubic foot, 27 of
        // which make a cubic yard.
        KivQuantity quantity(c.number, KivUnit(c.from), c.fromPower);
        EXPECT_EQ(quantity.convertTo(KivUnit(c.to, c.toPower)), kKivUnitDone) << c.from << " to " << c.to;
        EXPECT_DOUBLE_EQ(quantity.number(), c.expected) << c.from << " to " << c.to;
    }
    KivQuantity acre(43560, KivUnit(30), 2);
    acre.convertTo(KivUnit(57));
    // The comparison above tolerates a few units in the last place, but this common case must have
    // no rounding error.
    EXPECT_EQ(acre.number(), 1) << "exactly";
}

TEST(KivUnit, LeavesTheNumberUnchangedOnFailure) {
    const struct {
        double number;
        KivUnit from, to;
        KivUnitStatus status;
    } cases[] = {
        {3, KivUnit(30), KivUnit(55), kKivUnitOtherKind},     {3, KivUnit(303), KivUnit(2), kKivUnitUnknownSource},
        {3, KivUnit(2), KivUnit(0), kKivUnitUnknownTarget},   {3, KivUnit(2), KivUnit(99), kKivUnitUnknownTarget},
        {1e308, KivUnit(20), KivUnit(25), kKivUnitOverflow},  {3, KivUnit(2, 4), KivUnit(30, 4), kKivUnitBadPower},
        {3, KivUnit(178), KivUnit(8), kKivUnitUnknownSource},
    };
    for (const auto& c : cases) {
        KivQuantity quantity(c.number, c.from);
        EXPECT_EQ(quantity.convertTo(c.to), c.status) << c.from.number() << " to " << c.to.number();
        EXPECT_EQ(quantity.number(), c.number);
    }
    // The 7 is a marker: a failed call must leave the caller's variable alone.
    double factor = 7;
    EXPECT_EQ(KivUnit(30).factorTo(KivUnit(8), factor), kKivUnitOtherKind);
    EXPECT_EQ(factor, 7);
    EXPECT_EQ(KivUnit(30, 2).factorTo(KivUnit(56), factor), kKivUnitDone);
    EXPECT_EQ(factor, 1);
}

TEST(KivUnit, HasADisplayTextIfKnown) {
    EXPECT_EQ(std::u16string_view(KivUnit(92).displayText()), u"sq.ft");
    // A string_view can't be made from a null pointer, so unknown units must give an empty text.
    EXPECT_EQ(std::u16string_view(KivUnit(0).displayText()), u"");
    EXPECT_EQ(std::u16string_view(KivUnit(4'000'000'000).displayText()), u"");
}
