/*
 * Checks how enum maps convert between numbers and names, and how they validate attributes. The
 * first three tests ask maps without a drawing, through copies, directly or after a refused
 * change. The last derives a map of its own that records which drawing `validate` hands to
 * `getValues`.
 */
#include "Utils/KivULongList.h"
#include "atoms/VyreAtom.h"
#include "attributes/Samples.h"
#include "attributes/VyreEnumMap.h"
#include "runtime/OxDbObjectId.h"
#include "support/DrawingTest.h"
#include "support/PrintText.h"

using A = VyreAttribute;
using Value = VyreEnumMap::Value;

static std::vector<Value> valuesOf(const VyreEnumMap& map) {
    const KivULongPtrList values = map.getValues(nullptr);
    return {values.begin(), values.end()};
}

TEST(EnumMap, ConvertsBetweenValuesAndText) {
    const VyreEnumMapStatic module({{7, 20461}, {2, 20459}, {9, 20461}}, u"VyrevBase130");
    const VyreEnumMapString own({{7, u"Text"}, {2, u"Real"}, {9, u"Text"}});
    // Both maps hold the same pairs, so one set of expectations serves them. The values are
    // entered as 7, 2, 9 and come back in ascending order. 7 and 9 share a name, and the lookup by
    // name must give 7.
    for (const VyreEnumMap* map : {static_cast<const VyreEnumMap*>(&module), static_cast<const VyreEnumMap*>(&own)}) {
        const auto copy = map->clone();
        EXPECT_EQ(valuesOf(*copy), (std::vector<Value>{2, 7, 9}));
        EXPECT_EQ(copy->getString(2), u"Real");
        EXPECT_EQ(copy->getString(3), u"");
        // The 5 shows that a failed lookup leaves the variable alone. It fails because case
        // counts: "text" isn't "Text".
        Value value = 5;
        EXPECT_FALSE(copy->findValue(u"text", value));
        EXPECT_EQ(value, 5u);
        EXPECT_TRUE(copy->findValue(u"Text", value));
        EXPECT_EQ(value, 7u);
        EXPECT_EQ(copy->getValue(u"nothing"), 0u);
    }
}

TEST(EnumMap, UsesTheNamesOfTwoAtomsForTrueAndFalse) {
    const VyreEnumMapBool map(3754, 3755);
    EXPECT_EQ(valuesOf(map), (std::vector<Value>{0, 1}));
    EXPECT_EQ(map.getString(1), u"Yes");
    EXPECT_EQ(map.getString(2), u"");
    Value value = 5;
    // `findValue` doesn't know the names here, although `getString` returns them. Only
    // `getBoolValue` and `getValue` convert them back.
    EXPECT_FALSE(map.findValue(u"Yes", value));
    EXPECT_FALSE(map.getBoolValue(u"Perhaps", value));
    EXPECT_EQ(value, 5u);
    EXPECT_TRUE(map.getBoolValue(u"No", value));
    EXPECT_EQ(value, 0u);
    EXPECT_EQ(map.getValue(u"Yes"), 1u);
}

TEST(EnumMap, NumbersTheNamesThatAUserHasEntered) {
    VyreEnumMapUserDefined map({u"A", u"B"});
    EXPECT_EQ(valuesOf(map), (std::vector<Value>{0, 1}));
    EXPECT_EQ(map.getString(2), u"");
    EXPECT_EQ(map.getValue(u"B"), 1u);
    // An unknown name gives the number of names, here 2, and not 0 as in the maps above.
    EXPECT_EQ(map.getValue(u"C"), 2u);
    EXPECT_FALSE(map.setNames({}));
    EXPECT_EQ(map.getString(0), u"A");
}

class EnumMapInDrawingTest : public DrawingTest {};

TEST_F(EnumMapInDrawingTest, RefusesValuesThatTheDrawingDoesntOffer) {
    // A map whose values depend on the drawing.
    struct DrawingMap : VyreEnumMapString {
        KivULongPtrList getValues(OxDbDatabase* drawing) const override {
            // Recorded so that the test can tell that `validate` passes on the drawing of the
            // layer.
            asked = drawing;
            return VyreEnumMapString::getValues(drawing);
        }
        mutable OxDbDatabase* asked = nullptr;
    } map;
    map.set({{3, u"three"}, {0xFFFFFFFF, u"all"}});
    CString message;
    const auto check = [&](const VyreAttribute& value) { return map.validate(value, drawing.layerZero(), &message); };
    EXPECT_TRUE(check(plain<std::int32_t>(A::kENUM, 3)));
    EXPECT_EQ(map.asked, &drawing);
    EXPECT_TRUE(check(plain<std::int32_t>(A::kINT, -1)));
    EXPECT_TRUE(check(plain<std::int64_t>(A::kINT64, 3)));
    EXPECT_EQ(message, u"");
    // 0xFFFFFFFF is offered. A 32-bit -1 has these bits and is accepted above, but a 64-bit -1
    // also has its upper half set and matches nothing.
    EXPECT_FALSE(check(plain<std::int64_t>(A::kINT64, -1)));
    EXPECT_FALSE(check(plain<std::int32_t>(A::kENUM, 4)));
    EXPECT_EQ(message, u"4 is not a valid value of ENUM.");
    EXPECT_FALSE(check(A(A::kDOUBLE)));
    EXPECT_TRUE(message.Find(u"non-'kENUM'") > 0);
}
