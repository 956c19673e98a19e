/*
 * Moves an entity, anchors it to other objects, and checks that it follows them through undo,
 * transactions, copying, id swaps, saving and repair. An anchor is a database object that is owned
 * by the entity and refers to the object to follow. Setting it registers the entity as a follower,
 * and a change of the reference then moves the entity by the same amount. Most checks are about
 * keeping anchor, ownership and registration in step. Objects are opened for single statements,
 * since they must be closed before others can follow.
 */
#include <limits>
#include <numbers>

#include "database/OxDbAuditInfo.h"
#include "database/OxDbIdMapping.h"
#include "database/OxDbLine.h"
#include "database/OxDbSymbolTable.h"
#include "database/OxTransactionManager.h"
#include "dbobject/VyreDbGeo.h"
#include "editor/CommandLine.h"
#include "editor/KivDocument.h"
#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"
#include "filers/DxfRecord.h"
#include "framework/KivClassRecord.h"
#include "framework/KivDrawingState.h"
#include "framework/KivPropertyWriter.h"
#include "settings/base/DrawingSettings.h"
#include "settings/base/SettingIds.h"
#include "settings/tree/VyreDbTreeNode.h"
#include "support/DrawingTest.h"
#include "support/PrintText.h"

using Quarn::eInvalidInput;
using Quarn::eOk;
using State = GeoAnchor::State;

namespace {

OxGeMatrix3d shift(double x, double y = 0) {
    return OxGeMatrix3d().setToTranslation({x, y, 0});
}

// A drawing with an entity at (5, 5) and a line that starts at (0, 0).
class PlacedEntityTest : public DrawingTest {
protected:
    PlacedEntityTest() {
        // The members are initialized before this body runs, so both objects are already in the
        // drawing. The undo mark after the move keeps an undo in a test from taking back this
        // preparation.
        move(id, 5, 5);
        undoMark(&drawing);
    }
    static void move(OxDbObjectId entity, double x, double y = 0) {
        // The entity is closed at the end of the statement, so its followers have reacted by the
        // time a test reads their places.
        EXPECT_EQ(OpenedObject<OxDbEntity>(entity, OxDb::kForWrite)->transformBy(shift(x, y)), eOk);
    }
    static Quarn::ErrorStatus anchorTo(OxDbObjectId entity, OxDbObjectId reference) {
        auto anchor = std::make_unique<KivObjectAnchor>();
        anchor->addReference(reference, 7);
        const auto status = OpenedObject<VyreDbGeo>(entity, OxDb::kForWrite)->setAnchor(anchor.get());
        // eOk is zero. If it is returned, the entity owns the anchor, and the pointer must let go
        // of it. After a failure, the anchor still belongs to this function and is deleted here.
        if (!status) static_cast<void>(anchor.release());
        return status;
    }
    static OxGePoint3d place(OxDbObjectId entity) { return OpenedObject<VyreDbGeo>(entity)->location(); }
    static OxDbObjectId anchorOf(OxDbObjectId entity) { return OpenedObject<VyreDbGeo>(entity)->anchorId(); }
    // Reads the state without opening the anchor, which also works for an entity that is in no
    // drawing.
    static State stateOf(const VyreDbGeo_kiv& entity) { return entity.impForRead()->anchor().state(); }

    const OxDbObjectId line = add(new OxDbLine({0, 0, 0}, {9, 0, 0}));
    const OxDbObjectId id = add(new VyreDbGeo);
};

// An entity class of a module that not every installation has.
class Post : public VyreDbGeo {
    VYRE_DECLARE_CLASS(Post);
};
VYRE_DEFINE_CLASS(Post, VyreDbGeo, .creator = oxrxCreate<Post>, .dxfName = u"POST",
                  .proxyFlags = VyreProxyFlags::entity)

}  // namespace

