#include "typeinfo/DrawingEnumMaps.h"

#include "attributes/VyreAttribute.h"
#include "database/OxDbSymbolTable.h"
#include "database/OxDmUtil.h"
#include "support/DrawingTest.h"
#include "support/PrintText.h"

using A = VyreAttribute;

class DrawingEnumMapsTest : public DrawingTest {
protected:
    // Returns the text of each value in the enum map, in the order in which users see the values.
    static std::vector<CString> texts(const VyreEnumMap& map, OxDbDatabase* from) {
        std::vector<CString> texts;
        for (const auto value : map.getValues(from)) texts.push_back(map.getString(value));
        return texts;
    }
    static A held(A::Kind kind, OxDbObjectId id) {
        A attribute(kind);
        attribute.setValue<OxDbObjectId>(id);
        return attribute;
    }
};

TEST_F(DrawingEnumMapsTest, ListTextStylesAndBlocks) {
    const VyreEnumMapTextStyle styles;
    EXPECT_EQ(texts(styles, &drawing), std::vector<CString>{u"Standard"});
    const auto style = styles.getValue(u"Standard");
    EXPECT_EQ(OxDbObjectId(style), drawing.textstyle());
    EXPECT_TRUE(styles.validate(held(A::kHARDPOINTER, drawing.textstyle()), drawing.textstyle(), nullptr));
    EXPECT_EQ(styles.getValues(nullptr).get_count(), 0u);
    EXPECT_EQ(styles.getString(style), u"");

    const VyreEnumMapBlock blocks;
    EXPECT_EQ(texts(blocks, nullptr), (std::vector<CString>{u"*Model_Space", u"*Paper_Space"}));
    VyreEnumMap::Value block = 0;
    CString name;
    EXPECT_TRUE(blocks.findValue(u"*Paper_Space", block));
    EXPECT_TRUE(blocks.clone()->findString(block, name));
    EXPECT_EQ(name, u"*Paper_Space");
    EXPECT_FALSE(blocks.findString(1, name));
}

TEST_F(DrawingEnumMapsTest, OfferArrowheadsBeforeTheyHaveABlock) {
    const VyreEnumMapArrowhead arrows;
    const KivULongPtrList codes = arrows.getValues(nullptr);
    EXPECT_EQ(codes.size(), 18u);
    for (const auto code : codes) {
        CString text;
        EXPECT_TRUE(arrows.findString(code, text));
        const auto block = arrows.getValue(text);
        EXPECT_TRUE(OxDbObjectId(block).isValid()) << utf8Of(text);
        EXPECT_EQ(arrows.getString(block), text);
    }
    OxDbObjectId dot;
    OxDmUtil::findArrowId(u"_Dot", &drawing, dot);
    EXPECT_EQ(arrows.getString(dot.value()), u"Dot");
    EXPECT_EQ(arrows.getString(drawing.modelSpaceId().value()), u"");
    EXPECT_EQ(arrows.getValue(u"no arrow"), 0u);

    CString message;
    EXPECT_TRUE(arrows.validate(held(A::kSOFTPOINTER, dot), dot, &message));
    EXPECT_FALSE(arrows.validate(held(A::kSOFTPOINTER, OxDbObjectId()), dot, &message));
    EXPECT_EQ(message, u"0 is not a valid value of SOFTPOINTER.");
    EXPECT_FALSE(arrows.validate(held(A::kINT64, dot), dot, &message));
    EXPECT_EQ(message, u"Error: attempting to validate non='object id' attribute type for attribute 'INT64'");
}

TEST_F(DrawingEnumMapsTest, ListGivenObjectsWithTheirNames) {
    VyreEnumListObjectIdToString map;
    EXPECT_TRUE(map.set({{OxDbObjectId(9), u"B"}, {OxDbObjectId(3), u"A"}, {OxDbObjectId(9), u"A"}}));
    EXPECT_EQ(texts(map, nullptr), (std::vector<CString>{u"B", u"A", u"B"}));
    EXPECT_EQ(map.clone()->getValue(u"A"), 3u);
    EXPECT_EQ(map.getValue(u"C"), 0u);
}
