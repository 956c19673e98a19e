#include "Utils/ModuleText.h"
#include "graphics/OxCmColor.h"
#include "typeinfo/ColorAndLineWeightTypeInfos.h"
#include "typeinfo/TypeInfoTest.h"

using A = VyreAttribute;

class ColorTypeInfoTest : public TypeInfoTest {};

TEST_F(ColorTypeInfoTest, ReadsEveryTextThatItShows) {
    const VyreAttributeTypeInfoColor info;
    const struct {
        CString typed;
        int index;
        CString shown;
    } cases[] = {
        {u"Red", 1, u"Red"},         {u"Yellow", 2, u"Yellow"}, {u"ByLayer", 256, u"ByLayer"},
        {u"ByBlock", 0, u"ByBlock"}, {u"12", 12, u"Color 12"},  {u"Color 12", 12, u"Color 12"},
        {u"5", 5, u"Blue"},
    };
    for (const auto& [typed, index, shown] : cases) {
        A color(A::kCOLOR), number(A::kINT);
        EXPECT_TRUE(info.parseValue(typed, color, object, nullptr));
        EXPECT_TRUE(info.parseValue(typed, number, object, nullptr));
        EXPECT_EQ(color.value<OxCmColor*>()->colorIndex(), index);
        EXPECT_EQ(number.value<std::int32_t>(), index);
        EXPECT_EQ(info.formatValueForObject(color, object), shown);
        EXPECT_EQ(info.formatValue(number, {}, nullptr), shown);
        EXPECT_EQ(info.findNamedValue(typed), index);
    }
    A color(A::kCOLOR), number(A::kINT);
    EXPECT_EQ(info.formatValueForObject(color, object), u"ByLayer");  // no colour has been set
    EXPECT_TRUE(info.parseValue(u"10,20,30", color, object, nullptr));
    EXPECT_EQ(info.formatValueForObject(color, object), u"10,20,30");
    CString message;
    for (const CString bad : {u"bluish", u"red", u"257", u"-1", u"1,2,256", u""}) {
        EXPECT_FALSE(info.parseValue(bad, color, object, &message)) << utf8Of(bad);
        EXPECT_EQ(message, vyreFormattedText(19525, bad));
    }
    EXPECT_EQ(info.formatValueForObject(color, object), u"10,20,30");
    EXPECT_FALSE(info.parseValue(u"10,20,30", number, object, nullptr));
}

TEST_F(ColorTypeInfoTest, LineWeightsAreShownInTheHostsUnit) {
    static std::uint32_t unit;
    VyreHostCallbackTable hooks{};
    hooks[kEditLineWeight] = [](void* display) {
        static_cast<VyreLineWeightDisplay*>(display)->unit = unit;
        return unit != 9;
    };
    const auto info = VyreAttributeTypeInfoLineWeight().duplicate();
    const auto shown = [&](int weight) { return info->formatValueForObject(valueOf<int>(A::kINT, weight), object); };
    EXPECT_EQ(shown(25), u"");
    VyreAttributeTypeInfo::setSecondCallbackTable(hooks);
    unit = 0;
    EXPECT_EQ(shown(25), u" 0.010 in");
    unit = 1;
    const std::pair<int, CString> cases[] = {
        {25, u"0.25 mm"}, {-1, u"ByLayer"}, {-2, u"ByBlock"}, {-3, u"Default"}, {-4, u""}};
    for (const auto& [weight, text] : cases) EXPECT_EQ(shown(weight), text);
    unit = 9;
    EXPECT_EQ(shown(25), u"");
    VyreAttributeTypeInfo::setSecondCallbackTable({});
    CString message;
    EXPECT_FALSE(info->validateValue(number(1), object, &message, info->noTyping));
    EXPECT_TRUE(info->validateValue(A(A::kINT), object, &message, info->noTyping));
}