TEST_F(PlacedEntityTest, CanBeMovedAndTurned) {
    EXPECT_EQ(kivClassOfCode(50001), VyreDbGeo::desc());
    const OpenedObject<VyreDbGeo> entity(id, OxDb::kForWrite);
    constexpr double quarter = std::numbers::pi / 2;
    EXPECT_EQ(entity->setLocation({1, 2, 3}), eOk);
    // The length of a direction doesn't matter: (0, 4, 0) is a rotation of 90 degrees, and the
    // normal (0, 0, -2) is stored as (0, 0, -1). A vector without length is refused.
    EXPECT_EQ(entity->setDirection({0, 4, 0}), eOk);
    EXPECT_NEAR(entity->rotation(), quarter, 1e-12);
    EXPECT_EQ(entity->setNormal({0, 0, -2}), eOk);
    EXPECT_EQ(entity->normal(), OxGeVector3d(0, 0, -1));
    EXPECT_EQ(entity->setDirection({}), eInvalidInput);

    // A mirrored entity stays mirrored when it is turned.
    EXPECT_EQ(entity->transformBy(OxGeMatrix3d().setToScaling(1, -1, 1)), eOk);
    const OxGeMatrix3d mirrored = entity->ecs();
    // Sets the rotation that the entity already has. If the axes were rebuilt from rotation and
    // normal alone, the mirroring would be lost here.
    EXPECT_EQ(entity->setRotation(entity->rotation()), eOk);
    EXPECT_EQ(entity->ecs(), mirrored);
    // Mirrors the entity back, so the location is (1, 2, 3) again for the checks below.
    EXPECT_EQ(entity->transformBy(OxGeMatrix3d().setToScaling(1, -1, 1)), eOk);

    OxArray<OxGePoint3d> points;
    EXPECT_EQ(entity->getSnapPoints(OxDb::kSnapInsertion, points), eOk);
    ASSERT_EQ(points.length(), 1);
    EXPECT_EQ(points[0], OxGePoint3d(1, 2, 3));
    // The caller owns the line. It starts at the location and is one unit long along the normal
    // (0, 0, -1), so it ends at z = 3 - 1 = 2.
    const std::unique_ptr<OxDbLine> normal(entity->impForRead()->makeNormalLine());
    EXPECT_EQ(normal->endPoint(), OxGePoint3d(1, 2, 2));

    // Joins the labels of all kinds of values, so the text shows both which properties are listed
    // and in what order.
    struct Rows : KivPropertyWriter {
        void writePoint(const CString& label, const OxGePoint3d&, int, int) override { labels += label; }
        void writeReal(const CString& label, double, int, int) override { labels += label; }
        void writeVector(const CString& label, const OxGeVector3d&, int, int) override { labels += label; }
        void writeText(const CString& label, const CString&, int, int) override { labels += label; }
        CString labels;
    } rows;
    entity->impForRead()->list(rows);
    EXPECT_EQ(rows.labels, u"LocationRotationNormal");
}

TEST_F(PlacedEntityTest, DoesNotMoveToAnInvalidPlace) {
    constexpr double nan = std::numeric_limits<double>::quiet_NaN();
    const OpenedObject<VyreDbGeo> entity(id, OxDb::kForWrite);
    const OxGeMatrix3d before = entity->ecs();
    // Scaling by 0 collapses all axes, and scaling just z by 0 flattens them. Neither leaves a
    // usable coordinate system.
    EXPECT_EQ(entity->transformBy(OxGeMatrix3d().setToScaling(0)), eInvalidInput);
    EXPECT_EQ(entity->transformBy(OxGeMatrix3d().setToScaling(1, 1, 0)), eInvalidInput);
    EXPECT_EQ(entity->setEcs(OxGeMatrix3d().setToScaling(0)), eInvalidInput);
    EXPECT_EQ(entity->setLocation({nan, 0, 0}), eInvalidInput);
    EXPECT_EQ(entity->setDirection({nan, 0, 0}), eInvalidInput);
    EXPECT_EQ(entity->setRotation(nan), eInvalidInput);
    // Compared once after all attempts, so a refused call must not have changed even a part of the
    // place.
    EXPECT_EQ(entity->ecs(), before);
}

TEST_F(PlacedEntityTest, IsScaledWithItsPlace) {
    // An implementation with a size of its own. It gets the factor through applyScaling and passes
    // the call on to the base class.
    struct SizedImp : VyreImpGeo_kiv {
        Quarn::ErrorStatus applyScaling(const KivScaling& scaling) override {
            size *= scaling.factor;
            return VyreImpGeo_kiv::applyScaling(scaling);
        }
        double size = 1;
    };
    VyreDbBridgeImpl<VyreDbGeo, SizedImp> sized;
    sized.setLocation({5, 0, 0});
    // Scaling by 3 about x = 4 takes the location to 4 + (5 - 4) * 3 = 7 and the size to 3. The
    // shift afterwards must leave the size alone.
    EXPECT_EQ(sized.transformBy(OxGeMatrix3d().setToScaling(3, {4, 0, 0})), eOk);
    EXPECT_EQ(sized.location(), OxGePoint3d(7, 0, 0));
    EXPECT_EQ(sized.impForRead()->size, 3);
    EXPECT_EQ(sized.transformBy(shift(1)), eOk);
    EXPECT_EQ(sized.impForRead()->size, 3);
}

