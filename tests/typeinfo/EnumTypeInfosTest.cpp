#include "typeinfo/EnumTypeInfos.h"

#include "typeinfo/TypeInfoTest.h"

using A = VyreAttribute;

namespace {

A choice(std::uint32_t value, std::uint32_t kind = A::kENUM) {
    return valueOf<std::uint64_t>(kind, value);
}

// Returns the text of each choice, in the order in which the property palette lists the choices.
std::vector<CString> choicesOf(const VyreAttributeTypeInfo& info) {
    std::vector<CString> texts;
    std::unique_ptr<VyreEnumMap> map;
    info.cloneEnumMap(map);
    if (map)
        for (const auto value : map->getValues(nullptr)) texts.push_back(map->getString(value));
    return texts;
}

// An enum map in which users can also type the number of a value instead of its text.
class Numbered : public VyreEnumMapString {
public:
    using VyreEnumMapString::VyreEnumMapString;
    bool findString(Value value, CString& text) const override { return !(text = getString(value)).IsEmpty(); }
};

}  // namespace

class EnumTypeInfosTest : public TypeInfoTest {};

TEST_F(EnumTypeInfosTest, ReadAndShowTheWordOfAChoice) {
    VyreAttributeTypeInfoEnum info(std::make_unique<Numbered>(VyreEnumMapString::Table{{4, u"four"}, {16, u"XVI"}}));
    for (const auto& [text, value] : {std::pair<CString, int>{u"four", 4},
                                      {u"0x10", 16},
                                      {u"4", 4},
                                      {u"5", -1},
                                      {u"Four", -1},
                                      {u"4x", -1},
                                      {u"4294967300", -1}})
        for (const std::uint32_t kind : {A::kENUM, A::kINT, A::kATOM, A::kINT64}) {
            A parsed(kind);
            EXPECT_EQ(info.parseValue(text, parsed, object, nullptr), value > 0) << utf8Of(text);
            EXPECT_TRUE(parsed == choice(value > 0 ? value : 0, kind)) << utf8Of(text);
        }
    A real = number(3);
    EXPECT_FALSE(info.parseValue(u"four", real, object, nullptr));

    VyreFormatInfo upper;
    upper.setCaseCode(caseUpper);
    const struct {
        A value;
        CString shown, inCapitals;
    } cases[] = {
        {choice(4), u"four", u"FOUR"},  {choice(4, A::kATOM), u"four", u"FOUR"},
        {choice(5), u"", u""},          {choice(4, A::kSOFTPOINTER), u"four", u"FOUR"},
        {text(u"own"), u"own", u"own"},
    };
    for (const auto& [value, shown, inCapitals] : cases) {
        EXPECT_EQ(info.formatValueForObject(value, object), shown);
        EXPECT_EQ(info.formatValue(value, upper, &drawing), inCapitals);
    }

    CString message;
    EXPECT_TRUE(info.validateValue(choice(4), object, &message, info.noTyping));
    EXPECT_FALSE(info.validateValue(choice(5, named(A::kENUM)), object, &message, info.noTyping));
    EXPECT_EQ(message, u"5 is not a valid value of Value.");
    info.setEnumMap(nullptr);
    EXPECT_FALSE(info.validateValue(choice(4), object, nullptr, info.noTyping));
    EXPECT_EQ(info.formatValueForObject(choice(4), object), u"");
}

TEST_F(EnumTypeInfosTest, ListTheirChoices) {
    const struct {
        std::unique_ptr<VyreAttributeTypeInfo> info;
        std::vector<CString> texts;
    } cases[] = {
        {std::make_unique<VyreAttributeTypeInfoEnumRotationDir>(), {u"Clockwise", u"Counterclockwise"}},
        {std::make_unique<VyreAttributeTypeInfoEnumPointDesc>(),
         {u"Description", u"Code", u"Code, then description", u"Description, then code"}},
        {std::make_unique<VyreAttributeTypeInfoEnumConflictResolution>(), {u"Skip", u"Replace", u"Keep both"}},
        {std::make_unique<VyreAttributeTypeInfoEnumKivDbSetupVarsDrawingUnits>(),
         {u"Meters", u"Decimeters", u"Centimeters", u"Millimeters", u"Feet", u"Inches"}},
        {createUnitEnumTypeInfo(kGridCoordinateSettings | VyreFormatPart::Unit), {u"meter", u"foot"}},
        {std::make_unique<VyreAttributeTypeInfoEnumAngularFormat>(),
         {u"Decimal", u"DD°MM'SS", u"DD° MM' SS", u"DD.MMSS"}},
        {std::make_unique<VyreAttributeTypeInfoUserDefinedEnum>(), {}},
    };
    for (const auto& [info, texts] : cases) {
        EXPECT_EQ(choicesOf(*info), texts);
        EXPECT_EQ(choicesOf(*info->duplicate()), texts);
    }
    EXPECT_FALSE(createUnitEnumTypeInfo(1));
}

TEST_F(EnumTypeInfosTest, ComputeTheirChoicesFromACode) {
    VyreAttributeTypeInfoEnumPrecision precision;
    EXPECT_EQ(choicesOf(precision).front(), u"1");
    precision.setCode(kDmsSpacedSymbols);
    precision.setEnumMap(std::make_unique<VyreEnumMapBool>());
    EXPECT_EQ(choicesOf(*precision.duplicate()).front(), u"1 degree");
    EXPECT_FALSE(precision.getEnumMap());

    VyreAttributeTypeInfoEnumAngularFormat format;
    EXPECT_EQ(format.formatValueForObject(choice(kDecimalForm), object), u"");
    EXPECT_EQ(format.duplicate()->formatValueForObject(choice(kDecimalForm), object), u"Decimal");
    format.setCode(kRadian);
    EXPECT_EQ(choicesOf(format), std::vector<CString>{u"Decimal"});
}

TEST_F(EnumTypeInfosTest, StoreTheIdsOfLinkedAttributes) {
    VyreAttributeTypeInfoEnum info;
    info.setLinkedAttributeIds({{1, 2}, {}}, {7});
    const auto copy = info.duplicate();
    auto& same = dynamic_cast<VyreAttributeTypeInfoEnum&>(*copy);
    EXPECT_EQ(same.getLinkedAttributeIds().get_first(), 7u);
    EXPECT_EQ(same.getLinkedAttributeIdsByValue(), info.getLinkedAttributeIdsByValue());
    EXPECT_GT(same.getMemorySize(false), VyreAttributeTypeInfoEnum().getMemorySize(false));
}
