/*
 * Checks how a drawing records which template or style an object refers to, through a main host
 * that owns one item host for each kind and a separate host for styles. The tests change the
 * fixture's drawing, save it and read it back. They then run the same checks on the open drawing
 * and on the copy, where in() finds the counterpart of an id.
 */
#include "database/OxDbDictionary.h"
#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"
#include "references/VyreDbReferencedTemplateHost.h"
#include "references/VyreObjReferencesImp.h"
#include "support/DrawingTest.h"
#include "support/PrintText.h"

using ItemHost = VyreDbReferencedItemHost;
using TemplateHost = VyreDbReferencedTemplateHost;

class ReferencedTemplatesTest : public DrawingTest {
protected:
    // Passes false so that the lookup doesn't create a host. Without a host the id stays null and
    // the result tests as false.
    static SmartObject<TemplateHost> hostOf(OxDbDatabase& drawing) {
        OxDbObjectId id;
        TemplateHost::getHostId(id, &drawing, 0, false);
        return SmartObject<TemplateHost>(id, OxDb::kForWrite);
    }
};

TEST_F(ReferencedTemplatesTest, AreStoredForEachObject) {
    const OxDbObjectId item = add(new OxDbDictionary), other = add(new OxDbDictionary);
    auto* const record = new VyreDbReferencedTemplateRecord;
    record->name = u"Road.dwt";
    record->path = u"C:\\Templates\\";
    const OxDbObjectId mapped = add(record);
    // Starts with a text so that the empty result shows that the call clears the path for an
    // unrecorded item.
    CString path = u"before";
    getReferencedTemplatePath(path, item);
    EXPECT_EQ(path, u"");
    EXPECT_FALSE(isReferencedItem(item) || isReferencedItem({}));
    EXPECT_FALSE(hostOf(drawing)) << "queries don't create the host";

    // The kind is an index into the item hosts. There are seven, 0 to 6, so 6 is accepted and 7 is
    // refused.
    EXPECT_TRUE(ItemHost::addReferencedItem(item, mapped, 0));
    EXPECT_TRUE(ItemHost::addReferencedItem(other, {}, 6));
    EXPECT_FALSE(ItemHost::addReferencedItem(other, {}, 7));
    const auto again = savedAndRead();
    for (OxDbDatabase* const each : {&drawing, again.get()}) {
        getReferencedTemplatePath(path, in(*each, item));
        EXPECT_EQ(path, u"C:\\Templates\\Road.dwt");
        EXPECT_FALSE(isReferencedItem(in(*each, other))) << "recorded under another kind";
        EXPECT_TRUE(ItemHost::findReferencedItem(in(*each, other), nullptr, 6));
    }
}

TEST_F(ReferencedTemplatesTest, GetASeparateHostForStylesWhenTheyAreSaved) {
    OxDbObjectId id;
    ASSERT_EQ(TemplateHost::getHostId(id, &drawing, 0, true), Quarn::eOk);
    EXPECT_EQ(hostOf(drawing)->hostCount(), 7u);
    SmartObject<ItemHost>(hostOf(drawing)->hostAt(0), OxDb::kForWrite)->addStyleRecord(id, id);
    // Saving moves the style record in the open drawing too, so the undo position must be compared
    // around it.
    const std::size_t steps = drawing.undoLog().position();
    const auto again = savedAndRead();
    EXPECT_EQ(drawing.undoLog().position(), steps) << "saving must not add an undo step";
    for (OxDbDatabase* const each : {&drawing, again.get()}) {
        // Seven item hosts and the new style host make 8, with the style host last, at index 7.
        ASSERT_EQ(hostOf(*each)->hostCount(), 8u);
        const SmartObject<VyreDbReferencedStyleInfoHost> styles(hostOf(*each)->hostAt(7));
        ASSERT_TRUE(styles);
        EXPECT_EQ(styles->records.size(), 1u);
        // The record must be moved, not copied, so the item host no longer has it.
        EXPECT_TRUE(SmartObject<ItemHost>(hostOf(*each)->hostAt(0))->styleRecords().empty());
    }
    EXPECT_EQ(TemplateHost::getHostId(id, &drawing, 1, true), Quarn::eOk);
    EXPECT_EQ(VyreObjReferencesImp::create(hostOf(drawing)->objectId()).getHardOwnershipIds().size(), 8u);
}

// If the host copies the drawing while this module isn't loaded, the copy has null ids instead of item hosts.
TEST_F(ReferencedTemplatesTest, GetMissingItemHostsOnDemand) {
    const OxDbObjectId item = add(new OxDbDictionary), other = add(new OxDbDictionary);
    ASSERT_TRUE(ItemHost::addReferencedItem(item, {}, 1));
    {
        const auto host = hostOf(drawing);
        host->createStyleInfoHost(true);
        DwgRecord filed;
        DwgRecorder recorder(filed, OxDbDwgFiler::kFileFiler, &drawing);
        EXPECT_EQ(host->dwgOutFields(&recorder), Quarn::eOk);
        auto values = filed.values();
        // Only the item host at index 1, which holds the record of item, keeps its id. The other
        // item hosts and the style host become null.
        for (DwgValue& value : values)
            if (value.kind() == DwgKind::HardOwnershipId && value.as<OxDbObjectId>() != host->hostAt(1))
                value = OxDbHardOwnershipId();
        const DwgRecord record(values);
        DwgPlayer player(record, OxDbDwgFiler::kFileFiler, &drawing);
        EXPECT_EQ(host->dwgInFields(&player), Quarn::eOk);
    }
    // A search must cope with the null id at index 0. Adding then has to supply a host there.
    EXPECT_FALSE(ItemHost::findReferencedItem(other, nullptr, 0));
    EXPECT_TRUE(ItemHost::addReferencedItem(other, {}, 0));
    const auto again = savedAndRead();
    for (OxDbDatabase* const each : {&drawing, again.get()}) {
        EXPECT_TRUE(ItemHost::findReferencedItem(in(*each, other), nullptr, 0));
        EXPECT_TRUE(ItemHost::findReferencedItem(in(*each, item), nullptr, 1)) << "recorded before the ids were lost";
        ASSERT_EQ(hostOf(*each)->hostCount(), 8u);
        EXPECT_TRUE(SmartObject<VyreDbReferencedStyleInfoHost>(hostOf(*each)->hostAt(7)));
    }
}