TEST_F(PlacedEntityTest, KeepsItsAnchorAndPartsWhenItSwapsItsId) {
    ASSERT_EQ(anchorTo(id, line), eOk);
    const OxDbObjectId part = add(new OxDbLine);
    OxDbObjectId layer;
    EXPECT_EQ(addNewRecord<OxDbLayerTableRecord>(drawing.layerTableId(), u"Locked", layer), eOk);
    OpenedObject<OxDbLine>(part, OxDb::kForWrite)->setLayer(layer);
    OpenedObject<OxDbLine>(part, OxDb::kForWrite)->setOwnerId(id);
    // Locked last, because the line has to be opened and changed first. Swapping the ids must
    // still give the line its new owner, although its layer is locked.
    OpenedObject<OxDbLayerTableRecord>(layer, OxDb::kForWrite)->setIsLocked(true);
    EXPECT_EQ(OpenedObject<VyreDbGeo>(id, OxDb::kForWrite)->setObjectId(VyreAttribute::kHARDOWNER, part), eOk);
    const OxDbObjectId other = add(new VyreDbGeo);
    EXPECT_EQ(OpenedObject<VyreDbGeo>(id, OxDb::kForWrite)->swapIdWith(other), eOk);
    // After the swap, the id named other stands for the anchored entity at (5, 5), which follows
    // the line to x = 15. The first id now stands for the plain entity at the origin.
    move(line, 10);
    EXPECT_EQ(place(other), OxGePoint3d(15, 5, 0));
    EXPECT_EQ(place(id), OxGePoint3d::kOrigin);
    EXPECT_EQ(OpenedObject<KivAnchor>(anchorOf(other))->ownerId(), other);
    EXPECT_EQ(OpenedObject<OxDbObject>(part)->ownerId(), other);
}

// Two entities swap their ids. In the first round, each is anchored to another object. In the second round, one of them
// is anchored to the other.
TEST_F(PlacedEntityTest, FollowsTheSameObjectAfterSwappingIdsAndUndo) {
    const OxDbObjectId other = add(new VyreDbGeo), road = add(new OxDbLine);
    const auto trade = [&] { EXPECT_EQ(OpenedObject<VyreDbGeo>(id, OxDb::kForWrite)->swapIdWith(other), eOk); };
    // Moves the reference by 3 and back again, so the places are the same afterwards and the check
    // can be repeated.
    const auto expectFollows = [&](OxDbObjectId entity, OxDbObjectId reference) {
        const OxGePoint3d before = place(entity);
        move(reference, 3);
        EXPECT_EQ(place(entity), before + OxGeVector3d(3, 0, 0));
        move(reference, -3);
    };
    ASSERT_EQ(anchorTo(id, line), eOk);
    // In the second round, the other entity leaves the road and is anchored to the first one.
    for (const OxDbObjectId reference : {road, id}) {
        ASSERT_EQ(anchorTo(other, reference), eOk);
        undoMark(&drawing);
        // The swap is taken back in two ways: by undo, with a redo in between, and by aborting a
        // transaction.
        for (const bool aborts : {false, true}) {
            if (aborts) drawing.transactions().startTransaction();
            trade();
            undoMark(&drawing);
            expectFollows(other, line);
            // If the reference was one of the swapped entities, it now has the other id, and the
            // anchor must have been changed to match.
            expectFollows(id, reference == id ? other : reference);
            undoMark(&drawing);
            if (aborts) {
                drawing.transactions().abortTransaction();
            } else {
                // The first undo takes back the moves made after the swap, and the second the swap
                // itself. The redo then swaps again.
                EXPECT_TRUE(undo(&drawing));
                EXPECT_TRUE(undo(&drawing));
                EXPECT_TRUE(redo(&drawing));
                expectFollows(other, line);
                undoMark(&drawing);
                EXPECT_TRUE(undo(&drawing));
                EXPECT_TRUE(undo(&drawing));
            }
            // The swap has been taken back either way, so each id must follow its first reference
            // again.
            expectFollows(id, line);
            expectFollows(other, reference);
            undoMark(&drawing);
        }
    }
}

TEST_F(PlacedEntityTest, KeepsItsAnchorAfterAnAbortedInnerTransaction) {
    OxTransactionManager& transactions = drawing.transactions();
    transactions.startTransaction();
    OxDbObject* object = nullptr;
    ASSERT_EQ(transactions.getObject(object, id, OxDb::kForWrite), eOk);
    // A successful setAnchor takes over the anchor, so it is not deleted here.
    auto* const anchor = new KivObjectAnchor;
    anchor->addReference(line, 0);
    ASSERT_EQ(dynamic_cast<VyreDbGeo&>(*object).setAnchor(anchor), eOk);
    // The inner transaction opens and closes the entity without changing it. Aborting it must not
    // take back the anchor that was set in the outer one.
    transactions.startTransaction();
    { const SmartObject<VyreDbGeo> looked(id); }
    ASSERT_EQ(transactions.getObject(object, id, OxDb::kForWrite), eOk);
    object->close();
    transactions.abortTransaction();
    transactions.endTransaction();
    move(line, 10);
    EXPECT_EQ(place(id), OxGePoint3d(15, 5, 0));
}

