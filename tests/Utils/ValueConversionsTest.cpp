/*
 * Checks conversions between times, variants, handles, GUIDs and text, and then the dialog for
 * failed assertions. Tests that depend on a time zone or on dialog answers first create a
 * TestMachine and set its clock or desktop, which the converted functions then consult. Text
 * variants own a string that the test must release with VariantClear after the conversion, while
 * date variants own nothing.
 */
#include "Utils/ValueConversions.h"

#include <gtest/gtest.h>

#include "Utils/AssertDialog.h"
#include "machine/Clock.h"
#include "machine/Desktop.h"
#include "machine/TestMachine.h"
#include "palette/Variant.h"
#include "support/PrintText.h"

static VARIANT dateVariant(double date) {
    VARIANT variant{};
    variant.vt = VT_DATE;
    variant.dblVal = date;
    return variant;
}
static VARIANT textVariant(const char16_t* text) {
    VARIANT variant{};
    variant.vt = VT_BSTR;
    // SysAllocString allocates a copy, so each variant made here has to be cleared by the caller.
    variant.bstrVal = SysAllocString(text);
    return variant;
}

TEST(ValueConversions, ConvertToLocalTime) {
    TestMachine machine;
    machine->clock.setZone(u"Asia/Tokyo");
    constexpr std::int64_t time = 1675130167;  // 2023-01-31 01:56:07 UTC
    EXPECT_EQ(timeToUtcString(time), u"1/31/2023 1:56:07 AM");
    // Tokyo is nine hours ahead of UTC, so 1:56:07 becomes 10:56:07 on the same day.
    EXPECT_EQ(timeToLocalString(time), u"1/31/2023 10:56:07 AM");
    EXPECT_THROW(timeToUtcString(-1), COleException);

    EXPECT_EQ(variantToTime(dateVariant(timeToVariantTime(time))), time);
    // A negative time throws when converted to text, but becomes the variant date 0 here.
    EXPECT_EQ(timeToVariantTime(-1), 0);
    EXPECT_EQ(toSystemTime(timeToLocalFileTime(time))->hour, 10);
}

TEST(ValueConversions, ConvertVariantsToTimes) {
    TestMachine machine;
    machine->clock.setZone(u"UTC");
    VARIANT text = textVariant(u"1/31/2023 1:56:07 AM"), other = textVariant(u"kerb");
    EXPECT_EQ(variantToTime(text), 1675130167);
    EXPECT_EQ(variantToTime(other), 0);
    EXPECT_EQ(variantToTime(dateVariant(0)), 0);  // 1899-12-30
    try {
        // Variant dates count days from 1899-12-30, and 1970-01-01 is day 25569. Day 25404 is 165
        // days earlier and throws, whereas day 0 is accepted above and gives time 0.
        variantToTime(dateVariant(25404));  // 1969-07-20
        ADD_FAILURE();
    } catch (const COleException& error) {
        EXPECT_EQ(error.code, E_FAIL);
    }
    VariantClear(&text);
    VariantClear(&other);
}

TEST(ValueConversions, ConvertHandlesAndGuidsToTextAndBack) {
    VARIANT text = textVariant(u"1aF");
    // The text is read as hexadecimal in either case and written back in upper case.
    EXPECT_EQ(handleToString(handleFromVariant(text)), u"1AF");
    VariantClear(&text);
    EXPECT_TRUE(handleFromVariant(dateVariant(1)).isNull());
    EXPECT_EQ(guidToString(guidOfText(u"{abababab-abab-abab-abab-0123456789ab}")),
              u"ABABABAB-ABAB-ABAB-ABAB-0123456789AB");

    constexpr const char16_t* guid = u"ABABABAB-ABAB-ABAB-ABAB-0123456789AB";
    // Only the form without braces is accepted from a variant. The braced form and "kerb" both
    // give the empty GUID instead of an error.
    for (const CString& typed : {CString(guid), u"{" + CString(guid) + u"}", CString(u"kerb")}) {
        text = textVariant(typed);
        EXPECT_EQ(guidFromVariant(text), typed == guid ? guidOfText(guid) : GUID());
        VariantClear(&text);
    }
    EXPECT_EQ(guidFromVariant(dateVariant(1)), GUID());
}

TEST(ValueConversions, RoundToThePrecisionOfALargerNumber) {
    double value = 2.5;
    // Doubles at 2^52 are spaced 1 apart, so 2.5 lies halfway between two of them and rounds to
    // the even neighbour, 2. The value is changed in place and the same reference is returned.
    EXPECT_EQ(&snapToPrecisionOf(value, 0x1p52), &value);
    EXPECT_EQ(value, 2);
}

TEST(AssertDialog, CanBeDisabledForASourceLine) {
    TestMachine machine;
    auto& desktop = machine->desktop;
    const auto show = [](std::uint32_t line) { return showAssertDialog(nullptr, u"lost", nullptr, u"a.cpp", line); };
    // Shift with button 2 leaves the line enabled. Shift with button 1 disables it, so the fourth
    // call returns 1 without using an answer or showing a dialog.
    desktop.answers = {{.button = 2, .shiftDown = true}, {.button = 1}, {.button = 1, .shiftDown = true}};
    EXPECT_EQ(show(7), 2);
    EXPECT_EQ(show(7), 1);
    EXPECT_EQ(show(7), 1);
    EXPECT_EQ(show(7), 1);  // this line is no longer reported
    EXPECT_EQ(desktop.shown.size(), 3u);
    // Disabling applies to one line, so another line of the same file still opens a dialog.
    show(8);
    ASSERT_EQ(desktop.shown.size(), 4u);
    EXPECT_EQ(desktop.shown[3].text, u"\n\tMessage: \tlost\n\n");
}
