/*
 * Checks how nodes of the relation graph open and close the objects they stand for. A node counts
 * its callers and closes only what it opened itself, which the drawing's number of open objects
 * makes visible. A part within an entity has no id of its own, so its node goes through the
 * owner's id and an index. Paths refer to nodes without keeping them alive.
 */
#include "assoc/RelationNodes.h"

#include "dbobject/VyreDbBridgeImpl.h"
#include "grips/GmConstraints.h"
#include "support/DrawingTest.h"

namespace {

class Part : public VyreObject {};

// An entity with one part, which is a node of the relation graph.
class Layout : public VyreDbBridgeImpl<VyreDbEntity, VyreImpEnt>, public VyreGmContainer {
    VYRE_DECLARE_CLASS(Layout);
    // Index 0 is the only valid one. Null makes the node of any other part report an erased
    // object.
    VyreObject* part(std::uint32_t index) override { return index == 0 ? &only : nullptr; }
    Part only;
};
VYRE_DEFINE_CLASS(Layout, VyreDbEntity, .creator = oxrxCreate<Layout>, .dxfName = u"LAYOUT_PARTS")

class RelationNodesTest : public DrawingTest {
protected:
    static void SetUpTestSuite() { Layout::rxInit(); }

    VyreOIDHandler& nodes = VyreOIDHandler::instance();
    const OxDbObjectId id = add(new Layout);
    VyreIdRelNode node{id};
    OxDbObject* object = nullptr;
};

}  // namespace

TEST_F(RelationNodesTest, KeepAnObjectOpenUntilTheLastCallerClosesIt) {
    EXPECT_EQ(node.openObject(object, VyreRelNode::Read), Quarn::eOk);
    // The second caller needs write access, so the open object is upgraded. It still counts as one
    // open object, but now needs two closes.
    EXPECT_EQ(node.openObject(object, VyreRelNode::Write), Quarn::eOk);
    EXPECT_TRUE(object->isWriteEnabled());
    node.notifyGraphicsModified();
    EXPECT_TRUE(dynamic_cast<Layout*>(object)->isModifiedGraphics());
    node.closeObject();
    EXPECT_EQ(openObjectCount(&drawing), 1);
    node.closeObject();
    EXPECT_EQ(openObjectCount(&drawing), 0);
    node.notifyGraphicsModified();  // no effect on a closed object
    EXPECT_FALSE(dynamic_cast<Layout*>(object)->isModifiedGraphics());
    // One close more than there were opens has to be harmless.
    node.closeObject();

    EXPECT_EQ(VyreIdRelNode().openObject(object, VyreRelNode::Read), Quarn::eNullObjectId);
}

TEST_F(RelationNodesTest, DoNotCloseObjectsOpenedByOtherCode) {
    const OpenedObject<Layout> layout(id, OxDb::kForWrite);
    // The node is lent an object that is already open. It hands out this pointer, and closing the
    // node leaves the object open for `layout`.
    node.setObject(layout.get(), VyreRelNode::Write);
    EXPECT_EQ(node.openObject(object, VyreRelNode::Write), Quarn::eOk);
    EXPECT_EQ(object, layout.get());
    node.closeObject();
    EXPECT_TRUE(layout->isWriteEnabled());
    // Without the lent object the node has to open the id itself again, which fails here.
    node.setObject(nullptr, VyreRelNode::Write);
    EXPECT_EQ(node.openObject(object, VyreRelNode::Read), Quarn::eWasOpenForWrite);  // `layout` is still open
}

TEST_F(RelationNodesTest, FindPartsThroughTheirOwner) {
    const VyreRelPath path = nodes.path(id, 0);
    // The same id and index give equal paths. A path can be made for a part that doesn't exist;
    // the error only appears when the part is fetched.
    EXPECT_EQ(path, nodes.path(id, 0));
    EXPECT_NE(path, nodes.path(id, 1));
    EXPECT_EQ(nodes.path(id), VyreRelFactory::factory()->path(id));
    EXPECT_TRUE(nodes.path({}).isNull());
    EXPECT_TRUE(nodes.path({}, 0).isNull());

    auto& part = dynamic_cast<VyreSubentRelNode&>(*path.resolve());
    EXPECT_EQ(part.ownerObjectId(), id);
    VyreObject* found = nullptr;
    EXPECT_EQ(part.getObject(found, VyreRelNode::Read), Quarn::eOk);
    EXPECT_NE(dynamic_cast<Part*>(found), nullptr);
    // Fetching the part has opened its owner, and closing the part's node has to release it.
    EXPECT_EQ(openObjectCount(&drawing), 1);
    part.closeObject();
    EXPECT_EQ(nodes.path(id, 1).resolve()->getObject(found, VyreRelNode::Read), Quarn::ePermanentlyErased);
    // A layer isn't a container of parts, which gives a different error from a missing part.
    const OxDbObjectId other = drawing.layerZero();
    EXPECT_EQ(nodes.path(other, 0).resolve()->getObject(found, VyreRelNode::Read), Quarn::eWrongObjectType);

    part.addLink(*nodes.path(id).resolve());
    VyreRelPathList links;
    EXPECT_EQ(part.collectLinkPaths(links), Quarn::eOk);
    EXPECT_EQ(links[0], nodes.path(id));
}

TEST_F(RelationNodesTest, AreDestroyedWithTheirDrawing) {
    VyreRelPath path;
    {
        OxDbDatabase other;
        // The path outlives the drawing and has to become null then, not point to a destroyed
        // node.
        path = nodes.path(other.layerZero());
        EXPECT_FALSE(path.isNull());
    }
    EXPECT_TRUE(path.isNull());
}
