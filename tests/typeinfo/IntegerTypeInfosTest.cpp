#include "typeinfo/IntegerTypeInfos.h"
#include "typeinfo/TypeInfoTest.h"

using A = VyreAttribute;

namespace {

// Text that a user types, the number that is stored, and the text that is shown for this number. If the typed text is
// refused, there is no number, and `shown` is the error message.
struct Typed {
    CString text;
    std::optional<std::int64_t> value;
    CString shown;
};

template <class T>
void expectTyped(const VyreAttributeTypeInfo& info, OxDbObjectId object, std::initializer_list<Typed> cases) {
    for (const auto& [text, value, shown] : cases) {
        A parsed(named(sizeof(T) == 8 ? A::kINT64 : A::kINT));
        CString message;
        EXPECT_EQ(info.parseValue(text, parsed, object, &message), value.has_value()) << utf8Of(text);
        EXPECT_EQ(parsed.value<T>(), static_cast<T>(value.value_or(0))) << utf8Of(text);
        EXPECT_EQ(value ? info.formatValueForObject(parsed, object) : message, shown) << utf8Of(text);
    }
}

A whole(std::int32_t value) {
    return valueOf<std::int32_t>(named(A::kINT), value);
}

}  // namespace

class IntegerTypeInfosTest : public TypeInfoTest {};

TEST_F(IntegerTypeInfosTest, ReadAndShowWholeNumbers) {
    const CString noNumber = u"Value must be a whole number.";
    expectTyped<std::int32_t>(
        VyreAttributeTypeInfoInt(), object,
        {{u" 42 ", 42, u"42"},
         {u"-1234567", -1234567, u"-1234567"},
         {u"1234567890.0", 1234567890, u"1234567890"},
         {u"5.0", {}, noNumber},
         {u"42abc", {}, noNumber},
         {u"", {}, noNumber},
         {u"3000000000", {}, u"Value is 3000000000; it must lie from -2147483648 to 2147483647."}});
    expectTyped<std::uint32_t>(VyreAttributeTypeInfoUInt(), object,
                               {{u"3000000000", 3000000000, u"3000000000"},
                                {u"-1", 4294967295, u"4294967295"},
                                {u"4294967296", {}, u"Value is 4294967296; it must lie from 0 to 4294967295."}});
    expectTyped<std::int64_t>(VyreAttributeTypeInfoInt64(), object,
                              {{u"-5", -5, u"-5"},
                               {u"12345678901234", 12345678901234, u"12345678901234"},
                               {u"-9223372036854775808", INT64_MIN, u"-9223372036854775808"},
                               {u"1234567890x", {}, noNumber},
                               {u"9223372036854775808",
                                {},
                                u"Value is 9223372036854775808; it must lie from -9223372036854775808 to "
                                u"9223372036854775807."}});
    expectTyped<std::int32_t>(VyreAttributeTypeInfoPDMODE(), object, {{u"35 points", 35, u"35"}, {u"abc", 0, u"0"}});
}

TEST_F(IntegerTypeInfosTest, FollowTheFormat) {
    VyreFormatInfo format;
    format.setDigitGroupingCode(kGroupsOfThree);
    format.setSignFormat(kParentheses);
    EXPECT_EQ(VyreAttributeTypeInfoInt().formatValue(whole(-1234567), format, &drawing), u"(1,234,567)");
    EXPECT_EQ(VyreAttributeTypeInfoUInt().formatValue(whole(-1), format, &drawing), u"4,294,967,295");
}

TEST_F(IntegerTypeInfosTest, RefuseNumbersThatBreakTheirRule) {
    const VyreAttributeTypeInfoNonNegativeInt notNegative;
    const VyreAttributeTypeInfoNonPositiveInt notPositive;
    const VyreAttributeTypeInfoNonNegativeNonZeroInt positive;
    const VyreAttributeTypeInfoNonPositiveNonZeroInt negative;
    const VyreAttributeTypeInfoNonZeroInt notZero;
    const struct {
        const VyreAttributeTypeInfo& info;
        std::vector<std::int32_t> good;
        std::int32_t bad;
        CString message;
    } cases[] = {
        {notNegative, {0, INT32_MAX}, -1, u"Value is -1; it must lie from 0 to 2147483647."},
        {notPositive, {0, INT32_MIN}, 1, u"Value is 1; it must lie from -2147483648 to 0."},
        {positive, {1}, 0, u"Value is 0; it must lie from 1 to 2147483647."},
        {negative, {-1}, 0, u"Value is 0; it must lie from -2147483648 to -1."},
        {notZero, {-1, 1}, 0, u"Value can't be 0."},
    };
    for (const auto& [info, good, bad, expected] : cases) {
        for (const std::int32_t value : good)
            EXPECT_TRUE(info.validateValue(whole(value), object, nullptr, VyreAttributeTypeInfo::noTyping)) << value;
        CString message;
        EXPECT_FALSE(info.duplicate()->validateValue(whole(bad), object, &message, VyreAttributeTypeInfo::noTyping));
        EXPECT_EQ(message, expected);
    }

    const VyreAttributeTypeInfoInt any;
    CString message;
    EXPECT_TRUE(any.validateValue(whole(5), object, &message, u'7'));
    EXPECT_FALSE(any.validateValue(whole(5), object, &message, u'-'));
    EXPECT_EQ(message, u"");
    EXPECT_FALSE(any.validateValue(number(5), object, &message, VyreAttributeTypeInfo::noTyping));
    EXPECT_EQ(message, u"Error: attempting to validate non-'kINT' attribute type for attribute ''");
}

