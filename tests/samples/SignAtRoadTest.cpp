// Signs that are anchored to a road, so that they move with it.

#include "SampleModule.h"
#include "VyreDbRoadSign.h"
#include "database/OxDbBlockReference.h"
#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbIdMapping.h"
#include "database/OxDbLine.h"
#include "database/OxDbSymbolTable.h"
#include "editor/KivDocument.h"
#include "framework/KivAnchor.h"
#include "framework/KivDrawingState.h"

using Quarn::eOk;

namespace {

// The tests look only at x. The road runs from 0 to 100 and the sign starts at 20, so a road moved
// by 10 has to take its sign to 30.
class SignAtRoadTest : public DrawingTest {
protected:
    static void SetUpTestSuite() { loadRoadSigns(); }

    // The entity is closed again at the end of the statement, so place() can open it right
    // afterwards.
    static void move(OxDbObjectId entity, double x) {
        OpenedObject<OxDbEntity>(entity, OxDb::kForWrite)->transformBy(OxGeMatrix3d().setToTranslation({x, 0, 0}));
    }
    static double place(OxDbObjectId sign) { return OpenedObject<VyreDbRoadSign>(sign)->location().x; }
    // ASSERT_EQ leaves only this helper if it fails, and the calling test goes on.
    static void anchor(OxDbObjectId sign, OxDbObjectId road) {
        auto* const anchor = new KivObjectAnchor;
        anchor->addReference(road, 0);
        ASSERT_EQ(OpenedObject<VyreDbRoadSign>(sign, OxDb::kForWrite)->setAnchor(anchor), eOk);
    }
    static OxDbEntity* newRoad() { return new OxDbLine({0, 0, 0}, {100, 0, 0}); }
    static OxDbEntity* newSign() { return new VyreDbRoadSign(u"Bridge", RoadSignKind::Information, {20, 3, 0}); }
    // Expects a block that is already open for writing and leaves it open. The entity is closed
    // and belongs to the block.
    static OxDbObjectId append(OxDbBlockTableRecord& block, OxDbEntity* entity) {
        OxDbObjectId id;
        EXPECT_EQ(block.appendEntity(id, entity), eOk);
        entity->close();
        return id;
    }
    // Keeps the order of the block, in which new entities come last. The tests rely on this to
    // find copies and exploded parts.
    std::vector<OxDbObjectId> inModelSpace() {
        std::vector<OxDbObjectId> ids;
        for (const OxDbObjectId id : OpenedObject<OxDbBlockTableRecord>(drawing.modelSpaceId())->entities())
            ids.push_back(id);
        return ids;
    }
};

}  // namespace

TEST_F(SignAtRoadTest, FollowsItsRoadThroughUndoRedoAndFiles) {
    const OxDbObjectId road = add(newRoad());
    const OxDbObjectId sign = add(newSign());
    // The marks put the anchor and the movement into separate steps, so that they can be undone
    // one by one.
    undoMark(&drawing);
    anchor(sign, road);
    undoMark(&drawing);
    move(road, 10);
    undoMark(&drawing);
    EXPECT_EQ(place(sign), 30);

    EXPECT_TRUE(undo(&drawing));
    // Undoing the road's movement has to take the sign back from 30 to 20 as well.
    EXPECT_EQ(place(sign), 20);
    EXPECT_TRUE(redo(&drawing));
    EXPECT_EQ(place(sign), 30);
    EXPECT_TRUE(undo(&drawing));
    EXPECT_TRUE(undo(&drawing)) << "the anchor";
    EXPECT_TRUE(redo(&drawing));
    EXPECT_TRUE(redo(&drawing));
    // Both steps are redone and the sign is at 30 again. Another movement shows that the anchor
    // really works again, and not just that the position was restored.
    move(road, 1);
    EXPECT_EQ(place(sign), 31);

    // The anchor must work in the file's copy too: there the sign goes from 31 to 32.
    const auto again = savedAndRead();
    move(in(*again, road), 1);
    EXPECT_EQ(place(in(*again, sign)), 32);
}

TEST_F(SignAtRoadTest, MovesOnlyOnceIfItsRoadIsMovedToo) {
    const OxDbObjectId road = add(newRoad()), sign = add(newSign());
    anchor(sign, road);
    KivDrawingState& state = *KivDrawingState::of(&drawing);
    // Tells that both are being moved by the same operation. Otherwise the sign would go to 30
    // with its road and then to 40 by its own movement.
    state.moved = {road, sign};
    for (const OxDbObjectId id : state.moved) move(id, 10);
    state.moved.clear();
    EXPECT_EQ(place(sign), 30);
}