// The entity is copied to another drawing without the object that it follows.
TEST_F(PlacedEntityTest, KeepsItsPlaceWhenCopiedWithoutItsReference) {
    ASSERT_EQ(anchorTo(id, line), eOk);
    OxDbDatabase other;
    OxDbIdMapping map;
    OxArray<OxDbObjectId> ids;
    ids.append(id);
    // The line isn't among the copied ids, so the anchor of the copy has nothing to refer to in
    // the other drawing.
    ASSERT_EQ(drawing.wblockCloneObjects(ids, other.modelSpaceId(), map, OxDb::kKeepPresent), eOk);
    OxDbIdPair copy{id, {}};
    ASSERT_TRUE(map.compute(copy));
    move(copy.target, 1);
    // The copy can be moved freely, from 5 to 6. Repairing the drawing then removes the useless
    // anchor.
    EXPECT_EQ(place(copy.target), OxGePoint3d(6, 5, 0));
    EXPECT_EQ(kivRepairEntities(other), 1) << "it follows nothing";
    EXPECT_TRUE(anchorOf(copy.target).isNull());

    // A clone that is added to another drawing isn't tied to the line in the first one either. It
    // stays at x = 5 when the line moves and is then moved to 6.
    const OxDbObjectId clone = addTo(other, static_cast<VyreDbGeo*>(OpenedObject<VyreDbGeo>(id)->clone()));
    move(line, 10);
    move(clone, 1);
    EXPECT_EQ(place(clone), OxGePoint3d(6, 5, 0));
}

TEST_F(PlacedEntityTest, HasAPlaceWhicheverConstructorIsUsed) {
    // The base class and the derived class must both create an implementation with a place when
    // they get false. With true, they leave it out.
    for (const std::unique_ptr<VyreDbGeo_kiv>& made :
         {std::make_unique<VyreDbGeo_kiv>(false), std::unique_ptr<VyreDbGeo_kiv>(new VyreDbGeo(false))})
        EXPECT_NE(dynamic_cast<const VyreImpGeo_kiv*>(made->KivDbEntity::impForRead()), nullptr);
    EXPECT_EQ(VyreDbGeo(true).impForRead(), nullptr);
}

TEST_F(PlacedEntityTest, FollowsTheObjectThatItIsAnchoredTo) {
    ASSERT_EQ(anchorTo(id, line), eOk);
    const OxDbObjectId first = anchorOf(id);
    EXPECT_EQ(OpenedObject<KivAnchor>(first)->ownerId(), id);
    // Each mark closes one step, so that every undo below takes back exactly one change.
    undoMark(&drawing);
    move(line, 10);
    EXPECT_EQ(place(id), OxGePoint3d(15, 5, 0));

    // Anchor the entity to another line, then undo that.
    const OxDbObjectId other = add(new OxDbLine);
    undoMark(&drawing);
    ASSERT_EQ(anchorTo(id, other), eOk);
    undoMark(&drawing);
    EXPECT_TRUE(first.isErased());
    // The entity was released from this line, so it stays at x = 15.
    move(line, 10);
    EXPECT_EQ(place(id), OxGePoint3d(15, 5, 0));
    move(other, 0, 1);
    EXPECT_EQ(place(id), OxGePoint3d(15, 6, 0));
    undoMark(&drawing);
    // Takes back the moves of both lines. The next undo takes back the new anchor, which also
    // restores the erased first one.
    EXPECT_TRUE(undo(&drawing));
    EXPECT_EQ(place(id), OxGePoint3d(15, 5, 0));
    EXPECT_TRUE(undo(&drawing));
    EXPECT_EQ(anchorOf(id), first);
    // The registration as a follower must have come back together with the anchor, or the entity
    // would stay at x = 15.
    move(line, 1);
    EXPECT_EQ(place(id), OxGePoint3d(16, 5, 0));
    undoMark(&drawing);
    EXPECT_TRUE(undo(&drawing));
    EXPECT_TRUE(redo(&drawing));
    EXPECT_EQ(place(id), OxGePoint3d(16, 5, 0));

    const auto again = savedAndRead();
    // In the drawing that was read back, the entity follows from 16 to 17, so the registration is
    // also restored from the file.
    move(in(*again, line), 1);
    EXPECT_EQ(place(in(*again, id)), OxGePoint3d(17, 5, 0));
    OpenedObject<VyreDbGeo>(id, OxDb::kForWrite)->releaseAnchor();
    EXPECT_TRUE(first.isErased());
    // Releasing the anchor must also remove the registration, not just the anchor object.
    EXPECT_TRUE(KivDrawingState::of(&drawing)->followers.followersOf(line).empty());
}

TEST_F(PlacedEntityTest, MovesToItsReferenceWhenItIsRestored) {
    ASSERT_EQ(anchorTo(id, line), eOk);
    OpenedObject<VyreDbGeo>(id, OxDb::kForWrite)->erase();
    // The entity is erased at this time and can't follow. It catches up when it is restored, from
    // x = 5 to 15.
    move(line, 10);
    undoMark(&drawing);
    OpenedObject<VyreDbGeo>(id, OxDb::kForWrite, true)->erase(false);
    EXPECT_EQ(place(id), OxGePoint3d(15, 5, 0));
    undoMark(&drawing);
    // Takes back the restoring and the catching up in one step, and the redo must bring back both.
    EXPECT_TRUE(undo(&drawing));
    EXPECT_TRUE(id.isErased());
    EXPECT_TRUE(redo(&drawing));
    EXPECT_EQ(place(id), OxGePoint3d(15, 5, 0));
}