TEST_F(IntegerTypeInfosTest, IgnoreRangesThatBreakTheirRule) {
    const struct {
        std::unique_ptr<VyreAttributeTypeInfo> info;
        std::int32_t minimum, maximum;
        bool minimumInclusive, maximumInclusive, taken;
    } cases[] = {
        {std::make_unique<VyreAttributeTypeInfoInt>(), 10, -10, true, true, true},
        {std::make_unique<VyreAttributeTypeInfoNonNegativeInt>(), -1, 10, false, true, true},
        {std::make_unique<VyreAttributeTypeInfoNonNegativeInt>(), -1, 10, true, true, false},
        {std::make_unique<VyreAttributeTypeInfoNonNegativeInt>(), 10, 5, true, true, false},
        {std::make_unique<VyreAttributeTypeInfoNonNegativeNonZeroInt>(), 0, 5, false, true, true},
        {std::make_unique<VyreAttributeTypeInfoNonPositiveInt>(), -5, 1, true, false, true},
        {std::make_unique<VyreAttributeTypeInfoNonPositiveNonZeroInt>(), -5, 0, true, true, false},
        {std::make_unique<VyreAttributeTypeInfoNonZeroInt>(), 0, 10, false, true, true},
        {std::make_unique<VyreAttributeTypeInfoNonZeroInt>(), -10, 0, true, true, false},
        {std::make_unique<VyreAttributeTypeInfoNonZeroInt>(), -10, 10, true, true, true},
    };
    for (const auto& [info, minimum, maximum, minimumInclusive, maximumInclusive, taken] : cases) {
        EXPECT_TRUE(info->setRangeFromAttributes(whole(minimum), whole(maximum), &minimumInclusive, &maximumInclusive));
        A lowest, highest;
        bool lowestInclusive = false, highestInclusive = false;
        EXPECT_TRUE(info->getRangeAsAttributes(lowest, highest, &lowestInclusive, &highestInclusive));
        EXPECT_EQ(lowest.id(), A::kINT);
        const bool isSet = lowest.value<std::int32_t>() == minimum && highest.value<std::int32_t>() == maximum &&
                           lowestInclusive == minimumInclusive && highestInclusive == maximumInclusive;
        EXPECT_EQ(isSet, taken) << minimum << ' ' << maximum;
    }
    const bool inclusive = true;
    EXPECT_FALSE(cases[0].info->setRangeFromAttributes(number(1), number(2), &inclusive, &inclusive));
}

TEST_F(IntegerTypeInfosTest, DescribeTheRangeInMessages) {
    VyreAttributeTypeInfoInt info;
    const CString texts[] = {u"Enter a value from 1 to 9.", u"Enter a value of at least 1 and below 9.",
                             u"Enter a value above 1 and at most 9.", u"Enter a value between 1 and 9."};
    for (int open = 0; open < 4; ++open) {
        info.setRange(1, 9, !(open & 2), !(open & 1));
        EXPECT_EQ(info.getRangeErrorMessage(), texts[open]);
        EXPECT_EQ(info.validateValue(whole(9), object, nullptr, VyreAttributeTypeInfo::noTyping), !(open & 1));
    }
}

TEST_F(IntegerTypeInfosTest, CanBeCreatedByCode) {
    // The numbers that the type info for each code accepts: "-" stands for -1, "0" for 0 and "1" for 1. Several codes
    // accept all three numbers, so the test also compares the editors.
    const char* const allowed[] = {"-01", "-1", "01", "1", "-0", "-", "-01", "-01", "-01", "-01"};
    for (std::uint32_t code = 0; code < std::size(allowed); ++code) {
        const auto info = createIntTypeInfo(code);
        std::string found;
        for (const auto& [value, sign] : {std::pair(-1, '-'), {0, '0'}, {1, '1'}})
            if (info->validateValue(whole(value), object, nullptr, VyreAttributeTypeInfo::noTyping)) found += sign;
        EXPECT_EQ(found, allowed[code]) << code;
        const std::uint32_t editor = code == 6   ? kColorEditor
                                     : code == 7 ? kPointModeEditor
                                     : code == 8 ? kLineWeightEditor
                                                 : kTextEditor;
        EXPECT_EQ(info->getEditorKind(), editor) << code;
    }
}

TEST(PointModes, AreListedInAFixedOrder) {
    using Modes = VyreAttributeTypeInfoPDMODE;
    EXPECT_EQ(Modes::modeValues().size(), 20u);
    EXPECT_EQ(Modes::indexFromValue(34), 7);
    EXPECT_EQ(Modes::indexFromValue(5), 0);
    EXPECT_EQ(Modes::valueFromIndex(19), 100);
    EXPECT_EQ(Modes::valueFromIndex(20), 0);
}
