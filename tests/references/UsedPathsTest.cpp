/*
 * Tests the numbers that a drawing gives to the property paths in use, and the property mappings
 * of classes. Saving the drawing and reading it again shows that paths, numbers and mapping
 * entries are filed. A number must not pass to another insertion after its path is removed, and an
 * undo must not take back a path that was added with undo off.
 */
#include "attributes/PropertySetPaths.h"
#include "database/OxDbIdMapping.h"
#include "datasources/VyreDbMappingClass.h"
#include "frame/base/VyreUndoDisabler.h"
#include "framework/KivDict.h"
#include "references/VyreDbUsedPropertySetPathHost.h"
#include "support/DrawingTest.h"
#include "support/PrintText.h"

class UsedPathsTest : public DrawingTest {};

TEST_F(UsedPathsTest, NeverGetANumberThatWasUsedBefore) {
    using Host = VyreDbUsedPropertySetPathHost;
    // 0 stands for a path without a number, and asking for it must not create the host.
    EXPECT_EQ(getPropertySetPathIndex(&drawing, u"Roads:Owner"), 0u);
    EXPECT_TRUE(Host::getHostId(&drawing, false).isNull());
    {
        const SmartObject<Host> host(Host::getHostId(&drawing, true), OxDb::kForWrite);
        EXPECT_EQ(host->insertPath(u"Roads:Owner"), 1u);
        EXPECT_EQ(host->insertPath(u"Roads:Width"), 2u);
        EXPECT_EQ(host->insertPath(u"Roads:Owner"), 1u);
        // Owner was inserted twice, so one removal, here in other letter case, leaves it with
        // number 1. Width was inserted once and goes; inserted again, it gets 3 and not its former
        // 2.
        host->removePath(u"Roads:Width");
        host->removePath(u"roads:owner");
    }
    const auto again = savedAndRead();
    const SmartObject<Host> host(Host::getHostId(again.get(), false), OxDb::kForWrite);
    ASSERT_TRUE(host);
    EXPECT_EQ(host->insertPath(u"Roads:Width"), 3u);
    EXPECT_EQ(getPropertySetPath(again.get(), 1), u"Roads:Owner");
    EXPECT_EQ(getPropertySetPath(again.get(), 2), u"");
    EXPECT_EQ(getPropertySetPathIndex(again.get(), u"Roads:Width"), 3u);
}

TEST_F(UsedPathsTest, AreKeptByUndo) {
    undoMark(&drawing);
    findOrAddPropertySetPath(&drawing, u"Roads:Owner");
    undoMark(&drawing);
    std::uint32_t width = 0;
    {
        const VyreUndoDisabler undoOff(&drawing);  // as for an update of references
        width = findOrAddPropertySetPath(&drawing, u"Roads:Width");
    }
    // The undone step added Owner, and the table as it was before that step doesn't contain Width.
    // Its number must survive all the same.
    EXPECT_TRUE(undo(&drawing));
    EXPECT_EQ(getPropertySetPath(&drawing, width), u"Roads:Width");
}

TEST_F(UsedPathsTest, AreMappedSeparatelyForEachClass) {
    auto* const made = new VyreDbMappingClass;
    made->setPropertySetName(u"Parcels");
    made->addEntry(OxDbObject::desc(), u"OWNER", u"Owner");
    made->addEntry(OxDbObject::desc(), u"AREA", u"Area");
    const OxDbObjectId id = add(made);
    const auto again = savedAndRead();
    const OpenedObject<VyreDbMappingClass> mapping(in(*again, id));
    std::vector<VyreDbMappingClass::Entry> entries;
    mapping->entriesOf(entries, OxDbObject::desc());
    EXPECT_EQ(entries, (std::vector<VyreDbMappingClass::Entry>{{u"OWNER", u"Owner"}, {u"AREA", u"Area"}}));
    // The vector still holds the two former entries, so the call must also empty it.
    mapping->entriesOf(entries, VyreDbMappingClass::desc());
    EXPECT_TRUE(entries.empty()) << "derived classes have their own";
}