// An anchored entity is registered as a follower of the object that it is anchored to. Undo and redo must also restore
// this registration.
TEST_F(PlacedEntityTest, FollowsAgainAfterRedo) {
    ASSERT_EQ(anchorTo(id, line), eOk);
    undoMark(&drawing);
    // Takes back the anchor, so the next move of the line must not reach the entity.
    EXPECT_TRUE(undo(&drawing));
    move(line, 10);
    EXPECT_EQ(place(id), OxGePoint3d(5, 5, 0));
    undoMark(&drawing);
    EXPECT_TRUE(undo(&drawing));
    EXPECT_TRUE(redo(&drawing));
    EXPECT_TRUE(undo(&drawing));
}

TEST_F(PlacedEntityTest, RefusesAnchorsToItselfAndUsedAnchors) {
    {
        const OpenedObject<VyreDbGeo> entity(id, OxDb::kForWrite);
        EXPECT_EQ(entity->setAnchor(nullptr), Quarn::eNullEntityPointer);
        // The default anchor is shared, so no entity may take it over.
        EXPECT_EQ(entity->setAnchor(KivAnchor::defaultAnchor()), eInvalidInput);
    }
    EXPECT_EQ(anchorTo(id, id), eInvalidInput) << "an entity can't follow itself";
    const OxDbObjectId second = add(new VyreDbGeo), third = add(new VyreDbGeo);
    EXPECT_EQ(anchorTo(second, id), eOk);
    EXPECT_EQ(anchorTo(third, second), eOk);
    // The third entity follows the second, which follows the first. Anchoring the first to the
    // third would close a ring, and a move would go round without end.
    EXPECT_EQ(anchorTo(id, third), eInvalidInput);
    move(id, 1);
    // The move passes through the second entity, which isn't moved by the test itself.
    EXPECT_EQ(place(third), OxGePoint3d(1, 0, 0));
    const OpenedObject<VyreDbGeo> entity(id, OxDb::kForWrite);
    // This anchor already belongs to the second entity. Two owners would both release it.
    EXPECT_EQ(entity->setAnchor(OpenedObject<KivAnchor>(anchorOf(second)).get()), eInvalidInput);
    EXPECT_EQ(stateOf(*entity), State::Free);
}

TEST_F(PlacedEntityTest, CanBeGivenItsOwnAnchorAgain) {
    auto* const anchor = new KivObjectAnchor;
    VyreDbGeo alone;
    EXPECT_EQ(alone.setAnchor(anchor), eOk);
    // Replacing an anchor deletes the former one. If it is the same object, it must be kept
    // instead.
    EXPECT_EQ(alone.setAnchor(anchor), eOk);
    EXPECT_EQ(OpenAnchor(alone).get(), anchor);
}

TEST_F(PlacedEntityTest, IsMovedImmediatelyByAnAttachedAnchor) {
    struct Pull : KivObjectAnchor {
        void apply(KivCoordinateSystem& place) override { place.setOrigin({8, 8, 8}); }
    };
    auto* const anchor = new Pull;
    anchor->addReference(line, 1);
    VyreDbGeo alone;
    // A refused anchor isn't taken over, so the same one can be used again below.
    EXPECT_EQ(alone.attachAnchor(anchor), eInvalidInput) << "in no drawing";
    const OpenedObject<VyreDbGeo> entity(id, OxDb::kForWrite);
    EXPECT_EQ(entity->attachAnchor(anchor), eOk);
    // The entity is still open, so the anchor was applied by attachAnchor itself and not by
    // closing the entity.
    EXPECT_EQ(entity->location(), OxGePoint3d(8, 8, 8));
    EXPECT_EQ(OpenAnchor(*entity).get(), anchor);
    entity->releaseAnchor();
    // Without an anchor of its own, the entity returns the shared default one and not a null
    // pointer.
    EXPECT_EQ(entity->openAnchor(), KivAnchor::defaultAnchor());
}

TEST_F(PlacedEntityTest, IsPlacedAgainAfterItHasFollowedASetting) {
    struct Label : VyreDbGeo {
        // Opens the entity for a change without moving it, which is enough to have the anchor
        // applied again.
        void attributeChanged(const VyreAttributeChange&) override { assertWriteEnabled(); }
    };
    struct Step : KivObjectAnchor {
        // Adds 1 each time it is applied, so the place shows how often that has happened.
        void apply(KivCoordinateSystem& place) override { place.setOrigin(place.origin() + OxGeVector3d(1, 0, 0)); }
    };
    const OxDbObjectId label = add(new Label);
    auto* const anchor = new Step;
    anchor->addReference(line, 1);
    EXPECT_EQ(OpenedObject<VyreDbGeo>(label, OxDb::kForWrite)->setAnchor(anchor), eOk);
    const double before = place(label).x;
    const SmartObject<VyreDbTreeNode> settings(getRootSettingsNodeId(&drawing, true), OxDb::kForWrite);
    settings->addWatcher(kSettingsDrawingScale, label);
    settings->setDouble(kSettingsDrawingScale, 50);
    // Exactly one step further: the anchor was applied once for the change of the setting, neither
    // skipped nor repeated.
    EXPECT_EQ(place(label).x, before + 1);
}

