#include "framework/KivAnchor.h"

#include <gtest/gtest.h>

#include <numbers>

#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbLine.h"
#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"
#include "framework/KivDbEntity.h"
#include "framework/KivDbObjectIdNotificationData.h"
#include "framework/KivDrawingState.h"
#include "framework/KivLookups.h"
#include "host/HostSession.h"
#include "machine/TestMachine.h"

using Quarn::eOk;

namespace {

struct Mark : KivImpEnt {
    Quarn::ErrorStatus referencesChanged(const KivReferenceNotice& notice) override {
        notices.push_back(notice.erased ? "erased" : "back");
        return eOk;
    }
    Quarn::ErrorStatus repair(int& repaired, bool) override {
        ++repaired;
        return eOk;
    }
    std::vector<std::string> notices;
};

// An entity placed by an anchor.
struct Placed : KivDbEntity {
    Placed() : KivDbEntity(true), place(new Mark) { attach(place.ownerLink); }
    void ownerModified(const OxDbObject&) override {
        mark().notices.push_back("modified");
        const accessOxDbObjectForWrite writing(this);
        anchor.apply(place);
    }
    Quarn::ErrorStatus applyPartialUndo(OxDbDwgFiler*, OxRxClass*) override { return eOk; }
    Mark& mark() const { return static_cast<Mark&>(*impForRead()); }
    std::vector<std::string> take() const { return std::exchange(mark().notices, {}); }

    KivCoordinateSystem place;
    KivObjectAnchor anchor;
};

class AnchorTest : public testing::Test {
protected:
    template <class T>
    OxDbObjectId add(T* object) {
        OxDbObjectId id;
        EXPECT_EQ(drawing.addOxDbObject(id, object), eOk);
        object->close();
        return id;
    }
    void move(OxDbObjectId lineId, const OxGeVector3d& offset) {
        OpenedObject<OxDbLine>(lineId, OxDb::kForWrite)->transformBy(OxGeMatrix3d().setToTranslation(offset));
    }

    TestMachine machine;
    HostSession host;
    OxDbDatabase drawing;
};

}  // namespace

TEST(KivAnchor, AllowsEveryPlace) {
    KivCoordinateSystem place(nullptr);
    KivAnchor& anchor = *KivAnchor::defaultAnchor();
    constexpr double quarter = std::numbers::pi / 2;

    EXPECT_EQ(anchor.setLocation({1, 2, 3}, place), eOk);
    EXPECT_EQ(anchor.setDirection({0, 5, 7}, place), eOk);
    EXPECT_EQ(place.xAxis(), OxGeVector3d::kYAxis);
    EXPECT_NEAR(kivRotationOf(place.zAxis(), place.xAxis()), quarter, 1e-12);
    EXPECT_EQ(anchor.setDirection(OxGeVector3d::kZAxis, place), Quarn::eInvalidInput);

    EXPECT_EQ(anchor.setNormal({3, 0, 0}, place), eOk);
    EXPECT_EQ(place.zAxis(), OxGeVector3d::kXAxis);
    EXPECT_NEAR(kivRotationOf(place.zAxis(), place.xAxis()), quarter, 1e-12) << "keeps its rotation";
    EXPECT_EQ(anchor.setNormal({}, place), Quarn::eInvalidInput);

    EXPECT_EQ(anchor.setEcs({}, place), eOk);
    EXPECT_EQ(anchor.setRotation(quarter, place), eOk);
    EXPECT_EQ(anchor.transformBy(OxGeMatrix3d().setToScaling(3, {1, 0, 0}), place), eOk);
    EXPECT_EQ(place.origin(), OxGePoint3d(-2, 0, 0));
    EXPECT_EQ(place.xAxis(), OxGeVector3d::kYAxis) << "axes keep their length";
    EXPECT_EQ(place.zAxis(), OxGeVector3d::kZAxis);
}

TEST(KivCoordinateSystem, CanExchangeItsAxes) {
    KivCoordinateSystem place(nullptr);
    place.set(place.origin(), place.yAxis(), place.zAxis(), place.xAxis());
    EXPECT_EQ(place.xAxis(), OxGeVector3d::kYAxis);
    EXPECT_EQ(place.yAxis(), OxGeVector3d::kZAxis);
    EXPECT_EQ(place.zAxis(), OxGeVector3d::kXAxis);
}

