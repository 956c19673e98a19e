#include "frame/VyreDataPurger.h"

#include "assoc/VyreDbAssocActionBody.h"
#include "database/OxDbBlockReference.h"
#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbLine.h"
#include "dbobject/VyreDbEntity.h"
#include "editor/CommandLine.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "framework/KivRelations.h"
#include "references/VyreDbReferencedTemplateHost.h"
#include "settings/tree/TreeById.h"
#include "settings/tree/VyreDbTreeNode.h"
#include "support/DrawingContent.h"
#include "support/DrawingTest.h"
#include "support/PrintText.h"

class DataPurgerTest : public DrawingTest {
protected:
    OxDbObjectId addTo(OxDbObjectId block, OxDbEntity* entity) {
        const SmartObject<OxDbBlockTableRecord> opened(block, OxDb::kForWrite);
        OxDbObjectId id;
        EXPECT_EQ(opened->appendEntity(id, entity), Quarn::eOk);
        entity->close();
        return id;
    }
    OxDbObjectId addBlock(const char16_t* name) {
        const SmartObject<OxDbSymbolTable> blocks(drawing.blockTableId(), OxDb::kForWrite);
        auto* const block = new OxDbBlockTableRecord;
        block->setName(name);
        OxDbObjectId id;
        EXPECT_EQ(blocks->add(block, id), Quarn::eOk);
        block->close();
        return id;
    }

    VyreDataPurger purger;
};

TEST_F(DataPurgerTest, RemovesProductDataButKeepsHostObjects) {
    const OxDbObjectId line = addTo(drawing.modelSpaceId(), new OxDbLine);
    const OxDbObjectId entity = addTo(drawing.modelSpaceId(), new VyreDbEntity);
    const OxDbObjectId root = VyreDbTreeNode::getRootNode(&drawing, true);
    const OxDbObjectId strings = VyreDatabaseDataVyreBase::of(&drawing)->getScriptStringPoolId();
    const OxDbObjectId style = VyreDbTreeNode::addNewChildById(VyreDbTreeNode::getStyleRootNode(&drawing, true),
                                                               std::make_unique<VyreDbTreeNode>(VyreAtom(87)));
    // Simulates a damaged drawing, in which the root node is also a child of one of its descendants.
    addChildReferenceEx(style, root, VyreAtom(88), false);
    {
        const SmartObject<OxDbLayerTableRecord> layer(drawing.layerZero(), OxDb::kForWrite);
        layer->setIsLocked(true);
    }
    EXPECT_EQ(purger.findBlockingContent(&drawing, 0, false), 2);
    for (int i = 0; i < 2; ++i) EXPECT_EQ(purger.purgeDrawing(&drawing, 0, false), Quarn::eOk);
    EXPECT_TRUE(entity.isErased() && root.isErased() && style.isErased() && strings.isErased());
    EXPECT_FALSE(line.isErased());
    EXPECT_EQ(purger.findBlockingContent(&drawing, 0, false), 0);
    EXPECT_EQ(purger.findBlockingContent(nullptr, 0, false), 3);
    EXPECT_EQ(purger.purgeDrawing(nullptr, 0, false), Quarn::eNoDatabase);
}

TEST_F(DataPurgerTest, RemovesOnlyActionsOfTheProduct) {
    const OxDbObjectId line = addTo(drawing.modelSpaceId(), new OxDbLine);
    OxDbObjectId own, network;
    const OxDbObjectId foreign = add(new OxDbAssocAction);
    VyreDbAssocManager::findOrCreateActionBody(own, line, VyreDbAssocActionBody::desc(), true);
    OpenedObject<VyreDbAssocActionBody>(own, OxDb::kForWrite)->attachDependency(line, true, false, 0);
    VyreDbAssocManager::getModelSpaceNetwork(network, &drawing, false);
    EXPECT_EQ(OpenedObject<OxDbAssocNetwork>(network, OxDb::kForWrite)->addAction(foreign, true), Quarn::eOk);

    EXPECT_EQ(purger.purgeDrawing(&drawing, 0, false), Quarn::eOk);
    const auto again = savedAndRead();
    for (const auto& [handle, object] : contentOf(*again))
        EXPECT_FALSE(object.name.starts_with("VyreDb")) << object.name;
    for (const OxDbObjectId id : {line, foreign}) EXPECT_FALSE(in(*again, id).isEffectivelyErased());
    EXPECT_EQ(OpenedObject<OxDbAssocNetwork>(in(*again, network))->actions().length(), 1);
}