TEST_F(PlacedEntityTest, CanReleaseItsAnchorWhileItIsMoved) {
    struct Loose : VyreDbGeo {
        // Called while the anchor is moving the entity, so the anchor is erased in the middle of
        // its own work. It must still be closed properly, which the count of open objects shows.
        void ecsChanged(const OxGeMatrix3d&) override { releaseAnchor(); }
    };
    const OxDbObjectId loose = add(new Loose);
    ASSERT_EQ(anchorTo(loose, line), eOk);
    EXPECT_TRUE(anchorOf(loose).isNull());
    EXPECT_EQ(openObjectCount(&drawing), 0);
}

TEST_F(PlacedEntityTest, DoesNotOwnAnAnchorThatCouldNotBeSet) {
    struct Broken : KivObjectAnchor {
        // Fails when the anchor is applied, which is what attachAnchor does at once.
        void apply(KivCoordinateSystem&) override { throw std::runtime_error("applied"); }
    };
    struct Thrower : OxDbDatabaseReactor {
        // Fails when an object is added to the drawing, so setAnchor breaks off while it adds the
        // anchor.
        void objectAppended(const OxDbDatabase*, const OxDbObject*) override { throw std::runtime_error("added"); }
    } thrower;
    // Keeps ownership throughout, because neither call succeeds. The same anchor is used for both
    // attempts.
    const auto anchor = std::make_unique<Broken>();
    anchor->addReference(line, 1);
    const OpenedObject<VyreDbGeo> entity(id, OxDb::kForWrite);
    for (const bool isAdded : {true, false}) {
        if (!isAdded) drawing.addReactor(&thrower);
        EXPECT_THROW(isAdded ? entity->attachAnchor(anchor.get()) : entity->setAnchor(anchor.get()),
                     std::runtime_error);
        // Without an object id, the anchor is no longer part of the drawing and can be deleted by
        // its owner here.
        EXPECT_TRUE(anchor->objectId().isNull());
        EXPECT_EQ(stateOf(*entity), State::Free);
    }
    // The reactor is a local variable, so the drawing must forget it before this function returns.
    drawing.removeReactor(&thrower);
}

TEST_F(PlacedEntityTest, IsCopiedWithASeparateAnchor) {
    ASSERT_EQ(anchorTo(id, line), eOk);
    const auto cloned = [&] {
        const OpenedObject<VyreDbGeo> entity(id);
        return static_cast<VyreDbGeo*>(entity->clone());
    };
    // Adding the clone to the drawing is what gives it a copy of the anchor. The spare clone below
    // isn't added, so its anchor is still waiting to be copied.
    const OxDbObjectId clone = add(cloned());
    OxDbIdMapping map;
    OxArray<OxDbObjectId> ids;
    ids.append(id);
    ASSERT_EQ(drawing.deepCloneObjects(ids, drawing.modelSpaceId(), map), eOk);
    const OxDbObjectId copy = map[0].target;
    for (const OxDbObjectId other : {clone, copy}) {
        EXPECT_FALSE(anchorOf(other).isNull());
        EXPECT_NE(anchorOf(other), anchorOf(id));
    }
    const std::unique_ptr<VyreDbGeo> spare(cloned());
    EXPECT_EQ(stateOf(*spare), State::ToBeCopied);

    const OxDbObjectId own = anchorOf(id), former = anchorOf(copy);
    {
        const OpenedObject<VyreDbGeo> entity(id, OxDb::kForWrite), target(copy, OxDb::kForWrite);
        // The spare is a clone of this entity, so both mean the same anchor, and copying back must
        // keep it.
        EXPECT_EQ(entity->copyFrom(spare.get()), eOk);
        // Remembers the former anchor of the target, which is erased when the target becomes a
        // copy of the entity. Copying the backup then has to make a new anchor from the erased
        // one.
        const std::unique_ptr<VyreDbGeo> backup(static_cast<VyreDbGeo*>(target->clone()));
        EXPECT_EQ(target->copyFrom(entity.get()), eOk);
        EXPECT_EQ(target->copyFrom(backup.get()), eOk);
    }
    EXPECT_EQ(anchorOf(id), own);
    EXPECT_TRUE(former.isErased()) << "copyFrom has replaced the anchor";
    EXPECT_FALSE(anchorOf(copy).isNull()) << "a copy of the former anchor";

    OxDbEntity* transformed = nullptr;
    ASSERT_EQ(OpenedObject<VyreDbGeo>(id)->getTransformedCopy(shift(1), transformed), eOk);
    const OxDbObjectId free = add(transformed);
    // A transformed copy has been moved away on purpose, so it gets no anchor and stays at x = 5 +
    // 1 = 6 later on.
    EXPECT_TRUE(anchorOf(free).isNull());

    OpenedObject<VyreDbGeo>(clone, OxDb::kForWrite)->releaseAnchor();
    // The two entities that still have an anchor go to x = 15. The released clone stays at 5.
    move(line, 10);
    EXPECT_EQ(place(clone), OxGePoint3d(5, 5, 0));
    EXPECT_EQ(place(copy), OxGePoint3d(15, 5, 0));
    EXPECT_EQ(place(id), OxGePoint3d(15, 5, 0));
    EXPECT_EQ(place(free), OxGePoint3d(6, 5, 0));

    // Entities in this set are copied without their anchor.
    KivDrawingState::of(&drawing)->followers.withoutAnchorInClones = {id};
    OxDbIdMapping second;
    ASSERT_EQ(drawing.deepCloneObjects(ids, drawing.modelSpaceId(), second), eOk);
    EXPECT_TRUE(anchorOf(second[0].target).isNull());

    OpenedObject<OxDbObject>(anchorOf(id), OxDb::kForWrite)->erase();
    EXPECT_TRUE(anchorOf(add(cloned())).isNull()) << "the anchor was erased before the entity was copied";
}