TEST_F(AnchorTest, OnlySettersWithAnOwnerRecordUndo) {
    const OpenedObject<Placed> entity(add(new Placed), OxDb::kForWrite);
    undoMark(&drawing);
    const std::size_t before = drawing.undoLog().position();
    entity->place.setRaw({1, 1, 1}, OxGeVector3d::kXAxis, OxGeVector3d::kYAxis, OxGeVector3d::kZAxis);
    KivImpObj* const owner = std::exchange(entity->place.ownerLink, nullptr);
    entity->place.setOrigin({2, 2, 2});
    EXPECT_EQ(drawing.undoLog().position(), before);
    entity->place.ownerLink = owner;
    entity->place.setOrigin({3, 3, 3});
    EXPECT_EQ(drawing.undoLog().position(), before + 1);
}

TEST_F(AnchorTest, EntityFollowsTheObjectItIsAnchoredTo) {
    const OxDbObjectId line = add(new OxDbLine({0, 0, 0}, {9, 0, 0}));
    auto* const entity = new Placed;
    entity->place.setOrigin({5, 5, 0});
    entity->anchor.addReference(line, 1);
    const OxDbObjectId id = add(entity);
    KivFollowers& followers = KivDrawingState::of(&drawing)->followers;
    EXPECT_EQ(followers.registerReferences({}, {line}), Quarn::eNullObjectId);
    EXPECT_EQ(followers.registerReferences(id, {line}), eOk);

    move(line, {10, 0, 0});
    EXPECT_EQ(entity->place.origin(), OxGePoint3d(15, 5, 0));
    OpenedObject<OxDbLine>(line, OxDb::kForWrite)->erase();
    EXPECT_EQ(entity->take(), (std::vector<std::string>{"modified", "erased"}));
    EXPECT_EQ(followers.registerReferences(id, {line}), Quarn::eWasErased);
    OpenedObject<OxDbLine>(line, OxDb::kForWrite, true)->erase(false);

    followers.unregister(id);
    move(line, {10, 0, 0});
    EXPECT_EQ(entity->take(), std::vector<std::string>{"back"});
    EXPECT_TRUE(followers.empty());
    EXPECT_EQ(kivRepairEntities(drawing), 1);
    EXPECT_EQ(openObjectCount(&drawing), 0);
}

TEST_F(AnchorTest, ChainsOfFollowersMayHaveAnyLength) {
    struct Link : KivDbEntity {
        void ownerModified(const OxDbObject&) override {
            const accessOxDbObjectForWrite writing(this);
            assertWriteEnabled();
            ++moved;
            if (throws) throw 1;
        }
        int moved = 0;
        bool throws = false;
    };
    KivFollowers& followers = KivDrawingState::of(&drawing)->followers;
    const OxDbObjectId first = add(new OxDbLine({0, 0, 0}, {9, 0, 0}));
    std::vector<Link*> links;
    for (OxDbObjectId last = first; links.size() < 50'000;) {
        links.push_back(new Link);
        const OxDbObjectId id = add(links.back());
        EXPECT_EQ(followers.registerReferences(id, {std::exchange(last, id)}), eOk);
    }
    auto* const other = new Link;
    EXPECT_EQ(followers.registerReferences(add(other), {first}), eOk);
    other->throws = true;
    move(first, {0, 1, 0});
    EXPECT_EQ(other->moved, 1);
    EXPECT_TRUE(std::ranges::all_of(links, [](const Link* link) { return link->moved == 1; }));
}

TEST_F(AnchorTest, EntityTransformedWithItsReferenceMovesOnce) {
    const OxDbObjectId line = add(new OxDbLine);
    auto* const anchor = new KivObjectAnchor;
    anchor->addReference(line, 1);
    const OxDbObjectId entity = add(new KivDbEntity), id = add(anchor);
    OpenedObject<KivObjectAnchor>(id, OxDb::kForWrite)->setOwnerId(entity);

    KivCoordinateSystem place(nullptr);
    KivDrawingState::of(&drawing)->moved = {entity, line};
    move(line, {10, 0, 0});
    anchor->apply(place);
    EXPECT_EQ(place.origin(), OxGePoint3d::kOrigin);
    KivDrawingState::of(&drawing)->moved.clear();
    move(line, {10, 0, 0});
    anchor->apply(place);
    EXPECT_EQ(place.origin(), OxGePoint3d(10, 0, 0));
}

