/*
 * Checks how new objects get numbered names and how new layers get names from the settings of a
 * class. Counters live in a node of the drawing's tree, one node for each key, and asking for the
 * next text both reads and advances the stored value. Layer names join a default name from the
 * class node with a text, and the layer is then found or made. Steps within a test build on each
 * other: later expectations use the counter value or the layer that earlier calls left behind.
 */
#include "TreeTest.h"
#include "attributes/fields/FeatureLayerName.h"
#include "database/OxDbSymbolTable.h"
#include "dbobject/VyreDbEntity.h"
#include "settings/VyreDbNameTemplatesNode.h"
#include "settings/classes/VyreDbClassNode.h"

// Tests for the names of new objects and of their layers.

using Templates = VyreDbNameTemplatesNode;

TEST_F(TreeTest, CountersProvideNumbersForNewNames) {
    const VyreAtom roads = key(u"Road names");
    const auto next = [&] {
        CString text;
        EXPECT_EQ(VyreDbNameTemplatesRoot::getNextCounterText(&drawing, roads, u"Next", text), Quarn::eOk);
        return text;
    };
    EXPECT_TRUE(Templates::getNameTemplatesNode(&drawing, roads, false).isNull());
    EXPECT_EQ(next(), u"1");
    EXPECT_EQ(next(), u"2");
    const OxDbObjectId id = Templates::getNameTemplatesNode(&drawing, roads, false);
    // The text shows the value before the increment: 3 with an increment of 5 gives 0003, then
    // 0008. A minus sign takes up one of the digits, so -5 with 3 digits is -05. Longer numbers
    // aren't cut, and the value wraps around after 2147483647.
    const struct {
        std::int32_t value, increment;
        std::uint32_t digits;
        const char16_t *first, *second;
    } cases[] = {{3, 5, 4, u"0003", u"0008"},
                 {-5, 1, 3, u"-05", u"-04"},
                 {123, 1, 2, u"123", u"124"},
                 {7, 1, 0, u"7", u"8"},
                 {2147483647, 1, 1, u"2147483647", u"-2147483648"}};
    for (const auto& row : cases) {
        {
            const SmartObject<Templates> node(id, OxDb::kForWrite);
            auto& counter = *node->getCounter(u"Next", false);
            counter.setValue(row.value), counter.setIncrement(row.increment), counter.setDigits(row.digits);
        }
        EXPECT_EQ(next(), row.first);
        EXPECT_EQ(next(), row.second);
    }
    {
        const SmartObject<Templates> node(id, OxDb::kForWrite);
        node->getCounter(u"Next", false)->setDigits(0xFFFFFFFF);  // as in a damaged drawing
        EXPECT_FALSE(node->addCounter(u"Next"));
        EXPECT_TRUE(node->addCounter(u"Other"));
    }
    // A huge number of digits is limited, here to a text of 64 characters.
    EXPECT_EQ(next().GetLength(), 64);
    const auto again = savedAndRead();
    const SmartObject<Templates> there(in(*again, id), OxDb::kForWrite);
    // The last row left -2147483647 in the counter. The call for the long text used it, which
    // leaves -2147483646 even after saving and reading.
    EXPECT_EQ(there->getCounter(u"Next", false)->next(false), -2147483646);
    EXPECT_EQ(there->resetCounters(), 1);
    EXPECT_TRUE(there->removeCounter(u"Other"));
    EXPECT_FALSE(there->getCounter(u"Other", false));
}

TEST_F(TreeTest, NewObjectsGetTheLayerOfTheirClass) {
    CString name;
    OxDbObjectId layer;
    EXPECT_EQ(makeFeatureLayerName(VyreDbEntity::desc(), u"Main", name, layer, &drawing), Quarn::eNullObjectPointer);
    const SmartObject<VyreDbClassNode> node(VyreDbClassNode::getClassNode(&drawing, VyreDbEntity::desc(), true),
                                            OxDb::kForWrite);
    node->setString(kFeatureLayerNameDefault, u"Road");
    // The asterisk in the modifier stands for the given text, so Road and Main become Road-Main.
    node->setInt(kFeatureLayerDefaultModifier, kAffixAfter);
    node->setString(kFeatureLayerDefaultModifierValue, u"-*");
    for (const auto& [text, expected] :
         {std::pair(u"Main", u"Road-Main"), {u"12/3", u"Road-12_3"}, {u"<[Name]>", u"Road-"}}) {
        EXPECT_EQ(makeFeatureLayerName(VyreDbEntity::desc(), text, name, layer, &drawing), Quarn::eOk);
        EXPECT_EQ(name, expected);
        EXPECT_EQ(SmartObject<OxDbLayerTableRecord>(layer)->getName(), expected);
    }
    node->setString(kFeatureLayerNameDefault, u"");
    const auto countLayers = [&] {
        int count = 0;
        for ([[maybe_unused]] const auto& each : SmartObject<OxDbSymbolTable>(drawing.layerTableId())->records())
            ++count;
        return count;
    };
    // Without a default name the call fails and must not leave a new layer behind.
    const int layers = countLayers();
    EXPECT_EQ(makeFeatureLayerName(VyreDbEntity::desc(), u"Main", name, layer, &drawing), Quarn::eRecordNotInTable);
    EXPECT_EQ(countLayers(), layers);

    const OxDbObjectId id = add(new VyreDbEntity);
    {
        const SmartObject<VyreDbEntity> entity(id, OxDb::kForWrite);
        entity->setAtom(kGeneralName, key(u"Main"));
        entity->setLayerByName(u"Signs *", {}, false);
        EXPECT_EQ(entity->layer(), u"Signs Main");
        node->setString(kFeatureLayerNameDefault, u"Road");
        entity->setLayerByName({}, {}, true);
        EXPECT_EQ(entity->layer(), u"Road-Main");
    }

    // This is still the layer Road- from the last row above. The new layer copies its locked
    // state.
    SmartObject<OxDbLayerTableRecord>(layer, OxDb::kForWrite)->setIsLocked(true);
    name = u"A*B";
    OxDbObjectId made;
    EXPECT_EQ(ensureLayer(made, name, u"Road-", &drawing), Quarn::eOk);
    EXPECT_EQ(name, u"A_B");
    EXPECT_TRUE(SmartObject<OxDbLayerTableRecord>(made)->isLocked());
    EXPECT_EQ(ensureLayer(layer, name, {}, &drawing), Quarn::eOk);
    EXPECT_EQ(layer, made);
    EXPECT_EQ(ensureLayer(layer, name = u"", {}, &drawing), Quarn::eRecordNotInTable);
}