TEST_F(SignAtRoadTest, IsCopiedWithASeparateAnchor) {
    const OxDbObjectId road = add(newRoad()), sign = add(newSign());
    anchor(sign, road);
    const std::vector<OxDbObjectId> before = inModelSpace();
    // The marks form three steps: the copy, the added transformed copy, and the released anchor
    // together with the road's movement.
    undoMark(&drawing);
    OxDbIdMapping map;
    OxArray<OxDbObjectId> ids;
    ids.append(sign);
    ASSERT_EQ(drawing.deepCloneObjects(ids, drawing.modelSpaceId(), map), eOk);
    undoMark(&drawing);
    const OxDbObjectId copy = inModelSpace().back();
    OxDbEntity* moved = nullptr;
    // Unlike the deep clone, this copy isn't anchored. It is placed at 20 + 5 = 25 and has to stay
    // there when the road moves.
    ASSERT_EQ(OpenedObject<VyreDbRoadSign>(sign)->getTransformedCopy(OxGeMatrix3d().setToTranslation({5, 0, 0}), moved),
              eOk);
    const OxDbObjectId free = add(moved);
    undoMark(&drawing);

    // Only the original loses its anchor. If the copy shared it, the copy would stay at 20 as well
    // instead of following to 30.
    OpenedObject<VyreDbRoadSign>(sign, OxDb::kForWrite)->releaseAnchor();
    move(road, 10);
    undoMark(&drawing);
    EXPECT_EQ(place(copy), 30);
    EXPECT_EQ(place(sign), 20);
    EXPECT_EQ(place(free), 25);
    for (int step = 0; step < 3; ++step) EXPECT_TRUE(undo(&drawing));
    EXPECT_EQ(inModelSpace(), before);
}

TEST_F(SignAtRoadTest, FollowsTheNewRoadAfterItsBlockWasExploded) {
    auto* const crossing = new OxDbBlockTableRecord;
    crossing->setName(u"Crossing");
    OxDbObjectId blockId;
    ASSERT_EQ(OpenedObject<OxDbSymbolTable>(drawing.blockTableId(), OxDb::kForWrite)->add(crossing, blockId), eOk);
    // The road comes first, and the exploded parts are later told apart by this order.
    const OxDbObjectId road = append(*crossing, newRoad()), sign = append(*crossing, newSign());
    crossing->close();
    anchor(sign, road);
    const OxDbObjectId shown = append(*OpenedObject<OxDbBlockTableRecord>(drawing.modelSpaceId(), OxDb::kForWrite),
                                      new OxDbBlockReference({100, 0, 0}, blockId));
    const std::vector<OxDbObjectId> before = inModelSpace();
    undoMark(&drawing);
    {
        const RunningCommandScope exploding(u"EXPLODE");
        const OpenedObject<OxDbBlockReference> reference(shown, OxDb::kForWrite);
        ASSERT_EQ(reference->explodeToOwnerSpace(), eOk);
        // Exploding leaves the reference in place, so it is erased within the same undo step.
        reference->erase();
    }
    undoMark(&drawing);
    const std::vector<OxDbObjectId> parts = inModelSpace();
    // The reference is gone, and a road and a sign have come: one entity more than before.
    ASSERT_EQ(parts.size(), before.size() + 1);
    const OxDbObjectId newRoad = parts.end()[-2], newSign = parts.end()[-1];
    // The sign is at 20 in the block, and the block is inserted at 100.
    EXPECT_EQ(place(newSign), 120);
    move(newRoad, 10);
    EXPECT_EQ(place(newSign), 130);
    // A sign that is moved by itself keeps its anchor and its new distance: 131 here, and 132
    // below after the road has moved by 1 in the file's copy.
    move(newSign, 1);
    EXPECT_EQ(place(newSign), 131);
    // The sign in the block must still follow the block's own road, which hasn't moved.
    EXPECT_EQ(place(sign), 20);

    const auto again = savedAndRead();
    EXPECT_EQ(place(in(*again, newSign)), 131);
    move(in(*again, newRoad), 1);
    EXPECT_EQ(place(in(*again, newSign)), 132);

    undoMark(&drawing);
    // The first undo takes back both movements, which had no mark between them. The second one
    // takes back the explosion and restores the erased reference.
    EXPECT_TRUE(undo(&drawing));
    EXPECT_TRUE(undo(&drawing));
    EXPECT_EQ(inModelSpace(), before) << "a single undo step";
}
