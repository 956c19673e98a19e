#include "typeinfo/BoolTypeInfos.h"

#include "typeinfo/TypeInfoTest.h"

using A = VyreAttribute;

class BoolTypeInfosTest : public TypeInfoTest {};

TEST_F(BoolTypeInfosTest, ReadWordsAndNumbers) {
    const VyreAttributeTypeInfoBoolNoYes info;
    for (const auto& [text, expected] : {std::pair<CString, int>{u"yes", 1},
                                         {u"No", 0},
                                         {u"2", 1},
                                         {u"-1", 1},
                                         {u"0x10", 1},
                                         {u"0", 0},
                                         {u"", 0},
                                         {u"1.5", -1},
                                         {u"1 ", -1},
                                         {u"True", -1}}) {
        A value(A::kBOOL);
        CString message;
        EXPECT_EQ(info.parseValue(text, value, object, &message), expected >= 0) << utf8Of(text);
        EXPECT_EQ(value.value<std::int32_t>(), expected == 1) << utf8Of(text);
        EXPECT_EQ(message, expected >= 0 ? u"" : u"Enter Yes or No.") << utf8Of(text);
    }
    CString message;
    EXPECT_FALSE(info.validateValue(A(named(A::kINT)), object, &message, info.noTyping));
    EXPECT_EQ(message, u"Error: attempting to validate non-'kBool' attribute type for attribute 'Value'");
}

TEST_F(BoolTypeInfosTest, CanUseOtherWordsThanTrueAndFalse) {
    const struct {
        std::unique_ptr<VyreAttributeTypeInfo> info;
        CString trueWord, falseWord;
    } cases[] = {
        {createBoolTypeInfo(0), u"True", u"False"},
        {createBoolTypeInfo(1), u"Yes", u"No"},
        {createBoolTypeInfo(2), u"Tag", u"Label"},
        {createBoolTypeInfo(3), u"Spline", u"Straight"},
        {createBoolTypeInfo(4), u"Stacked", u"Not stacked"},
        {createBoolTypeInfo(5), u"Enabled", u"Disabled"},
        {createBoolTypeInfo(6), u"On", u"Off"},
        {createBoolTypeInfo(7), u"Left", u"Right"},
        {createBoolTypeInfo(8), u"Fractional", u"Decimal"},
        {createBoolTypeInfo(9), u"Incurve", u"Outcurve"},
        {createBoolTypeInfo(10), u"True", u"False"},
        {std::make_unique<VyreAttributeTypeInfoBoolClockwise>(), u"Clockwise", u"Counterclockwise"},
        {std::make_unique<VyreAttributeTypeInfoBoolNewAddToExisting>(), u"Add to existing", u"New"},
    };
    const auto truth = [](std::int32_t value) { return valueOf<std::int32_t>(A::kBOOL, value); };
    for (const auto& [info, trueWord, falseWord] : cases) {
        const auto copy = info->duplicate();
        EXPECT_EQ(copy->formatValueForObject(truth(1), object), trueWord);
        EXPECT_EQ(copy->formatValue(truth(-7), VyreFormatInfo(), &drawing), trueWord);
        EXPECT_EQ(copy->formatValueForObject(truth(0), object), falseWord);
    }
}

TEST_F(BoolTypeInfosTest, HaveTwoAtomsAsTheirRange) {
    VyreAttributeTypeInfoBool info;
    const auto atom = [](std::uint32_t id) { return valueOf<std::uint32_t>(A::kATOM, id); };
    EXPECT_FALSE(info.setRangeFromAttributes(atom(3758), atom(3758), nullptr, nullptr));
    EXPECT_FALSE(info.setRangeFromAttributes(number(1), atom(3758), nullptr, nullptr));
    EXPECT_EQ(info.getTrueString(), CString(u"True"));
    EXPECT_TRUE(info.setRangeFromAttributes(atom(3759), atom(3758), nullptr, nullptr));
    EXPECT_EQ(info.getTrueString(), CString(u"On"));
    EXPECT_EQ(info.getFalseString(), CString(u"Off"));

    A no, yes;
    EXPECT_TRUE(info.getRangeAsAttributes(no, yes, nullptr, nullptr));
    EXPECT_TRUE(no == valueOf<std::int32_t>(A::kBOOL, 0) && yes == valueOf<std::int32_t>(A::kBOOL, 1));

    info.setEnumMap(nullptr);
    EXPECT_EQ(info.getTrueString(), nullptr);
    EXPECT_EQ(info.formatValueForObject(yes, object), u"");
    EXPECT_FALSE(info.parseValue(u"1", yes, object, nullptr));
}