TEST_F(AnchorTest, AnAnchorReadFromAFileRegistersItsEntity) {
    const OxDbObjectId line = add(new OxDbLine), entity = add(new KivDbEntity);
    auto* const anchor = new KivObjectAnchor;
    anchor->addReference(line, 7);
    const OxDbObjectId id = add(anchor);
    OpenedObject<KivObjectAnchor>(id, OxDb::kForWrite)->setOwnerId(entity);

    ASSERT_EQ(drawing.saveAs(u"C:\\anchors.dwg"), eOk);
    OxDbDatabase again(false);
    ASSERT_EQ(again.readDwgFile(u"C:\\anchors.dwg"), eOk);
    const auto there = [&](OxDbObjectId here) {
        OxDbObjectId found;
        EXPECT_EQ(again.getOxDbObjectId(found, false, here.handle()), eOk);
        return found;
    };
    EXPECT_EQ(KivDrawingState::of(&again)->followers.followersOf(there(line)), std::vector{there(entity)});
    const OpenedObject<KivObjectAnchor> read(there(id));
    EXPECT_EQ(read->references(), (KivReferencePairs{{there(line), 7}}));

    const std::unique_ptr<KivAnchor> made(kivMakeAnchor(*read));
    EXPECT_EQ(dynamic_cast<KivObjectAnchor&>(*made).references(), read->references());
    EXPECT_EQ(kivMakeAnchor(*OpenedObject<OxDbLine>(there(line))), nullptr);
}

TEST_F(AnchorTest, ANotificationRecordFilesItsIds) {
    const OxDbObjectId line = add(new OxDbLine), layer = drawing.layerZero();
    KivDbObjectIdNotificationData record, read;
    record.set(line, {layer}, &drawing, true);
    record.setSecondFlag(true);
    EXPECT_EQ(record.database(), &drawing);
    DwgRecord fields;
    DwgRecorder out(fields, OxDbDwgFiler::kFileFiler, &drawing);
    ASSERT_EQ(record.dwgOutFields(&out), eOk);
    DwgPlayer in(fields, OxDbDwgFiler::kFileFiler, &drawing);
    ASSERT_EQ(read.dwgInFields(&in), eOk);
    EXPECT_EQ(read.reference(), record.reference());
    EXPECT_FALSE(read.firstFlag());
    EXPECT_TRUE(read.secondFlag());
    read.addTo(record);
    EXPECT_EQ(record.furtherIds(), (std::vector{layer, line, layer}));

    EXPECT_EQ(kivFindWrongObject(line, OxDbEntity::desc(), OxDb::kForRead), nullptr);
    EXPECT_EQ(kivFindWrongObject({}, OxDbEntity::desc(), OxDb::kForRead), nullptr);
    OxDbObject* const wrong = kivFindWrongObject(layer, OxDbEntity::desc(), OxDb::kForRead);
    ASSERT_NE(wrong, nullptr);
    EXPECT_EQ(wrong->objectId(), layer);
    wrong->close();
}

TEST_F(AnchorTest, FailedInsertionClearsTheMovedObjects) {
    struct : OxDbDatabaseReactor {
        void objectOpenedForModify(const OxDbDatabase*, const OxDbObject* object) override {
            if (KivDrawingState::of(object->database())->moved.contains(object->objectId())) throw 1;
        }
    } listener;
    OxDbDatabase source;
    OxDbObjectId id;
    auto* const line = new OxDbLine;
    ASSERT_EQ(OpenedObject<OxDbBlockTableRecord>(source.modelSpaceId(), OxDb::kForWrite)->appendEntity(id, line), eOk);
    line->close();
    drawing.addReactor(&listener);
    EXPECT_THROW(drawing.insert(OxGeMatrix3d().setToTranslation({1, 0, 0}), &source), int);
    EXPECT_TRUE(KivDrawingState::of(&drawing)->moved.empty());
    drawing.removeReactor(&listener);
}