// An anchor ties an entity to other objects. While the command EXPLODE runs, the anchor of a transformed copy has no
// effect, unless the command itself adds the copy to the drawing.
TEST_F(PlacedEntityTest, IsNotMovedByADisabledAnchor) {
    ASSERT_EQ(anchorTo(id, line), eOk);
    const RunningCommandScope exploding(u"EXPLODE");
    OxDbEntity* made = nullptr;
    ASSERT_EQ(OpenedObject<VyreDbGeo>(id)->getTransformedCopy(shift(1), made), eOk);
    auto* const copy = static_cast<VyreDbGeo*>(made);
    EXPECT_EQ(stateOf(*copy), State::SwitchedOff);
    EXPECT_EQ(copy->openAnchor(), nullptr);
    // The disabled anchor still blocks setLocation: it returns eOk but the location stays (6, 5,
    // 0). setEcs does take effect.
    EXPECT_EQ(copy->setLocation({}), eOk);
    EXPECT_EQ(copy->location(), OxGePoint3d(6, 5, 0));
    EXPECT_EQ(copy->setEcs({}), eOk);
    EXPECT_EQ(copy->location(), OxGePoint3d::kOrigin);
    const OxDbObjectId part = add(copy);
    move(part, 1);
    EXPECT_EQ(place(part), OxGePoint3d(1, 0, 0)) << "not moved by the anchor";
}

TEST_F(PlacedEntityTest, GetsWorldAxesIfItsRecordHasInvalidOnes) {
    VyreImpGeo_kiv written, read;
    written.setNormal({1, 0, 0});
    for (const bool isDamaged : {false, true}) {
        DwgRecord record;
        // A filer for copies carries the fields of the implementation in memory, so single values
        // can be exchanged before they are read.
        DwgRecorder out(record, OxDbDwgFiler::kCopyFiler);
        ASSERT_EQ(written.dwgOutFields(&out), eOk);
        auto values = record.values();
        // Sets the y axis to zero length. The axes then don't form a coordinate system, and the
        // reader falls back to the world axes, with z as the normal.
        if (isDamaged) *std::ranges::find(values, DwgValue(written.place().yAxis())) = OxGeVector3d();
        const DwgRecord changed(values);
        DwgPlayer in(changed, OxDbDwgFiler::kCopyFiler);
        ASSERT_EQ(read.dwgInFields(&in), eOk);
        EXPECT_EQ(read.normal(), isDamaged ? OxGeVector3d::kZAxis : OxGeVector3d::kXAxis);
    }
    // An implementation of another class has no place to copy, so it is refused.
    EXPECT_EQ(read.copyFrom(std::make_unique<VyreImpEnt>().get()), eInvalidInput);
    EXPECT_EQ(read.copyFrom(&written), eOk);
    EXPECT_EQ(read.normal(), OxGeVector3d::kXAxis);
}

TEST_F(PlacedEntityTest, LosesABrokenAnchorWhenTheDrawingIsRepaired) {
    ASSERT_EQ(anchorTo(id, line), eOk);
    // An intact anchor isn't counted as repaired. After its reference has been erased, the same
    // call removes it and returns 1.
    EXPECT_EQ(kivRepairEntities(drawing), 0);
    OpenedObject<OxDbLine>(line, OxDb::kForWrite)->erase();
    EXPECT_EQ(kivRepairEntities(drawing), 1);
    EXPECT_TRUE(anchorOf(id).isNull());
}