TEST_F(DataPurgerTest, FailsIfSettingsRemain) {
    auto* const node = new VyreDbTreeNode(VyreAtom(87));  // not part of the tree
    OxDbObjectId id;
    ASSERT_EQ(drawing.addOxDbObject(id, node), Quarn::eOk);
    node->close();
    EXPECT_EQ(purger.purgeDrawing(&drawing, 0, false), Quarn::eContainerNotEmpty);
}

TEST_F(DataPurgerTest, IsBlockedByUsedBlocksWithProductObjects) {
    const OxDbObjectId block = addBlock(u"Sign");
    addTo(block, new VyreDbEntity);
    EXPECT_EQ(purger.findBlockingContent(&drawing, 0, false), 0);
    auto* const reference = new OxDbBlockReference;
    reference->setBlockTableRecord(block);
    addTo(drawing.modelSpaceId(), reference);
    EXPECT_EQ(purger.findBlockingContent(&drawing, 0, false), 1);
}

TEST_F(DataPurgerTest, ListsOwnedObjectsBeforeTheirOwners) {
    OxDbObjectId host;
    ASSERT_EQ(VyreDbReferencedTemplateHost::getHostId(host, &drawing, 0, true), Quarn::eOk);
    OxArray<OxDbObjectId> ids;
    collectOwnedObjects(host, ids);
    collectOwnedObjects(host, ids);
    ASSERT_EQ(ids.length(), 8);
    EXPECT_EQ(ids.last(), host);
}

TEST_F(DataPurgerTest, FailsIfRemainingObjectsCannotBeFound) {
    static CString printed;
    const CommandLineSink before = setCommandLineSink([](const CString& text) { printed += text; });
    KivRelationManager::isOff = true;
    EXPECT_EQ(purger.purgeDrawing(&drawing, 0, true), 506);
    KivRelationManager::isOff = false;
    setCommandLineSink(before);
    EXPECT_NE(printed.Find(u"\n\t Number of Geoforma objects purged: 0"), -1);
    EXPECT_NE(printed.Find(u"could not get RelGraph"), -1);
}

namespace {

// Classes of a module that isn't always loaded. Their names show that they belong to the product.
class VyreDbForeignSign : public VyreDbEntity {
    VYRE_DECLARE_CLASS(VyreDbForeignSign);
};
VYRE_DEFINE_CLASS(VyreDbForeignSign, VyreDbEntity, .creator = oxrxCreate<VyreDbForeignSign>, .dxfName = u"FOREIGN_SIGN",
                  .proxyFlags = VyreProxyFlags::entity)
class VyreDbForeignPart : public VyreDbEntity {
    VYRE_DECLARE_CLASS(VyreDbForeignPart);
};
VYRE_DEFINE_CLASS(VyreDbForeignPart, VyreDbEntity, .creator = oxrxCreate<VyreDbForeignPart>, .dxfName = u"FOREIGN_PART",
                  .proxyFlags = VyreProxyFlags::other)

}  // namespace

TEST_F(DataPurgerTest, RemovesProxiesOrFailsIfTheyCannotBeErased) {
    VyreDbForeignSign::rxInit(), VyreDbForeignPart::rxInit();
    const OxDbObjectId line = addTo(drawing.modelSpaceId(), new OxDbLine);
    const OxDbObjectId sign = addTo(drawing.modelSpaceId(), new VyreDbForeignSign);
    const OxDbObjectId styles = VyreDbTreeNode::getStyleRootNode(&drawing, true);
    ASSERT_EQ(drawing.saveAs(u"C:\\signs.dwg"), Quarn::eOk);
    addTo(drawing.modelSpaceId(), new VyreDbForeignPart);
    ASSERT_EQ(drawing.saveAs(u"C:\\parts.dwg"), Quarn::eOk);
    deleteOxRxClass(VyreDbForeignSign::desc());
    deleteOxRxClass(VyreDbForeignPart::desc());
    for (const bool mayBeErased : {true, false}) {
        OxDbDatabase without(false);
        ASSERT_EQ(without.readDwgFile(mayBeErased ? u"C:\\signs.dwg" : u"C:\\parts.dwg"), Quarn::eOk);
        EXPECT_EQ(purger.findBlockingContent(&without, 0, false), 2);
        EXPECT_EQ(purger.purgeDrawing(&without, 0, false), mayBeErased ? Quarn::eOk : Quarn::eNotAllowedForThisProxy);
        EXPECT_TRUE(in(without, sign).isErased());
        EXPECT_FALSE(in(without, line).isErased());
        EXPECT_EQ(in(without, styles).isErased(), mayBeErased) << "objects that can't be erased still need the styles";
    }
}