TEST_F(PlacedEntityTest, LosesAnAnchorToItselfInAnAudit) {
    ASSERT_EQ(anchorTo(id, line), eOk);
    EXPECT_EQ(auditDatabase(drawing, true).numErrors(), 0);
    // Changes the anchor directly, which goes around the check in setAnchor that refuses such a
    // reference.
    OpenedObject<KivObjectAnchor>(anchorOf(id), OxDb::kForWrite)->addReference(id, 0);
    // With false, errors are counted but nothing is changed, so the next audit still finds them
    // and can fix them.
    const OxDbAuditInfo found = auditDatabase(drawing, false);
    EXPECT_GT(found.numErrors(), 0);
    EXPECT_EQ(found.numFixes(), 0);
    EXPECT_GT(auditDatabase(drawing, true).numFixes(), 0);
    EXPECT_TRUE(anchorOf(id).isNull());
    EXPECT_EQ(auditDatabase(drawing, true).numErrors(), 0);
}

TEST_F(PlacedEntityTest, WritesItsClassNamesToDxf) {
    const OpenedObject<VyreDbGeo> entity(id, OxDb::kForWrite);
    DxfRecord bag, file;
    DxfRecordFiler toBag(bag), toFile(file, OxDbDxfFiler::kFileFiler);
    EXPECT_EQ(entity->dxfOutFields(&toBag), eOk);
    // Three subclass markers, from the base class down, and no data after them. A filer that
    // writes to a file gets an error instead.
    EXPECT_EQ(bag.toText(), "100 \"VyreDbEntity\"\n100 \"VyreDbGeo_kiv\"\n100 \"VyreDbGeo\"\n");
    EXPECT_EQ(entity->dxfOutFields(&toFile), Quarn::eNotImplementedYet);
    EXPECT_EQ(entity->dxfInFields(&toBag), Quarn::eNotImplementedYet) << "nothing is read back";
}

TEST_F(PlacedEntityTest, MovesFreelyWhileAnchorsAreSuspended) {
    ASSERT_EQ(anchorTo(id, line), eOk);
    // Sets the switch until the end of the test and then restores it.
    const KivSwitchScope suspended(KivDrawingState::of(&drawing), &KivDrawingState::anchorsSuspended);
    // Static, so that the lambda below can add to it without capturing anything.
    static CString printed;
    const CommandLineSink before = setCommandLineSink([](const CString& text) { printed += text; });
    // Switched on for this one move, so the text starts with the message about the line.
    kivPrintsDiagnostics = true;
    move(line, 10);
    kivPrintsDiagnostics = false;
    setCommandLineSink(before);
    EXPECT_EQ(place(id), OxGePoint3d(5, 5, 0));
    EXPECT_EQ(printed.Find(u"\nVyreDbGeo_kiv::ownerModified() THIS: VyreDbGeo "), 0);
    // The anchor also doesn't hold the entity back, so it can be moved from 5 to 6.
    move(id, 1);
    EXPECT_EQ(place(id), OxGePoint3d(6, 5, 0));
}

TEST_F(PlacedEntityTest, FollowsObjectsThatMovedWhileTheirModuleWasMissing) {
    // The class must be registered before an object of it is created.
    Post::rxInit();
    oxrxBuildClassHierarchy();
    const OxDbObjectId post = add(new Post);
    move(post, 50);
    // Builds a chain: the first entity follows the post, and the post follows the line.
    EXPECT_EQ(anchorTo(id, post), eOk);
    EXPECT_EQ(anchorTo(post, line), eOk);
    const char16_t* const path = u"C:\\posts.dwg";
    ASSERT_EQ(drawing.saveAs(path), eOk);
    // Reads the file into a new drawing, changes it and saves it under the same name, so the next
    // call continues with the result.
    const auto change = [&](const auto& work) {
        OxDbDatabase there(false);
        EXPECT_EQ(there.readDwgFile(path), eOk);
        work(there);
        EXPECT_EQ(there.saveAs(path), eOk);
    };
    // From here on the post is read as a proxy, which can't follow the line when that moves by 7.
    deleteOxRxClass(Post::desc());
    change([&](OxDbDatabase& there) {
        move(in(there, id), 1);
        EXPECT_EQ(place(in(there, id)), OxGePoint3d(6, 5, 0)) << "the post is a proxy, so its place is unknown";
        move(in(there, line), 0, 7);
    });
    // Must come before the drawing is read again, or the post would stay a proxy.
    Post::rxInit();
    oxrxBuildClassHierarchy();
    change([&](OxDbDatabase& there) {
        // The post catches up with the line, from y = 0 to 7. The first entity passes this on,
        // from 5 to 12, and keeps the x = 6 of its own move.
        EXPECT_EQ(place(in(there, post)), OxGePoint3d(50, 7, 0));
        EXPECT_EQ(place(in(there, id)), OxGePoint3d(6, 12, 0));
    });
}
